/*
 * Works out what is left of a discount for early payment, which discount lines a payment has to
 * keep although their charges are out of view, and which accounts may take a discount.
 */
#include "host/documents/postingmodel/earlypayment.h"

#include <algorithm>

#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/ground/baseruntime/memory.h"

BalType DiscountTaken(uint32_t masterRecNum, LinkTypeType linkType) {
    LTransListTag* links = nullptr;
    // The mask has the bit of this one link type. The list that comes back is freed here, and none
    // at all counts as nothing taken.
    ReadLinksTrans2Trans(masterRecNum, &links, 0, uint32_t{1} << linkType, 0);
    BalType taken = BalType_ZERO_DOLLAR;
    if (!links) return taken;
    for (int32_t i = 0; i < links->count; ++i) taken = taken + BalAbs(links->entries[i].amount);
    Util::GetMemoryManager()->Free(links);
    return taken;
}

BalType DiscountLeft(const BalType& amount, const CTerm& terms, const BalType& taken) {
    // For 1000.00 at 2 percent, 20.00 is allowed: with 5.00 taken 15.00 is left, with 25.00 taken
    // nothing rather than -5.00.
    return std::max(BalAbs(amount * terms.GetDiscountPercent()) - taken, BalType_ZERO_DOLLAR);
}

int32_t KeepWaitingDiscounts(TransTag& payment, int32_t first, const std::function<bool(uint32_t)>& shows) {
    const auto isWaiting = [&shows](uint32_t credit) {
        std::vector<AppliedAmount> links = ReadAppliedAmounts(credit);
        // Former links count too, so that a discount still waits when its link has been given up
        // for now.
        for (const AppliedAmount& former : FormerLinksOf({credit})) links.push_back(former);
        return std::ranges::any_of(links, [&](const AppliedAmount& link) {
            return link.credit == credit && DoesLink(link.type, kDiscount) && !shows(link.charge);
        });
    };
    int32_t index = first;
    while (TargType* bearing = payment.GetTarget(index)) {
        TargType* credit = bearing->GetIsDiscount() ? payment.GetTarget(index + 1) : nullptr;
        if (!credit || !credit->GetRecNum() || !isWaiting(credit->GetRecNum())) {
            // Lines are kept in pairs, a discount line and its credit behind it. After a deletion
            // the index stays, because the next line has moved into its place and is judged in
            // turn.
            payment.DeleteTargs(index, 1);
            continue;
        }
        for (TargType* line : {bearing, credit}) line->SetAllAmounts(BalType_ZERO_DOLLAR);
        index += 2;
    }
    return index;
}

bool CanTakeDiscount(const CAccnt& account) {
    using namespace KxEnumerations;
    constexpr SpecialAccountTypeType kTaken[] = {kSpecialSalesTax,  kSpecialUndepositedFunds,
                                                 kSpecialSystem,    kSpecialPurchaseOrders,
                                                 kSpecialEstimates, kSpecialSalesOrders};
    const AccntTypeType type = account.GetType();
    return type != kAccntReceivable && type != kAccntPayable && type != kAccntNonPosting &&
           std::ranges::count(kTaken, account.GetSpecialType()) == 0;
}
