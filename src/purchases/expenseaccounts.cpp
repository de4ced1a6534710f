/*
 * Decides what the account of an expense line allows: which names the line may carry, whether the
 * user is asked before the account is taken, and whether a new line starts as billable. It also
 * works out the amount that would balance a transaction.
 */
#include "src/purchases/expenseaccounts.h"

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/linetable.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchasetexts.h"

using namespace KxEnumerations;

NameTypeType NameTypeOnLinesOf(const CAccnt& account) {
    const bool isOwed =
        account.IsValid() && (account.GetType() == kAccntPayable || account.IsSalesTaxAccount());
    return isOwed ? kNameVendor : kNameCustomer;
}

void PurchTblSetupNameColumn(const CAccnt& account, TevraTableTag* table) {
    TableChangeColumnView(table, ExpenseColumn::kJob, int16_t(NameTypeOnLinesOf(account) + 1));
    if (!ACECachedValues::AllowTaxOnPurchases()) return;
    account.IsSalesTaxAccount() ? TableDisableColumn(table, ExpenseColumn::kJob, 0)
                                : TableEnableColumn(table, ExpenseColumn::kJob);
}

bool IsUnusualAccountWanted(const CAccnt& account, const CAccnt& source) {
    constexpr int32_t kSalesTaxAccount = 2052, kOwnAccount = 2223;
    if (account.IsNotValid()) return true;
    // The sales tax account is tested first, so an account that is also the source brings up one
    // question, not two.
    if (account.IsSalesTaxAccount()) return TellOnce(kSalesTaxAccount);
    return account != source || TellOnce(kOwnAccount);
}

ReimbType GetExpenseBillableCompanyPref() {
    Util::TString value;
    PrefGetPrefHandle()->ReadDBPreferences("EXPENSE_BILLABLE_COMPANY_PREF", value);
    // Just the text "0" turns it off; an empty value gives kReimbBillable.
    return value == "0" ? kReimbNotBillable : kReimbBillable;
}

bool SaysNothing(const TargType& line) {
    return NamesNothing(line) && line.GetStrMemo().IsEmpty();
}

BalType BalancingAmount(const TransTag& trans, const BalType& own) {
    // Starting at minus `own` cancels the line's present amount when the loop meets it. With
    // ordinary lines of -100, 60 and an own 10, the sum is -40 and the result 40.
    BalType sum = BalType_ZERO_DOLLAR - own;
    for (int32_t index = 0; const TargType* line = trans.GetTarget(index); ++index) {
        if (line->GetLineKind() == kLineOrdinary) sum = sum + line->GetForeignAmount();
    }
    return -sum;
}
