#include "host/screen/screenengine/barcodereader.h"

#include <cstring>
#include <utility>

#include "host/books/recordelements/barcode.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"

BarcodeReader* BarcodeReader::GetInstance() {
    static BarcodeReader reader;
    return &reader;
}

bool BarcodeReader::GetBarcodesAreOnPreference() const {
    const PrefsTag* prefs = PrefGetPrefHandle();
    return prefs && StockPrefs().GetUseBarcodes();
}

bool BarcodeReader::Knows(const char* text) {
    BarcodeType found;
    return BarcodeAdapter::Lookup(text, found);
}

bool BarcodeReader::StringCouldBeASerialNumber(const char* text) {
    constexpr const char* kSeparators = "; ,";
    Util::TString number(text);
    number.Trim();
    return !number.IsEmpty() && !std::strpbrk(number, kSeparators);
}

void BarcodeReader::AllowOneNestedBarcode(bool allow) {
    GetInstance()->m_mayNest = allow;
}

bool BarcodeReader::Accepts(const FormWinTag* window) const {
    return window && window->acceptsBarcodes && GetBarcodesAreOnPreference() && (!m_isReading || m_mayNest);
}

bool BarcodeReader::Read(FormWinTag* window, const char* text) {
    if (!Accepts(window)) return false;
    WindowAtWork atWork(window);
    m_mayNest = false;
    const bool wasReading = std::exchange(m_isReading, true);
    const bool isHandled = SendEvent(window->manager, kFormBarcode, reinterpret_cast<int64_t>(text)) == 1;
    m_isReading = wasReading;
    return isHandled;
}

namespace {
Util::TString g_newBarcode;
}

void FormBarcodes::AssignNewFormBarcode(const char* text) {
    g_newBarcode = text;
}
Util::TString FormBarcodes::TakeNewFormBarcode() {
    return std::exchange(g_newBarcode, Util::TString());
}
