/*
 * Works out one row of an adjustment from the stock on the day, without the lines this adjustment
 * has already stored and with the effect of the rows above it. TakeLine or TakeItem fills the row,
 * RefreshFromItem looks up quantities, value and cost, and FollowStock then derives whichever
 * figure of each pair was not typed. FollowOthers and StandOn repeat those two steps in that order
 * when the stock or the rows above change. At the end the row is turned into the figures to save
 * and compared with its line.
 */
#include "src/inventory/adjustrow.h"

#include <algorithm>
#include <string>

#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/serialnumberqueries.h"

namespace {

using Row = CInventoryAdjustTableData;

// Zero is not the same as empty here: empty means that nothing was entered or looked up, and
// IsEmpty tells the two apart by a flag and not by the figure.
constexpr BalType kNoUnits(kBalQuantity, 0);

bool IsEmpty(const BalType& value) {
    return value.GetMbits() & kBalEmpty;
}

}  // namespace

// --- Where it comes from ---

void Row::HoldLine(CItemUpdateItemTarget& target) {
    // The row takes a reference of its own, and the deleter gives it back when the last copy of
    // the row lets go. It is taken before the reset, so that a target the row already holds is not
    // released in between.
    target.AddRef();
    line.reset(&target, [](CItemUpdateItemTarget* held) { held->Release(); });
}

void Row::TakeLine(CItemUpdateItemTarget& stored, const AdjustmentHeader& header) {
    HoldLine(stored);
    item = stored.GetItem();
    bin = stored.GetRSBSite();
    classOfLine = stored.GetClass();
    expiry = stored.GetExpirationDate();
    qtyDifference = stored.GetQuantity();
    valueDifference = stored.GetAmount();
    // A recorded value counts as entered, so that FollowStock keeps it instead of working it out
    // from the quantity.
    isValueEntered = header.IsAboutValue();
    countAdjustment = stored.GetQntySnLotDelta();
    // A line has one text for numbers but the row has three. For serial numbers the sign of the
    // delta picks the field: -1 goes to those to remove, +1 or nothing to those to add.
    const bool isAboutSerials = header.type == kAdjustSerialNumbers;
    (!isAboutSerials                ? numbers
     : countAdjustment.IsNegative() ? numbersToRemove
                                    : numbersToAdd) = stored.GetSerialNumber();
    // The stock has to be known first, because the pairs are completed from it: with 10 there and
    // a recorded difference of 5, FollowPair gives a new quantity of 15.
    RefreshFromItem(header);
    FollowPair(header);
    FollowValue();
}

void Row::TakeItem(const CItem& other, const AdjustmentHeader& header) {
    // Everything else goes back to its default by assigning a fresh row, including the bin and the
    // effect of the rows above, which is zero until StandOn sets it again.
    Row fresh;
    fresh.line = line;
    fresh.classOfLine = classOfLine;
    *this = fresh;
    item = other;
    areNumbersUnchecked = true;
    RefreshFromItem(header);
}

// --- What there is ---

namespace {

// Filled on the first call and kept in the header, so lines stored later are not seen through the
// same header. Sorted by item and then by number, which the binary search in ReadStoredLines
// needs.
const auto& StoredLines(const AdjustmentHeader& header) {
    auto& lines = header.storedLines;
    if (!lines.empty() || !header.stored) return lines;
    for (int32_t n = 0; const TargType* line = header.stored->GetTarget(n); ++n)
        lines.emplace_back(line->GetItem().GetRecNum(), line->GetRecNum());
    std::ranges::sort(lines);
    return lines;
}

}  // namespace

// Those of this adjustment that the stock of the day includes, as the company file has them now.
std::vector<TargType> Row::ReadStoredLines(const AdjustmentHeader& header) const {
    using Line = std::pair<int32_t, uint32_t>;
    std::vector<TargType> lines;
    const std::vector<Line>& all = StoredLines(header);
    const int32_t ours = item.GetRecNum();
    for (auto known = std::ranges::lower_bound(all, ours, {}, &Line::first);
         known != all.end() && known->first == ours; ++known) {
        // The list keeps only record numbers, so each line is read again here and its item
        // compared once more, as it may have changed since the list was made.
        const TargType line(known->second, kFeatureLookOnly);
        if (line.GetItem() == item && line.GetDate() <= header.date && line.GetLineKind() != kLineCost)
            lines.push_back(line);
    }
    return lines;
}

