#pragma once
// Tells the windows about changed records: at once, or when the save or the group of changes that they belong
// to is stored.

#include "host/books/recordelements/edlist.h"

void TellEdListChange(EdListTag* list, const EdListRowChange& change);
// Another program's change may be met in the middle of an event; the windows hear of it after that.
void TellForeignEdListChange(EdListTag* list, const EdListRowChange& change);
