#pragma once
// What a stored transaction has once: date, currency, addresses, terms. A missing record is never an error:
// an object read for it has record number 0.

#include "host/books/postingkernel/storedfields.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class CCurrency;
class CCustomStyle;
class CName;
class CSalesRep;
class CSalesTaxCode;
class CSite;
class CTerm;

enum PurchaseTxnType : int32_t { kPlainPurchase = 0, kWithLandedCost = 2, kLandedCostAdjustment = 4 };

// clang-format off
#define MASTER_FIELDS(FIELD) \
/*        kept as                     getter                  setter                  column         use    */ \
    FIELD(NumberField<TViewType>,     GetView,                SetView,                view,          kContent) \
    FIELD(DateField,                  GetDate,                SetDate,                date,          kContent) \
    FIELD(DateField,                  GetDeliveryDate,        SetDeliveryDate,        deliveryDate,  kContent) \
    FIELD(DateField,                  GetShipDate,            SetShipDate,            shipDate,      kContent) \
    FIELD(TextField<21>,              GetSourceDoc,           SetSourceDoc,           document,      kContent) \
    FIELD(ElementField<CCurrency>,    GetCurrency,            SetCurrency,            currency,      kContent) \
    FIELD(RateField,                  GetExchangeRate,        SetExchangeRate,        exchangeRate,  kContent) \
    FIELD(ElementField<CTerm>,        GetTerms,               SetTerms,               terms,         kContent) \
    FIELD(DateField,                  GetDiscountDate,        SetDiscountDate,        discountDate,  kKept)    \
    FIELD(ElementField<CSalesRep>,    GetRepName,             SetRepName,             salesRep,      kContent) \
    FIELD(ElementField<CSite>,        GetSite,                SetSite,                site,          kContent) \
    FIELD(AddressField,               GetAddress,             SetAddress,             address,       kContent) \
    FIELD(AddressField,               GetShipAddress,         SetShipAddress,         shipAddress,   kContent) \
    /* of a purchase order: who gets the goods in the company's place */                                       \
    FIELD(ElementField<CName>,        GetShipToName,          SetShipToName,          shipToName,    kContent) \
    /* of an online payment: the bank passes the memo on */                                                    \
    FIELD(NumberField<bool>,          GetTransmitMemo,        SetTransmitMemo,        transmitMemo,  kContent) \
    FIELD(NumberField<bool>,          GetIsPending,           SetIsPending,           pending,       kContent) \
    FIELD(NumberField<bool>,          GetAmountsIncludeTax,   SetAmountsIncludeTax,   taxIncluded,   kContent) \
    /* of a journal entry: an adjusting one, typed in the home currency, revaluing foreign balances */         \
    FIELD(NumberField<bool>,          GetIsAdjustJE,          SetIsAdjustJE,          adjusting,     kContent) \
    FIELD(NumberField<bool>,          GetIsHomeCurrencyJE,    SetIsHomeCurrencyJE,    typedAtHome,   kContent) \
    FIELD(NumberField<bool>,          GetIsHomeCurrencyAdjustment, SetIsHomeCurrencyAdjustment, revaluing, kContent) \
    /* what its printed form tells besides, and how that form goes out */                                      \
    FIELD(ElementField<CCustomStyle>, GetCustomStyle,         SetCustomStyle,         template,      kContent) \
    FIELD(TextField<26>,              GetRefDoc,              SetRefDoc,              customerOrder, kContent) \
    FIELD(StringField,                GetShipVia,             SetShipVia,             shipVia,       kContent) \
    FIELD(StringField,                GetFOB,                 SetFOB,                 fob,           kContent) \
    FIELD(StringField,                GetCustomerMsg,         SetCustomerMsg,         customerMessage, kContent) \
    FIELD(ElementField<CSalesTaxCode>, GetSalesTaxCode,       SetSalesTaxCode,        salesTaxCode,  kContent) \
    /* somebody chose its sales tax in place of the usual one of its name */                                             \
    FIELD(NumberField<bool>,          GetIsTaxChosen,         SetIsTaxChosen,         taxChosen,     kContent) \
    /* by the places of the fields that the company defined for its names */                                   \
    FIELD(TextsField,                 GetCustomTexts,         SetCustomTexts,         customTexts,   kContent) \
    FIELD(NumberField<int32_t>,       GetShipToAddressId,     SetShipToAddressId,     shipToAddress, kContent) \
    FIELD(NumberField<int32_t>,       GetToBeSent,            SetToBeSent,            toBeSent,      kContent) \
    FIELD(NumberField<bool>,          GetToBeMailed,          SetToBeMailed,          toBeMailed,    kContent) \
    /* how an invoice may be paid online, see CInvoice */                                                      \
    FIELD(NumberField<int32_t>,       GetPaymentNetworkOption, SetPaymentNetworkOption, paymentNetwork, kContent) \
    FIELD(NumberField<bool>,          GetPaymentNetworkAllowed, SetPaymentNetworkAllowed, paymentNetworkAllowed, kContent) \
    FIELD(NumberField<bool>,          GetAllowOnlinePayment,  SetAllowOnlinePayment,  onlinePayment, kContent) \
    FIELD(NumberField<int32_t>,       GetPaymentMethodsOption, SetPaymentMethodsOption, paymentMethods, kContent) \
    FIELD(NumberField<bool>,          GetOnlineInvoiceFlag,   SetOnlineInvoiceFlag,   onlineInvoice, kState)   \
    /* 1: the stamp of a past-due invoice goes out with it */                                                  \
    FIELD(NumberField<int32_t>,       GetPastDueSetting,      SetPastDueSetting,      pastDueStamp,  kState)   \
    /* of the card or e-check that paid, see CARCreditCardPmtData */                                           \
    FIELD(TextsField,                 GetCardTexts,           SetCardTexts,           cardTexts,     kState)   \
    /* a customer's check that the bank has sent back */                                                       \
    FIELD(NumberField<bool>,          GetIsBounced,           SetIsBounced,           bounced,       kState)   \
    /* brings in what an account held before the books began */                                               \
    FIELD(NumberField<bool>,          GetIsOpeningBalTxn,     SetIsOpeningBalTxn,     openingBalance, kState) \
    /* a payroll liability that is paid with its electronic return */                                         \
    FIELD(NumberField<bool>,          GetIsEfePayment,        SetIsEfePayment,        efePayment,    kState)   \
    FIELD(DateField,                  GetSettlementDate,      SetSettlementDate,      settlementDate, kState)  \
    FIELD(StringField,                GetEfeReason,           SetEfeReason,           efeReason,     kState)   \
    FIELD(StringField,                GetEfeStatus,           SetEfeStatus,           efeStatus,     kState)   \
    FIELD(NumberField<uint32_t>,      GetEfeSubmitted,        SetEfeSubmitted,        efeSubmitted,  kState)   \
    /* of a paycheck or liability check: what it pays for, and whether the payroll service holds it */         \
    FIELD(DateField,                  GetPeriodBegin,         SetPeriodBegin,         periodBegin,   kContent) \
    FIELD(DateField,                  GetPeriodEnd,           SetPeriodEnd,           periodEnd,     kContent) \
    FIELD(NumberField<int32_t>,       GetMinutesWorked,       SetMinutesWorked,       minutesWorked, kContent) \
    FIELD(NumberField<bool>,          GetOnService,           SetOnService,           onService,     kState)   \
    /* paid straight into the payee's bank account, and how far that has come */                               \
    FIELD(NumberField<bool>,          GetIsDirectDepositPaymentMethod, SetIsDirectDepositPaymentMethod, directDeposit, kContent) \
    FIELD(NumberField<int32_t>,       GetDirectDepositStatus, SetDirectDepositStatus, depositStatus, kState)   \
    /* the pending build for which this one makes a component */                                               \
    FIELD(NumberField<uint32_t>,      GetFinalAssembly,       SetFinalAssembly,       finalAssembly, kState)   \
    /* of a credit memo that was made from an invoice: that one */                                            \
    FIELD(NumberField<uint32_t>,      GetCreditedInvoice,     SetCreditedInvoice,     creditedInvoice, kState) \
    /* of a bill: PurchaseTxnType */                                                                           \
    FIELD(NumberField<int32_t>,       getPurchaseTxnType,     SetPurchaseTxnType,     purchaseType,  kState)   \
    /* stands for many that were removed: may only be looked at */                                            \
    FIELD(NumberField<bool>,          GetCondensed,           SetCondensed,           condensed,     kState)   \
    FIELD(StringField,                GetEInvoiceLink,        SetEInvoiceLink,        eInvoiceLink,  kState)   \
    FIELD(NumberField<bool>,          GetHasAttachments,      SetHasAttachments,      attachments,   kKept)    \
    FIELD(NumberField<uint16_t>,      GetNumExpenseTargs,     SetNumExpenseTargs,     expenseLines,  kKept)    \
    FIELD(NumberField<uint16_t>,      GetNumItemTargs,        SetNumItemTargs,        itemLines,     kKept)    \
    FIELD(NumberField<uint16_t>,      GetNumMETargs,          SetNumMETargs,          entityLines,   kKept)    \
    FIELD(TextField<42>,              GetDocumentOrder,       SetDocumentOrder,       documentOrder, kKept)    \
    FIELD(NumberField<int32_t>,       GetWriteCount,          SetWriteCount,          writeCount,    kKept)    \
    FIELD(NumberField<uint32_t>,      GetTimestamp,           SetTimestamp,           created,       kKept)    \
    FIELD(NumberField<uint32_t>,      GetModTime,             SetModTime,             modified,      kKept)
