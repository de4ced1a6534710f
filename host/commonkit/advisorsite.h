#pragma once
// The subscribers of one bound value. Whoever changes the value tells them; a call may subscribe, unsubscribe
// or end the owner of the value. A copy of the owner begins without subscribers, and an assigned one keeps
// its own.

#include <memory>
#include <vector>

#include "host/base/functors.h"

class CSimpleAdvisorSite {
  public:
    CSimpleAdvisorSite() = default;
    CSimpleAdvisorSite(const CSimpleAdvisorSite&) {}
    CSimpleAdvisorSite& operator=(const CSimpleAdvisorSite&) { return *this; }
    ~CSimpleAdvisorSite();

    void Advise(CBFunctor0 changed);
    void Unadvise(CBFunctor0 changed);
    void AdviseAll() { AdviseAllExcept(CBFunctor0()); }
    void AdviseAllExcept(CBFunctor0 except);  // an empty functor excepts nobody

  private:
    std::shared_ptr<std::vector<CBFunctor0>> m_subscribers;  // null until the first one
};
