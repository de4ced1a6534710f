#include "host/commonkit/drawing.h"

bool DeleteObject(HGDIOBJ object) {
    delete object;
    return object != nullptr;
}
