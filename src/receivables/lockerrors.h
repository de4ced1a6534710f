#pragma once
// Tells the user why a charge or credit of a list could not be had: at once, or in one message for all that
// were met while a Gathering lives. It listens to the list for as long as it exists.

#include <set>

#include "host/documents/postingmodel/invoicetxlist.h"

class ChargeLockErrors {
  public:
    explicit ChargeLockErrors(CInvoiceTxList& list);
    ChargeLockErrors(const ChargeLockErrors&) = delete;
    ChargeLockErrors& operator=(const ChargeLockErrors&) = delete;
    ~ChargeLockErrors();

    class Gathering {
      public:
        explicit Gathering(ChargeLockErrors& errors) : m_errors(errors) { ++errors.m_gatherings; }
        ~Gathering() {
            if (--m_errors.m_gatherings == 0) m_errors.HandleInvoiceLockErrors();
        }

      private:
        ChargeLockErrors& m_errors;
    };
    static bool IsLockError(HRESULT code);  // nobody else needs to tell it

  private:
    void OnLockError(int32_t code);
    void HandleInvoiceLockErrors();

    CInvoiceTxList& m_list;
    std::set<HRESULT> m_gathered;
    int32_t m_gatherings = 0;
};
