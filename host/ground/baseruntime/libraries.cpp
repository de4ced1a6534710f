#include "host/ground/baseruntime/libraries.h"

#include <algorithm>
#include <map>
#include <string>

#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

namespace {

std::vector<const LibraryEntry*>& Entries() {
    static auto* entries = new std::vector<const LibraryEntry*>;
    return *entries;
}

std::map<HMODULE, std::string>& Loaded() {
    static auto* loaded = new std::map<HMODULE, std::string>;
    return *loaded;
}

bool IsSame(const char* a, const char* b) {
    return Util::CompareStrings(a, b) == Util::kEqual;
}

}  // namespace

LibraryEntry::LibraryEntry(const char* libraryName, const char* entryName, FARPROC entryFunction)
    : library(libraryName), entry(entryName), function(entryFunction) {
    Entries().push_back(this);
}
LibraryEntry::~LibraryEntry() {
    std::erase(Entries(), this);
}

HMODULE LoadLibraryA(const char* name) {
    for (const auto& [module, library] : Loaded()) {
        if (IsSame(library.c_str(), name)) return module;
    }
    bool isKnown =
        std::ranges::any_of(Entries(), [name](auto* entry) { return IsSame(entry->library, name); });
    if (!isKnown) return nullptr;
    HMODULE module = NewModule(name, "");
    Loaded()[module] = name;
    return module;
}

FARPROC GetProcAddress(HMODULE library, const char* entryName) {
    auto loaded = Loaded().find(library);
    if (loaded == Loaded().end()) return nullptr;
    auto found = std::find_if(Entries().rbegin(), Entries().rend(), [&](const LibraryEntry* entry) {
        return IsSame(entry->library, loaded->second.c_str()) && std::string(entry->entry) == entryName;
    });
    return found == Entries().rend() ? nullptr : (*found)->function;
}
