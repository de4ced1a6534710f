#pragma once
// How a template's fields stand in the window of its form.

#include "host/documents/templatedesigns/formfields.h"
#include "host/screen/screenengine/records.h"

void ShowFields(FormWinTag* window, const FormFieldManager& fields);  // which show, and what they are called
void MakeRoomForColumns(FormWinTag* window);  // the window opens wide enough to read the lines
// The rows of fields above the lines close up, and the lines take the room that they leave.
void ArrangeFields(FormWinTag* window, const FormFieldManager& fields);
