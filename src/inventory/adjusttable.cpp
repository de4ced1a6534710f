// The table of the adjustment window: its rows, what their cells take, and the figures that follow from them.

#include <algorithm>

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/recordelements/barcode.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactiontabledata.h"
#include "src/inventory/itemupd.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

// The row buffer. Its binders stay; they serve whichever row it stands on.
class CInventoryAdjustForm::Cells : public CTransactionTableData {
    using Form = CInventoryAdjustForm;
    // Strips the reference from the member's type, so a binder can be declared from the pointer to
    // member alone.
    template <auto member>
    using ValueOf = std::remove_reference_t<decltype(std::declval<Row>().*member)>;

  public:
    // Registers a binder and a field kind for each column the table can show. Show gives a cell
    // that can be read but not set, Edit one that stores straight into its member, and Add takes a
    // binder with its own setter.
    explicit Cells(Form& form) : m_form(form) {
        // The item has its own setter because a new item changes the rest of the row too, not just
        // this one member.
        Add<kColItem>(kFieldElementAdd, MakeBinder<CItem>(this, &Cells::Get<&Row::item>, &Cells::SetItem,
                                                          &Cells::Check<&Row::item, &Form::ValidateItem>));
        Show<kColDescription, &Row::description>(kFieldTextShown);
        Edit<kColBin, &Row::bin, &Form::ValidateRSB>(kFieldElementAdd);
        Show<kColOnHandThere, &Row::onHandThere>(kFieldQuantityShown);
        Show<kColOnHand, &Row::onHand>(kFieldQuantityShown);
        Edit<kColNewQuantity, &Row::newQuantity>(kFieldQuantity);
        Edit<kColQtyDifference, &Row::qtyDifference>(kFieldQuantity);
        Show<kColValue, &Row::value>(kFieldAmountShown);
        Edit<kColNewValue, &Row::newValue, &Form::ValidateNewValue>(kFieldAmount);
        Edit<kColValueDifference, &Row::valueDifference, &Form::ValidateValueDifference>(kFieldAmount);
        Edit<kColNumbers, &Row::numbers, &Form::ValidateSerialOrLotNumber>(kFieldComboText);
        // The expiry date has no check here. Its setter marks it as unchecked, and
        // OnTableDataChanged settles it afterwards.
        Add<kColExpiry>(kFieldDate,
                        MakeBinder<DateType32>(this, &Cells::Get<&Row::expiry>, &Cells::SetExpiry));
        Edit<kColRemove, &Row::numbersToRemove, &Form::ValidateRemoveSerialNumbers>(kFieldComboText);
        Edit<kColAdd, &Row::numbersToAdd, &Form::ValidateNumbers>(kFieldComboText);
        Show<kColLotCount, &Row::lotCount>(kFieldQuantityShown);
        Edit<kColCountAdjustment, &Row::countAdjustment, &Form::ValidateCountAdjustment>(kFieldQuantity);
        Edit<kColNewCount, &Row::newCount, &Form::ValidateNewCount>(kFieldQuantity);
        Show<kColUnit, &Row::unit>(kFieldTextShown);
        Edit<kColClass, &Row::classOfLine>(kFieldElement);
    }
    ~Cells() override {
        for (FOBinderVoidStar* binder : m_binders) delete binder;
    }

    // Points the buffer at another row and allocates no binders. Holding the row by shared_ptr
    // keeps it alive while the buffer stands on it, even after it has been erased from
    // m_tableRows. Beyond the last row the cells get a blank row of their own, which is not in the
    // table.
    void AllocateBinders(const CTransaction*, int64_t row) override {
        m_row = m_form.RowAt(row) ? m_form.m_tableRows[size_t(row)] : std::make_shared<Row>();
    }
    // Throws std::out_of_range for a column that the constructor hasn't registered, so a column
    // added to the resource must be added there as well.
    const TableField& Describe(int16_t column) const { return m_columns.at(column); }

