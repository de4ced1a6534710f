#pragma once
// The two small modal windows of billing groups.

#include "host/ground/base/tstring.h"

bool AskGroupName(Util::TString& name);  // of a new one; false: cancelled
void ShowManageWindow();                 // renames and deletes
