#pragma once
// Everybody the company deals with: customers and their jobs, vendors, employees, other names. One list holds
// them all, so that no two have the same name. A job stands below its customer.

#include <optional>
#include <vector>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/books/recordelements/namelength.h"

class DateType32;
class CClass;
class CItem;
class CPayMeth;
class CPriceLevel;
class CSalesRep;
class CSalesTaxCode;
class CTerm;

constexpr int32_t kAddressLines = 5;

// One of the places to which a name has its goods sent.
struct Address {
    static constexpr size_t kNameSize = 21, kLineSize = kTextOfName;
    int32_t id = 0;  // 0: not stored yet
    char name[kNameSize] = "";
    char line[kAddressLines][kLineSize] = {};
    bool isNew = false;
};

class CName : public CAbstractEdListElement {
  public:
    CName() : CName(0) {}
    explicit CName(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    KxEnumerations::NameTypeType GetType() const;
    HRESULT SetType(KxEnumerations::NameTypeType type, CBFunctor0 except = CBFunctor0());
    CName GetParent() const;      // customer of a job; not valid when top
    CName GetParentRoot() const;  // top-level customer; itself when top
    bool IsJob() const { return HasAParent(); }
    bool GetIsTaxAgency() const;  // a sales tax is owed to it

    const char* GetCompanyName() const;
    const char* GetPayToTheOrderOfName() const;        // as printed; the name when none was given
    const char* GetNoteOrAccNum() const;               // the number under which the name knows the company
    const char* GetAddr(int32_t line) const;           // 0 to 4
    Util::TString GetAddrOnForms(int32_t line) const;  // the same, below his name if it lacks that
    const char* GetShipAddr(int32_t line) const;
    const char* GetPhone() const;
    const char* GetEmail(char* buffer1024 = nullptr) const;
    Util::TString GetMailAddress() const;  // where forms go: a job without an address has its customer's
    const char* GetNotes() const;
    HRESULT SetNotes(const char* text);
    const char* GetCustFieldData(int32_t field) const;  // that the company defined, 0 to 11
    HRESULT SetCompanyName(const char* text, CBFunctor0 except = CBFunctor0());
    HRESULT SetAddr(int32_t line, const char* text);
    HRESULT SetShipAddr(int32_t line, const char* text);
    HRESULT SetPhone(const char* text, CBFunctor0 except = CBFunctor0());
    HRESULT SetEmail(const char* text, CBFunctor0 except = CBFunctor0());

    // --- Ship-to addresses: the first is the default one, whose lines GetShipAddr answers ---
    std::vector<Address> GetShipToAddresses() const;
    int32_t GetDefaultShipToAddress() const;  // its id; 0: there is none
    std::optional<Address> GetShipToAddress(int32_t id) const;
    void SetShipToAddress(Address& address);  // a new one gets its id
    // The user fills the address in. True: accepted, and the record has it, but isn't written yet.
    bool ProcessShipToAddressDetails(FormWinTag* parent, bool isNew, Address* address);
    void ReInitShipToData();  // reads the record again

    CCurrency GetCurrency() const;
    HRESULT SetCurrency(const CCurrency& currency, CBFunctor0 except = CBFunctor0());
    CClass GetClassField() const;
    CPriceLevel GetPriceLevel() const;  // a job without one has its customer's
    HRESULT SetPriceLevel(const CPriceLevel& level, CBFunctor0 except = CBFunctor0());
    HRESULT SetClassField(const CClass& record, CBFunctor0 except = CBFunctor0());
    // Of a job: those of its top-level customer.
    CTerm GetTerms() const;
    HRESULT SetTerms(const CTerm& terms, CBFunctor0 except = CBFunctor0());
    CSalesTaxCode GetSalesTaxCode() const;
    HRESULT SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0 except = CBFunctor0());
    CItem GetSalesTaxItem() const;  // not valid: the company's
    HRESULT SetSalesTaxItem(const CItem& tax, CBFunctor0 except = CBFunctor0());
    CSalesRep GetSalesRep() const;
    HRESULT SetSalesRep(const CSalesRep& rep, CBFunctor0 except = CBFunctor0());
    BalType GetCreditLimit() const;  // of the customer with all jobs; empty: none
    HRESULT SetCreditLimit(const BalType& limit, CBFunctor0 except = CBFunctor0());
    CPayMeth GetPayMeth() const;
    HRESULT SetPayMeth(const CPayMeth& method, CBFunctor0 except = CBFunctor0());

    // A vendor or other name may be paid for recorded time; up to this day that has been done. Zero: never.
    bool IsNonEmployee() const;
    DateType32 GetNonEmployeePayPeriodEndDate() const;
    HRESULT SetNonEmployeePayPeriodEndDate(DateType32 date);
    bool GetTransmitMemo() const;  // the bank passes the memos of online payments on
    bool IsUsedInTaxItem() const;  // as the agency that gets the tax

    // A vendor's bank account, into which he may be paid directly
    const char* GetDirectDepositAccntNum() const;
    HRESULT SetDirectDepositAccntNum(const char* number);
    bool IsVendorSetupforDirectDeposit() const;

    // How the customer wants to get forms, and may pay them online
    static constexpr int32_t kSendByMail = 0, kSendOnPaper = 3, kSendNone = 2;
    int32_t GetPreferredSendMethod() const;
    HRESULT SetPreferredSendMethod(int32_t method, CBFunctor0 except = CBFunctor0());
    KxEnumerations::ECustomerStavnet GetStavnetSettingsInfo() const;
    HRESULT SetStavnetSettingsInfo(KxEnumerations::ECustomerStavnet setting,
                                   CBFunctor0 except = CBFunctor0());
    KxEnumerations::EInvoicePaymentPrefOption GetEInvoicePaymentOptions() const;
    HRESULT SetEInvoicePaymentOptions(KxEnumerations::EInvoicePaymentPrefOption option,
                                      CBFunctor0 except = CBFunctor0());
    bool GetEInvoicePaymentCCardBinder() const;  // by card, by bank
    bool GetEInvoicePaymentBankBinder() const;
    int32_t GetOnlinePaymentMethods() const;  // with which his invoices begin: EInvoicePaymentOption

    // Everything posted until now; negative: the company owes.
    BalType GetEndingBal() const;
    BalType GetListBalance() const override;
    BalType GetTotalEndingBal() const;  // with jobs

    HRESULT SetDataBeforeValidate() override;
    HRESULT CheckData() const override;
};
