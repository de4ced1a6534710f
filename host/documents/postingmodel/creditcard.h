#pragma once
// A charge credits its card account, and a card credit is the reverse. Their numbers are the merchants'.

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/postedpurchase.h"

class CCardPurchase : public CPostedPurchase {
  protected:
    using CPostedPurchase::CPostedPurchase;
    KxEnumerations::AccntTypeType GetSourceType() const override { return KxEnumerations::kAccntCreditCard; }
    bool HasNumberOfPayee() const override { return true; }
};

class CCreditCard : public KindOf<CCreditCard, CCardPurchase, TVIEW_CCARD> {
  public:
    explicit CCreditCard(TEditTag* edit) : KindOf(edit) {}
};

class CAPCreditCardRefund : public KindOf<CAPCreditCardRefund, CCardPurchase, TVIEW_AP_CCREFUND> {
  public:
    explicit CAPCreditCardRefund(TEditTag* edit) : KindOf(edit) {}
};
