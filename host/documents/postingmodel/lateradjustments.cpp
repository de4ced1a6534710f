/*
 * Finds stock adjustments that stand after a transaction and end at another quantity because it
 * was saved or changed, and words this for the user. Moves holds what a transaction does to stock
 * and when; Find compares the moves before and after, and Describe turns the adjustments found
 * into text. TellLaterAdjustments returns that text for one transaction, while
 * LaterAdjustmentsOfMany sums several through Add and shows one message in Tell.
 */
#include "host/documents/postingmodel/lateradjustments.h"

#include <set>
#include <tuple>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"

namespace {

using Place = std::pair<int32_t, int32_t>;     // an item and its site
using Moment = std::pair<uint32_t, uint32_t>;  // a day, and the number of what was entered for it

struct Moves {
    Moment when;
    StockQuantities quantities;

    // Moments compare by day first and then by number, so on the same day a move counts only if
    // its number is lower than the adjustment's.
    BalType Before(const Moment& adjustment, const Place& place) const {
        return when < adjustment ? QuantityIn(quantities, place) : BalType(kBalQuantity, 0);
    }
};

Moves MovesOf(const TransTag& trans) {
    const MasterType& master = *trans.GetMaster();
    return {{master.GetDate().AsULong(), master.GetRecNum()}, QuantitiesOf(trans)};
}

// Goes through both sides, so a place that the transaction no longer touches is found too. Once
// the moment differs, equal quantities count as changed as well.
std::set<Place> FindChanged(const Moves& before, const Moves& now) {
    std::set<Place> places;
    for (const StockQuantities* quantities : {&before.quantities, &now.quantities}) {
        for (const auto& [place, quantity] : *quantities) {
            const bool isAtPlace = StockPrefs().GetMultiSite() == (place.second != 0);
            const bool isSame = before.when == now.when &&
                                QuantityIn(before.quantities, place) == QuantityIn(now.quantities, place);
            if (isAtPlace && !isSame) places.insert(place);
        }
    }
    return places;
}

struct LaterAdjustment {
    DateType32 date;
    uint32_t recNum = 0;
    BalType difference;  // that it keeps
    BalType change;      // of what there was after it
};

// The last one of each, for what is there now depends on that.
std::map<Place, LaterAdjustment> Find(const Moves& before, const Moves& now) {
    std::map<Place, LaterAdjustment> found;
    const std::set<Place> places = FindChanged(before, now);
    if (places.empty()) return found;
    const auto [day, recNum] = std::min(before.when, now.when);
    Sql row(
        "SELECT adjusted.item, coalesce(adjusted.site, 0), source.date, source.master, "
        "adjusted.quantity FROM line source "
        "CROSS JOIN line adjusted ON adjusted.master = source.master AND adjusted.place > 0 "
        "WHERE source.place = 0 AND source.view = ?1 AND source.date >= ?2 AND "
        "(source.date > ?2 OR source.master > ?3) AND source.master <> ?3 AND adjusted.lineKind = ?4 AND "
        "adjusted.quantity <> 0 ORDER BY source.date DESC, source.master DESC");
    row.With(TVIEW_ITEMADJ, day, recNum, kLineOrdinary);
    // Rows come latest first, so the first one accepted for a place is its last affected
    // adjustment; reading ends once each place has one.
    while (found.size() < places.size() && row.Next()) {
        const Place place(int32_t(row.Int(0)), StockPrefs().GetMultiSite() ? int32_t(row.Int(1)) : 0);
        const Moment then(uint32_t(row.Int(2)), uint32_t(row.Int(3)));
        // A sale of 5 moved from day 10 to day 20 changes an adjustment on day 15 by 0 - (-5) = 5.
        // For one on day 25 the change is 0, and the search goes on to earlier ones.
        const BalType change = now.Before(then, place) - before.Before(then, place);
        if (!places.contains(place) || found.contains(place) || IsZero(change)) continue;
        DateType32 date;
        date.Set(then.first);
        found[place] = {date, then.second, row.Balance(4), change};
    }
    return found;
}

// Who enters last week's slips after a count hears of it with the first one, and again once he has set that
// right.
bool WereTold(const std::map<Place, LaterAdjustment>& adjustments) {
    static std::set<std::tuple<int64_t, Place, uint32_t, BalType>> told;  // in which company, and of what
    bool areAll = true;
    // The insertion runs even after areAll has become false, so that each adjustment is
    // remembered. The difference is part of the key: an adjustment edited since is told again.
    for (const auto& [place, adjustment] : adjustments)
        areAll &=
            !told.emplace(CompanyFile::Generation(), place, adjustment.recNum, adjustment.difference).second;
    return areAll;
}

// With isStored the quantity read already contains the change: 12 there and a change of -3 show as
// 15 and 12, otherwise as 12 and 9.
Util::TString Describe(const std::map<Place, LaterAdjustment>& adjustments, bool isStored) {
    constexpr int32_t kFurtherOnes = 9, kAdjustedLater = 44, kOneOfThem = 45, kShown = 10;
    Util::TString list;
    int32_t count = 0;
    for (const auto& [place, adjustment] : adjustments) {
        const auto [item, site] = place;
        // Counting goes on past the limit: of 13 adjustments, ten are listed and the closing line
        // speaks of 3.
        if (++count > kShown) continue;
        const BalType there = QuantityAt(item, site, 0, adjustment.date);
        const BalType before = isStored ? there - adjustment.change : there;
        Util::TString name = CItem(item).GetQualifiedName();
        if (site) name += Util::TString(", ") + CSite(site).GetQualifiedName();
        list += Util::TString("\n") + FilledText(kTextsTransactionQuestions, kOneOfThem, name,
                                                 DateToString(adjustment.date), Money2Str(before),
                                                 Money2Str(before + adjustment.change));
    }
    if (count > kShown) {
        list += Util::TString("\n") +
                FilledText(kTextsTransactionQuestions, kFurtherOnes, std::to_string(count - kShown).c_str());
    }
    return count ? FilledText(kTextsTransactionQuestions, kAdjustedLater, list) : "";
}

}  // namespace

Util::TString TellLaterAdjustments(const TransTag* stored, const TransTag& saved) {
    Moves before = stored ? MovesOf(*stored) : Moves(), now = MovesOf(saved);
    // A new one comes after all that was entered for that day, and so does a build that has waited for parts.
    if (before.quantities.empty()) {
        now.when.second = UINT32_MAX;
        // Otherwise the zero moment of an empty Moves would be the earlier one in Find, which
        // would then search from the first day on.
        before.when = now.when;
    }
    const std::map<Place, LaterAdjustment> adjustments = Find(before, now);
    // Only a new transaction can stay silent; for a stored one WereTold is not called and
    // remembers nothing.
    return !stored && WereTold(adjustments) ? Util::TString() : Describe(adjustments, false);
}

// Only the day of the last one added is kept, so the transactions of one batch have to share it.
void LaterAdjustmentsOfMany::Add(const TransTag& created) {
    m_day = created.GetMaster()->GetDate();
    for (const auto& [place, quantity] : QuantitiesOf(created)) {
        const BalType sum = QuantityIn(m_quantities, place) + quantity;
        m_quantities[place] = sum;
    }
}

void LaterAdjustmentsOfMany::Tell() const {
    const Moment when(m_day.AsULong(), UINT32_MAX);
    // Nothing stands against the sum at the same moment, so the whole sum counts as the change.
    const Util::TString text = Describe(Find({when, {}}, {when, m_quantities}), true);
    if (!text.IsEmpty()) KXWarnMsgO(0, KX_HERE, text);
}
