// The components of a build.

#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messagecount.h"
#include "src/framework/resultreporting.h"
#include "src/inventory/builditem.h"
#include "src/inventory/stockwindows.h"
#include "src/styleforms/styletabledata.h"

namespace {

// Row buffer for the lines of a build. The base binds the usual columns first; three of them are
// then bound to values of a build line, so their column names don't tell what they hold here.
class BuildAssemblyTableData : public StyleTableData {
  public:
    using StyleTableData::StyleTableData;
    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        StyleTableData::AllocateBinders(transaction, row);
        // The cast isn't checked at run time: it relies on this form's lines being
        // CBuildAssemblyItemTarget objects.
        auto& line = static_cast<CBuildAssemblyItemTarget&>(GetLine());
        Bind(kColStatus, line.ItemTypeBinder());
        Bind(kColCurrentPercent, line.PerItemQtyBinder());
        Bind(kColEstimateQuantity, line.QtyOnHandBinder());
    }
};

}  // namespace

StyleTableData* CBuildAssemblyUI::AllocTableBuffer() {
    return new BuildAssemblyTableData(this);
}

// Splits the messages between two table procedures. Cell and row validation and the dropping of
// tabs go to the transaction form's own, the rest to the style one. Both take the same arguments,
// so only the function pointer differs.
int64_t CBuildAssemblyUI::LinesProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    const bool isOwn =
        message == kTableValidateCell || message == kTableValidateRow || message == kTableDropTabs;
    return (isOwn ? &CTransactionForm::TableProc : &StyleUITableProc)(table, message, w, l);
}

// --- Which cells there are, and which take input ---

void CBuildAssemblyUI::ShowColumns() {
    TevraTableTag* table = GetLineTable();
    const bool hasNumbers = TracksNumbers() && NumberPrefs().GetSerialNumberAssembly();
    const std::pair<Column, bool> places[] = {
        {kColumnUnit, ShowsUnits(Build())},
        {kColumnSite, StockPrefs().GetMultiSite()},
        {kColumnBin, StockPrefs().GetMultiSite() && StockPrefs().GetRSB()}};
    // This loop only hides. A used column isn't forced into view, unlike the two ShowColumn calls
    // below, which pass the state either way.
    for (const auto& [column, isUsed] : places) {
        if (!isUsed) TableHideColumn(table, column, 0);  // else the template decides
    }
    ShowColumn(table, kColumnNumbers, hasNumbers);
    // Expiry dates hang on the numbers: without that column this one goes too, whatever the date
    // settings say.
    ShowColumn(table, kColumnExpiry,
               hasNumbers && NumberPrefs().GetLotNumberTracking() &&
                   NumberPrefs().IsExpirationDateFeatureEnabled() &&
                   NumberPrefs().GetExpirationDateAssembly());
    for (int16_t column : {kColumnType, kColumnExpiry}) EnableColumn(table, column, false);
    // A build quantity of zero leaves the needed column without input; the per-item column is
    // ruled row by row in EnableDisableColumns.
    EnableColumn(table, kColumnNeeded, IsNonZero(Build().GetQuantityToBuild()));
    FormWinSetObjEnabled(GetHFormWin(), kTable, Build().GetAssemblyItem().IsValid());
}

// Sets which cells of one row take input, from its item and site. A row without a component leaves
// the columns as they were.
void CBuildAssemblyUI::EnableDisableColumns(TevraTableTag* table, int64_t row) {
    const Component* line = Build().GetComponent(int32_t(row));
    if (!line) return;
    const CItem& item = line->GetItem();
    const bool isStocked = item.IsInventoryOrAssembly(), hasSite = line->GetSite().IsValid();
    EnableColumn(table, kColumnPerItem, item.IsValid());
    EnableColumn(table, kColumnSite, isStocked);
    EnableColumn(table, kColumnBin, isStocked && hasSite);
    // A site is asked for first only where there are several; with multi-site off, a stocked and
    // tracked item is enough.
    EnableColumn(table, kColumnNumbers,
                 isStocked && NumberPrefs().GetSerialNumberTracking(item) &&
                     (hasSite || !StockPrefs().GetMultiSite()));
    // A line that already has a unit keeps the cell open even if its item has no unit set.
    EnableColumn(
        table, kColumnUnit,
        StockPrefs().GetUoMFeature() != 1 && (item.GetUnitSet().IsValid() || line->GetUnit().IsValid()));
}

// Per-item quantities borrow the format of the needed column, so that both read alike.
int32_t CBuildAssemblyUI::OnTableGetFormattingInfo(TevraTableTag* table, int64_t row, int16_t column) {
    return CStyleUI::OnTableGetFormattingInfo(table, row,
                                              column == kColumnPerItem ? int16_t(kColumnNeeded) : column);
}

