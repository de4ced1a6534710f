// Whether the company can take prepayments. They are offered by the local settings file, on sales orders:
//
//   [Prepayments]
//   Offered=1

#include <string_view>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/salesprefs.h"

bool SalesPrefs::IsPrePaymentFeatureEnabled(const char* name) const {
    const bool isOfEstimates = std::string_view(name).find("ESTIMATE") != std::string_view::npos;
    return !isOfEstimates && KillSwitchHelper::IsFeatureEnabled("Prepayments", "Offered");
}

bool SalesPrefs::GetPrePaymentEnabled(const char* name) const {
    return GetTakePrepayments() && IsPrePaymentFeatureEnabled(name);
}
