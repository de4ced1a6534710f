/*
 * Declares the form for an inventory transfer, which reads and changes its lines directly in the
 * transaction that Transfer returns. The framework drives it through the overrides: first creation
 * and loading, then changes, clicks and table events, and finally validation and saving. Besides
 * the transaction it holds the prefill tick, a blank line and two combo boxes, which live as long
 * as the window.
 */
#pragma once
// The window that moves stock from one site, and a bin there, to another.

#include "host/documents/postingmodel/inventorytransfer.h"
#include "host/screen/screenengine/fieldentry.h"
#include "src/edit/tedit.h"
#include "src/framework/transactionform.h"

class CArguments;
// These two classes are only named here, so the destructor has to be defined where their full
// types are known: a unique_ptr can't delete an incomplete type.
class SerialOrLotNumberComboBox;
class UOMQtyComboBox;

class CInventoryTransferForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag* edit, uint32_t recNum);
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);

    explicit CInventoryTransferForm(CInventoryTransfer* transfer);
    ~CInventoryTransferForm() override;

    // --- The window (invtransfer.cpp) ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    int16_t OnGetFirstObj() override { return kDate; }
    bool OnGetData() override;
    int32_t OnUndo() override;
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    bool OnPreLockValidate() override;
    int32_t SaveChangesAndContinueEdit(bool, FormQueryCloseActionType* answer, bool, bool, bool) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    // The notice isn't looked into; all controls are fitted again, whichever preference has
    // changed.
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) override { UpdateFormUIControls(); }
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    int16_t GetItemTableID() override { return kTable; }
    int16_t GetQuantityColumnObjID() override { return kColQuantity; }

    // --- Its lines (transfertable.cpp) ---
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    // Asked of the transaction each time, so there is no second count to keep in step.
    int64_t OnTableGetItemCount(TevraTableTag*) override { return Transfer().GetItemTargetCount(); }
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;
    int16_t OnTableGetSelectionListWidth(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t row, int16_t column,
                                         int16_t* stops) override;

    int32_t OnPrint() override;  // transferprinting.cpp

  private:
    using Line = CInventoryTransferItemTarget;
    // clang-format off
    enum Object : int16_t {
        kDate = 32101, kNumber = 32102, kFromSite = 32103, kToSite = 32104, kMemo = 32106, kClassLabel = 32107,
        kClass = 32108, kTable = 32109, kFindItems = 32110, kPrefill = 32111, kAvailability = 32112,
    };
    // Numbered from 0, so kColumns comes out as the number of columns, 10. A new column has to go
    // before it, and the order must match the table in the layout.
    enum Column : int16_t {
        kColItem, kColDescription, kColOnHand, kColQuantity, kColUnit, kColFromBin, kColToBin, kColNumbers,
        kColClass, kColExpiry, kColumns,
    };
    // clang-format on
    enum AutoPopulateType { kFillNone, kFillFrom, kFillTo };
    class CInventoryTransferTableData;

    // The cast is unchecked. It holds because the constructor takes nothing but a
    // CInventoryTransfer; there must be a transaction when this is called.
    CInventoryTransfer& Transfer() const { return static_cast<CInventoryTransfer&>(*GetTransaction()); }
    TevraTableTag* Table() const { return GetTableHandle(kTable); }
    FieldEntry BindField(const FormObjTag& object);
    void UpdateFormUIControls();
    void UpdateQOHTitle();
    void OnFindItemsBtnClick();
    void OnItemChanged(Line& line);
    void Propose(Line& line);  // a quantity for its item
    void TakeUpExpiry(Line& line);
    void SetRSBDropDown(Line& line, AutoPopulateType fills);
    void Prefill(Line& line) const;

    // A byte and not a bool, because the check field is bound to its address. It must stay above
    // m_didPrefill, which is initialised from it.
    uint8_t m_prefills;
    const bool m_didPrefill;  // when the window opened
    // Declared before the line that is built on it, so it is made earlier and destroyed later.
    const std::unique_ptr<TargType> m_blankContent;
    // Counted by reference, therefore given back with Release in the destructor and not held by a
    // unique_ptr.
    Line* const m_blankLine;
    std::unique_ptr<UOMQtyComboBox> m_unitQuantities;
    std::unique_ptr<SerialOrLotNumberComboBox> m_numbers;
};

constexpr int16_t kTransferTexts = 32151;
bool DoAdjustmentsHaveDates();
