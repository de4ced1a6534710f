/*
 * Creates the frame and its client window at their first use, and provides the measures that
 * windows ask for. Asking for the client creates the frame first, as its parent.
 */
#include "host/books/hostservices/frame.h"

#include "host/ground/base/window.h"
#include "host/ground/baseruntime/regional.h"
#include "host/ground/baseruntime/text.h"

HWND GetKXFrameWind() {
    static const HWND frame = NewHostWindow(nullptr, nullptr, nullptr);
    return frame;
}

HWND GetKXClientWind() {
    static const HWND client = NewHostWindow(GetKXFrameWind(), nullptr, nullptr);
    return client;
}

const KXSystemMetricsTag* KXGetSystemMetrics() {
    // One record serves all callers: each call refreshes the separators and the currency symbol in
    // it, so a pointer kept from earlier shows the new values too.
    static KXSystemMetricsTag metrics;
    const RegionalFormat& format = GetRegionalFormat();
    metrics.thousandsSeparator = format.groupingSeparator;
    metrics.decimalSeparator = format.decimalSeparator;
    Util::CopyText(metrics.currencySymbol, format.currencySymbol);
    return &metrics;
}
