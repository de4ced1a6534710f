/*
 * Recalculates a sales document one line at a time, so AddTarg has to be given the lines in order
 * from the top. A line's amounts are first settled from what stands above it, then counted into
 * running sums for the document, the current order, the current group and the stretch since the
 * last subtotal. Subtotals, group ends and percentages read those sums and a small memory of the
 * line above, which is brought up to date only after the line is handled. Results go to the line's
 * target object where there is one, otherwise to the line itself; when only computing, the amounts
 * stay in m_now and the sums.
 */
#include "host/documents/postingmodel/invrecalc.h"

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/documents/postingmodel/nonpostingsales.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/salestaxcalc.h"
#include "host/ground/baseruntime/formslibrary.h"

using namespace KxEnumerations;

namespace {

constexpr uint64_t kLargestQuantity = 9'999'999'999'999;
constexpr uint32_t kLargestFraction = 99'999;

// A value without a figure leaves the sum untouched, so a column in which nothing was entered
// stays empty.
void Add(BalType& sum, const BalType& value) {
    if (value.HasFigure()) sum = sum + value;
}

// Null where the line has no target object or one of another kind; callers then read or set the
// line directly.
CItemTarget* ObjectOf(const TargType& line) {
    return dynamic_cast<CItemTarget*>(line.GetTarget());
}

// An empty quantity counts as one, unless the object puts another figure in its place first.
BalType QuantityInUnit(const TargType& line) {
    BalType quantity = GetUOMTargQty(&line);
    if (const CItemTarget* object = ObjectOf(line)) object->ConvertEmptyQuantity(quantity);
    return quantity.HasFigure() ? quantity : BalType_ONE_QUANTITY;
}

// This rests on the order of the enumerators: a type placed before kItemOtherCharge becomes a sale
// item in the column sums too.
bool IsSaleItem(ItemTypeType type) {
    return type <= kItemOtherCharge;
}

// While it is raised, what is set on the line is no entry of its user.
class ByRecalculation {
  public:
    // The earlier state is kept and put back, so that one of these inside another doesn't lower
    // the flag too soon.
    explicit ByRecalculation(CItemTarget& line) : m_line(line), m_before(line.GetInternalUpdate()) {
        line.SetInternalUpdate(true);
    }
    ~ByRecalculation() { m_line.SetInternalUpdate(m_before); }

  private:
    CItemTarget& m_line;
    bool m_before;
};

}  // namespace

InvRecalcType::InvRecalcType(uint8_t payments, uint8_t nominal, uint8_t leavesCosts, uint8_t onlyComputes)
    : percentPayments(payments), nominalTotals(nominal), noCost(leavesCosts), noWriteBack(onlyComputes) {
    GetCustomItemFields(m_customFields.data());
}

// The result tells only whether this line's net amount was changed. Tax, columns and the shown
// figures of lines above may have been written although it is false, and it is false whenever
// nothing is written back.
uint8_t InvRecalcType::AddTarg(TransTag* transaction, TargType* line, int32_t index) {
    const BalType before = line->GetNetAmount();
    const CItem& item = line->GetItem();
    // Such a line is passed over entirely, so a percentage below it still refers to what stands
    // above it.
    if (item.IsNotValid() && IsZero(before)) return false;
    // An amount without an item counts like one that was sold.
    m_now = {transaction,
             line,
             index,
             item.IsValid() ? item.GetType() : kItemService,
             line->GetEnteredPrice(),
             before,
             line->GetTaxAmount(),
             line->GetNomTotal()};
    // This comes before the line is counted, or the first line of a new order would still be added
    // to the sums of the one before.
    BeginOrder();
    switch (m_now.type) {
        case kItemSubtotal:
            HandleSubtotal();
            break;
        case kItemGroup:
            HandleGroupBegin();
            break;
        case kItemGroupEnd:
            HandleGroupEnd();
            break;
        case kItemSalesTaxGroup:
        case kItemNone:
            break;
        default:
            HandleNormalItem();
    }
    // Both of these follow the handlers, which need the discounts and the amount as they were
    // above this line.
    UpdateRunningDiscounts();
    RememberAmount();
    return !noWriteBack && !IsSameValue(m_now.net, before);
}

// Several orders may be on one invoice, each with subtotals that were made for it.
void InvRecalcType::BeginOrder() {
    if (m_now.line->GetLinkType() != kLinkOrderInvoice) return;
    const uint32_t from = TargNumToMasterNum(m_now.line->GetLinkedLine(), TVIEW_ANY);
    if (from == m_order) return;
    if (std::exchange(m_order, from) == 0) return;
    order = {};
    FieldFlags all;
    all.fill(true);
    ClearColumns(kWholeOrder, all);
    m_orderBegin = m_now.index;
}

// --- By kind of line ---