  private:
    template <Column column>
    void Add(int16_t kind, FOBinderVoidStar* binder) {
        m_binders[column] = binder;
        // The engine hands over the buffer as a void pointer, so the slot is a plain function. The
        // column is a template parameter and needs no capture, which is what lets the unary plus
        // turn the lambda into a function pointer.
        const CellSlot slot(+[](void* buffer) { return static_cast<Cells*>(buffer)->m_binders[column]; });
        const FieldEntry::Extra extra =
            kind == kFieldComboText ? m_form.ComboOf(column) : FieldEntry::Extra();
        m_columns.emplace(column, TableField(kind, slot, extra));
    }
    template <Column column, auto member>
    void Show(int16_t kind) {
        Add<column>(kind, MakeBinder<ValueOf<member>>(this, &Cells::Get<member>));
    }
    template <Column column, auto member, auto validate = nullptr>
    void Edit(int16_t kind) {
        Add<column>(kind, MakeBinder<ValueOf<member>>(this, &Cells::Get<member>, &Cells::Set<member>,
                                                      &Cells::Check<member, validate>));
    }

    template <auto member>
    const ValueOf<member>& Get() const {
        // Refers into the row the buffer stands on at the moment of the call, so the same binder
        // gives another value after AllocateBinders.
        return *m_row.*member;
    }
    template <auto member>
    HRESULT Set(const ValueOf<member>& value, CBFunctor0) {
        *m_row.*member = value;
        return kOk;
    }
    template <auto member, auto validate>
    HRESULT Check(const ValueOf<member>& value) {
        // A column declared without a validator accepts whatever is typed. The choice is made at
        // compile time, so no call through a null pointer to member is ever compiled.
        if constexpr (std::is_null_pointer_v<decltype(validate)>) {
            return kOk;
        } else {
            return (m_form.*validate)(*m_row, value);
        }
    }
    HRESULT SetItem(const CItem& item, CBFunctor0) {
        // Confirming the item that is already there keeps the row's figures. PutItem would have
        // the row take the item afresh.
        if (!(item == m_row->item)) m_form.PutItem(*m_row, item);
        return kOk;
    }
    HRESULT SetExpiry(const DateType32& date, CBFunctor0) {
        // The date that is replaced moves to previousExpiry in the same step: with 1 May stored
        // and 1 June typed, expiry becomes 1 June and previousExpiry 1 May.
        m_row->previousExpiry = std::exchange(m_row->expiry, date);
        m_row->isExpiryUnchecked = true;
        return kOk;
    }

    Form& m_form;
    // Starts on a blank row, so the binders have something to read before AllocateBinders is first
    // called.
    std::shared_ptr<Row> m_row = std::make_shared<Row>();
    // The highest index is kColExpiry. A column with a greater number would need a larger array.
    FOBinderVoidStar* m_binders[kColExpiry + 1] = {};  // by column
    std::map<int16_t, TableField> m_columns;
};

void* CInventoryAdjustForm::OnTableAllocStringBuffer(TevraTableTag*) {
    // The pointer leaves here as a Cells pointer and must be cast back to exactly that type, as
    // the slots, OnTableGetOffsets and OnTableFreeStringBuffer do.
    return new Cells(*this);
}
void CInventoryAdjustForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<Cells*>(buffer);
}

// Describes the columns in the order of the column resource, looking each one up by its id. It
// reads them from the table's row buffer, so that must have been allocated before.
bool CInventoryAdjustForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    constexpr int32_t kMayBeEmpty = 1;
    std::vector<TableField> columns;
    for (const ResourceNode& column :
         FindResource(table->manager->module, kResColumns, table->columnResource)->children)
        columns.push_back(static_cast<Cells*>(table->rowBuffer)->Describe(int16_t(column.Number("id"))));
    const bool isDescribed = TableSetOffsets(table, columns) == 0;
    for (int16_t column : {kColNewQuantity, kColQtyDifference, kColCountAdjustment, kColNewCount})
        TableSetFieldFormat(table, column, kFormatQuantity);
    TableSetFieldFormat(table, kColExpiry, kMayBeEmpty);
    TableSetDefaultColumnView(table, kColItem, 1 + KxEnumerations::kItemInventory);
    // Rows are found by their position in m_tableRows, and an order made by the table itself would
    // no longer match it.
    table->flags &= ~kTableSorts;
    return isDescribed;
}

