#pragma once
// Somebody has changed a template: the next window of its kind that comes to the front may say so, once.

#include <set>

#include "host/ground/base/ids.h"

class CCustomStyle;

class ApplyDesignToTemplatesCommand {
  public:
    static void DesignChanged(TViewType view) { s_changed.insert(view); }
    static bool MaybeShowDesignChangedMessage(TViewType view) { return s_changed.contains(view); }
    static void ClearShowDesignChangedMessage(TViewType view) { s_changed.erase(view); }

    // Once after such a change. True: the user wants the usual template in place of `style`, which is that
    // now.
    static bool OfferNewDesign(TViewType view, CCustomStyle& style);

  private:
    inline static std::set<TViewType> s_changed;
};
