#pragma once
// As long as a transaction's save holds its turn no other program saves one, so that a free number and what
// is in stock stay so until it has stored.

#include "host/books/storekernel/companyusers.h"

// Waits for others as long as a write does. Empty: not saved, and CompanyFile::WhyNotStored says why.
CompanyLock WaitForTurnToSave();
