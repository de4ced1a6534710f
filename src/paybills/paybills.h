#pragma once
// The Pay Bills window: the open bills of one payables account, of which the user marks those to pay, with
// their discounts and the vendors' credits; then one payment is recorded for each vendor. One program at a
// time has it open. Its own transaction is never saved: it only keeps currency and exchange rate.
//
// Its fields are tied to its members. OnDataChanged hears of each change, and the Show… operations bring the
// window up to date with the members.

#include <functional>
#include <optional>
#include <set>

#include "host/documents/postingmodel/billpayment.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/base/choices.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/picklist.h"
#include "src/framework/transactionform.h"
#include "src/paybills/assignchecknumbers.h"
#include "src/paybills/paybillcredittxlist.h"
#include "src/paybills/paybillobjects.h"
#include "src/paybills/paybilltxlitem.h"
#include "src/paybills/xselldiscoverybox.h"

class CArguments;
class CPayBillsConfirmationDialog;
class CTransactionFormAccountBalanceChanged;
class CTransactionFormPasswordLevelChanged;

// What the window opens with. What is left out it chooses itself.
struct PayBillsRequest {
    std::optional<DateType32> checkDate{}, dueDate{};
    CAccnt paymentAccount{}, apAccount{};
    Util::TString docNumber{};  // of the first check; checks are then not printed later
    int16_t paymentType = kPaymentTypeNotGiven, sortBy = kSortNotGiven;
    bool showAllBills = true;
    CName vendor{};             // whose bills are shown
    bool filterVendor = false;  // also after another payables account was chosen
    bool payAll = false;
    std::vector<uint32_t> billRecNums{};  // to mark
};
// An open window comes to the front, and takes up which bills are wanted. Negative: there is none, and the
// user knows why.
HRESULT DoPayBill(const PayBillsRequest& request);

class CPayBillsForm : public CTransactionForm {
  public:
    static void InitializeModule();
    static void TerminateModule();
    static int32_t EditCommand(const CArguments& arguments, const KXCommandMap*);
    static bool IsPayBillsFormOpen();
    // It was opened to hand the partner a bill, and does so at once.
    static bool IsQuickBillPay() { return s_isQuickBillPay; }
    static void SetQuickBillPay(bool isQuick) { s_isQuickBillPay = isQuick; }

    CPayBillsForm(CBillPmtCheck* working, CFeatureLock lock);
    ~CPayBillsForm() override;

    // --- For its rows ---
    bool GetAdviseState() const { return !m_suppressAdvise; }  // false while many of them change
    bool GetListsAreNew() const { return m_listsAreNew; }      // the user has not seen them yet
    void OnPayBillChanged();
    void OnBillsTxListChanged();
    void OnLockError(HRESULT code);
    HRESULT AutoApplyDiscountCredits(PayBillsTxlItem& bill);  // as far as nobody needs to be asked
    void AutoApplyDiscount(PayBillsTxlItem& bill);
    HRESULT AutoApplyCredits(PayBillsTxlItem& bill);
    const CAppliedCreditsList& GetAppliedCredits() const { return m_appliedCredits; }
    void UnapplyCredits(uint32_t bill);
    void UncheckBills(uint32_t credit);   // that use it
    void Uncheck(PayBillsTxlItem& bill);  // as something was stored; who had marked it hears of it
    static bool AgreesToClearDiscountsAndCredits();
    HRESULT ClearDiscounts();

  private:
    friend HRESULT DoPayBill(const PayBillsRequest& request);
    friend class CPayBillsConfirmationDialog;
    using Bills = std::vector<PayBillsTxlItem*>;

    // While one lives, the window does not follow its rows; then it shows them once.
    class ManyChanges {
      public:
        explicit ManyChanges(CPayBillsForm& form);
        ManyChanges(const ManyChanges&) = delete;
        ~ManyChanges();

      private:
        CPayBillsForm& m_form;
        bool m_wasSuppressed;
    };
    // "All vendors", those with direct deposit where it is offered, and each vendor.
    class VendorChoices : public ComboBox {
      public:
        static constexpr int32_t kAll = 0, kWithDirectDeposit = INT32_MAX;
        VendorChoices() : ComboBox(0) {}
        void Fill(bool offersDirectDeposit);
        bool AllowDirtyText() override { return false; }
    };
    // Which bills are shown.
    struct Filter {
        uint8_t showAllBills = 1;
        DateType32 dueDate;
        CAccnt apAccount;
        int32_t vendor = VendorChoices::kAll;
        bool operator==(const Filter&) const = default;
    };

