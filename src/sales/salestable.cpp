/*
 * Connects the line table of a sales window to CSalesTxnUI and checks its lines. SalesUITableProc
 * looks a message up in kMessages, calls the matching method of the form, and passes what is not
 * listed on to the style table. Other methods format, show or hide columns by the settings. Serial
 * or lot numbers and expiry dates are checked when a row is left, and OnPreLockValidate goes over
 * the numbers of the rows again before the transaction is locked. Both ways meet in
 * AreNumbersValid, which also clears the mark that numbers were changed.
 */
#include "src/sales/salestable.h"

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messagecount.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/sales/finditems.h"
#include "src/sales/salestabrix.h"

namespace {

// Bundles one table message for the handlers below. What w and l mean depends on the message: a
// column number, a pointer to be filled, or two 16-bit values packed into one.
struct SalesTableMessage {
    CSalesTxnUI& form;
    TevraTableTag* table;
    int64_t w, l;
    int64_t row;  // the current one
};
using T = SalesTableMessage&;

// clang-format off
constexpr EventRow<SalesTableMessage> kMessages[] = {
    {kTableValidateRow, [](T m) { return !m.form.OnTableValidateRow(m.table, To<PopValidateRowInfo>(m.w), 0); }},
    {kTableDropWidth,   [](T m) { return m.form.OnTableGetSelectionListWidth(m.table, m.row, int16_t(m.w)); }},
    {kTableDropTabs,    [](T m) { m.form.OnTableGetSelectionListTabStops(m.table, m.row, int16_t(m.l), To<int16_t>(m.w)); }},
    {kTableEntryCount,  [](T m) { return m.form.OnTableGetUserFieldCount(m.table, m.row, int16_t(m.w)); }},
    {kTableEntryText,   [](T m) { m.form.OnTableGetUserFieldLabel(m.table, m.row, int16_t(m.w), To<char>(m.l)); }},
    {kTableEntryValue,  [](T m) { m.form.OnTableGetUserFieldValue(m.table, m.row, int16_t(m.w), To<char>(m.l)); }},
    {kTableEntryJustify,[](T m) { return m.form.OnTableGetSelectionFieldJustification(
                                      m.table, m.row, int16_t(m.w), int16_t(m.l >> 16), int16_t(m.l)); }},
    {kTableMayDrop,     [](T m) { return m.form.OnSelListMayIActivate(m.table, int16_t(m.w)); }},
};
// clang-format on
constexpr EventTable kTable(kMessages);

// These are not the column numbers of the table itself; OwnColumn turns them into those of the
// window at hand.
constexpr int16_t kExpiryDate = 51, kVendor = 53;  // by their usual numbers

}  // namespace

int64_t SalesUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    // Messages outside the table go on unchanged, so a new row in kMessages takes that message
    // away from the style table.
    if (!kTable.Serves(message)) return StyleUITableProc(table, message, w, l);
    // A listed message for a window that is no sales form is answered with 0 and is not handed on.
    auto* form = dynamic_cast<CSalesTxnUI*>(FormOfWindow(FormWinGetHandleFromTable(table)));
    return form ? kTable.Serve(message, {*form, table, w, l, table->currentRow}) : 0;
}

void SalesTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    // The style binds its columns first; the tax code is then added for the same row.
    StyleTableData::AllocateBinders(transaction, row);
    Bind(kColSalesTaxCode, GetLine().SalesTaxCodeBinder());
}

CSalesTxnUI::Procedures CSalesTxnUI::GetProcedures() const {
    // Starts from the procedures of the style and replaces just the one for lines, so the others
    // stay in force.
    Procedures procedures = CStyleUI::GetProcedures();
    procedures.lines = &SalesUITableProc;
    return procedures;
}
StyleTableData* CSalesTxnUI::AllocTableBuffer() {
    return new SalesTableData(this);
}
CItemTarget* CSalesTxnUI::AllocDummyTarget(TargType* line) {
    return new CSalesItemTarget(nullptr, line);
}

// --- Its columns ---

void CSalesTxnUI::AddLineFormats() {
    constexpr int16_t kSalesItems = 16;
    TevraTableTag* table = GetLineTable();
    // Where the window inverts, a stored -3 is shown as 3. The sign is turned for quantity and
    // amount alike but not for the prices, so that quantity times price still agrees with the
    // amount.
    const int32_t turned = InvertAmountAndQuantity() ? kFormatSignReversed : 0;
    TableSetFieldFormat(table, GetQuantityColumnObjID(), kFormatQuantity | turned);
    TableSetFieldFormat(table, GetAmountColumnObjID(), turned);
    for (int16_t column : {GetPriceColumnObjID(), GetBasePriceColumnObjID(), GetCostPriceColumnObjID()})
        TableSetFieldFormat(table, column, kFormatPrice | kFormatAmountOrPercent);
    TableDisableColumn(table, GetBasePriceColumnObjID(), 0);
    TableDisableColumn(table, GetCostPriceColumnObjID(), 0);
    TableChangeColumnView(table, GetItemColumnObjID(), kSalesItems);
}

