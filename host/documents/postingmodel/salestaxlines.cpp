/*
 * Keeps the tax lines at the very end of a transaction's targets, where they are found by counting
 * back from the last one. Put replaces them according to a tax item; Recompute fills in their
 * amounts from what is taxable and, where amounts include tax, has TakeOutIncluded lower the sales
 * lines by it. The entered price of a tax line tells both apart: a percentage means computed,
 * anything else typed. Whoever changes items or entered prices here calls AmountsChanged
 * afterwards.
 */
#include "host/documents/postingmodel/salestaxlines.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/salestaxcalc.h"
#include "host/documents/postingmodel/transaction.h"

using namespace KxEnumerations;

int32_t TransactionLines::GetTaxTargetCount() const {
    const int32_t first = FindFirstTaxTarg(&Trans());
    return first < 0 ? 0 : GetTargetCount() - first;
}
CItemTarget* TransactionLines::GetTaxTarget(int32_t i) const {
    const int32_t count = GetTaxTargetCount();
    return static_cast<CItemTarget*>(GetLineIn(GetTargetCount() - count, count, i));
}

// The first tax line holds the item that was chosen, be it a single tax or a group. The reference
// points into that line and lasts only as long as the line does.
const CItem& TransactionLines::GetTxnSalesTaxItem() const {
    static const CItem none;
    const TargType* first =
        GetTaxTargetCount() ? Trans().GetTarget(GetTargetCount() - GetTaxTargetCount()) : nullptr;
    return first ? first->GetItem() : none;
}

HRESULT TransactionLines::SetTxnSalesTaxItem(const CItem& item, CBFunctor0 except) {
    const bool isTax = item.GetType() == kItemSalesTax || item.GetType() == kItemSalesTaxGroup;
    auto store = [&] {
        SalesTaxLines(*this).Put(item);
        AmountsChanged();
    };
    return Put("GetTxnSalesTaxItem", except, GetTxnSalesTaxItem(), item, store,
               item.IsValid() && !isTax ? kErrItemNotAllowed : ValidateElement(item));
}

// The item must not be a reference into the present tax lines, since they are deleted before it is
// read; Renew makes a copy for that reason. An item that is not valid adds no line of its own,
// which is how TakeBack clears the tax.
void SalesTaxLines::Put(const CItem& item) {
    const int32_t count = m_lines.GetTaxTargetCount();
    // Each CItemTarget keeps a pointer to its line, so it has to let go while the line still
    // exists.
    for (int32_t i = 0; i < count; ++i) m_lines.GetTaxTarget(i)->LetGo();
    if (count) Trans().DeleteTargs(m_lines.GetTargetCount() - count, count);
    std::vector<CItem> taxes;
    if (item.IsValid()) taxes.push_back(item);
    for (const CItem::Member& member : item.GetMembers()) taxes.push_back(CItem(member.item));
    for (const CItem& tax : taxes) AddLine(tax);
}

// Owed to the agency of the tax; what a purchase has paid of it is owed less.
void SalesTaxLines::AddLine(const CItem& tax) {
    Trans().InsertTargs(m_lines.GetTargetCount(), 1);
    TargType& line = *Trans().GetTarget(m_lines.GetTargetCount() - 1);
    line.SetIsTransTax(true);
    line.SetItem(tax);
    line.SetStrMemo(tax.GetLongDesc());
    // The line of a group only names it. Rate, account and agency are on the lines of its members,
    // which follow.
    if (tax.GetIsGroup()) return;
    line.SetEnteredPrice(SalesTaxCalc::GetRate(tax));
    line.SetAccnt(CAccnt(kSpecialSalesTax, kMakeMissing, 0, kFeatureOrdinary));
    line.SetName(tax.GetPrefVendor());
}