void InvRecalcType::HandleNormalItem() {
    // Discounts, payments and taxes below a subtotal still belong to what it summed, so they don't
    // start the columns anew.
    const bool isAside =
        m_now.type == kItemDiscount || m_now.type == kItemPayment || m_now.type == kItemSalesTax;
    if (!inGroup && !isAside) ClearColumns(kDocumentSinceSubtotal, documentSubtotalTaken);
    CountQuantity();
    // Worked out while the flags still describe the line above, and kept for further taxes that
    // follow directly.
    if (m_now.type == kItemSalesTax) m_taxLineBase = BaseOfTaxLine();
    if (m_now.rate.IsPercent()) {
        if (!keepsPercentages) CalculatePercentItem();
    } else if (m_now.type != kItemDiscount) {
        // A percentage or a discount must find the sums of the subtotal above it, so only other
        // lines with a plain price begin new ones.
        ClearTotals(inGroup ? kClearGroupSubtotal : kClearSinceSubtotal);
    }
    switch (m_now.type) {
        case kItemDiscount:
            HandleDiscount();
            break;
        case kItemPayment:
            HandlePayment();
            break;
        case kItemSalesTax:
            HandleTaxLine();
            break;
        default:
            HandleSaleItems();
    }
    // Last, because the handlers still ask what kind of line stood above.
    RememberLine();
}

void InvRecalcType::HandleSaleItems() {
    CalcAmount();
    CountInGroup(kNetTotal, m_now.net);
    if (m_now.line->GetIsTaxable()) {
        Count(kTaxableTotal, m_now.net);
        CountInGroup(kTaxableTotal, m_now.net);
        CountInGroup(kTaxTotal, m_now.tax);
    }
    Add(salesTotal, m_now.net);
    // The rate of a percentage is no price, and it has no quantity to add to the columns.
    if (!m_now.rate.IsPercent()) CountColumns();
}

void InvRecalcType::HandleDiscount() {
    BalType taxable;
    // The taxable part is taken before CalcAmount counts the discount, since an amount off is
    // shared out by totals that must not contain it yet.
    if (m_now.line->GetIsTaxable())
        taxable = m_now.rate.IsPercent() ? HandlePercentDiscountTaxes() : HandleFlatRateDiscountTaxes();
    if (!noWriteBack) m_now.line->SetTaxableDiscountAmount(taxable);
    Add(salesTotal, m_now.net);
    CalcAmount();
    Count(kDiscountTotal, m_now.net);
    CountInGroup(kNetTotal, m_now.net);
    CountInGroup(kDiscountTotal, m_now.net);
    CountInGroup(kTaxTotal, m_now.tax);
}

// The amount goes into the net total as well as into its own, which is why the sharing of a flat
// discount takes payments and tax lines out of the net again.
void InvRecalcType::CountAside(IR_TOTALS total) {
    CalcAmount();
    Count(total, m_now.net);
    CountInGroup(kNetTotal, m_now.net);
    CountInGroup(total, m_now.net);
}

void InvRecalcType::HandleGroupBegin() {
    // ClearTotals empties the sums since a subtotal only where one was taken. Setting the flag
    // first makes it drop what an earlier group has left.
    groupSubtotalTaken[kSubtotalAmount] = true;
    ClearTotals(kClearSinceSubtotal | kClearGroup | kClearGroupSubtotal);
    ForgetLine();
    inGroup = true;
    const BalType sets = QuantityInUnit(*m_now.line);
    // Outside the group its sets are what counts: two sets of a group add 2 here, while the
    // quantities of its members go only to the group's own sums.
    for (SumLevel level : {kWholeDocument, kDocumentSinceSubtotal, kWholeOrder})
        Add(sums[kSubtotalQuantity][level], sets);
}

void InvRecalcType::HandleGroupEnd() {
    // The end line shows the group's sum but is not counted, as the members are in the document's
    // totals already. The group's totals are kept, because a percentage directly below is taken of
    // them.
    PutAmount(group[kNetTotal]);
    PutGrossAmount(group[kNetTotal] + group[kTaxTotal]);
    ForgetLine();
    inGroup = false;
    // This has to come after ForgetLine, which lowers the same flag.
    lastWasGroupEnd = true;
    FieldFlags all;
    all.fill(true);
    ClearColumns(kGroupSinceSubtotal, all);
}

// --- Percentages ---

// What stands above: a subtotal, the end of a group, or an ordinary line.
BalType InvRecalcType::BaseFor(IR_TOTALS total, const BalType& otherwise) const {
    if (FollowsSubtotal()) return CurrentTotals()[total];
    return FollowsGroupEnd() ? group[total] : otherwise;
}

BalType InvRecalcType::DerivePreviousAmount(IR_TOTALS total, uint8_t notOfDiscounts) const {
    // For taxable amounts the flag gives an empty base directly below a discount, unless a
    // subtotal or a group end provides one.
    if (total == kTaxableTotal)
        return BaseFor(total, lastWasDiscount && notOfDiscounts ? BalType() : m_lastTaxable);
    // The line above has a payment or tax amount only if it was of that kind; its net amount is
    // there in any case.
    const bool isThere = total == kNetTotal || (total == kPaymentTotal && lastWasPayment) ||
                         (total == kTaxLineTotal && lastWasTaxLine);
    return BaseFor(total, isThere ? lastAmount : BalType());
}

