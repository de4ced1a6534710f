#pragma once
// The forms library as a module: every form loads its layouts, texts and pictures through this instance.

#include "host/baseruntime/resources.h"

HINSTANCE GetTabrixInstance();
