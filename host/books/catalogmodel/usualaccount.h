#pragma once
// A new item or payroll item stands on the same accounts as the last one, until its user chooses others.

#include "host/books/catalogmodel/enums.h"
#include "host/books/recordelements/edlistelement.h"

// The account that the newest record of the element's list has in that field; 0: none has any.
int32_t LastAccountIn(const CAbstractEdListElement& element, const EdListField& field);

// For the first one. 0: somebody uses an account of that name for something else, or no longer.
int32_t FindOrMakeAccount(const char* name, KxEnumerations::AccntTypeType type);
