#pragma once
// What a person can tell about a field by looking at it: whether it takes typing, drops down a list or a
// calendar, keeps its text to the right.

#include "host/screen/screenengine/records.h"

struct FieldTraits {
    bool isShownOnly = false;  // text without a box
    bool dropsList = false;
    bool dropsCalendar = false;
    bool hasButton = false;  // of its form, which does what it likes
    bool isFigure = false;   // right-aligned
    bool hasLines = false;   // several lines of text
    bool isAddress = false;
};

FieldTraits TraitsOf(int16_t kind);
FieldTraits TraitsOf(const FormObjTag& object);
