#pragma once
// The subscribers of one bound value or one kind of event. Whoever changes the value tells them; a call may
// subscribe, unsubscribe or end the owner of the value. A copy of the owner begins without subscribers, and
// an assigned one keeps its own.

#include <algorithm>
#include <memory>
#include <vector>

#include "host/ground/base/functors.h"

template <class... Told>
class AdvisorSite {
  public:
    using Functor = CBFunctor<void, Told...>;

    AdvisorSite() = default;
    AdvisorSite(const AdvisorSite&) {}
    AdvisorSite& operator=(const AdvisorSite&) { return *this; }
    ~AdvisorSite() {
        if (m_subscribers) m_subscribers->clear();  // a call that is under way goes no further
    }

    void Advise(Functor changed) {
        if (!changed) return;
        if (!m_subscribers) m_subscribers = std::make_shared<std::vector<Functor>>();
        m_subscribers->push_back(changed);
    }
    void Unadvise(Functor changed) {
        if (!m_subscribers) return;
        auto found = std::find(m_subscribers->begin(), m_subscribers->end(), changed);
        if (found != m_subscribers->end()) m_subscribers->erase(found);
    }

    void AdviseAll(Told... told) { AdviseAllExcept(Functor(), told...); }
    void AdviseAllExcept(Functor except, Told... told) {  // an empty functor excepts nobody
        if (!m_subscribers) return;
        auto subscribers = m_subscribers;  // outlives this object, which a call may end
        const std::vector<Functor> now = *subscribers;
        for (const Functor& changed : now) {
            if (except && changed == except) continue;
            if (std::find(subscribers->begin(), subscribers->end(), changed) != subscribers->end())
                changed(told...);
        }
    }

  private:
    std::shared_ptr<std::vector<Functor>> m_subscribers;  // null until the first one
};

using CSimpleAdvisorSite = AdvisorSite<>;
