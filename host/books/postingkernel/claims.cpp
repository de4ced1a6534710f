#include "host/books/postingkernel/claims.h"

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/lockmoment.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/storekernel/refusal.h"

namespace {

BalType Taken(const TargType& line, bool isByAmount) {
    return BalAbs(isByAmount ? line.GetForeignAmount() : line.GetQuantity());
}

bool TakesMoreThanBefore(const TransTag* previous, const TargType& line) {
    const bool isByAmount = !line.GetQuantity().HasFigure();
    for (int32_t n = 1; const TargType* before = previous ? previous->GetTarget(n) : nullptr; ++n) {
        if (before->GetRecNum() == line.GetRecNum() && before->GetLinkedLine() == line.GetLinkedLine())
            return Taken(line, isByAmount) > Taken(*before, isByAmount);
    }
    return true;
}

// The latest transaction that has taken something of the same line since this one was made from it; 0 none.
uint32_t TakenSinceBy(const TargType& line) {
    TransLock* lock = nullptr;
    line.GetTargToLink(&lock);
    const auto* moment = dynamic_cast<const LockMoment*>(lock);
    const uint32_t lastNumber = moment ? moment->LastNumber() : UINT32_MAX;
    if (lock) lock->Release();
    Sql taker(
        "SELECT master FROM line WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ? AND master <> ? "
        "AND "
        "id > ? ORDER BY id DESC");
    taker.With(line.GetLinkedLine(), line.GetLinkType(), line.GetMasterRecNum(), lastNumber);
    return taker.Next() ? uint32_t(taker.Int(0)) : 0;
}

BalType LeftFor(LinkTypeType taker, const OrderProgress& progress) {
    if (taker == kLinkOrderBill) return progress.LeftToBill();
    if (taker != kLinkOrderOrder) return progress.Left();
    const BalType none(progress.isByAmount ? 0 : kBalQuantity, 0);
    return progress.purchased >= progress.ordered ? none : progress.ordered - progress.purchased;
}

bool IsStillLeft(const TransTag& saved, const TargType& line) {
    const uint32_t taker = TakenSinceBy(line);
    if (!taker) return true;
    const OrderProgress progress = ReadOrderProgress(line.GetLinkedLine(), saved.GetMaster()->GetRecNum());
    if (IsZero(progress.ordered)) return true;
    const BalType left = LeftFor(line.GetLinkType(), progress);
    BalType taken(progress.isByAmount ? 0 : kBalQuantity, 0);
    for (int32_t n = 1; const TargType* each = saved.GetTarget(n); ++n) {
        if (each->GetLinkedLine() == line.GetLinkedLine()) taken = taken + Taken(*each, progress.isByAmount);
    }
    if (taken <= left) return true;
    const Util::TString what =
        line.GetItem().IsValid() ? Util::TString(line.GetItem().GetName()) : line.GetStrMemo();
    const BalType shown =
        progress.isByAmount ? left : ConvertQtyFromBaseUnitToRelatedUnit(left, line.GetUnit());
    Util::TString why;
    why.FormatParams("%1 has taken \"%2\" from the same order meanwhile. Left of it: %3.",
                     TitleOfTransaction(taker), what, Money2Str(shown));
    return RefuseSave(why.c_str());
}

}  // namespace

bool AreOrdersStillLeft(const TransTag* previous, const TransTag& saved) {
    std::set<uint32_t> asked;
    for (int32_t n = 1; const TargType* line = saved.GetTarget(n); ++n) {
        const bool isTaker = line->GetLinkedLine() && line->GetLinkType() != kNoLink;
        if (!isTaker || !TakesMoreThanBefore(previous, *line)) continue;
        if (asked.insert(line->GetLinkedLine()).second && !IsStillLeft(saved, *line)) return false;
    }
    return true;
}
