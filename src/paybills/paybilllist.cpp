// The bills of the Pay Bills window: which ones, in which order, their table, their totals, and what is told
// about the highlighted one.

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/edittrans.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/rowbinders.h"
#include "src/paybills/discounts.h"
#include "src/paybills/paybills.h"

using namespace PayBillsObjects;

// --- Which bills ---

namespace {

// Hidden vendors are visited too. The same CName is refilled on every step, so a callback must
// copy what it wants to keep.
template <class Take>
void ForEachVendor(Take take) {
    CName vendor;
    EdListViewIter vendors(GetNameListPtr(), KxEnumerations::kNameVendor + 1, kWithHidden);
    for (bool more = vendors.First(vendor); more; more = vendors.Next(vendor)) take(vendor);
}

}  // namespace

// The two fixed choices share one number space with the vendors' record numbers, so
// m_filter.vendor can hold either kind. The entry with -1 is the dividing line between them.
void CPayBillsForm::VendorChoices::Fill(bool offersDirectDeposit) {
    constexpr int16_t kTexts = 3450, kAllVendors = 3074, kDirectDepositVendors = 3075;
    Clear();
    AddItem(kAll, MsgText(kAllVendors).Get(GetTabrixInstance(), kTexts));
    if (offersDirectDeposit)
        AddItem(kWithDirectDeposit, MsgText(kDirectDepositVendors).Get(GetTabrixInstance(), kTexts));
    AddItem(-1, "-");
    ForEachVendor([this](const CName& vendor) { AddItem(vendor.GetRecNum(), vendor.GetQualifiedName()); });
}

// A null date means no limit, whatever date still stands in the disabled field.
DateType32 CPayBillsForm::GetShowUntilDate() const {
    return m_filter.showAllBills ? NullDate() : m_filter.dueDate;
}

TCritType CPayBillsForm::GetBillCriteria() const {
    TCritType criteria;
    criteria.account = m_filter.apAccount.GetRecNum();
    // Without an account the lists are to stay empty, rather than show the bills of every account.
    if (!criteria.account) criteria.flags |= TCritType::kNothing;
    criteria.dueTo = GetShowUntilDate();
    if (m_filter.vendor != VendorChoices::kWithDirectDeposit) {
        criteria.name = m_filter.vendor;
        return criteria;
    }
    // Direct deposit is a property of the vendor and no single name, so the vendors that have it
    // are gathered into a set. If none has it, kNothing is set as well, so the result does not
    // rest on an empty set.
    criteria.names = SetCreate(0, 0);
    ForEachVendor([&criteria](const CName& vendor) {
        if (vendor.IsVendorSetupforDirectDeposit()) SetAddElem(criteria.names, uint32_t(vendor.GetRecNum()));
    });
    if (SetGetCount(criteria.names) == 0) criteria.flags |= TCritType::kNothing;
    return criteria;
}

void CPayBillsForm::InitLists() {
    // Holds back the recalculation that each step below would otherwise set off; it runs once,
    // when this goes out of scope and the new lists are complete.
    const ManyChanges changes(*this);
    m_appliedCredits.RemoveAll();
    TCritType criteria = GetBillCriteria();
    m_billsTxList.OpenBills(criteria);
    // The same limit applies to both lists but to different dates. With a filter date of June 30,
    // bills are opened with dueTo June 30, and credits with toDate June 30 and a null dueTo.
    criteria.toDate = std::exchange(criteria.dueTo, NullDate());
    m_creditsTxList.OpenCredits(criteria);
    // From here on this is the state that OnFilterChanged compares with and goes back to when the
    // user declines.
    m_shownFilter = m_filter;
    SortBills(BillSort(m_sortBy), m_sortAscending);
    ShowFilterBy();
    ShowOtherPayables();
}

void CPayBillsForm::OnFilterChanged() {
    // Nothing is reloaded for an unchanged filter, so the marks survive; only the fields are shown
    // afresh, since the typed text may differ from the stored choice.
    if (m_filter == m_shownFilter) return ShowFilterBy();
    if (!ConfirmChangeWhichBills()) {
        m_filter = m_shownFilter;
        return ShowFilterBy();
    }
    // Must come before InitLists, which builds its criteria from m_filter and then makes
    // m_shownFilter equal to it, after which the change of account could no longer be seen.
    if (!(m_filter.apAccount == m_shownFilter.apAccount)) {
        if (!m_keepsVendorFilter) m_filter.vendor = VendorChoices::kAll;
        OnAPAccount();
    }
    InitLists();
    SetListsAreNew();
}