// clang-format on

class MasterType {
  public:
    MasterType() = default;
    // With view 0 or 10, or with `special` kAnyView, the record is found whatever its view is.
    MasterType(uint32_t recNum, FeatureType feature, TViewType view, int32_t special = 0);
    MasterType(const MasterType& other);
    MasterType& operator=(const MasterType& other);
    ~MasterType();
    static constexpr int32_t kAnyView = 64233391;

    bool IsValid() const { return m_recNum != 0; }
    uint32_t GetRecNum() const { return m_recNum; }
    void SetRecNum(uint32_t recNum) { m_recNum = recNum; }  // 0 makes it a new transaction
    bool IsWriteLocked() const { return m_isWriteLocked; }
    static TViewType GetViewByMasterId(uint32_t recNum);  // 0: there is no such record

    const char* GetAddr(int32_t line) const { return m_address.Get().Get(line); }
    void SetAddr(int32_t line, const char* text);
    const char* GetShipAddr(int32_t line) const { return m_shipAddress.Get().Get(line); }
    void SetShipAddr(int32_t line, const char* text);

    const char* GetCustFieldDataAt(int32_t i) const { return CustomTextAt(GetCustomTexts(), i); }
    void SetCustFieldDataAt(int32_t i, const char* text) {
        SetCustomTexts(WithCustomText(GetCustomTexts(), i, text));
    }

    // Of an invoice: its online copy was up to date when it was last sent, and takes payments.
    bool HasCurrentLink() const { return GetOnlineInvoiceFlag() && !GetEInvoiceLink().IsEmpty(); }
    bool GetIsPayableOnline() const { return HasCurrentLink() && GetPaymentMethodsOption() != 0; }

    // In the company file, at once and without a save; a save of the transaction leaves it as it is.
    HRESULT SetAndPersistHasAttachmentsFlag(uint8_t on);

    bool operator==(const MasterType& other) const;  // no difference that a user can make
    bool Posts() const;                              // orders, estimates and what is pending do not

    MASTER_FIELDS(DECLARE_STORED_FIELD)

  private:
    friend class TransTag;
    friend struct MasterColumns;
    uint32_t m_recNum = 0;
    bool m_isWriteLocked = false;
};
