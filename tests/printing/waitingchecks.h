#pragma once
// Checks that wait to be printed, written without a window.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "tests/paybills/owing.h"

// From "Checking", with that many lines of 10.00. Answers its record number, 0 when it was refused.
inline uint32_t WaitingCheck(const std::string& payee, int lines = 1) {
    CTransaction* check = nullptr;
    CTransaction::Create(0, new TXNConfirm, &check, kFeatureOrdinary, TVIEW_CHECK);
    check->SetAccount(AccountNamed("Checking", KxEnumerations::kAccntBank));
    check->SetName(VendorNamed(payee));
    check->SetDate(CreateDate(1, 3, 2025));
    check->SetToPrintFlag(true);
    check->SetDocNum("");
    for (int n = 0; n < lines; ++n) {
        CPurchaseAccntTarget* line = nullptr;
        static_cast<CPurchaseTransaction*>(check)->AddPurchaseAccntOnlyTarget(&line);
        line->SetAccnt(AccountNamed("Supplies"));
        line->SetAmount(String2Bal("10"));
    }
    check->SetAmount(String2Bal(std::to_string(-10 * lines).c_str()));
    const uint32_t recNum = SUCCEEDED(check->SaveKeepEditing(true)) ? check->GetRecNum() : 0;
    check->Destroy();
    return recNum;
}
