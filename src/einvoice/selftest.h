#pragma once
// The self-test of online invoicing, run by the command kxw:RuneInvoicingUnitTestCases: it tries the manager,
// the preferences and the bridge on the open company, and writes each outcome into an XML file. The company
// is left as it was; on the network a test invoice stays. Several checks pass only where bad input is taken,
// so "FAILED" is what a sound program gives for them.

#include <functional>
#include <span>

#include "host/ground/base/window.h"
#include "host/ground/baseruntime/xmlbuilder.h"
#include "src/einvoice/einvoicemgr.h"

class CEInvoiceUnitTesting : CKXXMLBuilder {
  public:
    explicit CEInvoiceUnitTesting(bool isUnattended) : m_isUnattended(isUnattended) {}
    void Execute();

    // Its time is that since the record before it, or since its case began.
    void AddUnitTestResult(const Util::TString& name, bool hasPassed, const Util::TString& comment = {});

  private:
    void BeginCase(const char* name);
    void ExecuteInvoiceRelatedCases(uint32_t recNum);

    const bool m_isUnattended;  // no message is shown and no window opened
    uint32_t m_nextId = 0;
    DWORD m_began = 0;
};

struct CompanyCase {
    const char* name;
    void (*run)(CEInvoiceUnitTesting& test);
};
struct InvoiceCase {
    const char* name;
    void (*run)(CEInvoiceUnitTesting& test, CInvoice& invoice);  // locked, and never saved
};
std::span<const CompanyCase> CompanyCases();
std::span<const InvoiceCase> InvoiceCases();

// Puts back what a case has changed, on every way out of it.
class Restoring {
  public:
    explicit Restoring(std::function<void()> restore) : m_restore(std::move(restore)) {}
    template <class Owner, class Get, class Set>
    Restoring(Owner* owner, Get get, Set set)
        : m_restore([owner, set, value = std::invoke(get, owner)] { std::invoke(set, owner, value); }) {}
    Restoring(const Restoring&) = delete;
    Restoring& operator=(const Restoring&) = delete;
    ~Restoring() { m_restore(); }

  private:
    std::function<void()> m_restore;
};
