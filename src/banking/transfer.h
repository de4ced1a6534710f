#pragma once
// Transfer Funds: moves an amount from one account to another, also between currencies. The balance of each
// account stands beside it. A company with online banking can have its bank move the money; then only
// accounts of one bank are offered.

#include "host/documents/postingmodel/property.h"
#include "host/documents/postingmodel/transfer.h"
#include "src/framework/transactionform.h"

class CArguments;
class CTransactionFormAccountBalanceChanged;
class CTransactionFormPasswordLevelChanged;
class FieldEntry;
struct PickListTag;

class CTransferForm : public CTransactionForm, private PropertyOwner {
  public:
    // The window of the edit record's transfer, of the stored one with the number, or of a new one. It takes
    // the record over, whether a window results or not.
    static HWND Create(TEditTag* edit, uint32_t recNum);
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);
    static HRESULT InitializeModule();

    explicit CTransferForm(CTransfer* transfer);
    ~CTransferForm() override;

    bool OnCreate(FormWinTag* window, int64_t data) override;
    void OnDestroy() override;
    int16_t OnGetFirstObj() override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    bool OnDoMenuCommand(int16_t command) override;
    bool OnGetData() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnAddNotification() override;
    void OnRemoveNotification() override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    void OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) override;
    void OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange* data) override;
    bool HandlePromptForClasses() override;
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) override;
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device) override;

    // The accounts that are offered while the bank moves the money.
    virtual PickListTag* GetFrmAccntPickList() { return m_onlineFrom.get(); }
    virtual PickListTag* GetToAccntPickList() { return m_onlineTo.get(); }

    // Shows what belongs to the online state: choices, check box and dates.
    void SetOnlineFields();

    PROPERTY(BalType, GetSrcAccntBal, SetSrcAccntBal, AdviseSrcAccntBal, UnadviseSrcAccntBal,
             SrcAccntBalBinder);
    PROPERTY(BalType, GetDestAccntBal, SetDestAccntBal, AdviseDestAccntBal, UnadviseDestAccntBal,
             DestAccntBalBinder);

  private:
    // The class belongs to the side that the money reaches.
    CHECKED_PROPERTY(CClass, GetClass, SetClass, ValidateClass, AdviseClass, UnadviseClass,
                     TransferClassBinder);

    enum class UpdateExchangeRateEnum { kShowRate, kLookUpRate };

    CTransfer& Transfer() const;
    std::vector<FieldEntry> SetUpBinders();

    // --- Accounts, balances, class (transfer.cpp) ---
    void OnSourceAccountChanged();
    void OnToAccountChanged();
    void UpdateEndingBal(const CAccnt& account, int16_t objId);
    void UpdateEndingBals();
    void ShowClassField();

    // --- Online (transferonline.cpp) ---
    void BuildOnlineFromAccntList();
    void BuildOnlineToAccntList(const char* bank, const CAccnt& except);
    bool AddOtherAccountsForBank(PickListTag* list, const char* bank, const CAccnt& except);
    bool OfferAccountsOfAllBanks(PickListTag* list);
    void OfferAccountsOfSameBank();
    void OfferOnline(std::unique_ptr<PickListTag>& offered, PickListTag* list, int16_t objId);
    HRESULT InitializeOnlineAccount(int16_t objId);
    void OnOnlineStateChanged();
    void CheckOnlineAccounts();
    bool MaySaveAsOrdinary(int16_t objId);

    // --- Currencies (transfercurrency.cpp) ---
    void UpdateCurrencyFields(UpdateExchangeRateEnum mode, bool reset);
    void UpdateExchangeRateField(UpdateExchangeRateEnum mode);
    void FilterCurrencyDropdown(bool reset);
    void EnableOrDisableOnlineCheckbox();
    void OnCurrencyChanged();

    std::unique_ptr<PickListTag> m_onlineFrom, m_onlineTo;
    BalType m_sourceBalance = refBalEmptyDollar(), m_destinationBalance = refBalEmptyDollar();
    uint32_t m_lastCurrency = 0;  // of which the rate is shown
    HBITMAP m_banner = nullptr;   // loaded when it is first painted
    std::unique_ptr<CTransactionFormAccountBalanceChanged> m_balanceSubscriber;
    std::unique_ptr<CTransactionFormPasswordLevelChanged> m_passwordSubscriber;
};
