#pragma once
// To which property of a transaction the header fields of a template window are tied.

#include "host/screen/screenengine/fieldentry.h"

class CTransaction;
class TemplateWindow;

FieldEntry BindHeaderField(int16_t objId, CTransaction& transaction, TemplateWindow& form);
