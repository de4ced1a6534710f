/*
 * Tells whether a window holds typed text that isn't stored yet, and reads everything around that
 * text again, going through the objects of each active manager.
 */
#include "host/screen/screenengine/typing.h"

#include <algorithm>

#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablerows.h"

bool IsUserTyping(FormWinTag* window) {
    if (!IsOpen(window)) return false;
    for (FormMgrTag* manager : ActiveManagers(window->manager)) {
        for (const auto& object : manager->objects) {
            // What is typed in a table lives in its open editor, which stands in for the table
            // here and may be null.
            const FormObjTag* field = object->table ? OpenEditor(object->table) : object.get();
            if (field && field->isTyping && !field->isTypedByForm) return true;
        }
    }
    return false;
}

void ReadAroundTyping(FormWinTag* window) {
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    for (FormMgrTag* manager : ActiveManagers(window->manager)) {
        for (const auto& object : manager->objects) ReadAroundTyping(object.get());
    }
}

static const FormObjTag* g_withNews = nullptr;

// A table refreshes itself and then passes the news on to the objects of its footer, while a cell
// is read like a field.
void ReadAroundTyping(FormObjTag* object) {
    if (object->table && !IsCell(*object)) {
        TableRefreshInPlace(object->manager->window, object->id);
        if (!object->table->footer) return;
        for (const auto& below : object->table->footer->objects) ReadAroundTyping(below.get());
    } else if (!object->isTyping) {
        ReadValue(object);
        if (object->manager->current == object) g_withNews = object;
    }
}

bool HasNews(const FormObjTag* object) {
    // The note is cleared only when the object matches, so asking about another one loses nothing.
    return g_withNews == object && std::exchange(g_withNews, nullptr);
}

bool IsNewsWhileTyping(FormWinTag* window) {
    return IsOpen(window) && window->running == 0 && IsUserTyping(window);
}
