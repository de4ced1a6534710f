/*
 * Answers each request for a report with the same message; CreateStdReport also returns null, so
 * its caller has no window to work with.
 */
#include "host/tabulate/reports.h"

#include "host/baseruntime/ops.h"
#include "host/hostresources/hosttexts.h"
#include "host/screenengine/messages.h"

HWND CreateStdReport(KxEnumerations::StandardReportType, DateCritTag*, TCritEditTag*, int32_t, void*, void*,
                     uint8_t, uint8_t) {
    KXInfoMsgO(0, KX_HERE, kInfoNoReport);
    return nullptr;
}
void RptQuick(int32_t, int32_t, const CName&, const CAccnt&) {
    KXInfoMsgO(0, KX_HERE, kInfoNoReport);
}
