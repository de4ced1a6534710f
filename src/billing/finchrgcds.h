#pragma once
// Tells the rest of the program whether the company has set up finance charges.

#include "host/ground/shellframe/appcontext.h"

class FinanceChrgCDS : public ACM::IContextDataSource {
  public:
    FinanceChrgCDS();  // registered while it lives
    ~FinanceChrgCDS() override;
    Util::Status GetValue(const Util::TString& key, Util::Variant& value) override;
};
