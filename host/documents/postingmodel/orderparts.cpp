/*
 * Ties lines to the order or invoice they are a part of, and works out what the last part has to
 * cost. During a save, lines first leave other customers' orders and then join parts of orders in
 * the document; both are undone unless the save keeps them. For amounts and percentages, the whole
 * is looked up, the other parts on this and on stored documents are subtracted, and the rest is
 * used only if this part completes the whole at unchanged prices.
 */
#include "host/documents/postingmodel/orderparts.h"

#include <algorithm>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/invrecalc.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/vendorprice.h"

bool IsPartOfOrder(const TargType& line) {
    return line.GetLinkedLine() &&
           (DoesLink(line.GetLinkType(), kInvoice) || DoesLink(line.GetLinkType(), kPurchase));
}

static bool CostsThat(const TargType& part, const LinePrice& price) {
    // The price is converted to the unit of the part first, so a part in pieces can match an order
    // in boxes.
    return ChargedPriceOf(part) == price.ForOne(part.GetUnit());
}

LinePrice PriceOfOrder(const TargType& line) {
    if (!IsPartOfOrder(line)) return {};
    LinePrice price = PriceOn(TargType(line.GetLinkedLine(), kFeatureLookOnly));
    price.source = PriceSource::kOrder;
    // A price that was changed on the line is no longer the order's, and the answer is a price
    // without money.
    return CostsThat(line, price) ? price : LinePrice();
}

// --- One more line for a part ---

namespace {

bool IsOpenBeside(uint32_t ordered, const TransTag& document) {
    // The progress is asked for with this document's record number, while its lines are added up
    // here as they stand now, which may differ from what is stored.
    const OrderProgress progress = ReadOrderProgress(ordered, document.GetMaster()->GetRecNum());
    BalType taken(kBalQuantity, 0);
    for (int32_t n = 1; const TargType* line = document.GetTarget(n); ++n) {
        if (line->GetLinkedLine() == ordered) taken = taken + QuantityTakenBy(*line);
    }
    // With 6 left and 5 taken here there is still something open; with 6 taken there is not.
    return !progress.isByAmount && progress.Left() > taken;
}

}  // namespace

const TargType* FindPartToJoin(const TargType& line, const TransTag& document) {
    // A line that has a link, no item or no quantity can't join.
    if (line.GetLinkedLine() || line.GetItem().IsNotValid() || IsZero(line.GetQuantity())) return nullptr;
    for (int32_t n = 1; const TargType* part = document.GetTarget(n); ++n) {
        const bool isAlike = DoesLink(part->GetLinkType(), kUseOrders | kInvoice) && part->GetLinkedLine() &&
                             part->GetItem() == line.GetItem() &&
                             part->GetQuantity().IsNegative() == line.GetQuantity().IsNegative();
        // These two read stored lines, so they come after the plain comparisons. How much the new
        // line takes is not compared with what is open; it is enough that something is.
        if (isAlike && CostsThat(line, PriceOn(TargType(part->GetLinkedLine(), kFeatureLookOnly))) &&
            IsOpenBeside(part->GetLinkedLine(), document))
            return part;
    }
    return nullptr;
}

OrdersOfSave::OrdersOfSave(const CName& customer, TransTag& document) {
    bool isOfOrder = false;
    for (int32_t n = 1; const TargType* line = document.GetTarget(n); ++n)
        isOfOrder |= line->GetLinkedLine() && DoesLink(line->GetLinkType(), kUseOrders | kInvoice);
    if (!isOfOrder) return;
    // Leaving has to come first: a line that lost its link is free to join, and parts of a
    // stranger's order should no longer stand there to be joined.
    Leave(customer, document);
    Join(document);
}

OrdersOfSave::~OrdersOfSave() {
    // Undone from the last change back. A line that left one order and joined another is in the
    // list twice: the later entry makes it unlinked again, the earlier one restores its first
    // link. The lines must therefore outlive this object.
    for (; !m_before.empty(); m_before.pop_back()) m_before.back().second.PutOn(*m_before.back().first);
}

