#pragma once
// The base of every window that is printed through a template: invoice, sales receipt, credit memo, sales
// order, purchase order, assembly build. It owns the line table with its footer, follows the template and
// what the program tells, and prints, sends and ships the form.
//
//   FormWinTag* window = invoice->GetFormStyle()->m_Show(recNum, invoice, form);
//
// The template makes the window with StyleUIProc as its procedure. A concrete form says which layout, which
// template record and which kind of lines it has, and overrides what it cares about; it calls the base's own
// version as a rule first, in OnDestroy, OnTransChanged and OnPrefsChanged last.

#include <array>
#include <memory>
#include <unordered_map>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/commonkit/advisorsite.h"
#include "host/documents/templatedesigns/templatewindow.h"
#include "src/framework/printapproval.h"
#include "src/framework/transactionform.h"

class CArguments;
class CFormStyle;
class CInvoice;
class CName;
class CNameShipToComboBox;
class CustomFieldComboBox;
class PrefsTag;
class SerialOrLotNumberComboBox;
class StyleTableData;
class UOMQtyComboBox;
class UOMTxnComboBox;
struct CNotifyDataSendBatch;
struct EdListResCritTag;
struct LinkMsgTag;

// The procedures of every template window, its line table and the footer of that.
int64_t StyleUIProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId, int64_t d1,
                    int64_t d2);
int64_t StyleUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
int64_t StyleUITblFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

TEditTag* StyleGetTEdit(FormWinTag* window);  // null: no form behind it
bool IsStyleFormNum(int16_t layout);          // one of the template windows
constexpr size_t kTaxPercentSize = 64;
// "(8.25%)", of the sale in the record; of anything else 0 %.
char* GetTaxPercentString(char* text, TEditTag* edit);

class CStyleUI : public CTransactionForm, public TemplateWindow {
  public:
    // Which printout of the transaction is wanted.
    enum TemplatePrintout : int32_t {
        kPrintoutForm = 0,  // in its own template
        kPrintoutInvoicePackingSlip = 1,
        kPrintoutPackingSlip = 2,
        kPrintoutPickList = 3,
    };

    explicit CStyleUI(CTransaction* transaction);
    ~CStyleUI() override;

