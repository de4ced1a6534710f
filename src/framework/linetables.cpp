// Tables of items and accounts: where a kind has its table, what all forms answer it alike, sorting by a
// click on a column's title, and whether the lines carry the classes that the company asks for.

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/commonkit/colours.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/transactionform.h"
#include "src/framework/transactiontabledata.h"

namespace {

// Taking the array by reference lets the compiler deduce its length, which std::end needs.
template <size_t count>
bool Contains(const TViewType (&views)[count], TViewType view) {
    return std::ranges::find(views, view) != std::end(views);
}

void ClearSortMark(CTransactionForm& form) {
    if (FormObjTag* table = form.GetHTableObj(form.GetHFormWin()))
        table->procedure(table, kObjMsgClearSortMark, 0, 1);
}

// Sorting changes the transaction, so the first time in a window the user is told. The window may go while
// the question waits, and before it is asked.
class AllowSortingDelayedMsg : public AppMsg {
  public:
    // The window is kept beside the form because its handle can still be looked up after the
    // window has gone, while the form pointer tells nothing by itself.
    AllowSortingDelayedMsg(CTransactionForm* form, int32_t column, bool ascending)
        : m_form(form), m_window(form->GetWindow()), m_column(column), m_ascending(ascending) {}

    void ProcessMsg() override {
        constexpr int32_t kSortsForGood = 2609;
        if (!SystemIsOpen() || SystemIsClosing() || !IsWindowThere()) return;
        const int32_t answer = OneTimeMessage(nullptr, kSortsForGood, nullptr, nullptr, nullptr);
        if (!IsWindowThere()) return;
        // Cancelling leaves m_sortColumn as it was, so the next click on the same title asks for
        // the same direction again. Otherwise SortTable runs and, if it gets to its end, sets
        // m_isSortConfirmed, which lets later clicks sort without this message.
        if (answer == kOneTimeCancel) {
            ClearSortMark(*m_form);
        } else {
            m_form->SortTable(m_column, m_ascending);
        }
    }

  private:
    // Has to be true right before m_form is used, hence the test before the question and again
    // after it.
    bool IsWindowThere() const { return FormWinHandleFromWindow(m_window) != nullptr; }

    CTransactionForm* m_form;
    HWND m_window;
    int32_t m_column;
    bool m_ascending;
};

}  // namespace

// --- Where the table is ---

bool CTransactionForm::IsPurchaseTxn(TViewType view) {
    constexpr TViewType kPurchases[] = {TVIEW_CCARD,       TVIEW_CHECK,      TVIEW_BILL,
                                        TVIEW_AP_CCREFUND, TVIEW_BILLREFUND, TVIEW_ITEMRECEIPT};
    return Contains(kPurchases, view);
}

// Purchases and inventory transfers take their id from GetItemTableID, the views in kByTemplate
// from GetTableObjID: a bill uses the first, an invoice the second. A view in neither group gives
// 0, which GetHTableObj turns into null.
int32_t CTransactionForm::GetItemTableObjId() {
    constexpr TViewType kByTemplate[] = {TVIEW_INVOICE,  TVIEW_CASHSALE,   TVIEW_CREDMEMO,     TVIEW_PURCHORD,
                                         TVIEW_ESTIMATE, TVIEW_SALESORDER, TVIEW_BUILDASSEMBLY};
    TViewType view = GetView();
    if (IsPurchaseTxn(view) || view == TVIEW_INVENTORYTRANSFER) return GetItemTableID();
    return Contains(kByTemplate, view) ? GetTableObjID() : 0;
}

FormObjTag* CTransactionForm::GetHTableObj(FormWinTag* window) {
    int32_t table = GetItemTableObjId();
    return window && table > 0 ? FormMgrGetObjHandle(FormWinGetMgrHandle(window), int16_t(table)) : nullptr;
}

TevraTableTag* CTransactionForm::GetHTable(FormWinTag* window) {
    FormObjTag* object = GetHTableObj(window);
    // The object answers the message with an integer that holds the table's address. Callers must
    // expect null, for a null window as well as for a view without an item table.
    return object ? reinterpret_cast<TevraTableTag*>(object->procedure(object, kObjMsgGetTable, 0, 0))
                  : nullptr;
}

void CTransactionForm::ChangeToItemTab(FormWinTag* window) {
    constexpr int16_t kTabs = 349, kItemTab = 340;
    FormObjTag* tabs = FormWinGetObjHandle(window, kTabs);
    // A form without these tabs is left alone, and a tab that is already in front is not activated
    // a second time.
    if (tabs && FOTabGetActiveTab(tabs) != kItemTab) FOTabSetActiveTab(tabs, kItemTab);
}

// --- What all forms answer alike ---

