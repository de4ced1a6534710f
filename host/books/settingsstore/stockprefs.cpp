/*
 * Answers about bins and warehouse workflows that the stored preferences alone do not give.
 */
#include "host/books/settingsstore/stockprefs.h"

#include <algorithm>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/switches.h"

bool StockPrefs::GetWasRSBOn() const {
    const std::vector<int32_t>& sites = GetSiteListPtr()->Order();
    // A sub-site left in the list counts even with RSB off; the sites are looked at only then.
    return GetRSB() || std::ranges::any_of(sites, [](int32_t site) { return CSite(site).GetIsSubSite(); });
}

bool StockPrefs::IsWarehouseReceiveWorkflowEnabled() const {
    // Either one is enough, while picking below depends on its switch alone.
    return GetWarehouseReceiveWorkflowEnabled() ||
           KillSwitchHelper::IsFeatureEnabled("ReceiveWorkflow", "Offered");
}
bool StockPrefs::IsPickWorkflowEnabled() const {
    return KillSwitchHelper::IsFeatureEnabled("PickWorkflow", "Offered");
}