void Row::RefreshFromItem(const AdjustmentHeader& header) {
    // Without an item the looked-up figures stay as they are.
    if (item.IsNotValid()) return;
    description = item.GetLongDesc();
    unit = CUnit(item.GetUnitSet().GetBaseRecNum()).GetAbbv();
    const int32_t recNum = item.GetRecNum(), site = header.site.GetRecNum();
    const bool isInBin = site && header.hasBins && bin.IsValid();
    const ItemStock stock = StockOn(recNum, header.date);
    // With 12 in stock, of which 2 came from a stored line of this adjustment, and 3 more from the
    // rows above, the loop below leaves 12 + 3 - 2 = 13.
    onHand = stock.quantity + quantityAbove;
    value = stock.value + valueAbove;
    onHandAtSite = site ? QuantityAt(recNum, site, 0, header.date) + quantityAbove : kNoUnits;
    BalType inBin = isInBin ? QuantityAt(recNum, site, bin.GetRecNum(), header.date) : kNoUnits;
    for (const TargType& line : ReadStoredLines(header)) {
        onHand = onHand - line.GetQuantity();
        value = value - line.GetAmount();
        // Every line read counts in the totals, but only ordinary lines at the site of the header
        // count in the figures of site and bin.
        if (!site || !(line.GetSite() == header.site) || line.GetLineKind() != kLineOrdinary) continue;
        onHandAtSite = onHandAtSite - line.GetQuantity();
        if (line.GetBin() == bin) inBin = inBin - line.GetQuantity();
    }
    onHandThere = isInBin ? inBin : onHandAtSite;
    // Without a positive quantity a division gives no usable cost, so the unit cost of that day is
    // looked up instead.
    averageCost = IsGTZero(onHand) ? Bal2Qnty(value) / onHand : UnitCostOn(recNum, header.date);
    UpdateLotNumberCount(header);
}

// Leaves out what the rows above change, unlike the figures of RefreshFromItem. A caller who needs
// that has to add it.
BalType Row::GetOnHandInNoBin(const AdjustmentHeader& header) const {
    BalType rest = QuantityInNoBin(item.GetRecNum(), header.site.GetRecNum(), header.date);
    for (const TargType& line : ReadStoredLines(header)) {
        if (line.GetSite() == header.site && line.GetBin().IsNotValid() &&
            line.GetLineKind() == kLineOrdinary)
            rest = rest - line.GetQuantity();
    }
    return rest;
}

BalType Row::CountLot(const AdjustmentHeader& header) const {
    const int32_t site = header.site.GetRecNum();
    BalType count = SerialNumberQueries::GetLotCountAsOfDate(
        std::to_string(item.GetRecNum()).c_str(), std::to_string(site).c_str(),
        std::to_string(bin.GetRecNum()).c_str(), header.date, numbers);
    for (const TargType& line : ReadStoredLines(header)) {
        // One line can move several numbers, so its moves are matched one by one on number, site
        // and bin. A lot counted as 8 after a stored move of -2 gives 10.
        for (const NumberMove& move : NumberMovesOf(line)) {
            if (move.number == numbers && move.site == site && move.bin == bin.GetRecNum())
                count = count - move.quantity;
        }
    }
    return count;
}

void Row::UpdateLotNumberCount(const AdjustmentHeader& header) {
    lotCount = refBalEmptyQty();
    if (header.type != kAdjustLots || numbers.IsEmpty() || (header.hasSites && header.site.IsNotValid()))
        return;
    lotCount = CountLot(header);
    // A typed count decides the adjustment again whenever the lot is recounted: 7 typed against 10
    // gives -3, and against 9 gives -2.
    if (!IsEmpty(newCount)) countAdjustment = newCount - lotCount;
}

