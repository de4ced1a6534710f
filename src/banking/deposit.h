#pragma once
// Make Deposits: payments that waited in Undeposited Funds, and any other amounts, go to the bank as one sum,
// less cash back or card fees. The payments are chosen in a window of their own (paymentstodeposit.h).

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/deposit.h"
#include "src/framework/transactionform.h"

class CArguments;
class CustomizableTEditInitValueInfo;
class FieldEntry;
struct LinkMsgTag;
enum PaymentViewType : int32_t;

enum DepositPrintType : int32_t { kAskWhatToPrint = -1, kPrintSummary = 0, kPrintSlip = 1 };

class CDepositForm : public CTransactionForm {
  public:
    // The window of the edit record's deposit, of the stored one with the number, or of a new one. It takes
    // the record over, whether a window results or not.
    static HWND Create(TEditTag* edit, uint32_t recNum);
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);
    static HRESULT InitializeModule();
    static void setDepositCCPaymentViewType(PaymentViewType view);  // that Payments to Deposit opens with
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);

    explicit CDepositForm(CDeposit* deposit);
    CDeposit* GetTransaction() const override {
        return static_cast<CDeposit*>(CTransactionForm::GetTransaction());
    }

    // --- The window's life (deposit.cpp) ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    FormCloseActionType OnClose() override;
    void OnRestarted() override;
    int16_t OnGetFirstObj() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    void OnDataChanged(int16_t objId) override;
    bool OnIsEditable(uint8_t* unused = nullptr) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t OnUndo() override;
    bool HandlePromptForClasses() override;
    void OnDepositGetTxList(bool isAskedFor);  // lets the user choose payments

    // --- Commands, menus and what the program tells (depositcommands.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;

    // --- The table (deposittable.cpp) ---
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    int64_t OnTableGetItemCount(TevraTableTag* table) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OfferAccounts(const CDepositTarget* line);
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;

    // --- Currencies (depositcurrency.cpp) ---
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) override;

    // --- Printing (depprint.cpp) ---
    int32_t OnPrint() override { return DoPrint(kAskWhatToPrint); }
    int32_t DoPrint(DepositPrintType type);

  private:
    std::vector<FieldEntry> SetUpBinders();
    void OfferPaymentsLater(bool isAskedFor);
    void MaybeShowPaymentsToDeposit();
    void AddGivenPayments(const CustomizableTEditInitValueInfo& values);
    void AddGivenAmounts(const CustomizableTEditInitValueInfo& values);
    void OnAccountChosen();
    FormQueryCloseActionType RefuseNegativeTotal();
    void MaybeShowFeesAndAdjustmentsUI();
    void OfferCheckService();
    bool OnGetLinkInfo(int16_t objId, LinkMsgTag& link) const;
    static bool SetXSellLink(LinkMsgTag& link);

    void FollowPayments(uint32_t master);
    void OnGotoTransfer();
    void SetClassColumn();
    const CCurrency& GetCurrency() const { return GetTransaction()->GetCurrencyHelper()->GetCurrency(); }
    HRESULT ValidateCurrency(const CCurrency& currency) const;
    HRESULT SetCurrency(const CCurrency& currency, CBFunctor0 except);

    // --- Cash back and card fees (depositfees.cpp) ---
    void SetUpGetFirstObjState(bool isJustLoaded);
    bool CountsAsCardDeposit(bool isJustLoaded);
    void InitConditionalFormElements(bool isCardDeposit);
    void EnableCalculator();
    void OnBankAmountEntered();
    void OnCashBackEntered();
    void OnCalculateButtonClick();
    FormQueryCloseActionType WarnIfFeesCalculationIsIncomplete();
    bool GetShowFeesAndAdjustmentsOnSave() const { return m_showsFeesOnSave; }
    HRESULT SetShowFeesAndAdjustmentsOnSave(bool shows, CBFunctor0 except = CBFunctor0());
    static bool GetStickyShowFees();
    void SetStickyShowFees() const;

    bool m_showsFeesOnSave = false, m_feesCalculatorShown = false;
    bool m_reopenPaymentsAfterNew = false;  // with the next new deposit
};

// Payments that were received before and waited for a deposit: they can be deposited only once.
bool DepositHasPayments(const TEditTag* edit);
