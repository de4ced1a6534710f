/*
 * Keeps two tables by name, one of factories and one of system objects. Each is made at its first
 * use, so code that registers during static initialization finds it ready, and is never destroyed,
 * so lookups still work while the program ends. The tables hold plain pointers and delete nothing;
 * setting a name again replaces its entry.
 */
#include "host/ground/baseruntime/registries.h"

#include <map>
#include <string>

namespace Util {

namespace {

std::map<std::string, const FactoryRegistrar::BaseFactory*>& Factories() {
    static auto* factories = new std::map<std::string, const FactoryRegistrar::BaseFactory*>;
    return *factories;
}
std::map<std::string, ISystemObject*>& Objects() {
    static auto* objects = new std::map<std::string, ISystemObject*>;
    return *objects;
}

template <class T>
T* Find(const std::map<std::string, T*>& table, const char* name) {
    // Searching with find adds no entry for an unknown name, as [] would.
    auto found = table.find(name);
    return found == table.end() ? nullptr : found->second;
}

}  // namespace

const FactoryRegistrar::BaseFactory* FactoryRegistrar::GetFactory(const TString& key, const TString&) {
    return Find(Factories(), key);
}
void FactoryRegistrar::Register(const char* key, const BaseFactory* factory) {
    Factories()[key] = factory;
}

SystemObjectRegistrar& SystemObjectRegistrar::instance() {
    static SystemObjectRegistrar registrar;
    return registrar;
}
ISystemObject* SystemObjectRegistrar::GetObject(const char* name) {
    return Find(Objects(), name);
}
void SystemObjectRegistrar::SetObject(const char* name, ISystemObject* object) {
    Objects()[name] = object;
}

}  // namespace Util