void OrdersOfSave::Leave(const CName& customer, TransTag& document) {
    for (int32_t n = 1; TargType* line = document.GetTarget(n); ++n) {
        // One that was changed since the line took it is refused by the save, in words.
        if (!IsOfOthersOrder(*line, customer) || MomentOfLink(*line).state != kLockGranted) continue;
        m_before.emplace_back(line, *line);
        line->SetTargToLink(0, nullptr, TVIEW_ANY);
    }
}

void OrdersOfSave::Join(TransTag& document) {
    for (int32_t n = 1; TargType* line = document.GetTarget(n); ++n) {
        const TargType* part = FindPartToJoin(*line, document);
        if (!part) continue;
        // The link is remembered before it is overwritten. From then on the line counts as taken,
        // so the lines after it stop joining once nothing of the order is left open.
        m_before.emplace_back(line, *line);
        CopyLink(*part, *line);
    }
}

// --- The last part ---

namespace {

// The ordered line, or that of the invoice whose goods come back. Not stored: the line is no part of one.
TargType FindWhole(const TargType& line, const TransTag& document) {
    if (IsPartOfOrder(line)) return TargType(line.GetLinkedLine(), kFeatureLookOnly);
    const uint32_t invoice = document.GetMaster()->GetCreditedInvoice();
    if (!invoice || line.GetItem().IsNotValid()) return {};
    TargType whole;
    Sql sold("SELECT id FROM line WHERE master = ? AND item = ? AND place > 0 AND lineKind = 0");
    for (sold.With(invoice, line.GetItem().GetRecNum()); sold.Next();) {
        // A second line with the same item on the invoice makes the answer empty.
        if (whole.GetRecNum()) return {};  // nobody can tell which of them comes back
        whole.Read(uint32_t(sold.Int(0)));
    }
    return whole;
}

bool IsOfSameWhole(const TargType& line, const TargType& other) {
    // Goods that come back have no linked line, so among them the item decides.
    return line.GetLinkedLine() == other.GetLinkedLine() && line.GetLinkType() == other.GetLinkType() &&
           line.GetItem() == other.GetItem();
}

// Those beside it on its document as they stand there, and those that are stored on others.
std::vector<TargType> OtherParts(const TargType& line, const TransTag& document) {
    std::vector<TargType> others;
    for (int32_t n = 1; const TargType* other = document.GetTarget(n); ++n) {
        // The line itself is recognised by its address. A copy of a line that stands in the
        // document would be counted beside its original.
        if (other != &line && IsOfSameWhole(line, *other)) others.push_back(*other);
    }
    // The document itself is left out, because its lines were just taken as they stand. The
    // conditions above 0 keep a missing link or a missing invoice from matching the lines that
    // have none either.
    Sql stored(
        "SELECT id FROM line WHERE linkedLine = ?1 AND linkedLine > 0 AND linkType = ?2 AND master <> ?3 "
        "UNION ALL SELECT line.id FROM master JOIN line ON line.master = master.id "
        "WHERE creditedInvoice = ?4 AND creditedInvoice > 0 AND master.id <> ?3 AND item = ?5 AND place > 0 "
        "AND lineKind = 0");
    const MasterType& master = *document.GetMaster();
    stored.With(line.GetLinkedLine(), line.GetLinkType(), master.GetRecNum(), master.GetCreditedInvoice(),
                line.GetItem().GetRecNum());
    while (stored.Next()) others.emplace_back(uint32_t(stored.Int(0)), kFeatureLookOnly);
    return others;
}

// What comes back has the other sign.
BalType AsPart(const TargType& line, const BalType& ofWhole) {
    // Of an invoice line of 5, a return has to make up -5.
    return IsPartOfOrder(line) ? ofWhole : -ofWhole;
}

}  // namespace

