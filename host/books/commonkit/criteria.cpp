/*
 * Allocates a criteria record that starts with its default values.
 */
#include "host/books/commonkit/criteria.h"

TCritType* GetTCrit() {
    return new TCritType;
}
