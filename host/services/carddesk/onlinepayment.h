#pragma once
// Taking money by card and e-check, as the windows of sales and payments see it. Without a merchant service
// the windows work whole: a card is only noted, and nothing is charged. The local settings file switches on
// the stand-in of localprocessor.h; tests do so with GetMerchantServices.
//
//   [MAS]
//   LocalProcessor=1
//   SignUp=1                           a company has to turn it on first (signup.cpp)
//
// With it, a window asks SendRequired and then Send before it saves, and the state goes from 0 over 1 to 3.

#include <cstdint>
#include <functional>
#include <vector>

#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/advisorsite.h"
#include "host/ground/base/fobinder.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/variant.h"
#include "host/screen/screenengine/formanswers.h"
#include "host/services/carddesk/cardreader.h"

class CName;
class CTransaction;
class CTransactionForm;
struct FormObjTag;
struct FormWinTag;
struct KeyEvenInfoTag;

struct CNotifyKxmsHunting {};  // the services of the company have changed

// What the company has signed up for, besides what the stand-in gives it.
struct MerchantServices {
    bool takesCards = false, scansChecks = false, keysChecks = false;
    bool hasSingleAccount = false;  // to which all its online payments go
    Util::TString paymentsAccount;  // "approved" once it is
    bool isFirstUseDone = false;
};
MerchantServices& GetMerchantServices();

enum SignUpStatus : int16_t { kNoSignUp = 0, kSignUpBoarded = 1, kSignUpActivated = 2, kSignUpComplete = 3 };
SignUpStatus GetSignUpStatus();

// Asked anew at each use.
class CreditCardPayment {
  public:
    static bool UserHasMAS();
    static bool UserHasCheckScanService() { return GetMerchantServices().scansChecks; }
    static bool UserHasKeyEnterCheckService();
    static bool UserHasSPA();
    static bool AuthenticateUsingPaymentsOAuth() { return UserHasMAS(); }  // the stand-in asks nobody
    static Util::TString GetURLFromConfig(const char* key, const char* section, const char* name,
                                          const char* defaultUrl);

    // An authorisation is a pending payment, which reaches the books when it is captured.
    static bool IsAuthorization(CTransaction* transaction);  // new, saved or processed

    // Not valid: there is none.
    static CPayMeth FindPaymentMethod(const CName& customer);
    static CPayMeth GetFirstPaymentMethodOfType(int32_t type);
    static CPayMeth GetFirstPaymentMethodOfCreditCardType();

    // Limits a list of payment methods to credit cards; to all cards; to the cards that the company has
    // added.
    static void FilterPaymentMethodDropdown(FormObjTag* field);
    static void FilterCreditDebitPaymentMethodDropdown(FormObjTag* field);
    static void FilterCreditDebitCustomTypeDropdown(FormObjTag* field);
};
inline bool IsMASEnabled() {
    return CreditCardPayment::UserHasMAS();
}

bool IsStandardPaymentMethod(const char* name);  // every company has it: "Cash", "Visa"
bool IsCardMethod(const CPayMeth& method);       // gift and debit cards too
bool IsECheckMethod(const CPayMeth& method);
bool IsPaymentNetworkMethod(const CPayMeth& method);                           // that money is taken already
CPayMeth FindPaymentMethod(const std::function<bool(const CPayMeth&)>& fits);  // the first; not valid: none

class PaymentServicesCDS {
  public:
    static void QueryNuvekStatus(int16_t* kind, int16_t* status);
    static Util::Variant QueryUserSPAStatus();
    static Util::Variant QueryFTUCompleteStatus();  // "yes" once the first-use tip was done
};

enum ProcessingState : int32_t {
    kNotProcessed = 0,
    kToBeProcessed = 1,
    kProcessingRefused = 2,
    kProcessedOnline = 3
};
enum ProcessingDisplay : int32_t {
    kDisplayOrdinary = 0,
    kDisplayAuthorization = 1,
    kDisplayProcessOnSave = 2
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

