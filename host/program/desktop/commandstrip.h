#pragma once
// The strip of commands above a form: where its buttons lie, how they look. What they are and run is the
// window's CKXNavBar.

#include <QPainter>
#include <vector>

#include "host/screen/screenengine/records.h"

namespace CommandStrip {

enum class Sign { kNone, kBack, kForward, kClip };

struct Button {
    QString label;
    Util::TString command;
    QRect rect;
    int32_t group = 0;
    bool isEnabled = true, isChecked = false;
    Sign sign = Sign::kNone;
    QRect arrow;          // drops its menu; empty: it has none
    bool isRest = false;  // stands for this button and all after it
};

int Height(const FormWinTag& window);                   // 0 without a strip
std::vector<Button> Buttons(const FormWinTag& window);  // in the order of CKXNavBar::GetOfferedButtons
Util::TString TipAt(const FormWinTag& window, const QPoint& point);    // what the button there does
Util::TString CommandWithKey(const FormWinTag& window, QChar letter);  // whose label marks it; empty: none

// The box for a text to be found in the lines; empty: there is none. Buttons make room for it.
constexpr int kFoundWidth = 60;  // at its right end, for how many were found
QRect SearchRect(const FormWinTag& window, int width);

void Paint(QPainter& painter, const FormWinTag& window, int width, const QPoint& pointer, bool showsKeys);

}  // namespace CommandStrip
