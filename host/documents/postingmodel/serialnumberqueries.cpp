/*
 * Answers questions about serial and lot numbers from the company file. What is there now comes
 * from number_stock and expiry dates from number_date, while posted lines supply the numbers used
 * in the past and the moves needed to count back to an earlier day. The list queries share one
 * SELECT and one reader, Take, which depends on its column order. The bin suggestions for sales
 * and purchases build on GetRSBList and on the usual bin of the item at its site.
 */
#include "host/documents/postingmodel/serialnumberqueries.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// Only "%" stands for other characters.
std::string LikePattern(const char* pattern) {
    // LIKE would read "_" as any one character, so it is escaped, and so is the escape sign
    // itself: "A_1%" becomes "A\_1%", which finds "A_12" but not "AB12".
    std::string like;
    for (; *pattern; ++pattern)
        like += (*pattern == '_' || *pattern == '\\' ? "\\" : "") + std::string(1, *pattern);
    return like;
}

// Appends to what the caller's list already holds. The columns must come as number, quantity, bin
// and date.
void Take(Sql& row, std::vector<SNForSale>& out) {
    while (row.Next()) {
        SNForSale found;
        found.number = row.Text(0);
        found.quantity = row.Balance(1, kBalQuantity);
        // The query groups by number: one that lies in bins 4 and 7 arrives with bin 0, one that
        // lies only in bin 4 arrives with 4.
        found.bin = int32_t(row.Int(2));
        found.expiry.Set(uint32_t(row.Int(3)));
        out.push_back(found);
    }
}

// Numbers that lie in several places count once, with all that there is.
#define AVAILABLE_NUMBERS(where)                                                                          \
    "SELECT number_stock.number, sum(quantity), CASE WHEN min(bin) = max(bin) THEN min(bin) ELSE 0 END, " \
    "date "                                                                                               \
    "FROM number_stock LEFT JOIN number_date ON number_date.item = number_stock.item AND "                \
    "number_date.number = number_stock.number WHERE number_stock.item = ? " where                         \
    " AND number_stock.number LIKE ? ESCAPE '\\' GROUP BY number_stock.number ORDER BY number_stock.number"

// What there is now, less what came later; `number` null: all of them.
BalType CountAsOfDate(int32_t item, int32_t site, int32_t bin, DateType32 date, const char* number) {
    // A site or bin of 0 matches every row, and a null number switches that condition off.
    Sql now(
        "SELECT sum(quantity) FROM number_stock WHERE item = ?1 AND ?2 IN (0, site) AND ?3 IN (0, bin) "
        "AND (?4 IS NULL OR number = ?4)");
    // A sum without GROUP BY yields one row even if nothing matches, so the result of Next is not
    // tested.
    now.With(item, site, bin, number).Next();
    BalType count(kBalQuantity, now.Int(0));
    // The comparison is strict, so moves on the day itself stay in the count. If 5 are there now
    // and 2 were sold later, the move of -2 is subtracted and gives 7.
    Sql later("SELECT id FROM line WHERE item = ? AND date > ? AND posted AND serialNumbers IS NOT NULL");
    for (later.With(item, date.AsULong()); later.Next();) {
        for (const NumberMove& move : NumberMovesOf(TargType(uint32_t(later.Int(0)), kFeatureLookOnly))) {
            // Site, bin and number are tested for each move and not in the query, because one line
            // can hold moves of several numbers.
            const bool isThere = (!site || move.site == site) && (!bin || move.bin == bin);
            if (isThere && (!number || move.number == number)) count = count - move.quantity;
        }
    }
    return count;
}

int32_t UsualBin(int32_t item, int32_t site) {
    // The high date asks for the setting in force last, not the one on some transaction's day.
    return CItemSite(item, CSite(site), HighDate()).GetBinRecNum();
}

}  // namespace

void SerialNumberQueries::GetAvailableSNList(const char* item, const char* pattern,
                                             std::vector<SNForSale>& out) {
    Sql row(AVAILABLE_NUMBERS(""));
    // Values are bound in the order of the question marks: the item, then those of the inserted
    // condition, the pattern last.
    Take(row.With(std::atoi(item), LikePattern(pattern)), out);
}
void SerialNumberQueries::GetAvailableSNList(const char* item, const char* site, const char* pattern,
                                             std::vector<SNForSale>& out) {
    Sql row(AVAILABLE_NUMBERS("AND site = ?"));
    Take(row.With(std::atoi(item), std::atoi(site), LikePattern(pattern)), out);
}
void SerialNumberQueries::GetAvailableSNList(const char* item, const char* site, const char* bin,
                                             const char* pattern, std::vector<SNForSale>& out) {
    Sql row(AVAILABLE_NUMBERS("AND site = ? AND bin = ?"));
    Take(row.With(std::atoi(item), std::atoi(site), std::atoi(bin), LikePattern(pattern)), out);
}

void SerialNumberQueries::GetAllSNList(const char* item, std::vector<SNForSale>& out) {
    std::vector<SNForSale> onHand;
    GetAvailableSNList(item, "%", onHand);
    std::map<Util::TString, SNForSale> all;
    // Numbers on hand go in first, so that the pass over the lines adds only those no longer in
    // stock, with quantity 0. The map also removes duplicates and sorts the result by number.
    for (const SNForSale& each : onHand) all[each.number] = each;
    Sql named("SELECT serialNumbers FROM line WHERE item = ? AND posted AND serialNumbers IS NOT NULL");
    for (named.With(std::atoi(item)); named.Next();) {
        for (const Util::TString& number : SplitNumbers(named.Text(0))) {
            if (!all.contains(number))
                all[number] = {number, GetExpirationDateOf(std::atoi(item), number),
                               BalType(kBalQuantity, 0)};
        }
    }
    for (const auto& entry : all) out.push_back(entry.second);
}

