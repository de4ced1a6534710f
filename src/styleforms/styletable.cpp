// The line table of the template forms: which rows there are, and what follows when a cell was changed.

#include <algorithm>

#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/documents/templatedesigns/formnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/customizecolumns.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/deletegroup.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styletabledata.h"

using namespace KxEnumerations;

namespace {

// One message of the table, unpacked for the rows below. What w and l hold depends on the message:
// when a row is bound, w is the row number and l the buffer, but when a buffer is freed, w is the
// buffer. The cell messages carry no row of their own and take the current one from row.
struct TableMessage {
    CStyleUI& form;
    TevraTableTag* table;
    int64_t w, l;
    int64_t row;  // the current one
};
using T = TableMessage&;

// The word has to be read as the base class first, since that is the pointer NewBuffer put into
// it; going straight to StyleTableData would be wrong as soon as the two addresses differ.
StyleTableData* Buffer(int64_t word) {
    return static_cast<StyleTableData*>(To<CTransactionTableData>(word));
}
// Binding without a transaction gives the fresh buffer binders to the form's dummy line, so its
// cells can be asked before any row was bound to it.
int64_t NewBuffer(CStyleUI& form) {
    StyleTableData* buffer = form.AllocTableBuffer();
    buffer->AllocateBinders(nullptr, 0);
    return reinterpret_cast<int64_t>(static_cast<CTransactionTableData*>(buffer));
}
// The flag is cleared at each binding because the same buffer serves one row after the other; only
// OnTableDataChanged sets it.
void BindRow(const TableMessage& m) {
    Buffer(m.l)->AllocateBinders(m.form.GetTransaction(), m.w);
    Buffer(m.l)->isChanged = false;
}
// The drop-downs go together with the buffer. Their getters make new ones when they are next asked
// for.
int64_t FreeBuffer(const TableMessage& m) {
    m.form.FreeUnitComboBoxes();
    m.form.FreeSerialOrLotNumberComboBox();
    delete Buffer(m.w);
    return 1;
}

// clang-format off
constexpr EventRow<TableMessage> kTableMessages[] = {
    {kTableCount,        [](T m) { return m.form.OnTableGetItemCount(m.table); }},
    {kTableDescribe,     [](T m) { return !m.form.OnTableGetOffsets(m.table, int16_t(m.w)); }},
    {kTableNewBuffer,    [](T m) { return NewBuffer(m.form); }},
    {kTableBindRow,      [](T m) { BindRow(m); }},
    {kTableFreeBuffer,   [](T m) { return FreeBuffer(m); }},

    {kTableCellFormat,   [](T m) { return m.form.OnTableGetFormattingInfo(m.table, m.w, int16_t(m.l)); }},
    {kTableIsMatch,      [](T m) { return m.form.OnTableGetHighlightLineFlag(m.table, int32_t(m.w), int32_t(m.l)); }},

    {kTableIsEditable,   [](T m) { return !m.form.OnIsEditable(To<uint8_t>(m.w)); }},
    {kTableAddRow,       [](T m) { return m.form.OnTableInsertRow(m.table, m.w, int32_t(m.l)); }},
    {kTableInsertRows,   [](T m) { return m.form.OnTableInsertRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteRows,   [](T m) { return m.form.OnTableDeleteRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteTogether,[](T m) { return m.form.OnTableGetNumToDel(m.table, m.w); }},
    {kTableEnterRow,     [](T m) { m.form.OnTableActivateRow(m.table, m.w); }},
    {kTableEnterCell,    [](T m) { m.form.OnEnterTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableLeaveCell,    [](T m) { m.form.OnExitTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableCellChanged,  [](T m) { m.form.OnTableDataChanged(m.table, m.row, int16_t(m.l)); }},
    {kTableCellRefused,  [](T m) { m.form.OnTableValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableKey,          [](T m) { m.form.OnTableBeforeKey(m.table, int16_t(m.w), To<KeyEvenInfoTag>(m.l)); }},
    {kTableDropWidth,    [](T m) { return m.form.OnTableGetSelectionListWidth(m.table, m.row, int16_t(m.w)); }},
};
// clang-format on
constexpr EventTable kTable(kTableMessages);

}  // namespace

// A window whose form is not a CStyleUI gets 0 for each message. The current row is read once,
// here, so a handler works with the row that was current when the message came, even if it moves
// the table on.
int64_t StyleUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = dynamic_cast<CStyleUI*>(FormOfWindow(FormWinGetHandleFromTable(table)));
    return form ? kTable.Serve(message, {*form, table, w, l, table->currentRow}) : 0;
}

// --- Columns ---

namespace {

// Drop-downs of the form's own, and the views of lists.
FieldEntry::Extra ExtraOf(CStyleUI& form, int16_t column) {
    constexpr int32_t kCustomers = 1, kVendors = 2;
    switch (column) {
        case kColNumbers:
            return form.GetSerialOrLotNumberComboBox();
        case kColQuantity:
            return form.GetUnitQtyComboBox();
        case kColUnit:
            return form.GetUnitComboBox();
        // For the two name columns the extra is a number that picks the view of the list, not a
        // drop-down object.
        case kColName:
            return kCustomers;
        case kColVendor:
            return kVendors;
        default:
            break;
    }
    // The columns of the custom fields are computed, so they can't be cases of the switch and are
    // searched for one by one. A column that matches nothing gets an empty extra.
    for (int32_t field = 0; field < kCustomItemFields; ++field) {
        if (ItemCustomColumn(field) == column) return form.GetItemCustomFieldCombo(field);
    }
    return {};
}

}  // namespace

// Each column of the window's resource is one of the usual ones, in whichever order.
bool CStyleUI::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    // The layout may number its columns in its own way. Usual translates such a number into the
    // common one, by which the kind, the slot and the drop-down are then found.
    const FormNumbers numbers = FormNumbers::OfLayout(GetRectResID(false)).Columns();
    std::vector<TableField> columns;
    for (int16_t own : TableGetResourceColumns(table)) {
        const LineColumn* column = FindLineColumn(numbers.Usual(own));
        // One column without a description makes the whole table fail: the answer is false, which
        // the message table turns into 1.
        if (!KX_VERIFY(column)) return false;
        const int16_t usual = numbers.Usual(own);
        columns.emplace_back(column->kind, StyleTableData::SlotOf(usual), ExtraOf(*this, usual));
    }
    // TableSetOffsets answers 0 for success, hence the comparison.
    return TableSetOffsets(table, columns) == 0;
}

// --- Rows ---

int64_t CStyleUI::OnTableGetItemCount(TevraTableTag*) {
    return GetTransaction()->GetItemTargetCount();
}
int32_t CStyleUI::OnTableGetNumToDel(TevraTableTag*, int64_t row) {
    return GetTransaction()->GetNumTargetsToDelete(int32_t(row));
}

// Fits columns, taxes and drop-downs to the line of the row. It runs when a row is entered and
// again at the end of OnTableDataChanged, since a changed cell can call for other units or
// numbers. A row without a line leaves everything as it was.
void CStyleUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CTransaction* transaction = GetTransaction();
    CItemTarget* line = transaction ? transaction->GetItemTarget(int32_t(row)) : nullptr;
    if (!line) return;
    constexpr uint32_t kTaxCodeOfCustomer = 0x1000;
    EnableDisableColumns(table, row);
    SetupTaxFields(false);
    if (!ACECachedValues::UsingExtendedTaxModel())
        TableClearFieldStyle(table, GetSalesTaxCodeColumnObjID(), kTaxCodeOfCustomer);
    GetUnitComboBox()->SetupTxnUnitCombo(TableGetObjHandle(table, GetUnitColumnObjID()), line);
    GetUnitQtyComboBox()->SetupTxnUnitCombo(TableGetObjHandle(table, GetQuantityColumnObjID()), line);
    // A form without this column has kNoColumn here and must leave before the handle is asked for,
    // or the check below would report a missing field that was never meant to exist.
    if (GetSerialOrLotColumnObjID() == kNoColumn) return;
    FormObjTag* numbers = TableGetObjHandle(table, GetSerialOrLotColumnObjID());
    if (!KX_VERIFY(numbers) || numbers->kind != kFieldComboText) return;
    if (auto* combo = dynamic_cast<SerialOrLotNumberComboBox*>(numbers->combo)) combo->PopulateDropdown(line);
}

// Each pass inserts one row at the same place and moves the copied row along at once, so
// m_copiedRow stays right even if a later pass fails. With the copied row at 5, inserting 2 rows
// at 3 takes it to 6 and then 7. The value -1, for no copied row, lies below any row and stays.
bool CStyleUI::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!OnIsEditable()) return false;
    while (count-- > 0) {
        if (FAILED(GetTransaction()->InsertTargetAt(int32_t(row)))) return false;
        if (m_copiedRow >= row) ++m_copiedRow;
    }
    return true;
}

