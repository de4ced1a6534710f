#pragma once
// Reaches a companion library through the registry of factories, and only when something of it is called.
// The first call asks the registry; the implementation that it hands out then serves until the program ends.
// A failed call is not remembered: the next one asks again.
//
//   GetOfficeLinkFunctions()->PrintEnvelope(transaction);
//
// When the library cannot be bound, a call throws a pointer to a new std::exception. Whoever goes on without
// the library catches it, logs it and deletes it.

#include <memory>
#include <stdexcept>

#include "host/ground/baseruntime/registries.h"

namespace Util {

template <class Interface>
class BasicProxyWithDeferredFactory {
  public:
    struct Library {
        const char *interfaceName, *factoryKey, *file;
    };
    BasicProxyWithDeferredFactory(const Library& library, ArgumentPacket* packet)  // takes the packet over
        : m_library(library), m_packet(packet) {}

    Interface* operator->() { return GetImplementation(); }
    Interface* GetImplementation() {
        if (!m_implementation) m_implementation.reset(CreateInstance());
        return m_implementation.get();
    }

  private:
    Interface* CreateInstance() const {
        if (!m_packet) Fail("Invalid Initialization Argument Packet");
        const auto* factory = FactoryRegistrar::GetFactory(m_library.factoryKey, m_library.file);
        if (!factory) Fail("Internal Factory Error");
        void* made = factory->Create(m_packet.get());
        if (!made) Fail("Invalid output from client Factory method");
        return static_cast<Interface*>(made);
    }
    [[noreturn]] void Fail(const char* reason) const {
        throw static_cast<std::exception*>(
            new std::runtime_error(std::string(m_library.interfaceName) + " -- " + reason));
    }

    Library m_library;
    std::unique_ptr<ArgumentPacket> m_packet;
    std::unique_ptr<Interface> m_implementation;
};

}  // namespace Util