// Discounts that follow each other are all taken of the same amount.
BalType InvRecalcType::GetBaseFor(const TargType& percentage) const {
    // Below a subtotal of 100, a first discount of 10 percent brings the net total to 90. Taking
    // off the running discounts, 90 - (-10), gives 100 again, so a second one of 10 percent is 10
    // as well. Below an ordinary line nothing needs to be taken off, since discounts don't change
    // lastAmount.
    const BalType above = DerivePreviousAmount(kNetTotal, true);
    const bool isDiscount = percentage.GetItem().GetType() == kItemDiscount;
    return isDiscount ? above - BaseFor(kRunningDiscounts, BalType()) : above;
}

BalType InvRecalcType::ShareOfAmountAbove() const {
    const BalType base = GetBaseFor(*m_now.line), share = BalMultiply(base, m_now.rate);
    // Only a line that is written back and has a transaction may get something other than the
    // plain percentage.
    const bool isPart = !noWriteBack && m_now.transaction;
    return isPart ? RestOfPercentage(*m_now.line, *m_now.transaction, base, share) : share;
}

// Several taxes that follow each other are all taken of the same amount.
BalType InvRecalcType::BaseOfTaxLine() const {
    // With 100 taxable, taxes of 5 and 2 percent come to 5 and 2; the second is not taken of the
    // first.
    return lastWasTaxLine ? m_taxLineBase : DerivePreviousAmount(kTaxableTotal, true);
}

void InvRecalcType::CalculatePercentItem() {
    const CItem taxItem = m_now.line->GetSalesTaxCode().GetSalesTaxItem();
    const BalType& markup = m_now.line->GetMarkup();
    if (m_now.type == kItemSalesTax) {
        const BalType tax = BalMultiply(m_taxLineBase, m_now.rate);
        // The empty item means that no tax is computed on the tax itself.
        PutComputed(tax, tax, CItem());
    } else if (m_now.type == kItemPayment && percentPayments) {
        PutComputed(BalMultiply(DerivePreviousAmount(kNetTotal, true), m_now.rate), m_now.nominal, CItem());
    } else if (m_now.type == kItemDiscount) {
        const BalType discount = ShareOfAmountAbove();
        PutComputed(discount, discount, taxItem);
    } else {
        const BalType nominal = ShareOfAmountAbove();
        const bool hasMarkup = IsNonZero(markup);
        // A markup given as an amount has the opposite sign of what it adds. On a nominal 100,
        // both 10 percent and an amount of -10 give a net of 110.
        const BalType added = markup.IsPercent() ? BalMultiply(nominal, markup) : -markup;
        PutComputed(hasMarkup ? nominal + added : nominal, nominal, taxItem);
    }
}

// PutAmount comes first: it sets m_now.net, with which PutCombinedAmount compares to see whether
// there is more to post than the net amount.
void InvRecalcType::PutComputed(const BalType& net, const BalType& nominal, const CItem& taxItem) {
    const BalType tax = SalesTaxCalc::TaxAmtFromNetAmt(net, taxItem);
    PutAmount(net);
    PutTaxAmount(tax);
    PutNominalTotals(nominal, nominal + SalesTaxCalc::TaxAmtFromNetAmt(nominal, taxItem));
    PutGrossAmount(net + tax);
    PutCombinedAmount(net + SalesTaxCalc::GetPartialTaxAmtFromTaxAmt(tax, taxItem));
}

BalType InvRecalcType::HandlePercentDiscountTaxes() {
    const BalType base = BaseFor(kTaxableTotal, m_lastTaxable) - BaseFor(kRunningTaxableDiscounts, BalType());
    // Where all that is discounted is taxable, the discount itself is used, so that the two can't
    // differ by rounding or by a share that was adjusted. Otherwise, with 60 taxable out of 100
    // and a rate of -10 percent, -6 of the -10 is taxable.
    const bool isAll = base == GetBaseFor(*m_now.line);
    const BalType taxable = isAll ? m_now.net : BalMultiply(base, m_now.rate);
    for (IR_TOTALS total : {kTaxableTotal, kTaxableDiscountTotal, kRunningTaxableDiscounts}) {
        Count(total, taxable);
        CountInGroup(total, taxable);
    }
    return taxable;
}