// --- Rows ---

CInventoryAdjustTableData* CInventoryAdjustForm::RowAt(int64_t row) const {
    // The cast turns a negative index into a huge one, so one comparison rejects both: -1 is as
    // much out of range as the number just past the last row.
    return size_t(row) < m_tableRows.size() ? m_tableRows[size_t(row)].get() : nullptr;
}

CInventoryAdjustTableData& CInventoryAdjustForm::CreateTableRowItem(const CItem& item) {
    // The vector holds pointers, so the reference that is returned stays valid when more rows are
    // appended and the vector moves its contents.
    Row& row = *m_tableRows.emplace_back(std::make_shared<Row>());
    PutItem(row, item);
    return row;
}

// Has the row take the item, then settles its class if classes are in use. If classes come from
// items, the item's own class is preferred, and a valid item without one gets the class of the
// whole adjustment. A blank item doesn't get the adjustment's class.
void CInventoryAdjustForm::PutItem(Row& row, const CItem& item) {
    row.TakeItem(item, Header());
    if (!PrefGetPrefHandle()->GetUseClasses()) return;
    const CClass own = GetClassSource() == ClassSource::kItem ? item.GetClassField() : CClass();
    row.classOfLine = own.IsValid() || item.IsNotValid() ? own : Adjustment().GetClass();
}

// Inserts blank rows before the given position, which must lie between zero and the number of
// rows. A window that can't be edited and a void adjustment refuse it.
bool CInventoryAdjustForm::OnTableAddRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!FormWinIsEditable(GetHFormWin()) || Adjustment().IsVoid()) return false;
    while (count-- > 0) m_tableRows.insert(m_tableRows.begin() + row, std::make_shared<Row>());
    EnableResetButton();
    return true;
}

bool CInventoryAdjustForm::OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) {
    // Rows can be inserted above a row that has an item, but not above a blank one or past the
    // end. The null test has to come before the item is read.
    return RowAt(row) && RowAt(row)->item.IsValid() && OnTableAddRow(table, row, count);
}

bool CInventoryAdjustForm::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!FormWinIsEditable(GetHFormWin()) || Adjustment().IsVoid()) return false;
    const auto first = m_tableRows.begin() + row;
    // The whole range must lie within the table, because erase doesn't check it.
    m_tableRows.erase(first, first + count);
    // Rows further down may have stood on the change of a row that is now gone, so the figures are
    // carried down again.
    ShowTotals();
    EnableResetButton();
    return true;
}

// Stops at the last row that has an item, so blank rows between filled ones remain.
void CInventoryAdjustForm::DeleteTableTrailingBlankLines() {
    while (!m_tableRows.empty() && m_tableRows.back()->item.IsNotValid()) m_tableRows.pop_back();
}

// Opens the columns that make sense for the row. OnTableDataChanged calls it again after each
// change, so choosing an item opens the figures of its row at once.
void CInventoryAdjustForm::OnTableActivateRow(TevraTableTag* table, int64_t index) {
    Row* row = RowAt(index);
    const bool hasItem = row && row->item.IsValid();
    for (int16_t column : {kColNewQuantity, kColQtyDifference, kColNewValue, kColValueDifference, kColClass})
        EnableColumn(table, column, hasItem);
    EnableColumn(table, kColBin, hasItem && Adjustment().GetSite().IsValid());
    SetSerialOrLotNumberComboBox(row);
    // Renews the list of bins without filling one in, so that merely moving through the rows
    // changes no data.
    if (row) SetRSBDropDown(*row, false);
    UpdateItemSiteInfoBox();
}

