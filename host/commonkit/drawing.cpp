/*
 * Makes fonts with new and ends drawing objects with delete; null gives false.
 */
#include "host/commonkit/drawing.h"

HFONT GDrawCreateFont(const LOGFONTA* wanted) {
    return new HostFont(*wanted);
}

bool DeleteObject(HGDIOBJ object) {
    delete object;
    return object != nullptr;
}
