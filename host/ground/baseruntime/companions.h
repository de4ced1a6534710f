#pragma once
// Companion libraries that the forms reach through the registry of factories. Each enrols itself:
//
//   const Companion<OfficeLink_FunctionsInterface, OfficeLink> kRegistered(kOfficeLinkFactory);

#include "host/ground/baseruntime/registries.h"

template <class Interface, class Implementation>
struct Companion : Util::FactoryRegistrar::BaseFactory {
    explicit Companion(const char* key) { Util::FactoryRegistrar::Register(key, this); }
    void* Create(Util::ArgumentPacket*) const override { return static_cast<Interface*>(new Implementation); }
};
