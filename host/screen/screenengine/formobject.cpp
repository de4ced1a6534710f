#include "host/screen/screenengine/formobject.h"

#include <algorithm>
#include <map>

#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/filters.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/finalrecord.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/view.h"

namespace {

void Show(FormObjTag* object) {
    GetEngineView().ObjectChanged(object);
}

void SetFlag(FormObjTag* object, uint32_t flag, bool on) {
    if (!object) return;
    uint32_t before = object->flags;
    object->flags = on ? before | flag : before & ~flag;
    if (object->flags == before) return;
    if (flag == kObjShown && object->manager) CloseBands(object->manager);
    Show(object);
}

// --- Messages to an object. Each answers what its sender reads. ---

using Answer = int64_t (*)(FormObjTag* object, int64_t p1, int64_t p2);

constexpr int64_t kAccepted = 0, kRefused = 1;

int64_t StoreNow(FormObjTag* object, int64_t, int64_t) {
    return StoreTyped(object) ? kAccepted : kRefused;
}

// In an entry field the text counts as typed, so that leaving the field stores it.
int64_t SetText(FormObjTag* object, int64_t text, int64_t) {
    const char* characters = text ? reinterpret_cast<const char*>(text) : "";
    bool isEntry = (object->IsField() || IsCell(*object)) && object->value && !object->value->IsReadOnly();
    if (isEntry) {
        if (!object->isTyping) object->isAgreed = false;
        object->isTypedByForm = !object->isTyping || object->isTypedByForm;
        object->isTyping = true;
        object->typed = characters;
    } else if (object->IsField()) {
        object->shown = characters;
    } else {
        object->title = characters;
    }
    Show(object);
    return 0;
}

int64_t SetFont(FormObjTag* object, int64_t font, int64_t) {
    object->font = reinterpret_cast<HFONT>(font);
    Show(object);
    return 0;
}

int64_t Revert(FormObjTag* object, int64_t, int64_t) {
    DropTyped(object);
    return 0;
}

const std::map<int16_t, Answer> kAnswers{
    {kObjMsgHide,
     [](FormObjTag* object, int64_t, int64_t) { return SetFlag(object, kObjShown, false), int64_t(0); }},
    {kObjMsgShow,
     [](FormObjTag* object, int64_t, int64_t) { return SetFlag(object, kObjShown, true), int64_t(0); }},
    {kObjMsgSetFont, &SetFont},
    {kObjMsgSetFormat, [](FormObjTag* object, int64_t format,
                          int64_t) { return object->format = int32_t(format), int64_t(0); }},
    {kObjMsgSetText, &SetText},
    {kObjMsgStore, &StoreNow},
    {kObjMsgApplyFormat, [](FormObjTag* object, int64_t, int64_t) { return ShowStored(object), int64_t(0); }},
    {kObjMsgRevert, &Revert},
    {kObjMsgGetTable,
     [](FormObjTag* object, int64_t, int64_t) { return reinterpret_cast<int64_t>(object->table); }},
};

}  // namespace

int64_t AnswerObjectMessage(FormObjTag* object, int16_t message, int64_t p1, int64_t p2) {
    auto answer = kAnswers.find(message);
    if (answer != kAnswers.end()) return answer->second(object, p1, p2);
    return object->table ? AnswerTableMessage(object->table, message, p1, p2) : 0;
}

void FormObjPosition(FormObjTag* object, const RECT& rect, int) {
    if (!object) return;
    object->rect = rect;
    SizeParts(object);
    Show(object);
}
void FormObjShow(FormObjTag* object) {
    if (object) object->procedure(object, kObjMsgShow, 0, 0);
}
void FormObjHide(FormObjTag* object) {
    if (object) object->procedure(object, kObjMsgHide, 0, 0);
}

