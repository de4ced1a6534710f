#pragma once
// The window in which a credit memo's credit is spread over the customer's open invoices. It changes only the
// rows of the credit memo's list; its caller stores them.

#include "host/documents/postingmodel/creditmemo.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/receivables/lockerrors.h"
#include "src/sales/rowsdialog.h"

class ApplyCreditMemoToInvoiceForm : public RowsDialog<ApplyCreditMemoToInvoiceForm> {
  public:
    static bool Execute(CCreditMemo* memo);  // true: it was left with Done

    // --- Its table ---
    static constexpr int16_t kTable = 7;
    struct Row {
        uint8_t isPaid = 0;
        DateType32 date;
        Util::TString job, number;
        BalType original = refBalEmptyDollar(), due = refBalEmptyDollar(), applied = refBalEmptyDollar();
    };
    static std::vector<TableField> Columns();
    size_t RowCount() const { return size_t(m_invoices.GetRowCount()); }
    Row RowAt(size_t row) const;
    void OnCellChanged(size_t row, int16_t column, const Row& cells);

  private:
    explicit ApplyCreditMemoToInvoiceForm(CCreditMemo& memo)
        : m_memo(memo), m_invoices(memo.GetInvoiceList()) {}

    static int64_t TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    bool OnCreate(FormWinTag* window) override;
    void OnDestroy() override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override;
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override;

    void AutoApply();
    void ShowApplied();
    void TellRefused(HRESULT code);

    CCreditMemo& m_memo;
    CInvoiceTxList& m_invoices;
    ChargeLockErrors m_lockErrors{m_invoices};
};
