#include "host/documents/postingmodel/billablecosts.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

// The oldest first. A check also names the customer whom it refunds, and that is no cost. Goods that are
// received apart from their bill count once, with the bill.
std::vector<uint32_t> FindCosts(const CName& customer) {
    Sql row(
        "SELECT id FROM line WHERE name = ? AND billable = 0 AND posted AND foreignAmount <> 0 AND NOT "
        "lineKind AND "
        "view IN (?, ?, ?, ?, ?, ?, ?, ?) AND NOT EXISTS(SELECT 1 FROM account WHERE id = line.account AND "
        "(type = ? OR special = ?)) ORDER BY date, id");
    row.With(customer.GetRecNum(), TVIEW_CHECK, TVIEW_LIABCHECK, TVIEW_CCARD, TVIEW_AP_CCREFUND, TVIEW_BILL,
             TVIEW_BILLREFUND, EnhancedReceiving::IsOn() ? TVIEW_BILL : TVIEW_ITEMRECEIPT, TVIEW_GENJRNL,
             kAccntReceivable, kSpecialCustomerPrepayments);
    std::vector<uint32_t> lines;
    while (row.Next()) lines.push_back(uint32_t(row.Int(0)));
    std::erase_if(lines, &IsBilledByOrder);
    return lines;
}

// Links to orders and estimates have a type.
std::vector<TargType*> LinesFromCosts(const TransTag& sale) {
    std::vector<TargType*> lines;
    for (int32_t index = 1; TargType* line = sale.GetTarget(index); ++index) {
        if (line->GetLinkedLine() && line->GetLinkType() == kNoLink) lines.push_back(line);
    }
    return lines;
}

Util::TString TextOfCost(const TargType& cost) {
    if (!cost.GetStrMemo().IsEmpty()) return cost.GetStrMemo();
    return cost.GetItem().IsValid() ? cost.GetItem().GetName() : cost.GetAccnt().GetName();
}

// The cost or order that the line comes from has not been stored anew since.
bool IsAsTaken(const TargType& line) {
    return MomentOfLink(line).state == kLockGranted;
}

// The sale that bills the cost to that customer or a job of his, 0 none. One that was somebody else's when it
// was billed stays on his invoice.
uint32_t FindBiller(uint32_t cost, const CName& customer, uint32_t butFor = 0) {
    Sql sale("SELECT master FROM line WHERE billedCost = ? AND billedCost > 0 AND master <> ?");
    for (sale.With(cost, butFor); sale.Next();) {
        const TargType source(uint32_t(sale.Int(0)), kFeatureLookOnly);
        if (source.GetName().GetParentRoot() == customer.GetParentRoot()) return source.GetMasterRecNum();
    }
    return 0;
}

bool IsBilledTo(const TargType& cost, const CName& customer) {
    if (!cost.GetRecNum()) return false;
    const TargType stored(cost.GetRecNum(), kFeatureLookOnly);
    return (stored.GetIsReimb() == kReimbBilled && stored.GetName() == customer) ||
           FindBiller(cost.GetRecNum(), customer);
}

std::set<uint32_t> CostsBilledBy(const TransTag* sale) {
    std::set<uint32_t> costs;
    if (!sale || CTransaction::IsVoid(*sale->GetTarget(0))) return costs;
    for (int32_t index = 1; const TargType* line = sale->GetTarget(index); ++index) {
        if (line->GetBilledCost()) costs.insert(line->GetBilledCost());
    }
    return costs;
}

// With those whose line was taken out since the sale was stored.
std::vector<uint32_t> CostsFor(const CSalesTransaction& sale) {
    std::vector<uint32_t> costs = FindCosts(sale.GetName());
    const std::set<uint32_t> kept = CostsBilledBy(sale.GetTEditHandle()->t);
    for (const uint32_t cost : CostsBilledBy(sale.GetTEditHandle()->oldT)) {
        const bool isHis = TargType(cost, kFeatureLookOnly).GetName() == sale.GetName();
        if (isHis && !kept.contains(cost)) costs.push_back(cost);
    }
    return costs;
}

// A cost whose line is gone, or whose sale was voided or deleted, is still to be billed. One that was found
// to be somebody else's is billed to him once he has the sale, too.
bool FollowSale(const TransTag* previous, const TransTag* saved) {
    const std::set<uint32_t> before = CostsBilledBy(previous), kept = CostsBilledBy(saved);
    if (before.empty()) return true;
    ChangedLines changed;
    for (const uint32_t cost : before) {
        const TargType stored(cost, kFeatureLookOnly);
        const bool isBilled = FindBiller(cost, stored.GetName());
        if (!kept.contains(cost) && stored.GetIsReimb() == kReimbBilled && !isBilled)
            changed.SetIsReimb(cost, kReimbBillable);
        if (kept.contains(cost) && stored.GetIsReimb() == kReimbBillable && isBilled)
            changed.SetIsReimb(cost, kReimbBilled);
    }
    CompanyFile::AfterCommit([changed] { changed.Tell(); });
    return true;
}
const FollowUpOfRecording kFollowUp(&FollowSale);

}  // namespace

