// The table of items: its columns, which cells of a row take input, and its rows. What follows from a changed
// cell stands in purchaseitemcells.cpp.

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/formobject.h"
#include "src/framework/deletegroup.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/purchases/purchaseitemform.h"

using namespace KxEnumerations;
using namespace ItemColumn;
using Base = CPurchaseTransactionEditForm;
using Form = CPurchaseTransactionItemEditForm;

// --- Columns ---

namespace {

// Tracking alone is not enough; numbers must also be in use on purchases. Either kind of tracking
// will do.
bool HasNumbers() {
    return NumberPrefs().GetSerialNumberPurchases() &&
           (NumberPrefs().GetSerialNumberTracking() || NumberPrefs().GetLotNumberTracking());
}

}  // namespace

// Much hangs on this answer: the sign of an asset's amount, which rule proposes a bin, the kind of
// number list and whether a date can be typed. It depends on the view alone.
bool Form::ReceivesGoods() const {
    return !IsCredit(GetView());
}

bool Form::TakesExpirationDates() {
    return NumberPrefs().IsExpirationDateFeatureEnabled() && NumberPrefs().GetExpirationDatePurchases();
}

// A bill under enhanced receiving moves no stock, and so says nothing of where it lies.
bool Form::IsColumnAvailable(int16_t column, bool isExpenseTable) {
    // The same column number means something else in the expense table, so the cases below must
    // not see it.
    if (isExpenseTable) return Base::IsColumnAvailable(column, true);
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool movesStock = !IsEnhanced(TVIEW_BILL);
    switch (column) {
        case kOrdered:
            return false;
        case kReceived:
            // False in this class; a derived form that has the column overrides the question.
            return IsReceivedColumnAvailable();
        case kUnit:
            return ShowsUnits(*GetTransaction());
        case kSite:
            return StockPrefs().GetMultiSite() && movesStock;
        case kBin:
            return StockPrefs().GetRSB() && movesStock;
        case kTax:
            return ShouldShowTax();
        case kJob:
            return prefs->IsCustJobTrackingActive();
        case kBillable:
            return prefs->IsCustJobTrackingActive() && !IsEnhanced(TVIEW_ITEMRECEIPT);
        case kClass:
            return prefs->GetUseClasses();
        case kOrderNumber:
            return CanReceiveAgainstPOs();
        case kSerialNumbers:
            return HasNumbers() && movesStock;
        case kLandedCost:
        case kOriginalCost:
        case kOriginalAmount:
            return BillWithLandedCost() != nullptr;
        case kExpirationDate:  // serial numbers that come in get their dates in a window of their own
            // For example, with lots the column appears on a bill, and with serial numbers it does
            // not. A bill refund shows it for both.
            return TakesExpirationDates() && (GetView() == TVIEW_BILLREFUND ||
                                              (NumberPrefs().GetLotNumberTracking() && ReceivesGoods()));
        // A column without a case is available, so one that depends on a preference needs a case
        // of its own.
        default:
            return true;
    }
}

void Form::SetTableColumns(const PrefsTag* after, const PrefsTag* before, bool redraw) {
    Base::SetTableColumns(after, before, redraw);
    TevraTableTag* table = ItemTable();
    // Base has done its part even when there is no item table to set up.
    if (!table) return;
    ApplySavedColumnLayout(table);
    const bool takesTaxItems = ACECachedValues::UsingExtendedTaxModel();
    // Views are passed as the list constant plus one, here and in the next two calls.
    TableChangeColumnView(table, kItem, (takesTaxItems ? kItemsOfTaxedPurchases : kItemsOfPurchases) + 1);
    TableSetDefaultColumnView(table, kItem,
                              (StockPrefs().GetInventory() ? kItemInventory : kItemNonInventory) + 1);
    TableChangeColumnView(table, kJob, kNameCustomer + 1);
    TableSetColumnTitle(table, kSerialNumbers, NumberPrefs().GetSerialOrLotNumberStr(), redraw);
}

void Form::DisplayTotals() {
    SetTabTotal(GetItemTabID(), GetTransaction()->GetItemTotal(), !ReceivesGoods());
    Base::DisplayTotals();
}

// --- What drops from its cells ---

SerialOrLotNumberComboBox* Form::GetSerialOrLotNumberComboBox() {
    // Made at the first call, and the kind chosen then, for buying or for selling, stays for the
    // life of the form.
    if (!m_serialNumbers) {
        m_serialNumbers = std::make_unique<SerialOrLotNumberComboBox>(
            ReceivesGoods() ? SerialOrLotNumberComboBox::eForPurchase : SerialOrLotNumberComboBox::eForSale);
    }
    // The member has a more general type, so this cast relies on its holding nothing but the list
    // made above.
    return static_cast<SerialOrLotNumberComboBox*>(m_serialNumbers.get());
}

ComboBox* Form::GetComboBox(TableKind kind, int16_t column) {
    if (kind == kItemTable && column == kQuantity) return m_quantityUnits.get();
    if (kind == kItemTable && column == kUnit) return m_units.get();
    if (kind == kItemTable && column == kSerialNumbers) return GetSerialOrLotNumberComboBox();
    return Base::GetComboBox(kind, column);
}

