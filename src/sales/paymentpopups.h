#pragma once
// Two small windows that ask for what a card payment still lacks: the payment method and the card, or which
// of the company's own payment methods it is. They stand where the caller wants them, and return when they
// have closed.
//
//   PaymentPopupState state;
//   state.amount = sale->GetAmount();
//   ShowPaymentMethodChooser(&state, x, y);
//   CPayMeth method(std::max(GetChosenPaymentMethodIndex(), 0));

#include <cstdint>

#include "host/ground/baseruntime/baltype.h"

class CMASParentFormUI;
class CTransaction;

struct PaymentPopupState {
    BalType amount;  // to be collected
    uint8_t flag = 0;
    int32_t selection = -1;            // row of the chooser
    CTransaction* cashSale = nullptr;  // of a sales receipt
    CTransaction* receivedPayment = nullptr;
    CMASParentFormUI* cardForm = nullptr;  // takes card number and expiry date
};
PaymentPopupState* InitPaymentPopupState(PaymentPopupState* state);

void SetPaymentPopupCustomTypeMode(int32_t mode);  // not 0: only the company's own card types are offered
void ShowCardSavePopupForCashSale(PaymentPopupState* state, int32_t x, int32_t y);
void ShowCardSavePopupForReceivedPayment(PaymentPopupState* state, int32_t x, int32_t y);

void ShowPaymentMethodChooser(PaymentPopupState* state, int32_t x, int32_t y);
int32_t GetChosenPaymentMethodIndex();  // record number; -1: none was chosen

int32_t ShouldShowCardPaymentFtu();  // 1: the company may take cards, and its user hasn't seen how
