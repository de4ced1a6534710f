#pragma once
// Printing all forms of a kind that wait for it, one after the other. No form is printed that way yet, which
// the user hears.

#include "host/ground/base/ids.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

class CAccnt;

// Of the account; null or not valid: of the one that new forms of the view get.
inline void PrintInvoiceLikeForms(const CAccnt* /*account*/, TViewType /*view*/) {
    KXInfoMsgO(0, KX_HERE, "Forms can't be printed in a batch yet. Print them one by one.");
}
