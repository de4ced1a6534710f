#pragma once
// The base of every tab that pays money out or records what is owed: bills, checks, card charges, bill
// payments, paychecks, tax payments. It has the header that they share, the tables of expense lines and of
// intercompany lines with their totals, and asks its online-banking helper before it locks or closes.
//
// A family gives it a layout with those of the objects in purchaseobjects.h that it needs; the layout's
// anchors do the resizing.
//
//   int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kLayout); }
//   FieldEntry BindObject(int16_t id) override;     its own objects, else the base's

#include <array>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/transactionsubform.h"
#include "src/framework/freerows.h"
#include "src/purchases/delayedrowredraw.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchaseolb.h"

class CustomFieldComboBox;
class PrefsTag;

class CPurchaseTransactionEditForm : public CTransactionSubForm, public HasFreeRows {
  public:
    CPurchaseTransactionEditForm(CTransactionForm* stack, CTransaction* transaction);
    ~CPurchaseTransactionEditForm() override;

    CPurchaseTransactionEditFormOLB* GetOLBHelper() const { return m_online.get(); }
    void SetOLBHelper(CPurchaseTransactionEditFormOLB* helper) { m_online.reset(helper); }  // takes it over

    // --- Its own objects: another tab of the window may have some with the same ids ---
    FormMgrTag* GetOwnManager() const { return m_manager ? m_manager : GetFormMgr(); }
    FormObjTag* OwnObject(int16_t id) const;
    TevraTableTag* OwnTable(int16_t id) const;
    void ShowObjects(std::initializer_list<int16_t> ids, bool show = true) const;
    void HideObjects(std::initializer_list<int16_t> ids) const { ShowObjects(ids, false); }
    void EnableObjects(std::initializer_list<int16_t> ids, bool enable = true) const;
    void SetObjectTitle(int16_t id, const char* title) const;
    CTransactionForm* GetStackForm() const { return m_stack; }
    int16_t GetRibbonWPFContainerID() override { return m_stack->GetRibbonWPFContainerID(); }

    // --- Its life (purchaseeditform.cpp) ---
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    virtual void InitForm();  // after every load
    int64_t OnRefresh() override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    void OnDestroy() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    int16_t OnGetFirstObj() override;
    virtual bool StartsAtPayee() const;  // else at the account
    void OnDataChanged(int16_t objId) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    bool OnLock() override;
    void OnUnlock() override;
    MenuInfo* OnGetContextMenu(int16_t objId) override { return m_stack->OnGetContextMenu(objId); }
    bool OnDoMenuCommand(int16_t command) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnTransactionPrinted() override;