void SerialNumberQueries::GetLotListForAdjustment(const char* item, const char* site, const char* bin,
                                                  std::vector<SNForSale>& out) {
    // Here 0 lifts the condition on site or bin, whereas the GetAvailableSNList overloads compare
    // it as an actual value.
    Sql row(AVAILABLE_NUMBERS("AND ? IN (0, site) AND ? IN (0, bin)"));
    Take(row.With(std::atoi(item), std::atoi(site), std::atoi(bin), "%"), out);
}

int32_t SerialNumberQueries::GetCountForGivenItemAndSerialLotNumber(const char* item, const char* number) {
    // A number that merely has a date counts as known too. The result is not a quantity: two stock
    // rows and one date give 3.
    Sql row(
        "SELECT (SELECT count(*) FROM number_stock WHERE item = ?1 AND number = ?2) + "
        "(SELECT count(*) FROM number_date WHERE item = ?1 AND number = ?2)");
    return row.With(std::atoi(item), number).Next() ? int32_t(row.Int(0)) : 0;
}

BalType SerialNumberQueries::GetLotCountAsOfDate(const char* item, const char* site, const char* bin,
                                                 DateType32 date, const char* lot) {
    return CountAsOfDate(std::atoi(item), std::atoi(site), std::atoi(bin), date, lot);
}
BalType SerialNumberQueries::GetSerialNumberCountAsOfDate(const char* item, const char* site,
                                                          DateType32 date) {
    // Bin 0 and a null number make this the count of all numbers at the site.
    return CountAsOfDate(std::atoi(item), std::atoi(site), 0, date, nullptr);
}

void SerialNumberQueries::GetRSBList(const CItem& item, const CSite& site, const Util::TString& number,
                                     BinMap& out) {
    // Relies on SQLite's rule that plain columns beside max() come from the row with the maximum,
    // so the quantity is the one of the latest date in each bin.
    Sql ofItem(
        "SELECT bin, quantity, max(date) FROM stock WHERE item = ? AND site = ? AND bin <> 0 GROUP BY bin");
    Sql ofNumber(
        "SELECT bin, sum(quantity) FROM number_stock WHERE item = ? AND site = ? AND bin <> 0 AND number = ? "
        "GROUP BY bin");
    const std::vector<Util::TString> numbers = SplitNumbers(number);
    // Only the first number of the text is looked up; an empty text asks for the stock of the item
    // as a whole.
    Sql& row = numbers.empty() ? ofItem.With(item.GetRecNum(), site.GetRecNum())
                               : ofNumber.With(item.GetRecNum(), site.GetRecNum(), numbers.front().c_str());
    while (row.Next()) {
        const BalType quantity = row.Balance(1, kBalQuantity);
        // Bins with nothing or less than nothing are left out, so a map that stays empty means
        // there is no bin to take from.
        if (IsGTZero(quantity)) out[int32_t(row.Int(0))] = quantity;
    }
}

int32_t SerialNumberQueries::GetAutoFillRecNumForSales(int32_t item, int32_t site, BinMap& bins) {
    // A map that the caller has already filled is used as it stands, which lets him adjust it or
    // ask again without another query.
    if (bins.empty()) GetRSBList(CItem(item), CSite(site), "", bins);
    const auto isLess = [](const auto& a, const auto& b) {
        // On a tie the lower bin number wins: with 10 each in bins 4 and 7 the answer is 4.
        // Without this the answer would depend on the order of the hash map.
        return a.second == b.second ? a.first > b.first : a.second < b.second;
    };
    const auto fullest = std::ranges::max_element(bins, isLess);
    return fullest == bins.end() ? UsualBin(item, site) : fullest->first;
}

int32_t SerialNumberQueries::GetAutoFillRecNumForPurchase(int32_t item, int32_t site, BinMap& bins) {
    // The bins are looked at only if the item has no usual one; otherwise the caller's map stays
    // untouched.
    const int32_t usual = UsualBin(item, site);
    return usual ? usual : GetAutoFillRecNumForSales(item, site, bins);
}

DateType32 SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(const char* item,
                                                                             const char* numbers) {
    const std::vector<Util::TString> split = SplitNumbers(numbers);
    return split.empty() ? NullDate() : GetExpirationDateOf(std::atoi(item), split.front());
}
void SerialNumberQueries::SetExpirationDateGivenItemNumberSerialLotNumber(const char* item,
                                                                          const char* numbers,
                                                                          DateType32 date) {
    // One write transaction spans all the numbers, and it is committed only after the last date is
    // set.
    WriteTransaction save;
    for (const Util::TString& number : SplitNumbers(numbers))
        SetExpirationDateOf(std::atoi(item), number, date);
    save.Commit();
}

bool SerialNumberQueries::IsLocationUsedByOtherItem(const CItem& item, const CSite& bin) {
    // Only the latest stock row of each other item counts, so an item that once lay in the bin and
    // has left it does not. The site is the bin's parent, and an invalid bin answers false without
    // a query.
    Sql others(
        "SELECT 1 FROM item WHERE id <> ?1 AND (SELECT quantity FROM stock WHERE stock.item = item.id AND "
        "site = ?2 "
        "AND bin = ?3 ORDER BY date DESC LIMIT 1) > 0");
    return bin.IsValid() && others.With(item.GetRecNum(), bin.GetParentRecNum(), bin.GetRecNum()).Next();
}
