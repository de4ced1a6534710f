#include "host/documents/postingmodel/cashsale.h"

#include "host/books/settingsstore/accountprefs.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/base/choices.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kCashSale = TransactionKind::Of<CCashSale>({TVIEW_CASHSALE});

CAccnt UndepositedFunds() {
    return CAccnt(kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary);
}

}  // namespace

bool CCashSale::TakesMoney(const CAccnt& account) {
    return account.IsValid() &&
           (account.GetType() == kAccntBank || account.GetType() == kAccntOtherCurrentAsset);
}

HRESULT CCashSale::ValidateAccount(const CAccnt& account) const {
    return account.IsValid() && !TakesMoney(account) ? kErrNoAccountForMoney
                                                     : KindOf::ValidateAccount(account);
}

CAccnt CCashSale::GetUsualAccount() const {
    if (!AccountPrefs().GetUseUndepositedFundsAsDefault()) {
        for (const CAccnt& account : {GetAccount(), AccountPrefs().GetDefaultCashSaleDepositAccnt()}) {
            if (TakesMoney(account)) return account;
        }
    }
    return UndepositedFunds();
}

void CCashSale::Stored(const char* getter) {
    KindOf::Stored(getter);
    if (getter != std::string_view("GetName") || GetRecNum() ||
        IsInHomeOr(GetAccount(), GetCurrencyHelper()->GetCurrency()))
        return;
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    SetAccount(UndepositedFunds());
}

HRESULT CCashSale::Validate() const {
    if (const HRESULT refused = KindOf::Validate(); FAILED(refused)) return refused;
    const bool fits =
        TakesMoney(GetAccount()) && IsInHomeOr(GetAccount(), GetCurrencyHelper()->GetCurrency());
    return fits ? kOk : kErrNoAccountForMoney;
}