    // --- What the program tells ---
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    virtual bool EdListElementChanged(const CNotifyDataEdListElementForUI* data);  // true: dealt with
    virtual bool EdListElementDeleted(const CNotifyDataEdListElementForUI* data);
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;
    void OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged* data) override;
    void OnNotifyAccountColorChanged(const CNotifyDataAccntColorChanged* data) override;
    void OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) override;

    // --- The header (purchaseheader.cpp) ---
    virtual void OnAccountChanged();
    virtual void OnToPrintChanged();
    virtual void OnDocNumChanged() { SetDocField(); }
    virtual void SetDocField();  // the number, or "To Print" in its place
    virtual void DisplayPayToTheOrderOfName();
    virtual void DisplayAmountInWords();
    void ShowCurrencyAsOnPaper();  // around a check's amount; of several, the one it has stands in the box
    virtual void DisplayAccountBalance();
    virtual void DisplayBitmaps() {}
    virtual void SetAccountObjColor() { SetFormObjColorToAccountColor(PurchaseObject::kAccountFrame); }
    virtual void SetClassField(const PrefsTag* after = nullptr, const PrefsTag* before = nullptr);
    virtual void SetupOrderButton();
    void AddCurrencyAccountFilter(int16_t objId);  // the home currency's accounts, and the transaction's
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) override;

    // --- Tabs and their totals ---
    virtual int16_t GetTabSetObjID() { return PurchaseObject::kTabs; }
    virtual int16_t GetExpenseTabID() { return PurchaseObject::kExpenseTab; }
    virtual int16_t GetExpenseTableObjID() { return PurchaseObject::kExpenses; }
    int16_t GetItemTabID() { return PurchaseObject::kItemTab; }
    int16_t GetMultiEntityTabID() { return PurchaseObject::kEntityTab; }
    int16_t GetActiveTabID();  // 0 without a tab set
    void ActivateLinesTab(int16_t tab);
    virtual void DisplayTotals();
    void SetTabTotal(int16_t tab, const BalType& total, bool signTurned);

    // --- The tables of lines (purchasetables.cpp) ---
    int16_t GetTableObjID() override { return kExpenseColumns; }
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    int32_t OnTableGetStrings(TevraTableTag* table, void* buffer, int64_t row) override;
    int64_t OnTableGetItemCount(TevraTableTag* table) override;
    int32_t OnTableGetNumToDel(TevraTableTag*, int64_t) override { return 1; }
    void OnTableGetHideMask(TevraTableTag* table, uint64_t* mask) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool IsRowFree(const TevraTableTag* table, int64_t row) const override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    bool OnTableGetFieldCurrencyInfo(TevraTableTag*, int16_t column, int32_t& recNum) override {
        return OnGetFieldCurrencyInfo(column, recNum);
    }
    bool OnTableGetHighlightLineFlag(TevraTableTag*, int32_t, int32_t) override { return false; }
    virtual void OnTargetAmountChanged(CTarget* = nullptr) { DisplayTotals(); }
    virtual void OnTargetFieldChanged(CTarget* line);
    virtual void OnTableAccountChanged(TevraTableTag* table, int64_t row);
    HRESULT ConfirmAccountChoice(const CAccnt& account);  // asks about an unusual one

    // --- The amount and the lines (purchasebalancing.cpp) ---
    // What the amount leaves goes into the last expense line, if that is blank; with `evenSingle` also into
    // the only one.
    virtual HRESULT Balance(bool evenSingle);

    // --- Which columns they show (purchasecolumns.cpp) ---
    // What the company has and the user wants; both sets of preferences after a change of them, else null.
    virtual void SetTableColumns(const PrefsTag* after = nullptr, const PrefsTag* before = nullptr,
                                 bool redraw = true);
    virtual bool IsColumnAvailable(int16_t column, bool isExpenseTable);
    void RunCustomizeColumnsDialog(TevraTableTag* table);

    // --- Intercompany bills and checks (purchaseentities.cpp) ---
    bool TakesEntityLines() const;  // the company is in a group, and this is a bill or a check
    bool GetMultiEntityEnabled() const;
    void SetMultiEntityEnabled(bool on);
    void UpdateMultiEntityTabTotal();
    void ShowOrHideMultiEntityStamp(bool show);
    void UpdateMultiEntityStampStatus();
    void ShowMultiEntityHelpDialog();
    void EnableOrDisableButtonsNotForMultiEntity(bool isOn);
    virtual void ResetMultiEntityOnOpened() {}
    const Util::TString& GetStampStatusText() const { return m_stampStatus; }
    FOBinderVoidStar* TextFieldBinder();  // shows that text

  protected:
    int64_t BindLayout(SubFormTag* subForm, int16_t layout);
    virtual FieldEntry BindObject(int16_t id);

    // --- What the tables have in common: each is a table of lines of one group ---
    struct LineTable {
        int16_t billable, firstCustomField;  // columns; -1: it has none
        int32_t (*count)(const CTransaction&);
        CTarget* (*lineAt)(const CTransaction&, int32_t row);
        int32_t (*rowOf)(const CTransaction&, const CTarget*);
        HRESULT (*insert)(CTransaction&, int32_t row);
        HRESULT (*remove)(CTransaction&, int32_t row, int32_t count);
    };
    enum TableKind { kExpenseTable, kItemTable, kEntityTable, kLiabilityTable, kOtherTable };
    static TableKind KindOfTable(const TevraTableTag* table);
    static const LineTable& LinesOf(TableKind kind);
    TevraTableTag* TableOf(TableKind kind);  // null: the layout has none
    CTarget* LineOf(const TevraTableTag* table, int64_t row) const;
    virtual ComboBox* GetComboBox(TableKind kind, int16_t column);  // null: its cell has none
    void ApplySavedColumnLayout(TevraTableTag* table);
    template <TableKind kind>
    void OnTargetsInserted(int32_t first, int32_t count) {
        FollowRows(kind, true, first, count);
    }
    template <TableKind kind>
    void OnTargetsDeleted(int32_t first, int32_t count) {
        FollowRows(kind, false, first, count);
    }
    bool IsFollowingRows() const { return m_changesRows; }  // the transaction has made the change already

    BalType CalculateBalanceAmount(const CTarget* last) const;  // what all other lines leave
    bool OffersTime() const;                                    // the payee can be paid for recorded time
    static void TellNotForMultiEntity();                        // that a command is not for such transactions
    virtual void WatchTransaction(bool on);  // its callbacks, from OnInitSubForm to OnDestroy

    bool m_isRecalculating = false;  // the form itself is changing amounts
    bool m_skipsMultiEntityReset = false;

    // The line and its tax together take what a typed amount leaves, also when its tax code changes later.
    void TakeRest(CTarget& line);
    void KeepRest(const CTarget* changed = nullptr);  // null: all lines have other codes now
    BalType m_offeredRest;

  private:
    void FollowRows(TableKind kind, bool inserted, int32_t first, int32_t count);
    void WatchLines(bool on);
    void OfferPayLiabilities(const CAccnt& account);
    bool DoTableCommand(int16_t command);
    std::vector<int16_t> GetOfferedColumns(TevraTableTag* table);
    FOListCustomizeColsType SetupAvailableColumns(TevraTableTag* table);  // as the dialog lists them
    bool IsRowReimbursable(const TevraTableTag* table, int64_t row) const;
    bool CanBalance(bool evenSingle) const;

    CTransactionForm* const m_stack;
    FormMgrTag* m_manager = nullptr;
    std::unique_ptr<CPurchaseTransactionEditFormOLB> m_online;
    std::array<std::unique_ptr<CustomFieldComboBox>, kCustomItemFields> m_customFields;
    std::unique_ptr<ComboBox> m_companies;
    Util::TString m_stampStatus;
    int64_t m_lastBoundRow = -1;
    bool m_isWatching = false;
    bool m_holdsProposedName = false;  // as the window was opened with it; nothing was changed since
    bool m_changesRows = false;        // table and transaction are being brought in step: no echo
};

// Sets a flag for as long as it lives.
class RaisedFlag {
  public:
    explicit RaisedFlag(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
    RaisedFlag(const RaisedFlag&) = delete;
    RaisedFlag& operator=(const RaisedFlag&) = delete;
    ~RaisedFlag() { m_flag = m_before; }

  private:
    bool& m_flag;
    const bool m_before;
};