// An amount off is shared out between what is taxable and what is not. Where returns make one of the two
// larger than both together, no more than all of it is taxable.
BalType InvRecalcType::HandleFlatRateDiscountTaxes() {
    auto takeShare = [this](Totals& totals) {
        // Earlier discounts are taken out of both figures, so that successive ones are shared in
        // the same proportion. With 60 of 100 taxable, 20 off gives -12. For another 10 off, the
        // figures are 48 + 12 = 60 and 80 + 20 = 100 again, which gives -6.
        const BalType taxable = totals[kTaxableTotal] - totals[kTaxableDiscountTotal];
        const BalType all =
            totals[kNetTotal] - totals[kPaymentTotal] - totals[kTaxLineTotal] - totals[kDiscountTotal];
        // There is no proportion to share by, and BalScale would divide by zero.
        if (IsZero(all)) return BalType();
        BalType share = BalScale(m_now.net, taxable, all);
        // With -50 taxable and 150 not, 20 off would give a taxable share of +10; it becomes none.
        if (IsNonZero(share) && share.IsNegative() != m_now.net.IsNegative()) share = BalType();
        // With 150 taxable and -50 not, 20 off would give -30; it is held at -20.
        if (BalAbsCompare(share, m_now.net) > 0) share = m_now.net;
        Add(totals[kTaxableTotal], share);
        Add(totals[kTaxableDiscountTotal], share);
        return share;
    };
    // Each set of sums has its own proportion, so their shares may differ. The line is given that
    // of the whole document.
    takeShare(sinceSubtotal);
    if (inGroup) {
        takeShare(group);
        takeShare(groupSinceSubtotal);
    }
    takeShare(order);
    return takeShare(document);
}

// --- Sums ---

void InvRecalcType::Count(IR_TOTALS total, const BalType& value) {
    Add(document[total], value);
    Add(order[total], value);
    Add(sinceSubtotal[total], value);
}
void InvRecalcType::CountInGroup(IR_TOTALS total, const BalType& value) {
    // Outside a group its sums stay as they were at its end, for percentages that follow it.
    if (!inGroup) return;
    Add(group[total], value);
    Add(groupSinceSubtotal[total], value);
}

void InvRecalcType::CalcAmount() {
    const BalType& markup = m_now.line->GetMarkup();
    Count(kNetTotal, m_now.net);
    // Tax is kept here only since the last subtotal, for the gross amount of the next one; groups
    // count theirs separately.
    Add(sinceSubtotal[kTaxTotal], m_now.tax);
    // The total holds nominal less net, the sign that a markup amount already has: from 100 to 110
    // both forms count -10.
    if (markup.HasFigure()) Count(kMarkupTotal, markup.IsPercent() ? m_now.nominal - m_now.net : markup);
    Count(kNominalTotal, m_now.nominal);
}

void InvRecalcType::CountQuantity() {
    const TargType& line = *m_now.line;
    if (line.GetIsSalesOrder()) {
        const bool isFlatDiscount = m_now.type == kItemDiscount && !m_now.rate.IsPercent();
        // On sales orders percentages have no quantity, and of the items beyond the sale items
        // only a flat discount is counted.
        if (m_now.rate.IsPercent() || (!IsSaleItem(m_now.type) && !isFlatDiscount)) return;
        Add(quantityTotal, line.GetQuantity().HasFigure() ? line.GetQuantity() : BalType_ONE_QUANTITY);
    } else {
        const auto isReceivable = GetFormsLibrary().TargIsReceivable;
        // The function comes from a library and may not be there; then no quantity is counted for
        // these lines.
        if (!isReceivable || !isReceivable(&line)) return;
        BalType quantity = line.GetQuantity();
        if (const CItemTarget* object = ObjectOf(line)) object->ConvertEmptyQuantity(quantity);
        Add(quantityTotal, quantity);
    }
    const BalType largest = QntyCreate(kBalPositive, kLargestQuantity, kLargestFraction, 0);
    // A total that overflows is held at the largest quantity with its sign, and further lines are
    // added to that.
    if (quantityTotal.IsError() || BalAbsCompare(quantityTotal, largest) > 0)
        quantityTotal = quantityTotal.IsNegative() ? -largest : largest;
}

void InvRecalcType::CountColumns() {
    TargType& line = *m_now.line;
    const BalType quantity = QuantityInUnit(line);
    if (m_now.type != kItemOtherCharge) {
        for (SumLevel level : {kWholeDocument, kDocumentSinceSubtotal})
            Add(sums[kSubtotalQuantity][size_t(inGroup ? level + kWholeGroup : level)], quantity);
        if (!inGroup) Add(sums[kSubtotalQuantity][kWholeOrder], quantity);
    }
    CountColumn(kSubtotalPrice, m_now.rate, quantity);
    CountColumn(kSubtotalCost, EnteredIn(line, kSubtotalCost), quantity);
    // A subtotal by quantity may have left a multiplied cost on the line. The entered one is put
    // back, so that it shows again if that subtotal is gone; one that is still there multiplies it
    // anew.
    PutColumn(line, kSubtotalCost, line.GetOriginalCostPrice());
    for (int32_t i = 0; i < kCustomItemFields; ++i) {
        if (!IsNumericCustomField(i)) continue;
        const BalType value = EnteredIn(line, kSubtotalFirstCustom + i);
        CountColumn(kSubtotalFirstCustom + i, value, quantity);
        PutCustomText(line, i, line.GetCustFieldDataOriginalAt(i), false);
    }
}

