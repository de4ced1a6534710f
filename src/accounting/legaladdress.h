#pragma once
// Some agencies take an e-payment only from a company that has given its address.

#include "host/ground/base/tstring.h"

void TrackEPayButton();
bool HasLegalAddressFor(const Util::TString& agency);  // the user may enter it now; false: he was told
