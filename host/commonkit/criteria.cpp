/*
 * Makes a new criteria object at each call and returns its pointer.
 */
#include "host/commonkit/criteria.h"

TCritType* GetTCrit() {
    return new TCritType;
}