void Row::FollowOthers(const AdjustmentHeader& header) {
    // These must be copies, since GetCounted returns a reference to a field that the refresh
    // overwrites. The changes add up over calls: from 10 to 8 and then to 9 makes -1.
    const BalType there = GetCounted(header), inAll = onHand, ofLot = lotCount;
    RefreshFromItem(header);
    changed.there = changed.there + GetCounted(header) - there;
    changed.inAll = changed.inAll + onHand - inAll;
    changed.ofLot = changed.ofLot + lotCount - ofLot;
    FollowStock(header);
}

void Row::StandOn(const BalType& quantity, const BalType& worth, const AdjustmentHeader& header) {
    // A change by the rows above is not added to the changes of others, so it never makes the row
    // outdated.
    if (quantityAbove == quantity && valueAbove == worth) return;
    quantityAbove = quantity;
    valueAbove = worth;
    RefreshFromItem(header);
    FollowStock(header);
}

// --- What follows ---

// Rounded once, so that all of the stock is all of its value.
BalType Row::ValueOf(const BalType& quantity) const {
    // With 3 on hand worth 10.00, taking all 3 takes exactly 10.00, where three times a rounded
    // 3.33 would leave a cent.
    return IsGTZero(onHand) ? BalScale(value, quantity, onHand)
                            : Qnty2Bal(BalMultiplyQnty(quantity, averageCost));
}

// A value adjustment is about the whole stock of the item, so it counts neither site nor bin.
const BalType& Row::GetCounted(const AdjustmentHeader& header) const {
    return !header.hasSites || header.type == kAdjustValue ? onHand : onHandThere;
}

void Row::FollowPair(const AdjustmentHeader& header) {
    const BalType& base = GetCounted(header);
    if (isNewQuantityEntered) {
        // With 10 there, a typed 7 makes the difference -3, and -1 once the stock falls to 8. A
        // typed difference of -3 stays, and the new quantity moves from 7 to 5. Empty on one side
        // makes the other side empty.
        qtyDifference = IsEmpty(newQuantity) ? refBalEmptyQty() : newQuantity - base;
    } else {
        newQuantity = IsEmpty(qtyDifference) ? refBalEmptyQty() : base + qtyDifference;
    }
}

// A typed value was that of the quantity before. Only where nobody knows a cost there is no other one.
void Row::FollowQuantity(const AdjustmentHeader& header) {
    areNumbersUnchecked = true;
    FollowPair(header);
    // Reads the difference, so FollowPair has to run before it.
    isValueEntered &= IsZero(averageCost) && IsNonZero(onHand + qtyDifference);
    // The quantity was typed against the stock as it is now, so earlier changes no longer matter
    // to IsOutdated.
    changed.there = kNoUnits;
    FollowStock(header);
}

void Row::FollowValue() {
    if (isNewValueEntered) {
        valueDifference = IsEmpty(newValue) ? refBalEmptyDollar() : newValue - value;
    } else {
        newValue = IsEmpty(valueDifference) ? refBalEmptyDollar() : value + valueDifference;
    }
}

// What is booked for a recorded quantity, as long as it and those above it are what they were: dearer goods
// of that day say nothing about it.
BalType Row::WorthOfDifference(const AdjustmentHeader& header) const {
    // Adds up the stored lines of the item that come before the row's own. The recorded amount is
    // returned only if that sum equals what the rows above change now, and date and quantity are
    // the same too.
    BalType above = kNoUnits;
    for (const TargType& stored : ReadStoredLines(header)) {
        const bool isOwn = line && stored.GetRecNum() == line->GetRecNum();
        const bool isAboutValue = stored.GetIsValAdj() || header.IsAboutValue();
        if (isOwn && !isAboutValue && above == quantityAbove && stored.GetDate() == header.date &&
            stored.GetQuantity() == GetQuantityToSave(header))
            return stored.GetAmount();
        above = above + stored.GetQuantity();
    }
    return ValueOf(qtyDifference);
}

