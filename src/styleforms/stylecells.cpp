// The cells of a line in the template forms: which of them take input, how they show and what drops from
// them, by the kind of the line's item, its site and the preferences.

#include <algorithm>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/subtotalfields.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/approvals.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styletabledata.h"

using namespace KxEnumerations;

// --- Which columns a kind of line has ---

namespace {

// A letter for each column of the rows below: x it takes input, - it doesn't, ? by the line's price
// (quantity) or by the tax model (the rate of a tax), anything else stays as it was.
struct KindRow {
    int32_t kind;
    // Nine letters at the even positions, with spaces between. The first eight follow the order of
    // the array in EnableByKind, and the ninth is for the custom fields. A space in place of a
    // letter leaves the column alone, as the item column for the two kinds of sales tax.
    const char* columns;
};
// clang-format off
constexpr KindRow kKinds[] = {
    //                    description
    //                    | rate
    //                    | | quantity
    //                    | | | unit
    //                    | | | | amount
    //                    | | | | | tax code
    //                    | | | | | | item
    //                    | | | | | | | class
    //                    | | | | | | | | custom fields
    {kItemService,       "x x ? x x x x x x"},
    {kItemInventory,     "x x ? x x x x x x"},
    {kItemAssembly,      "x x ? x x x x x x"},
    {kItemNonInventory,  "x x ? x x x x x x"},
    {kItemFixedAsset,    "x - - - x x x x x"},
    {kItemOtherCharge,   "x x ? x x x x x x"},
    {kItemSubtotal,      "x - - - - - x - -"},
    {kItemGroup,         "- - x x - - x - -"},
    {kItemDiscount,      "x x - - x x x x x"},
    {kItemPayment,       "x x - - x - x x x"},
    {kItemSalesTax,      "x ? ? - x -   x -"},
    {kItemSalesTaxGroup, "x - - - x -   - -"},
    {kItemGroupEnd,      "x - - - - - - - x"},
};
// clang-format on

// An empty line is one for a service until it has its item.
int32_t KindOf(const CTarget& line) {
    const ItemTypeType type = line.GetItem().GetType();
    return type == kItemNone ? kItemService : type;
}

void Enable(TevraTableTag* table, int16_t column, bool isOn) {
    isOn ? TableEnableColumn(table, column) : TableDisableColumn(table, column, false);
}

void EnableCustomFields(CStyleUI& form, TevraTableTag* table, bool isOn) {
    for (int32_t field = 0; field < kCustomItemFields; ++field)
        Enable(table, form.OwnColumn(ItemCustomColumn(field)), isOn);
}

}  // namespace

void CStyleUI::EnableDisableColumns(TevraTableTag* table, int64_t row) {
    CItemTarget* line = GetTransaction()->GetItemTarget(int32_t(row));
    if (!line) return;
    const PrefsTag* prefs = PrefGetPrefHandle();
    const CItem& item = line->GetItem();
    // A line with a memo but neither account nor item, although accounts are required, is just a
    // remark. It has nothing to count or to price.
    const bool isOnlyText = prefs->GetRequireAccnts() && line->GetAccnt().IsNotValid() && item.IsNotValid() &&
                            !line->GetMemo().IsEmpty();
    if (isOnlyText) {
        for (int16_t column : {GetQuantityColumnObjID(), GetUnitColumnObjID(), GetPriceColumnObjID(),
                               GetAmountColumnObjID(), GetSalesTaxCodeColumnObjID(), GetSiteColumnObjID()})
            TableDisableColumn(table, column, false);
    } else {
        // Comes first, because it switches columns on as well as off. The steps after it take away
        // what preferences or approvals rule out, and would be undone in the other order.
        EnableByKind(table, *line);
        constexpr int32_t kOneUnit = 1;
        const bool hasUnits = item.GetUnitSet().IsValid() || line->GetUnit().IsValid();
        // The row of the kind may have opened the unit column, but there is nothing to choose with
        // a single unit per item, or when neither the item nor the line has any.
        if (StockPrefs().GetUoMFeature() == kOneUnit || !hasUnits)
            TableDisableColumn(table, GetUnitColumnObjID(), false);
    }
    EnableBins(table, row, !isOnlyText && item.IsInventoryOrAssembly());

    constexpr auto kLines = ApproveUITransChangedFields(2);
    // If a change to these fields isn't approved, class and custom fields are closed whatever the
    // kind of the line says.
    if (ApproveUITransChanged(kLines).ApproveAll().Failed()) {
        TableDisableColumn(table, OwnColumn(kColClass), false);
        EnableCustomFields(*this, table, false);
    }
    Enable(table, GetManPartNumColumnObjID(), item.IsValidManPartNumType());
    // This and the barcode column are closed for all kinds of lines when their feature is on.
    if (StockPrefs().IsWarehouseReceiveWorkflowEnabled())
        TableDisableColumn(table, GetReceivedStatusColumnObjID(), true);
    if (StockPrefs().IsBarcodeStyleEnabled()) TableDisableColumn(table, OwnColumn(kColBarcode), true);
}

