#pragma once
// Room in a window for a control that another library draws, and for the strip of commands that stands in for
// the windows' closed ribbon.

#include "host/screenengine/records.h"

// The hosted control's window, to which its "key=value" texts go; null without one.
HWND FOWPFGetContainerWindow(FormObjTag* object);
