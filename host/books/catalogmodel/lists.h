#pragma once
// The company's lists and questions about their kinds.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/recordelements/edlist.h"

EdListTag* GetAccntListPtr();
EdListTag* GetNameListPtr();
EdListTag* GetItemListPtr();
EdListTag* GetClassListPtr();
EdListTag* GetTermListPtr();
EdListTag* GetPayMethListPtr();
EdListTag* GetTemplateListPtr();
EdListTag* GetSalesRepListPtr();
EdListTag* GetPriceLevelListPtr();
EdListTag* GetCurrencyListPtr();
EdListTag* GetSiteListPtr();
EdListTag* GetMTransListPtr();
EdListTag* GetPayItemListPtr();

// Equal, or the required group holds the type.
bool DoAccntTypesMatch(int32_t type, int32_t required);
// The first account in use of that type or group. False, and `account` not valid: there is none.
bool FindFirstAccnt(CAccnt& account, int32_t type);
// Are there several accounts of the type in use? `one` receives the special account, else the first.
bool AccntTypeHasMult(int32_t type, int32_t special, CAccnt* one = nullptr);