    // --- What a concrete form supplies ---
    virtual CFormStyle* GetFormStyle() = 0;
    virtual void SetCustomStyle(const CCustomStyle& style) = 0;
    virtual const CCustomStyle& GetCustomStyle() = 0;
    virtual StyleTableData* AllocTableBuffer() = 0;
    virtual CItemTarget* AllocDummyTarget(TargType* line) = 0;  // a line that belongs to no transaction
    virtual int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) = 0;
    virtual int16_t GetStyleID() = 0;  // the field of its template

    // --- For the template that makes the window ---
    void* GetRefCon() override { return static_cast<CTransactionForm*>(this); }
    Procedures GetProcedures() const override {
        return {&StyleUIProc, &StyleUITableProc, &StyleUITblFooterProc};
    }
    FieldEntry GetOwnField(int16_t objId) override;

    // --- Its life (stylelife.cpp) ---
    using CTransactionForm::OnCreate;
    virtual bool OnCreate();  // after the framework's own creation
    void OnDestroy() override;
    bool OnGetData() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    int16_t OnGetFirstObj() override;
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;
    virtual void PostRecordAdditionalWrites() {}
    int32_t OnUndo() override;
    void OnRestart(int16_t button) override;
    FormCloseActionType OnClose() override;
    virtual int32_t OnExitField(int16_t /*field*/, int16_t /*objId*/) { return 0; }
    virtual int32_t OnDropListWidth(int16_t /*objId*/) { return 0; }
    virtual bool OnGetLinkInfo(int16_t /*objId*/, LinkMsgTag*) { return true; }
    virtual void OnMarkPending() {}
    virtual void OnReimbExpense() {}

    // --- The template and what it shows (styledisplay.cpp) ---
    virtual void TemplateChanged();
    void FollowTemplate(bool hasChanged);  // also when the transaction shown now has another one
    using CTransactionForm::UpdateDisplay;
    virtual void UpdateDisplay(bool templateChanged);
    virtual void UpdateStylePreference();  // a template that was chosen becomes the default of its view
    virtual void AddObjectFormats();
    virtual void CreateResources();
    virtual void DestroyResources();
    virtual HFONT GetPaidDateFont();
    virtual void DestroyPaidDateFont();
    bool WriteDateInPAIDBitmap(FormObjTag* stamp, FormObjTag* second, HFONT font, Util::TString& date);
    void SetTitleString();
    void NameChanged();
    virtual void OnGotoTransfer();  // to the register of the current line
    void OnCustomize();             // the editor of its template
    bool OnSelListElementChosen(FormWinTag* window, FormObjTag* object, int16_t objId,
                                EdListResCritTag* entries, int32_t chosen);

    // --- What the program tells (stylefollowing.cpp) ---
    void OnAddNotification() override;
    void OnRemoveNotification() override;
    virtual bool NeedsItemHistNotificationHandler() { return true; }
    bool IsDeafToNotifications() const { return m_isWorkingItself; }
    virtual void OnCustFieldChanged();
    virtual void OnTransChanged(const CNotifyDataTransChanged* data);
    virtual void OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after);
    virtual void OnEdlistChanged(const CNotifyDataEdListElementForUI* data);
    virtual void OnSalesTaxCodeChanged();
    virtual void OnTxnTaxItemChanged();
    virtual void OnTxnAmntInclTaxChanged();
    virtual void UpdateSalesTaxOnPrefsChanged(bool /*full*/, PrefsTag* /*before*/, PrefsTag* /*after*/) {}
    void RefreshTableInPlace();

    // --- What the user does: fields, keys, menus, tool tips (styleinput.cpp) ---
    void OnDataChanged(int16_t objId) override;
    using CTransactionForm::OnBeforeKey;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;
    int64_t OnObjsRepositioned() override;
    void OnActivate(bool active, FormObjTag* object, int16_t objId, int64_t d1, int64_t d2);
    void OnMenuState(SetMenuStateTag* state);
    void OnSetMenuState(SetMenuStateTag* state) override;
    virtual void OnSetTransactionMenuState(SetMenuStateTag* state);
    virtual bool OnHasToolTip(FormObjTag* object, int16_t row);
    virtual bool OnGetToolTipText(FormObjTag* object, Util::TString& text, int16_t row);

    // --- The line table (styletable.cpp), and by the kind of a line its cells (stylecells.cpp) ---
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    int64_t OnTableGetItemCount(TevraTableTag* table) override;
    int32_t OnTableGetNumToDel(TevraTableTag* table, int64_t row) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    int16_t OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) override;
    bool OnTableBeforeKey(TevraTableTag* table, int16_t column, KeyEvenInfoTag* key) override;
    int32_t OnTableGetFormattingInfo(TevraTableTag* table, int64_t row, int16_t column) override;
    virtual void EnableDisableColumns(TevraTableTag* table, int64_t row);
    virtual bool InvertAmountAndQuantity() { return false; }  // lines are stored negative and shown positive
    void SetTransTarget(CTarget* line) override;              // the line to be copied
    void SetTransTargetRow(int64_t row) override { m_copiedRow = row; }
    CTarget* GetTransTarget() override { return m_copiedLine; }
    int64_t GetTransTargetRow() override { return m_copiedRow; }
    void TargetFieldChanged(CTarget* line);
    void HandleBlankMiddleTargetsRemoved(int32_t count);
    void SetRSBDropDown(TevraTableTag* table, int64_t row, bool fillDefault);
    virtual int32_t GetAutoFillRSB(int32_t item, int32_t site, std::unordered_map<int32_t, BalType>& bins);
    void ShowSiteListDropDownUI();
    void HideSiteListDropDownUI();
    void OnManPartNumChanged(int64_t row);
    CItemTarget* GetDummyTarget();  // what the blank rows show
    UOMTxnComboBox* GetUnitComboBox();
    UOMQtyComboBox* GetUnitQtyComboBox();
    virtual SerialOrLotNumberComboBox* GetSerialOrLotNumberComboBox();
    void FreeUnitComboBoxes();
    void FreeSerialOrLotNumberComboBox();

    // --- Its footer and the tax fields (stylefooter.cpp) ---
    // Totals below the lines name their currency, which OnGetFieldCurrencyInfo knows by the usual number.
    FOEditCustomStaticTextStyleTag OnTableFooterFieldHasCustomStaticText(TevraTableTag* table,
                                                                         int16_t field) override;
    bool OnTableFooterGetFieldCustomStaticText(TevraTableTag* table, int16_t field,
                                               Util::TString& text) override;
    bool ShowRateFields();  // the rate and the total at home, or hides them: answers whether it is foreign
    void TellThatPricesStay();  // after another rate
    virtual void SetupFooterFields(TevraTableTag* table);
    void SetupTaxFields(bool flag) override;
    FormMgrTag* GetTotalTaxFormMgrHandle() override;
    void SetupTax1TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxes, bool readOnly) override;
    void SetupTax2TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxes, bool readOnly) override;
    virtual void UpdateSalesTaxCodes();
    // Each takes ids ended by -1 and answers how many fields it set.
    int32_t SetFontWithColorTableFooterFieldLabels(const int16_t* fields);
    int32_t SetFontWithColorTableFooterFieldValues(const int16_t* fields);
    int32_t SetFontWithColorTableFooterStandoutFields(const int16_t* fields);
    int32_t SetFontWithColorTableFooterTaxFields(const int16_t* fields);

    // --- Header fields of its own, custom fields (styleheader.cpp) ---
    FOBinderVoidStar* ComboBoxBinder();  // name of the ship-to address
    virtual HRESULT ValidateComboBoxString(const Util::TString& text) const;
    virtual HRESULT SetComboBoxString(const Util::TString& text, CBFunctor0 except = CBFunctor0());
    virtual Util::TString GetComboBoxString() const;
    virtual void AdviseComboBoxString(CBFunctor0 changed);
    virtual void UnadviseComboBoxString(CBFunctor0 changed);
    FOBinderVoidStar* DefaultClassBinder();
    virtual const CClass& GetDefaultClass() const;
    virtual HRESULT SetDefaultClass(const CClass& value, CBFunctor0 except = CBFunctor0());
    virtual HRESULT ValidateDefaultClass(const CClass& value) const;
    virtual void AdviseDefaultClass(CBFunctor0 changed);
    virtual void UnadviseDefaultClass(CBFunctor0 changed);
    virtual void SetClassFields();
    CustomFieldComboBox* GetItemCustomFieldCombo(int32_t field);                // 0 to 14
    CustomFieldComboBox* GetNameCustomFieldCombo(int32_t field, int16_t kind);  // 0 to 29
    int32_t WhichCustomFieldIsThisTableColumn(int16_t column) override;
    void HandleCustomFieldFill(HRESULT code) override;

    // --- Sending this form (stylesending.cpp) ---
    FOBinderVoidStar* ToBeSentBinder();
    virtual bool GetToBeSent() const;
    virtual HRESULT SetToBeSent(const bool& send, CBFunctor0 except = CBFunctor0());
    virtual void AdviseToBeSent(CBFunctor0 changed);
    virtual void UnadviseToBeSent(CBFunctor0 changed);
    virtual void PrefillToBeEmailed();
    virtual void SetToBeEmailed();
    virtual bool CanBeEmailed() { return true; }
    virtual HRESULT ValidateToBeSent();
    virtual HRESULT ValidateToBePaperMailed() { return kOk; }
    virtual bool ValidateEmptyDoc(bool /*tell*/) { return true; }
    virtual void ShowErrorMsgForSendRequirements(HRESULT code);
    bool IsFormSendable(bool tell);
    virtual void OnEmailFormNow();
    virtual void OnPaperMailFormNow();
    virtual void OnFaxFormNow();
    virtual HRESULT EditEmailInfoAndSend();
    HRESULT EditFaxInfoAndSend();  // like the others 0 or more when it was sent
    HRESULT EditPaperMailInfoAndSend();
    virtual bool IsTargetedForUploadAgain() { return false; }
    virtual bool AskAndExecuteUpload(FormCloseActionType, int16_t /*button*/) { return false; }
    // After a save of a form that was sent before; true: the user sends it again, and what he was about to do
    // follows then.
    bool OfferToSendAgain(int32_t navigation, int16_t button);
    void OnSendBatchNotification(const CNotifyDataSendBatch* data);

    // --- Printing (styleprinting.cpp) ---
    int32_t OnPrint() override;
    virtual void OnPreviewPrint(bool preview, TemplatePrintout printout);
    virtual void OnPreviewPrint(bool preview) { OnPreviewPrint(preview, kPrintoutForm); }
    virtual bool HandlePrintForm(bool preview, TemplatePrintout printout);  // true: printed or shown
    virtual void OnPrintPackingSlip() {}
    virtual void OnPrintShippingLabel();
    void SetPrepaymentsPrintData(uint8_t& prepayments, uint8_t& balanceDue);
    void TrackInvoiceEvent(Util::TString event, Util::TString message);

    // --- Shipping and the ship-to address (styleshipping.cpp) ---
    virtual void OnLaunchShipping(const char* arguments);
    void OnLaunchShippingManagerOrlenta(const char* arguments);
    virtual void OnShippingInfoCopied(const char* arguments);
    virtual bool lineOnFormIsEmpty(const char* line);
    virtual void getCityStateZipFromFormInfo(const char* line, Util::TString& city, Util::TString& state,
                                             Util::TString& zip);
    virtual bool FormHasShipToComboBoxUI() { return false; }
    virtual bool FormHasInventorySiteDropDownUI() { return false; }
    virtual const CName* GetShipToName() { return nullptr; }
    virtual CName* GetShipToWritableName() { return nullptr; }
    CNameShipToComboBox* GetShipToComboBox();
    bool AddShipToAddress(char* name);
    void UpdateShipToComboboxUI();
    void ShowShipToComboBoxUI();
    void HideShipToComboBoxUI();
    void EnableShipToComboBoxUI();
    void DisableShipToComboBoxUI();

    // --- Ids: objects of the layout from 600 on, columns of the table, fields of its footer ---
    // A window that numbers them its own way says so in its resources (templatedesigns/formnumbers.h).
    int16_t OwnObject(int16_t usual);
    int16_t OwnColumn(int16_t usual);  // -1: it has no such column
    int16_t OwnFooterField(int16_t usual);
    int16_t UsualObject(int16_t own);
    int16_t UsualFooterField(int16_t own);
    int16_t GetTaxCodeLabelID() override { return OwnObject(698); }
    int16_t GetTaxCodeFieldID() override { return OwnObject(660); }
    int16_t GetAmntInclTaxFieldID() override { return OwnObject(711); }
    int16_t GetEditTaxButtonObjID() override { return OwnFooterField(13); }
    int16_t GetTaxAmountID() override { return OwnFooterField(6); }
    int16_t GetTax1TotalLabelID() override { return OwnFooterField(7); }
    int16_t GetTax1NonEditFieldID() override { return OwnFooterField(8); }
    int16_t GetTax1EditableFieldID() override { return OwnFooterField(9); }
    int16_t GetTax2TotalLabelID() override { return OwnFooterField(10); }
    int16_t GetTax2NonEditFieldID() override { return OwnFooterField(11); }
    int16_t GetTax2EditableFieldID() override { return OwnFooterField(12); }
    int16_t GetTotalFieldID() override { return OwnFooterField(15); }
    int16_t GetRibbonWPFContainerID() override { return 724; }
    int16_t GetTableObjID() override { return OwnObject(641); }
    int16_t GetQuantityColumnObjID() override { return OwnColumn(10); }
    int16_t GetItemColumnObjID() override { return OwnColumn(1); }
    int16_t GetDescriptionColumnObjID() override { return OwnColumn(2); }
    virtual int16_t GetTitleObjID() { return OwnObject(608); }
    virtual int16_t GetNameFieldObjID() { return OwnObject(603); }
    int16_t GetNameLabelObjID() { return OwnObject(602); }
    int16_t GetAddressLabelID() { return OwnObject(613); }
    int16_t GetAddressID(int32_t line) { return int16_t(OwnObject(615) + line); }
    virtual int16_t GetShipToLabelID() { return OwnObject(620); }  // 0: it has none
    virtual int16_t GetShipToID(int32_t line) { return int16_t(OwnObject(622) + line); }
    virtual int16_t GetAmountColumnObjID() { return OwnColumn(14); }
    virtual int16_t GetSiteColumnObjID() { return OwnColumn(44); }
    virtual int16_t GetRSBColumnObjID() { return OwnColumn(47); }
    virtual int16_t GetSerialOrLotColumnObjID() { return -1; }
    virtual int16_t GetCostPriceColumnObjID() { return OwnColumn(49); }
    virtual int16_t GetBasePriceColumnObjID() { return OwnColumn(48); }
    virtual int16_t GetPriceColumnObjID() { return OwnColumn(13); }
    virtual int16_t GetBackorderColumnObjID() const { return 30; }
    int16_t GetReceivedColumnObjID() { return OwnColumn(12); }
    virtual int16_t GetReceivedStatusColumnObjID() { return OwnColumn(50); }
    virtual int16_t GetUnitColumnObjID() { return OwnColumn(33); }
    virtual int16_t GetTaxPercentColumnObjID() { return OwnFooterField(5); }
    virtual int16_t GetSalesTaxCodeColumnObjID() { return OwnColumn(26); }
    virtual int16_t GetTaxItemLabelID() { return OwnFooterField(3); }
    virtual int16_t GetTaxItemFieldID() { return OwnFooterField(4); }
    virtual int16_t GetTaxItemPercentageID() { return OwnFooterField(5); }
    virtual int16_t GetExtPmtsLabelID() { return OwnFooterField(19); }
    virtual int16_t GetExtPmtsFieldID() { return OwnFooterField(20); }
    virtual int16_t GetOpenBalanceLabelID() { return OwnFooterField(21); }
    virtual int16_t GetOpenBalanceFieldID() { return OwnFooterField(22); }
    virtual int16_t GetOpenBalanceHomeFieldID() { return OwnFooterField(23); }
    virtual int16_t GetManPartNumColumnObjID() { return OwnColumn(31); }
    virtual int16_t GetShipToComboBoxId() { return -1; }
    virtual int16_t GetInventorySiteDropDownId() { return -1; }

  protected:
    void TrackPrepaymentsData(TemplatePrintout printout);
    TevraTableTag* GetLineTable() { return GetTableHandle(GetTableObjID()); }
    void TellSearchFound();  // how many lines the search finds, to the strip
    void ReleaseCopiedLine();
    bool ConfirmMissingClasses();  // before it is recorded to be printed, sent or used

    bool m_isTemplateChanged = false;  // by the user, the opening command or the template editor
    bool m_asksToSendAgain = false;    // a sent form was changed: the next close or restart asks
    bool m_isWorkingItself = false;    // on its transaction, so that what is told of it is no news
    bool m_isEmailInProgress = false;

  private:
    CCustomStyle m_shownTemplate;  // by which the window is laid out

    void SubscribeToTransaction(bool on);
    void ShowRecorded();  // after it was recorded to be printed or sent
    void FillNewTransaction();
    bool WasSentBefore() const;
    bool PrepareSending();  // false: it can't be sent as it is, or the user keeps it
    void OfferBinsOfFirstSite();
    void ShowTouched(const CNotifyDataTransChanged& data);
    void OnElementChanged(const CNotifyDataEdListElementForUI& data);
    void OnElementDeleted(const CNotifyDataEdListElementForUI& data);
    void OnElementMerged(const CNotifyDataEdListElementForUI& data);
    void MaybeOfferNewDesign();
    void ShowEmptyItemField(int32_t id);
    void ShowEmptyNameField(int32_t id);
    void ShowShipToAddresses();
    void ShowShipToChoices();
    void OfferShipToAddresses(const CName* name);
    void RefreshNameFields();
    void ShowShipToName(const Util::TString& name);
    void ShowChangedAddresses(CName& name);
    void NumbersChanged(TevraTableTag* table, int64_t row);  // serial or lot numbers of a line
    void EnableByKind(TevraTableTag* table, const CItemTarget& line);
    void EnableBins(TevraTableTag* table, int64_t row, bool isStocked);
    bool HasSiteForAllLines();

    bool m_skipsNextDeletion = false;  // the transaction has dropped those lines already
    CItemTarget* m_dummyLine = nullptr;
    CTarget* m_copiedLine = nullptr;
    std::shared_ptr<TargType> m_copiedContent;  // of that line
    int64_t m_copiedRow = -1;
    HFONT m_paidDateFont = nullptr;
    CSimpleAdvisorSite m_toBeSentSite, m_comboBoxSite;
    TabrixPrintApprovalHandler m_printApproval{this};

    std::vector<std::unique_ptr<CNotificationBase>> m_subscribers;

    // Made when they are first asked for.
    std::unique_ptr<CNameShipToComboBox> m_shipToCombo;
    std::array<std::unique_ptr<CustomFieldComboBox>, 15> m_itemFieldCombos;
    std::array<std::unique_ptr<CustomFieldComboBox>, 30> m_nameFieldCombos;
    // Of the line table; made when first needed, and gone with its rows.
    std::shared_ptr<UOMTxnComboBox> m_unitCombo;
    std::shared_ptr<UOMQtyComboBox> m_unitQtyCombo;
    std::shared_ptr<SerialOrLotNumberComboBox> m_numberCombo;
};
