#pragma once
// The window that adjusts quantity and value on hand, and serial or lot numbers. Its table edits rows of its
// own (adjustrow.h), which a save turns into the lines of the adjustment.
//
//   itemupd.cpp         opening, loading, what each type of adjustment shows, what the program tells
//   adjusttable.cpp     the rows and their cells
//   adjustnumbers.cpp   serial numbers, lots and expiry dates; the buttons that reset all rows
//   adjustsaving.cpp    from rows to lines
//   olderadjust.cpp     the older window, with a row for every item

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/transactionform.h"
#include "src/inventory/adjustrow.h"

class CArguments;
class CTransactionFormItemHistoryChanged;
class Proposal;
class SerialOrLotNumberComboBox;

HWND EditItemAdj(TEditTag* edit, uint32_t recNum);  // the older window

class CInventoryAdjustForm : public CTransactionForm {
  public:
    static HRESULT InitializeModule();
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);
    static HWND Create(TEditTag* edit, uint32_t recNum);
    // Fills a new window with the counts that the arguments give for one site; other than 0: it is of no use.
    static HRESULT OnInitFillFormData(HWND window, CArguments& arguments, int32_t site);

    explicit CInventoryAdjustForm(CInventoryAdjust* adjustment);
    ~CInventoryAdjustForm() override;

    // --- The window (itemupd.cpp) ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    bool OnGetData() override;
    int32_t OnUndo() override;
    int16_t OnGetFirstObj() override { return kDate; }
    bool OnIsEditable(uint8_t* unused) override;
    bool OnIsFormDirty() override;
    virtual bool HasUnsavedItems() const;  // that the user chose, if only without a figure yet
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    int32_t OnSaveBeforeAttaching() override;
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;
    int64_t OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;

    void OnAddNotification() override;
    void OnRemoveNotification() override;
    void OnNotifyItemHistoryChanged(const CNotifyDataItemHistTargChanged* data) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    bool OnIsMultiUserRefreshable() override { return true; }
    void OnMultiUserRefresh() override;

    int32_t OnBarcodeReceived(FormWinTag* window, const char* text) override;  // adjusttable.cpp

    // --- Its table (adjusttable.cpp) ---
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    int64_t OnTableGetItemCount(TevraTableTag*) override { return int64_t(m_tableRows.size()); }
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableAddRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;
    int16_t OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t row, int16_t column,
                                         int16_t* stops) override;

    // --- Saving (adjustsaving.cpp) ---
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;

  protected:
    using Row = CInventoryAdjustTableData;
    // clang-format off
    enum Object : int16_t {
        kTable = 103, kType = 1631, kDate = 12801, kAccount = 12802, kClassLabel = 12805, kClass = 12806,
        kTotal = 12808, kNameLabel = 12811, kName = 12812, kSite = 12816, kSiteLabel = 12817,
        kAllSitesTitle = 12822, kQuantityAfter = 12823, kCostAfter = 12824, kValueAfter = 12825,
        kSiteTitle = 12826, kSiteQuantityAfter = 12827, kSiteCostAfter = 12828, kSiteValueAfter = 12829,
        kCount = 12831, kFindItems = 12833, kAccountLabel = 12835, kResetQuantities = 12836,
        kResetNumbers = 12837, kOnlyNumbers = 12838,
    };
    enum Column : int16_t {
        kColItem = 1, kColDescription = 2, kColUnit = 3, kColOnHandThere = 6, kColOnHand = 7,
        kColNewQuantity = 8, kColQtyDifference = 9, kColValue = 10, kColNewValue = 11,
        kColValueDifference = 12, kColNumbers = 13, kColRemove = 14, kColAdd = 15, kColLotCount = 16,
        kColCountAdjustment = 17, kColNewCount = 18, kColBin = 19, kColClass = 20, kColExpiry = 21,
    };
    // clang-format on
    static constexpr HRESULT kErrItemOnOtherRow = HRESULT(0x80041668), kErrLotBelowZero = HRESULT(0x80041690),
                             kErrLotOnOtherRow = HRESULT(0x80041691), kErrTypeFixed = HRESULT(0x80041685);
    static constexpr char kLastAccount[] = "ITEMADJ_LASTACCOUNT";

    static HWND Show(std::unique_ptr<CInventoryAdjustForm> form, int16_t layout, uint32_t recNum);
    virtual FieldEntry BindField(const FormObjTag& object);
    virtual void InitData();  // the rows, from the lines
    virtual void ShowColumns();
    void ItemAdjSetFormSpecifics();
    void UpdateTableQuantities();  // after a change of the header
    void FollowOthers();           // who have changed the stock

    CInventoryAdjust& Adjustment() const { return static_cast<CInventoryAdjust&>(*GetTransaction()); }
    AdjustmentHeader Header() const;
    TevraTableTag* Table() const { return GetTableHandle(kTable); }
    bool IsStored() const { return Adjustment().GetEditState() != kEditNew; }
    Row* RowAt(int64_t row) const;  // null: there is none
    Row& CreateTableRowItem(const CItem& item);
    void ShowRows();

    std::vector<std::shared_ptr<Row>> m_tableRows;
    int32_t m_adjustmentType = kAdjustQuantity;

  private:
    class Cells;

    // itemupd.cpp
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    void InitFormData();
    void PresetHeader();
    static bool IsOfUsualCounts(const CAccnt& account);  // the next one proposes it
    int32_t TypeOfLines() const;
    void OfferTypes();
    void ShowHeaderFields();
    void UpdateQOHTitle();
    void SetRSBColumn();
    void PutSiteAside();
    const int32_t& GetAdjustmentType() const { return m_adjustmentType; }
    HRESULT ValidateAdjustmentType(const int32_t& type) const;
    HRESULT SetAdjustmentType(const int32_t& type, CBFunctor0 except = CBFunctor0());
    void OnSiteChanged();
    void OnFindItems();
    HRESULT FillCounts(const Util::TString& json);
    bool AreNumbersSwitchedOff() const;

    // adjusttable.cpp
    HRESULT ValidateItem(const Row& row, const CItem& item) const;
    HRESULT ValidateRSB(const Row& row, const CSite& bin) const;
    HRESULT ValidateNewValue(const Row& row, const BalType& value) const;
    HRESULT ValidateValueDifference(const Row& row, const BalType& difference) const;
    bool IsItemInTxn(const CItem& item, const CSite& bin, const Row* except) const;
    int64_t RowOfItem(const CItem& item) const;  // -1: it has none
    void EnterItem(const CItem& item);
    void PutItem(Row& row, const CItem& item);
    void SetRSBDropDown(Row& row, bool fillsBin);
    void DeleteTableTrailingBlankLines();
    void CarryDown();
    void ShowTotals();
    void UpdateItemSiteInfoBox();
    void DisplaySiteLabel();

    // adjustnumbers.cpp
    HRESULT ValidateNumbers(const Row& row, const Util::TString& numbers) const;
    HRESULT ValidateSerialOrLotNumber(const Row& row, const Util::TString& numbers);
    HRESULT ValidateRemoveSerialNumbers(const Row& row, const Util::TString& numbers);
    HRESULT ValidateCountAdjustment(const Row& row, const BalType& change) const;
    HRESULT ValidateNewCount(const Row& row, const BalType& count) const;
    HRESULT VerifyNoDupLotNumber(const Row& row, const Util::TString& lot, const CItem& item,
                                 const CSite& bin) const;
    SerialOrLotNumberComboBox* ComboOf(int16_t column);
    void SetSerialOrLotNumberComboBox(Row* row);
    bool IsStoredAsIs(const Row& row) const;
    bool IsSerialOrLotCheckDue(const Row& row) const;
    bool CheckNumbers(Row& row);
    bool CheckSerialAdjustment(Row& row);
    bool InSerialNumberValidation(const Row& row, bool isMandatory);
    bool CheckLotAdjustment(Row& row);
    bool SerialOrLotNumberCheck(Row& row);
    bool IsMeantForOneLot(const Row& row) const;
    bool CheckExpiry(Row& row);
    void OnKeyUp();
    void SetExpDate(Row& row, int16_t column);
    void SettleExpiry(Row& row);
    static bool IsNegativeInventoryEnabledInSORVEL();
    void HideUnhideResetButton();
    void EnableResetButton();
    void DisableResetButton();
    void OnResetClicked();
    Util::TString GetAvailableSerialOrLotNumbersForThisItem(const CItem& item) const;
    void ResetQtyOrSN();
    void ResetLotNumber();

    // adjustsaving.cpp
    bool ConfirmChangedStock();
    Proposal ProposalOfConfirmed() const;
    void TakeUpWhatLayInNoBin();
    bool PreLockBuildTransaction();
    HRESULT WriteLine(Row& row, const char*& failedField);
    void DropUnusedLines();
    bool PreLockValidateForm();
    bool ValidateHeader();
    bool ValidateRows();

    const bool m_isMultiSite;
    bool m_doNotUpdate = false;    // it is saving: what it hears of is its own doing
    CSite m_origSite;              // put aside while only the value is adjusted
    CAccnt m_accountOfQuantities;  // put aside while numbers are adjusted
    BalType m_total, m_count;
    // Of the item on the current row
    BalType m_qohAfterAdj, m_averageCost, m_valAfterAdj, m_siteQohAfterAdj, m_siteValAfterAdj;
    std::unique_ptr<PickListTag> m_types;
    std::map<int16_t, std::unique_ptr<SerialOrLotNumberComboBox>> m_combos;  // by column
    std::vector<Row> m_confirmed;  // beside others: rows with the stock that their differences were saved for
    std::unique_ptr<CTransactionFormItemHistoryChanged> m_pItemHistoryHandler;
};
