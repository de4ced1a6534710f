#pragma once
// The tabs on which goods are bought: bills, vendor credits, item receipts, checks, card charges and credits.
// Beside the expense lines they have item lines, which may be received against purchase orders, and they keep
// the amount in the header in step with both.

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "src/purchases/purchaseeditform.h"

class CBill;
class SerialOrLotNumberComboBox;
class UOMQtyComboBox;
class UOMTxnComboBox;
struct OrderChoice;

class CPurchaseTransactionItemEditForm : public CPurchaseTransactionEditForm {
  public:
    CPurchaseTransactionItemEditForm(CTransactionForm* stack, CPurchaseTransaction* purchase);
    ~CPurchaseTransactionItemEditForm() override;

    CPurchaseTransaction* GetPurchase() const { return static_cast<CPurchaseTransaction*>(GetTransaction()); }

    // --- Its life (purchaseitemform.cpp) ---
    void InitForm() override;
    int64_t OnRefresh() override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t OnUndo() override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;

    // --- The payee (purchasepayee.cpp) ---
    virtual void OnNameChanged();
    virtual int32_t ShowVendorPurchaseWarnings();  // answers what ShowOpenBillsForVendor did
    virtual int32_t ShowOpenBillsForVendor() { return 0; }
    bool ConfirmLinesWithoutName();  // false: the user wants to name a job first
    virtual bool CheckTime();        // true: the user wants to pay for recorded time
    virtual HRESULT OnTime();

    // --- Tax (purchasetaxfields.cpp) ---
    bool ShouldShowTax() override;
    void SetupTotalTaxFields() override;
    void SetupTaxTotalLabels(FormMgrTag* manager, int32_t maxFields, int32_t taxLines) override;
    FormMgrTag* GetTotalTaxFormMgrHandle() override { return GetOwnManager(); }
    virtual void OnSalesTaxCodeChanged() { UpdateSalesTaxCodes(); }
    void UpdateSalesTaxCodes();
    int16_t GetTaxCodeLabelID() override { return PurchaseObject::kTaxCodeLabel; }
    int16_t GetTaxCodeFieldID() override { return PurchaseObject::kTaxCode; }
    int16_t GetAmntInclTaxFieldID() override { return PurchaseObject::kAmountsIncludeTax; }
    int16_t GetTaxAmountID() override { return PurchaseObject::kTaxAmount; }
    int16_t GetTax1TotalLabelID() override { return PurchaseObject::kTax1Label; }
    int16_t GetTax1NonEditFieldID() override { return PurchaseObject::kTax1; }
    int16_t GetTax1EditableFieldID() override { return PurchaseObject::kTax1; }
    int16_t GetTax2TotalLabelID() override { return PurchaseObject::kTax2Label; }
    int16_t GetTax2NonEditFieldID() override { return PurchaseObject::kTax2; }
    int16_t GetTax2EditableFieldID() override { return PurchaseObject::kTax2; }
    int16_t GetEditTaxButtonObjID() override { return PurchaseObject::kEditTax; }