bool CStyleUI::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t) {
    // The flag is taken and cleared in one step, so it lets through a single call. The true answer
    // lets the table drop its rows while the transaction is left alone.
    if (std::exchange(m_skipsNextDeletion, false)) return true;
    CTransaction& transaction = *GetTransaction();
    const CItemTarget* line = transaction.GetItemTarget(int32_t(row));
    // A row without a line has nothing in the transaction, so the table may drop it even where the
    // form can't be edited.
    if (!line) return true;
    if (!OnIsEditable()) return false;
    // If the group is going to be deleted as a whole later, this deletion is refused now, so that
    // the line isn't taken out twice.
    if (DeleteGroupOfEndLater(table, transaction, int32_t(row))) return false;
    // One call can remove more than the one line, as with a group, so what went is measured by the
    // count before and after.
    const int32_t before = transaction.GetItemTargetCount();
    if (const HRESULT refused = transaction.DeleteTargetsAt(int32_t(row), 1); FAILED(refused)) {
        TxnHandleReturn(refused, &transaction, GetHFormWin(), 0);
        return false;
    }
    const int64_t gone = before - transaction.GetItemTargetCount();
    // A copied row among the deleted ones is forgotten, one behind them moves up. Deleting at row
    // 4 with 2 lines gone turns a copied row of 5 into -1, as 5 is below 6, and one of 6 into 4.
    if (m_copiedRow >= row) m_copiedRow = m_copiedRow < row + gone ? -1 : m_copiedRow - gone;
    TellSearchFound();
    return true;
}

