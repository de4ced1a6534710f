#pragma once
// What the windows of sales have beyond other template forms. The customer drives them: he brings price
// levels, a currency, sales tax, and the costs that he still has to pay for. Invoice, sales receipt, credit
// memo and sales order derive from this class and call its version of an operation as well.
//
// The operations stand where their subject is: salesforms.cpp, salestable.cpp, salestax.cpp,
// salescurrency.cpp, pricelevels.cpp, fixedassets.cpp, reimbursables.cpp; everything else in salestabrix.cpp.

#include <map>
#include <memory>

#include "host/documents/postingmodel/salestransaction.h"
#include "src/styleforms/cstyleform.h"

class CSalesItemTarget;
class SalesTxnUIReimbAccntChanged;

class CSalesTxnUI : public CStyleUI {
  public:
    explicit CSalesTxnUI(CSalesTransaction* transaction);
    ~CSalesTxnUI() override;

    CSalesTransaction& Sale() const { return static_cast<CSalesTransaction&>(*GetTransaction()); }

    // --- Its life (salestabrix.cpp) ---
    using CStyleUI::OnCreate;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnAddNotification() override;
    void OnRemoveNotification() override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    int32_t OnUndo() override;
    void OnCancel() override;
    bool HandlePromptForClasses() override;
    bool OnPreLockValidate() override;

    // --- What changes in it, and what it shows ---
    void OnDataChanged(int16_t objId) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnEdlistChanged(const CNotifyDataEdListElementForUI* data) override;
    virtual void OnCustomerNameChanged();
    bool OnDatePickDateClicked(int16_t objId, DateType32* date) override;
    CFormStyle* GetFormStyle() override;
    void SetCustomStyle(const CCustomStyle& style) override;
    const CCustomStyle& GetCustomStyle() override;
    using CStyleUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    virtual void SetupArAccntFields();              // which receivables account, and the window's title
    virtual int32_t GetFormTitleID() { return 0; }  // of the host's titles

    // --- Pending: recorded, but not posted yet ---
    virtual void UpdateStatusBitmap();
    void OnMarkPending() override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;

    // --- Commands and the strip (salesforms.cpp) ---
    virtual HRESULT OnSaveBeforeReceivePayment();
    void TellMerchantServices();
    static bool IsShippingSetUp();  // the company has an account with the shipping programs
    virtual void UpdateShippingButtons();
    virtual void ShowOrHideShippingButtons(bool show) { TellRibbon("ShowShippingDropdown=%d;", show); }