// Plain and multiplied sums are kept side by side, since only the subtotal further down says which
// it wants. The quantity counts without its sign, so a returned item adds to the column too.
// Unlike quantities, values inside a group go to the document's levels as well.
void InvRecalcType::CountColumn(int32_t field, const BalType& value, const BalType& quantity) {
    const BalType all = BalMultiplyQnty(value, BalAbs(quantity));
    for (int32_t level = kWholeDocument; level < kSumLevels; ++level) {
        if (!inGroup && (level == kWholeGroup || level == kGroupSinceSubtotal)) continue;
        Add(sums[size_t(field)][size_t(level)], value);
        Add(sumsByQuantity[size_t(field)][size_t(level)], all);
    }
}

void InvRecalcType::UpdateRunningDiscounts() {
    if (m_now.type == kItemDiscount) {
        Count(kRunningDiscounts, m_now.net);
        CountInGroup(kRunningDiscounts, m_now.net);
        return;
    }
    // Any other kind of line ends the run of discounts, so the next discount starts from what then
    // stands above it.
    for (Totals* totals : {&group, &groupSinceSubtotal, &document, &sinceSubtotal, &order})
        (*totals)[kRunningDiscounts] = (*totals)[kRunningTaxableDiscounts] = BalType();
}

void InvRecalcType::ClearTotals(int32_t mask) {
    FieldFlags all;
    all.fill(true);
    if (mask & kClearDocument) document = {};
    if (mask & kClearGroup) {
        group = {};
        ClearColumns(kWholeGroup, all);
    }
    if (mask & kClearSinceSubtotal) {
        // Sums that a subtotal has shown are kept until now for the percentages and discounts
        // below it. Without a subtotal in between, they simply go on growing.
        if (documentSubtotalTaken[kSubtotalAmount]) sinceSubtotal = {};
        ClearColumns(kDocumentSinceSubtotal, documentSubtotalTaken);
    }
    if (mask & kClearGroupSubtotal) {
        if (groupSubtotalTaken[kSubtotalAmount]) groupSinceSubtotal = {};
        ClearColumns(kGroupSinceSubtotal, groupSubtotalTaken);
    }
    // The flags are lowered last, as the steps above decide by them what to empty.
    if (mask & (kClearSinceSubtotal | kClearGroupSubtotal)) documentSubtotalTaken = groupSubtotalTaken = {};
}

void InvRecalcType::ClearColumns(SumLevel level, const FieldFlags& which) {
    // The amount has no column here; its sums are in the Totals.
    for (size_t field = kSubtotalQuantity; field < kSubtotalFieldCount; ++field) {
        if (which[field]) sums[field][level] = sumsByQuantity[field][level] = BalType();
    }
}

const InvRecalcType::Totals& InvRecalcType::CurrentTotals() const {
    // A subtotal directly below another goes back to the start. After 10 and 20, a subtotal gives
    // 30; after a further 5, the next gives 5 and one right below it 35. Discounts below that one
    // keep referring to the 35.
    const bool fromStart = isSubtotalOfSubtotals[kSubtotalAmount] || discountAfterDoubleSubtotal;
    if (inGroup) return fromStart ? group : groupSinceSubtotal;
    return !fromStart ? sinceSubtotal : m_sumsOrder ? order : document;
}
SumLevel InvRecalcType::GetSubTotalIndexBaseOnFlags(int32_t field) const {
    // Decided for each column by itself, since two subtotals below each other need not sum the
    // same columns.
    const bool fromStart = isSubtotalOfSubtotals[size_t(field)];
    if (inGroup) return fromStart ? kWholeGroup : kGroupSinceSubtotal;
    return !fromStart ? kDocumentSinceSubtotal : m_sumsOrder ? kWholeOrder : kWholeDocument;
}

void InvRecalcType::RememberLine() {
    lastWasDiscount = m_now.type == kItemDiscount;
    lastWasPayment = m_now.type == kItemPayment;
    lastWasTaxLine = m_now.type == kItemSalesTax;
    if (lastWasDiscount) {
        // These are gathered rather than set, so that the second and third discount in a row still
        // know what stood above the first. They read the flags that are lowered at the end.
        discountAfterSubtotal |= lastWasSubtotal[kSubtotalAmount];
        discountAfterGroupEnd |= lastWasGroupEnd;
        discountAfterDoubleSubtotal |= isSubtotalOfSubtotals[kSubtotalAmount];
    } else {
        discountAfterSubtotal = discountAfterGroupEnd = discountAfterDoubleSubtotal = false;
        if (lastWasPayment) lastWasTaxable = false;
        // Discounts and tax lines leave the flag as it was, so it goes on describing the line that
        // they refer to.
        if (!lastWasPayment && !lastWasTaxLine) lastWasTaxable = m_now.line->GetIsTaxable();
    }
    lastWasSubtotal = isSubtotalOfSubtotals = {};
    lastWasGroupEnd = false;
}