BalType RestOfAmount(const TargType& line, const TransTag& document) {
    const TargType whole = IsNonZero(line.GetQuantity()) ? FindWhole(line, document) : TargType();
    if (!whole.GetRecNum()) return refBalEmptyDollar();
    const LinePrice price = PriceOn(whole);
    // From here on, amount and quantity are what remains of the whole. Three pieces for 10.00, two
    // of them on other parts at 3.33, leave 3.34 for the third, and a quantity of zero shows that
    // it is the last.
    BalType amount = AsPart(line, whole.GetNetAmount()),
            quantity = AsPart(line, whole.GetQuantity()) - line.GetQuantity();
    const bool isNegative = amount.IsNegative();
    bool isAtItsPrice = CostsThat(line, price);
    for (const TargType& other : OtherParts(line, document)) {
        isAtItsPrice = isAtItsPrice && CostsThat(other, price);
        // Landed cost is taken out of the part's amount first; otherwise the rest would be too
        // small by that cost.
        amount = amount - (other.GetNetAmount() - other.GetLandedCostExpenses());
        quantity = quantity - other.GetQuantity();
    }
    // Rounding can use up more than there is: three parts of 0.01 out of 0.02 leave -0.01, whose
    // sign has turned, so nothing is handed out.
    const bool isLeft = IsNonZero(amount) && amount.IsNegative() == isNegative;
    return isLeft && isAtItsPrice && IsZero(quantity) ? amount : refBalEmptyDollar();
}

// --- Percentages ---

namespace {

// What a stored percentage was taken of.
BalType BaseOf(const TargType& percentage) {
    // Reads the stored transaction of the percentage and runs the calculation through its lines
    // again, up to that percentage.
    TransTag document;
    TransTag* read = &document;
    if (!TransTag::ReadTrans(percentage.GetMasterRecNum(), &read)) return BalType_ZERO_DOLLAR;
    InvRecalcType pass(true, false, true, true);
    pass.keepsPercentages = true;
    for (int32_t n = 1; TargType* line = document.GetTarget(n); ++n) {
        // Asked before the line is added, so that a percentage is not part of its own base. If the
        // transaction can't be read or the line isn't in it, the base is zero.
        if (line->GetRecNum() == percentage.GetRecNum()) return pass.GetBaseFor(*line);
        pass.AddTarg(&document, line, n);
    }
    return BalType_ZERO_DOLLAR;
}

}  // namespace

// Each of the others may be a cent off. Only then it matters whether this is the last one: whether all that
// they were taken of comes to the whole.
BalType RestOfPercentage(const TargType& line, const TransTag& document, const BalType& base,
                         const BalType& share) {
    const TargType whole = FindWhole(line, document);
    if (!whole.GetRecNum()) return share;
    const std::vector<TargType> others = OtherParts(line, document);
    BalType rest = AsPart(line, whole.GetNetAmount()), most;
    for (const TargType& other : others) {
        rest = rest - other.GetNetAmount();
        most = most + BalCreate(kBalPositive, 0, 1);
    }
    // The cheap test comes first: without a difference, or with one beyond a cent for each other
    // part, no transactions have to be read for their bases.
    if (rest == share || BalAbs(rest - share) > most) return share;
    // Say 10% of 100.00 was split over bases of 33.33, 33.33 and, here, 33.34. Each share is 3.33,
    // the rest is 3.34, and the bases leave zero: this is the last part and gets 3.34.
    BalType left = AsPart(line, BaseOf(whole)) - base;
    for (const TargType& other : others) left = left - BaseOf(other);
    const auto isAtItsRate = [&](const TargType& part) {
        return part.GetEnteredPrice() == whole.GetEnteredPrice();
    };
    return IsZero(left) && isAtItsRate(line) && std::ranges::all_of(others, isAtItsRate) ? rest : share;
}

// --- Units ---

CUnit UnitToCount(const CUnit& unit, const BalType& quantity) {
    // Converts there and back to see whether the unit can express the quantity. 24 pieces are 2
    // boxes of 12; 7 pieces are no finite decimal number of boxes, so they are counted in the base
    // unit.
    const BalType count = ConvertQtyFromBaseUnitToRelatedUnit(quantity, unit);
    const bool isExact = ConvertQtyFromRelatedUnitToBaseUnit(count, unit) == quantity;
    return isExact ? unit : CUnit(unit.GetParent().GetBaseRecNum());
}

void CountWhatIsLeft(TargType& line, const BalType& left) {
    const CUnit unit = UnitToCount(line.GetUnit(), left);
    if (unit == line.GetUnit()) return;
    // The price has to be converted while the line still has its old unit: 24.00 for a box of 12
    // becomes 2.00 for a piece. The quantity is left to the caller.
    line.SetEnteredPrice(PriceOn(line).ForOne(unit));
    line.SetUnit(unit);
}
