#pragma once
// What every window hears after a record of a list was added, changed, deleted or merged, here or by another
// program: CNotify<CNotifyDataEdListElementForUI>, at once and on the same thread, the saving window
// included.

#include <cstdint>

#include "host/ground/base/notify.h"

class CAbstractEdListElement;

enum EdListChangeKind : int32_t {
    kEdListChanged = 0,  // or added
    kEdListDeleted = 1,
    kEdListMerged = 2,
    kEdListItemOutOfUse = 5,  // its lines in open windows are removed
};

struct CNotifyDataEdListElementForUI {
    int32_t kind = kEdListChanged;
    int16_t listType = 0;
    const CAbstractEdListElement* element = nullptr;      // the record; may be null
    const CAbstractEdListElement* replacement = nullptr;  // merged: the record that took its place
    const CAbstractEdListElement* oldParent = nullptr;    // changed: before and after, each may be null
    const CAbstractEdListElement* newParent = nullptr;
    int16_t oldView = -1;  // -1: a new record
    int16_t newView = -1;
    bool reorderedOnly = false;
    bool silent = false;  // nothing that a window shows changed
    bool currencyChanged = false;
};
