#pragma once
// What the refund windows show below the payment method. Both sub-forms stand on one layout, and each hides
// the fields of the other.

#include <memory>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/hostservices/notifications.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/services/carddesk/onlinepayment.h"

namespace RefundObjects {

constexpr int16_t kWindowLayout = 1100, kStoredLayout = 30520, kLayout = 1150, kMethod = 1103, kArea = 1150;
constexpr int16_t kDueTo = 1145, kCustomerShown = 1102, kCustomer = 1147, kAmountShown = 1104, kAmount = 1148,
                  kAccount = 1105, kReceivables = 1152, kWhereItGoes = 1131, kDate = 1110,
                  kNumberLabel = 1142, kNumber = 1108, kToPrintText = 1106, kToSendText = 1107,
                  kCashText = 1128, kBalance = 1121, kRateLabel = 1156, kRate = 1157, kAddress = 1112,
                  kClass = 1126, kPayeeAccountLabel = 1114, kPayeeAccount = 1115, kTransmitMemo = 1118,
                  kMemo = 1117, kOnline = 398, kToPrint = 305;
constexpr int16_t kSwipe = 1143, kRefundUsing = 1159, kSameCard = 1160, kOtherCard = 1161,
                  kAddCardHint = 1164, kCardNumber = 1133, kMonth = 1135, kYear = 1137, kProcess = 1138,
                  kProcessedText = 1139, kReceiptLink = 1141, kWhyNot = 1154, kHowTo = 1166,
                  kAddCardLabel = 1163;

// How the last refund was made.
enum RefundKind : int16_t { kRefundByCheck = 0, kRefundInCash = 1, kRefundToCard = 2 };

}  // namespace RefundObjects

class GiveRefundSubForm : private CNotify<CNotifyDataAccntBalChanged> {
  public:
    GiveRefundSubForm() = default;
    GiveRefundSubForm(const GiveRefundSubForm&) = delete;
    ~GiveRefundSubForm() override = default;

    static int64_t SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag* object, int16_t objId,
                               int64_t d1, int64_t d2);

    CTransaction* GetTransaction() const { return m_refund; }  // null: there is nothing to refund
    virtual void SetPaymentMethod(const CPayMeth& method) = 0;
    virtual bool OnBeforeKey(KeyEvenInfoTag*, int16_t /*objId*/) { return false; }

    // --- The save of a new refund, as its window hands it on ---
    virtual bool MayRecord() = 0;  // a refusal is told
    virtual FormQueryCloseActionType OnQueryClose(bool isCancelled) {
        return isCancelled ? kLeaveWithoutRecording : kGoAhead;
    }
    int64_t OnSaveEvent(FormEventType event);

  protected:
    struct Destroy {
        void operator()(CTransaction* refund) const { refund->Destroy(); }
    };
    void Own(CTransaction* refund) { m_owned.reset(m_refund = refund); }

    virtual FieldEntry BindObject(int16_t objId);
    virtual void UpdateConditionalUI();
    virtual void OnDataChanged(int16_t objId);
    virtual void OnObjClick(int16_t /*objId*/) {}
    virtual bool OnPreLockValidate();
    virtual RefundObjects::RefundKind GetRefundKind() const = 0;

    FormWinTag* Window() const { return m_hFormMgr ? m_hFormMgr->window : nullptr; }
    void Show(std::initializer_list<int16_t> objects, bool isShown) const;
    void Enable(std::initializer_list<int16_t> objects, bool isEnabled) const;
    bool Passes(HRESULT result) const;  // a failure is told
    bool IsForeign() const;

    CTransaction* m_refund = nullptr;
    FormMgrTag* m_hFormMgr = nullptr;
    CPayMeth m_method;

  private:
    void Notify(const CNotifyDataAccntBalChanged* data) override;
    int64_t OnInitSubForm(FormMgrTag* manager, SubFormTag* subForm);
    bool IsOfAdvance() const;
    void SetupMultiCurrencyFields();
    void SetAccountBalance();
    bool OnLock();
    HRESULT OnSave();
    int64_t TakeSaveStep(FormEventType event);  // 0: it went well
    virtual void Refused() {}                   // it may be given in another way now
    Util::TString CurrencyCodeOf(int16_t objId) const;

    std::unique_ptr<CTransaction, Destroy> m_owned;
    Util::TString m_noText;  // for the fields of the other
    int32_t m_noFlag = 0;
    CClass m_noClass;
};

// A refund in cash is a check with the number "Cash", which is never printed.
class GiveRefundViaCashOrCheck : public GiveRefundSubForm {
  public:
    explicit GiveRefundViaCashOrCheck(const CTransaction& refunded);

    void SetPaymentMethod(const CPayMeth& method) override;
    bool MayRecord() override;

  private:
    FieldEntry BindObject(int16_t objId) override;
    void UpdateConditionalUI() override;
    void OnDataChanged(int16_t objId) override;
    bool OnPreLockValidate() override;
    RefundObjects::RefundKind GetRefundKind() const override;
    bool IsCash() const;
    bool IsWithoutCheck() const;
    bool CanBeSentOnline() const;
    void NumberAsChosen();
    void TwiddleDocFieldUI(int16_t kept);
    void ShowContextFieldsUI(bool isShown);  // of a check that is sent online
    void Refused() override;

    bool m_isPayeeOnline = false;
    // As somebody chose them, for a refund in cash has neither.
    Util::TString m_numberOfCheck;
    bool m_isCheckToPrint = false;
};

class ARCreditCardRefundSubForm : public GiveRefundSubForm {
  public:
    explicit ARCreditCardRefundSubForm(const CTransaction& refunded);
    explicit ARCreditCardRefundSubForm(CARCreditCardRefund* recorded);  // it stays its form's
    ~ARCreditCardRefundSubForm() override;

    CMASRefundUI& GetCardUI() { return *m_pCreditCardRefundUI; }
    bool IsPaymentCompleted() const {
        return m_pCreditCardRefundUI->GetProcessReceivePmtState() == kProcessedOnline;
    }
    void SetPaymentMethod(const CPayMeth& method) override;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;
    bool MayRecord() override;
    FormQueryCloseActionType OnQueryClose(bool isCancelled) override;
    void UpdateConditionalUI() override;

  private:
    CARCreditCardRefund& Refund() const { return static_cast<CARCreditCardRefund&>(*m_refund); }
    void MakeCardUI();
    void ReadCard();
    void OnCardChanged() { m_anotherCard = 0; }  // the one that was read last is meant
    FieldEntry BindObject(int16_t objId) override;
    void OnObjClick(int16_t objId) override;
    bool OnPreLockValidate() override;
    RefundObjects::RefundKind GetRefundKind() const override { return RefundObjects::kRefundToCard; }
    bool OffersCardChoice() const;
    void ShowAmountFields(bool areFixed);
    void ShowCardEntry(bool takesCard);
    void UpdateTxnBasedRefundUI();
    Util::TString LastFourDigits() const;  // empty: no card is known

    std::unique_ptr<CMASRefundUI> m_pCreditCardRefundUI;
    int32_t m_anotherCard = 0;
};
