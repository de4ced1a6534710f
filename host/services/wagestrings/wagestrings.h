#pragma once
// Layouts and texts of the payroll windows. Without payroll the host's own resources serve.

#include "host/ground/base/system.h"

HINSTANCE GetKXPInstance();
