/*
 * Keeps one advisor site per getter name, so that subscribers hear of changes to that property
 * alone; telling or unsubscribing without a site does nothing.
 */
#include "host/documents/postingmodel/property.h"

CSimpleAdvisorSite* PropertyOwner::Find(std::string_view getter) {
    for (auto& [name, site] : m_subscribers) {
        if (name == getter) return site.get();
    }
    return nullptr;
}

void PropertyOwner::Subscribe(const char* getter, CBFunctor0 changed) {
    CSimpleAdvisorSite* site = Find(getter);
    // Made on the first subscription and kept after the last one leaves.
    if (!site) site = m_subscribers.emplace_back(getter, std::make_unique<CSimpleAdvisorSite>()).second.get();
    site->Advise(changed);
}

void PropertyOwner::Unsubscribe(const char* getter, CBFunctor0 changed) {
    if (CSimpleAdvisorSite* site = Find(getter)) site->Unadvise(changed);
}

void PropertyOwner::Tell(const char* getter, CBFunctor0 except) {
    if (CSimpleAdvisorSite* site = Find(getter)) site->AdviseAllExcept(except);
}
