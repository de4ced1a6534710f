#pragma once
// Links that settle nothing: one transaction goes on with what another has brought. They are shown like the
// others, and whoever changes or deletes the one hears of the other.

#include "host/books/postingkernel/links.h"

// From the cost to the sale that bills it on, whose line names it (TargType::GetBilledCost).
constexpr auto kLinkBilledCost = LinkTypeType(22);
// From the goods to the bill of their freight, or to the one that adjusted their cost later.
constexpr auto kLinkLandedCost = LinkTypeType(31);

constexpr uint32_t kUseLinks = 1u << kLinkBilledCost | 1u << kLinkLandedCost;
