/*
 * Finds serial and lot numbers that a save would put into stock twice or take out without their
 * being there. The moves of the stored transaction are taken back and those of the saved one
 * added, which leaves the net change for each piece, and this is held against number_stock. The
 * same search serves before a save, when the change has to be added to the stock, and after it,
 * when the stock has it already. The latter runs as a follow-up of recording and refuses the save
 * at the first fault that the preferences don't let pass.
 */
#include "host/books/postingkernel/numberfaults.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"

namespace {

// Quantities are compared as whole figures, in which one piece is this many units.
const int64_t kOnePiece = BalType_ONE_QUANTITY.Figure();

// What a save does to one piece.
struct PieceChange {
    // The net of the stored and the saved transaction over all places; a transfer leaves it at 0.
    int64_t everywhere = 0;
    // The second is zero or negative.
    int64_t comesIn = 0, goesOut = 0;                       // on the lines that are saved
    std::map<std::pair<int32_t, int32_t>, int64_t> places;  // site, bin
};
using PieceChanges = std::map<std::pair<int32_t, Util::TString>, PieceChange>;  // by item and number

// Sites and bins count as far as the company uses them.
void Add(const TransTag& trans, int sign, PieceChanges& changes) {
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        for (const NumberMove& move : NumberMovesOf(*line)) {
            PieceChange& change = changes[{line->GetItem().GetRecNum(), move.number}];
            // With sign -1 a stored sale of one piece counts as +1. If it is saved again
            // unchanged, the -1 of the saved line brings the piece back to 0, and no fault arises.
            const int64_t quantity = sign * move.quantity.Figure();
            change.everywhere += quantity;
            change.places[{StockPrefs().GetMultiSite() ? move.site : 0,
                           StockPrefs().GetRSB() ? move.bin : 0}] += quantity;
            // Only saved lines count here, so these two also tell whether the number still stands
            // on a line.
            if (sign > 0) (quantity > 0 ? change.comesIn : change.goesOut) += quantity;
        }
    }
}

// A site or bin of 0 matches every row, so {0, 0} gives the stock of all places together.
int64_t OnHand(const std::pair<int32_t, Util::TString>& piece, std::pair<int32_t, int32_t> place) {
    Sql row(
        "SELECT sum(quantity) FROM number_stock WHERE item = ? AND number = ? AND ? IN (0, site) AND ? IN "
        "(0, bin)");
    return row.With(piece.first, piece.second, place.first, place.second).Next() ? row.Int(0) : 0;
}

// With `isDone` the stock has the change already.
std::vector<NumberFault> Find(const TransTag* stored, const TransTag* saved, bool isDone) {
    std::vector<NumberFault> faults;
    const bool areLots = NumberPrefs().GetLotNumberTracking();  // of which there may be any number
    if (!areLots && !NumberPrefs().GetSerialNumberTracking()) return faults;
    PieceChanges changes;
    if (stored) Add(*stored, -1, changes);
    if (saved) Add(*saved, 1, changes);
    // A piece gets one fault at most, the first that applies. Lots skip the first two tests, since
    // many units may share a number.
    for (const auto& entry : changes) {
        const auto& piece = entry.first;
        const PieceChange& change = entry.second;
        const auto note = [&](NumberFault::Kind kind, bool isOnLine) {
            faults.push_back({kind, piece.first, piece.second, isOnLine});
        };
        // Only places that lose something are tested, so a shortage elsewhere isn't blamed on this
        // save. With none on hand and a change of -1, the sum is -1 before the save, and the stock
        // itself is -1 after it.
        const auto isMissing = [&](const auto& place) {
            return place.second < 0 && OnHand(piece, place.first) + (isDone ? 0 : place.second) < 0;
        };
        // A serial number on two lines of an invoice makes goesOut -2 pieces, which is more than
        // one. Without a net change the test is skipped, so a transfer passes on to the test of
        // its places.
        if (!areLots && change.everywhere && std::max(change.comesIn, -change.goesOut) > kOnePiece) {
            note(NumberFault::kEnteredTwice, true);
        } else if (!areLots && change.everywhere > 0 &&
                   OnHand(piece, {0, 0}) + (isDone ? 0 : change.everywhere) > kOnePiece) {
            // Taking a sale back can raise the stock without the number being on a saved line;
            // then isOnLine is false.
            note(NumberFault::kInStockAlready, change.comesIn > 0);
        } else if (auto place = std::ranges::find_if(change.places, isMissing);
                   place != change.places.end()) {
            note(NumberFault::kNotInStock, change.goesOut < 0);
            // What the place held without this save: with the stock at -1 after a change of -1,
            // that is 0.
            faults.back().held =
                BalType(kBalQuantity, OnHand(piece, place->first) - (isDone ? place->second : 0));
        }
    }
    return faults;
}