BalType CostOnSale(const TargType& cost, const CTransaction& sale) {
    const CCurrencyHelper& here = *sale.GetCurrencyHelper();
    const MasterType& purchase = cost.GetMaster();
    const bool isAsBought =
        purchase.GetCurrency() == here.GetCurrency() && purchase.GetExchangeRate() == here.GetExchangeRate();
    return isAsBought ? cost.GetForeignAmount() : here.FromHome(cost.GetAmount());
}

bool HasBillableCosts(CSalesTransaction& sale) {
    const std::set<uint32_t> taken = CostsBilledBy(sale.GetTEditHandle()->t);
    return std::ranges::any_of(CostsFor(sale), [&](uint32_t cost) { return !taken.contains(cost); });
}

ReimbType ReimbForName(const TargType& line, const CName& name) {
    if (name.IsNotValid() || name.GetType() != kNameCustomer) return kReimbNone;
    if (line.GetIsReimb() == kReimbNotBillable) return kReimbNotBillable;
    return IsBilledTo(line, name) ? kReimbBilled : kReimbBillable;
}

ReimbType ReimbForChoice(const TargType& line, ReimbType chosen) {
    return chosen == kReimbBillable && IsBilledTo(line, line.GetName()) ? kReimbBilled : chosen;
}

bool IsOfOthersOrder(const TargType& line, const CName& customer) {
    const TargType ordered(DoesLink(line.GetLinkType(), kInvoice) ? line.GetLinkedLine() : 0,
                           kFeatureLookOnly);
    return ordered.GetRecNum() && !(ordered.GetSiblingName().GetParentRoot() == customer.GetParentRoot());
}

void LeaveOrdersOfOthers(const CName& customer, TransTag& sale) {
    for (int32_t index = 1; TargType* line = sale.GetTarget(index); ++index) {
        if (IsOfOthersOrder(*line, customer) && IsAsTaken(*line)) line->SetTargToLink(0, nullptr, TVIEW_ANY);
    }
}

namespace {

// In words, with what has become of it.
bool RefuseCost(const TargType& cost, uint32_t sale) {
    const uint32_t line = cost.GetRecNum(), biller = line ? FindBiller(line, cost.GetName(), sale) : 0;
    const Util::TString source = TitleOfTransaction(cost.GetMasterRecNum());
    Util::TString why;
    if (!line) {
        why = "One of the costs on it was deleted meanwhile.";
    } else if (biller) {
        why.FormatParams("%1 has billed the cost \"%2\" of %3 meanwhile.", TitleOfTransaction(biller),
                         TextOfCost(cost), Money2Str(cost.GetForeignAmount()));
    } else {
        const char* const text = cost.GetName().IsValid()
                                     ? "%1 was changed meanwhile: its cost \"%2\" is now %3 for %4."
                                     : "%1 was changed meanwhile: its cost \"%2\" is no customer's now.";
        why.FormatParams(text, source, TextOfCost(cost), Money2Str(cost.GetForeignAmount()),
                         cost.GetName().GetQualifiedName());
    }
    why += " Take that line out, and add what is still to be billed.";
    return RefuseSave(why.c_str());
}

bool IsStillToBeBilled(const TargType& line) {
    const TargType cost(line.GetLinkedLine(), kFeatureLookOnly);
    const uint32_t sale = line.GetMasterRecNum();
    const bool isBilled =
        cost.GetIsReimb() == kReimbBilled && FindBiller(cost.GetRecNum(), cost.GetName(), sale);
    return (IsAsTaken(line) && cost.GetRecNum() && !isBilled) || RefuseCost(cost, sale);
}

}  // namespace

bool MarkTargetsAsReimbursed(TransTag* sale) {
    const std::vector<TargType*> lines = LinesFromCosts(*sale);
    if (!std::ranges::all_of(lines, [](const TargType* line) { return IsStillToBeBilled(*line); }))
        return false;
    for (const TargType* line : lines) {
        ChangedLines().SetIsReimb(line->GetLinkedLine(), kReimbBilled);
        Sql("UPDATE line SET linkedLine = 0, linkedView = 0 WHERE id = ?").With(line->GetRecNum()).Run();
        // The link has settled nothing, whatever account the cost stands on.
        for (uint32_t end : {line->GetLinkedLine(), line->GetRecNum()}) StoreOpenAmount(end);
    }
    return true;
}

