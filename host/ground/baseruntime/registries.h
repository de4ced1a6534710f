#pragma once
// What the libraries know of each other only by name: factories that make the implementation of an interface,
// and system objects that are looked up when they are needed.

#include "host/ground/base/tstring.h"

namespace Util {

// Arguments for a factory.
struct ArgumentPacket {
    virtual ~ArgumentPacket() = default;
    void* arguments = nullptr;
};
template <class T>
struct ArgumentPacket0P : ArgumentPacket {};  // none

class FactoryRegistrar {
  public:
    struct BaseFactory {
        virtual ~BaseFactory() = default;
        virtual void* Create(ArgumentPacket* packet) const = 0;  // a new implementation, or null
    };
    // Null when none is registered. The library file is a hint for systems that load libraries when asked.
    static const BaseFactory* GetFactory(const TString& key, const TString& libraryFile);
    static void Register(const char* key, const BaseFactory* factory);  // null takes it away
};

// Base of every registered object; its name in the table is that of its interface.
struct ISystemObject {
    virtual ~ISystemObject() = default;
};

class SystemObjectRegistrar {
  public:
    static SystemObjectRegistrar& instance();
    ISystemObject* GetObject(const char* name);  // null when not there; the caller casts with dynamic_cast
    void SetObject(const char* name, ISystemObject* object);
};

}  // namespace Util
