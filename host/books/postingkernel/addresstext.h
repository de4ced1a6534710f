#pragma once
// An address as one text of several lines, as people type it into its box.

#include "host/books/postingkernel/storedfields.h"

constexpr HRESULT kErrAddressTooLong = HRESULT(0x80041016);

Util::TString JoinAddress(const AddressLines& address);
// A line that is too long goes on below, as long as another is free.
AddressLines SplitAddress(const Util::TString& text);

bool FitsAddress(const Util::TString& text);  // its lines take all of it

HRESULT ValidateAddressLines(const Util::TString& text);
// What comes from a list is cut to fit, but nothing that somebody types.
HRESULT ValidateTypedAddress(const Util::TString& text);
