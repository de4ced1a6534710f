#include "host/books/postingkernel/postingfunctions.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"

bool MasterExists(uint32_t recNum, TViewType view) {
    return MasterType(recNum, kFeatureLookOnly, view).IsValid();
}

uint32_t TargNumToMasterNum(uint32_t lineRecNum, TViewType view) {
    return TargType(lineRecNum, kFeatureLookOnly, 0, view).GetMasterRecNum();
}

int32_t FindFirstTaxTarg(const TransTag* trans) {
    int32_t first = trans->GetNumTargets() + 1;
    while (first > 1 && trans->GetTarget(first - 1)->GetIsTransTax()) --first;
    return first <= trans->GetNumTargets() ? first : -1;
}

bool IsCondenseInProgress() {
    return false;
}
// It is a prepayment that was used, or the journal entry that used one.
bool PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(uint32_t masterRecNum, TViewType) {
    Sql used(
        "SELECT 1 FROM line JOIN account ON account.id = line.account WHERE master = ?1 AND special = ?2 AND "
        "(EXISTS(SELECT 1 FROM applied WHERE credit = line.id AND type = ?3) OR "
        "EXISTS(SELECT 1 FROM applied WHERE charge = line.id AND type = ?3))");
    return used.With(masterRecNum, KxEnumerations::kSpecialCustomerPrepayments, kLinkCreditTransfer).Next();
}

void TransView::GetFormResource(uint16_t* id, HINSTANCE* module) {
    *id = 0;
    *module = nullptr;
}
void TransView::GetViewName(char* text, int16_t) {
    *text = 0;
}
