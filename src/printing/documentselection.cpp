/*
 * Runs a window with a list of documents to print and keeps the ticks for the caller. Opening the
 * list creates it, and filling it asks the derived class to narrow the criteria, then ticks the
 * rows, locking them where LocksTicked says so. Each change of the ticks leads to
 * ShowNumOfChkTobePrinted, which renews the count, the total and the OK button. The list outlives
 * the window, so GetTicked can be called after Run has returned true.
 */
#include "src/printing/documentselection.h"

#include <set>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "src/framework/module.h"
#include "src/printing/papertexts.h"

namespace {

// As on paper: a check says what the bank pays, whatever currency its payee has.
struct PrintedAmount : TxListFormattingRules {
    explicit PrintedAmount(bool atBank) : isAtBank(atBank) {}
    Util::TString Format(FOTxDictFieldType, const TargType& line) const override {
        return isAtBank ? MoneyText(BalAbs(line.GetAccntAmount()), line.GetAccnt().GetCurrency())
                        : MoneyText(BalAbs(line.GetForeignAmount()), line.GetCurrency());
    }
    const bool isAtBank;
};

}  // namespace

bool DocumentSelection::Run() {
    // The list of an earlier run is kept until here, as the caller reads it after the window has
    // closed. The pointer is null before the list goes, and Fill does nothing while it is null.
    FOTxlDestroy(std::exchange(m_list, nullptr));
    std::vector<FieldEntry> fields = Fields();
    fields.push_back({kList, kFieldList, &m_row});
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), m_layout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                  &button, fields);
    if (button != kObjOk) return false;
    // OnObjClick lets the window close without a tick, so the empty choice is caught here.
    if (FOTxlGetSelectedCount(m_list) == 0) {
        TellNothingIsTicked();
        return false;
    }
    TxListLock(FOTxlGetTxListHandle(m_list));  // its rows stay, whatever printing does to them
    return true;
}

void DocumentSelection::TellNothingIsTicked() {
    constexpr int32_t kNothingTicked = 66;
    KXWarnMsgO(0, KX_HERE, kNothingTicked);
}

std::vector<uint32_t> DocumentSelection::GetTicked() const {
    std::vector<uint32_t> ticked;
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (FOTxlGetCheck(m_list, row)) ticked.push_back(FOTxlGetMasterRecNum(m_list, row));
    }
    return ticked;
}

bool DocumentSelection::OnCreate(FormWinTag* window) {
    const uint32_t options = kTxlAlways | (LocksTicked() ? kTxlLocksTicked | kTxlTellsRefusals : 0);
    m_list = FOTxlCreate(FormWinGetObjHandle(window, kList), options, this, nullptr, Columns());
    if (!m_list) return false;
    constexpr int16_t kWidthOfAmount = 130;  // with its currency
    FOTxlSetFormattingRules(m_list, kTxlAmount, new PrintedAmount(IsAtBank()));
    FOTxlSetColWidth(m_list, kTxlAmount, kWidthOfAmount);
    return true;
}

void DocumentSelection::TitleColumn(FOTxDictFieldType column, ColumnTitle title) {
    constexpr int16_t kTitles = 3150;
    FOTxlSetColTitle(m_list, column, Util::TString(GetTabrixInstance(), kTitles, title));
}

void DocumentSelection::Fill() {
    if (!m_list) return;
    TCritType criteria;
    criteria.SetView(m_view);
    Narrow(criteria);
    // Goes straight to the list and not through OnEvent, which answers this same event by calling
    // Fill and would never end. The criteria live on the stack, for the length of this call.
    FOTxlMsgHandler(m_list, FormWinGetObjHandle(m_hFormWin, kList), kFormListFill, int64_t(&criteria), 0);
    TickAll(false);
}

// --- Ticks ---

