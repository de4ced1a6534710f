/*
 * Ties the form framework to the one payment being edited. Framework events arrive through the
 * On... overrides; field bindings and table callbacks then read and change the payment through
 * Payment() and its invoice rows through Rows(), and the OnTotalsChanged() kind of method brings
 * the news back to the screen. The window itself keeps the choice made for a difference, notes for
 * the save under way, and the card interface m_card. The methods are spread over several source
 * files, named in the section headings, and share this state.
 */
#pragma once
// Receive Payments: the window in which the user records what a customer has paid, and spreads it over what
// he owes. The money and its rules are those of CReceivedPayment; the window shows them, and carries out at
// the save what the user wants done with a difference.

#include "host/documents/postingmodel/receivedpayment.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/framework/transactionform.h"
#include "src/receivables/lockerrors.h"
#include "src/receivables/paymentbuttons.h"
#include "src/receivables/paymenttoolbarsubform.h"

class CArguments;

// Zero is the default in both enums, and the setters treat it differently: storing 0 leaves the
// payment's modified mark alone, while storing 1 sets it. The underlying type is int32_t because
// the choices are kept and bound as plain int32_t values.
enum OverPaymentSelectionType : int32_t { kLeaveAsCredit = 0, kRefundIt = 1 };
enum UnderPaymentSelectionType : int32_t { kLeaveOpen = 0, kWriteItOff = 1 };

// A discount with its account and class, moved as one unit from the dialog to a row, and also kept
// as the state to return to when a write-off is taken back. OnWriteoff() fills it with braces in
// the order amount, account, class, so the members must keep this order.
struct DiscountInformation {
    BalType discount = refBalEmptyDollar();
    CAccnt account;
    CClass discountClass;
};