bool ForgetReimbursedTargets(TransTag* sale) {
    std::set<uint32_t> purchases;
    for (TargType* line : LinesFromCosts(*sale)) {
        purchases.insert(TargNumToMasterNum(line->GetLinkedLine(), TVIEW_ANY));
        line->SetTargToLink(0, nullptr, TVIEW_ANY);
    }
    for (uint32_t purchase : purchases) TellChangedFromOutside(purchase);
    return !purchases.empty();
}

// --- Choosing ---

Util::TString TeExpTxListType::GetText() const {
    return TextOfCost(cost);
}

CReimbursableExpenseHelper::CReimbursableExpenseHelper(CSalesTransaction& sale) : m_sale(sale) {
    m_choices.serviceDate = sale.GetDate();
    const std::set<uint32_t> taken = CostsBilledBy(sale.GetTEditHandle()->t);
    for (uint32_t line : CostsFor(sale)) {
        TeExpTxListType& entry = m_entries.emplace_back();
        entry.cost.Read(line);
        entry.payee = entry.cost.GetSiblingName();
        entry.amount = CostOnSale(entry.cost, sale);
        if (taken.contains(line)) entry.state = TeExpTxListType::kFixed;
        ReleaseEntry(entry);  // it may come from a purchase order
    }
}

HRESULT CReimbursableExpenseHelper::Claim(TeExpTxListType& entry) {
    TargType& cost = entry.cost;
    if (entry.state == TeExpTxListType::kFixed) return kErrNotEditable;
    if (cost.GetLinkedLine()) return kOk;
    LockReturnInfoType info;
    TransLock* lock = TransLock::AcquireLock(
        &info, {cost.GetMasterRecNum(), cost.GetView(), cost.GetRecNum(), cost.GetWriteCount()});
    if (!lock) return kErrCostTaken;
    cost.SetTargToLink(cost.GetRecNum(), lock, cost.GetView());
    return kOk;
}
void CReimbursableExpenseHelper::ReleaseEntry(TeExpTxListType& entry) {
    entry.cost.SetTargToLink(0, nullptr, TVIEW_ANY);
}

void CReimbursableExpenseHelper::Recalc() {
    Tell("GetSubTotal");
    Tell("GetTotal");
}

BalType CReimbursableExpenseHelper::GetSubTotal() const {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const TeExpTxListType& entry : m_entries) {
        if (entry.state == TeExpTxListType::kChosen) sum = sum + entry.amount;
    }
    return sum;
}
BalType CReimbursableExpenseHelper::GetMarkupAmount() const {
    const BalType chosen = GetSubTotal();
    if (IsZero(chosen)) return BalType_ZERO_DOLLAR;
    return m_choices.markup.IsPercent() ? BalMultiply(chosen, m_choices.markup) : m_choices.markup;
}
BalType CReimbursableExpenseHelper::GetTotal() const {
    return GetSubTotal() + GetMarkupAmount();
}

// --- Adding ---

HRESULT CReimbursableExpenseHelper::PreAddReimbursablesValidate() const {
    const CAccnt& account = m_choices.markupAccount;
    if (m_choices.serviceDateChoice == kThisDate && !LegalDate(m_choices.serviceDate, 0, 0))
        return kErrNoDate;
    if (IsZero(GetMarkupAmount())) return kOk;
    if (account.IsNotValid()) return kErrNoMarkupAccount;
    const AccntTypeType type = account.GetType();
    return type == kAccntReceivable || type == kAccntPayable || type == kAccntNonPosting
               ? kErrMarkupAccountType
               : kOk;
}

// What is put on taxed costs is taxed. So these stand together when there is a markup, with their share of it
// below them, and the others do, too.
HRESULT CReimbursableExpenseHelper::AddReimbursablesToTransaction() {
    const LinesEdit edit(&m_sale);
    const int32_t before = m_sale.GetItemTargetCount();
    std::vector<const TeExpTxListType*> chosen;
    for (const TeExpTxListType& entry : m_entries) {
        if (entry.state == TeExpTxListType::kChosen) chosen.push_back(&entry);
    }
    BalType costs = GetSubTotal(), markup = GetMarkupAmount();
    const bool isSplit = IsNonZero(markup) && PrefGetPrefHandle()->GetSalesTaxEnabled();
    const auto isUntaxed = [&](const TeExpTxListType* entry) {
        return !isSplit || !TaxCodeOf(entry->cost).GetIsTaxable();
    };
    const auto taxed = std::stable_partition(chosen.begin(), chosen.end(), isUntaxed);
    HRESULT result = AddCosts({chosen.begin(), taxed}, costs, markup);
    if (SUCCEEDED(result)) result = AddCosts({taxed, chosen.end()}, costs, markup);
    if (SUCCEEDED(result)) result = HideCosts();
    if (FAILED(result)) m_sale.DeleteTargetsAt(before, m_sale.GetItemTargetCount() - before);
    return result;
}