// Each column is either shown or hidden outright, so calling this again after a change of settings
// brings the table up to date.
void CSalesTxnUI::HideUnusedColumns() {
    TevraTableTag* table = GetLineTable();
    SalesPrefs().GetEnhancedPricing() ? TableShowColumn(table, GetBasePriceColumnObjID(), 0)
                                      : TableHideColumn(table, GetBasePriceColumnObjID(), 0);
    if (NumberPrefs().GetExpirationDateTracking() && NumberPrefs().GetExpirationDateSales()) {
        TableShowColumn(table, OwnColumn(kExpiryDate), 0);
        // The expiry date can be seen here but not typed in, and it takes both settings to show
        // it.
        TableDisableColumn(table, OwnColumn(kExpiryDate), 0);
    } else {
        TableHideColumn(table, OwnColumn(kExpiryDate), 0);
    }
    SalesPrefs().IsTxnVendorFieldEnableForTabrixs(GetView()) ? TableShowColumn(table, OwnColumn(kVendor), 0)
                                                             : TableHideColumn(table, OwnColumn(kVendor), 0);
}

void CSalesTxnUI::ShowButtonsOfCells(TevraTableTag* table, CSalesItemTarget& line) {
    TurnOnOffPricingBtn(table, &line);
    ItemAvailability::TurnOnOffQtyWAvlBtn(TableGetObjHandle(table, GetQuantityColumnObjID()), line.GetItem(),
                                          line.GetUnit(), Sale().GetDate(), line.GetSite());
}

// --- Its lines ---

bool CSalesTxnUI::HasItemBeenUsed(const CItem& item) const {
    // An item that is not valid ends the loop before the first row, so blank lines are not taken
    // for a match.
    for (int32_t row = 0; item.IsValid() && row < Sale().GetItemTargetCount(); ++row) {
        if (Sale().GetItemTarget(row)->GetItem() == item) return true;
    }
    return false;
}

bool CSalesTxnUI::MaybeAddExistingMultipleItems() {
    return FindAndAddItemsToTxn<CSalesTxnUI, CSalesTransaction, CSalesItemTarget>(this, GetView());
}

// Lines that came from an estimate may sell more than there is, which nobody has been told.
void CSalesTxnUI::CheckAllQuantities() {
    for (int32_t row = 0; CSalesItemTarget* line = GetSalesLine(row); ++row) {
        // The mark of an earlier warning is cleared first, so that the check starts afresh for
        // this line.
        line->SetWarnedQtyLT0(false);
        Sale().CheckLineQuantity(line, false);
    }
}

// --- Before a changed row is left ---

static constexpr uint8_t kTells = 1;

bool CSalesTxnUI::OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo*, int32_t) {
    CSalesItemTarget* line = GetSalesLine(table->currentRow);
    // A row without a sales line, or with an item that is not kept in stock, has nothing to check
    // and may be left.
    if (!line || !line->GetItem().IsInventoryOrAssembly()) return true;
    if (!AreNumbersValid(*line)) return false;
    // The date is looked at only after the numbers have passed, and only if it was changed on a
    // line that has a number.
    const bool hasNewDate = NumberPrefs().GetExpirationDateTracking() && !line->GetSerialNumber().IsEmpty() &&
                            line->IsExpDateFieldsDirty();
    return !hasNewDate ||
           PassesUnlessTold([line] { return GeneralExpDateValidation(line, kTells, nullptr); });
}

// Checks the form of the numbers and then how they fit the stock. The line passes at once if the
// settings, the item or the line itself call for no check.
bool CSalesTxnUI::AreNumbersValid(CSalesItemTarget& line) {
    const bool isChecked = NumberPrefs().GetSerialNumberSales() &&
                           NumberPrefs().GetSerialNumberTracking(line.GetItem()) &&
                           ShouldDoSerialLotNumberValidationForLineItem(&line);
    if (!isChecked) return true;
    // Null for a line that has not been stored yet, as OnPreLockValidate also relies on.
    auto* stored = const_cast<TargType*>(Sale().FindStored(line));
    // The result is kept and not returned at once, so the stock check below runs even if this one
    // fails.
    const bool areWellFormed =
        PassesUnlessTold([&] { return GeneralSerialOrLotNumberValidation(&line, kTells, nullptr, nullptr); });
    // What a customer brings back is not in stock, and must not be.
    const bool comesBack = IsGTZero(line.GetQuantityHeuristic());
    const bool fitTheStock = PassesUnlessTold([&] {
        return comesBack ? IncomingSerialOrLotNumberValidation(&line, stored, kTells, nullptr)
                         : OutgoingSerialOrLotNumberValidation(&line, stored, kTells, nullptr);
    });
    // Cleared whatever the outcome. In OnPreLockValidate a stored line is therefore due again only
    // after its numbers were changed anew.
    line.SetSerialOrLotNumberFieldsDirty(false);
    return areWellFormed && fitTheStock;
}

// Lines that were split by the dates of their numbers, or that came from an order, may never have been left.
// A new one that must have numbers is asked for them until it has.
bool CSalesTxnUI::OnPreLockValidate() {
    for (int32_t row = 0; CSalesItemTarget* line = GetSalesLine(row); ++row) {
        // Being new and needing numbers makes a line due even without a change, so clearing the
        // mark does not let it slip through the next attempt.
        const bool mustHaveThem = !Sale().FindStored(*line) &&
                                  IsSerialLotMandatoryCheckApplicable(line->GetItem(), GetTransaction());
        const bool isDue = line->IsSerialOrLotNumberFieldsDirty() || mustHaveThem;
        if (!isDue || !line->GetItem().IsInventoryOrAssembly() || AreNumbersValid(*line)) continue;
        // Stops at the first row that fails and selects it, so the user lands on the line to
        // correct. Later rows wait for the next attempt.
        TableSelectRow(GetHTable(GetHFormWin()), row, 1, -1, 0);
        return false;
    }
    // The checks of the style run only once the numbers of the lines have passed.
    return CStyleUI::OnPreLockValidate();
}
