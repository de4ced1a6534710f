#pragma once
// A window like that of a bill, for the tests of what every transaction window does: header, expenses, items,
// footer, strip of commands. It opens on the road of the real ones, so that User and play scripts use it as a
// person uses those, and shows any kind of transaction with items: those that sell store their lines
// negative. Objects and columns have the numbers of the real purchase windows.
//
// Tests begin with billtest.h.

#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/transactionform.h"

// What the window shows: a purchase, or by its view a sale, with nothing of its own.
class BillTransaction : public CPurchaseTransaction {
  public:
    explicit BillTransaction(TEditTag* edit) : CPurchaseTransaction(edit) {}

  protected:
    bool SellsItems() const override;
    int32_t GetLineSign() const override;
    HRESULT ValidateItem(const CItem& item) const override;
    void FitTaxLines() override {
        if (!SellsItems()) CPurchaseTransaction::FitTaxLines();
    }
};

class BillForm : public CTransactionForm, private PropertyOwner {
  public:
    enum Object : int16_t {
        kVendor = 10,
        kDate = 11,
        kNumber = 12,
        kAmount = 13,
        kMemo = 14,
        kAccount = 15,
        kExpenses = 318,
        kExpensesTab = 339,
        kItemsTab = 340,
        kItems = 344,
        kTabs = 349,
        kRibbon = 90,
    };
    enum ItemColumn : int16_t {
        kItem = 0,
        kDescription = 1,
        kQuantity = 2,
        kOrdered = 3,
        kUnit = 5,
        kCost = 6,
        kLineAmount = 7,
        kSite = 8,
        kBin = 9,
        kCustomer = 11,
        kBillable = 12,
        kClass = 13,
        kSerialNumbers = 15,
        kFirstCustomField = 34,  // and the one after it
        kExpirationDate = 48,
    };

    // From now on these kinds open in this window.
    static void Serve(const std::vector<TViewType>& views);
    static void StopServing();  // after the program has ended: each has its own class again
    // One more window, also of a transaction that another one shows. 0: a new transaction.
    static BillForm* OpenAnother(uint32_t recNum, TViewType view = TVIEW_BILL);
    static BillForm* Front();  // null: the front window is another one

    // What was answered when a lot stood on two lines.
    UserActionOnDuplicateLotOrSNPopup GetChosen() const { return m_chosen; }
    BillTransaction* GetBill() const { return static_cast<BillTransaction*>(GetTransaction()); }
    TevraTableTag* GetItems() const { return GetTableHandle(kItems); }
    TevraTableTag* GetExpenses() const { return GetTableHandle(kExpenses); }

    explicit BillForm(BillTransaction* bill) : CTransactionForm(bill) {}
    bool OnCreate(FormWinTag* window, int64_t data) override;
    void OnDestroy() override;
    FormCloseActionType OnClose() override;  // it is kept hidden, as those of bills are
    bool OnGetData() override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    int16_t GetRibbonWPFContainerID() override { return kRibbon; }
    int16_t GetTableObjID() override { return kItems; }

    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    int64_t OnTableGetItemCount(TevraTableTag* table) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    int32_t OnTableGetNumToDel(TevraTableTag* table, int64_t row) override;
    int32_t WhichCustomFieldIsThisTableColumn(int16_t column) override;
    bool OnTableIsRowEmpty(TevraTableTag* table, int64_t row) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    bool OnTableFooterGetOffsets(TevraTableTag* table, int16_t fields) override;

  private:
    friend class BillView;
    static BillForm* OpenWith(TEditTag* edit, uint32_t recNum, TViewType view);
    std::vector<FieldEntry> Fields();
    void Watch(bool on);

    static int64_t ItemTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    bool IsItems(const TevraTableTag* table) const { return table->object->id == kItems; }
    void ItemsInserted(int32_t row, int32_t count) { Follow(GetItems(), &TableInsertRows, row, count); }
    void ItemsDeleted(int32_t row, int32_t count) { Follow(GetItems(), &TableDeleteRows, row, count); }
    void ExpensesInserted(int32_t row, int32_t count) { Follow(GetExpenses(), &TableInsertRows, row, count); }
    void ExpensesDeleted(int32_t row, int32_t count) { Follow(GetExpenses(), &TableDeleteRows, row, count); }
    using ChangeRows = bool (*)(TevraTableTag* table, int64_t row, int32_t count, int redraw);
    void Follow(TevraTableTag* table, ChangeRows change, int32_t row, int32_t count);
    void AmountTyped() { GetBill()->SetIsAutoCalculateAmount(false); }
    void LineAmountChanged(CTarget*) { Tell("GetItemTotal"); }
    void LineFieldChanged(CTarget* line);

    SHOWN_PROPERTY(BalType, GetItemTotal, AdviseItemTotal, UnadviseItemTotal, ItemTotalBinder);

    UserActionOnDuplicateLotOrSNPopup m_chosen = kNothingChosen;
    bool m_isFollowing = false;  // rows come or go because the transaction's lines did
};
