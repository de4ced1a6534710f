// The table of open charges in Receive Payments.

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablefooter.h"
#include "src/edit/edittrans.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"
#include "src/receivables/recvpmtstabledata.h"

using namespace ReceivePaymentsObjects;
using Data = CReceivePaymentsTableData;

// Called with a table and no form, so the form is fetched from the window that holds the table.
// Just the opening of a row is handled here, with w as the row. The answer is turned round: 0 when
// a charge was opened, 1 when there was none.
int64_t CReceivePaymentsForm::TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message != kTableOpenRow) return CTransactionForm::TableProc(table, message, w, l);
    const auto* form = static_cast<CReceivePaymentsForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    return !form->OnTableDoubleClick(w);
}

// A row without a charge opens nothing and gives false.
bool CReceivePaymentsForm::OnTableDoubleClick(int64_t row) const {
    const CInvoiceTxItem* charge = Rows().GetRow(int32_t(row));
    if (charge) EditTrans(charge->recNum, charge->lineRecNum, charge->txnType, nullptr, kLetViewDecide);
    return charge != nullptr;
}

// The buffer reads from the form's own rows and belongs to the table until OnTableFreeStringBuffer
// gets it back.
void* CReceivePaymentsForm::OnTableAllocStringBuffer(TevraTableTag*) {
    return new Data(Rows());
}
// The cast must name the type that was allocated, or the destructor wouldn't run.
void CReceivePaymentsForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<Data*>(buffer);
}

// The host answers 0 for success, which is turned into true here.
bool CReceivePaymentsForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    return TableSetOffsets(table,
                           Data::Describe({Data::kPaid, Data::kDate, Data::kJob, Data::kNumber, Data::kType,
                                           Data::kMemo, Data::kDiscountDate, Data::kOriginal, Data::kDue,
                                           Data::kDiscount, Data::kCredits, Data::kPayment})) == 0;
}

// The fields take binders to the payment's totals, not amounts worked out here. The numbers 1 to 5
// are the footer's own and differ from the column numbers in Data.
bool CReceivePaymentsForm::OnTableFooterGetOffsets(TevraTableTag* table, int16_t) {
    constexpr int16_t kOriginal = 1, kDue = 2, kDiscount = 3, kCredits = 4, kPayment = 5;
    CReceivedPayment& payment = Payment();
    return TableInitFooter(table, this, kColumns,
                           {{kOriginal, kFieldAmountShown, payment.TotalOriginalAmountsBinder()},
                            {kDue, kFieldAmountShown, payment.OutstandingBalanceBinder()},
                            {kDiscount, kFieldAmountShown, payment.TotalDiscountBinder()},
                            {kCredits, kFieldAmountShown, payment.TotalCreditsUsedBinder()},
                            {kPayment, kFieldAmountShown, payment.AppliedPaymentBinder()}}) == 0;
}

FOEditCustomStaticTextStyleTag CReceivePaymentsForm::OnTableFooterFieldHasCustomStaticText(TevraTableTag*,
                                                                                           int16_t field) {
    // Field 1 is the total of the original amounts, called kOriginal in OnTableFooterGetOffsets.
    // With several currencies in use it has a text before the amount, the same one that the form's
    // amount field gets.
    return field == 1 && PrefGetPrefHandle()->GetUseMultiCurrency() ? kBeforeAmount : kNoStaticText;
}
bool CReceivePaymentsForm::OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t,
                                                                 Util::TString& text) {
    return OnGetFieldCustomStaticText(kAmount, text);
}

int64_t CReceivePaymentsForm::OnTableGetItemCount(TevraTableTag*) {
    // The card part has the last word on the count, so a row number from the table need not have a
    // charge behind it; the methods here check for that.
    return m_card.OnTableGetItemCount(Rows().GetRowCount());
}
// Lines are known by record number and not by position, which lets OnTableFindLine find one again
// after the rows have been sorted. A row without a charge gives 0.
uint32_t CReceivePaymentsForm::OnTableGetLine(TevraTableTag*, int64_t row) {
    const CInvoiceTxItem* charge = Rows().GetRow(int32_t(row));
    return charge ? charge->lineRecNum : 0;
}
// The reverse of OnTableGetLine: the charge held third gives 2, and a number that isn't held gives
// -1.
int64_t CReceivePaymentsForm::OnTableFindLine(TevraTableTag*, uint32_t line) {
    const auto& rows = Rows().Rows();
    const auto row = std::ranges::find(rows, line, [](const auto& held) { return held->lineRecNum; });
    return row == rows.end() ? -1 : row - rows.begin();
}

// One cell speaks for its row.
void CReceivePaymentsForm::OnTableAdviseField(TevraTableTag*, int16_t column, CellAdvisor* advisor) {
    // Registering for the payment column alone keeps a row from being registered once per column.
    // OnTableUnadviseField has to test the same column, or registrations would be left behind.
    if (column == Data::kPayment) Rows().AdviseInvoiceTxItemChanged(advisor->rowChanged);
}
void CReceivePaymentsForm::OnTableUnadviseField(TevraTableTag*, int16_t column, CellAdvisor* advisor) {
    if (column == Data::kPayment) Rows().UnadviseInvoiceTxItemChanged(advisor->rowChanged);
}

// Rows past the last charge can't be edited; for the others the base class decides.
bool CReceivePaymentsForm::OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) {
    return row < Rows().GetRowCount() && CTransactionForm::OnTableIsEditable(table, row, column);
}

void CReceivePaymentsForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    constexpr int32_t kAmountFollows = 2249;
    CTransactionForm::OnTableDataChanged(table, row, column);
    // The flag is set just when automatic calculation is on, because the first test ends the line
    // otherwise. The message is thus tried at most once per form, at the first edit that it
    // concerns.
    if (!Payment().GetIsAutoCalculateAmount() || std::exchange(m_autoCalcMessageShown, true)) return;
    if (OneTimeMessage(nullptr, kAmountFollows, GetWindow(), nullptr, nullptr) == kOneTimeCancel)
        SalesPrefs().SetAutoCalculatePayment(false);
}

void CReceivePaymentsForm::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    OnValidateFieldFailed(0, nullptr, code);
}

// --- Which columns there are ---

void CReceivePaymentsForm::UpdateTableUI() {
    // Optional columns appear when at least one charge has something to put in them, or, for type
    // and memo, when the preference asks for it. With no rows the tests on charges are false and
    // their columns are hidden.
    const auto any = [this](auto has) { return std::ranges::any_of(Rows().Rows(), has); };
    const CReceivedPayment& payment = Payment();
    const bool showsKinds = SalesPrefs().GetPrePaymentEnabled("RECV_PMT_ENABLE_TABLE_UI");
    const bool hasDiscounts = any([](const auto& row) { return IsNonZero(row->discount); });
    const bool hasCredits = any([](const auto& row) { return IsNonZero(row->creditsApplied); });
    // The job column appears as soon as one charge belongs to a name other than the payment's.
    const std::pair<int16_t, bool> columns[] = {
        {Data::kJob, any([&](const auto& row) { return row->job != payment.GetName(); })},
        {Data::kDiscountDate, any([&](const auto& row) {
             // A discount that ends on the payment date still counts: for a payment of 10 June, a
             // discount date of 10 June shows the column and 9 June doesn't. A charge without a
             // discount date is passed over.
             return !row->GetDiscountDate().IsZero() && row->GetDiscountDate() >= payment.GetDate();
         })},
        {Data::kDiscount, hasDiscounts},
        {Data::kCredits, hasCredits},
        {Data::kType, showsKinds},
        {Data::kMemo, showsKinds}};
    TevraTableTag* table = GetTableHandle(kTable);
    for (const auto& [column, isShown] : columns) {
        // A column whose state is already right isn't touched.
        if (isShown != TableColumnIsVisible(table, column))
            (isShown ? TableShowColumn : TableHideColumn)(table, column, 1);
    }
    // For a payment that isn't for invoices, the check mark and the amount are closed to editing
    // when the prepayment is locked or the preference is off. Otherwise they are opened again, so
    // a change of payment undoes an earlier closing.
    const bool isFixed =
        payment.GetIsNonInvPayment() &&
        (payment.IsPrepaymentLocked() || !SalesPrefs().GetPrePaymentEnabled("RECV_PMT_ENABLE_UI"));
    for (int16_t column : {Data::kPaid, Data::kPayment})
        isFixed ? TableDisableColumn(table, column, 1) : TableEnableColumn(table, column);
    // Comes last, since the footer has to line up with the columns that are now visible.
    TableAlignFooter(table);
}

// --- Sorting ---

int64_t CReceivePaymentsForm::OnHeaderClick(FormWinTag* window, FormEventType, FormObjTag*, int16_t,
                                            int64_t column, int64_t) {
    // The field being edited is validated before the rows change places; if that fails, the order
    // stays as it is. The answer is 1 in either case.
    if (column < 0 || column >= Data::kColumns || !FormWinValidateCurObj(window)) return 1;
    // Must come before m_sortColumn changes, as it compares with the previous column. From -1, a
    // click on column 3 sorts ascending, a second click descending and a third ascending again.
    m_sortAscending = column != m_sortColumn || !m_sortAscending;
    m_sortColumn = int32_t(column);
    Rows().SetSortBy(Data::OrderBy(Data::Column(column), m_sortAscending), true);
    TableReinit(GetTableHandle(kTable), 1);
    return 1;
}

// A sort column of -1 matches no header, so the next click starts ascending. The mark in the
// header is cleared separately, and a form without the table is tolerated.
void CReceivePaymentsForm::ResetSort() {
    m_sortAscending = true;
    m_sortColumn = -1;
    Rows().SetSortBy({}, false);
    if (FormObjTag* table = GetFormObjHandle(kTable)) table->procedure(table, kObjMsgClearSortMark, 0, 1);
}

// Without a valid customer the balance is zero. In home currency the stored balance of the
// customer is used; for receivables in a foreign currency the sum is built from the open lines.
BalType CReceivePaymentsForm::GetCustomerBalance() const {
    const CName& customer = Payment().GetName();
    if (customer.IsNotValid()) return BalType_ZERO_DOLLAR;
    const CAccnt receivables = Payment().GetReceivables();
    if (!receivables.IsForeignCurrency()) return customer.GetTotalEndingBal();
    BalType owed = BalType_ZERO_DOLLAR;  // in his own currency, in which the books keep no balance
    // Goes through the customer and the names below him, so open lines of 100 on one name and 25
    // on another give 125. Lines of both sides are included.
    for (const int32_t name : GetNameListPtr()->WithDescendants(customer.GetRecNum())) {
        for (const OpenLine& line : OpenLines(receivables, name, OpenSide::kBoth)) owed = owed + line.open;
    }
    return owed;
}