void CPayBillsForm::OnFilterVendor() {
    // A search result below kAll counts as kAll, so the dividing line or text that is not found
    // cannot become a filter of its own.
    m_filter.vendor = std::max(m_vendorChoices.OnSearch(m_vendorText, 1), VendorChoices::kAll);
    OnFilterChanged();
}

// A click into the table first stores the filter that was being typed. It was meant for the bill that stood
// in that row before, so it must not mark the one that stands there now.
void CPayBillsForm::SetListsAreNew() {
    m_listsAreNew = true;
    // Posted, so the flag outlasts the event now being handled and falls only when the message
    // loop comes round to it.
    AfterEvent([](CPayBillsForm& form) { form.m_listsAreNew = false; });
}

// The window's handle is captured and not the form, because the form may be gone by the time the
// message runs. The form is then looked up again, and if the window has closed or belongs to
// another kind of form, the action is dropped. Actions should work on the form they are given and
// not capture this.
void CPayBillsForm::AfterEvent(const std::function<void(CPayBillsForm&)>& action) {
    MessageLoop::Post([handle = GetWindow(), action] {
        FormWinTag* window = FormWinHandleFromWindow(handle);
        if (auto* form = dynamic_cast<CPayBillsForm*>(window ? FormOfWindow(window) : nullptr)) action(*form);
    });
}

bool CPayBillsForm::ConfirmChangeWhichBills() {
    constexpr int16_t kQuestions = 4900, kTitle = 255, kClearsSelections = 256;
    // The question is asked only if there are marks to lose; paying by the partner skips it even
    // then.
    return m_markedCount == 0 || m_paymentType == kPayByPartner ||
           MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, kClearsSelections, 0);
}

void CPayBillsForm::ShowFilterBy() {
    // The way back from OnFilterVendor: the text is derived from the stored choice, which also
    // replaces a half-typed name.
    m_vendorChoices.GetItemText(m_filter.vendor, m_vendorText);
    FormWinSetObjEnabled(GetHFormWin(), kDueDate, !m_filter.showAllBills);
    Refresh({kDueOnOrBefore, kShowAll, kDueDate, kAPAccount, kVendorFilter});
}

// --- In which order ---

namespace {

using Bill = const PayBillsTxlItem&;

// A bill without a due date is sorted as due on its own date.
int64_t DayDue(Bill bill) {
    return (bill.GetDueDate().IsZero() ? bill.GetBillDate() : bill.GetDueDate()).AsULong();
}
int64_t DayOfBill(Bill bill) {
    return bill.GetBillDate().AsULong();
}
// Without a discount date the due day takes its place, and without that the bill's date.
int64_t DayOfDiscount(Bill bill) {
    return bill.GetDiscountDate().IsZero() ? DayDue(bill) : bill.GetDiscountDate().AsULong();
}

// The column is the place in BindersOf, by which OnHeaderClick finds the rule; the kind is passed
// on to the list's criteria. The rules must stand in the order of BillSort, since SortBills uses
// it as the index. Amounts due and payments are negative in the rows and are negated for their
// key: -50 sorts as 50. For bill numbers the second key carries the address of the text, not a
// number.
struct SortRule {
    int16_t column, kind;
    int64_t (*first)(Bill), (*second)(Bill);
};
// By BillSort. Amounts are sorted as they are shown, and like dates: by the first key, then by the second.
constexpr SortRule kSortRules[kBillSorts] = {
    {1, TCritType::kByDueDate, &DayDue, &DayOfBill},
    {4, TCritType::kByDiscountDate, &DayDue, &DayOfDiscount},
    {2, TCritType::kByNameToo, &DayDue, [](Bill bill) -> int64_t { return bill.GetVendor().GetRecNum(); }},
    {5, TCritType::kByDueDate, [](Bill bill) { return -bill.GetAmountDue().Figure(); }, &DayOfBill},
    {3, TCritType::kByNumberToo, &DayOfBill,
     [](Bill bill) { return reinterpret_cast<int64_t>(bill.GetBillNumber()); }},
    {6, TCritType::kByDueDate, [](Bill bill) { return bill.GetDiscount().Figure(); }, &DayOfBill},
    {7, TCritType::kByDueDate, [](Bill bill) { return bill.GetCreditsUsed().Figure(); }, &DayOfBill},
    {8, TCritType::kByDueDate, [](Bill bill) { return -bill.GetPayment().Figure(); }, &DayOfBill},
};

bool ValidateSortBy(int16_t sortBy) {
    return sortBy >= 0 && sortBy < kBillSorts;
}

}  // namespace

