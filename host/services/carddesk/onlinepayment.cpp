#include "host/services/carddesk/onlinepayment.h"

#include <algorithm>

#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/filters.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"

using namespace KxEnumerations;

namespace {

struct CardMethods : CFilter {
    bool ElementIn(const CAbstractEdListElement& element) const override {
        const PayMethTypeType type = CPayMeth(element.GetRecNum()).GetType();
        return type >= kPayAmericanExpress && type <= kPayDebitCard;
    }
};
struct OwnCardMethods : CardMethods {
    bool ElementIn(const CAbstractEdListElement& element) const override {
        return CardMethods::ElementIn(element) && !IsStandardPaymentMethod(element.GetName());
    }
};

}  // namespace

bool IsStandardPaymentMethod(const char* name) {
    constexpr const char* kNames[] = {"Cash",       "Check", "E-Check",   "Discover", "American Express",
                                      "MasterCard", "Visa",  "Debit Card"};
    return std::ranges::any_of(
        kNames, [name](const char* known) { return Util::CompareStrings(name, known) == Util::kEqual; });
}

void CreditCardPayment::FilterCreditDebitPaymentMethodDropdown(FormObjTag* field) {
    FOEditAddFilter(field, new CardMethods);
}
void CreditCardPayment::FilterCreditDebitCustomTypeDropdown(FormObjTag* field) {
    FOEditAddFilter(field, new OwnCardMethods);
}

MerchantServices& GetMerchantServices() {
    static MerchantServices services;
    return services;
}

void PaymentServicesCDS::QueryNuvekStatus(int16_t* kind, int16_t* status) {
    *kind = GetMerchantServices().signUpKind;
    *status = GetMerchantServices().signUpStatus;
}
Util::Variant PaymentServicesCDS::QueryUserSPAStatus() {
    return Util::Variant(GetMerchantServices().paymentsAccount);
}
Util::Variant PaymentServicesCDS::QueryFTUCompleteStatus() {
    return Util::Variant(Util::TString(GetMerchantServices().isFirstUseDone ? "yes" : ""));
}

COnlinePaymentParentFormUI::COnlinePaymentParentFormUI(CTransaction* transaction, CTransactionForm*,
                                                       int16_t processBox, int16_t processedMark,
                                                       int16_t processedText, int16_t receiptLink,
                                                       int16_t /*accountField*/, int32_t /*kind*/)
    : m_transaction(transaction), m_cardPanel{processBox, processedMark, processedText, receiptLink} {}

void COnlinePaymentParentFormUI::InitFormElements() {
    const TXNConfirm* confirm = m_transaction->GetConfirm();
    FormWinTag* window = confirm ? confirm->GetFormWin() : nullptr;
    for (int16_t objId : m_cardPanel) {
        if (objId != 0) FormWinHideObj(window, objId);
    }
}
