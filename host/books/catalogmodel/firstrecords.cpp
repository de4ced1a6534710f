// What the lists of a new company hold from the start. The program finds these records by kind, and some by
// name.

#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/legalcountry.h"
#include "host/books/settingsstore/salesprefs.h"

using namespace KxEnumerations;

namespace {

// A new item looks up the two uncategorised accounts without making them, so it counts on their
// being here.
constexpr SpecialAccountTypeType kFirstAccnts[] = {
    kSpecialOpeningBalances,
    kSpecialReceivables,
    kSpecialPayables,
    kSpecialSalesTax,
    kSpecialUndepositedFunds,
    kSpecialUncategorisedIncome,
    kSpecialUncategorisedExpenses,
    kSpecialSystem,
};

// Row order is the order of saving and is free of the type numbers: E-Check has type 10 but is
// saved third.
constexpr struct {
    const char* name;
    PayMethTypeType type;
} kPayMeths[] = {
    {"Cash", kPayCash},
    {"Check", kPayCheck},
    {"E-Check", kPayECheck},
    {"Visa", kPayVisa},
    {"MasterCard", kPayMasterCard},
    {"Debit Card", kPayDebitCard},
    {"American Express", kPayAmericanExpress},
    {"Discover", kPayDiscover},
};

// By template type.
constexpr const char* kTemplates[kTemplateTypes] = {
    "Invoice",  "Credit Memo", "Sales Receipt",  "Purchase Order",  "Statement",
    "Estimate", "Sales Order", "Assembly Build", "Payment Receipt", "Bill Payment",
};

// For those who pack. In their lists they stand behind the ordinary templates, the first of which is the
// default.
constexpr struct {
    const char* name;
    // A template type as in kTemplates, so 0 is an invoice and 6 a sales order.
    int32_t type;
    // The setter of the preference that remembers this slip, called through the pointer once the
    // style has been saved.
    void (SalesPrefs::*choose)(const CCustomStyle& style);
} kSlips[] = {
    {"Invoice Packing Slip", 0, &SalesPrefs::SetInvPackingSlipStyle},
    {"Sales Order Packing Slip", 6, &SalesPrefs::SetSOPackingSlipStyle},
    {"Sales Order Pick List", 6, &SalesPrefs::SetSOPickListStyle},
};

// The currency is saved before the preference takes it, and a failed save leaves the preference as
// it was.
bool MakeHomeCurrency() {
    CCurrency dollar;
    dollar.SetName("US Dollar");
    dollar.SetCode("USD");
    dollar.SetSymbol("$");
    if (!dollar.Save()) return false;
    PrefGetPrefHandle()->SetHomeCurrency(dollar);
    return true;
}

// Both codes have to be stored before either becomes a default. "Non" never gets the taxable flag,
// which is all that sets the two apart besides the name.
bool MakeTaxCodes() {
    CSalesTaxCode taxable, free;
    taxable.SetName("Tax");
    taxable.SetIsTaxable(true);
    free.SetName("Non");
    if (!taxable.Save() || !free.Save()) return false;
    SalesPrefs().SetDefaultTaxableCode(taxable);
    SalesPrefs().SetDefaultNontaxableCode(free);
    return true;
}

bool MakeFirstRecords() {
    PrefGetPrefHandle()->SetSaveTransBeforePrint(true);  // what a customer has in hand is in the books
    SalesPrefs().SetAutoApply(true);
    SalesPrefs().SetAutoCalculatePayment(true);
    if (ApplicationCDS::GetInstance()->GetCountryCode() == "CA")
        PrefGetPrefHandle()->SetLegalCountry(kCountryWithBusinessNumbers);
    // From here on done carries the first failure to the end: once it is false, && skips the
    // remaining saves, though the loops run on.
    bool done = MakeHomeCurrency() && MakeTaxCodes();
    for (SpecialAccountTypeType special : kFirstAccnts) {
        // Asking with kMakeMissing is what creates the account; the object itself is only tested
        // and dropped.
        done = done && CAccnt(special, kMakeMissing, 0, kFeatureOrdinary).IsValid();
    }
    for (const auto& row : kPayMeths) {
        CPayMeth method;
        method.SetName(row.name);
        method.SetType(row.type);
        done = done && method.Save();
    }
    // The index serves twice, as the place of the name and as the template type, so the names must
    // stay in type order.
    for (int32_t type = 0; type < kTemplateTypes; ++type) {
        CCustomStyle style;
        style.SetName(kTemplates[type]);
        style.SetStyleView(type);
        done = done && style.Save();
    }
    for (const auto& slip : kSlips) {
        CCustomStyle style;
        style.SetName(slip.name);
        style.SetStyleView(slip.type);
        done = done && style.Save();
        (SalesPrefs().*slip.choose)(style);
    }
    return done;
}

// Hands the function over for the list stage of a new company; nothing here calls it directly.
const NewCompanyContent kFirstRecords(NewCompanyContent::kLists, &MakeFirstRecords);

}  // namespace
