#include "host/ground/baseruntime/formslibrary.h"

#include <algorithm>

#include "host/ground/baseruntime/initialisers.h"

FormsLibrary& GetFormsLibrary() {
    static FormsLibrary library;
    return library;
}

namespace {

std::vector<FormsModule>& Modules() {
    static auto* modules = new std::vector<FormsModule>;
    return *modules;
}

}  // namespace

FormsInitialiser::FormsInitialiser(Order order, void (*initialise)(), void (*terminate)()) {
    Modules().push_back({order, [initialise] { return initialise(), kOk; }, terminate});
}
FormsInitialiser::FormsInitialiser(Order order, HRESULT (*initialise)()) {
    Modules().push_back({order, initialise, nullptr});
}

const std::vector<FormsModule>& FormsModulesInOrder() {
    std::stable_sort(Modules().begin(), Modules().end(),
                     [](const FormsModule& a, const FormsModule& b) { return a.order < b.order; });
    return Modules();
}
