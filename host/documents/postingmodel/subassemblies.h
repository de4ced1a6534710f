#pragma once
// The assemblies that a build needs as components, and that are built along with it.

#include <optional>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/buildassembly.h"

struct SubBuild {
    CItem item;
    BalType quantity;
    std::vector<int32_t> above;  // the assemblies into which it goes, from the main one down
};

// The builds that so many of `build` need, the last one first. Only on the first level does the stock count.
// Nothing: `repeated` is a component of itself.
std::optional<std::vector<SubBuild>> PlanSubBuilds(const CBuildAssembly& build, const BalType& assemblies,
                                                   CItem& repeated);

// What all of them take out of the stock, together with the build itself.
CBuildAssembly::Needs NeedsWithSubBuilds(const CBuildAssembly& build, const BalType& assemblies);
