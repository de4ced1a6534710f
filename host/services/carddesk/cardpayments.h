#pragma once
// Payments by card. No card service is set up here, so nothing is charged; a payment only keeps how it was
// entered.

#include <cstdint>
#include <vector>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

enum IMSPaymentEntryType : int32_t {};  // how a payment was entered; only passed on, 0 none

HINSTANCE GetMASInstance();  // module of the texts about card payments

// Lists in the arguments of a command: "17;18". Negative: a piece is no number.
HRESULT ConvertUnsignedLongsInStringToVector(const Util::TString& text, const char* separator,
                                             std::vector<uint32_t>& values);
HRESULT ConvertSubStringsInStringToVector(const Util::TString& text, const char* separator,
                                          std::vector<Util::TString>& values);
