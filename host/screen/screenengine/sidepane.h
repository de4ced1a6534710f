#pragma once
// A sub-form that stands to the right of a window's own area. The window's layout knows nothing of it and
// keeps its width for itself, so the pane never covers a field; the view makes the window that much wider.
// The pane's layout describes its place with a `frame { … }`, written like an object.

#include <string>

#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/records.h"

// While the window is being created. Null: the layout has no frame.
FormObjTag* AddSidePane(FormMgrTag* manager, HINSTANCE module, int16_t layout, int32_t width,
                        const FieldEntry& subForm);
// The window's own area gives or takes the difference, as far as it can.
void SetSidePaneWidth(FormObjTag* pane, int32_t width);
int32_t SidePaneWidth(const FormMgrTag& manager);  // 0 without one
// By the view: as wide as the window can be. The pane's form hears (kFormResize) what that leaves beside the
// window's own area, and may fold the pane.
void OfferSidePane(const FormMgrTag& manager, int32_t width);
bool IsSidePane(const FormObjTag& object);
bool LiesOnSidePane(const FormObjTag* object);

// A script is about to look: what waits for idle time is done now.
struct CNotifyFinishIdleWork {};
