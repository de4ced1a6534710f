#pragma once
// Tells the rest of the program, and the usage log, whether the company has set up finance charges.

#include "host/books/hostservices/notifications.h"
#include "host/ground/base/notify.h"
#include "host/ground/shellframe/appcontext.h"

class FinanceChrgCDS : public ACM::IContextDataSource, CNotify<CNotifyTracking> {
  public:
    FinanceChrgCDS();  // registered while it lives
    ~FinanceChrgCDS() override;
    Util::Status GetValue(const Util::TString& key, Util::Variant& value) override;

  private:
    void Notify(const CNotifyTracking* data) override;
};
