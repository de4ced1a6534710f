#pragma once
// For a window with a Cancel button, which drops what was typed there. Escape and the close box may be a slip
// of the hand: after them the engine asks whether to keep the changes, and what was being typed.

#include <optional>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"

class EscapeQuestion {
  public:
    // The window asks this before it answers an event itself. `save` returns false when it was refused.
    template <class HasChanged, class Save>
    std::optional<int64_t> Answer(FormWinTag* window, FormEventType event, HasChanged hasChanged, Save save) {
        switch (event) {
            case kFormCloseBox:
                m_isEscaping = FormWinValidateCurObj(window);
                return !m_isEscaping;
            case kFormIsDirty:
                return m_isEscaping && hasChanged();
            case kFormQueryClose:
                return kNotAsked;
            case kFormSave:
                return !save();
            case kFormObjClick:
                m_isEscaping = false;
                return std::nullopt;
            default:
                return std::nullopt;
        }
    }

  private:
    bool m_isEscaping = false;
};
