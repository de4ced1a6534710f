#include "host/documents/postingmodel/earlypayment.h"

#include <algorithm>

#include "host/ground/baseruntime/memory.h"

BalType DiscountTaken(uint32_t masterRecNum, LinkTypeType linkType) {
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(masterRecNum, &links, 0, uint32_t{1} << linkType, 0);
    BalType taken = BalType_ZERO_DOLLAR;
    if (!links) return taken;
    for (int32_t i = 0; i < links->count; ++i) taken = taken + BalAbs(links->entries[i].amount);
    Util::GetMemoryManager()->Free(links);
    return taken;
}

BalType DiscountLeft(const BalType& amount, const CTerm& terms, const BalType& taken) {
    return std::max(BalAbs(amount * terms.GetDiscountPercent()) - taken, BalType_ZERO_DOLLAR);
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

bool IsInHomeOr(const CAccnt& account, const CCurrency& currency) {
    return !account.IsForeignCurrency() || account.GetCurrency() == currency;
}