void Form::OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) {
    if (KindOfTable(table) == kItemTable) {
        // Both lists forget their line before Base goes on, so that they don't keep pointing at a
        // line that may go away.
        m_units->ClearTarget();
        m_quantityUnits->ClearTarget();
    }
    Base::OnTableFreeStringBuffer(table, buffer);
}

void Form::FillCellLists(TevraTableTag* table, CItemTarget* line) {
    FormObjTag* quantity = TableGetObjHandle(table, kQuantity);
    m_units->SetupTxnUnitCombo(TableGetObjHandle(table, kUnit), line);
    m_quantityUnits->SetupTxnUnitCombo(quantity, line);
    // A row without a line passes empty values, which resets the button instead of leaving it with
    // the item of the row before.
    ItemAvailability::TurnOnOffQtyWAvlBtn(quantity, line ? line->GetItem() : CItem(),
                                          line ? line->GetUnit() : CUnit(), GetTransaction()->GetDate(),
                                          line ? line->GetSite() : CSite());
    if (line) GetSerialOrLotNumberComboBox()->PopulateDropdown(line);
}

int16_t Form::OnTableGetSelectionListWidth(TevraTableTag* table, int64_t, int16_t column) {
    constexpr int16_t kOfUnits = 220, kOfQuantity = 100, kOfNumbers[] = {250, 350, 500};
    if (KindOfTable(table) != kItemTable) return 0;
    // The two settings are added up to give the index: neither gives 250, one of them 350, both
    // 500. This works only because each counts as 0 or 1.
    if (column == kSerialNumbers)
        return kOfNumbers[NumberPrefs().GetLotNumberTracking() + NumberPrefs().GetExpirationDateTracking()];
    return column == kUnit ? kOfUnits : column == kQuantity ? kOfQuantity : 0;
}

void Form::OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t, int16_t column, int16_t* stops) {
    constexpr int16_t kQuantityAt = 180, kDateAt = 290;
    if (KindOfTable(table) != kItemTable || column != kSerialNumbers) return;
    // The second stop is written only when the list has a date column; otherwise that entry keeps
    // what the caller put there.
    stops[0] = kQuantityAt;
    if (TakesExpirationDates() && GetView() == TVIEW_BILLREFUND) stops[1] = kDateAt;
}

// This goes past the direct base class to the general transaction form, and rows of the expense
// table get no highlight.
bool Form::OnTableGetHighlightLineFlag(TevraTableTag* table, int32_t row, int32_t column) {
    return KindOfTable(table) == kItemTable &&
           CTransactionForm::OnTableGetHighlightLineFlag(table, row, column);
}

int32_t Form::WhichCustomFieldIsThisTableColumn(int16_t column) {
    // Custom fields stand next to each other. If the first were column 20 and there were 5 of
    // them, column 22 would be field 2, while 19 and 25 would give -1.
    const int32_t field = column - kFirstCustomField;
    return field >= 0 && field < kCustomItemFields ? field : -1;
}

// The expense table has other columns under the same numbers.
void Form::OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column) {
    if (KindOfTable(table) == kItemTable && ItemLine(row)) Base::OnEnterTableField(table, row, column);
}

// --- Which cells of a row take input ---

namespace {

// Each column becomes the bit of its own number, so Cells({1, 3}) is 2 + 8 = 10. Column numbers
// must stay below 64, and the 1 has to be 64 bits wide before it is shifted.
constexpr uint64_t Cells(std::initializer_list<int16_t> columns) {
    uint64_t set = 0;
    for (int16_t column : columns) set |= uint64_t{1} << column;
    return set;
}
constexpr uint64_t kFigures = Cells({kQuantity, kUnit, kCost, kAmount});
constexpr uint64_t kOfStock = Cells({kSite, kBin, kSerialNumbers, kExpirationDate});
// A run of ones moved to the first custom column. With 3 fields from column 5 on it would be 7 <<
// 5 = 224, which is bits 5, 6 and 7.
constexpr uint64_t kCustomFields = ((uint64_t{1} << kCustomItemFields) - 1) << kFirstCustomField;
constexpr uint64_t kDetails = kOfStock | kCustomFields | Cells({kTax, kJob, kBillable, kClass, kSalesRep});

// A set bit means a closed cell. The item and description cells are in none of the sets above, so
// they stay open unless a case names them.
uint64_t ClosedCellsOf(const CItemTarget& line) {
    const bool isOnlyText =
        line.GetAccnt().IsNotValid() && line.GetItem().IsNotValid() && !line.GetMemo().IsEmpty();
    // Where accounts are required, a line of mere text can't take figures, because an amount on it
    // would have no account.
    if (isOnlyText && PrefGetPrefHandle()->GetRequireAccnts()) return kFigures | kOfStock;
    switch (line.GetItem().GetType()) {
        case kItemInventory:
        case kItemAssembly:
            // Nothing is closed for the type itself. ClosedStockCellsOf still closes what lacks a
            // site, a number or a unit.
            return 0;
        case kItemFixedAsset:
            // The amount stays open, and ConfirmAssetAmount compares it with the asset's cost when
            // it changes.
            return kOfStock | Cells({kQuantity, kUnit, kCost});
        case kItemSubtotal:
            return kFigures | kDetails;
        case kItemGroup:
            // Quantity and unit stay open, as a group can be bought several times over.
            return kDetails | Cells({kDescription, kCost, kAmount});
        case kItemGroupEnd:
            // The item cell is closed too: this row only marks where its group ends and can't
            // become another item.
            return kFigures | kOfStock | Cells({kItem});
        case kItemSalesTax:
            return kDetails;
        default:
            return kOfStock;
    }
}

void ReplaceFilter(TevraTableTag* table, int16_t column, CFilter* filter) {
    FormObjTag* cell = TableGetObjHandle(table, column);
    // Rows are activated again and again, so the earlier filter of this kind is taken out first.
    // Otherwise the filters of former rows would pile up and narrow the list further each time.
    FOEditRemoveFilter(cell, filter->GetKind());
    FOEditAddFilter(cell, filter);
}

}  // namespace

