#pragma once
// The window that finds stored transactions by what a person remembers of them. It lists what fits while one
// fills it in, the latest first, and opens the chosen one.

#include <cstdint>

class CName;

constexpr uint32_t kFindAnyKind = 0xFFFFFFFF;

// Begins with the kinds of that view; what else the callers give has no field here.
void DoFind(uint32_t view, int16_t subTab = 0, void* criteria = nullptr);
void FindOfName(uint32_t view, const CName& name);