    // --- The table of items (purchaseitemtable.cpp) ---
    int16_t GetTableObjID() override { return kItemColumns; }
    void SetTableColumns(const PrefsTag* after = nullptr, const PrefsTag* before = nullptr,
                         bool redraw = true) override;
    bool IsColumnAvailable(int16_t column, bool isExpenseTable) override;
    virtual bool IsReceivedColumnAvailable() { return false; }
    virtual void SetupItemTableRow(TevraTableTag* table, int64_t row);  // which of its cells take input
    void DisplayTotals() override;
    int32_t WhichCustomFieldIsThisTableColumn(int16_t column) override;
    void OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    int32_t OnTableGetNumToDel(TevraTableTag* table, int64_t row) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    int16_t OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t row, int16_t column,
                                         int16_t* stops) override;
    bool OnTableGetHighlightLineFlag(TevraTableTag* table, int32_t row, int32_t column) override;
    SerialOrLotNumberComboBox* GetSerialOrLotNumberComboBox();

    // --- Its cells (purchaseitemcells.cpp) ---
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    // Does what the user chose when the lot of that row stands on another one too.
    void DuplicateLotNumErrorResponse(TevraTableTag* table, CItemTarget* line, int64_t row, int32_t answer);
    virtual void AutoFillRSBSite(BinMap bins, CItemTarget* line);

    // --- Receiving (purchasereceiving.cpp) ---
    bool CanReceiveAgainstPOs() const { return GetPurchase()->HasPurchaseOrderLinks(); }
    bool IsSelectingPurchases() const { return m_bSelectingPurchases; }
    virtual HRESULT OnSelectPO();
    virtual HRESULT OnSelectPurchasesFor(TViewType view);
    virtual HRESULT OnReceiveAll();
    virtual HRESULT OnShowPO();
    virtual void SetPurchaseOrderFields(bool redraw = true);
    void ShowPOQuantityColumn(bool show);

    // --- The amount and the lines (purchasebalancing.cpp) ---
    virtual HRESULT OnRecalculate();
    virtual HRESULT OnClearDistribution();
    virtual HRESULT OnActivateTab(int64_t tab);
    virtual void OnAutoFill();

    // --- Switching to intercompany lines and back (purchaseentitytoggle.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    HRESULT OnToggleMultiEntity(bool enable, bool fromUser);
    void ResetMultiEntityOnOpened() override;

  protected:
    FieldEntry BindObject(int16_t id) override;
    ComboBox* GetComboBox(TableKind kind, int16_t column) override;
    void WatchTransaction(bool on) override;
    TevraTableTag* ItemTable() { return TableOf(kItemTable); }
    CPurchaseItemTarget* ItemLine(int64_t row) const {
        return GetPurchase()->GetPurchaseItemTarget(int32_t(row));
    }
    bool IsEnhanced(TViewType view) const;  // it is of that kind, and goods are received and billed apart

    // Of the time that was imported last; a family stores its end with the payee when it saves.
    DateType32 m_timeRangeStart, m_timeRangeEnd;
    int32_t m_payeeOfTime = 0;  // who has worked it
    bool m_bCloseWithoutPrompt = false;  // the window is handed over to another one
    Util::TString m_orderChecksCommand;  // empty: the usual one

  private:
    CBill* BillWithLandedCost() const;  // null: it is no bill, or the company has none
    bool ReceivesGoods() const;         // else it sends them back
    static bool TakesExpirationDates();
    void ShowFirstTab();
    void ShowLineButtons();
    void LeaveRoomForTax(bool leave);
    void ShowMultiEntityOffered();
    void RemoveLinesOf(const CAbstractEdListElement& item);
    void WarnOfEmployee();
    void OfferOpenOrders();

    uint64_t ClosedStockCellsOf(const CItemTarget& line) const;  // a bit for each column
    void SetupOrderCells(TevraTableTag* table, const CPurchaseItemTarget* line);
    void FillCellLists(TevraTableTag* table, CItemTarget* line);
    bool HandleFixedAssetOTM(int64_t row);
    void ConfirmAssetAmount(CItemTarget& line);
    void ProposeBin(CItemTarget& line);
    void NumbersChanged(TevraTableTag* table, int64_t row);
    void TakeUpLotDate(int64_t row);
    DateType32 GetMatchingRowExpirationDate(int64_t row) const;  // of another with its lot; zero: none
    void TakeUpSerialDates(CItemTarget& line);

    bool CanSelectPurchase(bool receiptsToo);  // tells why not
    HRESULT SelectPurchasesFor(TViewType view);
    HRESULT TakeUpSelection(OrderChoice& choice);
    void SetReceiveAllButtonText();
    void SetShowPOButtonTitle(const CPurchaseItemTarget* line);
    void PurchaseOrderUpdate(const CNotifyDataTransChanged* data);

    bool MayClearLandedCost();
    bool MaySwitchOnMultiEntity();
    bool ConfirmMultiEntitySwitch(bool enable);
    void ShowEntityLines(bool show);

    std::unique_ptr<UOMTxnComboBox> m_units;
    std::unique_ptr<UOMQtyComboBox> m_quantityUnits;
    bool m_bSelectingPurchases = false;  // the selection is changing the vendor
    bool m_bReceiveAllOn = false;
    bool m_leavesRoomForTax = false;
};
