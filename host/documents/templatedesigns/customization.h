#pragma once
// The editor of a template: for each field and column whether it shows on the screen and in print, and what
// it is called.

#include "host/ground/base/status.h"

class CCustomStyle;
struct FormWinTag;

// "BasicCustomization" and others name the part of the editor that is wanted; there is one for all of them.
// Of a window: the template that it shows; for a payment "TemplateSelection" chooses another. Failed: nothing
// was changed.
Util::Status FormsCustomizationProcess(const char* process, FormWinTag* window);
Util::Status FormsCustomizationProcess(const char* process, const CCustomStyle& style, FormWinTag* parent);
