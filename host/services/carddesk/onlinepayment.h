#pragma once
// Taking money by card and e-check, as the windows of sales see it. No merchant service is set up here: the
// windows work whole, and what would charge a card answers that nothing is done. Tests set up their own with
// GetMerchantServices.

#include <cstdint>

#include "host/ground/base/fobinder.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/variant.h"

class CTransaction;
class CTransactionForm;
struct FormObjTag;

struct CNotifyKxmsHunting {};  // the services of the company have changed

// What the company has signed up for.
struct MerchantServices {
    bool takesCards = false, scansChecks = false, keysChecks = false;
    bool hasSingleAccount = false;  // to which all its online payments go
    int16_t signUpKind = 0;
    int16_t signUpStatus = 0;       // 1 boarded, 2 activated, 3 complete
    Util::TString paymentsAccount;  // "approved" once it is
    bool isFirstUseDone = false;
};
MerchantServices& GetMerchantServices();

// Asked anew at each use.
class CreditCardPayment {
  public:
    static bool UserHasMAS() { return GetMerchantServices().takesCards; }
    static bool UserHasCheckScanService() { return GetMerchantServices().scansChecks; }
    static bool UserHasKeyEnterCheckService() { return GetMerchantServices().keysChecks; }
    static bool UserHasSPA() { return GetMerchantServices().hasSingleAccount; }

    // Limits a list of payment methods to cards, and of these to the ones that the company has added itself.
    static void FilterCreditDebitPaymentMethodDropdown(FormObjTag* field);
    static void FilterCreditDebitCustomTypeDropdown(FormObjTag* field);
};

bool IsStandardPaymentMethod(const char* name);  // every company has it: "Cash", "Visa"

class PaymentServicesCDS {
  public:
    static void QueryNuvekStatus(int16_t* kind, int16_t* status);
    static Util::Variant QueryUserSPAStatus();
    static Util::Variant QueryFTUCompleteStatus();  // "yes" once the first-use tip was done
};

// Charges what a window's transaction takes. The form owns it from its creation to its end.
class COnlinePaymentParentFormUI {
  public:
    // The ids are those of the card panel, 0 for none.
    COnlinePaymentParentFormUI(CTransaction* transaction, CTransactionForm* form, int16_t processBox,
                               int16_t processedMark, int16_t processedText, int16_t receiptLink,
                               int16_t accountField, int32_t kind);
    COnlinePaymentParentFormUI(const COnlinePaymentParentFormUI&) = delete;
    COnlinePaymentParentFormUI& operator=(const COnlinePaymentParentFormUI&) = delete;
    virtual ~COnlinePaymentParentFormUI() = default;

    virtual void InitFormElements();  // hides the card panel: nothing can be processed
    virtual void MaybeDisplayMASDiscoveryMessaging(bool /*saving*/) {}
    // 0 nothing under way, 1 to be sent with the next save, 2 every save is refused, 3 processed.
    virtual int32_t GetProcessReceivePmtState() { return 0; }
    static int32_t GetProcessReceivePmtStateS(CTransaction*) { return 0; }
    static HRESULT Delete(CTransaction*) { return kOk; }  // before a payment is deleted; negative stops that

  private:
    CTransaction* const m_transaction;
    const int16_t m_cardPanel[4];
};

class CCheckParentFormUI : public COnlinePaymentParentFormUI {
  public:
    using COnlinePaymentParentFormUI::COnlinePaymentParentFormUI;
};

// What is typed of a card. It is kept while its window is open, and never stored.
class CardText {
  public:
    explicit CardText(int32_t longest) : m_longest(longest) {}
    FOBinderVoidStar* NewBinder() {
        return MakeBinder<Util::TString>(this, &CardText::Get, &CardText::Set, &CardText::Validate);
    }
    const Util::TString& Get() const { return m_text; }
    HRESULT Set(const Util::TString& text, CBFunctor0) { return m_text = text, kOk; }
    HRESULT Validate(const Util::TString& text) const {
        return int32_t(text.GetLength()) <= m_longest ? kOk : kErrBadArgument;
    }

  private:
    int32_t m_longest;
    Util::TString m_text;
};

class CMASParentFormUI : public CCheckParentFormUI {
  public:
    using CCheckParentFormUI::CCheckParentFormUI;

    FOBinderVoidStar* CreditCardNumberBinder() { return m_number.NewBinder(); }
    FOBinderVoidStar* ExpirationMonBinder() { return m_month.NewBinder(); }
    FOBinderVoidStar* ExpirationYearBinder() { return m_year.NewBinder(); }

  private:
    CardText m_number{25}, m_month{2}, m_year{4};
};
