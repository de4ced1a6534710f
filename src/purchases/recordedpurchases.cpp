#include "src/purchases/recordedpurchases.h"

#include "host/services/requests/hoststore.h"

namespace {

constexpr const char *kProcessed = "ProcessedTxns", *kVendors = "VendorName", *kExpenses = "ExpAccount",
                     *kCards = "CCAccountName";
constexpr int32_t kMostRemembered = 100;

}  // namespace

// One without a reference can't be told from another.
bool IsPurchaseRecorded(const std::string& reference) {
    HostStore processed(kProcessed);
    const bool isRecorded = !reference.empty() && processed.Find(reference);
    if (processed.Count() > kMostRemembered) processed.Clear();
    return isRecorded;
}

bool MarkPurchaseRecorded(const std::string& reference) {
    return HostStore(kProcessed).Put(reference, "");
}

DFRAssociations ReadDFRAssociations(const CCreditCardTransaction& charge) {
    return {HostStore(kVendors).Find(charge.vendor.VendorName).value_or(""),
            HostStore(kExpenses).Find(charge.vendor.VendorName).value_or(""),
            HostStore(kCards).Find(KeyedHash(charge.CreditCardNumber)).value_or("")};
}

bool SaveDFRAssociations(const CCreditCardTransaction& charge, const DFRAssociations& chosen) {
    return HostStore(kVendors).Put(charge.vendor.VendorName, chosen.vendor.c_str()) &&
           HostStore(kExpenses).Put(charge.vendor.VendorName, chosen.expenseAccount.c_str()) &&
           HostStore(kCards).Put(KeyedHash(charge.CreditCardNumber), chosen.cardAccount.c_str());
}
