#pragma once
// The sample company: a small firm that trades in lamps and assembles its own. It grows with the windows, and
// is made by the same code that they use.

#include "host/books/storekernel/companyfile.h"

// Makes it at the path and leaves it open. When that fails, no file stays behind.
CompanyOpenResult MakeSampleCompany(const char* path);
// The same with its lists and its year of invoices alone, for whoever wants to enter the rest himself.
CompanyOpenResult MakeSampleOfInvoices(const char* path);