// Of all refusals the user hears at once.
void DocumentSelection::TickAll(bool tell) {
    constexpr int16_t kTableOfAnyKind = 7;
    std::set<int32_t> refusals;
    // With no rows the name is kept: it may be that of the user who holds the account, and the
    // line below the list then tells why nothing is shown.
    if (FOTxlGetCount(m_list) > 0) m_holder = "";
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        // Where ticks take no locks, each row is ticked at once. Otherwise a row whose lock is
        // refused is passed over; the set keeps each reason once, however many rows share it.
        if (LockReturnInfoType info; LocksTicked() && !FOTxlAcquireTransLock(m_list, row, 0, &info, false)) {
            refusals.insert(info.state);
            if (info.state == kLockInUse) m_holder = WhoHasTheLock(info);
        } else {
            FOTxlSetCheck(m_list, row, true, false);
        }
    }
    ShowNumOfChkTobePrinted();
    // The ticks made while filling are nobody's request, so refusals are told just for the button
    // that selects all.
    if (!tell || refusals.empty()) return;
    MU_TxInTblMultipleMsg(kTableOfAnyKind, refusals.contains(kLockDeleted), refusals.contains(kLockChanged),
                          refusals.contains(kLockInUse))
        .ShowMessage();
}

void DocumentSelection::TickNone() {
    m_holder = "";
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        // Locks go together with the ticks, so that other users can work on these documents again.
        FOTxlReleaseTransLock(m_list, row);
        FOTxlSetCheck(m_list, row, false, false);
    }
    ShowNumOfChkTobePrinted();
}

// Checks are added up in the currency of their account, forms in their own, builds not at all.
void DocumentSelection::ShowNumOfChkTobePrinted() {
    const bool isAtHome = IsAtBank() && !m_account.IsForeignCurrency();
    BalType total = BalType_ZERO_DOLLAR;
    int32_t count = 0;
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        if (!FOTxlGetCheck(m_list, row)) continue;
        ++count;
        // For checks from a foreign account the foreign amount is the one in the account's
        // currency, so the home amount is taken just for a home account.
        total = total + BalAbs(isAtHome ? FOTxlGetAmount(m_list, row) : FOTxlGetForeignAmount(m_list, row));
    }
    const CCurrency currency = IsAtBank() ? m_account.GetCurrency() : FOTxlGetCurrency(m_list);
    // Without one common currency a sum means nothing, so several documents then get the text for
    // mixed amounts. One document can still show its own.
    const bool isMixed = currency.IsNotValid() && PrefGetPrefHandle()->GetUseMultiCurrency();
    const bool hasAmounts = m_view != TVIEW_BUILDASSEMBLY;
    const PrintText one = hasAmounts ? kTextOneChosen : kTextOneBuildChosen,
                    several = hasAmounts && !isMixed ? kTextSeveralChosen : kTextMixedChosen;
    const PrintText none = m_holder.IsEmpty() ? kTextNoneChosen : kTextHeld;
    Util::TString text;
    // The second parameter has two uses: the holder's name when nothing is ticked, otherwise the
    // total.
    text.FormatParams(TextOf(count == 0   ? none
                             : count == 1 ? one
                                          : several),
                      HostText(kTextsViewNames, m_view), count == 0 ? m_holder : MoneyText(total, currency),
                      std::to_string(count).c_str());
    FormWinSetObjTitle(m_hFormWin, kCount, text);
    // With a valid account OK stays enabled even when nothing is ticked; Run then tells the user.
    FormWinSetObjEnabled(m_hFormWin, kObjOk, count > 0 || m_account.IsValid());
    FormWinInvalObj(m_hFormWin, kList, 1, 0);
}

// --- Events ---

void DocumentSelection::OnDataChanged(int16_t id) {
    // Ticks are changes of the list itself; filling again for them would undo them.
    if (id != kList) Fill();
}

FormClickReturnType DocumentSelection::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    if (id == kSelectAll) TickAll(true);
    if (id == kSelectNone) TickNone();
    if (id != kObjOk) return kClickDefault;
    const bool mayClose =
        FormWinValidateCurObj(m_hFormWin) && (FOTxlGetSelectedCount(m_list) == 0 || Accept());
    return mayClose ? kClickDefault : kClickHandled;
}

int64_t DocumentSelection::OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t id,
                                   int64_t d1, int64_t d2) {
    if (id != kList) return 0;
    if (event == kFormListOpen) return d1 ? kClickDefault : -1;
    if (event == kFormListFill) return Fill(), 0;
    const int64_t answer = FOTxlMsgHandler(m_list, object, event, d1, d2);
    // The list has to handle the click first, so that the count sees the new state of the row.
    if (event == kFormListRowClick) ShowNumOfChkTobePrinted();
    return answer;
}
