#include "host/books/postingkernel/revaluations.h"

#include <algorithm>
#include <map>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

using namespace KxEnumerations;

namespace {

bool IsDebt(const CAccnt& account) {
    return account.GetType() == kAccntReceivable || account.GetType() == kAccntPayable;
}
bool IsRevalued(const TargType& line) {
    return line.GetAccnt().IsForeignCurrency() && IsNonZero(line.GetAmount());
}
bool IsRevaluedDebt(const TargType& line) {
    return IsRevalued(line) && IsDebt(line.GetAccnt());
}
bool IsRevaluedMoney(const TargType& line) {
    return IsRevalued(line) && !IsDebt(line.GetAccnt());
}

// Nothing, once each is taken back. Those of earlier versions stay until their user does it, or revalues
// again.
BalType SumOfRevaluations(const TargType& debt) {
    Sql sum(
        "SELECT sum(line.amount) FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.name = ? AND line.account = ? AND line.posted AND master.revaluing");
    sum.With(debt.GetName().GetRecNum(), debt.GetAccnt().GetRecNum()).Next();
    return sum.Balance(0) + BalType_ZERO_DOLLAR;
}

// Gains and losses may have an account of their own.
CAccnt AccountOfGains(const TransTag& revaluation) {
    for (int32_t n = revaluation.GetNumTargets(); n >= 0; --n) {
        const CAccnt& account = revaluation.GetTarget(n)->GetAccnt();
        if (account.IsValid() && !account.IsForeignCurrency()) return account;
    }
    CAccnt gains;
    gains.FindSpecial(kSpecialExchangeGainLoss, kMakeMissing);
    return gains;
}

// The first from that day on. The null date: there is none.
DateType32 FindRevaluation(const CAccnt& money, DateType32 from) {
    Sql row(
        "SELECT coalesce(min(line.date), 0) FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.account = ? AND line.date >= ? AND line.posted AND place >= 0 AND master.revaluing AND "
        "line.amount <> 0");
    row.With(money.GetRecNum(), from.AsULong()).Next();
    DateType32 date;
    date.Set(uint32_t(row.Int(0)));
    return date;
}

// On which day it takes something back of an account.
using DaysTakenBack = std::map<int32_t, DateType32>;
DaysTakenBack ReadDaysTakenBack(uint32_t entry) {
    DaysTakenBack days;
    Sql row("SELECT account, date FROM line WHERE master = ? AND place < 0");
    for (row.With(entry); row.Next();) days[int32_t(row.Int(0))].Set(uint32_t(row.Int(1)));
    return days;
}

// What revalued the money of a later day before this entry did hasn't counted with it. What did so since then
// has, also when this one is stored again: `before` is what it took back until now, null for a new one.
DateType32 DayToTakeBack(const TargType& money, const DaysTakenBack* before) {
    const DateType32 next = DateAdd(money.GetDate(), 1);
    if (!before) return FindRevaluation(money.GetAccnt(), next);
    const auto day = before->find(money.GetAccnt().GetRecNum());
    return day == before->end() ? DateType32()
                                : FindRevaluation(money.GetAccnt(), std::max(next, day->second));
}

TargType LineOfDay(DateType32 date, const TargType& revalued, const CAccnt& account, const BalType& amount) {
    TargType line;
    line.SetView(revalued.GetView());
    line.SetDate(date);
    line.SetAccnt(account);
    if (account == revalued.GetAccnt()) line.SetName(revalued.GetName());
    line.SetAmount(amount);
    line.SetForeignAmount(BalType_ZERO_DOLLAR);
    line.SetAccntAmount(account.IsForeignCurrency() ? BalType_ZERO_DOLLAR : amount);
    line.SetIsGainLoss(true);
    line.SetIsPosted(true);
    return line;
}

void TakeBack(const TransTag& revaluation, const DaysTakenBack* before, BalanceChanges& balances) {
    const MasterType& master = *revaluation.GetMaster();
    if (!master.GetIsHomeCurrencyAdjustment() || !master.Posts()) return;
    const CAccnt gains = AccountOfGains(revaluation);
    for (int32_t n = 0; const TargType* line = revaluation.GetTarget(n); ++n) {
        const bool isMoney = IsRevaluedMoney(*line);
        const DateType32 date = isMoney ? DayToTakeBack(*line, before) : DateAdd(line->GetDate(), 1);
        const BalType gained = isMoney                 ? line->GetAmount()
                               : IsRevaluedDebt(*line) ? SumOfRevaluations(*line)
                                                       : BalType_ZERO_DOLLAR;
        if (IsZero(gained) || date.IsZero()) continue;
        const uint32_t recNum = NextCompanyNumber("transaction", 2);
        const auto add = [&](uint32_t number, const CAccnt& account, const BalType& amount) {
            AddHiddenLine(LineOfDay(date, *line, account, amount), number, master.GetRecNum(), balances);
        };
        add(recNum, line->GetAccnt(), -gained);
        add(recNum + 1, gains, gained);
    }
}

void ForgetTakingBack(const TransTag& revaluation, BalanceChanges& balances) {
    const MasterType& master = *revaluation.GetMaster();
    if (master.GetIsHomeCurrencyAdjustment()) RemoveHiddenLines(master.GetRecNum(), balances);
}

void TakeBackAnew(uint32_t entry, BalanceChanges& balances) {
    TransTag revaluation, *into = &revaluation;
    if (!TransTag::ReadTrans(entry, &into)) return;
    const DaysTakenBack before = ReadDaysTakenBack(entry);
    ForgetTakingBack(revaluation, balances);
    TakeBack(revaluation, &before, balances);
}

// Those that take money back on the day of this one.
std::vector<uint32_t> EarlierOnes(const TargType& money) {
    std::vector<uint32_t> entries;
    Sql row(
        "SELECT DISTINCT line.master FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.account = ? AND line.date = ? AND line.posted AND place < 0 AND master.revaluing");
    row.With(money.GetAccnt().GetRecNum(), money.GetDate().AsULong());
    while (row.Next()) entries.push_back(uint32_t(row.Int(0)));
    return entries;
}

// The latest that takes something back of that debt; 0: none does.
uint32_t LastToTakeBack(const TargType& debt) {
    Sql row(
        "SELECT line.master FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.name = ? AND line.account = ? AND line.posted AND place < 0 AND master.revaluing "
        "ORDER BY line.date DESC, line.id DESC LIMIT 1");
    row.With(debt.GetName().GetRecNum(), debt.GetAccnt().GetRecNum());
    return row.Next() ? uint32_t(row.Int(0)) : 0;
}

}  // namespace

