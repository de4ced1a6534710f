#pragma once
// The list of links in the history window: which columns it has, how wide they are, and how it is drawn.

#include "host/screen/screenengine/listobject.h"
#include "src/edit/thistinfo.h"

void THistSetupColumns(THistInfo& info, const FormObjTag& list);
void THistFitColumns(THistInfo& info, const FormObjTag& list);  // again, after the list got another size
void THistDraw(const THistInfo& info, FormObjTag* list, ListObjDrawTag& part);
Util::TString THistCellText(const THistInfo& info, const THistLink& link, int32_t column);
