#pragma once
// What a property's setter answers when no other value would do either. The field then shows again what is
// stored, so that the user isn't held there.

#include "host/ground/base/system.h"

constexpr HRESULT kErrFixedValue = HRESULT(0x80041F76);