// Brings the number of table rows down after lines went from the transaction. It doesn't matter
// which rows the table drops, because a row shows the line that has its index, so they are taken
// from the end: of 10 rows with a count of 3, those from row 7.
void CStyleUI::HandleBlankMiddleTargetsRemoved(int32_t count) {
    TevraTableTag* hTable = GetLineTable();
    // With fewer rows than count, the first row to delete would be negative.
    if (!KX_VERIFY(hTable && TableGetTotRows(hTable) >= count)) return;
    // Without the flag, OnTableDeleteRow would delete further lines from the transaction in answer
    // to the call below.
    m_skipsNextDeletion = true;
    TableDeleteRows(hTable, TableGetTotRows(hTable) - count, count, 0);
    m_skipsNextDeletion = false;  // the next one is the user's, whatever the table has done
}

// Redraws the table when the changed line isn't that of the active row. A negative row means that
// none is active, which also redraws, and it is tested first so that it is never looked up.
void CStyleUI::TargetFieldChanged(CTarget* line) {
    TevraTableTag* table = GetLineTable();
    if (!table) return;
    const int64_t current = TableGetLastActiveRow(table);
    if (current < 0 || GetTransaction()->GetItemTarget(int32_t(current)) != line) TableInval(table, 0, 1);
}

// --- After a cell was changed ---

void CStyleUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    // The buffer is marked before anything else, since the steps below may make the table bind
    // rows anew.
    static_cast<StyleTableData*>(static_cast<CTransactionTableData*>(table->rowBuffer))->isChanged = true;
    CTransaction& transaction = *GetTransaction();
    if (column == GetItemColumnObjID()) {
        const int64_t rows = OnTableGetItemCount(table);  // a group brings its members along
        if (rows != TableGetTotRows(table)) TableSetTotRows(table, rows);
        // The choices of this drop-down are set up again after a change of the item and of the
        // site alike, before the rows are redrawn.
        SetRSBDropDown(table, row, true);
        RefreshTableInPlace();
    } else if (column == GetQuantityColumnObjID()) {
        const CItemTarget* line = transaction.GetItemTarget(int32_t(row));
        // Only the quantity of a group reaches beyond its own row, so other lines are spared the
        // refresh.
        if (line && line->GetItem().GetIsGroup()) RefreshTableInPlace();
    } else if (column == GetSiteColumnObjID()) {
        SetRSBDropDown(table, row, true);
        RefreshTableInPlace();
    } else if (column == GetManPartNumColumnObjID()) {
        OnManPartNumChanged(row);
    } else if (column == GetSerialOrLotColumnObjID()) {
        NumbersChanged(table, row);
    }
    // Both columns can change how many lines match the search, so the ribbon needs the new count.
    if (column == GetItemColumnObjID() || column == GetDescriptionColumnObjID()) TellSearchFound();
    // Comes last, so that the columns and drop-downs follow what the line has become.
    OnTableActivateRow(table, row);
}

// The date until which the line keeps is that of its numbers.
void CStyleUI::NumbersChanged(TevraTableTag* table, int64_t row) {
    constexpr TViewType kSales[] = {TVIEW_SALESORDER, TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO};
    CItemTarget* line = GetTransaction()->GetItemTarget(int32_t(row));
    if (!KX_VERIFY(line)) return;
    // Without an item the numbers say nothing about a date, so the old one must not stay.
    if (line->GetItem().IsNotValid()) {
        line->SetExpirationDate(NullDate());
        return;
    }
    const bool isSale = std::ranges::find(kSales, GetTransaction()->GetTViewType()) != std::end(kSales);
    // The type of the form and each of the four settings have to agree; one that is off sends the
    // line to the plain lookup below.
    const bool splitsByDate =
        isSale && NumberPrefs().GetSerialNumberTracking() && NumberPrefs().GetSerialNumberSales() &&
        NumberPrefs().IsExpirationDateFeatureEnabled() && NumberPrefs().GetExpirationDateSales();
    // An invoice with all settings on is split. A purchase order, or an invoice with one of them
    // off, has its date looked up if lot numbers are tracked. Otherwise the date stays as it is.
    if (splitsByDate) {
        SplitLineForSnByExp(table, int32_t(row));
    } else if (NumberPrefs().GetLotNumberTracking()) {
        const std::string item = std::to_string(line->GetItem().GetRecNum());
        line->SetExpirationDate(SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(
            item.c_str(), line->GetSerialNumber()));
    }
}

// What the line refused gives way to what it has.
void CStyleUI::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    TxnHandleReturn(code, GetTransaction(), GetHFormWin(), 0);
    // These columns are filled again from the line after the user was told of the refusal. In
    // other columns the cell is left alone.
    const int16_t shownAgain[] = {GetItemColumnObjID(),        GetBasePriceColumnObjID(),
                                  GetPriceColumnObjID(),       GetAmountColumnObjID(),
                                  GetQuantityColumnObjID(),    GetCostPriceColumnObjID(),
                                  GetSalesTaxCodeColumnObjID()};
    if (std::ranges::find(shownAgain, column) != std::end(shownAgain)) TableDataChanged(table, column);
}

// Sends the ribbon text such as SearchFound=3. Whatever changes the lines or their searched text
// has to call it, or the ribbon keeps an old count.
void CStyleUI::TellSearchFound() {
    TellRibbon("SearchFound=%d", GetTransaction()->GetSearchMatchCount());
}

// --- The manufacturer's part number of the line becomes that of its item, if the user likes ---

