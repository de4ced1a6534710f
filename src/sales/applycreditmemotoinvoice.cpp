#include "src/sales/applycreditmemotoinvoice.h"

#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"

namespace {

constexpr int16_t kLayout = 1200, kCustomer = 1, kNumber = 2, kOriginalAmount = 3, kDate = 4,
                  kRemainingCredit = 5, kAutoApply = 8;
constexpr int16_t kPaidColumn = 0, kOriginalField = 0, kBalanceField = 1, kPaymentField = 2;

}  // namespace

bool ApplyCreditMemoToInvoiceForm::Execute(CCreditMemo* memo) {
    ApplyCreditMemoToInvoiceForm form(*memo);
    const bool isDone =
        form.Run(kLayout, {{kCustomer, kFieldElementShown, memo->NameBinder()},
                           {kNumber, kFieldDocNumShown, memo->DocNumBinder()},
                           {kDate, kFieldDateShown, memo->DateBinder()},
                           {kOriginalAmount, kFieldAmountShown, memo->AmountBinder()},
                           {kRemainingCredit, kFieldAmountShown, memo->UnappliedPaymentBinder()},
                           {kTable, FieldEntry::Table(0, &TableProc, &TableFooterProc)}});
    if (!isDone) memo->GetInvoiceList().ClearPayments();
    return isDone;
}

// --- The window ---

// What has been applied before stays, and more is applied only when the user says so.
bool ApplyCreditMemoToInvoiceForm::OnCreate(FormWinTag* window) {
    constexpr auto kApplying = ApproveUITransChangedFields(8);
    FormWinSetObjFormat(window, kOriginalAmount, kFormatSignReversed);
    m_invoices.AdviseRefilled({this, &ApplyCreditMemoToInvoiceForm::ShowApplied});
    if (ApproveUITransChanged(kApplying).ApproveAll().Failed()) {
        for (int16_t object : {kTable, kAutoApply}) FormWinDisableObj(window, object);
    } else if (IsZero(m_memo.GetAppliedPayments())) {
        AutoApply();
    }
    ShowApplied();
    return true;
}

void ApplyCreditMemoToInvoiceForm::OnDestroy() {
    m_invoices.UnadviseRefilled({this, &ApplyCreditMemoToInvoiceForm::ShowApplied});
}

FormClickReturnType ApplyCreditMemoToInvoiceForm::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    if (id != kAutoApply) return kClickDefault;
    IsZero(m_memo.GetAppliedPayment()) ? AutoApply() : m_invoices.ClearPayments();
    ShowApplied();
    return kClickHandled;
}

// Invoices that others have in hand are passed over, and told of together.
void ApplyCreditMemoToInvoiceForm::AutoApply() {
    const ChargeLockErrors::Gathering together(m_lockErrors);
    m_invoices.AutoApply();
}

void ApplyCreditMemoToInvoiceForm::ShowApplied() {
    constexpr int16_t kButtons = 3325, kTakeBack = 2, kApply = 19;
    FormWinSetObjTitle(m_hFormWin, kAutoApply,
                       HostText(kButtons, IsZero(m_memo.GetAppliedPayment()) ? kApply : kTakeBack));
    ShowRows();
}

FOEditCustomStaticTextStyleTag ApplyCreditMemoToInvoiceForm::OnFieldHasCustomStaticText(int16_t id) {
    return id == kCustomer && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
}
bool ApplyCreditMemoToInvoiceForm::OnGetFieldCustomStaticText(int16_t, Util::TString& text) {
    text = InBrackets(m_memo.GetCurrencyHelper()->GetCurrency());
    return true;
}

// --- Its table ---

std::vector<TableField> ApplyCreditMemoToInvoiceForm::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isPaid>},   {kFieldDateShown, &CellAt<&Row::date>},
            {kFieldTextShown, &CellAt<&Row::job>},        {kFieldTextShown, &CellAt<&Row::number>},
            {kFieldAmountShown, &CellAt<&Row::original>}, {kFieldAmountShown, &CellAt<&Row::due>},
            {kFieldAmount, &CellAt<&Row::applied>}};
}

ApplyCreditMemoToInvoiceForm::Row ApplyCreditMemoToInvoiceForm::RowAt(size_t row) const {
    const CInvoiceTxItem& invoice = *m_invoices.GetRow(int32_t(row));
    return {invoice.applied,        invoice.date,      invoice.job.GetName(), invoice.docNum,
            invoice.originalAmount, invoice.amountDue, invoice.payment};
}

void ApplyCreditMemoToInvoiceForm::OnCellChanged(size_t row, int16_t column, const Row& cells) {
    const std::shared_ptr<CInvoiceTxItem> invoice = m_invoices.HoldRow(int32_t(row));
    const bool isTooMuch = cells.applied - invoice->payment > m_memo.GetUnappliedPayment();
    HRESULT result = kErrCreditTooSmall;
    if (column == kPaidColumn) {
        result = invoice->SetSelected(cells.isPaid);
    } else if (!isTooMuch || cells.applied > invoice->amountDue) {
        result = invoice->SetPayment(cells.applied);
    }
    ShowApplied();
    if (FAILED(result)) TellRefused(result);
}

void ApplyCreditMemoToInvoiceForm::TellRefused(HRESULT code) {
    constexpr int32_t kNegative = 1376, kUsedUp = 1571;
    if (code == kErrPaymentNegative || code == kErrNothingToApply) {
        KXWarnMsgO(0, KX_HERE, code == kErrPaymentNegative ? kNegative : kUsedUp);
    } else if (!ChargeLockErrors::IsLockError(code)) {
        TxnHandleValidateReturn(code, &m_memo, m_hFormWin, 0);
    }
}

int64_t ApplyCreditMemoToInvoiceForm::TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w,
                                                      int64_t l) {
    CCreditMemo& memo = DialogOf(table).m_memo;
    const bool hasCurrency = w == kBalanceField && PrefGetPrefHandle()->GetUseMultiCurrency();
    if (message == kTableHasStaticText) return hasCurrency ? kBeforeAmount : kNoStaticText;
    if (message == kTableStaticText && hasCurrency)
        *reinterpret_cast<Util::TString*>(l) = memo.GetCurrencyHelper()->GetCurrency().GetCode();
    if (message != kTableDescribe) return message == kTableStaticText;
    return TableInitFooter(table, nullptr, int16_t(w),
                           {{kOriginalField, kFieldAmountShown, memo.TotalOriginalAmountsBinder()},
                            {kBalanceField, kFieldAmountShown, memo.CustomerBalanceBinder()},
                            {kPaymentField, kFieldAmountShown, memo.AppliedPaymentBinder()}});
}
