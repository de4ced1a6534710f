/*
 * Passes on the handle from GetKXWinInstance and keeps none itself.
 */
#include "host/services/hoursledger/hoursledger.h"

#include "host/ground/baseruntime/resources.h"

HINSTANCE GetZORRINInstance() {
    return GetKXWinInstance();
}
