#pragma once
// Tells companies apart whose files lie in one folder and use what is beside them together, as its out box. A
// company file keeps its mark when it is moved or renamed; a copy is another company.

#include <string>

std::string CompanyMark();  // of the open one
