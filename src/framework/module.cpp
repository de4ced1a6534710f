#include "src/framework/module.h"

HINSTANCE GetTabrixInstance() {
    static const HINSTANCE module = NewModule("tabrix", BRENNICK_SOURCE "/res");
    return module;
}
