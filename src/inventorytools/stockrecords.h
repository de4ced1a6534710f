#pragma once
// What there is of an item at a site and in its bins, as other libraries hand it around.

#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

struct RsbStock {
    int32_t recNum = 0;  // of the bin
    Util::TString name, fullName;
    bool isActive = false;
    BalType quantity;
};

struct SiteStock {
    int32_t recNum = 0;
    Util::TString name;
    BalType quantity;
    bool isActive = false;
    Util::TString description;
    std::vector<RsbStock> bins;
};