// The requested order comes first, then the remembered one; if neither is in range, m_sortBy stays
// as it was.
void CPayBillsForm::InitSortBy(int16_t sortBy) {
    if (!ValidateSortBy(sortBy)) sortBy = PurchasePrefs().GetPaybillSort();
    if (ValidateSortBy(sortBy)) m_sortBy = sortBy;
}

void CPayBillsForm::SortBills(BillSort sort, bool isAscending) {
    TxListTag* list = m_billsTxList.GetHandle();
    if (!list) return;
    const SortRule& rule = kSortRules[sort];
    // The keys are set anew each time because discounts, credits and payments change while the
    // window is open. They and the kind must be in place before SortTxList runs.
    for (int32_t row = 0; const PayBillsTxlItem* bill = m_billsTxList.GetRow(row); ++row)
        list->SetSortKeys(row, rule.first(*bill), rule.second(*bill));
    list->GetCrit()->sortKind = rule.kind;
    SortTxList(list);
    // Descending order is the finished ascending list turned round, so the second key runs
    // backwards too.
    if (!isAscending) InvertTxList(list);
}

// The highlighted bill stays so.
void CPayBillsForm::ResortBillTxList() {
    // Fetched before sorting, because the table remembers a row and not a bill; afterwards that
    // row may hold another one. The record number then leads to the new row.
    const PayBillsTxlItem* highlighted = GetHighlightedBill();
    SortBills(BillSort(m_sortBy), m_sortAscending);
    TableReinit(Table(), 1);
    if (highlighted) TableSelectRow(Table(), m_billsTxList.IndexOf(highlighted->GetRecNum()), 0, -1, 1);
    Refresh({kSortBy});
}

void CPayBillsForm::OnSortBy() {
    PurchasePrefs().SetPaybillSort(m_sortBy);
    FormObjTag* table = GetFormObjHandle(kTable);
    // The order now comes from the field, so a mark left in the header by an earlier click no
    // longer applies. Unlike here, OnHeaderClick leaves the preference alone.
    table->procedure(table, kObjMsgClearSortMark, 0, 0);
    ResortBillTxList();
}

int64_t CPayBillsForm::OnHeaderClick(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t column,
                                     int64_t) {
    // Whatever is being typed is validated first; if that fails, the rows keep their places under
    // the open field.
    if (!FormWinValidateCurObj(GetHFormWin())) return 1;
    // For a column without a rule, such as the check column 0, the search ends at kBillSorts,
    // which ValidateSortBy refuses, and m_sortBy is kept.
    const SortRule* rule = std::ranges::find(kSortRules, column, &SortRule::column);
    const auto sortBy = int16_t(rule - kSortRules);
    // Must be worked out before m_sortBy is replaced. The first click on column 5 sorts ascending,
    // a second one descending, a third ascending again.
    m_sortAscending = sortBy != m_sortBy || !m_sortAscending;
    if (ValidateSortBy(sortBy)) m_sortBy = sortBy;
    TableSetSortMark(Table(), {kSortRules[m_sortBy].column, !m_sortAscending});
    ResortBillTxList();
    return 1;
}

void CPayBillsForm::ScrollToVendor(const CName& vendor) {
    constexpr int32_t kRowsAbove = 2;
    // Sorting by vendor brings a vendor's bills together, so the first match is the start of the
    // group.
    m_sortBy = kSortByVendor;
    ResortBillTxList();
    for (int32_t row = 0; const PayBillsTxlItem* bill = m_billsTxList.GetRow(row); ++row) {
        // Two rows stay visible above the match: row 7 puts row 5 on top, while row 1 would give
        // -1 and is held at 0. If the vendor has no bill, the table is sorted but not scrolled.
        if (bill->GetVendor() == vendor) return ListItemToTop(Table()->hList, std::max(row - kRowsAbove, 0));
    }
}

// --- The table ---

namespace {

using CPayBillsTableData = RowBinders<PayBillsTxlItem, kColumns>;

CPayBillsTableData::Binders BindersOf(PayBillsTxlItem* bill) {
    using Row = PayBillsTxlItem;
    // The order sets the column numbers, on which the rules in kSortRules and the formats in
    // OnTableGetOffsets depend; change them together. Columns with only a getter cannot be edited,
    // which leaves the check mark and the payment.
    return {MakeBinder<bool>(bill, &Row::GetPaid, &Row::SetPaid, &Row::ValidatePaid),
            MakeBinder<DateType32>(bill, &Row::GetDueDate),
            MakeBinder<CName>(bill, &Row::GetVendor),
            MakeBinder<char[21]>(bill, &Row::GetBillNumber),
            MakeBinder<DateType32>(bill, &Row::GetDiscountDate),
            MakeBinder<BalType>(bill, &Row::GetAmountDue),
            MakeBinder<BalType>(bill, &Row::GetDiscount),
            MakeBinder<BalType>(bill, &Row::GetCreditsUsed),
            MakeBinder<BalType>(bill, &Row::GetPayment, &Row::SetPayment, &Row::ValidatePayment)};
}

}  // namespace

