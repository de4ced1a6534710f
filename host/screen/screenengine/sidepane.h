#pragma once
// A sub-form that stands to the right of a window's own area. The window's layout knows nothing of it and
// keeps its width for itself; the view makes the window that much wider. Where it can't, the pane lies over
// the form for as long as its user reads it. The pane's layout describes its place with a
// `frame { … }`, written like an object.

#include <string>

#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/records.h"

// While the window is being created. Null: the layout has no frame.
FormObjTag* AddSidePane(FormMgrTag* manager, HINSTANCE module, int16_t layout, int32_t width,
                        const FieldEntry& subForm);
// `beside` of its width stands to the right of the window's own area, which gives or takes the difference as
// far as it can; the pane lies over that area with the rest.
void SetSidePaneWidth(FormObjTag* pane, int32_t width, int32_t beside);
int32_t SidePaneWidth(const FormMgrTag& manager);               // beside the form; 0 without a pane
const FormObjTag* SidePaneOverForm(const FormMgrTag& manager);  // null: it covers nothing
// By the view: its user goes on in the form. A pane that lies over it hears so (kFormActivate with 0).
void LeaveSidePane(const FormMgrTag& manager);
// By the view: as wide as the window can be. The pane's form hears (kFormResize) what that leaves beside the
// window's own area, and may fold the pane.
void OfferSidePane(const FormMgrTag& manager, int32_t width);
bool IsSidePane(const FormObjTag& object);
bool LiesOnSidePane(const FormObjTag* object);

// A script is about to look: what waits for idle time is done now.
struct CNotifyFinishIdleWork {};
