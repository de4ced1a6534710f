#include "host/program/desktop/typingplace.h"

#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"

TypingPlace TypingPlace::Now() {
    TypingPlace place;
    place.window = FrontFormWindow();
    if (place.window) place.record = place.window->recNum;
    const FormObjTag* field = place.window ? place.window->manager->current : nullptr;
    if (field && field->table && !IsCell(*field)) {
        place.row = field->table->currentRow;
        if (const FormObjTag* cell = TableGetObjHandle(field->table, field->table->currentField))
            field = cell;
    }
    place.field = field;
    if (!field) return place;
    place.isTyping = field->isTyping;
    place.text = (field->isTyping ? field->typed : field->shown).c_str();
    return place;
}
