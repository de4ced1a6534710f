#pragma once
// Issue a Refund: gives a customer what is left of a credit memo or payment. The payment method decides which
// of two sub-forms is shown, and with it whether a check or a card refund is recorded.

#include <memory>

#include "host/books/catalogmodel/paymeth.h"
#include "host/screen/screenengine/fieldentry.h"

class CTransaction;
class CTransactionForm;
class GiveRefundSubForm;
struct KeyEvenInfoTag;

bool IsRefundAccountAvailable();  // there is a bank account, or the user may add one

class GiveRefundForm {
  public:
    GiveRefundForm(const GiveRefundForm&) = delete;
    ~GiveRefundForm();

    static bool Execute(CTransactionForm* source);  // true: the refund is recorded
    static bool IsRefundViaCreditCard(const CPayMeth& method);

    static uint32_t FirstLinkedCCRefundIfAny(CTransaction* transaction);
    static bool IsTransactionLinkedToCCRefund(CTransaction* transaction) {
        return FirstLinkedCCRefundIfAny(transaction) != 0;
    }
    static bool IsTransactionLinkedToRefund(CTransaction* transaction);  // and nothing of it is left
    // Its customer was changed since: the former one has money that no credit covers.
    static bool IsRefundOut(CTransaction* transaction);

  private:
    explicit GiveRefundForm(const CTransaction& refunded);
    bool PrepareFor(const CPayMeth& method);  // false: there is no bank account to pay from
    void InitializePreferredPaymentMethod();
    bool ExecuteGivenForms();
    GiveRefundSubForm& Current() const;
    CPayMeth GetPaymentMethod() const;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId);
    HRESULT SetPaymentMethod(const CPayMeth& method, CBFunctor0 = CBFunctor0());
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t d1,
                            int64_t d2);
    static int64_t TabProc(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t);

    const CTransaction& m_refunded;
    std::unique_ptr<GiveRefundSubForm> m_byCheck, m_toCard;
    CPayMeth m_method;
    FormWinTag* m_window = nullptr;
};
