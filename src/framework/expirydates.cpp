// Expiry dates of serial and lot numbers. No line carries such numbers yet: a text stays as it is.

#include "host/catalogmodel/item.h"
#include "src/framework/transactionform.h"

Util::TString CTransactionForm::UpdateSNExpDateMap(CItem, Util::TString numbers, Util::TString, Util::TString,
                                                   std::map<Util::TString, bool>&, bool*, bool) {
    return numbers;
}
void CTransactionForm::HandleExpDateUpdateError(CItemTarget*, int64_t) {}
void CTransactionForm::ShowExpDateUpdateError(CItemTarget*, DateType32, int64_t) {}
void CTransactionForm::RefreshExpDateColumn(CItemTarget*, int64_t) {}
