#pragma once
// Payroll items: what is paid to employees, held back from them, or owed by the company on top of their pay.
// The kind says which accounts an item needs. Kind and liability account stay as they are once a transaction
// names the item, so that what is owed is paid from the account on which it stands.

#include "host/books/catalogmodel/accnt.h"

class CName;

enum class PayItemKind : int32_t {
    kEarnings,
    kAddition,
    kEmployeeTax,
    kDeduction,
    kCompanyTax,
    kCompanyContribution,
};

constexpr int16_t kViewOfLiabilityItems = 16;  // of the list: all that are owed to an agency

constexpr HRESULT kErrPayItemAccount = HRESULT(0x80046040), kErrPayItemAgency = HRESULT(0x80046041);

class CCPayItem : public CAbstractEdListElement {
  public:
    CCPayItem() : CCPayItem(0) {}
    explicit CCPayItem(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    PayItemKind GetKind() const;
    HRESULT SetKind(PayItemKind kind);
    bool IsExpense() const;       // of the company
    bool IsLiability() const;     // held back, or owed on top
    bool IsPaidToAgency() const;  // to an agency, and not what the company itself gets back, as an advance

    CAccnt GetExpenseAccount() const;
    HRESULT SetExpenseAccount(const CAccnt& account);
    CAccnt GetLiabilityAccount() const;
    HRESULT SetLiabilityAccount(const CAccnt& account);
    CName GetAgency() const;
    HRESULT SetAgency(const CName& vendor);

    HRESULT SetDataBeforeValidate() override;
    HRESULT CheckData() const override;
};

std::vector<CCPayItem> GetLiabilityItems();  // in the order of the list, inactive ones too