    // --- Opening, leaving, commands (paybills.cpp) ---
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    void InitData(const PayBillsRequest& request);
    void WantBills(const PayBillsRequest& request);
    FieldEntry FieldOf(int16_t objId);
    void TakeUp(const PayBillsRequest& request);
    void CarryOut(const PayBillsRequest& request);
    CBillPmtCheck& Working() const { return static_cast<CBillPmtCheck&>(*GetTransaction()); }
    bool OnCreate(FormWinTag* window, int64_t data) override;
    void OnDestroy() override;
    bool OnGetData() override { return true; }
    int16_t OnGetFirstObj() override { return PayBillsObjects::kTable; }
    bool OnIsEditable(uint8_t*) override { return !GetHFormWin()->isReadOnly; }
    bool OnIsLocked() override { return true; }
    bool OnIsFormDirty() override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool isCancelled) override;
    void OnRestart(int16_t button) override;
    int32_t OnUndo() override;
    FormClickReturnType OnNew(int16_t* button) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    bool OnValidateField(int16_t objId, FormObjTag*, const void* value, bool mayTell, bool) override;
    void OnDataChanged(int16_t objId) override;
    bool OnBeforeKey(KeyEvenInfoTag*) override { return false; }
    ResetObjType OnIsObjectResetAction(int16_t, ResetActionStateType) override { return kNoReset; }
    ResetObjType OnIsNavBarObjectResetAction(const char*, ResetActionStateType) override { return kNoReset; }
    void OnResize(uint16_t, uint16_t) override {}  // its layout says what follows which edge
    void OnWinActivate(bool) override {}           // it shows no transaction to ask an accountant about
    void OnSaveDesktop(HWND window) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;
    MenuInfo* OnGetContextMenu(int16_t) override;
    bool OnGetLinkInfo(int16_t objId, LinkMsgTag* link);
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device) override;
    void OnAddNotification() override;
    void OnRemoveNotification() override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged*) override {}  // its lists hear of them
    void OnNotifyItemAccountChanged(const CNotifyDataItemAccntChanged*) override {}
    void OnNotifyNewDay(const CNotifyNewDay*) override;
    void Refresh(std::initializer_list<int16_t> objects) const;
    void Warn(int16_t objId, int32_t warning) const;

    // --- Which bills, in which order, and their table (paybilllist.cpp) ---
    void InitLists();  // drops all that the user has marked
    TCritType GetBillCriteria() const;
    DateType32 GetShowUntilDate() const;
    void OnFilterChanged();
    void OnFilterVendor();
    void SetListsAreNew();                                               // until the present event is over
    void AfterEvent(const std::function<void(CPayBillsForm&)>& action);  // unless the window is closed then
    bool ConfirmChangeWhichBills();
    void ShowFilterBy();
    void InitSortBy(int16_t sortBy);
    void OnSortBy();
    int64_t OnHeaderClick(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t column, int64_t) override;
    void SortBills(BillSort sort, bool isAscending);
    void ResortBillTxList();
    void ScrollToVendor(const CName& vendor);
    TevraTableTag* Table() const { return GetTableHandle(PayBillsObjects::kTable); }
    void* OnTableAllocStringBuffer(TevraTableTag*) override;
    void OnTableFreeStringBuffer(TevraTableTag*, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t) override;
    bool OnTableFooterGetOffsets(TevraTableTag* table, int16_t footer) override;
    int32_t OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) override;
    int64_t OnTableGetItemCount(TevraTableTag*) override { return m_billsTxList.GetCount(); }
    uint32_t OnTableGetLine(TevraTableTag*, int64_t row) override;
    int64_t OnTableFindLine(TevraTableTag*, uint32_t line) override { return m_billsTxList.IndexOf(line); }
    void OnTableActivateRow(TevraTableTag*, int64_t) override { UpdateHighlightedBillInfo(); }
    bool OnTableInsertRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableDeleteRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    PayBillsTxlItem* GetHighlightedBill() const;  // null: none
    void UpdateHighlightedBillInfo();
    void CalculateAvailableCreditsInfo();  // of its vendor
    void RecalcTransaction();
    void UpdateButtonsUI();
    void SetPayAllButtonText();
    void OnGoTo();

    // --- Marking, discounts and credits (paybillcredits.cpp) ---
    void OnPayAll();
    void PayAllBills();
    void ClearPayments();
    bool ConfirmClearSelections() const;
    void OnDiscountAndCredits(int16_t objId);
    void RefreshDiscountDates(const CAbstractEdListElement& terms);

    // --- Accounts and currencies (paybillaccounts.cpp) ---
    void InitAPAccountField();
    void ShowOtherPayables();  // accounts on which bills are open too
    void OnAPAccount();
    void UpdateExchangeRate();
    int32_t WarningAboutPaymentAccount(const CAccnt& account) const;  // 0: none
    void SelectAccountForListView();
    void AdjustCurrencyFilterOnAccounts();
    void OnPaymentAccount();
    void OnOnlinePaymentAccount();
    void RecalcAccntEndingBalance();
    void OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) override;
    void OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) override;
    const CCurrency& GetCurrency() const { return Working().GetCurrencyHelper()->GetCurrency(); }
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) override;
    FOEditCustomStaticTextStyleTag OnTableFooterFieldHasCustomStaticText(TevraTableTag*,
                                                                         int16_t field) override;
    bool OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t field, Util::TString& text) override;
    CCurrency GetCurrencyOfTotal(int16_t field) const;

    // --- How they are paid (paybillmethod.cpp) ---
    bool ValidatePaymentType(int16_t type) const;
    void InitPaymentType(int16_t requested);
    void ShowPaymentMethods();
    void OnPaymentType();
    void SetAccntType();
    void ShowFieldsOfMethod();
    void OnCheckDate();
    void OnProcessDate();
    void OnSendVoucher();
    int32_t GetOnlinePaymentDateModel() const;
    void VerifyOnlineDates(bool fromProcessDate, bool quiet);
    void VerifyCheckDate(bool quiet);
    bool IsDD4VAllowed() const;
    void VerifyDD4VAccount();
    bool ChecksVendorsForDD();

    // --- The run (paybillrun.cpp) ---
    FormClickReturnType OnOK() override;
    bool OpenAssignCheckNumbersForm();
    void CreateCheckList();
    bool OnPreLockValidate() override;
    bool OnPostLockValidate() override { return true; }
    bool ValidateRun();
    bool ValidatePayments();
    bool ConfirmCheckDate() const;
    bool ValidateDiscounts();
    FormSaveReturnType OnSave(int16_t button) override;
    HRESULT SaveTransaction();
    HRESULT CreatePayments();

    Bills GetMarkedBills() const;  // in the list's order
    HRESULT CreateSinglePayment(const Bills& ofVendor);
    HRESULT FillPayment(CBillPmtCheck& payment, const Bills& ofVendor);
    HRESULT SetPaymentMethod(CBillPmtCheck& payment);
    HRESULT SetCheckNumber(CBillPmtCheck& payment);
    HRESULT ReconcileBillAndCreditTxList(CBillPmtCheck& payment, const PayBillsTxlItem& bill);
    HRESULT RecordPayment(CBillPmtCheck& payment);
    bool WritesChecksByHand() const { return m_paymentType == kPayByCheck && !m_printChecks; }

    // --- The bill-pay partner (paybillpartner.cpp) ---
    bool HandBillsToPartner();
    bool DoesPartialPaymentsExists() const;
    void ReleaseAllFeatureLocks();
    void TrackPayment() const;

    // --- Locks (paybilllocks.cpp) ---
    bool OnLock() override;
    void OnUnlock() override;
    void HandleLockErrors();
    void TellOfUncheckedBills();

    static inline bool s_isQuickBillPay = false;
    CFeatureLock m_featureLock;

    // Which bills
    Filter m_filter, m_shownFilter;  // as the fields have it; as the lists were read
    bool m_keepsVendorFilter = false;
    VendorChoices m_vendorChoices;
    Util::TString m_vendorText;
    int16_t m_sortBy = kSortByDueDate;
    bool m_sortAscending = true;
    CAppliedCreditsList m_appliedCredits;
    PayBillsTxList m_billsTxList{*this};
    CPayBillCreditTxList m_creditsTxList{*this};
    bool m_suppressAdvise = false, m_listsAreNew = false;
    std::set<HRESULT> m_lockErrors;       // that wait for the end of many changes
    std::set<uint32_t> m_uncheckedBills;  // that wait for the end of the present event

    // Worked out from them; positive
    int32_t m_markedCount = 0;
    BalType m_totalAmtDue, m_totalDiscount, m_totalCredits, m_totalAmtPaid, m_totalHomeAmtDue,
        m_totalHomeAmtPaid;
    BalType m_accntEndingBalance;
    struct Highlighted {
        CName vendor;
        CTerm terms;
        Util::TString number;
        BalType suggestedDiscount = refBalEmptyDollar(), unusedCredits = refBalEmptyDollar();
        int32_t numberOfCredits = 0;
    } m_highlighted;

    // How they are paid
    PickListTag m_methods;
    int16_t m_paymentType = kPayByCheck;
    CAccnt m_paymentAccount;
    DateType32 m_checkDate, m_processDate;
    Choices m_chosen;
    uint8_t m_printChecks = 0, m_sendVoucher = 0;
    char m_givenDocNumber[21] = "";  // of the next check; empty: as the account goes on

    // The run
    bool m_isRunAgreed = false, m_saving = false;
    std::vector<CAccnt> m_lockedAccounts;
    CAssignCheckList m_assignCheckList;
    bool m_checkNumbersAssigned = false;
    std::vector<TxnRecordIDType> m_createdPayments;
    CName m_lastPaymentVendor;  // whose payment failed
    const XSellDiscoveryBox m_xsellBox{"PayBills"};
    std::unique_ptr<CPayBillsConfirmationDialog> m_confirmationDialog;

    std::unique_ptr<CTransactionFormAccountBalanceChanged> m_accountBalanceSubscriber;
    std::unique_ptr<CTransactionFormPasswordLevelChanged> m_passwordLevelSubscriber;
};
