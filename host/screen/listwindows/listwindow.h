#pragma once
// The windows of the lists themselves, one for every list: its records in order, to look at, add, change and
// delete, and for memorised transactions to use. Each has a command that opens it: "kxw:chart_of_accounts".
// Its layout and columns have the number 5100 + list; a column names the stored field that it shows, or none
// for the balance.

#include <cstdint>

class EdListTag;

void OpenEdListWindow(EdListTag* list);   // one that is open comes to the front
void ELLaunchTemplatesPage(int32_t one);  // the window of all templates
