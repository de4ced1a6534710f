#include "src/edit/validation.h"

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/ignoredupdoc.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"
#include "src/framework/resultreporting.h"

namespace {

std::unique_ptr<TXNConfirm> ConfirmFor(const TEditObjIDsTag& ids, bool mayIgnoreUsedNumber) {
    if (ids.show) return std::make_unique<TXNConfirmUI>(ids.window);
    bool ignores = mayIgnoreUsedNumber && !(ids.options & TEditObjIDsTag::kRefuseUsedNumber);
    return ignores ? std::make_unique<CIgnoreDupDocConfirm>() : std::make_unique<TXNConfirm>();
}

}  // namespace

HRESULT PreValidateTrans(TEditTag* edit, TEditObjIDsTag* ids) {
    CTransaction* transaction = TEditGetTransaction(edit, ConfirmFor(*ids, false));
    if (!transaction) return kErrNoMemory;
    CCurrencyHelper* currency = transaction->GetCurrencyHelper();
    currency->PrepareValidation();
    HRESULT result = transaction->PreLockValidate();
    currency->SetExchangeRate(currency->GetExchangeRate());
    if (ids->show) TxnHandleValidateReturn(result, transaction, ids->window, 0);
    return result;
}

HRESULT PostValidateTrans(TEditTag* edit, TEditObjIDsTag* ids, CTransaction** transaction) {
    *transaction = TEditGetTransaction(edit, ConfirmFor(*ids, true));
    if (!*transaction) return kErrNoMemory;
    HRESULT result = (*transaction)->PostLockValidate();
    if (result == kOk || !ids->show) return result;
    TxnHandleValidateReturn(result, *transaction, ids->window, 0);
    if (ids->window && ids->object) FormWinRefreshObj(ids->window, int16_t(ids->object));
    return result;
}

HRESULT PostValidateTrans(TEditTag* edit, TEditObjIDsTag* ids) {
    CTransaction* transaction = nullptr;
    return PostValidateTrans(edit, ids, &transaction);
}

HRESULT ValidateTrans(TEditTag* edit, TEditObjIDsTag* ids, CTransaction** transaction) {
    HRESULT result = PreValidateTrans(edit, ids);
    return FAILED(result) ? result : PostValidateTrans(edit, ids, transaction);
}
HRESULT ValidateTrans(TEditTag* edit, TEditObjIDsTag* ids) {
    CTransaction* transaction = nullptr;
    return ValidateTrans(edit, ids, &transaction);
}
