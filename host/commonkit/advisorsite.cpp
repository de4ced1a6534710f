/*
 * Holds callbacks and runs them in the order they subscribed. The list is shared so that a round
 * of calls can outlast the site: the round walks a copy and looks each callback up in the live
 * list before calling it.
 */
#include "host/commonkit/advisorsite.h"

#include <algorithm>

CSimpleAdvisorSite::~CSimpleAdvisorSite() {
    if (m_subscribers) m_subscribers->clear();  // a call that is under way goes no further
}

void CSimpleAdvisorSite::Advise(CBFunctor0 changed) {
    if (!changed) return;
    if (!m_subscribers) m_subscribers = std::make_shared<std::vector<CBFunctor0>>();
    m_subscribers->push_back(changed);
}

void CSimpleAdvisorSite::Unadvise(CBFunctor0 changed) {
    if (!m_subscribers) return;
    // Removes one entry; a callback that subscribed twice stays once.
    auto found = std::find(m_subscribers->begin(), m_subscribers->end(), changed);
    if (found != m_subscribers->end()) m_subscribers->erase(found);
}

void CSimpleAdvisorSite::AdviseAllExcept(CBFunctor0 except) {
    if (!m_subscribers) return;
    auto subscribers = m_subscribers;  // outlives this object, which a call may end
    // The copy keeps the loop valid while calls change the list; a callback first added during the
    // round waits for the next.
    const std::vector<CBFunctor0> now = *subscribers;
    for (const CBFunctor0& changed : now) {
        if (except && changed == except) continue;
        if (std::find(subscribers->begin(), subscribers->end(), changed) != subscribers->end()) changed();
    }
}
