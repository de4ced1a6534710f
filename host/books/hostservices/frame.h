#pragma once
// The main frame as a window, and the measures of the screen that windows ask for.

#include <cstdint>

#include "host/ground/base/system.h"

HWND GetKXFrameWind();
HWND GetKXClientWind();  // the frame's client area; its top child is the active form

struct KXSystemMetricsTag {
    int16_t frameHeight = 0, barHeight = 0;  // their sum is the top of the client area
    int16_t clientLeft = 0;
    int16_t scrollBarWidth = 14;
    bool largeLayout = true;
    char thousandsSeparator = ',', decimalSeparator = '.';
    char currencySymbol[10] = "$";
    char moneyFormat[40] = "";
    char systemFontName[32] = "Noto Sans";
};
const KXSystemMetricsTag* KXGetSystemMetrics();  // never null
