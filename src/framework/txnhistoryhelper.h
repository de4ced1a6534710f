#pragma once
// The history of a transaction, in a small window that floats below the link that was clicked:
//
//   TxnHistoryHelper* history = TxnHistoryHelper::GetInstance();
//   history->Initialize(4, recNum, FormWinGetWindow(window), linkOnScreen);
//   history->ShowWindow("ManagedExtensions.dll", "LaunchTxnHistoryWindow");
//
// What it shows comes from the named library, which gets the kind and the record number.

#include <string>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class TxnHistoryHelper {
  public:
    static TxnHistoryHelper* GetInstance();

    bool Initialize(uint32_t kind, uint32_t transaction, HWND owner, const RECT& anchor);
    bool ShowWindow(std::string library, std::string entry);  // returns when its user has closed it

    uint32_t GetKind() const { return m_kind; }
    uint32_t GetTransaction() const { return m_transaction; }
    HWND GetOwner() const { return m_owner; }
    const Util::TString& GetLibrary() const { return m_library; }
    const Util::TString& GetEntry() const { return m_entry; }

  private:
    uint32_t m_kind = 0, m_transaction = 0;
    HWND m_owner = nullptr;
    RECT m_anchor;
    Util::TString m_library, m_entry;
};
