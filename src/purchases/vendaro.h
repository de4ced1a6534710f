#pragma once
// The online purchases that wait to be recorded. No service sends them: they are XML files that somebody puts
// into the folder "Purchases" beside the company. Each waits in the queue of every company of the folder,
// until one of them has recorded or removed its first charge: then the file goes, and the others let go of
// it.

#include "src/purchases/purchaserequest.h"

class CVendaro {
  public:
    static bool TakeInFiles();  // false: some could not be read or stored
    static bool IsAnyWaiting();

    void LoadRequests(const char* ids);  // "12,7"; empty: all
    const std::vector<CProcessedRequest>& GetRequests() const { return m_requests; }

    // Off the queue, also inside the save of its charge. False: it stays, or somebody else was quicker.
    static bool TakeFirstCharge(const CProcessedRequest& request);
    static bool IsUnchanged(const CProcessedRequest& request);
    void ReadAgain(size_t row);  // it goes from the list when nothing is left of it

  private:
    std::vector<CProcessedRequest> m_requests;
};