    // --- The card panel. A new transaction that gets a method which can be processed is meant to be. ---
    void Advise();
    void Unadvise();
    void SetFormWin(FormWinTag* window) { m_window = window; }  // else that of the transaction's confirmation
    void InitFormElements();
    void AdjustOnlineUiGivenCustomerCurrency() { InitFormElements(); }
    bool IsWithProcessor() const;                               // charged or reserved there
    bool CanProcessGivenCustomerCurrency() const;               // with a service: only the home currency
    void MaybeDisplayMASDiscoveryMessaging(bool /*saving*/) {}  // nothing is advertised, by design

    // --- How it stands ---
    int32_t GetProcessReceivePmtState() const;  // ProcessingState
    void SetProcessReceivePmtState(int32_t state, CBFunctor0 except = CBFunctor0());
    static int32_t GetProcessReceivePmtStateS(CTransaction* transaction);
    virtual int32_t GetProcessPaymentDisplayType() const { return kDisplayOrdinary; }
    uint8_t GetIsOnlinePayment() const;  // the user wants it processed, and it can be
    HRESULT SetIsOnlinePayment(const uint8_t& on, CBFunctor0 except = CBFunctor0());
    void AdviseIsOnlinePayment(CBFunctor0 changed) { m_switched.Advise(changed); }
    void UnadviseIsOnlinePayment(CBFunctor0 changed) { m_switched.Unadvise(changed); }
    FOBinderVoidStar* IsOnlinePaymentBinder();
    bool GetHasUnsavedVoid() const;

    // --- Processing. A refusal is told here. ---
    bool SendRequired() const { return GetProcessReceivePmtState() == kToBeProcessed; }
    bool SendInProgress() const { return m_isSending; }
    HRESULT Send(HWND window);                         // asks for the card unless it is known
    HRESULT Void(HWND window, bool ask);               // at the processor and in the books
    static HRESULT Delete(CTransaction* transaction);  // before it is deleted; negative stops that
    virtual void CreateCreditCardJournalEntry() {}
    void OnOnlinePaymentReceipt();
    void ShowSwipeWindow(HWND window);

    // --- Window events. What the processor has done is never dropped unrecorded. ---
    FormQueryCloseActionType OnQueryClose(int16_t reason, bool flag, FormQueryCloseActionType action);
    FormQueryCloseActionType OnQueryCloseEx(int16_t reason, uint8_t flag, FormQueryCloseActionType action,
                                            int32_t* handled);
    FormQueryCloseActionType ConfirmOkToEdit(bool ask, bool force, FormQueryCloseActionType action);
    int32_t OnBeforeKey(KeyEvenInfoTag* key, int16_t objectId);  // non-zero: it came from the card reader

    static bool IsDefiniteCreditCardPaymentMethod(const CPayMeth& method);

  protected:
    CTransaction& Transaction() const { return *m_transaction; }
    FormWinTag* Window() const;
    virtual bool GivesMoneyBack() const { return false; }
    virtual bool CanBeProcessed() const;
    bool IsServed() const;  // its method and currency are
    void TakeCard(const SwipedCard& card);

    Util::TString m_sealed,
        m_sealedNumber;  // of a chip reader: for the processor alone, and which card it is

  private:
    void OnMethodChanged();
    void TakeMethodOf(const Util::TString& number);
    void TakeBackTypedSign() const;
    HRESULT Process(HWND window);

    CTransaction* const m_transaction;
    const int16_t m_processBox, m_whenProcessed[3];
    FormWinTag* m_window = nullptr;
    CSimpleAdvisorSite m_switched;
    CCreditCardReader m_reader;
    bool m_isWanted = false, m_isSending = false;
    uint32_t m_wantedFor = 0;  // the record that was shown then
};

class CCheckParentFormUI : public COnlinePaymentParentFormUI {
  public:
    using COnlinePaymentParentFormUI::COnlinePaymentParentFormUI;

    static bool IsProcessedCheck(CTransaction* transaction) { return IsProcessedECheck(transaction); }
    static bool IsProcessedECheck(CTransaction* transaction);
    static bool IsProcessedScannedCheck(CTransaction*) { return false; }  // the stand-in has no scanner
    static bool OKToVoidProcessedScannedCheck() { return false; }
};