void* CPayBillsForm::OnTableAllocStringBuffer(TevraTableTag*) {
    // What the table treats as its string buffer is really an object of ours, so
    // OnTableFreeStringBuffer must cast it back to this very type to delete it.
    return new CPayBillsTableData(&BindersOf);
}
void CPayBillsForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<CPayBillsTableData*>(buffer);
}
int32_t CPayBillsForm::OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) {
    // The one buffer is pointed at a row at a time; its fields then read from and write to that
    // bill directly.
    static_cast<CPayBillsTableData*>(buffer)->Bind(m_billsTxList.GetRow(int32_t(row)));
    return 0;
}

// A line is known to the table by its bill's record number; 0 means that there is no bill in the
// row.
uint32_t CPayBillsForm::OnTableGetLine(TevraTableTag*, int64_t row) {
    const PayBillsTxlItem* bill = m_billsTxList.GetRow(int32_t(row));
    return bill ? bill->GetRecNum() : 0;
}

bool CPayBillsForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    // One format for each binder, in the same order.
    return TableSetOffsets(
               table, CPayBillsTableData::Columns({kFieldCheckColumn, kFieldDateShown, kFieldElementShown,
                                                   kFieldTextShown, kFieldDateShown, kFieldAmountShown,
                                                   kFieldAmountShown, kFieldAmountShown, kFieldAmount})) == 0;
}

bool CPayBillsForm::OnTableFooterGetOffsets(TevraTableTag* table, int16_t footer) {
    // The footer is given the addresses of the form's totals, so RecalcTransaction need only
    // change them and announce it.
    return TableInitFooter(table, nullptr, footer,
                           {{kTotalDue, kFieldAmountShown, &m_totalAmtDue},
                            {kTotalDiscount, kFieldAmountShown, &m_totalDiscount},
                            {kTotalCredits, kFieldAmountShown, &m_totalCredits},
                            {kTotalPaid, kFieldAmountShown, &m_totalAmtPaid},
                            {kTotalHomeDue, kFieldAmountShown, &m_totalHomeAmtDue},
                            {kTotalHomePaid, kFieldAmountShown, &m_totalHomeAmtPaid}}) == 0;
}

// Refused locks are told by OnLockError.
void CPayBillsForm::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    constexpr int32_t kNegativePayment = 194, kNothingDue = 1738;
    if (code == kErrNegativePayment) Warn(0, kNegativePayment);
    if (code == kErrNothingDue) Warn(0, kNothingDue);
    // Reached for every code, also a refused lock that gets no warning here, so that the cell is
    // shown again.
    TableDataChanged(table, column);
}

// --- What follows from the rows ---

CPayBillsForm::ManyChanges::ManyChanges(CPayBillsForm& form)
    : m_form(form), m_wasSuppressed(std::exchange(form.m_suppressAdvise, true)) {}

// Only the outermost guard acts. A nested one finds that changes were already suppressed, restores
// that state and leaves the rest to the outer one. The flag has to be restored first, because
// OnBillsTxListChanged does nothing while advice is off.
CPayBillsForm::ManyChanges::~ManyChanges() {
    m_form.m_suppressAdvise = m_wasSuppressed;
    if (m_wasSuppressed) return;
    m_form.HandleLockErrors();
    m_form.OnBillsTxListChanged();
}

void CPayBillsForm::OnBillsTxListChanged() {
    if (!GetAdviseState()) return;
    TableRefreshInPlace(GetHFormWin(), kTable);
    OnPayBillChanged();
}

void CPayBillsForm::OnPayBillChanged() {
    if (!GetAdviseState()) return;
    // Comes first, since the buttons that UpdateHighlightedBillInfo sets depend on the new
    // m_markedCount.
    RecalcTransaction();
    UpdateHighlightedBillInfo();
    TableInval(Table(), 0, 0);
}