bool CInventoryAdjustForm::OnTableIsEditable(TevraTableTag* table, int64_t index, int16_t column) {
    if (!CTransactionForm::OnTableIsEditable(table, index, column)) return false;
    // The comma operator reports the void adjustment to the user first and then gives false as the
    // result.
    if (Adjustment().IsVoid()) return TxnHandleReturn(kErrVoid, &Adjustment(), GetHFormWin(), 0), false;
    return true;
}

// --- What the cells take ---

bool CInventoryAdjustForm::IsItemInTxn(const CItem& item, const CSite& bin, const Row* except) const {
    const AdjustmentHeader header = Header();
    // An adjustment about numbers may name the same item on several rows.
    if (header.IsAboutNumbers()) return false;
    const bool countsBins = header.CountsBins();
    // Where bins count, the item alone decides nothing until a bin is chosen. Rows for bin A and
    // bin B can stand side by side, but a second row for bin A clashes.
    if (countsBins && bin.IsNotValid()) return false;
    return std::ranges::any_of(m_tableRows, [&](const auto& row) {
        return row.get() != except && row->item == item && (!countsBins || row->bin == bin);
    });
}

// Clearing the cell or keeping its item is accepted before the costlier tests, but an item not yet
// saved is refused ahead of both.
HRESULT CInventoryAdjustForm::ValidateItem(const Row& row, const CItem& item) const {
    if (item.IsNew()) return kErrElementNotSaved;
    if (item.IsNotValid() || item == row.item) return kOk;
    if (!item.IsInventoryOrAssembly()) return kErrItemNotAllowed;
    // The blank site means that nothing clashes here when bins are counted. That case is left to
    // ValidateRSB, once the bin is known.
    return IsItemInTxn(item, CSite(), &row) ? kErrItemOnOtherRow : kOk;
}

HRESULT CInventoryAdjustForm::ValidateRSB(const Row& row, const CSite& bin) const {
    if (bin.IsNotValid() || bin == row.bin) return kOk;
    if (!bin.GetIsSubSite()) return kErrSiteNoBin;
    if (!(bin.GetParent() == Adjustment().GetSite())) return kErrBinOfOtherSite;
    if (IsItemInTxn(row.item, bin, &row)) return kErrItemOnOtherRow;
    // The numbers already on the row must also fit the new bin, so they are checked against the
    // bin that is about to be stored.
    return VerifyNoDupLotNumber(row, row.numbers, row.item, bin);
}

HRESULT CInventoryAdjustForm::ValidateNewValue(const Row&, const BalType& value) const {
    return value.IsNegative() ? kErrBelowZero : kOk;
}
HRESULT CInventoryAdjustForm::ValidateValueDifference(const Row& row, const BalType& difference) const {
    // The typed difference is judged by the value it would lead to: at a value of 100, a
    // difference of -30 gives 70 and passes, while -120 gives -20 and is refused.
    return difference == row.valueDifference ? kOk : ValidateNewValue(row, row.value + difference);
}

// The codes in the map get a warning of their own, and the rest goes to the general handler. The
// same clash reads differently when bins are in use, because there the item may stand on several
// rows.
void CInventoryAdjustForm::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    constexpr int32_t kItemTwice = 2606, kBinTwice = 2607;
    const std::map<HRESULT, int32_t> warnings = {
        {kErrItemOnOtherRow, Header().hasBins ? kBinTwice : kItemTwice},
        {kErrLotBelowZero, 2787},
        {kErrLotOnOtherRow, 2904},
        {kErrBelowZero, 978}};
    if (warnings.contains(code)) return KXWarnMsgO3(0, KX_HERE, warnings.at(code));
    TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
}

// --- Scanned goods ---

int64_t CInventoryAdjustForm::RowOfItem(const CItem& item) const {
    // Finds the first match, or gives -1. With a blank item it finds the first free row, which is
    // how EnterItem uses it.
    const auto row = std::ranges::find_if(m_tableRows, [&](const auto& each) { return each->item == item; });
    return row == m_tableRows.end() ? -1 : row - m_tableRows.begin();
}

