// The fields below a table are ordinary fields of a manager of their own. Only the language differs: what
// they report as events reaches the form as messages of the footer.

#include "host/screen/screenengine/tablefooter.h"

#include <algorithm>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablerows.h"
#include "host/screen/screenengine/view.h"

namespace {

// Which word of the message takes the field's id; the other takes a word of the event.
struct FooterMessage {
    // Compared with the event the footer's manager reports; HearFooter takes the first row that
    // matches.
    FormEventType event;
    PopMsgTag message;
    bool hasFieldFirst;
    int64_t answer;  // in place of the form's, when not 0
};
constexpr FooterMessage kMessages[] = {
    {kFormIsEditable, kTableIsEditable, false, 0},
    {kFormDataChanged, kTableCellChanged, false, 0},
    {kFormFieldRefused, kTableCellRefused, false, 0},
    {kFormObjClick, kTableFooterButton, true, kClickHandled},
    {kFormHasStaticText, kTableHasStaticText, true, 0},
    {kFormStaticText, kTableStaticText, true, 0},
    {kFormFieldCurrency, kTableCellCurrency, true, 0},
};

// Called with the footer's own manager, and finds the table through it. An event not listed above
// is answered with 0 and the form hears nothing. If field 12 reports a click with d2 = 5, the form
// gets w = 12 and l = 5. If it reports changed data with d1 = 3, the form gets w = 3 and l = 12.
// The remaining event word is dropped.
int64_t HearFooter(FormMgrTag* footer, FormEventType event, FormObjTag*, int16_t field, int64_t d1,
                   int64_t d2) {
    for (const FooterMessage& each : kMessages) {
        if (each.event != event) continue;
        const int64_t w = each.hasFieldFirst ? field : int32_t(d1), l = each.hasFieldFirst ? d2 : field;
        const int64_t answer = footer->table->footerProcedure(footer->table, each.message, w, l);
        // The form has been called by now even where a fixed answer replaces its own.
        return each.answer ? each.answer : answer;
    }
    return 0;
}

}  // namespace

int16_t TableInitFooter(TevraTableTag* table, void* data, int16_t resource,
                        const std::vector<FieldEntry>& fields) {
    // The form's footerProcedure must be set before this call, because HearFooter calls it without
    // looking.
    if (!table || !table->footerProcedure) return -1;
    auto footer = std::make_unique<FormMgrTag>();
    footer->table = table;
    footer->dataHandle = data;
    footer->window = table->manager->window;
    footer->procedure = &HearFooter;
    // The table is not touched before this succeeds: on failure the new manager is freed and a
    // former footer stays in place.
    if (!BuildObjects(footer.get(), table->manager->module, resource, fields, kResFooters)) return -1;
    // This pointer is for looking up fields; the rows own the manager. It is taken before the
    // move, which leaves `footer` empty, and it already points to the new manager when the move
    // frees a former one.
    table->footer = footer.get();
    table->rows->footer = std::move(footer);
    SizeParts(table->object);
    return 0;
}

// --- Its fields by id ---

static FormObjTag* FooterField(TevraTableTag* table, int16_t field) {
    return table && table->footer ? FindObject(table->footer, field) : nullptr;
}

void TableAlignFooter(TevraTableTag* table) {
    if (!table || !table->footer) return;
    for (const auto& total : table->footer->objects) {
        // A field that names no column is left as it is.
        const ResourceNode* under = total->look ? total->look->Find("under") : nullptr;
        if (!under) continue;
        const bool isShown = TableColumnIsVisible(table, int16_t(total->look->Number("under")));
        // The column alone decides here: a total hidden by TableFtrHide is shown again if its
        // column is visible.
        isShown ? FormObjShow(total.get()) : FormObjHide(total.get());
    }
}

void TableFtrShow(TevraTableTag* table, int16_t field) {
    FormObjShow(FooterField(table, field));
}
void TableFtrHide(TevraTableTag* table, int16_t field) {
    FormObjHide(FooterField(table, field));
}
void TableFtrEnable(TevraTableTag* table, int16_t field) {
    FormObjEnable(FooterField(table, field));
}
void TableFtrDisable(TevraTableTag* table, int16_t field) {
    FormObjDisable(FooterField(table, field));
}
void TableFtrInvalField(TevraTableTag* table, int16_t field, int, int) {
    if (FormObjTag* object = FooterField(table, field)) object->procedure(object, kObjMsgApplyFormat, 0, 0);
}
void TableFtrDataChanged(TevraTableTag* table, int16_t field) {
    // Unlike TableFtrInvalField, which only has the format applied again, this goes back to the
    // value.
    if (FormObjTag* object = FooterField(table, field)) ReadValue(object);
}
bool TableSelectFtrField(TevraTableTag* table, int16_t field) {
    constexpr int kWithTextSelected = 2;
    FormObjTag* object = FooterField(table, field);
    FormObjSetFocus(object, 1, kWithTextSelected);
    // The window is asked who has the focus now, so a move that did not succeed answers false, as
    // does an unknown field.
    return object && FocusedObject(object->manager->window) == object;
}
void TableSetFtrFieldTitle(TevraTableTag* table, int16_t field, const char* title, int) {
    FormObjTag* object = FooterField(table, field);
    if (!object) return;
    object->title = title;
    GetEngineView().ObjectChanged(object);
}
void TableSetFtrFieldFormat(TevraTableTag* table, int16_t field, int32_t format, int) {
    FormObjTag* object = FooterField(table, field);
    if (!object) return;
    // The format has to be set first, or the second message would still apply the former one.
    object->procedure(object, kObjMsgSetFormat, format, 0);
    object->procedure(object, kObjMsgApplyFormat, 0, 0);
}
void TableFtrChangeFieldView(TevraTableTag* table, int16_t field, int16_t view) {
    FOEditChangeView(FooterField(table, field), view);
}