// The cell objects are fitted out anew for the row that becomes active, as their lists depend on
// its item, unit and site. The false at the end renews the offered bins but leaves the line's bin
// alone.
void CBuildAssemblyUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CStyleUI::OnTableActivateRow(table, row);
    Component* line = Build().GetComponent(int32_t(row));
    if (!line) return;
    ItemAvailability::TurnOnOffQtyWAvlBtn(TableGetObjHandle(table, kColumnNeeded), line->GetItem(),
                                          line->GetUnit(), Build().GetDate(), line->GetSite());
    m_perItemUnits->SetupTxnUnitCombo(TableGetObjHandle(table, kColumnPerItem), line);
    OfferSitesOnly(TableGetObjHandle(table, kColumnSite));
    SetRSBDropDownForComponent(*line, false);
}

// Offers the bins of the line's site, then those holding its item and number. Only with fills set
// is a bin also picked from that second result and written to the line.
void CBuildAssemblyUI::SetRSBDropDownForComponent(Component& line, bool fills) {
    if (!StockPrefs().GetRSB()) return;
    FormObjTag* cell = TableGetObjHandle(GetLineTable(), kColumnBin);
    OfferBinsOf(cell, line.GetSite());
    BinMap bins = OfferBinsHolding(cell, line.GetItem(), line.GetSite(), line.GetSerialNumber());
    if (!fills) return;
    line.SetRSBSite(CSite(SerialNumberQueries::GetAutoFillRecNumForSales(line.GetItem().GetRecNum(),
                                                                         line.GetSite().GetRecNum(), bins)));
}

void CBuildAssemblyUI::OnTableGetSelectionListTabStops(TevraTableTag*, int64_t, int16_t column,
                                                       int16_t* stops) {
    if (column == kColumnNumbers) PutTabStopsOfNumberList(stops);
}

// --- Changes ---

void CBuildAssemblyUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CStyleUI::OnTableDataChanged(table, row, column);
    Component* line = Build().GetComponent(int32_t(row));
    if (!line) return;
    // Item and site decide which cells are open and which bins fit, so both are worked out again
    // here and a bin is filled in.
    if (column == kColumnItem || column == kColumnSite) {
        EnableDisableColumns(table, row);
        SetRSBDropDownForComponent(*line, true);
    }
    if (column == kColumnItem) ShowHideBuildSubAssembliesCheckBox();
    ShowStock();
    if (column == kColumnNeeded || column == kColumnPerItem || column == kColumnSite)
        HandleQtyExceededForSiteWarning(line->ValidatePerItemQtyForSite(), false);
}

bool CBuildAssemblyUI::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    // If the base refuses the deletion, the rows still stand and the stock display needs no
    // renewal.
    if (!CStyleUI::OnTableDeleteRow(table, row, count)) return false;
    ShowStock();
    return true;
}

bool CBuildAssemblyUI::OnTableValidateField(TevraTableTag* table, PopValidateInfo* info, const void* value) {
    const Component* line = Build().GetComponent(int32_t(table->currentRow));
    const bool isQuantity = info->column == kColumnNeeded || info->column == kColumnPerItem;
    // These tests must come before the cast below: only the two quantity columns are read as a
    // BalType. With messages barred, the value passes without a check.
    if (!line || !isQuantity || !info->mayShowMessages) return true;
    const BalType& typed = *static_cast<const BalType*>(value);
    return MayBeShort(
        info->column == kColumnNeeded ? line->ValidateUOMQuantity(typed) : line->ValidatePerItemQty(typed),
        Build().GetQuantityToBuild());
}

bool CBuildAssemblyUI::OnTableValidateRow(TevraTableTag*, PopValidateRowInfo* info, int32_t) {
    Component* line = Build().GetComponent(int32_t(info->row));
    // Only a stocked, tracked item whose number was touched since the last check goes further;
    // other rows pass at once.
    if (!line || !NumberPrefs().GetSerialNumberAssembly() ||
        !NumberPrefs().GetSerialNumberTracking(line->GetItem()) || !line->IsSerialOrLotNumberFieldsDirty() ||
        !line->GetItem().IsInventoryOrAssembly())
        return true;
    // The duplicate check runs first, and a failure there skips the check against outgoing
    // numbers. That one compares with the stored line of the same row.
    const bool passes = PassesUnlessTold([&] {
        return DuplicateSerialNumberValidation(line->GetSerialNumber(), line->GetItem(), 0, 1, nullptr) &&
               (!NumberPrefs().GetSerialNumberTracking() ||
                OutgoingSerialOrLotNumberValidation(line, StoredLineOfRow(Build(), info->row), 1, nullptr));
    });
    line->SetSerialOrLotNumberFieldsDirty(false);
    return passes;
}
