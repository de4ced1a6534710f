#pragma once
// A new item or payroll item stands on the same accounts as the last one, until its user chooses others.

#include "host/books/recordelements/edlistelement.h"

// The account that the newest record of the element's list has in that field; 0: none has any.
int32_t LastAccountIn(const CAbstractEdListElement& element, const EdListField& field);