void TakeBackOnNextDay(const TransTag* previous, const TransTag& revaluation, BalanceChanges& balances) {
    DaysTakenBack before;
    if (previous) {
        before = ReadDaysTakenBack(previous->GetMaster()->GetRecNum());
        ForgetTakingBack(*previous, balances);
    }
    TakeBack(revaluation, previous ? &before : nullptr, balances);
    if (previous) FitOtherRevaluations(*previous, balances);
}

// One that was entered later may have taken back what this one no longer gains.
void FitOtherRevaluations(const TransTag& changed, BalanceChanges& balances) {
    if (!changed.GetMaster()->GetIsHomeCurrencyAdjustment()) return;
    for (int32_t n = 0; const TargType* line = changed.GetTarget(n); ++n) {
        if (IsRevaluedMoney(*line)) {
            for (uint32_t entry : EarlierOnes(*line)) TakeBackAnew(entry, balances);
        }
        if (!IsRevaluedDebt(*line) || IsZero(SumOfRevaluations(*line))) continue;
        if (const uint32_t last = LastToTakeBack(*line)) TakeBackAnew(last, balances);
    }
}

bool IsTakenBackOnNextDay(const TargType& line) {
    return IsZero(line.GetForeignAmount()) && IsRevaluedDebt(line) && IsZero(SumOfRevaluations(line));
}

// That of an earlier version goes with a later one.
TakenBack ReadTakenBack(const TransTag& revaluation) {
    TakenBack taken;
    if (!revaluation.GetMaster()->GetIsHomeCurrencyAdjustment()) return taken;
    Sql day(
        "SELECT coalesce(min(line.date), 0) FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.name = ? AND line.account = ? AND line.posted AND place < 0 AND master.revaluing AND "
        "line.date > ?");
    for (int32_t n = 0; const TargType* line = revaluation.GetTarget(n); ++n) {
        if (!IsTakenBackOnNextDay(*line)) continue;
        day.With(line->GetName().GetRecNum(), line->GetAccnt().GetRecNum(), line->GetDate().AsULong()).Next();
        taken.date.Set(std::max(taken.date.AsULong(), uint32_t(day.Int(0))));
        taken.amount = taken.amount + line->GetAmount();
    }
    return taken;
}

uint32_t FindReversal(uint32_t entry) {
    Sql other(
        "SELECT other.master FROM line own JOIN line other ON other.account = own.account AND "
        "other.date >= own.date AND other.view = own.view AND other.amount = -own.amount AND "
        "other.master <> own.master WHERE own.master = ?1 AND own.amount <> 0 GROUP BY other.master HAVING "
        "count(DISTINCT own.id) = (SELECT count(*) FROM line WHERE master = ?1 AND amount <> 0) AND "
        "count(DISTINCT other.id) = (SELECT count(*) FROM line WHERE master = other.master AND amount <> 0) "
        "ORDER BY other.master DESC LIMIT 1");
    return other.With(entry).Next() ? uint32_t(other.Int(0)) : 0;
}
