#pragma once
// Libraries that the forms load by name. They are tables of functions inside the program; nothing is searched
// on the disk. An entry that isn't there is null, and callers go on without it.
//
//   const LibraryEntry kProperties("ManagedExtensions.dll", "GetLoggedInProperties", &GetLoggedInProperties);

#include "host/ground/base/system.h"

using FARPROC = void (*)();

HMODULE LoadLibraryA(const char* name);  // letter case doesn't count; null when unknown
FARPROC GetProcAddress(HMODULE library, const char* entry);
inline void FreeLibrary(HMODULE) {}

// Enrolled while it lives; a later entry of the same name covers an earlier one, so that a test can plug in
// its own.
class LibraryEntry {
  public:
    template <class Function>
    LibraryEntry(const char* library, const char* entry, Function* function)
        : LibraryEntry(library, entry, reinterpret_cast<FARPROC>(function)) {}
    LibraryEntry(const char* library, const char* entry, FARPROC function);
    LibraryEntry(const LibraryEntry&) = delete;
    LibraryEntry& operator=(const LibraryEntry&) = delete;
    ~LibraryEntry();

    const char *const library, *const entry;
    const FARPROC function;
};
