/*
 * Forwards to GetKXWinInstance, so both functions yield the same instance.
 */
#include "host/wagestrings/wagestrings.h"

#include "host/apphost/application.h"

HINSTANCE GetKXPInstance() {
    return GetKXWinInstance();
}