// In the first row that has none, as if its name had been typed there. The user hears why the table doesn't
// take it.
void CInventoryAdjustForm::EnterItem(const CItem& item) {
    // Without a free row the position just past the last one is selected: with five filled rows,
    // that is index 5.
    const int64_t free = RowOfItem(CItem());
    const int16_t position = TableGetColumnPosition(Table(), kColItem);
    TableSelectRow(Table(), free < 0 ? int64_t(m_tableRows.size()) : free, 1, position, 0);
    FormObjTag* field = TableGetObjHandle(Table(), kColItem);
    // The name is kept in a variable because the message carries a bare pointer to its text, which
    // must live until the call returns.
    const Util::TString name = item.GetQualifiedName();
    field->procedure(field, kObjMsgSetText, reinterpret_cast<int64_t>(name.c_str()), 0);
    // Validating the field sends the text through the same checks as typed input. If they refuse
    // it, the cell goes back to what it held, and the row gets no item.
    if (!FormMgrValidateCurObj(FormWinGetMgrHandle(GetHFormWin()), 1, 0))
        field->procedure(field, kObjMsgRevert, 0, 0);
}

// Who counts scans the goods, types how many lie there, and scans the next.
int32_t CInventoryAdjustForm::OnBarcodeReceived(FormWinTag* window, const char* text) {
    constexpr int32_t kHandled = 1;
    // In order of preference: the first of these that is visible gets the cursor after a scan.
    constexpr int16_t kFigures[] = {kColNewQuantity, kColQtyDifference, kColNewValue, kColValueDifference};
    BarcodeType found;
    if (!BarcodeAdapter::Lookup(text, found) || !found.IsItemBarcode())
        return CTransactionForm::OnBarcodeReceived(window, text);
    // What is being typed belongs to the row before.
    if (!FormMgrValidateCurObj(FormWinGetMgrHandle(window), 1, 0)) return kHandled;
    const CItem item(found.GetRecNum());
    if (RowOfItem(item) < 0) EnterItem(item);
    // Looked up again because EnterItem may have been refused. The result is then -1, and the
    // selection isn't moved to a figure.
    const int64_t row = RowOfItem(item);
    const auto* shown = std::ranges::find_if(
        kFigures, [this](int16_t column) { return TableColumnIsVisible(Table(), column); });
    // With none of the figures visible, the cursor goes to the numbers.
    const int16_t column = shown == std::end(kFigures) ? int16_t(kColNumbers) : *shown;
    if (row >= 0) TableSelectRow(Table(), row, 1, TableGetColumnPosition(Table(), column), 0);
    return kHandled;
}

// --- What follows from a cell ---

void CInventoryAdjustForm::OnTableDataChanged(TevraTableTag* table, int64_t index, int16_t column) {
    CTransactionForm::OnTableDataChanged(table, index, column);
    if (!RowAt(index)) return;
    const std::shared_ptr<Row> held = m_tableRows[size_t(index)];  // a question may be asked on the way
    Row& row = *held;
    const AdjustmentHeader header = Header();
    switch (column) {
        case kColItem:
            // Applies while the row still has the class that came from its item. A class that
            // differs from it is left alone.
            if (GetClassSource() == ClassSource::kItem && row.classOfLine == row.item.GetClassField()) {
                row.classOfLine = DealWithInactiveElements(row.classOfLine);
                TableRefreshCell(table, index, TableGetColumnPosition(table, kColClass));
            }
            SetRSBDropDown(row, true);
            break;
        case kColBin:
            row.areNumbersUnchecked = true;
            row.RefreshFromItem(header);
            row.FollowStock(header);
            break;
        case kColNewQuantity:
        case kColQtyDifference:
            // Notes which of the two was typed before FollowQuantity runs, since both columns
            // share this path.
            row.isNewQuantityEntered = column == kColNewQuantity;
            row.FollowQuantity(header);
            // When the quantity doesn't change, no numbered goods move, so the numbers on the row
            // are dropped.
            if (IsZero(row.qtyDifference)) row.numbers.Empty();
            break;
        case kColNewValue:
        case kColValueDifference:
            row.isNewValueEntered = column == kColNewValue;
            row.changed.inAll = BalType(kBalQuantity, 0);
            // A cell without a figure counts as no entry, so clearing the value withdraws it.
            row.isValueEntered = (column == kColNewValue ? row.newValue : row.valueDifference).HasFigure();
            row.FollowStock(header);
            break;
        case kColNumbers:
        case kColRemove:
        case kColAdd:
            // Other numbers may bring another expiry date, so both have to be checked again.
            row.areNumbersUnchecked = row.isExpiryUnchecked = true;
            SetExpDate(row, column);
            // A bin is filled in when goods leave and none has been chosen yet: a difference of -3
            // with a blank bin fills one, while +3 or a bin already chosen doesn't.
            SetRSBDropDown(row, row.qtyDifference.IsNegative() && row.bin.IsNotValid());
            row.UpdateLotNumberCount(header);
            break;
        case kColNewCount:
            // The typed new count replaces an adjustment entered earlier, so that one is emptied
            // before the lot is counted again.
            row.countAdjustment = refBalEmptyQty();
            row.changed.ofLot = BalType(kBalQuantity, 0);
            row.areNumbersUnchecked = true;
            row.UpdateLotNumberCount(header);
            break;
        case kColExpiry:
            SettleExpiry(row);
            break;
        default:
            break;
    }
    ShowTotals();
    OnTableActivateRow(table, index);
}

