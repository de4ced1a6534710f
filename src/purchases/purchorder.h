/*
 * Ties the purchase order window to its order: the base form calls the overrides, and they answer
 * with control ids, binders and values read through Order(). The data stays in the order, so a
 * getter shows a change at its next call. The groups below share this one class, from creation and
 * stamps through commands to the line table and its footer. A change of status reaches the stamps
 * through OnPOStatusChanged, and a change of rate reaches the currency fields through
 * OnExchangeRateChanged.
 */
#pragma once
// The purchase order window: what is ordered from a vendor, where it is to go, how much of it has come, and
// whether the rest is still wanted.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/purchaseorder.h"
#include "src/styleforms/cstyleform.h"

HWND EditPurchaseOrder(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

class CPurchOrderUI : public CStyleUI {
  public:
    enum Object : int16_t {
        kVendor = 603,
        kClosedBox = 657,
        kInFullStamp = 658,
        kClosedStamp = 659,
        kDropShipTo = 666,
        kShipToAddresses = 706,
        kSite = 715,
        kStrip = 725,
        kApprovals = 740,
        kCompareHint = 900,
        kApprovalLabel = 903,
    };
    // Columns of the line table, numbered apart from the footer: 15 is kClosed here but kTotal in
    // FooterField, so an id means nothing until it is known which of the two it is for.
    enum Column : int16_t {
        kReceived = 12,
        kClosed = 15,
        kJob = 25,
        kBackordered = 30,
        kReceivedStatus = 32,
        kBarcode = 52,
        kBilled = 54,
    };
    enum FooterField : int16_t { kTotal = 15, kHomeTotal = 16, kRateLabel = 17, kRate = 18 };

    explicit CPurchOrderUI(CPurchaseOrder* order) : CStyleUI(order) {}
    // The cast is unchecked. It holds because the constructor takes nothing but a CPurchaseOrder,
    // and the getters below that go through Order() rely on it.
    CPurchaseOrder& Order() const { return static_cast<CPurchaseOrder&>(*GetTransaction()); }

    int32_t GetRectResID(bool) override { return 2600; }
    int16_t GetStyleID() override { return 696; }
    int16_t GetRibbonWPFContainerID() override { return kStrip; }
    int16_t GetReceivedStatusColumnObjID() override { return kReceivedStatus; }
    // This answer and the id after it belong together: one says that the form has such a box, the
    // other where it is. The same goes for the pair about the site.
    bool FormHasShipToComboBoxUI() override { return true; }
    int16_t GetShipToComboBoxId() override { return kShipToAddresses; }
    bool FormHasInventorySiteDropDownUI() override { return true; }
    int16_t GetInventorySiteDropDownId() override { return kSite; }
    const CName* GetShipToName() override { return Order().GetShipToName(); }
    CName* GetShipToWritableName() override { return Order().GetWritableShipToName(); }
    CFormStyle* GetFormStyle() override { return Order().GetFormStyle(); }
    const CCustomStyle& GetCustomStyle() override { return Order().GetCustomStyle(); }

    // --- Its life, its header and its stamps (purchorder.cpp) ---
    FieldEntry GetOwnField(int16_t objId) override;
    using CStyleUI::OnCreate;
    bool OnCreate() override;
    void OnDestroy() override;
    bool OnGetData() override;
    int32_t OnUndo() override;
    void OnDataChanged(int16_t objId) override;
    bool OnDatePickDateClicked(int16_t objId, DateType32* date) override;
    bool HandleValidateReturn(HRESULT code) override;
    bool HandlePromptForClasses() override;
    void SetCustomStyle(const CCustomStyle& style) override;
    using CStyleUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    // Virtual, so that a derived window can do more when the status changes. Here it only brings
    // the stamps up to date, with refreshTable set.
    virtual void OnPOStatusChanged() { UpdateStatusStamps(true); }
    void UpdateStatusStamps(bool refreshTable);
    void GetPOLevelApprovalStatus();

    // --- Commands, menus, printing and sending (purchordercommands.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    int32_t OnPrint() override;
    using CStyleUI::OnPreviewPrint;
    void OnPreviewPrint(bool preview) override;
    void ShowErrorMsgForSendRequirements(HRESULT code) override;

    // --- Its lines and their totals (purchordertable.cpp) ---
    StyleTableData* AllocTableBuffer() override;
    // Makes a CPOItemTarget rather than a plain CItemTarget, because POTableData casts its line to
    // that type without a check. The caller gets a raw pointer from new.
    CItemTarget* AllocDummyTarget(TargType* line) override { return new CPOItemTarget(nullptr, line); }
    void AddObjectFormats() override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    int32_t OnTableGetFormattingInfo(TevraTableTag* table, int64_t row, int16_t column) override;
    int32_t GetAutoFillRSB(int32_t item, int32_t site, std::unordered_map<int32_t, BalType>& bins) override;
    bool AllowAddExistingMultipleItems() override { return true; }
    bool MaybeAddExistingMultipleItems() override;
    virtual bool HasItemBeenUsed(const CItem& item);
    bool ShouldShowTax() override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    void SetupTableFooterFields() override;
    virtual void RefreshHomeTotal();

    // --- In the vendor's currency ---
    void SetupMultiCurrencyFields() override;
    virtual void OnExchangeRateChanged();
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& currency) override;

  private:
    void SubscribeToOrder(bool on);
    void ShowApprovalsPanel(bool isOpen);
    void ProposeBins();
    void ShowProgressColumns();
    bool HasBackorders() const;
    // An order whose currency is not valid gets the home currency, so callers need no case of
    // their own for it.
    CCurrency CurrencyOfField(int16_t field) const;
};
