// Serial and lot numbers against the stock: what comes in must not be there yet, and what goes out must be
// there. The company is asked for the numbers of the line alone, so a large stock answers as fast as a small
// one.

#include <algorithm>
#include <map>
#include <string>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/inventorytransfer.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/numberquestions.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/numbersonlines.h"
#include "src/framework/serialnumbers.h"
#include "src/framework/transactionform.h"

namespace {

// Where the numbers of an item are looked for: everywhere, at a site, or in a bin.
struct Place {
    // These are references, so a Place must not outlive the item and the sites it was made from.
    const CItem& item;
    const CSite& site;
    const CSite& bin;

    // Null quantity: it isn't known there.
    BalType OnHand(const Util::TString& number) const {
        // The search is as narrow as the settings and the line allow: by item alone without
        // multi-site or a valid site, by item and site without bins or a valid bin, else by all
        // three. A missing site or bin thus widens the search and doesn't fail it.
        const std::string itemKey = std::to_string(item.GetRecNum()),
                          siteKey = std::to_string(site.GetRecNum()),
                          binKey = std::to_string(bin.GetRecNum());
        std::vector<SNForSale> found;
        if (!StockPrefs().GetMultiSite() || site.IsNotValid()) {
            SerialNumberQueries::GetAvailableSNList(itemKey.c_str(), number, found);
        } else if (!StockPrefs().GetRSB() || bin.IsNotValid()) {
            SerialNumberQueries::GetAvailableSNList(itemKey.c_str(), siteKey.c_str(), number, found);
        } else {
            SerialNumberQueries::GetAvailableSNList(itemKey.c_str(), siteKey.c_str(), binKey.c_str(), number,
                                                    found);
        }
        for (const SNForSale& each : found) {  // a "%" in the number finds others too
            if (each.number == number) return each.quantity;
        }
        // No quantity differs from a quantity of zero: CheckIssuedLot tells an unknown lot from
        // one that is used up.
        return refBalEmptyQty();
    }
};

// What the line has beyond its stored numbers: "A,B,C" after "A,B" leaves C. With another item or
// site the old numbers say nothing about this stock, so all of them count as new.
std::vector<Util::TString> NewNumbers(const Util::TString& numbers, const Util::TString& oldNumbers,
                                      bool sameItemAndSite) {
    std::vector<Util::TString> split = SplitNumbers(numbers), old = SplitNumbers(oldNumbers);
    if (sameItemAndSite) CTransactionForm::RemoveOldSerialNumbers(split, old);
    return split;
}

void TellToCheckTransfer(int32_t message) {
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), message, nullptr, true);
}

// --- Serial numbers that go out ---

uint8_t CheckIssuedSerials(const std::vector<Util::TString>& numbers, const Place& place, bool isTransfer,
                           uint8_t mandatory, uint8_t tells, Util::TString* warning) {
    constexpr int32_t kNotInStock = 2761, kCheckTransfer = 19611;
    constexpr int16_t kNotInStockRefused = 19659;
    // Each number is looked up once, and what is left of it is counted down as the line uses it.
    // With one A in stock, "A,A" finds 1 for the first and 0 for the second, so A is missing.
    std::map<Util::TString, BalType> left;
    NumberSet missing;
    for (const Util::TString& number : numbers) {
        auto [stock, isFirst] = left.try_emplace(number);
        // A number that comes again keeps the count already reduced; asking the stock anew would
        // hide the double use.
        if (isFirst) stock->second = place.OnHand(number);
        if (!IsGTZero(stock->second)) missing.insert(number);
        stock->second = stock->second - BalType::ONE_QUANTITY;
    }
    if (missing.empty()) return 1;
    const Util::TString text = WithNumbers(HostText(kTextsWarnings, kNotInStock), missing);
    // A mandatory check refuses with an error. Otherwise the preference of the item decides
    // whether there is a warning at all, and without one the result is still 0.
    if (mandatory) {
        if (tells == 1) CTransactionForm::ShowSLNMandatoryErrorMessage(text, kNotInStockRefused);
    } else if (NumberPrefs().ShowSerialNumberNotExistWarn(place.item)) {
        // The text goes to the caller whatever `tells` is, while the message boxes need `tells` to
        // be 1.
        if (warning) *warning = text;
        if (tells == 1) KXWarnMsgO(0, KX_HERE, text);
        if (tells == 1 && isTransfer) TellToCheckTransfer(kCheckTransfer);
    }
    return 0;
}

// --- A lot that goes out ---

