// The services of the company and its payment methods. What a window does with a card: processing.cpp.

#include "host/services/carddesk/onlinepayment.h"

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/filters.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/onlinesetup.h"
#include "host/screen/screenengine/formobject.h"
#include "host/services/carddesk/cardbatches.h"

using namespace KxEnumerations;

// --- Payment methods ---

bool IsStandardPaymentMethod(const char* name) {
    constexpr const char* kNames[] = {"Cash",       "Check", "E-Check",   "Discover", "American Express",
                                      "MasterCard", "Visa",  "Debit Card"};
    // The name decides here and not the type, since a method that the company has added may share
    // its type with a standard one.
    return std::ranges::any_of(
        kNames, [name](const char* known) { return Util::CompareStrings(name, known) == Util::kEqual; });
}
bool IsCardMethod(const CPayMeth& method) {
    // This relies on the order of the enumeration: a type of card has to lie between these two to
    // count as one.
    return method.IsValid() && method.GetType() >= kPayAmericanExpress && method.GetType() <= kPayDebitCard;
}
bool IsECheckMethod(const CPayMeth& method) {
    return method.IsValid() && method.GetType() == kPayECheck;
}
bool IsPaymentNetworkMethod(const CPayMeth& method) {
    return IsECheckMethod(method) && Util::FoldCase(method.GetName()) == Util::FoldCase("STAVNET");
}

bool COnlinePaymentParentFormUI::IsDefiniteCreditCardPaymentMethod(const CPayMeth& method) {
    return IsCardMethod(method) && method.GetType() != kPayGiftCard && method.GetType() != kPayDebitCard;
}

CPayMeth FindPaymentMethod(const std::function<bool(const CPayMeth&)>& fits) {
    CPayMeth method;
    // Hidden methods are passed over, so what is found is the first visible method in the order of
    // the list.
    EdListViewIter methods(GetPayMethListPtr(), 0, kLeaveHiddenOut);
    for (bool more = methods.First(method); more; more = methods.Next(method)) {
        if (fits(method)) return method;
    }
    return {};
}

CPayMeth CreditCardPayment::FindPaymentMethod(const CName& customer) {
    return customer.IsValid() ? customer.GetPayMeth() : CPayMeth();
}
CPayMeth CreditCardPayment::GetFirstPaymentMethodOfType(int32_t type) {
    // The leading colons are needed: inside the class, the member of the same name, which takes a
    // customer, hides the free function.
    return ::FindPaymentMethod([type](const CPayMeth& method) { return method.GetType() == type; });
}
CPayMeth CreditCardPayment::GetFirstPaymentMethodOfCreditCardType() {
    return ::FindPaymentMethod(&COnlinePaymentParentFormUI::IsDefiniteCreditCardPaymentMethod);
}

namespace {

// The test is a template argument, so each filter is a type of its own and carries no state.
template <bool (*fits)(const CPayMeth&)>
struct MethodFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& element) const override {
        // The list hands over a bare element, from whose record number the payment method is made
        // again for the test.
        return fits(CPayMeth(element.GetRecNum()));
    }
};

bool IsOwnCardMethod(const CPayMeth& method) {
    // A card by its type, but under a name that is not among the standard ones: "Company Visa"
    // passes, "Visa" does not.
    return IsCardMethod(method) && !IsStandardPaymentMethod(method.GetName());
}

}  // namespace

void CreditCardPayment::FilterPaymentMethodDropdown(FormObjTag* field) {
    FOEditAddFilter(field, new MethodFilter<&COnlinePaymentParentFormUI::IsDefiniteCreditCardPaymentMethod>);
}
void CreditCardPayment::FilterCreditDebitPaymentMethodDropdown(FormObjTag* field) {
    FOEditAddFilter(field, new MethodFilter<&IsCardMethod>);
}
void CreditCardPayment::FilterCreditDebitCustomTypeDropdown(FormObjTag* field) {
    FOEditAddFilter(field, new MethodFilter<&IsOwnCardMethod>);
}

// --- Services ---

MerchantServices& GetMerchantServices() {
    // One object for the whole program, made at first use. The reference lets callers change it,
    // and the next question sees the change, as no answer is kept.
    static MerchantServices services;
    return services;
}

// The account for online invoices comes with the card service.
bool CreditCardPayment::UserHasMAS() {
    return GetMerchantServices().takesCards || CardBatches::HasOnlineService() ||
           OnlineSetUp::HasPaymentsAccount();
}
bool CreditCardPayment::UserHasKeyEnterCheckService() {
    // An account for online payments is not enough here, though it is for cards.
    return GetMerchantServices().keysChecks || CardBatches::HasOnlineService();
}
bool CreditCardPayment::UserHasSPA() {
    return GetMerchantServices().hasSingleAccount || OnlineSetUp::HasPaymentsAccount();
}

Util::TString CreditCardPayment::GetURLFromConfig(const char*, const char* section, const char* name,
                                                  const char* defaultUrl) {
    // The address goes into the lookup holding the default, which is what remains if the lookup
    // writes nothing.
    Util::TString address = defaultUrl;
    FileSystem::SORVEL::GetValue2(section, name, address);
    return address;
}

bool CreditCardPayment::IsAuthorization(CTransaction* transaction) {
    // The master is asked, so the transaction must not be null.
    return CARCreditCardPmtData::IsOpenAuthorization(*transaction->GetMaster());
}

void PaymentServicesCDS::QueryNuvekStatus(int16_t* kind, int16_t* status) {
    *status = GetSignUpStatus();
    *kind = *status != kNoSignUp;
}
Util::Variant PaymentServicesCDS::QueryUserSPAStatus() {
    return Util::Variant(GetMerchantServices().paymentsAccount);
}
Util::Variant PaymentServicesCDS::QueryFTUCompleteStatus() {
    return Util::Variant(Util::TString(GetMerchantServices().isFirstUseDone ? "yes" : ""));
}
