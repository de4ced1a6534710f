// The list below the journal's lines: the entries of a period, of which the one in the window is the chosen
// row. Choosing another one shows that.

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/transactionlist.h"
#include "src/accounting/journal.h"
#include "src/accounting/journalobjects.h"

using namespace JournalObjects;

namespace {

// The window may have gone by the time the click is dealt with.
class DelayedJournalListChangedMsg : public AppMsg {
  public:
    explicit DelayedJournalListChangedMsg(CGeneralJournalForm* form)
        : m_form(form), m_window(form->GetWindow()) {}
    void ProcessMsg() override {
        // The message holds the form by plain pointer, so the window handle is tested first and
        // the form is touched only if its window still stands.
        if (FormWinHandleFromWindow(m_window)) m_form->HandleListChange();
    }

  private:
    CGeneralJournalForm* m_form;
    HWND m_window;
};

// Whatever their currencies, the amounts of one list are all in the home currency.
struct EntryCells : TxListFormattingRules {
    Util::TString Format(FOTxDictFieldType column, const TargType& line) const override {
        // Every column but the amount gets the adjusting mark, so these rules fit no other columns
        // than the two to which CreateList gives them.
        if (column == kTxlAmount) return Money2Str(line.GetAmount());
        return line.GetMaster().GetIsAdjustJE() ? "✓" : "";
    }
};

TCritType EntriesOf(int16_t dateMacro) {
    DateCritTag dates;
    dates.macro = uint8_t(dateMacro);
    ExpandDateCrit(&dates);
    TCritType criteria;
    criteria.SetView(TViewBitset(TVIEW_GENJRNL));
    criteria.fromDate = dates.from;
    criteria.toDate = dates.to;
    return criteria;
}

}  // namespace

// --- What it holds ---

void CGeneralJournalForm::CreateList() {
    constexpr int16_t kColumnTitles = 11500, kEntryNumber = 38, kAmountTitle = 3, kAdjustingTitle = 4;
    constexpr int16_t kNarrow = 50;
    constexpr FOTxDictFieldType kAdjustingMark = kTxlDueDate;  // an entry has none
    m_list = FOTxlCreate(GetFormObjHandle(kList), kTxlAlways, this, nullptr,
                         {kTxlDate, kTxlNumber, kAdjustingMark, kTxlAccount, kTxlMemo, kTxlAmount});
    FOTxlSetColTitle(m_list, kTxlNumber, HostText(kColumnTitles, kEntryNumber));
    FOTxlSetColTitle(m_list, kAdjustingMark, HostText(kTexts, kAdjustingTitle));
    FOTxlSetColTitle(m_list, kTxlAmount, HostText(kTexts, kAmountTitle));
    FOTxlSetColWidth(m_list, kAdjustingMark, kNarrow);
    for (FOTxDictFieldType column : {kAdjustingMark, kTxlAmount})
        FOTxlSetFormattingRules(m_list, column, new EntryCells);
    ShowJournalList();
}

// Once filled it keeps itself up to date.
int64_t CGeneralJournalForm::ServeList(FormEventType event, FormObjTag* object, int64_t d1, int64_t d2) {
    if (event == kFormListOpen) {
        // The list is still handling its event here, so the change is merely queued; showing
        // another entry at once would restart the form underneath it.
        OnListRowChosen();
        return kClickHandled;
    }
    if (event != kFormListFill) return FOTxlMsgHandler(m_list, object, event, d1, d2);
    // The exchange stands last: while the list is missing or hidden the test ends before it, and
    // the list is not marked as filled. The first fill after that passes, and later ones return 0
    // until SetListDateMacro clears the mark.
    if (!m_list || !m_isListShown || std::exchange(m_isListFilled, true)) return 0;
    TCritType criteria = EntriesOf(m_listDates);
    return FOTxlMsgHandler(m_list, object, event, reinterpret_cast<int64_t>(&criteria), 0);
}

HRESULT CGeneralJournalForm::SetListDateMacro(int16_t macro, CBFunctor0) {
    m_listDates = macro;
    BankingPrefs().SetGJEListDateMacro(macro);
    // Cleared before the refresh in UpdateListSelection, as a fill would otherwise find the mark
    // set and leave the old period's rows.
    m_isListFilled = false;
    UpdateListSelection();
    return kOk;
}

// --- The chosen row ---

void CGeneralJournalForm::UpdateListSelection() {
    FormWinRefreshObj(GetHFormWin(), kList);
    const uint32_t shown = GetTransaction()->GetSourceTargRecNum();
    // The search runs from the last row upwards and stops at kNoListRow if no row has the entry.
    // With 3 rows it tries 2, 1 and 0. A new entry has no record number and leaves no row chosen.
    m_listSelection = shown ? FOTxlGetCount(m_list) - 1 : kNoListRow;
    while (m_listSelection > kNoListRow && FOTxlGetRecNum(m_list, m_listSelection) != shown)
        --m_listSelection;
    FOTxlChoose(m_list, m_listSelection);
    FormWinRefreshObj(GetHFormWin(), kList);
}

void CGeneralJournalForm::OnListRowChosen() {
    if (!std::exchange(m_isListChangePending, true)) new DelayedJournalListChangedMsg(this);
}

// What was changed is recorded first, as on the way to the next entry.
void CGeneralJournalForm::HandleListChange() {
    constexpr int kWithTextSelected = 2;
    // The restart can end with the form closed, so the window is kept in a local and tested before
    // any member is used again.
    const HWND window = GetWindow();
    const uint32_t line = FOTxlGetRecNum(m_list, m_listSelection);
    bool isShown = false;
    if (line && line != GetTransaction()->GetSourceTargRecNum()) {
        // List rows carry the record number of a line; its master is the entry to show. It has to
        // be named before the restart, which shows it.
        SetNextTrans({TargType(line, kFeatureLookOnly).GetMasterRecNum(), TVIEW_GENJRNL});
        isShown = FormMgrRestart(GetFormMgr(), kButtonNext);
    }
    if (!FormWinHandleFromWindow(window)) return;  // it was closed while a question waited
    m_isListChangePending = false;
    // If the restart did not go through, the old entry is still in the window, and the selection
    // goes back to its row.
    isShown ? FormWinSelectObj(GetHFormWin(), kList, kWithTextSelected) : UpdateListSelection();
}

// --- Its room, which is the table's while it is hidden ---

void CGeneralJournalForm::ShowJournalList() {
    constexpr int32_t kShowList = 1, kHideList = 2, kGap = 8;
    FormWinTag* window = GetHFormWin();
    for (int16_t object : {kList, kListLabel, kListDates}) FormWinSetObjShown(window, object, m_isListShown);
    // Say the date field starts at 400 and the list ends at 560: the table ends at 392 while the
    // list is shown and at 560 while it is hidden.
    RECT table = GetFormObjHandle(kTable)->rect;
    table.bottom =
        m_isListShown ? GetFormObjHandle(kListDates)->rect.top - kGap : GetFormObjHandle(kList)->rect.bottom;
    FormObjPosition(GetFormObjHandle(kTable), table);
    FormWinSetObjTitle(window, kListToggle, HostText(kTexts, m_isListShown ? kHideList : kShowList));
}

void CGeneralJournalForm::ToggleJournalList() {
    m_isListShown = !m_isListShown;
    BankingPrefs().SetAccountantShowJournalList(m_isListShown);
    ShowJournalList();
    FormMgrInval(GetFormMgr());
    // ServeList refuses to fill a hidden list, so this comes after the flag has changed and the
    // list is on show.
    UpdateListSelection();
    TellRibbon("HideShowList=%d", m_isListShown);
}
