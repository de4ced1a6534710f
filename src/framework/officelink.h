#pragma once
// Letters and envelopes for the transaction of a window.

#include "host/services/officelink/officelink_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using OfficeLink_Functions = Util::BasicProxyWithDeferredFactory<OfficeLink_FunctionsInterface>;
OfficeLink_Functions& GetOfficeLinkFunctions();

void OfficeLinkPrintInvoiceLetters(CTransaction* transaction);
void OfficeLinkPrintEnvelope(CTransaction* transaction);
