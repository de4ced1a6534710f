#include "host/screen/screenengine/sidepane.h"

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"

bool IsSidePane(const FormObjTag& object) {
    return object.look && object.look->key == "frame";
}

void SetSidePaneWidth(FormObjTag* pane, int32_t width, int32_t beside) {
    FormMgrTag* manager = pane->manager;
    const int32_t more = beside - SidePaneWidth(*manager);
    const int32_t left = manager->width - more;  // the view may follow each step, and the form with it
    pane->rect.right += more;
    pane->rect.left = pane->rect.right - width;
    pane->layoutRect.right += more;
    SizeParts(pane);
    if (more) Input::Resize(manager->window, left, manager->height);
    GetEngineView().WindowChanged(manager->window);
}

static const FormObjTag* SidePaneOf(const FormMgrTag& manager) {
    const FormObjTag* last = manager.objects.empty() ? nullptr : manager.objects.back().get();
    return last && IsSidePane(*last) ? last : nullptr;
}

int32_t SidePaneWidth(const FormMgrTag& manager) {
    const FormObjTag* pane = SidePaneOf(manager);
    return pane ? pane->rect.right - manager.width : 0;
}

const FormObjTag* SidePaneOverForm(const FormMgrTag& manager) {
    const FormObjTag* pane = SidePaneOf(manager);
    return pane && pane->rect.left < manager.width ? pane : nullptr;
}

void LeaveSidePane(const FormMgrTag& manager) {
    if (const FormObjTag* pane = SidePaneOverForm(manager))
        SendEvent(pane->subForm->manager.get(), kFormActivate, 0);
}

void OfferSidePane(const FormMgrTag& manager, int32_t width) {
    if (const FormObjTag* pane = SidePaneOf(manager))
        SendEvent(pane->subForm->manager.get(), kFormResize, width - manager.minWidth, manager.height);
}

bool LiesOnSidePane(const FormObjTag* object) {
    const SubFormTag* subForm = object && object->manager ? object->manager->subForm : nullptr;
    return subForm && IsSidePane(*subForm->object);
}