void Row::FollowStock(const AdjustmentHeader& header) {
    FollowPair(header);
    if (!header.IsAboutValue()) isValueEntered = false;
    if (!isValueEntered) {
        const bool hasQuantity = header.type != kAdjustValue && !IsEmpty(qtyDifference);
        isNewValueEntered = false;
        valueDifference = hasQuantity ? WorthOfDifference(header) : refBalEmptyDollar();
        // What was short may have been valued by other prices. The goods that are there then are not.
        const BalType left = onHand + qtyDifference;
        // With -2 on hand worth -30, a cost of 10 and 5 added, the 3 left are worth 30, so an
        // adjustment of value books 60. Returning here keeps FollowValue from replacing that new
        // value.
        if (hasQuantity && onHand.IsNegative() && IsGTZero(left)) {
            newValue = ValueOf(left);
            if (header.IsAboutValue()) valueDifference = newValue - value;
            return;
        }
    }
    FollowValue();
}

// --- What is saved ---

BalType Row::GetQuantityToSave(const AdjustmentHeader& header) const {
    // Built anew from the figure, so that the empty mark does not reach the line.
    return header.type == kAdjustValue ? kNoUnits : BalType(kBalQuantity, qtyDifference.Figure());
}
BalType Row::GetAmountToSave(const AdjustmentHeader& header) const {
    return BalType(0, header.IsAboutValue() || IsNonZero(qtyDifference) ? valueDifference.Figure() : 0);
}

const Util::TString& Row::GetSerialOrLotText(const AdjustmentHeader& header) const {
    if (header.type != kAdjustSerialNumbers) return numbers;
    return numbersToRemove.IsEmpty() ? numbersToAdd : numbersToRemove;
}

BalType Row::GetNumberDelta(const AdjustmentHeader& header) const {
    if (!header.IsAboutNumbers() || GetSerialOrLotText(header).IsEmpty()) return refBalEmptyQty();
    if (header.type == kAdjustLots) return countAdjustment;
    // A serial number stands for one piece, so its line moves exactly one, out or in.
    return numbersToRemove.IsEmpty() ? BalType_ONE_QUANTITY : -BalType_ONE_QUANTITY;
}

bool Row::HasEffect(const AdjustmentHeader& header) const {
    // A number can move without any quantity or amount, and that alone is reason enough to keep
    // the row.
    return item.IsValid() && (IsNonZero(GetQuantityToSave(header)) || IsNonZero(GetAmountToSave(header)) ||
                              IsNonZero(GetNumberDelta(header)));
}

// What a quantity alone is worth the save decides, so that is no change by the user. On another day there was
// another stock. A refused save has left lines that were never stored.
bool Row::DiffersFromLine(const AdjustmentHeader& header) const {
    if (!line || !line->GetRecNum()) return HasEffect(header) || !GetSerialOrLotText(header).IsEmpty();
    return (header.stored && header.stored->GetMaster()->GetDate() != header.date) ||
           !(line->GetItem() == item) || line->GetQuantity() != GetQuantityToSave(header) ||
           line->GetIsQntyAndValue() != header.IsAboutValue() ||
           (header.IsAboutValue() && line->GetAmount() != GetAmountToSave(header)) ||
           line->GetQntySnLotDelta() != GetNumberDelta(header) ||
           !IsSameValue(line->GetSerialNumber(), GetSerialOrLotText(header)) ||
           line->GetExpirationDate() != expiry || !(line->GetRSBSite() == bin) ||
           !(line->GetClass() == classOfLine);
}

bool Row::IsOutdated(const AdjustmentHeader& header) const {
    // Only a typed new figure can be outdated. A typed difference means the same whatever the
    // stock is.
    const bool hasNewQuantity = isNewQuantityEntered && !IsEmpty(newQuantity) && header.type != kAdjustValue;
    return (hasNewQuantity && IsNonZero(changed.there)) ||
           (header.IsAboutValue() && isNewValueEntered && IsNonZero(changed.inAll)) ||
           (header.type == kAdjustLots && !IsEmpty(newCount) && IsNonZero(changed.ofLot));
}
