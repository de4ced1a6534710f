#pragma once
// How the card service reports on the move of a company to a single payments account: whether it may move,
// and how far it has come. The local stand-in sends none.

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "host/ground/base/tstring.h"

struct SPAMigrationDetail {
    int64_t code = 0, time = 0;
    std::string text;
};

// Moving takes the detail along; the texts are shared, and the source keeps them.
struct SPAMigrationEligibilityStatusUpdateMessage {
    SPAMigrationEligibilityStatusUpdateMessage() = default;
    SPAMigrationEligibilityStatusUpdateMessage(SPAMigrationEligibilityStatusUpdateMessage&& other)
        : eligibility(other.eligibility),
          reason(other.reason),
          description(other.description),
          texts(other.texts),
          detail(std::move(other.detail)) {}
    virtual ~SPAMigrationEligibilityStatusUpdateMessage() = default;

    int32_t eligibility = 0, reason = 0;
    std::string description;
    std::array<Util::TString, 4> texts;
    std::unique_ptr<SPAMigrationDetail> detail;
};

struct SPAMigrationStatusUpdateMessage {
    SPAMigrationStatusUpdateMessage() = default;
    SPAMigrationStatusUpdateMessage(SPAMigrationStatusUpdateMessage&& other)
        : texts(other.texts), detail(std::move(other.detail)) {}
    SPAMigrationStatusUpdateMessage& operator=(SPAMigrationStatusUpdateMessage&& other) {
        texts = other.texts;
        if (this != &other) detail = std::move(other.detail);
        return *this;
    }

    std::array<Util::TString, 5> texts;
    std::unique_ptr<SPAMigrationDetail> detail;
};
