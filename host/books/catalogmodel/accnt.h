#pragma once
// Accounts. A sub-account has its parent's type and currency. The special accounts, on which the program
// itself posts, are found by kind and never by name.

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

class CClass;
class CName;
class CSalesTaxCode;
struct GlueColorTag;

constexpr int32_t kMakeMissing = 0, kOnlyLook = 1;  // action of FindSpecial

struct SpecialAccnt;

class CAccnt : public CAbstractEdListElement {
  public:
    CAccnt() : CAccnt(0) {}
    explicit CAccnt(int32_t recNum, FeatureType feature = kFeatureOrdinary);
    CAccnt(int32_t special, int32_t action, int32_t zero,
           FeatureType feature);  // not valid when there is none

    bool FindSpecial(int32_t special, int32_t action, int32_t zero = 0, const CCurrency* currency = nullptr);
    bool IsSpecial(int32_t special) const { return GetSpecialType() == special; }
    KxEnumerations::SpecialAccountTypeType GetSpecialType() const;
    KxEnumerations::AccntTypeType GetType() const;
    HRESULT SetType(KxEnumerations::AccntTypeType type, CBFunctor0 except = CBFunctor0());
    const char* GetAccountNumber() const;
    HRESULT SetAccountNumber(const char* number, CBFunctor0 except = CBFunctor0());
    CCurrency GetCurrency() const;
    HRESULT SetCurrency(const CCurrency& currency, CBFunctor0 except = CBFunctor0());
    bool IsForeignCurrency() const;
    bool IsSalesTaxAccount() const { return IsSpecial(KxEnumerations::kSpecialSalesTax); }
    CName GetTaxAgency() const;  // of the sales-tax account: that of the company's most common tax

    // What its lines get, where the company assigns classes by account, and where it taxes purchases.
    CClass GetClassField() const;
    HRESULT SetClassField(const CClass& record, CBFunctor0 except = CBFunctor0());
    CSalesTaxCode GetSalesTaxCode() const;
    HRESULT SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0 except = CBFunctor0());

    Util::TString GetQualifiedName()
        const override;  // with its number while the company uses account numbers
    using CAbstractEdListElement::GetQualifiedName;
    Util::TString GetQualifiedNameNoANum() const;
    void BuildAccntString(Util::TString& text, int32_t withNumber, int32_t zero) const;  // for a pick list

    // Everything posted until now, in the account's own currency; debits are positive.
    BalType GetListBalance() const override;
    BalType GetTotalEndingBal() const;  // with sub-accounts

    bool IsUsableForPayroll() const;  // active bank account in home currency
    GlueColorTag GetColor() const;    // frame colour of check-like windows
    HRESULT SetColor(const GlueColorTag& color, CBFunctor0 except = CBFunctor0());

    static bool IsOrderFromProduct() { return false; }  // checks can be ordered from within the program

    // Online banking
    int32_t GetOnlineBankID() const;  // 0 none
    const char* GetOnlineBankName() const;

    // Document numbers, up to 20 characters; the next one is worked out from the last.
    void GetLastPrintDoc(char* buffer21) const;
    void SetLastPrintDoc(const char* document);
    void GetLastHandDoc(char* buffer21) const;
    void SetLastHandDoc(const char* document);

    HRESULT SetDataBeforeValidate() override;
    HRESULT CheckData() const override;
    HRESULT CheckDeletion() const override;

  private:
    bool MakeSpecial(const SpecialAccnt& special, const CCurrency& currency);
};
