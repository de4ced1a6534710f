#include "host/services/tabulate/reports.h"

#include "host/ground/baseruntime/ops.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

HWND CreateStdReport(KxEnumerations::StandardReportType, DateCritTag*, TCritEditTag*, int32_t, void*, void*,
                     uint8_t, uint8_t) {
    KXInfoMsgO(0, KX_HERE, kInfoNoReport);
    return nullptr;
}
void RptQuick(int32_t, int32_t, const CName&, const CAccnt&) {
    KXInfoMsgO(0, KX_HERE, kInfoNoReport);
}