// A percentage below a discount is taken of what that discounts. One below costs is taken of what the
// customer sees there: the price with its markup, or all that is printed as one line.
void InvRecalcType::RememberAmount() {
    // Markups and joint printing are followed on discounts too, so both come before the return
    // below.
    const std::vector<MarkupShares::Share> shares = m_markups.Add(m_now.index, *m_now.line);
    const bool isTogether = m_now.line->GetDontPrintTarg();
    const bool isSameOnPaper = std::exchange(m_isPrintedTogether, isTogether) && isTogether;
    if (m_now.type == kItemDiscount) return;
    if (m_now.rate.IsPercent()) {
        // lastAmount stays, so percentages below each other share one base; whether it is taxable
        // now depends on this line.
        m_lastTaxable = lastWasTaxable ? lastAmount : BalType();
    } else if (isSameOnPaper) {
        lastAmount = lastAmount + m_now.net;
        if (lastWasTaxable) m_lastTaxable = m_lastTaxable + m_now.net;
    } else if (shares.empty()) {
        lastAmount = m_now.net;
        m_lastTaxable = lastWasTaxable ? lastAmount : BalType();
        m_lastAmountAt = m_now.index;
    } else if (shares.back().row == m_lastAmountAt) {
        // The line is a markup whose last share falls on the remembered line, so that line's
        // amount grows by it. A markup that ends on another line changes nothing here.
        lastAmount = lastAmount + shares.back().amount;
        if (IsNonZero(m_lastTaxable)) m_lastTaxable = lastAmount;
    }
}

void InvRecalcType::ForgetLine() {
    lastWasSubtotal = isSubtotalOfSubtotals = {};
    lastWasTaxable = lastWasGroupEnd = lastWasDiscount = lastWasPayment = lastWasTaxLine = false;
    discountAfterSubtotal = discountAfterGroupEnd = discountAfterDoubleSubtotal = false;
}

// --- Subtotals ---

void InvRecalcType::TurnOnLastWasSubFlag(int32_t field) {
    // Tested before the flag is raised, or a single subtotal would already pass for a second one.
    if (lastWasSubtotal[size_t(field)]) isSubtotalOfSubtotals[size_t(field)] = true;
    lastWasSubtotal[size_t(field)] = true;
}
// Nothing is emptied yet; the flag only lets the next ordinary line begin new sums.
void InvRecalcType::TakeSubtotal(int32_t field) {
    (inGroup ? groupSubtotalTaken : documentSubtotalTaken)[size_t(field)] = true;
}

void InvRecalcType::HandleSubtotal() {
    // ForgetLine would lower these too, and a subtotal directly below another could no longer be
    // told from a first one.
    const FieldFlags subtotals = lastWasSubtotal, doubled = isSubtotalOfSubtotals;
    ForgetLine();
    lastWasSubtotal = subtotals;
    isSubtotalOfSubtotals = doubled;
    m_sumsOrder = m_now.line->GetLinkType() == kLinkOrderInvoice;
    const CItem& item = m_now.line->GetItem();
    m_subtotalFields.Load(item.GetSubTotalFields(), item.GetSubTotalFieldsMultiplier());
    if (m_subtotalFields.SubTotalAmountOn()) {
        // Here and for the columns below, the flag is raised before the sum is read, because it
        // decides which sum that is.
        TurnOnLastWasSubFlag(kSubtotalAmount);
        PutAmount(CurrentTotals()[kNetTotal]);
        PutGrossAmount(m_now.net + sinceSubtotal[kTaxTotal]);
        TakeSubtotal(kSubtotalAmount);
    } else {
        PutAmount(refBalEmptyDollar());
    }
    if (m_subtotalFields.SubTotalQuantityOn()) {
        TurnOnLastWasSubFlag(kSubtotalQuantity);
        PutQuantity(sums[kSubtotalQuantity][GetSubTotalIndexBaseOnFlags(kSubtotalQuantity)]);
        TakeSubtotal(kSubtotalQuantity);
    }
    if (IsPriceSummed()) {
        TurnOnLastWasSubFlag(kSubtotalPrice);
        PutUnitPrice(sums[kSubtotalPrice][GetSubTotalIndexBaseOnFlags(kSubtotalPrice)]);
        TakeSubtotal(kSubtotalPrice);
    } else if (nominalTotals) {
        PutUnitPrice(refBalEmptyQty());
    }
    if (!noCost && m_subtotalFields.SubTotalCostOn())
        SubtotalColumn(kSubtotalCost, m_subtotalFields.SubTotalCostMultWithQtyOn());
    for (int32_t i = 0; i < kCustomItemFields; ++i) {
        if (IsNumericCustomField(i) && m_subtotalFields.SubTotalCustomFieldOn(i))
            SubtotalColumn(kSubtotalFirstCustom + i, m_subtotalFields.SubTotalCustomFieldMultWithQtyOn(i));
    }
}

