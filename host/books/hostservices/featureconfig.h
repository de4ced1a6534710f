#pragma once
// Which features several users may run at once on the same name. None: each takes its lock.

#include <cstdint>

#include "host/ground/base/tstring.h"

class MUFeatureConfig {
  public:
    static MUFeatureConfig* GetFeatureConfigInstance() {
        static MUFeatureConfig config;
        return &config;
    }
    int32_t getValue(const Util::TString& /*key*/) const { return 0; }  // not 0: no lock is needed

    const Util::TString estimateToInvoice = "EstimateToInvoice";
};
