#pragma once
// Tells the windows about changed records: at once, or when the save or the group of changes that they belong
// to is stored.

#include "host/recordelements/edlist.h"

void TellEdListChange(EdListTag* list, const EdListRowChange& change);
