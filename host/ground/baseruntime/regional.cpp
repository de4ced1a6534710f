/*
 * Hands out one shared format by reference, so a change reaches later readers.
 */
#include "host/ground/baseruntime/regional.h"

RegionalFormat& GetRegionalFormat() {
    static RegionalFormat format;
    return format;
}
