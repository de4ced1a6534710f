// The two commands of sales tax.

#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/accounting/adjustsalestaxform.h"
#include "src/accounting/paytax.h"
#include "src/framework/module.h"

namespace {

// Constructing this static object hands SalesTaxInitMod to the forms library under kSalesTax; the
// commands are added when that function runs.
const FormsInitialiser kInitialiser(FormsInitialiser::kSalesTax, &SalesTaxInitMod);

// Both handlers ignore their arguments and answer kOk, so the result doesn't tell whether a tax
// was paid.
int32_t PaySalesTax(const CArguments&, const KXCommandMap*) {
    DoPayTax(NullDate());
    return kOk;
}
int32_t AdjustSalesTax(const CArguments&, const KXCommandMap*) {
    CAdjustSalesTaxForm::Execute(0);
    return kOk;
}

}  // namespace

void SalesTaxInitMod() {
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "pay_sales_tax", &PaySalesTax));
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "adjust_sales_tax", &AdjustSalesTax));
}
