#pragma once
// What the page on which a bill was uploaded hears once that bill is saved, and when its window moves on.

#include <string>

class CPurchaseTransaction;

// The page's own JSON object with the bill's values at its end; empty when that can't be read.
std::string convertResponseTransToStr(CPurchaseTransaction* bill, const std::string& uploaded);
void executeBillResponseToVINTOR(std::string details);
void closePopupInPlugin();
