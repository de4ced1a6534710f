/*
 * Makes the resource module on the first call and keeps its handle.
 */
#include "host/apphost/application.h"

#include "host/baseruntime/resources.h"

HINSTANCE GetKXWinInstance() {
    static const HINSTANCE module = NewModule("brennick", BRENNICK_SOURCE "/host/hostresources");
    return module;
}