// Starts from zero each time instead of adjusting old totals. Amounts due and payments are
// negative in the rows, so they are subtracted to give positive totals. With bills of -100 and
// -40, the first marked with a discount of 2, credits of 10 and a payment of -88, the totals are
// 140 due, 2, 10 and 88 paid. Unmarked bills count only towards the amount due.
void CPayBillsForm::RecalcTransaction() {
    m_markedCount = 0;
    m_totalAmtDue = m_totalDiscount = m_totalCredits = m_totalAmtPaid = BalType_ZERO_DOLLAR;
    for (const PayBillsTxlItem& bill : m_billsTxList) {
        m_totalAmtDue = m_totalAmtDue - bill.GetAmountDue();
        if (!bill.GetPaid()) continue;
        ++m_markedCount;
        m_totalDiscount = m_totalDiscount + bill.GetDiscount();
        m_totalCredits = m_totalCredits + bill.GetCreditsUsed();
        m_totalAmtPaid = m_totalAmtPaid - bill.GetPayment();
    }
    // The finished sum is converted, not each bill, so rounding happens once.
    m_totalHomeAmtDue = Working().GetCurrencyHelper()->ToHome(m_totalAmtDue);
    m_totalHomeAmtPaid = Working().GetCurrencyHelper()->ToHome(m_totalAmtPaid);
    for (Total total : {kTotalDue, kTotalDiscount, kTotalCredits, kTotalPaid, kTotalHomeDue, kTotalHomePaid})
        TableFtrDataChanged(Table(), total);
    RecalcAccntEndingBalance();
}

// Null when the active row holds no bill; callers have to test for it.
PayBillsTxlItem* CPayBillsForm::GetHighlightedBill() const {
    return m_billsTxList.GetRow(int32_t(TableGetLastActiveRow(Table())));
}

void CPayBillsForm::UpdateHighlightedBillInfo() {
    // Cleared first, so that without a highlighted bill the fields go blank instead of keeping the
    // last one's details.
    m_highlighted = {};
    if (const PayBillsTxlItem* bill = GetHighlightedBill()) {
        m_highlighted = {
            bill->GetVendor(), bill->GetTerms(), bill->GetBillNumber(),
            CalcSuggestedDiscount(bill->GetMasterRecNum(), bill->GetBillAmount(), bill->GetTerms(),
                                  bill->GetDiscountDate(), m_checkDate, kLinkVendorDiscount),
            BalType_ZERO_DOLLAR};
        CalculateAvailableCreditsInfo();
    }
    Refresh({kVendorInfo, kNumberInfo, kTermsInfo, kSuggestedDiscount, kNumberOfCredits, kUnusedCredits});
    UpdateButtonsUI();
}

// Adds to what is there, so unusedCredits and numberOfCredits must be zero beforehand. Credits
// that are used up do not count: balances of 50 and 0 give one credit and 50 unused.
void CPayBillsForm::CalculateAvailableCreditsInfo() {
    for (const CPayBillCreditTxlItem* credit : m_creditsTxList.CreditsOf(m_highlighted.vendor)) {
        const BalType balance = credit->GetCreditBalance();
        m_highlighted.unusedCredits = m_highlighted.unusedCredits + balance;
        m_highlighted.numberOfCredits += IsNonZero(balance);
    }
}

void CPayBillsForm::SetPayAllButtonText() {
    constexpr int16_t kButtonTexts = 3325, kSelectAll = 1, kClearSelections = 2;
    // The same count decides the title and, in UpdateButtonsUI, whether the window can be
    // confirmed.
    FormWinSetObjTitle(
        GetHFormWin(), kPayAll,
        MsgText(m_markedCount ? kClearSelections : kSelectAll).Get(GetKXWinInstance(), kButtonTexts));
}

void CPayBillsForm::UpdateButtonsUI() {
    FormWinTag* window = GetHFormWin();
    const PayBillsTxlItem* bill = GetHighlightedBill();
    FormWinSetObjEnabled(window, kGoToBill, bill != nullptr);
    // A discount or credits can be set only on a bill that is marked for payment.
    for (int16_t button : {kSetDiscount, kSetCredits})
        FormWinSetObjEnabled(window, button, bill && bill->GetPaid());
    FormWinSetObjEnabled(window, kPayAll, m_billsTxList.GetCount() > 0);
    SetPayAllButtonText();
    FormWinSetObjEnabled(window, kObjOk, m_markedCount > 0);
}

void CPayBillsForm::OnGoTo() {
    constexpr int32_t kChooseBillFirst = 1221;
    const PayBillsTxlItem* bill = GetHighlightedBill();
    if (!bill) return KXWarnMsgO(0, KX_HERE, kChooseBillFirst);
    EditTrans(bill->GetMasterRecNum(), bill->GetRecNum(), TVIEW_GENERIC, nullptr, kLetViewDecide);
}