    // --- The line table (salestable.cpp) ---
    Procedures GetProcedures() const override;
    StyleTableData* AllocTableBuffer() override;
    CItemTarget* AllocDummyTarget(TargType* line) override;
    bool InvertAmountAndQuantity() override { return Sale().ReducesStock(); }
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t unused) override;
    virtual bool HasItemBeenUsed(const CItem& item) const;
    bool MaybeAddExistingMultipleItems() override;

    // --- Where it is shipped to ---
    void AdviseComboBoxString(CBFunctor0 changed) override;
    void UnadviseComboBoxString(CBFunctor0 changed) override;
    bool FormHasShipToComboBoxUI() override { return true; }
    const CName* GetShipToName() override;
    CName* GetShipToWritableName() override;

    int64_t OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;

    // --- Costs that the customer pays for (reimbursables.cpp) ---
    virtual bool NeedsReimbAccntNotificationHandler() { return true; }
    virtual bool ShowUnbilledReimbursablesMsg();  // true: he has some, and they were offered
    void OnReimbExpense() override;
    void SetupExpenseBtn();

    // --- Sales tax and the fields below the lines (salestax.cpp) ---
    void AddObjectFormats() override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    void SetupTableFooterFields() override;
    bool ShouldShowTax() override;
    void SetupTaxFields(bool flag) override;
    virtual void DrawTaxPercentString();
    void UpdateSalesTaxOnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) override;
    void SetAmntInclTaxOnTxn() override;
    void SetAmntInclTaxOnPrefs() override;
    virtual void OnItemChanged(int64_t row) const;
    virtual void OnAmountChanged(int64_t row);

    // --- Currency (salescurrency.cpp) ---
    void SetupMultiCurrencyFields() override;
    virtual void OnCurrencyChanged();
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) override;

    // --- Price levels (pricelevels.cpp) ---
    void PopulatePriceLevelUIField();
    void CustChangedRepplyPriceLevel();
    virtual char* GetCustChangedRepplyPriceLevelOTMText() { return nullptr; }  // new[]; null: the usual text
    virtual void OnItemPriceChanged(int64_t row);
    virtual int16_t GetColumnObjIDUsedForPriceLevel() { return GetPriceColumnObjID(); }
    virtual int16_t OnSelListMayIActivate(TevraTableTag* table, int16_t column);  // 1: the list stays closed
    int32_t OnTableGetUserFieldCount(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetUserFieldLabel(TevraTableTag* table, int64_t row, int16_t entry, char* text) override;
    void OnTableGetUserFieldValue(TevraTableTag* table, int64_t row, int16_t entry, char* text) override;
    int32_t OnTableGetSelectionFieldJustification(TevraTableTag* table, int64_t row, int16_t column,
                                                  int16_t entry, int16_t listColumn) override;
    int16_t OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t row, int16_t column,
                                         int16_t* stops) override;
    void TurnOnOffPriceLevelBtn(TevraTableTag* table, const CItem& item);
    void TurnOnOffPricingBtn(TevraTableTag* table, CSalesItemTarget* line);

    // --- Fixed assets that are sold (fixedassets.cpp) ---
    virtual void HandleFixedAssetMessages();  // before a save: the assets learn for how much they went
    void HandleItemChangedMsgs(int64_t row);  // an asset can be sold only once

  protected:
    // The last fields below the lines. They are the form's from then on.
    struct Payments {
        FOBinderVoidStar *received, *due, *dueAtHome;
    };
    int32_t InitFooter(TevraTableTag* table, int16_t footer, const Payments& payments);
    CSalesItemTarget* GetSalesLine(int64_t row) const;  // null: no line there yet

    void AddLineFormats();
    virtual void HideUnusedColumns();
    void ShowButtonsOfCells(TevraTableTag* table, CSalesItemTarget& line);  // for its price and its stock
    bool AreNumbersValid(CSalesItemTarget& line);                           // serial or lot numbers
    void CheckAllQuantities();

    bool LoadNavBar(CKXNavBar* bar, int16_t resource);
    static void EnableMenuItems(SetMenuStateTag* state, std::initializer_list<int32_t> ofContextMenu);
    bool PrintAs(CFormStyle& style, PrintKind kind, bool preview);

    static constexpr size_t kStripContextSize = 512;
    void ShowStrip();
    void PutStripContext(char* text, const Util::TString& own);  // before that of every form
    static std::string PaymentsStatusText();
    Util::TString GetStateForStrip();
    bool MayBeSent();

    static bool IsAccountChangedOrGone(const CNotifyDataEdListElementForUI& data);
    bool HasCustomerOtherCurrency(const CNotifyDataEdListElementForUI& data) const;
    static constexpr int64_t kTipAboutCards = 1062;
    RECT OnScreen(const RECT& inside) const;

  private:
    void SubscribeToSale(bool on);
    void ShowPendingInMenu(HMENU menu);

    void AddTaxFilters();
    BalType GetTaxRate() const;  // 0 % without a tax item
    int CountTaxesOnLines() const;
    void TellTaxedTwice() const;  // if it is
    bool TellOtherTaxCode(int64_t row, int16_t column);

    CCurrency GetCurrency(bool home) const;

    struct PriceRow;
    PriceRow GetPriceRow(const CSalesItemTarget& line, int16_t entry) const;
    bool HasPriceOfLevel(const CSalesItemTarget& line) const;
    static bool TakesPriceLevels(const CItem& item);
    int32_t GetPriceHint(const CItem& item) const;

    bool AgreesWithItem(const CSalesItemTarget& line) const;
    bool IsFixedAssetInfoUpdateNeeded() const;
    void TryToAutoUpdateFixedAssetItems() const;
    std::map<int32_t, Util::TString> FindFixedAssetExceptions() const;  // names by record number
    void KeepAssetPrice(CSalesItemTarget& line) const;

    std::unique_ptr<SalesTxnUIReimbAccntChanged> m_reimbAccntSubscriber;
    bool m_hadPriceLevel = false;  // the customer before, as far as the lines were checked for it
};