// The last other transaction that brought the piece in, or took it out. 0: none.
uint32_t LastOther(const NumberFault& fault, uint32_t master) {
    const bool broughtIn = fault.kind == NumberFault::kInStockAlready;
    Sql row(
        "SELECT id, master FROM line WHERE item = ? AND posted AND serialNumbers IS NOT NULL AND master <> ? "
        "ORDER BY date DESC, id DESC");
    for (row.With(fault.item, master); row.Next();) {
        for (const NumberMove& move : NumberMovesOf(TargType(uint32_t(row.Int(0)), kFeatureLookOnly))) {
            // For a piece that is in stock already this looks for a move that isn't negative, for
            // the other faults for a negative one. The latest lines come first, so the first match
            // is the last such move.
            if (move.number == fault.number && move.quantity.IsNegative() != broughtIn)
                return uint32_t(row.Int(1));
        }
    }
    return 0;
}

bool RefuseFaults(const TransTag* previous, const TransTag* saved) {
    // One of the two may be null, but not both.
    const MasterType& master = *(saved ? saved : previous)->GetMaster();
    for (const NumberFault& fault : Find(previous, saved, true)) {
        if (IsRefused(fault, master.GetView()))
            return RefuseSave(DescribeNumberFault(fault, master.GetRecNum()).c_str());
    }
    return true;
}

const FollowUpOfRecording kNumbersAreThereOnce(&RefuseFaults);

}  // namespace

std::vector<NumberFault> FindNumberFaults(const TransTag* stored, const TransTag* saved) {
    return Find(stored, saved, false);
}

bool IsRefused(const NumberFault& fault, TViewType view) {
    const CItem item(fault.item);
    // Any fault on a saved line is refused if the view, the preference and the item all demand
    // numbers.
    const bool isRequired = fault.isOnLine && RequiresNumbers(view) &&
                            NumberPrefs().GetSerialLotNumbersMandatory() && item.IsSerialLotNumberMandatory();
    // Apart from that, only duplicates can be refused. A number that isn't in stock passes unless
    // the rule above applies.
    return isRequired ||
           (fault.kind != NumberFault::kNotInStock && NumberPrefs().DontAllowDuplicatesForSerialNumber(item));
}

Util::TString DescribeNumberFault(const NumberFault& fault, uint32_t master) {
    Util::TString text, other;
    const char* pattern = "Serial number %1 (%2) is entered more than once.";
    // The message for a number entered twice names no other transaction, so none is searched for.
    if (fault.kind != NumberFault::kEnteredTwice) other = TitleOfTransaction(LastOther(fault, master));
    if (NumberPrefs().GetLotNumberTracking()) {
        // Find reports lots only as not in stock, so here the amount held decides first, then
        // whether another transaction took units out.
        pattern = IsGTZero(fault.held) ? "There are not enough units of lot %1 (%2). In stock: %4."
                  : !other.IsEmpty()   ? "Lot %1 (%2) has not enough units: the last ones left with %3."
                                       : "Lot %1 (%2) isn't in stock.";
    } else if (fault.kind == NumberFault::kInStockAlready) {
        pattern = other.IsEmpty() ? "Serial number %1 (%2) is in stock already."
                                  : "Serial number %1 (%2) is in stock already: %3 has brought it in.";
    } else if (fault.kind == NumberFault::kNotInStock) {
        pattern = other.IsEmpty() ? "Serial number %1 (%2) isn't in stock."
                                  : "Serial number %1 (%2) isn't in stock: %3 has taken it out.";
    }
    // All four values are passed each time, and the pattern takes those it mentions.
    text.FormatParams(pattern, fault.number, CItem(fault.item).GetName(), other, Money2Str(fault.held));
    return text;
}

bool RequiresNumbers(TViewType view) {
    constexpr TViewType kViews[] = {TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_ITEMADJ, TVIEW_ITEMRECEIPT,
                                    TVIEW_INVENTORYTRANSFER};
    return std::ranges::find(kViews, view) != std::end(kViews);
}