namespace {

constexpr uint32_t kObjFinal = 0x800, kObjEnabledLater = 0x1000;

void SetEnabled(FormObjTag* object, bool on) {
    SetFlag(object, object && object->flags & kObjFinal ? kObjEnabledLater : kObjEnabled, on);
}

void SetFinal(FormObjTag* object, bool isFinal) {
    const bool wasFinal = object->flags & kObjFinal;
    if (isFinal == wasFinal || !object->look || !object->look->Number("changes")) return;
    const bool isEnabled = object->flags & (wasFinal ? kObjEnabledLater : kObjEnabled);
    SetFlag(object, kObjEnabled, isEnabled && !isFinal);
    SetFlag(object, kObjFinal, isFinal);
    SetFlag(object, kObjEnabledLater, isEnabled);
}

}  // namespace

void FormObjEnable(FormObjTag* object) {
    SetEnabled(object, true);
}
void FormObjDisable(FormObjTag* object) {
    SetEnabled(object, false);
}

void ShowAsFinal(FormWinTag* window, bool isFinal) {
    std::vector<FormMgrTag*> managers = {window->manager};
    for (SubFormTag* subForm : AllSubForms(window->manager)) managers.push_back(subForm->manager.get());
    for (size_t n = 0; n < managers.size(); ++n) {
        for (const auto& object : managers[n]->objects) {
            SetFinal(object.get(), isFinal);
            if (object->table && object->table->footer) managers.push_back(object->table->footer);
        }
    }
}

void FormObjSetFocus(FormObjTag* object, int validate, int focusKind) {
    constexpr int kWithTextSelected = 2;
    FormWinTag* window = object ? object->manager->window : nullptr;
    if (!IsOpen(window) || !CanTakeFocus(object)) return;
    if (validate) {
        if (!MoveFocusTo(window, object)) return;
    } else if (FocusedObject(window) != object) {
        SetFocused(window, object);
        if (window->stage == FormWinTag::kOpen) SendEvent(object, kFormObjFocus);
    }
    window->selectsText = focusKind == kWithTextSelected;
    Show(object);
}

void FormObjSetColor(FormObjTag* object, const GlueColorTag* text, int16_t, const GlueColorTag* background,
                     int16_t) {
    if (!object) return;
    if (text) object->textColour = GetPenOf(*text);
    if (background) object->background = GetPenOf(*background);
    Show(object);
}

void FormWinSetObjColor(FormWinTag* window, int16_t obj, const GlueColorTag& text, int16_t textMono,
                        const GlueColorTag& background, int16_t backgroundMono) {
    FormObjSetColor(FormWinGetObjHandle(window, obj), &text, textMono, &background, backgroundMono);
}

HBITMAP FormObjGetPicture(FormObjTag* object) {
    const int32_t id = object && object->look ? object->look->Number("picture") : 0;
    if (id && !object->picture) object->picture.reset(LoadImageA(object->manager->module, id));
    return object ? object->picture.get() : nullptr;
}

// --- List fields ---

void FOEditAddFilter(FormObjTag* object, CFilter* filter) {
    std::unique_ptr<CFilter> owned(filter);
    if (object && filter) object->filters.push_back(std::move(owned));
}
void FOEditRemoveFilter(FormObjTag* object, int16_t kind, int, int) {
    if (!object) return;
    std::erase_if(object->filters, [kind](const auto& filter) { return filter->GetKind() == kind; });
}
void FOEditChangeView(FormObjTag* object, int16_t view, int) {
    if (!object || object->view == view) return;
    object->view = view;
    Show(object);
}
void FOEditSetDefaultView(FormObjTag* object, int16_t view) {
    if (object) object->viewOfNew = view;
}

// --- A button at the right end of a field or cell ---

namespace {
void SetButton(FormObjTag* object, const FormObjTag::Button& button) {
    if (!object) return;
    const FormObjTag::Button& now = object->button;
    const bool isSame =
        now.dropsList == button.dropsList && now.clicked == button.clicked && now.sign == button.sign;
    object->button = button;
    if (!isSame) Show(object);
}
}  // namespace

void CreateFieldButton(FormObjTag* object, void (*clicked)(FormObjTag*), int, HBITMAP sign, int, int, int) {
    SetButton(object, {.clicked = clicked, .sign = sign});
}
void UserFieldSelListCreateButton(FormObjTag* object, int) {
    SetButton(object, {.dropsList = true});
}
void DestroyFieldButton(FormObjTag* object, int) {
    SetButton(object, {});
}