HRESULT CReimbursableExpenseHelper::HideCosts() {
    if (std::ranges::none_of(m_entries, &TeExpTxListType::isHidden)) return kOk;
    ChangedLines changed;
    WriteTransaction write;
    for (const TeExpTxListType& entry : m_entries) {
        if (entry.isHidden) changed.SetIsReimb(entry.cost.GetRecNum(), kReimbNotBillable);
    }
    if (!write.Commit()) return kErrNotStored;
    changed.Tell();
    return kOk;
}

// A customer who pays no tax pays none on lines without an item either.
CSalesTaxCode CReimbursableExpenseHelper::TaxCodeOf(const TargType& cost) const {
    if (cost.GetItem().IsValid()) return m_sale.GetTaxCodeFor(cost.GetItem());
    const CSalesTaxCode& own = m_sale.GetSalesTaxCode();
    if (!m_choices.areTaxable) return CSalesTaxCode();
    return own.IsValid() ? own : SalesPrefs().GetDefaultTaxableCode();
}

HRESULT CReimbursableExpenseHelper::AddLine(CSalesItemTarget** out) {
    CTarget* added = nullptr;
    const HRESULT result = m_sale.AddTarget(&added);
    *out = static_cast<CSalesItemTarget*>(added);
    if (SUCCEEDED(result)) (*out)->SetPrintedTogether(m_choices.printAsOneItem);
    return result;
}

// Takes what it adds, and its share of the markup, from those sums.
HRESULT CReimbursableExpenseHelper::AddCosts(Entries entries, BalType& costs, BalType& markup) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const TeExpTxListType* entry : entries) {
        if (const HRESULT refused = AddCost(*entry); FAILED(refused)) return refused;
        sum = sum + entry->amount;
    }
    if (IsZero(sum) || IsZero(markup)) return kOk;
    const BalType share = BalScale(markup, sum, costs);
    costs = costs - sum;
    markup = markup - share;
    return IsZero(share) ? kOk : AddMarkup(share, TaxCodeOf(entries.front()->cost));
}

HRESULT CReimbursableExpenseHelper::AddCost(const TeExpTxListType& entry) {
    const TargType& cost = entry.cost;
    CSalesItemTarget* line = nullptr;
    if (const HRESULT refused = AddLine(&line); FAILED(refused)) return refused;
    if (cost.GetItem().IsValid()) {
        if (const HRESULT refused = line->SetItem(cost.GetItem()); FAILED(refused)) return refused;
        line->SetUnit(cost.GetUnit());
        line->SetSite(cost.GetSite());
        line->SetQuantity(BalNegate(cost.GetQuantity()));
    } else {
        line->SetAccnt(cost.GetAccnt());
        line->SetSalesTaxCode(TaxCodeOf(cost));
    }
    if (line->GetMemo().IsEmpty() || !cost.GetStrMemo().IsEmpty()) line->SetMemo(entry.GetText());
    line->SetClass(cost.GetClass().IsValid() ? cost.GetClass() : m_sale.GetDefaultClass());
    line->SetServiceDate(m_choices.serviceDateChoice == kThisDate ? m_choices.serviceDate : cost.GetDate());
    line->PassOn(cost);
    const bool isAll = entry.amount == CostOnSale(cost, m_sale);
    return isAll ? line->SetAmountByWorth(BalNegate(entry.amount), BalNegate(cost.GetAmount()))
                 : line->SetAmount(BalNegate(entry.amount));
}

HRESULT CReimbursableExpenseHelper::AddMarkup(const BalType& amount, const CSalesTaxCode& code) {
    constexpr int16_t kMemos = 600, kMarkup = 160;
    CSalesItemTarget* line = nullptr;
    if (const HRESULT refused = AddLine(&line); FAILED(refused)) return refused;
    line->SetAccnt(m_choices.markupAccount);
    line->SetSalesTaxCode(code);
    line->SetClass(m_sale.GetDefaultClass());
    line->SetMemo(HostText(kMemos, kMarkup));
    const BalType markup = BalNegate(amount);
    return m_choices.markup.IsPercent()
               ? line->SetAmountByWorth(markup, m_sale.GetCurrencyHelper()->ToHome(markup))
               : line->SetAmount(markup);
}
