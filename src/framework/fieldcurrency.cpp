// What stands beside a field of money, unless the form knows better: the code of the field's currency.

#include "host/books/catalogmodel/currency.h"
#include "src/framework/transactionform.h"

bool CTransactionForm::OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) {
    int32_t currency = 0;
    if (!OnGetFieldCurrencyInfo(objId, currency)) return false;
    text = CCurrency(currency).GetCode();
    return true;
}
