/*
 * Decides which account takes the money of a sale paid on the spot. An account is proposed first,
 * and proposed anew when a new sale changes its currency. A wrong type is refused as soon as it is
 * entered, a missing account or one in an unfit currency at the latest by Validate.
 */
#include "host/documents/postingmodel/cashsale.h"

#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/usedaccounts.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/base/choices.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kCashSale = TransactionKind::Of<CCashSale>({TVIEW_CASHSALE});

}  // namespace

bool CCashSale::TakesMoney(const CAccnt& account) {
    return account.IsValid() &&
           (account.GetType() == kAccntBank || account.GetType() == kAccntOtherCurrentAsset);
}

// An empty account goes on to the base class here; Validate turns it down, since TakesMoney needs
// a valid one.
HRESULT CCashSale::ValidateAccount(const CAccnt& account) const {
    return account.IsValid() && !TakesMoney(account) ? kErrNoAccountForMoney
                                                     : KindOf::ValidateAccount(account);
}

CAccnt CCashSale::GetUsualAccount() const {
    const CCurrency currency = GetCurrencyHelper()->GetCurrency();
    if (!AccountPrefs().GetUseUndepositedFundsAsDefault()) {
        // The preferred account comes before the one used last, and the first that fits wins.
        for (const CAccnt& account :
             {AccountPrefs().GetDefaultCashSaleDepositAccnt(), AccountUsedLast(TVIEW_CASHSALE, currency)}) {
            if (TakesMoney(account) && !account.GetIsHidden() && IsInHomeOr(account, currency))
                return account;
        }
    }
    return CAccnt(kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary);
}

// A customer may bring another currency.
void CCashSale::Stored(const char* getter) {
    // Read before the base class runs, as that may change the currency.
    const CCurrency before = GetCurrencyHelper()->GetCurrency();
    KindOf::Stored(getter);
    // A recorded sale keeps its account even if the currency changes.
    if (GetRecNum() || GetCurrencyHelper()->GetCurrency() == before) return;
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    SetAccount(GetUsualAccount());
}

HRESULT CCashSale::Validate() const {
    if (const HRESULT refused = KindOf::Validate(); FAILED(refused)) return refused;
    const bool fits =
        TakesMoney(GetAccount()) && IsInHomeOr(GetAccount(), GetCurrencyHelper()->GetCurrency());
    if (!fits) return kErrNoAccountForMoney;
    return GetCardData()->HasOtherAmount() ? kErrProcessed : kOk;
}
