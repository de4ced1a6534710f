#pragma once
// Where the checkout and the programs that tests start lie.

#include <string>

std::string SourcePath(const std::string& inCheckout);

extern const char* const kBrennickProgram;
extern const char* const kOtherProgram;  // a second user of the company: tests/company/otherprogram
