#include "host/screen/screenengine/sidepane.h"

#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"

namespace {

bool IsSidePane(const FormObjTag* object) {
    return object->look && object->look->key == "frame";
}

}  // namespace

void SetSidePaneWidth(FormObjTag* pane, int32_t width) {
    FormMgrTag* manager = pane->manager;
    const int32_t more = width - (pane->rect.right - pane->rect.left);
    if (more == 0) return;
    const int32_t left = manager->width - more;  // the view may follow each step, and the form with it
    pane->rect.right += more;
    pane->layoutRect.right += more;
    SizeParts(pane);
    Input::Resize(manager->window, left, manager->height);
    GetEngineView().WindowChanged(manager->window);
}

int32_t SidePaneWidth(const FormMgrTag& manager) {
    const FormObjTag* last = manager.objects.empty() ? nullptr : manager.objects.back().get();
    return last && IsSidePane(last) ? last->rect.right - last->rect.left : 0;
}

bool LiesOnSidePane(const FormObjTag* object) {
    const SubFormTag* subForm = object && object->manager ? object->manager->subForm : nullptr;
    return subForm && IsSidePane(subForm->object);
}
