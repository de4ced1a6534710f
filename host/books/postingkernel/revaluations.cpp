#include "host/books/postingkernel/revaluations.h"

#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

using namespace KxEnumerations;

namespace {

bool IsRevaluedDebt(const TargType& line) {
    const CAccnt& account = line.GetAccnt();
    const AccntTypeType type = account.GetType();
    return account.IsForeignCurrency() && (type == kAccntReceivable || type == kAccntPayable) &&
           IsNonZero(line.GetAmount());
}

std::vector<uint32_t> HiddenLinesOf(uint32_t master) {
    std::vector<uint32_t> lines;
    Sql row("SELECT id FROM line WHERE master = ? AND place < 0");
    for (row.With(master); row.Next();) lines.push_back(uint32_t(row.Int(0)));
    return lines;
}

bool WasNeverTakenBack(const TransTag* previous) {
    if (!previous || !previous->GetMaster()->GetIsHomeCurrencyAdjustment()) return false;
    for (int32_t n = 0; const TargType* line = previous->GetTarget(n); ++n) {
        if (IsRevaluedDebt(*line)) return HiddenLinesOf(previous->GetMaster()->GetRecNum()).empty();
    }
    return false;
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

TargType Opposite(const TargType& line, const CAccnt& gains, bool isDebt) {
    TargType back;
    back.SetView(line.GetView());
    back.SetDate(DateAdd(line.GetDate(), 1));
    back.SetAccnt(isDebt ? line.GetAccnt() : gains);
    if (isDebt) back.SetName(line.GetName());
    back.SetAmount(isDebt ? -line.GetAmount() : line.GetAmount());
    back.SetForeignAmount(BalType_ZERO_DOLLAR);
    back.SetAccntAmount(isDebt ? BalType_ZERO_DOLLAR : back.GetAmount());
    back.SetIsGainLoss(true);
    back.SetIsPosted(true);
    return back;
}

}  // namespace

void TakeBackOnNextDay(const TransTag* previous, const TransTag& revaluation, BalanceChanges& balances) {
    const bool wasNever = WasNeverTakenBack(previous);
    if (previous) ForgetTakingBack(*previous, balances);
    const MasterType& master = *revaluation.GetMaster();
    if (wasNever || !master.GetIsHomeCurrencyAdjustment() || !master.Posts()) return;
    const CAccnt gains = AccountOfGains(revaluation);
    for (int32_t n = 0; const TargType* line = revaluation.GetTarget(n); ++n) {
        if (!IsRevaluedDebt(*line)) continue;
        uint32_t recNum = NextCompanyNumber("transaction", 2);
        for (bool isDebt : {true, false})
            AddHiddenLine(Opposite(*line, gains, isDebt), recNum++, master.GetRecNum(), balances);
    }
}

void ForgetTakingBack(const TransTag& revaluation, BalanceChanges& balances) {
    const MasterType& master = *revaluation.GetMaster();
    if (!master.GetIsHomeCurrencyAdjustment()) return;
    for (uint32_t line : HiddenLinesOf(master.GetRecNum())) RemoveHiddenLine(line, balances);
}

bool IsTakenBackOnNextDay(const TargType& line) {
    return IsZero(line.GetForeignAmount()) && IsRevaluedDebt(line) &&
           !HiddenLinesOf(line.GetMasterRecNum()).empty();
}
