#pragma once
// Which installation of the program this is.

#include "host/ground/base/tstring.h"

Util::TString GetInstallationID();  // 16 characters, made at the first question and then kept