// Counts only lines that carry an amount, so the line of a group is passed over: with a group of
// two taxes there are three targets, 0 and 1 give the members, and 2 gives null. The loops here
// end on that null.
TargType* TransactionLines::GetTaxLine(int32_t i) const {
    const int32_t count = GetTaxTargetCount(), first = GetTargetCount() - count;
    const bool isGroup = count && Trans().GetTarget(first)->GetItem().GetIsGroup();
    return i >= 0 && i + isGroup < count ? Trans().GetTarget(first + isGroup + i) : nullptr;
}

// --- How much ---

namespace {

// Typed in place of a percentage.
bool IsTyped(const TargType& tax) {
    return !tax.GetEnteredPrice().IsPercent();
}
// A computed line keeps the percentage it was given, even if the item has another by now. A typed
// one has lost its percentage, so the item is asked.
BalType RateOf(const TargType& tax) {
    return IsTyped(tax) ? SalesTaxCalc::GetRate(tax.GetItem()) : tax.GetEnteredPrice();
}
// What part of an amount is tax when all of it is in there.
BalType IncludedIn(const BalType& amount, const BalType& rate, const BalType& allRates) {
    return BalScale(amount, rate, BalType_HUNDRED_PCT + allRates);
}

// Relies on the order of the item types: those up to kItemOtherCharge are sold. A line without
// item counts as well.
bool IsSold(const TargType& line) {
    return line.GetItem().GetType() <= kItemOtherCharge || line.GetItem().IsNotValid();
}
BalType TaxablePart(const TargType& line) {
    if (!line.GetIsTaxable()) return BalType();
    if (line.GetItem().GetType() == kItemDiscount) return line.GetTaxableDiscountAmount();
    return IsSold(line) ? line.GetNetAmount() : BalType();
}

}  // namespace

// Leaves rate as it was when there is no tax line, so callers set it beforehand.
void TransactionLines::GetSalesTaxRate(BalType& rate) const {
    if (!GetTaxLine(0)) return;
    rate = BalType_ZERO_PCT;
    for (int32_t i = 0; const TargType* tax = GetTaxLine(i); ++i) rate = rate + RateOf(*tax);
}

// Each tax is rounded by itself.
void SalesTaxLines::Recompute(const BalType& taxable) {
    const bool isIncluded = Trans().GetMaster()->GetAmountsIncludeTax();
    BalType allRates = BalType_ZERO_PCT;
    m_lines.GetSalesTaxRate(allRates);
    bool isNew = false;
    for (int32_t i = 0; TargType* tax = m_lines.GetTaxLine(i); ++i) {
        // A typed tax stands only while the taxable amount is the one it was typed for. Typed 7.00
        // on 100.00 stays; once 120.00 is taxable, an item of 8% makes it 9.60.
        if (IsTyped(*tax) && tax->GetTaxableAmount() == taxable) continue;
        const BalType rate = RateOf(*tax);
        const BalType amount = isIncluded ? IncludedIn(taxable, rate, allRates) : BalMultiply(taxable, rate);
        tax->SetEnteredPrice(rate);
        tax->SetTaxableAmount(taxable);
        isNew |= !(tax->GetForeignAmount() == amount);
        tax->SetAllAmounts(amount);
    }
    // Needed even if no tax has changed, because amounts may have moved between lines while their
    // taxable total stayed the same.
    TakeOutIncluded();
    if (!isNew) return;
    for (const char* getter : {"GetTxnSalesTaxTotal", "GetTax1Total", "GetTax2Total"}) m_lines.Tell(getter);
}