void CStyleUI::EnableByKind(TevraTableTag* table, const CItemTarget& line) {
    const int32_t kind = KindOf(line);
    // The result is used without a test for the end of the table, so each kind that KindOf can
    // return needs a row in kKinds.
    const char* letters = std::ranges::find(kKinds, kind, &KindRow::kind)->columns;
    const bool isTax = kind == kItemSalesTax;
    // Decides the question marks. For a sales tax it is the tax model; for other kinds a price in
    // percent closes the quantity, so a charge of 10% takes none, while one of 10.00 does.
    const bool isOpen = isTax ? ACECachedValues::UsingExtendedTaxModel() : !line.GetUnitPrice().IsPercent();
    const int16_t columns[] = {GetDescriptionColumnObjID(), GetPriceColumnObjID(),
                               GetQuantityColumnObjID(),    GetUnitColumnObjID(),
                               GetAmountColumnObjID(),      GetSalesTaxCodeColumnObjID(),
                               GetItemColumnObjID(),        OwnColumn(kColClass)};
    auto isOn = [&](char letter) { return letter == 'x' || (letter == '?' && isOpen); };
    for (int16_t column : columns) {
        if (*letters != ' ') Enable(table, column, isOn(*letters));
        // Steps over the letter and the space after it. After eight columns the pointer stands at
        // position 16, the ninth letter, which the line after the loop needs for the custom
        // fields.
        letters += 2;
    }
    EnableCustomFields(*this, table, isOn(*letters));

    const bool isStocked = line.GetItem().IsInventoryOrAssembly();
    Enable(table, GetSiteColumnObjID(), isStocked);
    if (FormObjTag* sites = isStocked ? TableGetObjHandle(table, GetSiteColumnObjID()) : nullptr) {
        constexpr int32_t kWithoutBins = 0;
        // This runs again whenever the columns are set up, so the former filter is removed first;
        // otherwise they would pile up on the list.
        FOEditRemoveFilter(sites, kSubLevelFilter);
        FOEditAddFilter(sites, new SubLevelFilter(GetSiteListPtr(), kWithoutBins));
    }
    // Numbers are kept for each site, so with several sites the line must have its own before a
    // number can be chosen.
    const bool hasNumbers = isStocked && (line.GetSite().IsValid() || !StockPrefs().GetMultiSite()) &&
                            NumberPrefs().GetSerialNumberTracking(line.GetItem());
    // Some forms have no such column.
    if (GetSerialOrLotColumnObjID() != kNoColumn) Enable(table, GetSerialOrLotColumnObjID(), hasNumbers);
    // Relies on the order of the kinds: those up to kItemOtherCharge may have a vendor. An empty
    // line counts as a service and so may have one too.
    Enable(table, OwnColumn(kColVendor), kind <= kItemOtherCharge);
}

// --- Sites and bins ---