void Form::SetupItemTableRow(TevraTableTag* table, int64_t row) {
    const CPurchaseItemTarget* line = ItemLine(row);
    // A cell is closed if either rule closes it. An empty row closes only the stock cells, so an
    // item can still be entered.
    const uint64_t closed = line ? ClosedCellsOf(*line) | ClosedStockCellsOf(*line) : kOfStock;
    // Columns keep their state from the row before, so each must be set either way, not just the
    // closed ones.
    for (const TevraTableFieldType& column : table->fields)
        (closed >> column.id) & 1 ? TableDisableColumn(table, column.id, 0)
                                  : TableEnableColumn(table, column.id);
    if (line) {
        ReplaceFilter(table, kSite, new SubLevelFilter(GetSiteListPtr(), 0));
        // The list offers the bins of the line's present site. It is out of date once the site
        // changes, which is why OnTableDataChanged activates the row again.
        ReplaceFilter(table, kBin, new ParentFilter(GetSiteListPtr(), line->GetSite().GetRecNum()));
        if (StockPrefs().GetWasRSBOn())
            OfferBinsHolding(TableGetObjHandle(table, kBin), line->GetItem(), line->GetSite(), "");
    }
    // Comes last and also runs for a row without a line, so it must cope with null.
    SetupOrderCells(table, line);
}

// A bin needs a site, and so do numbers where there are several; a date needs its lot.
uint64_t Form::ClosedStockCellsOf(const CItemTarget& line) const {
    constexpr int32_t kOneUnitAnItem = 1;
    const CItem& item = line.GetItem();
    const bool hasSite = line.GetSite().IsValid();
    uint64_t closed = 0;
    if (!hasSite) closed |= Cells({kBin});
    // With a single site no site has to be named, so only the item's own tracking decides. With
    // several, the numbers wait until the line has a site.
    if (!NumberPrefs().GetSerialNumberTracking(item) || (StockPrefs().GetMultiSite() && !hasSite))
        closed |= Cells({kSerialNumbers});
    // A form that sends goods back may show the date column, but nobody can type in it there.
    if (!ReceivesGoods() || line.GetSerialNumber().IsEmpty() ||
        !NumberPrefs().GetExpirationDateTracking(item))
        closed |= Cells({kExpirationDate});
    // A unit that is on the line keeps the cell open even if the item itself has no set of units.
    if (StockPrefs().GetUoMFeature() == kOneUnitAnItem ||
        (item.GetUnitSet().IsNotValid() && line.GetUnit().IsNotValid()))
        closed |= Cells({kUnit});
    return closed;
}

void Form::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    // Item rows are handled entirely here; Base sees only rows of other tables.
    if (KindOfTable(table) != kItemTable) return Base::OnTableActivateRow(table, row);
    // The cells are set up first, then their lists are filled. Both steps accept an empty row.
    SetupItemTableRow(table, row);
    FillCellLists(table, ItemLine(row));
}

// --- Rows ---

int32_t Form::OnTableGetNumToDel(TevraTableTag* table, int64_t row) {
    // An item row may take others with it, such as the lines of its group. Expense rows always go
    // one by one.
    return KindOfTable(table) == kItemTable ? GetTransaction()->GetNumTargetsToDelete(int32_t(row)) : 1;
}

bool Form::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    const bool isItems = KindOfTable(table) == kItemTable;
    // The row is not deleted now if the helper takes over the deletion of its whole group. The
    // false tells the table to leave the row in place.
    if (isItems && !IsFollowingRows() && DeleteGroupOfEndLater(table, *GetTransaction(), int32_t(row)))
        return false;
    const bool isDeleted = Base::OnTableDeleteRow(table, row, count);
    // The search count and the order fields depend on the item lines, so they are renewed only
    // when such a line really went.
    if (isDeleted && isItems) {
        TellRibbon("SearchFound=%d", GetTransaction()->GetSearchMatchCount());
        SetPurchaseOrderFields();
    }
    // Runs for both tables and even after a refused deletion, since expense lines count towards
    // the taxes as well.
    SetupTotalTaxFields();
    return isDeleted;
}
