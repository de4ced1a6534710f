/*
 * Lets the user change the tax amounts of a transaction by hand. Create first asks for consent
 * unless the transaction is read-only, then opens a window whose rows are copied from the
 * transaction's tax lines. Edits stay in those rows and the footer adds them up; only after OK
 * does UpdateTransaction write them back. The caller's window must outlive this one, which asks it
 * whether editing is allowed.
 */
#include "src/accounting/editsalestaxform.h"

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/salestaxcalc.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/edit/viewpredicates.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"

namespace {

constexpr int16_t kLayout = 31050, kTable = 31051, kAmountColumn = 3, kTotal = 1;

// Their taxes are credits, which the user reads as positive amounts.
bool ShowsSignReversed(TViewType view) {
    // Credit memos count as sales in TEditViewIsSale but are taken out here; estimates and the two
    // refunds are added.
    return (TEditViewIsSale(view) && view != TVIEW_CREDMEMO) || view == TVIEW_ESTIMATE ||
           view == TVIEW_AP_CCREFUND || view == TVIEW_BILLREFUND;
}

// One row of the table. The constructor fills it by position, so the order of the members matters.
// taxLine is the index in the transaction, which can differ from the row's index.
struct CEditSalesTaxFormTableData {
    CItem item;
    Util::TString description;
    BalType rate = refBalEmptyQty(), amount = refBalEmptyDollar();
    int32_t taxLine = 0;
};

// Works on rows of its own, so that Cancel has nothing to take back.
class TaxTotalsWindow : public CFormIF, public SmallWindow<TaxTotalsWindow> {
  public:
    using Row = CEditSalesTaxFormTableData;

    TaxTotalsWindow(CTransaction& transaction, CTransactionForm& caller, bool isReadOnly)
        : m_transaction(transaction), m_caller(caller), m_isReadOnly(isReadOnly) {
        // The first null ends the list. Groups are skipped but still counted: with a group at 0
        // and taxes at 1 and 2, the rows 0 and 1 carry taxLine 1 and 2.
        for (int32_t i = 0; const CItemTarget* tax = transaction.GetTaxTarget(i); ++i) {
            if (tax->GetItem().GetIsGroup()) continue;
            m_rows.push_back(
                {tax->GetItem(), tax->GetMemo(), SalesTaxCalc::GetRate(tax->GetItem()), tax->GetAmount(), i});
        }
    }

    bool Run() {
        // Stays Cancel unless the window reports another button, so nothing is written back by
        // default.
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, m_caller.GetWindow(), this, 1, &button,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure, &FooterProcedure)}});
        return button == kObjOk;
    }

    void UpdateTransaction() const {
        for (const Row& row : m_rows) {
            // Looked up again by index, and a line that is no longer there is passed over. Rows
            // are written whether or not they were changed.
            if (CItemTarget* tax = m_transaction.GetTaxTarget(row.taxLine))
                tax->SetEditedTaxAmount(row.amount);
        }
    }

    static std::vector<TableField> Columns() {
        // The amount is the only column of an editable kind. Its place here, 3 when counted from
        // 0, must match kAmountColumn.
        return {{kFieldElementShown, &CellAt<&Row::item>},
                {kFieldTextShown, &CellAt<&Row::description>},
                {kFieldQuantityShown, &CellAt<&Row::rate>},
                {kFieldAmount, &CellAt<&Row::amount>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    // Hands out a copy, so a change to it reaches m_rows only through kTableCellChanged.
    Row RowAt(size_t row) const { return m_rows[row]; }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t row, int64_t) {
        // The answer is turned round: 0 lets the edit go ahead, 1 stops it.
        if (message == kTableIsEditable) return !m_caller.OnIsEditable();
        if (message != kTableCellChanged) return 0;
        // The table edits its own buffer, which must hold a Row. The whole row is copied back
        // before the footer is told, since GetTotal adds up m_rows and would otherwise show the
        // old sum.
        m_rows[size_t(row)] = *static_cast<Row*>(table->rowBuffer);
        TableFtrDataChanged(table, kTotal);
        return 0;
    }

  private:
    static int64_t FooterProcedure(TevraTableTag* table, PopMsgTag message, int64_t footer, int64_t) {
        if (message != kTableDescribe) return 0;
        // A static procedure has no object, so the window is fetched from the reference value that
        // Run passed to FormWinCreate.
        auto* window = static_cast<TaxTotalsWindow*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
        return TableInitFooter(
            table, window, int16_t(footer),
            {{kTotal, kFieldAmountShown, MakeBinder<BalType>(window, &TaxTotalsWindow::GetTotal)}});
    }
    BalType GetTotal() const {
        BalType total(0, 0);
        for (const Row& row : m_rows) total = total + row.amount;
        return total;
    }

    bool OnCreate(FormWinTag* window) override {
        constexpr int16_t kTitles = 1550, kViewTaxTotals = 125;
        TevraTableTag* table = FormWinGetObjRefHandle(window, kTable);
        if (ShowsSignReversed(m_transaction.GetTViewType())) {
            // Only the display changes: a stored -8.25 reads as 8.25, and m_rows keeps its sign.
            // Column and total need the same format, or the sum would seem to contradict the rows.
            TableSetFieldFormat(table, kAmountColumn, kFormatSignReversed);
            TableSetFtrFieldFormat(table, kTotal, kFormatSignReversed, 0);
        }
        if (!m_isReadOnly) return true;
        FormWinSetTitle(window, HostText(kTitles, kViewTaxTotals));
        TableDisableColumn(table, kAmountColumn, 0);
        FormWinHideObj(window, kObjCancel);
        // With Cancel hidden, OK moves into its place.
        FormObjPosition(FormWinGetObjHandle(window, kObjOk), FormWinGetObjHandle(window, kObjCancel)->rect);
        return true;
    }

    CTransaction& m_transaction;
    CTransactionForm& m_caller;
    const bool m_isReadOnly;
    std::vector<Row> m_rows;
};

}  // namespace

HRESULT CEditSalesTaxForm::Create(CTransaction* transaction, CTransactionForm* caller) {
    constexpr int32_t kTaxNoLongerFollows = 2277;
    // As an HRESULT, 1 is a success code, so FAILED doesn't catch a cancelled window; callers must
    // compare with kOk.
    constexpr HRESULT kCancelled = 1;
    const bool isReadOnly = transaction->IsNoPost() || caller->GetHFormWin()->isReadOnly;
    // Without a yes the window never opens, and the result is a failure rather than kCancelled.
    if (!isReadOnly &&
        OneTimeMessage(nullptr, kTaxNoLongerFollows, caller->GetWindow(), nullptr, nullptr) != kOneTimeYes)
        return kErrFailure;
    TaxTotalsWindow window(*transaction, *caller, isReadOnly);
    if (!window.Run()) return kCancelled;
    window.UpdateTransaction();
    return kOk;
}