uint8_t TellLotIsMissing(const Util::TString& lot, const CItem& item, bool isTransfer, uint8_t mandatory) {
    constexpr int32_t kNoSuchLot = 2767, kNoSuchLotRefused = 2963, kCheckTransfer = 19612;
    constexpr int16_t kRefusal = 19662;
    Util::TString text;
    // The text is chosen by the same flag as the kind of message below, so both must be changed
    // together.
    text.Format(HostText(kTextsWarnings, mandatory ? kNoSuchLotRefused : kNoSuchLot), lot.c_str());
    if (mandatory) {
        CTransactionForm::ShowSLNMandatoryErrorMessage(text, kRefusal);
    } else if (NumberPrefs().ShowSerialNumberNotExistWarn(item)) {
        KXWarnMsgO(0, KX_HERE, text);
        if (isTransfer) TellToCheckTransfer(kCheckTransfer);
    }
    // The result is fixed, so that CheckIssuedLot can return the call itself.
    return 0;
}

// "3." for 3, "2.5" for 2.5: it stands at the end of a sentence.
Util::TString UnitsText(double units) {
    // std::to_string writes six decimals, "3.000000" or "2.500000", and the loop takes the zeros
    // off the end. It stops at the point, which therefore stays for whole numbers. Fractions below
    // the sixth decimal are lost.
    std::string text = std::to_string(units);
    while (text.size() > 2 && text.back() == '0') text.pop_back();
    // The result is built from the characters before `text` is gone.
    return text.c_str();
}

uint8_t TellLotIsSmall(const Util::TString& lot, double held, uint8_t mandatory) {
    constexpr int32_t kFewUnits = 2768, kFewUnitsRefused = 2962;
    constexpr int16_t kRefusal = 19663;
    Util::TString text;
    // The two texts take their parameters in different orders: lot, then units when refused,
    // units, then lot when warned.
    if (mandatory) {
        text.FormatParams(HostText(kTextsWarnings, kFewUnitsRefused), lot, UnitsText(held));
        CTransactionForm::ShowSLNMandatoryErrorMessage(text, kRefusal);
    } else {
        text.FormatParams(HostText(kTextsWarnings, kFewUnits), UnitsText(held), lot);
        KXWarnMsgO(0, KX_HERE, text);
    }
    return 0;
}

uint8_t CheckIssuedLot(const Util::TString& lot, const Place& place, uint64_t units, bool isTransfer,
                       uint8_t mandatory) {
    // A lot without a figure is unknown. One with a figure is compared with what the line takes: 5
    // on hand are enough for 5, and for 8 the user hears that there are 5.
    const BalType onHand = place.OnHand(lot);
    if (!onHand.HasFigure()) return TellLotIsMissing(lot, place.item, isTransfer, mandatory);
    const double held = Bal2Double(onHand);
    return held >= double(units) ? 1 : TellLotIsSmall(lot, held, mandatory);
}

}  // namespace

void CTransactionForm::RemoveOldSerialNumbers(std::vector<Util::TString>& numbers,
                                              std::vector<Util::TString>& oldNumbers) {
    // Old numbers are counted, not just collected, because each takes away one occurrence only:
    // from "A,A,B" with an old "A" remain one A and B.
    std::map<Util::TString, int32_t> old;
    for (const Util::TString& number : oldNumbers) ++old[number];
    // The counts live outside the lambda and are caught by reference, so copies that the algorithm
    // makes of it still share them. A count that has run out stays at or below zero and removes
    // nothing more.
    std::erase_if(numbers, [&old](const Util::TString& number) {
        auto found = old.find(number);
        return found != old.end() && found->second-- > 0;
    });
}

// --- Coming in ---

uint8_t CTransactionForm::IncomingSerialOrLotNumberValidation(
    const Util::TString& numbers, const Util::TString& oldNumbers, const CItem& item, const CSite& site,
    const CSite& bin, bool sameItemAndSite, uint8_t mandatory, uint8_t tells, Util::TString* warning) {
    constexpr int32_t kInStockAlready = 2770;
    constexpr int16_t kInStockRefused = 19658;
    if (!NumberPrefs().GetSerialNumberTracking()) return 1;  // a lot may grow
    const Place place{item, site, bin};
    NumberSet there;
    // Only numbers new to the line are looked up. Those it was stored with may be in stock because
    // of this very line and would be reported as duplicates of themselves.
    for (const Util::TString& number : NewNumbers(numbers, oldNumbers, sameItemAndSite)) {
        if (IsGTZero(place.OnHand(number))) there.insert(number);
    }
    if (there.empty()) return 1;
    const Util::TString text = WithNumbers(HostText(kTextsWarnings, kInStockAlready), there);
    // Either the mandatory check or the preference against duplicates turns the warning into a
    // refusal. `warning` is filled on the milder path only.
    if (mandatory || NumberPrefs().DontAllowDuplicatesForSerialNumber(item)) {
        ShowSLNMandatoryErrorMessage(text, kInStockRefused);
    } else {
        if (tells == 1) KXWarnMsgO(0, KX_HERE, text);
        if (warning) *warning = text;
    }
    return 0;
}

