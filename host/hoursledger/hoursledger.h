#pragma once
// Recorded time and estimates. Neither is kept here yet.

#include "host/base/system.h"

HINSTANCE GetZORRINInstance();  // module of the estimate's layout and texts
