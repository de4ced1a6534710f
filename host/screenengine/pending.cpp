// Stands in for the windows that add records to the company's lists; every definition here gives way to
// theirs.
#include "host/recordelements/edlist.h"
#include "host/recordelements/edlistwindows.h"
#define WEAK __attribute__((weak))
WEAK int32_t EdListMaybeAddNewItem(FormObjTag*, EdListTag*, int32_t, int16_t, HWND, const char*,
                                   CAbstractEdListElement*, EdListAddNewMiscData&) {
    return 0;
}
WEAK bool EdListSetupItem(CAbstractEdListElement&, EdListTag*, int16_t, HWND, const char*, void*,
                          const EdListAddNewMiscData&) {
    return false;
}
