/*
 * Keeps one shared set of values for a floating window: Initialize stores kind, record, owner and
 * anchor, then ShowWindow adds library and entry. Initialize has to come first, since the window
 * is placed by the stored anchor.
 */
#include "src/framework/txnhistoryhelper.h"

#include "src/framework/floaterwindow.h"

TxnHistoryHelper* TxnHistoryHelper::GetInstance() {
    static TxnHistoryHelper helper;
    return &helper;
}

bool TxnHistoryHelper::Initialize(uint32_t kind, uint32_t transaction, HWND owner, const RECT& anchor) {
    m_kind = kind;
    m_transaction = transaction;
    m_owner = owner;
    m_anchor = anchor;
    return true;
}

bool TxnHistoryHelper::ShowWindow(std::string library, std::string entry) {
    constexpr int16_t kLayout = 24499;
    m_library = library.c_str();
    m_entry = entry.c_str();
    CFloaterWindow floater;
    floater.InitializeFloaterWindow(m_anchor);
    floater.ShowFloaterWindow(kLayout, &KXFormFloaterWindowProc);
    return true;
}