// --- Going out ---

uint8_t CTransactionForm::OutgoingSerialOrLotNumberValidation(
    const Util::TString& numbers, const Util::TString& oldNumbers, const CItem& item, const CSite& site,
    const CSite& bin, const uint64_t& units, bool sameItemAndSite, bool isTransfer, uint8_t mandatory,
    uint8_t tells, Util::TString* warning) {
    const Place place{item, site, bin};
    const std::vector<Util::TString> added = NewNumbers(numbers, oldNumbers, sameItemAndSite);
    // Serial numbers are checked one by one and `units` plays no part. For a lot it is the other
    // way round: one name, the first in the text, and the number of units taken from it.
    if (NumberPrefs().GetSerialNumberTracking())
        return CheckIssuedSerials(added, place, isTransfer, mandatory, tells, warning);
    // A line without a new number has nothing to look up and passes. A lot that is still the
    // stored one would end here too, which is why the overload for lines clears `sameItemAndSite`
    // first.
    if (!NumberPrefs().GetLotNumberTracking() || added.empty()) return 1;
    return CheckIssuedLot(added.front(), place, units, isTransfer, mandatory);
}

// --- The same of a line ---

namespace {

// The site is the one whose stock is asked.
bool HasSameStock(const TargType& other, const CItemTarget& line, const CSite& site) {
    // A transfer takes its goods from the site they leave, so its lines are compared by that one.
    // Without multi-site the item alone decides.
    const bool isTransfer = line.GetView() == TVIEW_INVENTORYTRANSFER;
    return other.GetItem() == line.GetItem() &&
           (!StockPrefs().GetMultiSite() || (isTransfer ? other.GetFromSite() : other.GetSite()) == site);
}

Util::TString LotIn(const Util::TString& numbers) {
    const std::vector<Util::TString> split = SplitNumbers(numbers);
    return split.empty() ? Util::TString() : split.front();
}

// What a transaction has of the line's lot, on all its lines.
struct LotUse {
    int64_t units = 0;
    bool isPosted = false;

    LotUse(const TransTag& transaction, const CItemTarget& line, const CSite& site) {
        const Util::TString lot = LotIn(line.GetSerialNumber());
        // Targets are numbered from 1, and null marks the end.
        for (int32_t n = 1; const TargType* each = transaction.GetTarget(n); ++n) {
            if (!HasSameStock(*each, line, site) || !(LotIn(each->GetSerialNumbers()) == lot)) continue;
            // The sum is signed, so that the difference of two transactions can be negative.
            units += int64_t(UnitsIn(each->GetQuantityHeuristic(false)));
            isPosted |= each->GetIsPosted();
        }
    }
};

// Only what the transaction takes more than when it was stored has to be there: `units` of the line at most.
bool TakesMoreOfLot(const CItemTarget& line, const CSite& site, uint64_t& units) {
    // Compares the transaction as stored, `oldT`, with its present state, `t`. The line must
    // belong to a transaction, which the caller has checked.
    const TEditTag& edit = *line.GetTransaction()->GetTEditHandle();
    const LotUse before(*edit.oldT, line, site);
    // Nothing of the lot was stored, so the line needs all its units and `units` stays as it is.
    if (!before.units) return true;
    const int64_t more = LotUse(*edit.t, line, site).units - before.units;
    // Posted units have left the stock already, so only the increase must be there: 5 stored and 8
    // now make 3. The minimum keeps the line from answering for what other lines add. If nothing
    // was posted, the whole line must be there.
    if (more > 0 && before.isPosted) units = std::min(units, uint64_t(more));
    return more > 0;
}

// The line as it was stored, whose numbers are there for it, or gone because of it.
struct StoredLine {
    Util::TString numbers;
    bool isSameItemAndSite = false;
    uint64_t units = 0;

    // Where lines were inserted or deleted above, `atItsPlace` is another line.
    StoredLine(const CItemTarget& line, const TargType* atItsPlace, const CSite& site) {
        // The line at the same place is taken only if its record number is the same and not 0.
        // Otherwise the transaction is searched for the stored one, and a line that isn't found
        // keeps the defaults: no numbers, no units.
        const bool isItself = atItsPlace && line.GetRecNum() && atItsPlace->GetRecNum() == line.GetRecNum();
        const CTransaction* transaction = line.GetTransaction();
        const TargType* stored = isItself      ? atItsPlace
                                 : transaction ? transaction->FindStored(line)
                                               : nullptr;
        if (stored) {
            numbers = stored->GetSerialNumbers();
            isSameItemAndSite = HasSameStock(*stored, line, site);
            units = UnitsIn(stored->GetQuantity());
        }
        // Moves between lines matter for serial numbers only; lots are summed over the whole
        // transaction by TakesMoreOfLot.
        if (transaction && NumberPrefs().GetSerialNumberTracking()) AddMoved(line, *transaction, site);
    }

