#include "host/carddesk/onlinepayment.h"

#include "host/confirmprompts/txnconfirm.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/formwindow.h"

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
