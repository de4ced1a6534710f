/*
 * Passes letters and envelopes on to the interface in OfficeLink.dll through one proxy, which is
 * made at the first call and shared by all later ones.
 */
#include "src/framework/officelink.h"

OfficeLink_Functions& GetOfficeLinkFunctions() {
    static OfficeLink_Functions functions(
        {"OfficeLink_FunctionsInterface", kOfficeLinkFactory, "OfficeLink.dll"},
        new Util::ArgumentPacket0P<void>);
    return functions;
}

void OfficeLinkPrintInvoiceLetters(CTransaction* transaction) {
    GetOfficeLinkFunctions()->PrintInvoiceLetters(transaction);
}
void OfficeLinkPrintEnvelope(CTransaction* transaction) {
    GetOfficeLinkFunctions()->PrintEnvelope(transaction);
}
