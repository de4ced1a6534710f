#pragma once
// A library that is loaded by name for as long as this object lives; above all the bridge to the commerce
// network. Texts go in and come out as UTF-8, and one that an entry answers stays the library's.

#include <utility>

#include "host/ground/baseruntime/libraries.h"

constexpr char kBridgeLibrary[] = "ManagedExtensions.dll";

class LoadedLibrary {
  public:
    explicit LoadedLibrary(const char* name = kBridgeLibrary) : m_module(LoadLibraryA(name)) {}
    LoadedLibrary(LoadedLibrary&& other) : m_module(std::exchange(other.m_module, nullptr)) {}
    ~LoadedLibrary() {
        if (m_module) FreeLibrary(m_module);
    }

    // Null: the library or the entry is missing.
    template <class Function>
    Function* Find(const char* entry) const {
        return m_module ? reinterpret_cast<Function*>(GetProcAddress(m_module, entry)) : nullptr;
    }

  private:
    HMODULE m_module;
};
