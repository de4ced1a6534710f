#pragma once
// The price rules that apply to a line. There are none yet: a price cell has no button for them.

#include "host/ground/base/ids.h"
#include "host/screen/screenengine/formobject.h"

class CSalesItemTarget;

class CApplyPriceRuleDlg {
  public:
    static void TurnOnOffPriceRuleBtn(FormObjTag* cell, CSalesItemTarget*, TViewType, FormObjTag*) {
        DestroyFieldButton(cell, 1);
    }
};
