#pragma once
// The sales order window: what a customer wants, how much of it he has been billed for, and what was bought
// for it.

#include "host/documents/postingmodel/salesorder.h"
#include "host/screen/commandshell/command.h"
#include "src/sales/salestabrix.h"

HWND EditSalesOrder(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

extern bool g_bSalesOrderFromEstimate;  // the order that opens next was filled from an estimate

class CSalesOrderUI : public CSalesTxnUI {
  public:
    explicit CSalesOrderUI(CSalesOrder* order) : CSalesTxnUI(order) {}

    CSalesOrder& Order() const { return static_cast<CSalesOrder&>(Sale()); }
    int32_t GetRectResID(bool) override { return 30000; }
    int16_t GetRibbonWPFContainerID() override { return 726; }
    int16_t GetStyleID() override { return 30060; }
    int16_t GetShipToComboBoxId() override { return 30081; }
    int16_t GetShipToLabelID() override { return 0; }
    int16_t GetShipToID(int32_t) override { return 0; }
    int16_t GetSerialOrLotColumnObjID() override { return 29; }
    int16_t GetBackorderColumnObjID() const override { return 16; }
    int16_t GetInvoicedQtyColumnObjID() const { return 14; }
    int16_t GetItemPONumberColumnObjID() const { return 35; }
    bool AllowAddExistingMultipleItems() override { return true; }
    bool NeedsItemHistNotificationHandler() override { return false; }
    bool NeedsReimbAccntNotificationHandler() override { return false; }
    FieldEntry GetOwnField(int16_t objId) override;

    // --- Its life, and what happens in it (salesorder.cpp) ---
    using CSalesTxnUI::OnCreate;
    bool OnCreate() override;
    void OnDestroy() override;
    FormCloseActionType OnClose() override;
    void OnWinActivate(bool active) override;
    bool OnGetData() override;
    bool OnIsEditable(uint8_t* unused = nullptr) override;
    void OnDataChanged(int16_t objId) override;
    void OnTransChanged(const CNotifyDataTransChanged* data) override;
    int32_t OnUndo() override;
    void OnMarkPending() override {}  // it posts nothing anyway
    void OnReimbExpense() override {}

    // --- What it shows ---
    using CSalesTxnUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    void UpdateStatusBitmap() override {}
    void DisplaySOStatus(bool refreshTable);
    void AddObjectFormats() override;
    void Getpreferenceforforms(char* text) override;

    // --- Its line table ---
    StyleTableData* AllocTableBuffer() override;
    CItemTarget* AllocDummyTarget(TargType* line) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void EnableDisableColumns(TevraTableTag* table, int64_t row) override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    void SetupTableFooterFields() override;

    // --- What is done with it (salesordercommands.cpp) ---
    static int32_t InitializeModule();
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void CreateInvoiceFromSalesOrder();
    void CreatePurchaseOrderFromSalesOrder();
    void OnPrintPackingSlip() override { PrintForWarehouse(kPrintoutPackingSlip); }
    void OnPrintPickList() { PrintForWarehouse(kPrintoutPickList); }
    void OnPrintSortedPickList();
    bool ForceSaveOnPrint() override;
    bool HandlePrintForm(bool preview, TemplatePrintout printout) override;

  private:
    void OnInvoicedStatusChanged() { DisplaySOStatus(true); }
    bool IsInOpenWindow(TViewType view, LinkTypeType link) const;
    void HideUnusedColumns() override;
    void ShowColumn(int16_t column, bool isShown, int32_t titleField = 0);
    bool CanShowBackorderColumn() const;
    void GetSOLevelPickedStatus();
    void HideSOLevelPickedStatus();
    void ShowPrepaymentFields();

    bool MayCreateFromIt(int16_t launch, int16_t feature);
    bool SaveForCreating();
    void PrintForWarehouse(TemplatePrintout printout);

    bool m_isPrintingForWarehouse = false;
};

// The program's own command for received payments, told which order is paid in advance.
class ReceivePaymentSOChainCommand : public KXChainCommand {
  public:
    explicit ReceivePaymentSOChainCommand(CSalesOrderUI* form)
        : KXChainCommand("kxw:recvpmts"), m_form(form) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  private:
    int32_t ReceiveForOrder(const CArguments& arguments, const KXCommandMap* map) const;
    // False: the user stays here. `asked`: only the customer is passed on, because nothing is to pay on the
    // order.
    bool HandlePaidandMarkedAsPending(bool* asked) const;
    static void SetupPrePayments();

    CSalesOrderUI* m_form;  // in whose window's map it stands
};
