#pragma once
// The invoice window: what a customer or job bought and still has to pay. Its operations stand by topic in
// the files that are named below. Batch invoicing derives from it.

#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/screen/screenengine/combobox.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/sales/invoicetable.h"
#include "src/sales/salestabrix.h"

class CInvoiceItemTarget;
enum EDiscountCreditsOption : int32_t;

HWND EditInvoice(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

extern bool g_bInvoiceFromEstimate;  // the invoice that opens next was filled from an estimate

// Links in the texts of the window; the command behind one runs after the click.
int64_t PastDueLinkCallback(FormObjTag* object, MiniHTMLMsgType message, int64_t link, int64_t unused);

class CInvoiceUI : public CSalesTxnUI, private CNotify<CNotifyKxmsHunting> {
  public:
    explicit CInvoiceUI(CInvoice* invoice) : CSalesTxnUI(invoice) {}

    CInvoice& Invoice() const { return static_cast<CInvoice&>(*GetTransaction()); }
    virtual int32_t GetInvoiceFormCode() { return 214; }

    int32_t GetRectResID(bool) override { return 600; }
    int16_t GetStyleID() override { return 696; }
    int16_t GetSerialOrLotColumnObjID() override { return 45; }
    int16_t GetShipToComboBoxId() override { return 706; }
    int16_t GetBackorderColumnObjID() const override { return 16; }
    bool AllowAddExistingMultipleItems() override { return true; }
    int32_t GetFormTitleID() override { return 16; }
    FieldEntry GetOwnField(int16_t objId) override;  // of the choices for online payment

    // --- Its life, and what happens in it and around it (invoice.cpp) ---
    using CSalesTxnUI::OnCreate;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnWinActivate(bool active) override;
    bool OnGetData() override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    void OnDataChanged(int16_t objId) override;
    void OnCustomerNameChanged() override;
    void OnEdlistChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnTransChanged(const CNotifyDataTransChanged* data) override;
    void OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    virtual void SetOnlinePaymentUI(COnlinePaymentParentFormUI* payment);  // takes it over

    // --- What it shows (invoicedisplay.cpp) ---
    using CSalesTxnUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    void AddObjectFormats() override;
    void Getpreferenceforforms(char* text) override;
    virtual void UpdateApplyCreditsState();
    virtual void UpdateProgressInvoiceRibbonState();

    // --- Saving (invoicesaving.cpp) ---
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;
    bool ValidateEmptyDoc(bool tell) override;
    HRESULT ValidateToBePaperMailed() override;
    virtual HRESULT ValidateToBePaperMailed(const bool& toBeMailed);
    void UpdateStylePreference() override;
    bool ForceSaveOnPrint() override;

    // --- Credits, estimates and sales orders (invoicecredits.cpp) ---
    virtual void CheckAvailableCredits();  // offers to apply those of the customer, once a loading
    virtual FormClickReturnType OnCredits();
    virtual bool OfferEstimatesAndSalesOrders();
    virtual bool OnProgressInvoice(bool linkedOnly);

    // --- Commands and menus (invoicecommands.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void ExecuteCustomCommand(const Util::TString& command, int32_t objId);  // behind a link

    // --- Printing, sending, uploading (invoiceoutput.cpp) ---
    class DelayedUploadForm;
    bool HandlePrintForm(bool preview, TemplatePrintout printout) override;
    void OnPrintPackingSlip() override;
    HRESULT EditEmailInfoAndSend() override;
    bool IsTargetedForUploadAgain() override;
    bool AskAndExecuteUpload(FormCloseActionType action, int16_t button) override;

    // --- How it stands (invoicestamp.cpp) ---
    void UpdateStatusBitmap() override;
    void RefreshRibbon() override;  // after a void, among others
    virtual void UpdateAccessibleStatusText(int32_t status);
    virtual void OnPaymentStateChanged();
    void ShowPastDueInvoicePopup(bool turnOn);
    HRESULT SetInvoicePastDueStamp(bool on);
    void ShowUpssShippingInfoDialog();

    // --- The link to its history, behind the title (seehistorylink.cpp) ---
    void ShowSeeHistoryLink();
    void SetTemplateChanged(bool changed) { m_history.isOutdated = changed; }

    // --- Paying through the payment network: 0 not, 1 from a bank account, 3 also by card
    // (invoiceonlinepay.cpp) ---
    ComboBox* GetStavnetPaymentChoicesComboBox();
    const Util::TString& GetStavnetChoicesCombo();
    HRESULT ValidateStavnetChoicesCombo(const Util::TString& text);
    HRESULT SetStavnetChoicesCombo(const Util::TString& text, CBFunctor0 = CBFunctor0());
    FOBinderVoidStar* StavnetComboBinder();
    bool OnGetLinkInfo(int16_t objId, LinkMsgTag* link) override;
    virtual void RefreshStavnetOption();
    virtual void ShowOrHideStavnetOption(bool show);
    void ApplyStavnetOption(int32_t option, bool isAllowed);
    void ApplyStavnetOptionOfCustomer();
    virtual bool CanPostForCustomerCurrency();
    virtual void UpdateOnlinePaymentForCurrency();

    // --- The dialog that chooses it, here or for good (enableonlinepayments.cpp) ---
    virtual void ShowEnableOnlinePaymentsDialog();
    virtual bool SaveCustomerStavnetSetting(int32_t option);  // false: the customer is as before
    virtual void OnOnlinePay() { ShowEnableOnlinePaymentsDialog(); }

    // --- How the online copy can be paid: 0 not, 1 by bank, 2 by card, 3 by both; -1 without a customer
    // (invoicepaymentmethods.cpp) ---
    virtual void ShowPaymentMethods(int32_t option);
    virtual void RefreshPaymentMethodsFromCustomer();
    void ShowInvoiceOptionsPopup();
    void ApplyPaymentMethods(int32_t option);

    // --- Its line table (invoicetable.cpp) ---
    Procedures GetProcedures() const override;
    StyleTableData* AllocTableBuffer() override;
    CItemTarget* AllocDummyTarget(TargType* line) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t unused) override;
    void OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    void HideUnusedColumns() override;
    bool ShouldShowTax() override;
    CInvoiceItemTarget* GetLineAt(int64_t row) const;  // null: a blank row

  private:
    void Notify(const CNotifyKxmsHunting*) override { TellMerchantServices(); }

    void SubscribeToInvoice(bool on);
    void RefuseOnlinePayment();
    void OnCustomerEntered();
    void ShowStoredPaymentMethods(bool needsAccount);
    void TellZeroLines();
    void SetFieldsForPaymentNetwork();
    void TellState();
    void OpenFromEstimate();

    void PrepareSave(bool isNew);
    bool StaysForEstimates();

    bool AgreesToApplyPrepayments();
    bool AgreesToApplyCredits();
    FormClickReturnType ApplyCredits(EDiscountCreditsOption option);
    FormClickReturnType ChooseCredits(EDiscountCreditsOption option);

    bool PrintPackingSlip(bool preview);
    bool PrintInvoice(bool preview);
    void UploadPrinted();

    void ShowPastDueLine(bool isOnCopies);
    bool ShowPaidStamp();
    bool IsSeeHistoryEnabled() const;
    void PlaceSeeHistoryLink();

    void ChangePaymentNetworkOption(int32_t option);
    void AllowOnlinePaymentByCurrency(bool isPossible);
    void OfferPaymentsByCurrency(bool isPossible);

    void CheckWhatIsBilled(CInvoiceItemTarget& line, bool isQuantity);
    void ItemChanged(TevraTableTag* table, int64_t row, CInvoiceItemTarget& line);
    bool IsExpirationDateValid(CInvoiceItemTarget& line);

    struct SeeHistoryLayout {
        Util::TString title;
        bool isOutdated = false;
        RECT place;
    };

    std::unique_ptr<ComboBox> m_onlineChoices;
    std::unique_ptr<ComboBoxVisitor> m_onlineChoiceVisitor;
    Util::TString m_onlineChoice;
    std::unique_ptr<COnlinePaymentParentFormUI> m_onlinePayment;
    ARCreditsList m_credits;
    bool m_isAskedAboutCredits = false;  // since it was loaded
    bool m_isPrintingPackingSlip = false;
    bool m_isRestarting = false;

    bool m_isWarnedOfZeroAmount = false;  // of stock that is given away
    int32_t m_paymentMethods = 0;
    SeeHistoryLayout m_history;
};