void CStyleUI::EnableBins(TevraTableTag* table, int64_t row, bool isStocked) {
    // The line isn't tested here, as EnableDisableColumns has already returned for a row without
    // one.
    const CSite site = GetTransaction()->GetItemTarget(int32_t(row))->GetSite();
    Enable(table, GetRSBColumnObjID(), isStocked && site.IsValid());
    if (!isStocked || site.IsNotValid()) return;
    if (FormObjTag* bins = TableGetObjHandle(table, GetRSBColumnObjID())) {
        // The filter holds the number of one site, so it is replaced each time: the line may have
        // moved to another site, or the list last served another row.
        FOEditRemoveFilter(bins, kParentFilter);
        FOEditAddFilter(bins, new ParentFilter(GetSiteListPtr(), site.GetRecNum()));
    }
    // False keeps the bin that the line has; just the list and the cell are brought up to date.
    SetRSBDropDown(table, row, false);
}

void CStyleUI::SetRSBDropDown(TevraTableTag* table, int64_t row, bool fillDefault) {
    CItemTarget* line = GetTransaction()->GetItemTarget(int32_t(row));
    if (!KX_VERIFY(line)) return;
    const CItem item = line->GetItem();
    const CSite site = line->GetSite();
    FormObjTag* bins = TableGetObjHandle(table, GetRSBColumnObjID());
    // Bins make sense for a stocked item at a known site. Otherwise neither the list nor the line
    // is touched.
    if (site.IsNotValid() || !item.IsInventoryOrAssembly() || !bins || !StockPrefs().GetWasRSBOn()) return;
    // Fills the list and returns the quantities by bin, from which the default below is chosen
    // without reading them again.
    BinMap quantities = OfferBinsHolding(bins, item, site, line->GetSerialNumber());
    // Overwrites the bin of the line, so it is done just when the caller asks for a default. The
    // cell is refreshed afterwards to show it.
    if (fillDefault) line->SetRSBSite(CSite(GetAutoFillRSB(item.GetRecNum(), site.GetRecNum(), quantities)));
    TableRefreshCell(table, row, TableGetColumnPosition(table, GetRSBColumnObjID()));
}
int32_t CStyleUI::GetAutoFillRSB(int32_t item, int32_t site, std::unordered_map<int32_t, BalType>& bins) {
    return SerialNumberQueries::GetAutoFillRecNumForSales(item, site, bins);
}

// One site for all lines takes the place of the ship-to address.
bool CStyleUI::HasSiteForAllLines() {
    // Both methods below start with this test, so without sites, or in an accountant's copy, the
    // ship-to address stays as it is.
    const PrefsTag* prefs = PrefGetPrefHandle();
    return StockPrefs().GetMultiSite() && !prefs->GetIsAccntntCopy() && FormHasInventorySiteDropDownUI();
}
void CStyleUI::ShowSiteListDropDownUI() {
    if (!HasSiteForAllLines()) return;
    constexpr int32_t kShipTo = 3;
    if (const int16_t sites = GetInventorySiteDropDownId(); sites != kNoColumn) {
        const FormField* field = GetFormStyle()->GetFieldManager()->GetFieldByID(kShipTo);
        // The site list takes over the visibility of the ship-to field in the template: where that
        // field is missing or off screen, the list is hidden as well. The ship-to box goes in
        // either case.
        FormWinSetObjShown(GetHFormWin(), sites, field && field->IsOnScreen());
    }
    HideShipToComboBoxUI();
}
void CStyleUI::HideSiteListDropDownUI() {
    if (!HasSiteForAllLines()) return;
    // A form may lack the list, but the ship-to box has to come back all the same.
    if (GetInventorySiteDropDownId() != kNoColumn)
        FormWinHideObj(GetHFormWin(), GetInventorySiteDropDownId());
    ShowShipToComboBoxUI();
}

// --- How cells show, and what drops from them ---