namespace {

// Writes the number into the item only while its write lock is held. If the lock can't be had, the
// item stays unchanged and the user is told who holds it.
void StoreManPartNum(CItem item, const Util::TString& number) {
    constexpr int32_t kItemInUse = 1633, kWithoutAsking = 2;
    LockReturnInfoType info;
    if (item.AcquireWriteLock(&info)) {
        item.SetManPartNum(number);
        item.WriteToDisk(kWithoutAsking);
        item.ReleaseWriteLock();
        return;
    }
    const Util::TString holder = WhoHasTheLock(info);
    // With no holder to name, the warning would have a gap, so it is left out.
    if (holder.IsEmpty()) return;
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kItemInUse), item.GetName(), holder.c_str());
    KXWarnMsgO(0, KX_HERE, text);
}

}  // namespace

void CStyleUI::OnManPartNumChanged(int64_t row) {
    constexpr int32_t kStoreToo = 2262, kQuestion = 225;
    const CItemTarget* line = GetTransaction()->GetItemTarget(int32_t(row));
    // A line without an item, or with one that has no name, has nowhere to store the number.
    if (!line || !*line->GetItem().GetName()) return;
    const CItem item = line->GetItem();
    // Asked before the question is put, so that nobody is offered a change they may not make.
    if (!ListPermissionAvailable(kItemList, 0, kActionChange, item, 0, 0)) return;
    const Util::TString number = line->GetManPartNum();
    Util::TString text;
    text.Format(HostText(kTextsQuestions, kQuestion), item.GetName());
    // Any answer but yes leaves the number on the line alone.
    if (OneTimeMessage(nullptr, kStoreToo, nullptr, text, nullptr) == kOneTimeYes)
        StoreManPartNum(item, number);
}

// --- The copied line ---

void CStyleUI::SetTransTarget(CTarget* line) {
    // The former copy goes first in either case, so a null line simply empties the store.
    ReleaseCopiedLine();
    if (line) {
        // The line is given a bare pointer to this content, so the member has to keep it for as
        // long as m_copiedLine is in use.
        m_copiedContent = std::make_shared<TargType>();
        m_copiedLine = AllocDummyTarget(m_copiedContent.get());
        m_copiedLine->CopyDataFrom(line);
    }
    // Copying is offered either way, pasting only while there is a copy.
    TellRibbon(line ? "CopyLine=1;PasteLine=1;" : "CopyLine=1;PasteLine=0;");
}

// --- What the rows and cells share ---

CItemTarget* CStyleUI::GetDummyTarget() {
    // Made on first use and then shared by the rows without a line, whose binders all point to it.
    if (!m_dummyLine) m_dummyLine = AllocDummyTarget(nullptr);
    return m_dummyLine;
}
// The column description and OnTableActivateRow must get the same object, or the units would be
// set up in a drop-down that the cell doesn't show. It is therefore made once and kept until
// FreeUnitComboBoxes.
UOMTxnComboBox* CStyleUI::GetUnitComboBox() {
    if (!m_unitCombo) m_unitCombo = std::make_shared<UOMTxnComboBox>();
    return m_unitCombo.get();
}
UOMQtyComboBox* CStyleUI::GetUnitQtyComboBox() {
    if (!m_unitQtyCombo) m_unitQtyCombo = std::make_shared<UOMQtyComboBox>();
    return m_unitQtyCombo.get();
}
SerialOrLotNumberComboBox* CStyleUI::GetSerialOrLotNumberComboBox() {
    if (!m_numberCombo)
        m_numberCombo = std::make_shared<SerialOrLotNumberComboBox>(SerialOrLotNumberComboBox::eForSale);
    return m_numberCombo.get();
}
// Pointers that the getters gave out before must not be used after this; the next call makes new
// objects.
void CStyleUI::FreeUnitComboBoxes() {
    m_unitCombo.reset();
    m_unitQtyCombo.reset();
}
void CStyleUI::FreeSerialOrLotNumberComboBox() {
    m_numberCombo.reset();
}