  private:
    // Serial numbers that stood on another line of the transaction and have moved to this one, by hand or
    // when a line was split, are its own too.
    void AddMoved(const CItemTarget& line, const CTransaction& transaction, const CSite& site) {
        const TransTag& before = *transaction.GetTEditHandle()->oldT;
        // Without a first stored line, no number can have moved.
        if (!before.GetTarget(1)) return;
        NumberSet added;
        for (const Util::TString& number : NewNumbers(line.GetSerialNumber(), numbers, isSameItemAndSite))
            added.insert(number);
        if (added.empty()) return;
        // The flag below may turn true for the sake of a moved number. Numbers stored for another
        // item or site must be gone by then, or they would count as this line's own.
        if (!isSameItemAndSite) numbers = "";
        const NumberSet& twice = NumbersOnLines::Of(transaction).UsedTwice(line.GetItem(), line.GetSite());
        for (int32_t n = 1; const TargType* stored = before.GetTarget(n); ++n) {
            if (stored->GetSerialNumbers().IsEmpty() || !HasSameStock(*stored, line, site)) continue;
            for (const Util::TString& number : SplitNumbers(stored->GetSerialNumbers())) {
                // A number that now stands on two lines is not credited to this one, as both could
                // claim the same piece. If the line held "C", now has "C,D", and D was stored on
                // another line, `numbers` becomes "C,D" and nothing is left to check.
                if (!added.contains(number) || twice.contains(number)) continue;
                numbers += ",";
                numbers += number;
                isSameItemAndSite = true;
            }
        }
    }
};

// The save doesn't ask about them again.
void NoteTold(const CItemTarget& line) {
    if (const CTransaction* transaction = line.GetTransaction())
        NumbersWereTold(*transaction, line.GetItem(), line.GetSerialNumber());
}

}  // namespace

uint8_t CTransactionForm::IncomingSerialOrLotNumberValidation(CItemTarget* line, TargType* storedLine,
                                                              uint8_t tells, Util::TString* warning) {
    if (!line) return 1;
    const CItem& item = line->GetItem();
    // `storedLine` is only a candidate; StoredLine finds out whether it really is this line.
    const StoredLine stored(*line, storedLine, line->GetSite());
    const uint8_t passes = IncomingSerialOrLotNumberValidation(
        line->GetSerialNumber(), stored.numbers, item, line->GetSite(), line->GetRSBSite(),
        stored.isSameItemAndSite, IsSerialLotMandatoryCheckApplicable(item, line->GetTransaction()), tells,
        warning);
    // Any `tells` but 0 notes the numbers, even where the box itself needs 1.
    if (!passes && tells) NoteTold(*line);
    return passes;
}

uint8_t CTransactionForm::OutgoingSerialOrLotNumberValidation(CItemTarget* line, TargType* storedLine,
                                                              uint8_t tells, Util::TString* warning) {
    if (!line) return 1;
    const CItem& item = line->GetItem();
    // These are copies, because a transfer puts the site and bin that the goods leave in their
    // place.
    CSite site = line->GetSite(), bin = line->GetRSBSite();
    const auto* transfer = dynamic_cast<CInventoryTransfer*>(line->GetTransaction());
    if (transfer) {
        const auto* transferred = dynamic_cast<CInventoryTransferItemTarget*>(line);
        if (!KX_VERIFY_AS(transferred, "pInvTarget")) return 1;
        site = transfer->GetTransferFromSite();
        bin = transferred->GetFromRSBSite();
    }
    StoredLine stored(*line, storedLine, site);
    // TakesMoreOfLot may lower this to the part that still has to be in stock.
    uint64_t units = UnitsIn(line->GetQuantityHeuristic());
    if (!NumberPrefs().GetSerialNumberTracking() && line->GetTransaction()) {
        const bool isSameLot = stored.isSameItemAndSite && stored.numbers == line->GetSerialNumber();
        // The same lot in the same stock with no more units than before needs nothing new, so the
        // stock isn't asked.
        if (isSameLot && units <= stored.units) return 1;
        if (!TakesMoreOfLot(*line, site, units)) return 1;
        // With the flag set, NewNumbers would strike the unchanged lot as old, and the check would
        // pass without a look at the stock. With 5 units stored and posted and 8 now, the lot
        // stays in the list and is checked for 3.
        stored.isSameItemAndSite = false;
    }
    const uint8_t passes = OutgoingSerialOrLotNumberValidation(
        line->GetSerialNumber(), stored.numbers, item, site, bin, units, stored.isSameItemAndSite,
        transfer != nullptr, IsSerialLotMandatoryCheckApplicable(item, line->GetTransaction()), tells,
        warning);
    if (!passes && tells) NoteTold(*line);
    return passes;
}
