/*
 * Answers what documents ask about order lines: how far they have come, what the stock holds for
 * them, what they are linked to, and which lines of a document belong to them again. Progress and
 * stock are counted in base units, and are converted to the unit of the line before they are
 * handed out. Links are followed from the line that took something to the line it was taken from.
 */
#include "host/documents/postingmodel/orderlines.h"

#include <algorithm>
#include <functional>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/property.h"
#include "host/documents/postingmodel/transaction.h"

BalType OfferedLine::InItsUnit(const BalType& baseUnits) const {
    return ConvertQtyFromBaseUnitToRelatedUnit(baseUnits, line.GetUnit());
}
// In boxes of 12, an entry of 3 is kept as 36.
void OfferedLine::SetInItsUnit(const BalType& units) {
    quantity = ConvertQtyFromRelatedUnitToBaseUnit(units, line.GetUnit());
}

bool FollowsOtherLines(const TargType& line) {
    return line.IsSum() || line.GetItem().GetType() == KxEnumerations::kItemGroup ||
           line.GetEnteredPrice().IsPercent();
}

bool IsGroupTakenOver(const CTransaction& order, const CItemTarget& first) {
    // Counting starts at 1 because row + 0 is the first line itself. For a line that begins no
    // group the row is -1, the loop doesn't run, and the answer is no.
    const int32_t row = first.GetItem().GetIsGroup() ? order.GetTargetRow(&first) : -1;
    for (int32_t n = 1; row >= 0 && n < order.GetNumTargetsToDelete(row); ++n) {
        const OrderProgress progress = ReadOrderProgress(order.GetItemTarget(row + n)->GetRecNum());
        if (IsNonZero(progress.received) || IsNonZero(progress.billed)) return true;
    }
    return false;
}

BalType QuantityOfOrder(const TargType& line, const OrderProgress& progress, const BalType& baseUnits) {
    // Empty is not the same as zero here: it says that there is nothing to count on this line.
    if (progress.isByAmount || IsZero(progress.ordered)) return refBalEmptyQty();
    const BalType units = ConvertQtyFromBaseUnitToRelatedUnit(baseUnits, line.GetUnit());
    // Of 24 pieces in boxes of 12 the answer is 2, or -2 where the line's own quantity is
    // negative. The given quantity is expected without the sign of the line.
    return IsGTZero(line.GetQuantity()) ? units : BalNegate(units);
}

BalType QuantityOnHandFor(const TargType& line, DateType32 date) {
    if (!line.GetItem().IsInventoryOrAssembly()) return refBalEmptyQty();
    const int32_t item = line.GetItem().GetRecNum(), site = line.GetSite().GetRecNum();
    // The bin matters only together with a site. Without a site it is the stock of the item as a
    // whole on that date.
    const BalType quantity =
        site ? QuantityAt(item, site, line.GetBin().GetRecNum(), date) : StockOn(item, date).quantity;
    return ConvertQtyFromBaseUnitToRelatedUnit(quantity, line.GetUnit());
}

BalType QuantityAvailableFor(const TargType& line, DateType32 date) {
    const BalType onHand = QuantityOnHandFor(line, date);
    // What is not kept in stock stays empty; subtracting from it would make a figure of it.
    // Otherwise 10 on hand and 4 held come to 6.
    if (!onHand.HasFigure()) return onHand;
    const BalType held = QuantityHeld(line.GetItem().GetRecNum(), line.GetSite().GetRecNum(), date);
    return onHand - ConvertQtyFromBaseUnitToRelatedUnit(held, line.GetUnit());
}

BalType QuantityHeld(int32_t item, int32_t site, DateType32 date) {
    // It starts as a real zero, so with both preferences off the quantity available equals the one
    // on hand. The date has an effect on the builds alone, not on the sales orders.
    BalType held(kBalQuantity, 0);
    if (StockPrefs().GetAvailIsOnHandMinusOnSO()) held = QuantityOnOrder(TVIEW_SALESORDER, item, site);
    if (StockPrefs().GetIncludeBuildsInQtyAvail()) held = held + ReservedForBuilds(item, site, 0, date);
    return held;
}

