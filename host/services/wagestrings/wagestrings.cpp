#include "host/services/wagestrings/wagestrings.h"

#include "host/ground/baseruntime/resources.h"

HINSTANCE GetKXPInstance() {
    return GetKXWinInstance();
}