// Sales that don't post yet show prices or costs there, as they are set.
bool InvRecalcType::IsPriceSummed() const {
    bool showsCost = noCost;
    if (nominalTotals) {
        const CTarget* object = m_now.line->GetTarget();
        // Null for a line without an object as well as for another kind of transaction; neither
        // has a price to sum.
        const auto* sale =
            dynamic_cast<const CNonPostingSalesTransaction*>(object ? object->GetTransaction() : nullptr);
        if (!sale) return false;
        showsCost = sale->GetShowsCost();
    }
    return showsCost ? m_subtotalFields.SubTotalCostOn() : m_subtotalFields.SubTotalPriceOn();
}

void InvRecalcType::SubtotalColumn(int32_t field, bool byQuantity) {
    TurnOnLastWasSubFlag(field);
    const bool isOfSubtotals = isSubtotalOfSubtotals[size_t(field)];
    // The lines above are rewritten first, because the sum taken from them below reads what they
    // show. With costs of 4 and 5 for quantities of 3 and 2, they show 12 and 10 and the subtotal
    // 22 by quantity, otherwise 4, 5 and 9.
    if (!isOfSubtotals) UpdateOnPrevTargets(field, byQuantity);
    const SumLevel level = GetSubTotalIndexBaseOnFlags(field);
    const BalType& plain = sums[size_t(field)][level];
    const bool isOfLines = isOfSubtotals || PrevTargetWasGroupEnd(field);
    PutColumn(*m_now.line, field,
              isOfLines    ? GetTotalOnPrevTargets(field, true)
              : byQuantity ? sumsByQuantity[size_t(field)][level]
                           : plain);
    if (const int32_t i = field - kSubtotalFirstCustom; i >= 0)
        PutCustomText(*m_now.line, i, CustomTextOf(i, plain), true);
    TakeSubtotal(field);
}

template <class Visit>
void InvRecalcType::VisitPrevTargets(Visit visit) const {
    // Goes upwards from the line above until the visitor returns false. A subtotal made for an
    // order stops at that order's first line, so it can't touch those of another.
    const int32_t first = m_sumsOrder ? m_orderBegin : 1;
    for (int32_t n = m_now.index - 1; n >= first && m_now.transaction; --n) {
        TargType* line = m_now.transaction->GetTarget(n);
        if (line && line->GetItem().IsValid() && !visit(*line, line->GetItem().GetType())) return;
    }
}

namespace {

// Whether the line is a subtotal of that column.
bool IsSubtotalOf(const TargType& line, int32_t field) {
    if (line.GetItem().GetType() != kItemSubtotal) return false;
    // Loaded from that line's own item; m_subtotalFields describes the subtotal that is being
    // handled. The field has to be the cost or a custom one, here and in EnteredIn and ShownIn.
    CSubTotalFieldsMgr fields;
    fields.Load(line.GetItem().GetSubTotalFields(), line.GetItem().GetSubTotalFieldsMultiplier());
    return field == kSubtotalCost ? fields.SubTotalCostOn()
                                  : fields.SubTotalCustomFieldOn(field - kSubtotalFirstCustom);
}

}  // namespace

bool InvRecalcType::PrevTargetWasGroupEnd(int32_t field) const {
    bool isGroupEnd = false;
    VisitPrevTargets([&](const TargType& line, ItemTypeType type) {
        isGroupEnd = type == kItemGroupEnd;
        // Only subtotals of other columns are passed, so the answer is that of the first line
        // above them.
        return type == kItemSubtotal && !IsSubtotalOf(line, field);
    });
    return isGroupEnd;
}

void InvRecalcType::UpdateOnPrevTargets(int32_t field, bool byQuantity) const {
    VisitPrevTargets([&](TargType& line, ItemTypeType type) {
        // Inside a group its beginning is the limit, otherwise the previous subtotal of this
        // column, whose lines are done already.
        if ((type == kItemGroup && inGroup) || IsSubtotalOf(line, field)) return false;
        if (!IsSaleItem(type)) return true;
        // It starts from the entered value, so repeating the calculation gives 4 x 3 = 12 again
        // and not 36.
        const BalType value = EnteredIn(line, field);
        PutColumn(line, field, byQuantity ? BalMultiplyQnty(value, BalAbs(QuantityInUnit(line))) : value);
        return true;
    });
}

BalType InvRecalcType::GetTotalOnPrevTargets(int32_t field, bool passesSubtotal) const {
    BalType total;
    VisitPrevTargets([&](const TargType& line, ItemTypeType type) {
        // A subtotal of subtotals passes the earlier ones and adds up the lines beyond them; the
        // subtotals themselves are no sale items and aren't added.
        if ((type == kItemGroup && inGroup) || (IsSubtotalOf(line, field) && !passesSubtotal)) return false;
        if (IsSaleItem(type)) Add(total, ShownIn(line, field));
        return true;
    });
    return total;
}

// --- To the line ---