// Offers the bins that hold the item, narrowed by the row's number or lot, and on request fills
// one in. Filling writes the bin directly, past the cell's setter and check, so the refresh that
// OnTableDataChanged does for a typed bin is repeated here.
void CInventoryAdjustForm::SetRSBDropDown(Row& row, bool fillsBin) {
    const AdjustmentHeader header = Header();
    if (!header.hasBins || row.item.IsNotValid()) return;
    BinMap bins = OfferBinsHolding(TableGetObjHandle(Table(), kColBin), row.item, header.site,
                                   row.GetSerialOrLotText(header));
    if (!fillsBin) return;
    const CSite bin(
        SerialNumberQueries::GetAutoFillRecNumForSales(row.item.GetRecNum(), header.site.GetRecNum(), bins));
    // A bin that another row already uses for this item isn't taken. The row keeps what it had,
    // and the user chooses.
    if (IsItemInTxn(row.item, bin, &row)) return;
    row.bin = bin;
    row.RefreshFromItem(header);
    row.FollowStock(header);
}

// --- The figures below the table ---

void CInventoryAdjustForm::ShowRows() {
    TableRefreshInPlace(GetHFormWin(), kTable);
    ShowTotals();
    EnableResetButton();
    UpdateItemSiteInfoBox();
}

// An item may have a row for each of its bins.
void CInventoryAdjustForm::CarryDown() {
    struct Change {
        BalType quantity = BalType(kBalQuantity, 0), value;
    };
    const AdjustmentHeader header = Header();
    std::map<int32_t, Change> above;
    for (const auto& row : m_tableRows) {
        if (row->item.IsNotValid()) continue;
        Change& change = above[row->item.GetRecNum()];
        // Must come before the row's own change is added, or the row would stand on itself.
        row->StandOn(change.quantity, change.value, header);
        change.quantity = change.quantity + row->GetQuantityToSave(header);
        change.value = change.value + row->GetAmountToSave(header);
    }
}

void CInventoryAdjustForm::ShowTotals() {
    // Comes first because the amounts added up below rest on the stock each row stands on.
    CarryDown();
    const AdjustmentHeader header = Header();
    uint64_t count = 0;
    m_total = BalType_ZERO_DOLLAR;
    for (const auto& row : m_tableRows) {
        m_total = m_total + row->GetAmountToSave(header);
        // The boolean adds one for a row that changes something and nothing for the others, so
        // blank or unchanged rows aren't counted.
        count += row->HasEffect(header);
    }
    m_count = QntyCreate(kBalPositive, count, 0, 0);
    for (int16_t object : {kTotal, kCount}) FormWinRefreshObj(GetHFormWin(), object);
}

