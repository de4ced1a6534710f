#pragma once
// How online invoicing is set up on this machine: one section of the local settings file, read at every
// question. Without it nothing of the service shows.
//
//   [OnlineInvoicing]
//   Enabled=1
//   CompanyID=4711        the company on the commerce network
//   PaymentsAccount=1     its single payments account, with the card service
//   PartialPayments=1     customers may pay a part

#include "host/ground/base/tstring.h"

namespace OnlineSetUp {

Util::TString Get(const char* key, const char* usual = "");
bool IsOn();
bool HasPaymentsAccount();

}  // namespace OnlineSetUp

// What the installation offers: "TRUE", "FALSE", or empty for a name that it doesn't know.
Util::TString GetFeatureValue(const char* name, const char* group);

Util::TString GetCompanyAuthenticationID();  // on the commerce network; empty: it has none
