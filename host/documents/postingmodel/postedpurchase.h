#pragma once
// A purchase that the books show: a bill, vendor credit or item receipt on payables, a check on its bank
// account, a charge or credit on its card. It is in the currency of its payee, without one in that of its
// account, and its lines must come to its amount.

#include <memory>

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/purchasetransaction.h"

constexpr HRESULT kErrAmountDiffers = HRESULT(0x80041D00);  // from what the lines come to
constexpr HRESULT kErrPurchaseBelowZero = HRESULT(0x80041D01);
constexpr HRESULT kErrSourceAccount = HRESULT(0x80041D02);   // is missing, or of another type
constexpr HRESULT kErrKindIsPaid = HRESULT(0x80041D03);      // so it stays of its kind
constexpr HRESULT kErrKindIsOrdered = HRESULT(0x80041D04);   // so it can't become a credit
constexpr HRESULT kErrMatched = HRESULT(0x80041D06);         // a later bill or receipt stands on it
constexpr HRESULT kErrOtherHalfInUse = HRESULT(0x80041D07);  // the receipt or bill of a chosen order
constexpr HRESULT kErrCardPayeeCurrency = HRESULT(0x80043508);
constexpr HRESULT kErrAccountCurrency = HRESULT(0x8004350F);  // is not the payee's
constexpr HRESULT kErrLineCurrency = HRESULT(0x80043510);     // of its name is not that of its account
constexpr HRESULT kErrPayeeCurrency = HRESULT(0x80043516);    // is not the account's

class CPostedPurchase : public CPurchaseTransaction {
  public:
    virtual KxEnumerations::AccntTypeType GetSourceType() const = 0;
    HRESULT ValidateAccount(const CAccnt& account) const override;
    HRESULT ValidateName(const CName& payee) const override;

    // This becomes the same record as `from`, with its lock, header, lines and links; between a purchase and
    // its credit all amounts and quantities change their sign. It counts as changed, the next Load keeps it,
    // and `from` is of no more use until it is loaded again.
    virtual HRESULT ConvertFromOtherKind(CTransaction* from);

    // The row after it becomes a copy on the same line of the order, with that quantity and no lot yet.
    HRESULT SplitItemLine(int32_t row, const BalType& quantity);

  protected:
    using CPurchaseTransaction::CPurchaseTransaction;

    virtual void Converted() {}  // what this kind has and the other had not

    void SetDefaults() override;
    void Stored(const char* getter) override;
    void TakeUpName() override;
    void Begun() override;
    HRESULT Validate() const override;
    HRESULT AskBeforeSave() override;
    bool AreLinesWithoutAmountMeant();
    const TransTag* BilledReceipt() const;  // as it is stored; null: this isn't becoming its bill

  private:
    bool FitsCurrency(const CAccnt& account, const CName& payee) const;
    void FollowCurrency();
    HRESULT ValidateBalance() const;
    HRESULT MayConvert(CPostedPurchase& from) const;
    void TakeRecordOf(CPostedPurchase& from);
    void ReverseLines();

    // Others could not have done without the goods that it bills before its date.
    bool MovesUsedGoods() const;

    // How it stood before it was converted, which loading it forgets.
    struct BeforeConversion {
        TViewType view = TVIEW_ANY;
        bool isModified = false, isAmountTyped = false;
        std::shared_ptr<TransTag> start;  // what it was before anything was typed
    };
    BeforeConversion m_beforeConversion;
};

// One that is owed to a vendor, or by him: each currency has its own payables account.
class CPayablePurchase : public CPostedPurchase {
  public:
    HRESULT ValidateName(const CName& vendor) const override;

  protected:
    using CPostedPurchase::CPostedPurchase;

    KxEnumerations::AccntTypeType GetSourceType() const override { return KxEnumerations::kAccntPayable; }
    bool HasNumberOfPayee() const override { return true; }
    void SetDefaults() override;
    void TakeUpName() override;
    bool HasRateOfDay() const override;
    HRESULT Validate() const override;
};
