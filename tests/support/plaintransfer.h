#pragma once
// The smallest whole transaction, written by hand.

#include "host/books/postingkernel/transtag.h"
#include "tests/postings/testbooks.h"

// Moves the amount; every further account gets a part of it.
void Fill(TransTag& trans, const CAccnt& from, const CAccnt& to, const char* amount);
