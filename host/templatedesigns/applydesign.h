#pragma once
// One design for all templates of the company. There is no such design yet, so nobody has to hear that it
// changed.

#include "host/base/ids.h"

class ApplyDesignToTemplatesCommand {
  public:
    static bool MaybeShowDesignChangedMessage(TViewType) { return false; }  // once after each change
    static void ClearShowDesignChangedMessage(TViewType) {}
};