// The two private bases are for callbacks only: the form can hand itself out as
// PaymentButtons::Owner or as a notification target, but outside code cannot convert it to either.
class CReceivePaymentsForm : public CTransactionForm,
                             private PaymentButtons::Owner,
                             private CNotify<CNotifyKxmsHunting> {
  public:
    // --- Opening (recvpmts.cpp) ---
    static HRESULT InitializeModule();
    static int32_t EditCommand(const CArguments& arguments, const KXCommandMap* map);
    static int32_t AuthorizeCommand(const CArguments& arguments, const KXCommandMap* map);
    static HWND Create(TEditTag* edit, uint32_t recNum, int32_t mode);
    explicit CReceivePaymentsForm(CReceivedPayment* payment);

    // The cast is unchecked. It holds because the constructor accepts nothing but a
    // CReceivedPayment, and it dereferences the transaction, so one must be there. Although the
    // method is const, the payment it returns can be changed.
    CReceivedPayment& Payment() const { return static_cast<CReceivedPayment&>(*GetTransaction()); }
    // Points to a member of the form, so it is valid only as long as the form lives and must not
    // be deleted by the caller. The command table uses it for the online receipt and the swipe
    // window.
    CMASReceivePaymentsUI* GetOnlinePaymentUI() { return &m_card; }

    // --- Its life and its save ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    void OnDestroy() override;
    FormCloseActionType OnClose() override;
    bool OnGetData() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    int16_t OnGetFirstObj() override;
    int32_t OnUndo() override;
    void OnWinActivate(bool active) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    FormQueryCloseActionType ConfirmOkToEdit(bool movingOn, bool force) override;
    bool OnPreLockValidate() override;
    bool HandleValidateReturn(HRESULT code) override;
    bool HandlePromptForClasses() override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer, bool checkSpelling,
                                       bool recheckEditable, bool evenUnchanged) override;
    void OnUnlock() override;

    // --- Fields, clicks and what others do (recvpmtsinput.cpp) ---
    void OnDataChanged(int16_t objId) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    bool OnDatePickDateClicked(int16_t objId, DateType32* date) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    using CTransactionForm::OnBeforeKey;
    // The using-declaration above is needed because this override would otherwise hide the other
    // OnBeforeKey overloads of the base class.
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    void OnNotifyNewDay(const CNotifyNewDay* data) override;
    bool OnIsMultiUserRefreshable() override { return true; }
    void OnMultiUserRefresh() override;
    FormClickReturnType OnAutoApply();
    void DoFetcher();  // finds the customer or the invoice
    void DoEditCustomer();

    // --- The table (recvpmtstable.cpp) ---
    void* OnTableAllocStringBuffer(TevraTableTag*) override;
    void OnTableFreeStringBuffer(TevraTableTag*, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t) override;
    bool OnTableFooterGetOffsets(TevraTableTag* table, int16_t) override;
    int64_t OnTableGetItemCount(TevraTableTag*) override;
    uint32_t OnTableGetLine(TevraTableTag*, int64_t row) override;
    int64_t OnTableFindLine(TevraTableTag*, uint32_t line) override;
    void OnTableAdviseField(TevraTableTag*, int16_t column, CellAdvisor* advisor) override;
    void OnTableUnadviseField(TevraTableTag*, int16_t column, CellAdvisor* advisor) override;
    // Answers false whatever it is asked, as does the deletion below. Rows come from the payment's
    // invoice list, so a change in their number has to be made there and not in the table.
    bool OnTableInsertRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableDeleteRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag*, int16_t column, HRESULT code) override;
    FOEditCustomStaticTextStyleTag OnTableFooterFieldHasCustomStaticText(TevraTableTag*,
                                                                         int16_t field) override;
    bool OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t field, Util::TString& text) override;
    int64_t OnHeaderClick(FormWinTag*, FormEventType, FormObjTag*, int16_t objId, int64_t column,
                          int64_t) override;

    // --- What it shows (recvpmtsdisplay.cpp) ---
    int16_t GetRibbonWPFContainerID() override;
    void Getpreferenceforforms(char* text) override;
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) override;
    int64_t OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    void UpdateFormUI();

    // --- Discounts, credits and differences (recvpmtscredits.cpp) ---
    FormClickReturnType OnDiscountAndCredits();
    FormClickReturnType OnPrintCreditMemo();
    bool GetPrintCrMemoStatus();
    bool OnCreateRefundCheck();

    // --- Commands and menus (recvpmtscommands.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;
    void ToggleProcessing();
    void ChooseAuthorization();  // shows the one that is to be captured

    // --- Receipts (recvpmtsreceipts.cpp) ---
    static bool PrintPaymentReceipt(CTransaction* payment);
    // Has a name of its own but does the same work, so a change to PrintPaymentReceipt() changes
    // what is prepared for e-mail as well.
    static bool PrintPaymentReceiptForEmail(CTransaction* payment) { return PrintPaymentReceipt(payment); }
    static int32_t ShowAndGetPaymentReceiptTypeHelper();           // 1: the user wants to choose a template
    static void SetCurrentPayRcptTransTempalteId(int32_t recNum);  // 0: the company's
    int32_t OnPrint() override;
    void PreviewReceipt();
    void OnEmailFormNow();
    bool ForceSaveOnPrint() override;

    // --- A check that came back (bouncechecks.cpp) ---
    FormClickReturnType OnBounceCheck();
    bool IsEditableForBounce();

    // --- Leading to the card service (recvpmtssignup.cpp) ---
    static bool IsInstantFundingEnabled();
    static bool IsEligibleForInstantFunding();
    // The order matters for cost and effect: eligibility is asked for only after the feature has
    // proved to be enabled.
    static bool InstantFundingEligible() {
        return IsInstantFundingEnabled() && IsEligibleForInstantFunding();
    }
    static bool IsRebillMerchant();
    static uint32_t CreditCardPaymentRowsInTable();
    void HideAlertBar();
    void HideAlertBarFromOtherAccess();
    void dismissKXCapitalBanner();

  private:
    // Static, as is TableProc(), so there is no form object at hand on entry; it has to be found
    // from the window or table that is passed in.
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    FieldEntry BindObject(int16_t objId);
    void Subscribe(bool on);
    void InitFormData();
    void InitNewPayment();
    void GoOnAuthorizing();
    void MakeItAnAuthorization();
    void SetAccountDataIfNeeded(const CAccnt& account);
    FormQueryCloseActionType SettleDifference();
    bool SendWithSave();  // what only a save sends
    bool HasNothingToRecord() const;
    void TrackSave() const;
    // The list belongs to the payment and is fetched anew at each call. It is dereferenced without
    // a test, so the payment must have one. Changes made through it are changes to the payment,
    // and belong between BeginChange() and EndChange(), as in OnWriteoff().
    CInvoiceTxList& Rows() const { return *Payment().GetInvoiceList(); }

    // Hands out m_card as its base type. The reference must not outlive the form.
    CMASParentFormUI& GetCardUI() override { return m_card; }
    bool ValidateProcessPaymentRequest() override;
    void OnPaymentSent(bool byMore) override;
    void OnPaymentMethodChosen() override;
    void Notify(const CNotifyKxmsHunting*) override;

    // Bound to fields
    HRESULT SetName(const CName& name, CBFunctor0);
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except = CBFunctor0());
    HRESULT ValidateAmount(const BalType& amount) const;
    FOBinderVoidStar* NameBinder();
    FOBinderVoidStar* AmountBinder();
    // Takes a pointer to a const getter without arguments that returns a BalType, such as
    // GetSelectedInvoicesTotalAmt() or GetCustomerBalance(). A further total for the screen
    // therefore needs a getter of that shape.
    FOBinderVoidStar* TotalBinder(BalType (CReceivePaymentsForm::*get)() const);
    FOBinderVoidStar* MethodBinder();
    HRESULT SetPaymentMethod(const CPayMeth& method, CBFunctor0);
    BalType GetAuthorizationAmount() const { return m_card.GetAuthorizationAmount(); }
    BalType GetCustomerBalance() const;  // as it is in the books, with his jobs and less his credits
    // Read from the totals of the list at each call, like the reductions below. The window stores
    // no sum of its own that would have to be kept in step when a row is ticked or its discount
    // changes.
    BalType GetSelectedInvoicesTotalAmt() const { return Rows().GetTotals().dueOfSelected; }
    BalType GetDiscountandCreditAmountUsed() const { return Rows().GetTotals().reductionsOfSelected; }
    // OnWriteoff() turns the sign round before it shows the figure: a balance of -20 is offered as
    // a write-off of 20.
    BalType GetBalanceOfSelectedInvoices() const;  // negative: they are underpaid
    int32_t GetOverpaymentType() const { return m_overpaymentType; }
    int32_t GetUnderpaymentType() const { return m_underpaymentType; }
    HRESULT SetOverpaymentType(const int32_t& choice, CBFunctor0 = CBFunctor0());
    HRESULT SetUnderpaymentType(const int32_t& choice, CBFunctor0 = CBFunctor0());
    void ResetChoices();

    // What the payment tells
    void OnNameChanged();
    void OnTotalsChanged();
    void OnInvoicesTxListChanged();
    void OnPaymentMethodChanged();
    void ExplainEmptyTable();
    void SetInvoicePaid(uint32_t recNum);
    template <class Work>
    void Later(Work work);  // after the present event, if the window is still there

    bool OnTableDoubleClick(int64_t row) const;  // false: there is no such row
    void ResetSort();
    void UpdateTableUI();
    void UpdateRibbon();
    bool InitARAccountField();  // true: there are several to choose from
    void SetCheckOrRefNum();
    void ShowCardFields();
    void ShowAuthorization();
    void ShowUndepositedFunds();
    void ShowCustomerTableMessage();
    void SetupObjectsForPrePayments();
    void ShowOverUnderAlert();
    void ShowDiscountAndCreditAlert();
    void ShowHideAvailableCredits();
    void ShowHideTransferCreditControls(bool isShown);
    void Show(std::initializer_list<int16_t> objects, bool isShown);
    bool IsApproved() const;
    bool IsOverpaid() const;
    bool HasDiscountToTake(const CInvoiceTxItem& row) const;
    bool IsDiscountAvailable() const;
    // Only an amount above zero counts. The answer helps ChooseDiscountAndCredits() decide on
    // which page its dialog opens.
    bool IsCreditAvailable() const { return IsGTZero(Payment().GetUnusedCredits()); }
    Util::TString ConstructOverUnderPaymentAlertStr(const BalType& amount) const;
    Util::TString CreateDiscountAndCreditMessage(bool hasDiscount, bool hasCredit) const;
    bool CanBounce() const;

    // Returns shared ownership and not a bare pointer, because OnDiscountAndCredits() refreshes
    // the lists while it still holds the row.
    std::shared_ptr<CInvoiceTxItem> RowForDiscount() const;  // null: there is none
    // Takes a plain reference, so the caller has to keep the row alive and must open and close the
    // list's change around the call.
    void ChooseDiscountAndCredits(CInvoiceTxItem& row);
    bool SetDiscountAndCreditData(const DiscountInformation& chosen, CInvoiceTxItem& row);
    bool DoOverUnderAlert();  // false: the user has given up a write-off
    bool OnWriteoff();
    void TakeBackWriteOff();           // its save was refused
    bool ShowPrintCreditMemoDialog();  // false: he stays in the window
    bool ValidatePrepaymentsBeforeSave();

    void InitPayReceiptStyleTemplateId();
    HRESULT AlwaysSaveBeforePrint();
    bool WantsToChooseTemplate();
    bool IsFormSendable();
    HRESULT EditEmailInfoAndSend();

    static bool WantsAlertBar();
    void ShowAlertBar();
    void ShowSignUpAdvanced(int16_t status);
    bool OnAlertBarClick(int16_t objId);  // of the banner too
    void CloseAlertBar(int16_t button);
    void showKXCapitalBanner();
    void enableKXCapitalBanner();
    void ShowHideInstantFundingIcon();
    void LaunchInstantFundingPlugin();
    void AmexPopUpMessage();
    void MakeRoomAbove(const char* mark, int32_t height);

    // Declared before the buttons, and so built before them and destroyed after them. GetCardUI()
    // hands out a reference to it.
    CMASReceivePaymentsUI m_card;
    // Receives the form twice while the form is still being built: the members declared below are
    // not initialised yet and the constructor's body has not run. Its constructor may keep the
    // references, but must not rely on the rest of the form.
    PaymentButtons m_buttons{*this, *this, PaymentButtons::kFirstOfPayment, PaymentButtons::kNumberOfPayment};
    PaymentToolbarSubForm m_paymentToolbar{this};
    // SetDiscountAndCreditData() opens a gathering on this for as long as it works on a row.
    ChargeLockErrors m_lockErrors;
    CAccnt m_arAccount;  // last used in this window
    // The choices as they stand on the screen. The setters and ResetChoices() write them;
    // DoOverUnderAlert() copies the first and acts on the second.
    int32_t m_overpaymentType = kLeaveAsCredit, m_underpaymentType = kLeaveOpen;
    // What the save under way is to do
    int32_t m_overpaymentTypeAtAlert = kLeaveAsCredit;
    // Set by ShowPrintCreditMemoDialog() from the user's answer. It is only a note: the dialog
    // itself prints nothing.
    bool m_printsCreditMemo = false;
    // What each row had before OnWriteoff() raised its discount. The shared pointers keep the rows
    // alive until TakeBackWriteOff() needs them. It is emptied when the write-off did not succeed
    // for the whole, so entries left after OnWriteoff() stand for a complete one.
    std::vector<std::pair<std::shared_ptr<CInvoiceTxItem>, DiscountInformation>> m_beforeWriteOff;
    // Cleared by OnDoMenuCommand() when the user asks for a new transaction from the menu.
    bool m_isStackInAuthCaptureMode = false;  // its new payments are authorisations
    bool m_autoCalcMessageShown = false, m_alwaysSaveBeforePrint = false;
    int32_t m_sortColumn = -1;
    bool m_sortAscending = true;
};