void InvRecalcType::PutAmount(const BalType& amount) {
    // Set even when nothing is written, since the sums are counted from it.
    m_now.net = amount;
    if (noWriteBack) return;
    CItemTarget* object = ObjectOf(*m_now.line);
    object ? object->SetCalculatedAmount(amount) : m_now.line->SetNetAmount(amount);
}
// With nothing but the amount itself to post, it is posted already.
void InvRecalcType::PutCombinedAmount(const BalType& amount) const {
    if (noWriteBack || amount == m_now.net) return;
    CTarget* object = m_now.line->GetTarget();
    object ? object->SetCombinedAmount(amount) : m_now.line->SetAllAmounts(amount, 1);
}
void InvRecalcType::PutGrossAmount(const BalType& amount) const {
    if (noWriteBack) return;
    CItemTarget* object = ObjectOf(*m_now.line);
    object ? object->SetCalculatedGrossAmount(amount) : m_now.line->SetGrossAmount(amount);
}
void InvRecalcType::PutTaxAmount(const BalType& tax) {
    m_now.tax = tax;
    if (noWriteBack) return;
    CTarget* object = m_now.line->GetTarget();
    object ? object->SetTaxAmount(tax) : m_now.line->SetTaxAmount(tax);
}
void InvRecalcType::PutNominalTotals(const BalType& total, const BalType& gross) {
    m_now.nominal = total;
    // The line keeps its stored nominal total unless these totals are asked for, but m_now has the
    // new one for the sums.
    if (noWriteBack || !nominalTotals) return;
    if (auto* object = dynamic_cast<CNonPostingSalesItemTarget*>(m_now.line->GetTarget())) {
        object->SetNomTotal(total);
        object->SetGrossNomTotal(gross);
    } else {
        m_now.line->SetNomTotal(total);
    }
}

void InvRecalcType::PutUnitPrice(const BalType& price) const {
    if (noWriteBack) return;
    if (CItemTarget* object = ObjectOf(*m_now.line)) {
        ByRecalculation raised(*object);
        object->SetUnitPrice(price);
    } else {
        m_now.line->SetUnitPrice(price);
    }
}
void InvRecalcType::PutQuantity(const BalType& quantity) const {
    if (noWriteBack) return;
    if (CItemTarget* object = ObjectOf(*m_now.line)) {
        ByRecalculation raised(*object);
        object->SetQuantity(quantity);
    } else {
        m_now.line->SetQuantity(quantity);
    }
}

// Costs have a flag of their own.
void InvRecalcType::PutColumn(TargType& line, int32_t field, const BalType& value) const {
    if (const int32_t i = field - kSubtotalFirstCustom; i >= 0)
        return PutCustomText(line, i, CustomTextOf(i, value), false);
    // noWriteBack doesn't hold costs back, only noCost does; a caller that wants nothing written
    // sets both.
    if (noCost) return;
    if (CItemTarget* object = ObjectOf(line)) {
        ByRecalculation raised(*object);
        object->SetCostPrice(value);
    } else {
        line.SetCostPrice(value);
    }
}

Util::TString InvRecalcType::CustomTextOf(int32_t i, const BalType& value) const {
    // Zero is shown as an empty field.
    if (IsZero(value)) return "";
    constexpr int32_t kDecimals = 5;
    const int32_t type = m_customFields[size_t(i)].type.GetTypeId();
    if (type == kCustomTwoDecimals) return Money2Str(Qnty2Bal(value), kMoneyPlain);
    // Numeric types other than those with two or five decimals are rounded to whole numbers.
    return Money2Str(BalRound(Bal2Qnty(value), 0, type == kCustomFiveDecimals ? kDecimals : 0), kMoneyPlain);
}

void InvRecalcType::PutCustomText(TargType& line, int32_t i, const Util::TString& text,
                                  bool asEntered) const {
    // Compared with whichever of the two texts would be replaced, so that an equal one is not set
    // again.
    const char* before = asEntered ? line.GetCustFieldDataOriginalAt(i) : line.GetCustFieldDataAt(i);
    if (noWriteBack || text.Compare(before, Util::kExactCase) == Util::kEqual) return;
    if (CItemTarget* object = ObjectOf(line)) {
        ByRecalculation raised(*object);
        asEntered ? object->SetCustFldDataOriginalAt(i, text) : object->SetCustFldDataAt(i, text);
    } else {
        asEntered ? line.SetCustFieldDataOriginalAt(i, text) : line.SetCustFieldDataAt(i, text);
    }
}

BalType InvRecalcType::EnteredIn(const TargType& line, int32_t field) const {
    return field == kSubtotalCost
               ? GetUOMTargRate(line.GetOriginalCostPrice(), &line)
               : String2Qnty(line.GetCustFieldDataOriginalAt(field - kSubtotalFirstCustom));
}
// Differs from EnteredIn once a subtotal by quantity has multiplied the line's figures.
BalType InvRecalcType::ShownIn(const TargType& line, int32_t field) const {
    return field == kSubtotalCost ? line.GetCostPrice()
                                  : String2Qnty(line.GetCustFieldDataAt(field - kSubtotalFirstCustom));
}
