#pragma once
// A check to a tax agency. Line 0 credits the bank account; each further line debits Sales Tax Payable with
// what is paid of one tax, or of an adjustment that names none. The amount follows the lines.

#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/target.h"

constexpr HRESULT kErrTaxPaymentIsCredit = HRESULT(0x80043540), kErrTaxPaymentBank = HRESULT(0x80043541),
                  kErrTaxPaymentAgency = HRESULT(0x80043542), kErrTaxPaymentDiffers = HRESULT(0x80043543);

class CSalesTaxPmtItemTarget : public CTarget {
  public:
    using CTarget::CTarget;

    HRESULT SetItem(const CItem& item, CBFunctor0 except = CBFunctor0());  // a label: nothing follows from it
    HRESULT ValidateItem(const CItem& item) const;
    WATCHED_AND_BOUND(CItem, GetItem, &Self::SetItem, &Self::ValidateItem, AdviseItem, UnadviseItem,
                      ItemBinder);
};

class CSalesTaxPmt : public KindOf<CSalesTaxPmt, CTransaction, TVIEW_SALESTAXPMT> {
  public:
    explicit CSalesTaxPmt(TEditTag* edit) : KindOf(edit) {}

    CSalesTaxPmtItemTarget* GetLine(int32_t row) const;  // null past the end
    HRESULT AddLine(const CItem& tax, const BalType& paid);
    void SetStatus(ClearedState state);

    // Negative, as the bank account has it: an agency pays nothing back this way.
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidateAccount(const CAccnt& account) const override;
    HRESULT ValidateName(const CName& name) const override;

  protected:
    bool AlwaysFollowsLines() const override { return true; }
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void Stored(const char* getter) override;
    void TakeUpName() override;
    HRESULT Validate() const override;
};