// Where amounts include their tax, a line posts what is left without it, and all of them together exactly
// what the taxes leave: each cent that rounding brings is on the line where it arises, the rest on the last
// one. So is a tax that was typed where nothing is taxable.
void SalesTaxLines::TakeOutIncluded() {
    const bool isIncluded = Trans().GetMaster()->GetAmountsIncludeTax() && m_lines.GetTaxLine(0);
    BalType allRates = BalType_ZERO_PCT, reached, taken;
    m_lines.GetSalesTaxRate(allRates);
    TargType *last = nullptr, *untaxed = nullptr;
    // Works from the net amount, which must still include the tax after SetAllAmounts, as the last
    // line comes through here twice. A line that neither has nor had included tax is left
    // untouched; one that had it gets its full amount back.
    auto take = [](TargType& line, const BalType& tax) {
        const BalType shown = line.GetNetAmount();
        if (IsZero(tax) && !line.GetIncludedTax().HasFigure()) return;
        line.SetAllAmounts(shown - tax);
        line.SetIncludedTax(IsZero(tax) ? refBalEmptyDollar() : tax);
    };
    for (int32_t index = 1; index < m_lines.FirstEntityIndex(); ++index) {
        TargType& line = *Trans().GetTarget(index);
        const BalType part = isIncluded ? TaxablePart(line) : BalType();
        reached = reached + part;
        // The share is the tax on the running total less what earlier lines took. Three lines of
        // 0.50 at 10% reach 0.05, 0.09 and 0.14, so they take 0.05, 0.04 and 0.05; rounded singly
        // they would take 0.15.
        const BalType share = IncludedIn(reached, allRates, allRates) - taken;
        take(line, share);
        taken = taken + share;
        if (IsNonZero(part)) last = &line;
        if (isIncluded && IsSold(line) && IsNonZero(line.GetForeignAmount())) untaxed = &line;
    }
    if (!last) last = untaxed;
    // Covers what separately rounded or typed taxes differ from the shares taken above.
    if (last) take(*last, last->GetIncludedTax() + m_lines.GetTxnSalesTaxTotal() - taken);
}

BalType TransactionLines::GetTxnSalesTaxTotal() const {
    BalType total = BalType_ZERO_DOLLAR;
    for (int32_t i = 0; const TargType* tax = GetTaxLine(i); ++i) total = total + tax->GetForeignAmount();
    return total;
}

// --- Typed in place of the computed tax ---

HRESULT SalesTaxLines::PutAmount(const char* getter, int32_t i, const BalType& tax, CBFunctor0 except) {
    TargType* line = m_lines.GetTaxLine(i);
    const BalType amount = tax.HasFigure() ? Qnty2Bal(tax) : BalType(0, 0);
    // Without a line this must not run; kErrNotEditable is passed to Put for that case. Storing
    // the amount as a quantity marks the line as typed, and its taxable amount stays, so Recompute
    // leaves it alone.
    auto store = [&] {
        line->SetEnteredPrice(Bal2Qnty(amount));
        line->SetAllAmounts(amount);
        m_lines.SetModified();
        m_lines.AmountsChanged();
    };
    const HRESULT valid = !line ? kErrNotEditable : tax.IsError() ? kErrAmountTooLarge : kOk;
    return m_lines.Put(getter, except, line ? line->GetForeignAmount() : refBalEmptyDollar(), amount, store,
                       valid);
}

// Finds its own line among the tax lines by address. The line of a group is not among them and is
// refused.
HRESULT CItemTarget::SetEditedTaxAmount(const BalType& tax) {
    TransactionLines* lines = m_transaction;
    for (int32_t i = 0; const TargType* line = lines ? lines->GetTaxLine(i) : nullptr; ++i) {
        if (line != m_line) continue;
        const HRESULT result = SalesTaxLines(*lines).PutAmount("GetTxnSalesTaxTotal", i, tax, CBFunctor0());
        for (const char* getter : {"GetTax1Total", "GetTax2Total"}) lines->Tell(getter);
        return result;
    }
    return kErrNotEditable;
}

