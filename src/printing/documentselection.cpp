#include "src/printing/documentselection.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/framework/module.h"
#include "src/printing/papertexts.h"

bool DocumentSelection::Run() {
    FOTxlDestroy(std::exchange(m_list, nullptr));
    std::vector<FieldEntry> fields = Fields();
    fields.push_back({kFieldList, 0, &m_row});
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), m_layout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                  &button, fields);
    if (button != kObjOk) return false;
    TxListLock(FOTxlGetTxListHandle(m_list));  // its rows stay, whatever printing does to them
    return true;
}

std::vector<uint32_t> DocumentSelection::GetTicked() const {
    std::vector<uint32_t> ticked;
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (FOTxlGetCheck(m_list, row)) ticked.push_back(FOTxlGetMasterRecNum(m_list, row));
    }
    return ticked;
}

bool DocumentSelection::OnCreate(FormWinTag* window) {
    std::vector<FOTxListColumn> columns{kTxlTick, kTxlDate, kTxlName, kTxlAmount};
    if (m_view != TVIEW_CHECK && m_view != TVIEW_PAYCHECK) columns.insert(columns.begin() + 2, kTxlNumber);
    m_list = FOTxlCreate(FormWinGetObjHandle(window, kList), kTxlAlways | kTxlLocksTicked | kTxlTellsRefusals,
                         this, nullptr, columns);
    return m_list != nullptr;
}

void DocumentSelection::Fill() {
    if (!m_list) return;
    TCritType criteria;
    criteria.SetView(m_view);
    Narrow(criteria);
    FOTxlMsgHandler(m_list, FormWinGetObjHandle(m_hFormWin, kList), kFormListFill, int64_t(&criteria), 0);
    TickAll(false);
}

// --- Ticks ---

// Of several refusals the user hears the first.
void DocumentSelection::TickAll(bool tell) {
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        const bool isFree = FOTxlAcquireTransLock(m_list, row, 0, nullptr, tell);
        if (isFree) FOTxlSetCheck(m_list, row, true, false);
        tell &= isFree;
    }
    ShowNumOfChkTobePrinted();
}

void DocumentSelection::TickNone() {
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        FOTxlReleaseTransLock(m_list, row);
        FOTxlSetCheck(m_list, row, false, false);
    }
    ShowNumOfChkTobePrinted();
}

// Checks are added up in the currency of their account, forms in their own.
void DocumentSelection::ShowNumOfChkTobePrinted() {
    const bool isAtBank = m_view == TVIEW_CHECK || m_view == TVIEW_PAYCHECK;
    const bool isAtHome = isAtBank && !m_account.IsForeignCurrency();
    BalType total = BalType_ZERO_DOLLAR;
    int32_t count = 0;
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (!FOTxlGetCheck(m_list, row)) continue;
        ++count;
        total = total + BalAbs(isAtHome ? FOTxlGetAmount(m_list, row) : FOTxlGetForeignAmount(m_list, row));
    }
    const CCurrency currency = isAtBank ? m_account.GetCurrency() : FOTxlGetCurrency(m_list);
    const bool isMixed = currency.IsNotValid() && PrefGetPrefHandle()->GetUseMultiCurrency();
    const PrintText several = isMixed ? kTextMixedChosen : kTextSeveralChosen;
    Util::TString text;
    text.FormatParams(TextOf(count == 0   ? kTextNoneChosen
                             : count == 1 ? kTextOneChosen
                                          : several),
                      HostText(kTextsViewNames, m_view), MoneyText(total, currency),
                      std::to_string(count).c_str());
    FormWinSetObjTitle(m_hFormWin, kCount, text);
    FormWinInvalObj(m_hFormWin, kList, 1, 0);
}

// --- Events ---

void DocumentSelection::OnDataChanged(int16_t id) {
    if (id != kList) Fill();
}

FormClickReturnType DocumentSelection::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    constexpr int32_t kNothingTicked = 66;
    if (id == kSelectAll) TickAll(true);
    if (id == kSelectNone) TickNone();
    if (id != kObjOk) return kClickDefault;
    if (!FormWinValidateCurObj(m_hFormWin)) return kClickHandled;
    if (FOTxlGetSelectedCount(m_list) > 0) return Accept() ? kClickDefault : kClickHandled;
    KXWarnMsgO(0, KX_HERE, kNothingTicked);
    return kClickHandled;
}

int64_t DocumentSelection::OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t id,
                                   int64_t d1, int64_t d2) {
    if (id != kList) return 0;
    if (event == kFormListOpen) return -1;
    if (event == kFormListFill) return Fill(), 0;
    const int64_t answer = FOTxlMsgHandler(m_list, object, event, d1, d2);
    if (event == kFormListRowClick) ShowNumOfChkTobePrinted();
    return answer;
}
