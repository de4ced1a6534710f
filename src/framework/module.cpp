#include "src/framework/module.h"

#include "host/apphost/formslibrary.h"

HINSTANCE GetTabrixInstance() {
    static const HINSTANCE module = NewModule("tabrix", BRENNICK_SOURCE "/res");
    return module;
}

namespace {

const bool kHandedIn = (GetFormsLibrary().module = GetTabrixInstance(), true);

}  // namespace