BalType TransactionLines::GetTax1Total() const {
    const TargType* tax = GetTaxLine(0);
    return tax ? tax->GetForeignAmount() : refBalEmptyDollar();
}
HRESULT TransactionLines::SetTax1Total(const BalType& tax, CBFunctor0 except) {
    return SalesTaxLines(*this).PutAmount("GetTax1Total", 0, tax, except);
}
HRESULT TransactionLines::ValidateTax1Total(const BalType& tax) const {
    return tax.IsError() ? kErrAmountTooLarge : kOk;
}
BalType TransactionLines::GetTax2Total() const {
    const TargType* tax = GetTaxLine(1);
    return tax ? tax->GetForeignAmount() : refBalEmptyDollar();
}
HRESULT TransactionLines::SetTax2Total(const BalType& tax, CBFunctor0 except) {
    return SalesTaxLines(*this).PutAmount("GetTax2Total", 1, tax, except);
}
HRESULT TransactionLines::ValidateTax2Total(const BalType& tax) const {
    return ValidateTax1Total(tax);
}

void TransactionLines::RecalculateTax() {
    if (FAILED(MayChange())) return;
    // Turns typed amounts back into percentages, so that Recompute no longer skips them.
    for (int32_t i = 0; TargType* tax = GetTaxLine(i); ++i) tax->SetEnteredPrice(RateOf(*tax));
    AmountsChanged();
}

// --- Which one ---

CItem TransactionLines::GetTaxItemOfName() const {
    const CName& customer = Source().GetName();
    const CSalesTaxCode code = customer.GetSalesTaxCode();
    // A customer without a tax code is not exempt; only a valid code that is not taxable rules the
    // tax out.
    if (SuppressesTax() || (code.IsValid() && !code.GetIsTaxable())) return CItem();
    const CItem own = customer.GetSalesTaxItem();
    return own.IsValid() ? own : SalesPrefs().GetDefaultSalesTaxItem();
}
void SalesTaxLines::TakeUp() {
    if (PrefGetPrefHandle()->GetSalesTaxEnabled()) m_lines.SetTxnSalesTaxItem(m_lines.GetTaxItemOfName());
}

// Goes past the checks of SetTxnSalesTaxItem, so it has to tell the windows itself. With sales tax
// switched off even a chosen tax is removed.
void SalesTaxLines::Renew() {
    const bool isChosen = Trans().GetMaster()->GetIsTaxChosen();
    const CItem tax = !PrefGetPrefHandle()->GetSalesTaxEnabled() ? CItem()
                      : isChosen                                 ? m_lines.GetTxnSalesTaxItem()
                                                                 : m_lines.GetTaxItemOfName();
    Put(tax);
    m_lines.Tell("GetTxnSalesTaxItem");
    m_lines.AmountsChanged();
}

// Copies the charged lines with their signs turned: 8.00 on 100.00 becomes -8.00 on -100.00. A
// percentage keeps its sign, as the taxable amount already brings the minus; a typed amount has to
// be turned too.
void SalesTaxLines::TakeBack(const TransactionLines& charged) {
    Put(CItem());
    const int32_t count = charged.GetTaxTargetCount(), first = charged.GetTargetCount() - count;
    Trans().InsertTargs(m_lines.GetTargetCount(), count);
    for (int32_t i = 0; i < count; ++i) {
        TargType& line = *Trans().GetTarget(m_lines.GetTargetCount() - count + i);
        line.CopyContent(*charged.Trans().GetTarget(first + i));
        // The copied content came from another transaction, so the view is set to this one's.
        line.SetView(m_lines.Source().GetView());
        line.SetAllAmounts(-line.GetForeignAmount());
        line.SetTaxableAmount(-line.GetTaxableAmount());
        if (IsTyped(line)) line.SetEnteredPrice(-line.GetEnteredPrice());
    }
    // Keeps a later Renew from putting the customer's tax in place of this one.
    Trans().GetMaster()->SetIsTaxChosen(true);
    m_lines.Tell("GetTxnSalesTaxItem");
    m_lines.AmountsChanged();
}

bool SalesTaxLines::CanTakeUpLate() const {
    return !Trans().GetMaster()->GetRecNum() && !m_lines.SuppressesTax() && !m_lines.UsesTaxTargets() &&
           SUCCEEDED(m_lines.MayChange());
}
void SalesTaxLines::TakeUpLate() {
    if (CanTakeUpLate()) Renew();
}
