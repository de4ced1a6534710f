/*
 * Offers the costs that can be billed on a sale, sums up the chosen ones with their markup, and
 * turns them into sale lines. The constructor fills the entries; the user's choices are then
 * written straight into them and into m_choices, so Recalc has to be called afterwards.
 * PreAddReimbursablesValidate checks these choices, and AddReimbursablesToTransaction adds the
 * lines. Amounts and quantities of costs change their sign on the way to the sale.
 */
#include "host/documents/postingmodel/choosingcosts.h"

#include <algorithm>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/changedlines.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/saleslines.h"

using namespace KxEnumerations;

Util::TString TeExpTxListType::GetText() const {
    return TextOfCost(cost);
}

// --- Choosing ---

CReimbursableExpenseHelper::CReimbursableExpenseHelper(CSalesTransaction& sale) : m_sale(sale) {
    m_choices.serviceDate = sale.GetDate();
    for (const auto& [line, isOnSale] : CostsFor(sale)) {
        TeExpTxListType& entry = m_entries.emplace_back();
        entry.cost.Read(line);
        entry.payee = entry.cost.GetSiblingName();
        entry.amount = CostOnSale(entry.cost, *sale.GetMaster());
        // Already billed here, so it can't be claimed and counts in no sum.
        if (isOnSale) entry.state = TeExpTxListType::kFixed;
        ReleaseEntry(entry);  // it may come from a purchase order
    }
}

// Locks the stored cost and links the entry's copy to it. A second claim of a linked entry
// succeeds without another lock, and a refused one leaves the entry unlinked.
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

// Entries and choices are handed out by reference and change without notice, so the totals are
// announced from here.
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
    // Nothing chosen means no markup, even if a fixed amount was entered. With 200 chosen, a
    // markup of 10 percent gives 20, and a fixed 15 stays 15.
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
    // Without a markup no line needs the account, so it may be empty or of whatever type.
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
    // New lines are counted from here, so that a failure can take away just those.
    const int32_t before = m_sale.GetItemTargetCount();
    std::vector<const TeExpTxListType*> chosen;
    for (const TeExpTxListType& entry : m_entries) {
        if (entry.state == TeExpTxListType::kChosen) chosen.push_back(&entry);
    }
    // Both are what is still to be shared out; AddCosts lowers them group by group.
    BalType costs = GetSubTotal(), markup = GetMarkupAmount();
    const bool isSplit = IsNonZero(markup) && PrefGetPrefHandle()->GetSalesTaxEnabled();
    const auto isUntaxed = [&](const TeExpTxListType* entry) {
        // Without a split all costs count as untaxed: they form one group, and the second stays
        // empty.
        return !isSplit || !TaxCodeOf(entry->cost).GetIsTaxable();
    };
    // Stable, so within each group the costs keep the order in which they were offered.
    const auto taxed = std::stable_partition(chosen.begin(), chosen.end(), isUntaxed);
    HRESULT result = AddCosts({chosen.begin(), taxed}, costs, markup);
    if (SUCCEEDED(result)) result = AddCosts({taxed, chosen.end()}, costs, markup);
    // Comes last because it writes to the company file, which deleting the new lines would not
    // undo.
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
    // Told only once the change is committed.
    changed.Tell();
    return kOk;
}

// A customer who pays no tax pays none on lines without an item either.
CSalesTaxCode CReimbursableExpenseHelper::TaxCodeOf(const TargType& cost) const {
    if (cost.GetItem().IsValid()) return m_sale.GetTaxCodeFor(cost.GetItem());
    const CSalesTaxCode& own = m_sale.GetSalesTaxCode();
    // An empty code, as the user chose not to tax costs without an item.
    if (!m_choices.areTaxable) return CSalesTaxCode();
    return own.IsValid() ? own : SalesPrefs().GetDefaultTaxableCode();
}

HRESULT CReimbursableExpenseHelper::AddLine(CSalesItemTarget** out) {
    CTarget* added = nullptr;
    const HRESULT result = m_sale.AddTarget(&added);
    *out = static_cast<CSalesItemTarget*>(added);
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
    // The rest is shared, not the original sums: with costs of 300 and a markup of 30, a first
    // group of 100 gets 10 and leaves 200 and 20, so the second gets all 20. Rounding in the first
    // share is thus made up in the last.
    const BalType share = BalScale(markup, sum, costs);
    costs = costs - sum;
    markup = markup - share;
    // A sum other than zero means there is at least one entry, so front() exists. Costs of one
    // group are alike in being taxed, and the first lends its code to the markup.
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
    // If the line has a memo by now and the cost has none, the line's own stays.
    if (line->GetMemo().IsEmpty() || !cost.GetStrMemo().IsEmpty()) line->SetMemo(entry.GetText());
    line->SetClass(cost.GetClass().IsValid() ? cost.GetClass() : m_sale.GetDefaultClass());
    line->SetServiceDate(m_choices.serviceDateChoice == kThisDate ? m_choices.serviceDate : cost.GetDate());
    line->PassOn(cost);
    // Asks for the whole markup, not for what AddCosts has left of it, so all lines get the same
    // answer.
    line->SetAtCost(IsZero(GetMarkupAmount()));
    line->SetPrintedTogether(m_choices.printAsOneItem);
    // An amount the user left alone takes its worth from the cost itself. If 80 was offered and 50
    // is to be billed, that worth no longer fits, and only the amount is set.
    const bool isAll = entry.amount == CostOnSale(cost, *m_sale.GetMaster());
    return isAll ? line->SetAmountByWorth(BalNegate(entry.amount), BalNegate(cost.GetAmount()))
                 : line->SetAmount(BalNegate(entry.amount));
}

HRESULT CReimbursableExpenseHelper::AddMarkup(const BalType& amount, const CSalesTaxCode& code) {
    CSalesItemTarget* line = nullptr;
    if (const HRESULT refused = AddLine(&line); FAILED(refused)) return refused;
    line->SetAccnt(m_choices.markupAccount);
    line->SetSalesTaxCode(code);
    line->SetClass(m_sale.GetDefaultClass());
    line->SetMemo(TextOfMarkup());
    line->SetPrintedTogether(m_choices.printAsOneItem);
    const BalType markup = BalNegate(amount);
    // A percentage is passed with its worth in home currency, a fixed amount without.
    return m_choices.markup.IsPercent()
               ? line->SetAmountByWorth(markup, m_sale.GetCurrencyHelper()->ToHome(markup))
               : line->SetAmount(markup);
}
