#pragma once
// The fields above the lines of forms that are printed through templates: one row each, which says how the
// window binds it and what stands on paper.

#include "host/documents/pageoutput/formcontent.h"
#include "host/screen/screenengine/fieldentry.h"

class CTransaction;
class TemplateWindow;

struct HeaderField {
    int16_t object;  // its usual number in the window
    FieldKind kind;
    FOBinderVoidStar* (*bind)(CTransaction& transaction);
    int32_t id = 0;  // in the template
    std::vector<FormContent::Value> FormContent::*part = nullptr;
    QString (*text)(const CTransaction& transaction) = nullptr;
};
const HeaderField* FindPrintedField(int32_t id);  // null: it doesn't stand above the lines

FieldEntry BindHeaderField(int16_t objId, CTransaction& transaction, TemplateWindow& form);
