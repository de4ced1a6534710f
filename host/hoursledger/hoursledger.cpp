/*
 * Hands out the program's own module as that of the estimates.
 */
#include "host/hoursledger/hoursledger.h"

#include "host/apphost/application.h"

HINSTANCE GetZORRINInstance() {
    return GetKXWinInstance();
}