void CInventoryAdjustForm::UpdateItemSiteInfoBox() {
    FormWinTag* window = GetHFormWin();
    const AdjustmentHeader header = Header();
    const Row* row = RowAt(TableGetLastActiveRow(Table()));
    const bool hasItem = row && row->item.IsValid();
    for (const auto& each : m_tableRows) {
        // The pointer moves on, but the item it compares with stays the same, so the loop ends at
        // the last row of the active item.
        if (hasItem && each->item == row->item)
            row = each.get();  // the last one knows what all of them leave
    }
    const bool hasSite = header.hasSites && header.site.IsValid() && header.type != kAdjustValue;
    if (hasItem) {
        m_qohAfterAdj = row->onHand + row->GetQuantityToSave(header);
        m_siteQohAfterAdj = row->onHandAtSite + row->GetQuantityToSave(header);
        const bool isAnyLeft = IsNonZero(m_qohAfterAdj);
        // True while no row of this item differs from its stored line. The value is then read from
        // the recorded stock instead of being worked out from the row.
        const bool isAsStored = std::ranges::none_of(m_tableRows, [&](const auto& each) {
            return each->item == row->item && each->DiffersFromLine(header);
        });
        m_valAfterAdj = !isAnyLeft                  ? BalType_ZERO_DOLLAR
                        : isAsStored                ? StockOn(row->item.GetRecNum(), header.date).value
                        : row->newValue.HasFigure() ? row->newValue
                                                    : row->value;
        // The division is reached only when some quantity is left, so it can't divide by zero.
        m_averageCost = !header.IsAboutValue() && !IsStored() ? row->averageCost
                        : isAnyLeft                           ? Bal2Qnty(m_valAfterAdj) / m_qohAfterAdj
                                                              : BalType_ZERO_DOLLAR;
        // The site gets its share of the value by quantity: of 300 for 10 pieces, a site with 4 of
        // them has 120.
        m_siteValAfterAdj =
            isAnyLeft ? BalScale(m_valAfterAdj, m_siteQohAfterAdj, m_qohAfterAdj) : BalType_ZERO_DOLLAR;
    }
    // Relies on the objects being numbered without gaps. Those before kSiteTitle concern the item
    // as a whole, and those after it the site. The title needs just a site, the first group an
    // item, and the last group both.
    for (int16_t object = kQuantityAfter; object <= kSiteValueAfter; ++object) {
        FormWinSetObjShown(window, object,
                           object == kSiteTitle ? hasSite : hasItem && (object < kSiteTitle || hasSite));
        if (object != kSiteTitle) FormWinRefreshObj(window, object);
    }
    DisplaySiteLabel();
}

void CInventoryAdjustForm::DisplaySiteLabel() {
    constexpr size_t kLongestName = 16, kKept = 13;
    const CSite& site = Adjustment().GetSite();
    const char* name = site.GetName();
    // A name of 16 is shown whole. A longer one keeps 13 and gets three dots, which makes 16
    // again. Measuring up to 17 is enough to tell the two apart.
    const bool isCut = Util::LengthWithin(name, kLongestName + 1) > kLongestName;
    const Util::TString title =
        isCut ? Util::TString(name, Util::LengthWithin(name, kKept)) + "..." : Util::TString(name);
    FormWinSetObjTitle(GetHFormWin(), kSiteTitle, AsLabel(title));
}

// --- The list that drops from a cell for numbers ---

int16_t CInventoryAdjustForm::OnTableGetSelectionListWidth(TevraTableTag*, int64_t, int16_t column) {
    // Zero for a column that has no list of numbers. The width depends on whether expiry dates are
    // tracked.
    return m_combos.contains(column) ? WidthOfNumberList(NumberPrefs().GetExpirationDateTracking()) : 0;
}
void CInventoryAdjustForm::OnTableGetSelectionListTabStops(TevraTableTag*, int64_t, int16_t column,
                                                           int16_t* stops) {
    // For other columns the stops are left as they came.
    if (column == kColNumbers || column == kColRemove) PutTabStopsOfNumberList(stops);
}
