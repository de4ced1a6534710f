#pragma once
// What paychecks and liability checks have in common: each credits a bank account in the home currency, pays
// for a period, and has lines that name payroll items. Where the local settings switch the payroll service on
// (PayrollService, Enabled), it holds each from its first save, and the amount stays.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/documents/postingmodel/postedpurchase.h"

constexpr HRESULT kErrPayrollBank = HRESULT(0x80045B00), kErrPayrollPayee = HRESULT(0x80045B01);
constexpr HRESULT kErrNoEmployee = HRESULT(0x80045B02), kErrNetBelowZero = HRESULT(0x80045B03);
constexpr HRESULT kErrNoPay = HRESULT(0x80045B04);        // a paycheck without a line
constexpr HRESULT kErrNoPayItem = HRESULT(0x80045B05);    // an amount without one
constexpr HRESULT kErrItemNotOwed = HRESULT(0x80045B06);  // on a liability line

// What the payroll service holds, and the amount of every paycheck
constexpr HRESULT kErrAmountHeld = HRESULT(0x800421E0), kErrDateHeld = HRESULT(0x800421E1),
                  kErrPeriodHeld = HRESULT(0x800421E2), kErrLineItemHeld = HRESULT(0x800421E3),
                  kErrLineAmountHeld = HRESULT(0x800421E4);
// What an e-payment has fixed
constexpr HRESULT kErrSettlementSent = HRESULT(0x800421E5), kErrAmountSent = HRESULT(0x800421E6),
                  kErrPayeeSent = HRESULT(0x800421E7), kErrLineItemSent = HRESULT(0x800421E8),
                  kErrLineAmountSent = HRESULT(0x800421E9);
constexpr HRESULT kErrEfePaymentSent = HRESULT(0x80041F74), kErrCheckHeld = HRESULT(0x80041F75);
constexpr HRESULT kErrPeriodReversed = HRESULT(0x800421EA);

bool IsPayrollServiceOn();

class CPayrollCheck : public CPostedPurchase {
  public:
    PROPERTY(DateType32, GetPeriodBegin, SetPeriodBegin, AdvisePeriodBegin, UnadvisePeriodBegin,
             PeriodBeginBinder);
    PROPERTY(DateType32, GetPeriodEnd, SetPeriodEnd, AdvisePeriodEnd, UnadvisePeriodEnd, PeriodEndBinder);
    bool IsOnService() const;

    KxEnumerations::AccntTypeType GetSourceType() const override { return KxEnumerations::kAccntBank; }
    bool TakesAutoNumber() const override { return !GetToPrintFlag(); }
    bool SuppressesTax() const override { return true; }
    HRESULT ValidateAccount(const CAccnt& account) const override;
    HRESULT ValidateName(const CName& payee) const override;

  protected:
    using CPostedPurchase::CPostedPurchase;

    bool HasItemTable() const override { return false; }
    bool NeedsName() const override { return false; }  // each kind says what it lacks then
    void SetDefaults() override;
    void Stored(const char* getter) override;
    void PutOwnLines() override;
    HRESULT MayBeRemoved(bool byVoiding) const override;
    bool HasOtherAmountThanStored() const;
};
