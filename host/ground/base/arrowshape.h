#pragma once
// A window that is only an arrow (CWnd::CreateEx): it points to the middle of its upper edge, and what else
// lies in its place stays in sight.

#include "host/ground/base/window.h"

struct ArrowShape {
    int16_t width, height;
};

constexpr char kArrowShape[] = "ArrowShape";

inline void SetArrowShape(HWND window, ArrowShape shape) {
    SetPropA(window, kArrowShape, reinterpret_cast<void*>(intptr_t(shape.width) << 16 | shape.height));
}
inline ArrowShape GetArrowShape(HWND window) {
    const auto stored = reinterpret_cast<intptr_t>(GetPropA(window, kArrowShape));
    return {int16_t(stored >> 16), int16_t(stored)};
}
