#include "host/screen/screenengine/formmanager.h"

#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/view.h"

namespace {

// Callers may have kept the handle for longer than its window lived.
bool IsValid(const FormMgrTag* manager) {
    return KX_VERIFY(GlueValidHandle(manager, kFormManagerHandle, sizeof(FormMgrType)));
}

bool IsOpen(const FormMgrTag* manager) {
    return manager && IsOpen(manager->window);
}

}  // namespace

void* FormMgrGetRefCon(FormMgrTag* manager) {
    return manager ? manager->refCon : nullptr;
}
bool FormIsDirty(FormMgrTag* manager) {
    return SendEvent(manager, kFormIsDirty) != 0;
}

// --- Leaving, saving, restarting ---

bool FormMgrValidateCurObj(FormMgrTag* manager, int showMessages, int) {
    return IsOpen(manager) && StoreAllTyped(manager->window, {showMessages != 0, true});
}

void FormMgrExit(FormMgrTag* manager, int) {
    if (!IsOpen(manager)) return;
    StoreValidTyped(manager->window, RefusedText::kIsDropped);
    MoveFocusTo(manager->window, nullptr);
}

void FormMgrPostBtnClick(FormMgrTag* manager, int16_t result, int16_t code, int16_t obj) {
    if (IsOpen(manager)) PostClick(manager, result, code, obj);
}

bool FormMgrRestart(FormMgrTag* manager, int16_t code, int, bool dropChanges, bool keepFocus) {
    return IsOpen(manager) && LeaveForAnother(manager->window, code, !dropChanges, keepFocus);
}

int32_t FormMgrSaveNStay(FormMgrTag* manager) {
    constexpr int32_t kFailed = -1, kDropped = 0, kSaved = 1, kNothingToSave = 2;
    if (!IsOpen(manager)) return kFailed;
    switch (SaveWindow(manager->window, kButtonSaveReload)) {
        case SaveOutcome::kDropped:
            RestartWindow(manager->window, kButtonPlainRestart);
            return kDropped;
        case SaveOutcome::kSaved:
            return kSaved;
        case SaveOutcome::kNothingToSave:
            return kNothingToSave;
        default:
            return kFailed;
    }
}

bool FormMgrSaveNClose(FormMgrTag* manager, HINSTANCE, int16_t, int16_t, int16_t closeAction, int16_t, int,
                       int, int16_t code, int) {
    constexpr int16_t kStayOpen = 1;
    if (!IsOpen(manager) || SaveWithoutAsking(manager->window, code) == SaveOutcome::kStays) return false;
    if (closeAction != kStayOpen) EndWindow(manager->window, manager->window->manager, 0);
    return true;
}

// --- What they show ---

void FormMgrRefresh(FormMgrTag* manager, int) {
    if (!IsOpen(manager)) return;
    if (IsNewsWhileTyping(manager->window)) return ReadAroundTyping(manager->window);
    if (!manager->subForm) {
        ReadWindow(manager->window);
        return;
    }
    for (FormMgrTag* part : ActiveManagers(manager)) ReadValues(part);
}
void FormMgrRefreshObj(FormMgrTag* manager, int16_t obj) {
    if (!IsOpen(manager)) return;
    if (obj == 0) {
        FormMgrRefresh(manager, 1);
    } else if (FormObjTag* object = FindObject(manager, obj)) {
        const bool isNews = IsNewsWhileTyping(manager->window);
        WindowAtWork atWork(manager->window);
        isNews ? ReadAroundTyping(object) : ReadValue(object);
    }
}
void FormMgrInval(FormMgrTag* manager, int) {
    if (manager && manager->window) GetEngineView().WindowChanged(manager->window);
}

// --- One object by id ---

FormObjTag* FormMgrGetObjHandle(FormMgrTag* manager, int16_t obj, void*) {
    return FindObject(manager, obj);
}
FormObjTag* FormMgrGetCurObjHandle(FormMgrTag* manager) {
    return manager ? manager->current : nullptr;
}
int16_t FormMgrGetCurObj(FormMgrTag* manager) {
    return IsValid(manager) && manager->current ? manager->current->id : int16_t(0);
}
void FormMgrSelectObj(FormMgrTag* manager, int16_t obj, int validate, int focusKind) {
    FormObjSetFocus(FindObject(manager, obj), validate, focusKind);
}
void FormMgrSelectFirstObj(FormMgrTag* manager, int validate, int focusKind) {
    if (!IsOpen(manager)) return;
    FormObjTag* first = FindObject(manager, int16_t(SendEvent(manager, kFormFirstObj)));
    if (!first || !CanTakeFocus(first)) {
        std::vector<FormObjTag*> chain = FocusChain(manager->window);
        first = chain.empty() ? nullptr : chain.front();
    }
    FormObjSetFocus(WhereToBegin(first), validate, focusKind);
}
void FormMgrShowObj(FormMgrTag* manager, int16_t obj) {
    FormObjShow(FindObject(manager, obj));
}
void FormMgrHideObj(FormMgrTag* manager, int16_t obj) {
    FormObjHide(FindObject(manager, obj));
}
void FormMgrEnableObj(FormMgrTag* manager, int16_t obj) {
    FormObjEnable(FindObject(manager, obj));
}
void FormMgrDisableObj(FormMgrTag* manager, int16_t obj) {
    FormObjDisable(FindObject(manager, obj));
}
void FormMgrSetObjTitle(FormMgrTag* manager, int16_t obj, const char* text) {
    FormObjTag* object = FindObject(manager, obj);
    if (object) object->procedure(object, kObjMsgSetText, reinterpret_cast<int64_t>(text), 0);
}
void FormMgrSetObjPickListHandle(FormMgrTag* manager, int16_t obj, PickListTag* choices) {
    FormObjTag* object = FindObject(manager, obj);
    if (!object) return;
    object->pickList = choices;
    ShowStored(object);
}

// --- Sizes and places ---

RECT FormMgrGetObjRect(FormMgrTag* manager, int16_t obj) {
    FormObjTag* object = FindObject(manager, obj);
    return object ? object->rect : RECT{};
}
void FormMgrGetSize(FormMgrTag* manager, int16_t* width, int16_t* height) {
    if (width) *width = manager ? int16_t(manager->width) : int16_t(0);
    if (height) *height = manager ? int16_t(manager->height) : int16_t(0);
}
void FormMgrSize(FormMgrTag* manager, int width, int height) {
    if (manager) SizeObjects(manager, width, height);
}
void FMSetSize(FormMgrTag* manager, int width, int height) {
    if (!manager) return;
    manager->width = width;
    manager->height = height;
}
static void Offset(FormObjTag* object, int dx, int dy) {
    if (!object) return;
    const RECT& at = object->rect;
    FormObjPosition(object, {at.left + dx, at.top + dy, at.right + dx, at.bottom + dy});
}
void FMOffsetObjRect(FormMgrTag* manager, int16_t obj, int dx, int dy, int) {
    Offset(FindObject(manager, obj), dx, dy);
}
void FMOffsetAllObjs(FormMgrTag* manager, int dx, int dy, int, const int16_t* except) {
    if (!manager) return;
    for (const auto& object : manager->objects) {
        const int16_t* excepted = except;
        while (excepted && *excepted && *excepted != object->id) ++excepted;
        if (excepted && *excepted) continue;
        Offset(object.get(), dx, dy);
    }
}
