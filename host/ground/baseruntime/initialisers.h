#pragma once
// The module initialisers that the forms library has handed in, for StartApplication alone.

#include <functional>
#include <vector>

#include "host/ground/baseruntime/formslibrary.h"

struct FormsModule {
    FormsInitialiser::Order order;
    std::function<HRESULT()> initialise;
    void (*terminate)();
};
const std::vector<FormsModule>& FormsModulesInOrder();
