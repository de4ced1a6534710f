#pragma once
// What a window and a printed list say on paper. Of a window these are its fields with their labels and all
// rows of its line table; empty fields, buttons and whatever else only serves the screen stay away.

#include "host/documents/pageoutput/formcontent.h"
#include "host/screen/screenengine/records.h"

struct PrintedList;

FormContent ContentOf(FormWinTag* window);
FormContent ContentOf(const PrintedList& list);