class CMASParentFormUI : public CCheckParentFormUI {
  public:
    using CCheckParentFormUI::CCheckParentFormUI;

    FOBinderVoidStar* CreditCardNumberBinder();
    FOBinderVoidStar* ExpirationMonBinder();
    FOBinderVoidStar* ExpirationYearBinder();
};

// --- One for each window ---

class CMASCashSalesUI : public CMASParentFormUI {
  public:
    CMASCashSalesUI(CTransaction* sale, CTransactionForm* form, int16_t processBox, int16_t processedMark,
                    int16_t processedText, int16_t receiptLink, int16_t /*label*/, int16_t /*extra*/,
                    int32_t kind)
        : CMASParentFormUI(sale, form, processBox, processedMark, processedText, receiptLink, 0, kind) {}
};

// A credit memo goes back to a card when its box is ticked. Its refund is recorded with its save.
class CMASCreditMemoUI : public CMASParentFormUI {
  public:
    using CMASParentFormUI::CMASParentFormUI;

    int32_t GetProcessPaymentDisplayType() const override { return kDisplayProcessOnSave; }
    void CreateCreditCardJournalEntry() override;

  protected:
    bool GivesMoneyBack() const override { return true; }
    bool CanBeProcessed() const override;
};

struct RefundFormObjIDsTag {
    int16_t processBox, processedMark, processedText, receiptLink, none, whyNotLink;
};

class CMASRefundUI : public CMASParentFormUI {
  public:
    CMASRefundUI(CTransaction* refund, FormWinTag* window, const RefundFormObjIDsTag& ids, int32_t kind);

    void InitSubFormElements();
    // From a chip reader; the expiry is year and month, "3012".
    void PopulateEMVFields(const Util::TString& maskedNumber, const Util::TString& expiry,
                           const Util::TString& iccData, const Util::TString& ksn, const Util::TString& track,
                           const Util::TString& swipeMode);
    int32_t GetProcessPaymentDisplayType() const override { return kDisplayProcessOnSave; }

  protected:
    bool GivesMoneyBack() const override { return true; }

  private:
    int16_t m_whyNotLink;
};

class CMASReceivePaymentsUI : public CMASParentFormUI {
  public:
    using CMASParentFormUI::CMASParentFormUI;

    bool CanProcessGivenCustomer(const CName& name) const;  // once processed it is nobody else's
    void SaveCreditCardNumberToCustomer();                  // he is remembered to pay with that kind of card
    bool MayUndo() const;                                   // a refusal is told

    // An authorisation reserves money and pays nothing yet: nothing is applied, and nothing left over.
    bool IsAuthorization() const { return CreditCardPayment::IsAuthorization(&Transaction()); }
    bool IsBeingCaptured() const;
    int32_t GetProcessPaymentDisplayType() const override;
    void BeginAuthorization();                 // of a new payment
    BalType GetAuthorizationAmount() const;    // empty: nothing is reserved
    bool ProvidingViewName(char* name) const;  // for the menus, in place of that of its kind
    bool ShouldHideUndepositedFunds() const { return IsAuthorization(); }
    bool ShouldBypassAutoApply() const { return IsAuthorization(); }
    bool ShouldBypassDiscountsAndCredits() const { return IsAuthorization(); }
    bool ShouldBypassCreditMemoUI() const { return IsAuthorization(); }
    bool ShouldHideOverUnderAlert() const { return IsAuthorization(); }
    bool ShouldShowAuthHistory() const { return IsAuthorization(); }
    bool ShowingCustomerTableMessage() const { return IsAuthorization(); }
    int32_t OnTableGetItemCount(int32_t count) const { return IsAuthorization() ? 0 : count; }
    bool ToggleEnableCaptureState();  // it becomes a payment of today, which its save charges

    // A card is chosen anew for every payment, so that none is charged by habit.
    bool ShouldClearPaymentMethod(const CPayMeth& method) const;

  protected:
    bool CanBeProcessed() const override;
};
