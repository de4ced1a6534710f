#pragma once
// A transaction that was copied or read before somebody deleted a record of its lists still has its number.
// It must not be stored with it: the line would have no item, or the invoice no customer.

#include "host/ground/base/tstring.h"

class TransTag;

Util::TString FindDeletedRecord(const TransTag& trans);  // the name of the first; empty: there is none
