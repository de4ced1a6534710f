#pragma once
// What online invoicing says to the user: the entries of its list of texts.

#include <cstdint>

namespace OnlineTexts {

constexpr int16_t kList = 31400;
enum Entry : int32_t {
    kConsentTitle = 1,
    kConsent = 2,
    kSignUpTitle = 3,
    kSignUp = 4,
    kTryTitle = 5,
    kTry = 6,
    kNotVoided = 7,
    kNotDeleted = 8,
    kPayOnline = 9,
};

}  // namespace OnlineTexts
