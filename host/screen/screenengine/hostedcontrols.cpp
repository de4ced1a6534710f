#include "host/screen/screenengine/hostedcontrols.h"

#include "host/ground/base/window.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr const char* kObjectOfContainer = "object";

// Parts of a window are none of the windows among which people choose.
HWND NewPart(HWND parent, WNDPROC procedure) {
    HWND part = NewHostWindow(parent, procedure, nullptr);
    ShowWindow(part, kShowHide);
    return part;
}

HWND Launch(HMODULE module, const char* entry, HWND container, const void* data) {
    auto launch = reinterpret_cast<ControlEntry>(GetProcAddress(module, entry));
    return launch ? launch(container, data) : nullptr;
}

}  // namespace

HMODULE FOShowWPFWithData(FormObjTag* object, const char* library, const char* entry, const void* data) {
    HMODULE module = object ? LoadLibraryA(library) : nullptr;
    if (!module) return nullptr;
    FreeHostWindow(object->control);
    if (!object->container) {
        object->container = NewPart(object->manager->window->handle, nullptr);
        SetPropA(object->container, kObjectOfContainer, object);
    }
    object->control = Launch(module, entry, object->container, data);
    GetEngineView().ObjectChanged(object);
    return object->control ? module : nullptr;
}

HWND FOWPFGetContainerWindow(FormObjTag* object) {
    return object ? object->control : nullptr;
}

bool WPFContainerFormShared::ShowWPFWindow(const char* library, const char* entry, HWND owner, int, int, int,
                                           int) {
    HMODULE module = LoadLibraryA(library);
    return module && Launch(module, entry, owner, nullptr);
}

HWND NewControl(HWND container, WNDPROC procedure) {
    return NewPart(container, procedure);
}

FormObjTag* ObjectOfContainer(HWND container) {
    return static_cast<FormObjTag*>(GetPropA(container, kObjectOfContainer));
}
