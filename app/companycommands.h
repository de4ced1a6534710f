#pragma once
// What the program itself adds to the File menu: making and opening a company.

#include <string>

#include "host/books/storekernel/companyfile.h"

void AddCompanyCommands();
void OpenCompanyOnDesktop(const std::string& file);  // with the windows that its user left open
void TellWhyNotOpen(CompanyOpenResult result, const std::string& file);
CompanyOpenResult CreateNamedCompany(const char* path);  // a new one, called like its file
