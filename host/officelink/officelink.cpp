#include "host/apphost/companions.h"
#include "host/officelink/officelink_functionsinterface.h"

namespace {

struct OfficeLink : OfficeLink_FunctionsInterface {
    void PrintInvoiceLetters(CTransaction*) override {}
    void PrintEnvelope(CTransaction*) override {}
};

const Companion<OfficeLink_FunctionsInterface, OfficeLink> kRegistered(kOfficeLinkFactory);

}  // namespace
