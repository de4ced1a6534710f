/*
 * Holds one argument object for the whole program, built at first use; a command without a site
 * replaces the site of an earlier one with -1.
 */
#include "src/edit/commandarguments.h"

#include "host/commandshell/arguments.h"

CArguments& SharedCommandArguments() {
    static CArguments arguments;
    return arguments;
}

void SetArgsAdjustQOH(const CArguments& arguments) {
    constexpr int32_t kNoSite = -1;
    int32_t site = kNoSite;
    bool hasSite = arguments.GetInt("SiteID", site);
    SharedCommandArguments().PutLong("SiteID", site);
    Util::TString params;
    if (hasSite && arguments.GetString("AdjustQtyParams", params))
        SharedCommandArguments().PutString("AdjustQtyParams", params.c_str());
}