int32_t CTransactionForm::OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) {
    // A null buffer is skipped. The transaction is handed on as it is, even when there is none.
    if (auto* data = static_cast<CTransactionTableData*>(buffer))
        data->AllocateBinders(GetTransaction(), row);
    return 0;
}

// Lines that a search has found are marked where people look for them.
bool CTransactionForm::OnTableGetHighlightLineFlag(TevraTableTag*, int32_t row, int32_t column) {
    if (column != GetItemColumnObjID() && column != GetDescriptionColumnObjID()) return false;
    // A row with no line behind it, or a form with no transaction, is simply not marked.
    const CTarget* line = GetTransaction() ? GetTransaction()->GetTargetAt(row) : nullptr;
    return line && line->GetTextSearchResult()->HasMatch();
}

// True just while the quantity cell is being typed in; a table without that column gives false.
bool CTransactionForm::IsTableRefreshNeeded(TevraTableTag* table) {
    const FormObjTag* quantity = TableGetObjHandle(table, GetQuantityColumnObjID());
    return quantity && quantity->isTyping;
}

void CTransactionForm::TxnTableFooterObjSetFontWithColor(int16_t tableObjId, int16_t footerObjId, HFONT font,
                                                         int16_t colour) {
    TevraTableTag* table = GetTableHandle(tableObjId);
    // The footer has a form manager of its own, so the object is looked up there and not in the
    // window.
    FormObjTag* object = table ? FormMgrGetObjHandle(table->footer, footerObjId) : nullptr;
    if (!object) return;
    object->procedure(object, kObjMsgSetFont, reinterpret_cast<int64_t>(font), 0);
    // 0 means to keep the colour that the object has; the font has been set by then.
    if (colour == 0) return;
    const GlueColorTag text = GetTevraColor(0, colour);
    FormObjSetColor(object, &text, 1, nullptr, 0);
}

void CTransactionForm::SetFormObjColorToAccountColor(int16_t objId) {
    // Invalidating marks the object for painting, and the update has the window painted now
    // instead of with a later event.
    FormWinInvalObj(GetHFormWin(), objId, 0, 0);
    FormWinUpdate(GetHFormWin());
}

// --- Sorting by a click on a column's title ---

int64_t CTransactionForm::OnHeaderClick(FormWinTag* window, FormEventType, FormObjTag* object, int16_t objId,
                                        int64_t d1, int64_t) {
    constexpr int64_t kHandled = 1;
    const TevraTableTag* table = GetHTable(window);
    const bool canSort = table && GetTransaction() && GetTransaction()->GetItemTargetCount() > 0;
    // Only the item table sorts, and only with its sorting flag set and at least one item line. A
    // click on any other title still counts as handled, after its sort mark is taken away.
    if (!canSort || objId != GetItemTableObjId() || !(table->flags & kTableSorts)) {
        if (object) object->procedure(object, kObjMsgClearSortMark, 0, 1);  // its lines stay as they are
        return kHandled;
    }
    const int32_t column = int32_t(d1);
    // A new column starts ascending, the same one turns round. After a reset m_sortColumn is -1,
    // so a click on column 12 sorts ascending; SortTable then stores 12, a second click gives
    // descending, and a click on column 15 ascending again.
    m_sortsAscending = column != m_sortColumn || !m_sortsAscending;
    // The cell being edited has to be accepted before lines change places. If it is refused, no
    // sort takes place and the sort state is dropped.
    if (!FormMgrValidateCurObj(FormWinGetMgrHandle(window))) {
        ResetSorting();  // what is being typed belongs to its line
    } else if (m_isSortConfirmed) {
        SortTable(column, m_sortsAscending);
    } else {
        // The direction is stored in the message, so the sort uses the one worked out for this
        // click.
        new AllowSortingDelayedMsg(this, column, m_sortsAscending);
    }
    return kHandled;
}

// Back to the state before any sort. The confirmation goes too, so the next click passes through
// AllowSortingDelayedMsg again.
void CTransactionForm::ResetSorting() {
    m_sortsAscending = true;
    m_sortColumn = -1;
    m_isSortConfirmed = false;
    ClearSortMark(*this);
}

// --- Classes ---

bool CTransactionForm::AreTransactionClassesDefined(EClassRules rule) {
    // Answered before the transaction is touched; under the other rules there must be one.
    if (rule == kClassesOptional) return true;
    CTransaction* transaction = GetTransaction();
    bool skipsFirst = rule == kClassesBelowFirstLine || rule == kClassesOnDiscounts;
    for (int32_t n = skipsFirst; n < transaction->GetTargetCount(); ++n) {
        const CTarget* line = transaction->GetTarget(n);
        if (line->IsBlank() || (rule == kClassesOnDiscounts && !line->GetIsDiscount())) continue;
        // Only a line with an account needs a class, and the first one lacking it settles the
        // answer.
        if (*line->GetAccnt().GetName() && !*line->GetClass().GetName()) return false;
    }
    return true;
}
