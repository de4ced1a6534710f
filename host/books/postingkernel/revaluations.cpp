/*
 * Takes back what a revaluation of foreign currency accounts gained or lost, by hidden lines of
 * the same transaction at places below 0. Debts are taken back on the next day; other accounts
 * keep their gain and get corrections when a revaluation before them comes, changes or goes. Those
 * corrections are read from the hidden lines themselves, so reading must come before removing.
 * TakeBackOnNextDay needs the new lines stored, KeepWorthOfMoney the hidden lines still there, and
 * FitOtherRevaluations the deleted rows gone. Amounts of hidden lines also go through the caller's
 * BalanceChanges.
 */
#include "host/books/postingkernel/revaluations.h"

#include <algorithm>
#include <map>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

using namespace KxEnumerations;

namespace {

// Any other foreign currency account counts as money below.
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
    // Hidden lines count too, so 50 gained and -50 taken back make 0. sum() over no rows is NULL;
    // the zero is added to have a dollar amount all the same. CROSS JOIN makes SQLite begin with
    // `line`.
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

using Amounts = std::map<int32_t, BalType>;  // by account
BalType& AmountOf(Amounts& amounts, const CAccnt& account) {
    return amounts.try_emplace(account.GetRecNum(), BalType_ZERO_DOLLAR).first->second;
}

// What a revaluation gains or loses less than it says, since others of days before it were entered, changed
// or deleted after it.
Amounts ReadCorrections(uint32_t entry) {
    // Reads just the money side of the hidden lines. Their counterparts on the gains account and
    // those of debts are skipped, since TakeBack works them out anew.
    Amounts corrections;
    Sql row("SELECT account, amount FROM line WHERE master = ? AND place < 0");
    for (row.With(entry); row.Next();) {
        const CAccnt account(int32_t(row.Int(0)));
        if (!account.IsForeignCurrency() || IsDebt(account)) continue;
        BalType& correction = AmountOf(corrections, account);
        correction = correction + row.Balance(1);
    }
    return corrections;
}

// Moves the home value alone, hence no foreign amount and nothing in the account's own currency.
// The name goes on the debt or money side, not on the gains.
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

// For money, a correction of -30 gives `gained` 30: -30 on the account and 30 on the gains, so the
// entry stays balanced. `corrections` is a copy that gets used up, so a second line of the same
// account isn't corrected twice. For a debt, everything not yet taken back is, not just this
// line's amount.
void TakeBack(const TransTag& revaluation, Amounts corrections, BalanceChanges& balances) {
    const MasterType& master = *revaluation.GetMaster();
    if (!master.GetIsHomeCurrencyAdjustment() || !master.Posts()) return;
    const CAccnt gains = AccountOfGains(revaluation);
    for (int32_t n = 0; const TargType* line = revaluation.GetTarget(n); ++n) {
        const bool isMoney = IsRevaluedMoney(*line);
        const BalType gained =
            isMoney ? -std::exchange(AmountOf(corrections, line->GetAccnt()), BalType_ZERO_DOLLAR)
            : IsRevaluedDebt(*line) ? SumOfRevaluations(*line)
                                    : BalType_ZERO_DOLLAR;
        if (IsZero(gained)) continue;
        const DateType32 date = isMoney ? line->GetDate() : DateAdd(line->GetDate(), 1);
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

// The old corrections are read before the hidden lines go, and those go before TakeBack sums up
// debts, or they would count as taken back already. -30 stored and 10 further make -20.
void TakeBackAnew(uint32_t entry, const Amounts& furtherCorrections, BalanceChanges& balances) {
    TransTag revaluation, *into = &revaluation;
    if (!TransTag::ReadTrans(entry, &into)) return;
    Amounts corrections = ReadCorrections(entry);
    for (const auto& [account, amount] : furtherCorrections) {
        BalType& correction = AmountOf(corrections, CAccnt(account));
        correction = correction + amount;
    }
    ForgetTakingBack(revaluation, balances);
    TakeBack(revaluation, corrections, balances);
}

// The next one of that money; 0: there is none.
uint32_t FindNext(const TargType& money, uint32_t entry) {
    // Goes by date, and within a day by transaction number. Hidden lines don't make a revaluation
    // the next one, nor do amounts of 0.
    Sql row(
        "SELECT line.master FROM line CROSS JOIN master ON master.id = line.master "
        "WHERE line.account = ?1 AND line.date >= ?2 AND line.posted AND place >= 0 AND master.revaluing AND "
        "line.amount <> 0 AND line.master <> ?3 AND (line.date > ?2 OR line.master > ?3) "
        "ORDER BY line.date, line.master LIMIT 1");
    row.With(money.GetAccnt().GetRecNum(), money.GetDate().AsULong(), entry);
    return row.Next() ? uint32_t(row.Int(0)) : 0;
}

// What others have to make good for when a revaluation comes (-1) or goes (1), with its own corrections.
using DueCorrections = std::map<uint32_t, Amounts>;  // by entry
// What counts is the net gain: 100 with a correction of -30 is 70. When it comes, the next one
// gains 70 less; when it goes, 70 more. Without a next one nothing is due.
void AddDue(const TransTag& revaluation, Amounts own, int sign, DueCorrections& due) {
    const MasterType& master = *revaluation.GetMaster();
    if (!master.GetIsHomeCurrencyAdjustment() || !master.Posts()) return;
    for (int32_t n = 0; const TargType* line = revaluation.GetTarget(n); ++n) {
        if (!IsRevaluedMoney(*line)) continue;
        const uint32_t next = FindNext(*line, master.GetRecNum());
        const BalType gained =
            line->GetAmount() + std::exchange(AmountOf(own, line->GetAccnt()), BalType_ZERO_DOLLAR);
        if (!next) continue;
        BalType& correction = AmountOf(due[next], line->GetAccnt());
        correction = sign < 0 ? correction - gained : correction + gained;
    }
}

void Correct(const DueCorrections& due, BalanceChanges& balances) {
    for (const auto& [entry, amounts] : due) {
        const bool isAny = std::ranges::any_of(amounts, [](const auto& of) { return IsNonZero(of.second); });
        if (isAny) TakeBackAnew(entry, amounts, balances);
    }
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

// The old state is undone and the new one added in the same `due`, so that the next revaluation is
// corrected by the difference: from 100 to 120 leaves 100 - 120 = -20. If the transaction is no
// revaluation any more, only the undoing has an effect.
void TakeBackOnNextDay(const TransTag* previous, const TransTag& revaluation, BalanceChanges& balances) {
    const bool wasOne = previous && previous->GetMaster()->GetIsHomeCurrencyAdjustment();
    Amounts corrections;
    DueCorrections due;
    if (wasOne) {
        corrections = ReadCorrections(previous->GetMaster()->GetRecNum());
        AddDue(*previous, corrections, 1, due);
        ForgetTakingBack(*previous, balances);
    }
    TakeBack(revaluation, corrections, balances);
    AddDue(revaluation, corrections, -1, due);
    Correct(due, balances);
    if (wasOne) FitOtherRevaluations(*previous, balances);
}

void KeepWorthOfMoney(const TransTag& deleted, BalanceChanges& balances) {
    if (!deleted.GetMaster()->GetIsHomeCurrencyAdjustment()) return;
    DueCorrections due;
    AddDue(deleted, ReadCorrections(deleted.GetMaster()->GetRecNum()), 1, due);
    Correct(due, balances);
}

// One that was entered later may have taken back what this one no longer gains.
void FitOtherRevaluations(const TransTag& changed, BalanceChanges& balances) {
    // Say one of 50 was taken back by a later one of 20, whose hidden line is -70. With the first
    // deleted the sum is -50; the later one is done anew, finds its own 20 and takes back -20,
    // which leaves 0.
    if (!changed.GetMaster()->GetIsHomeCurrencyAdjustment()) return;
    for (int32_t n = 0; const TargType* line = changed.GetTarget(n); ++n) {
        if (!IsRevaluedDebt(*line) || IsZero(SumOfRevaluations(*line))) continue;
        if (const uint32_t last = LastToTakeBack(*line)) TakeBackAnew(last, {}, balances);
    }
}

// The query comes last, so it runs just for debts whose home value alone was moved.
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
        // Debts may be taken back on different days; the latest is answered, with the sum of the
        // amounts. A day that isn't found is 0 and doesn't displace another.
        taken.date.Set(std::max(taken.date.AsULong(), uint32_t(day.Int(0))));
        taken.amount = taken.amount + line->GetAmount();
    }
    return taken;
}
