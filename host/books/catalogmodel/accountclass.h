#pragma once
// The class that an account gives to its lines, in a company that assigns classes by account.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"

// TODO: none, until the account window has a field for it.
inline CClass ClassOfAccount(const CAccnt&) {
    return {};
}