void CopyLink(const TargType& from, TargType& to) {
    TransLock* lock = nullptr;
    const uint32_t linked = from.GetTargToLink(&lock);
    to.SetTargToLink(linked, lock, from.GetTargToLinkView());
    to.SetLinkType(from.GetLinkType());
}

std::vector<uint32_t> LinesLinkedTo(uint32_t line, LinkTypeType type) {
    std::vector<uint32_t> lines;
    Sql row("SELECT id FROM line WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ? ORDER BY id");
    for (row.With(line, type); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    return lines;
}

uint32_t FindLinkedTransaction(const TransTag& trans, LinkTypeType type, uint32_t wanted) {
    for (int32_t index = 1; const TargType* line = trans.GetTarget(index); ++index) {
        const uint32_t linked =
            line->GetLinkType() == type ? TargNumToMasterNum(line->GetLinkedLine(), TVIEW_ANY) : 0;
        // With `wanted`, links to other transactions are passed over and the search goes on;
        // without it the first link of that type decides.
        if (linked && (!wanted || linked == wanted)) return linked;
    }
    return 0;
}

bool IsOfOthersOrder(const TargType& line, const CName& customer) {
    const TargType ordered(DoesLink(line.GetLinkType(), kInvoice) ? line.GetLinkedLine() : 0,
                           kFeatureLookOnly);
    // Names are compared by their topmost parent, so two names below the same customer are not
    // strangers. A line that is not linked to an order that way gives record number 0 and answers
    // no.
    return ordered.GetRecNum() && !(ordered.GetSiblingName().GetParentRoot() == customer.GetParentRoot());
}

// --- Back to their order ---

namespace {

bool HasItemOf(const TargType& ordered, const TargType& line) {
    // Two lines without an item would be equal by that alone, so there the memo has to match as
    // well.
    return line.GetItem() == ordered.GetItem() &&
           (ordered.GetItem().IsValid() || IsSameValue(line.GetStrMemo(), ordered.GetStrMemo()));
}

// An item may stand on several lines, and each of these may have been corrected since.
struct Likeness {
    size_t ordered;
    TargType* line;
    // From 0 to 2: a different price counts one, a different memo another.
    int corrections;
    BalType difference;

    Likeness(size_t n, const TargType& of, TargType* other)
        : ordered(n),
          line(other),
          corrections(!IsSameValue(other->GetEnteredPrice(), of.GetEnteredPrice()) +
                      !IsSameValue(other->GetStrMemo(), of.GetStrMemo())),
          difference(BalAbs(QuantityTakenBy(*other) - QuantityTakenBy(of))) {}

    bool operator<(const Likeness& other) const {
        // Corrections weigh more than quantities: a line with the same price and memo that is 5
        // pieces off goes before one with another price and the exact quantity.
        return corrections != other.corrections ? corrections < other.corrections
                                                : difference < other.difference;
    }
};

}  // namespace

// Collects the pairs that are possible at all, sorts them by likeness and gives them out from the
// best down. The result has one place for each ordered line, in the same order, and points into
// the document.
std::vector<TargType*> FindReturned(const std::vector<const TargType*>& ordered, const TransTag& document) {
    std::vector<Likeness> pairs;
    for (size_t n = 0; n < ordered.size(); ++n) {
        for (int32_t row = 0; row < document.GetNumItemTargs(); ++row) {
            // Targets of expenses come first, and the counting begins at 1: with 2 expense lines,
            // item row 0 is target 3.
            TargType* line = document.GetTarget(1 + document.GetNumExpenseTargs() + row);
            const bool isFree = !line->GetLinkedLine() && !line->IsCostOnSale();
            if (isFree && HasItemOf(*ordered[n], *line)) pairs.emplace_back(n, *ordered[n], line);
        }
    }
    // Among equally good pairs the stable sort keeps the earlier ordered line, and then the
    // earlier row, in front.
    std::ranges::stable_sort(pairs, std::less());
    std::vector<TargType*> found(ordered.size());
    for (const Likeness& pair : pairs) {
        // A line is given out once. If two ordered lines compete for a single one that is 0 off
        // the second and 3 off the first, the second gets it and the first stays null.
        if (!found[pair.ordered] && !std::ranges::count(found, pair.line)) found[pair.ordered] = pair.line;
    }
    return found;
}
