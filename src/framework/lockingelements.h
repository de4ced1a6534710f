#pragma once
// The list records that a window posts to: while it saves, nobody else changes or deletes them.

#include <vector>

class CAbstractEdListElement;

// All or none. When one is refused, the user hears after the present event who has it.
bool LockForSave(const std::vector<CAbstractEdListElement*>& elements);
