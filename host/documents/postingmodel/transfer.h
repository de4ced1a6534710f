#pragma once
// Money moved from one account to another. Line 0 is the side that it leaves, stored negative; line 1 the
// side that it reaches, stored positive, which also carries the class.

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/kinds.h"

class CTransferCurrencyHelper : public CCurrencyHelper {
  public:
    using CCurrencyHelper::CCurrencyHelper;
};

class CTransfer : public KindOf<CTransfer, CTransaction, TVIEW_TRANSFER> {
  public:
    explicit CTransfer(TEditTag* edit) : KindOf(edit) {}

    CHECKED_PROPERTY(CAccnt, GetFromAccount, SetFromAccount, ValidateFromAccount, AdviseFromAccount,
                     UnadviseFromAccount, FromAccountBinder);
    CHECKED_PROPERTY(CAccnt, GetToAccount, SetToAccount, ValidateToAccount, AdviseToAccount,
                     UnadviseToAccount, ToAccountBinder);
    // The positive amount; it sets both sides.
    CHECKED_PROPERTY(BalType, GetTransferAmount, SetTransferAmount, ValidateTransferAmount,
                     AdviseTransferAmount, UnadviseTransferAmount, TransferAmountBinder);

    uint32_t GetFromCurrencyRecNum() const;  // 0: that side has no account
    uint32_t GetToCurrencyRecNum() const;
    void FollowAccounts();  // proposes the currency of one of them

    // The header's account and amount are those of the side that the money leaves.
    HRESULT SetAccount(const CAccnt& account, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidateAccount(const CAccnt& account) const override { return ValidateFromAccount(account); }
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0()) override;

  protected:
    void SetDefaults() override;
    HRESULT Validate() const override;
    HRESULT AskBeforeSave() override;
    bool IsContent(const char* getter) const override;
    void Stored(const char* getter) override;
    bool StoreWithSave() override;
    std::unique_ptr<CCurrencyHelper> NewCurrencyHelper() override;

  private:
    TargType& Destination() const;
    bool FitsAccounts(const CCurrency& currency) const;
    std::vector<CCurrency> FindCurrenciesWithoutRate() const;
};
