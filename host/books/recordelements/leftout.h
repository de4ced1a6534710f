#pragma once
// Inactive records are left out of lists, drop-downs and runs. But who still owes something, or is owed it, stays
// where others would look for him.

#include <cstdint>

class CAbstractEdListElement;
class EdListTag;

bool IsLeftOut(const CAbstractEdListElement& element);
bool IsLeftOut(EdListTag* list, int32_t recNum);

// A list hands in which of its inactive records are still needed.
struct StaysThoughInactive {
    explicit StaysThoughInactive(bool (*stays)(const CAbstractEdListElement& element));
};
