/*
 * Turns the numbers written on a line into movements of stock, tells whether a number is there or
 * has gone out, keeps expiry dates and locks numbers for a save. What is there now is read from
 * number_stock. Whether a number ever left can't be seen there, so IsNumberGone works out the
 * movements of the posted lines that name it.
 */
#include "host/books/postingkernel/serialnumbers.h"

#include <algorithm>
#include <functional>
#include <string>

#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"

std::vector<Util::TString> SplitNumbers(const Util::TString& numbers) {
    std::vector<Util::TString> split;
    numbers.Tokenize(", ", split);
    return split;
}

std::vector<NumberMove> NumberMovesOf(const TargType& line) {
    if (line.GetSerialNumbers().IsEmpty()) return {};
    const StockRole role = StockRoleOf(line);
    // A line without a stock role moves nothing by itself, but may still carry a change for its
    // numbers.
    const BalType quantity = role == StockRole::kNone ? line.GetQntySnLotDelta() : MovedQuantity(line);
    if (IsZero(quantity)) return {};
    const BalType unit = quantity.IsNegative() ? -BalType_ONE_QUANTITY : BalType_ONE_QUANTITY;
    // A line of -3 with the serial numbers A, B and C gives each of them -1. As a lot, the first
    // number gets the whole -3 and the loop ends there.
    const BalType each = line.GetIsLot() ? quantity : unit;
    std::vector<NumberMove> moves;
    for (const Util::TString& number : SplitNumbers(line.GetSerialNumbers())) {
        moves.push_back({number, line.GetSite().GetRecNum(), line.GetBin().GetRecNum(), each});
        // A move has two sides: what arrives at one site and bin leaves the other.
        if (role == StockRole::kMoved)
            moves.push_back({number, line.GetFromSite().GetRecNum(), line.GetFromBin().GetRecNum(), -each});
        if (line.GetIsLot()) break;
    }
    return moves;
}

bool IsNumberThere(int32_t item, const Util::TString& number, int32_t site) {
    // With site 0 the test holds for every row, so any site will do.
    Sql there("SELECT 1 FROM number_stock WHERE item = ? AND number = ? AND ? IN (0, site) AND quantity > 0");
    return there.With(item, number, site).Next();
}

bool IsNumberGone(int32_t item, const Util::TString& number) {
    if (IsNumberThere(item, number)) return false;
    const auto goesOut = [&](const NumberMove& move) {
        return move.number == number && move.quantity.IsNegative();
    };
    // The search in the text only narrows the lines down: A1 is also found within A12. The
    // movements then compare whole numbers.
    Sql named("SELECT id FROM line WHERE item = ? AND posted AND instr(lower(serialNumbers), lower(?))");
    for (named.With(item, number); named.Next();) {
        const TargType line(uint32_t(named.Int(0)), kFeatureLookOnly);
        if (std::ranges::any_of(NumberMovesOf(line), goesOut)) return true;
    }
    return false;
}

DateType32 GetExpirationDateOf(int32_t item, const char* number) {
    DateType32 date;
    Sql known("SELECT date FROM number_date WHERE item = ? AND number = ?");
    if (known.With(item, number).Next()) date.Set(uint32_t(known.Int(0)));
    return date;
}

void SetExpirationDateOf(int32_t item, const char* number, DateType32 date) {
    WriteTransaction save;
    // No date is stored as no row, which reads back as the null date.
    if (date.IsZero()) {
        Sql("DELETE FROM number_date WHERE item = ? AND number = ?").With(item, number).Run();
    } else {
        Sql("INSERT INTO number_date(item, number, date) VALUES(?, ?, ?) "
            "ON CONFLICT DO UPDATE SET date = excluded.date")
            .With(item, number, date.AsULong())
            .Run();
    }
    save.Commit();
}

// All of them or none. Two numbers may share a lock, which refuses at worst what would have been granted.
HRESULT TargType::AcquireSNWriteLockForTarg(const Util::TString& numbers, LockReturnInfoType& info,
                                            SerialLockMap& locks, int32_t item, int32_t) {
    // Locks are gathered here first. When one is refused, this map goes out of scope and the
    // caller's map stays as it was.
    std::map<uint32_t, CompanyLock> taken;
    for (const Util::TString& number : SplitNumbers(numbers)) {
        const std::string named = std::to_string(item) + " " + Util::FoldCase(number.c_str());
        const auto key = uint32_t(std::hash<std::string>()(named));
        // A number held from an earlier call, or written twice on the line, isn't locked a second
        // time.
        if (locks.m_locks.contains(key) || taken.contains(key)) continue;
        CompanyLock lock =
            CompanyLock::Take({LockGroup::kNumber, kItemList, key}, LockMode::kExclusive, &info);
        if (!lock) return kErrFailure;
        taken.emplace(key, std::move(lock));
    }
    locks.m_locks.merge(taken);
    info.state = kLockGranted;
    return kOk;
}
