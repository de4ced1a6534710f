#pragma once
// Money moved from one account to another. Line 0 is the side that it leaves, stored negative; line 1 the
// side that it reaches, stored positive, which also carries the class.

#include "host/postingmodel/kinds.h"

class CTransferCurrencyHelper : public CCurrencyHelper {
  public:
    using CCurrencyHelper::CCurrencyHelper;
};

class CTransfer : public KindOf<CTransfer, CTransaction> {
  public:
    static constexpr TViewType kView = TVIEW_TRANSFER;
    using KindOf::KindOf;

    CHECKED_PROPERTY(CAccnt, GetFromAccount, SetFromAccount, ValidateFromAccount, AdviseFromAccount,
                     UnadviseFromAccount, FromAccountBinder);
    CHECKED_PROPERTY(CAccnt, GetToAccount, SetToAccount, ValidateToAccount, AdviseToAccount,
                     UnadviseToAccount, ToAccountBinder);
    // The positive amount; it sets both sides.
    CHECKED_PROPERTY(BalType, GetTransferAmount, SetTransferAmount, ValidateTransferAmount,
                     AdviseTransferAmount, UnadviseTransferAmount, TransferAmountBinder);

    uint32_t GetFromCurrencyRecNum() const;  // 0: that side has no account
    uint32_t GetToCurrencyRecNum() const;

  protected:
    void SetDefaults() override;
    HRESULT Validate() const override;
    std::unique_ptr<CCurrencyHelper> NewCurrencyHelper() override;
};
