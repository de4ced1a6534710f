#pragma once
// Preferences about stock: warnings, prices that follow costs, assemblies (preffamily.h).

#include "host/books/settingsstore/preffamily.h"

class DateType32;

// clang-format off
#define STOCK_PREFERENCES(PREF) \
    PREF(bool, Inventory) \
    PREF(bool, EnhancedInventoryReceiving) \
    PREF(bool, AlternateVendors) \
    PREF(bool, MultiSite) \
    PREF(bool, RSB) \
    PREF(int32_t, UoMFeature) \
    PREF(bool, PreventNegativeQOH) \
    PREF(bool, AvailIsOnHandMinusOnSO) \
    PREF(bool, IncludeBuildsInQtyAvail) \
    PREF(bool, WarehouseReceiveWorkflowEnabled) \
    PREF(bool, BarcodeStyleEnabled) \
    PREF(int32_t, MarkupCostChange, "3") /* a purchase at another cost: the item's 1 follows, 2 stays, 3 asks */ \
    PREF(int32_t, MarkupPriceChange, "3") /* the same for its price */ \
    PREF(int32_t, MarkupDefinition, "1") /* 1 percent over the cost, 2 an amount */ \
    PREF(int32_t, AssemblyMarkup) /* 1: the price of an assembly follows its cost */ \
    PREF(bool, LandedCost) \
    PREF(bool, BlockIfSiteQtyNegative) \
    PREF(bool, BuildSubAssemblies) \
    PREF(bool, TransferPrefillQty) \
    PREF(DateType32, LatestInvCondenseDate) \
    PREF(int32_t, RoundingMethod) /* of changed prices, see BalTypeRounder */ \
    PREF(int64_t, RoundTo, "1000") /* in 1/100,000, and so is the next */ \
    PREF(int64_t, RoundingOffset) \
    PREF(bool, UseBarcodes, "1") \
    PREF(bool, WarnZeroQOH, "1") /* when a sale takes more than there is */ \
    PREF(bool, WarnPerLocation) \
    PREF(bool, QOHWarnPerRSB) \
    PREF(bool, WarnButNotBlockZeroQOH, "1") /* with a message, not the window of quantities */ \
    PREF(int32_t, WarnSalesQty) /* 1: orders and builds count as taken */
// clang-format on

class StockPrefs : public PrefFamily {
  public:
    using PrefFamily::PrefFamily;
    STOCK_PREFERENCES(DECLARE_PREF)

    bool IsWarehouseReceiveWorkflowEnabled() const;  // purchase orders tell how far they are received
    bool IsPickWorkflowEnabled() const;              // sales orders tell how far they are picked and packed
    bool GetWasRSBOn() const;                        // bins are used, or were once
    bool CanShowAlternateVendorsUI() const { return GetAlternateVendors(); }
    bool IsBarcodeStyleEnabled() const { return GetBarcodeStyleEnabled(); }
};