int32_t CStyleUI::OnTableGetFormattingInfo(TevraTableTag*, int64_t row, int16_t column) {
    const CItemTarget* line = GetTransaction()->GetItemTarget(int32_t(row));
    if (!line) return 0;
    // The kind as a single bit, so that isOneOf can test several kinds at once. Kind 3 gives 8;
    // asked for kinds 1 and 3, the mask is 2 + 8 = 10 and the test is true. The kinds must stay
    // below 32 for this.
    const uint32_t kind = 1U << KindOf(*line);
    const auto isOneOf = [kind](auto... kinds) { return (kind & ((1U << kinds) | ...)) != 0; };
    // Where the form holds amounts and quantities with the opposite sign, they are turned for
    // display. Prices are not.
    const int32_t turned = InvertAmountAndQuantity() ? kFormatSignReversed : 0;
    if (column == GetItemColumnObjID()) return isOneOf(kItemGroupEnd) ? kFormatBlankCell : 0;
    if (column == GetAmountColumnObjID()) return turned;
    if (column == GetQuantityColumnObjID()) {
        // Answered before the rest, so the cell gets no special format, but isn't blanked either.
        if (isOneOf(kItemFixedAsset)) return 0;
        // Of the kinds not named here, a line shows a quantity just when its item sums up those of
        // other lines; else the cell is blank.
        const bool hasQuantity = isOneOf(kItemService, kItemInventory, kItemAssembly, kItemNonInventory,
                                         kItemOtherCharge, kItemGroup) ||
                                 SumsQuantities(line->GetItem());
        return hasQuantity ? kFormatQuantity | turned : kFormatBlankCell;
    }
    const bool isPrice = column == GetPriceColumnObjID() || column == GetBasePriceColumnObjID() ||
                         column == GetCostPriceColumnObjID();
    if (!isPrice || isOneOf(kItemFixedAsset)) return 0;
    // These kinds have no price of their own to show.
    if (isOneOf(kItemSubtotal, kItemGroup, kItemSalesTaxGroup, kItemGroupEnd)) return kFormatBlankCell;
    // Stocked items are sold at an amount. The price of the other kinds may also be a percentage,
    // and the format has to allow for both.
    return isOneOf(kItemInventory, kItemAssembly) ? kFormatPrice : kFormatPrice | kFormatAmountOrPercent;
}

int16_t CStyleUI::OnTableGetSelectionListWidth(TevraTableTag*, int64_t, int16_t column) {
    constexpr int16_t kUnits = 220, kQuantities = 100, kSerials = 250, kWithDate = 100, kLots = 350,
                      kLotsWithDate = 500;
    if (column == GetUnitColumnObjID()) return kUnits;
    if (column == GetQuantityColumnObjID()) return kQuantities;
    // 0 asks for no special width; it is also the answer for the number column when neither kind
    // of number is tracked.
    if (column != GetSerialOrLotColumnObjID()) return 0;
    const bool hasDates = NumberPrefs().IsExpirationDateFeatureEnabled();
    // Lots are tested first, so their wider list is used if both kinds are tracked. Serials with a
    // date come to 250 + 100 = 350.
    if (NumberPrefs().GetLotNumberTracking()) return hasDates ? kLotsWithDate : kLots;
    if (!NumberPrefs().GetSerialNumberTracking()) return 0;
    return int16_t(hasDates ? kSerials + kWithDate : kSerials);
}

// Enter leads to the row below the description, unless it goes from field to field everywhere.
bool CStyleUI::OnTableBeforeKey(TevraTableTag*, int16_t column, KeyEvenInfoTag* info) {
    if (column != GetDescriptionColumnObjID() || PrefGetPrefHandle()->GetCrIsTab()) return true;
    int16_t& key = *info->key;
    // The key is changed in place through the pointer, and the table goes on with the new one:
    // Enter becomes down, its counterpart becomes up, and other keys stay. True is returned in any
    // case, so no key is held back here.
    key = key == kKeyEnter ? kKeyDown : key == kKeyEnterUp ? kKeyUp : key;
    return true;
}
