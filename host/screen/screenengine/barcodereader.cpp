/*
 * Passes scanned codes to the window that accepts them, one at a time. Read sends the code as an
 * event and holds m_isReading meanwhile, so that a second one is turned away unless nesting was
 * allowed. Codes that can't be given yet wait in m_kept, and the idle handler calls GiveKept to
 * pass them on in the order in which they came. FormBarcodes holds the code for the next new
 * record until it is taken.
 */
#include "host/screen/screenengine/barcodereader.h"

#include <cstring>
#include <utility>

#include "host/books/recordelements/barcode.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"

// From the start: whoever waits for an idle moment finds the codes dealt with.
static const bool g_isEnrolled =
    (MessageLoop::OnIdle([] { return BarcodeReader::GetInstance()->GiveKept(); }), true);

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
    // Blanks around the number are trimmed first, so " 1234 " may be one, while "12 34" may not.
    return !number.IsEmpty() && !std::strpbrk(number, kSeparators);
}

void BarcodeReader::AllowOneNestedBarcode(bool allow) {
    GetInstance()->m_mayNest = allow;
}

bool BarcodeReader::HearsOfCodes(const FormWinTag* window) const {
    return window && window->acceptsBarcodes && GetBarcodesAreOnPreference();
}

bool BarcodeReader::Read(FormWinTag* window, const char* text) {
    if (!HearsOfCodes(window) || (m_isReading && !m_mayNest)) return false;
    WindowAtWork atWork(window);
    // Used up by this read, before the event goes out; a further nested code needs a new
    // allowance.
    m_mayNest = false;
    // The old state is put back rather than false, because after a nested read the outer one is
    // still going on.
    const bool wasReading = std::exchange(m_isReading, true);
    const bool isHandled = SendEvent(window->manager, kFormBarcode, reinterpret_cast<int64_t>(text)) == 1;
    m_isReading = wasReading;
    return isHandled;
}

void BarcodeReader::Keep(FormWinTag* window, const char* text) {
    m_kept.push_back({window, window->recNum, text});
}

// A window that was closed is kept for the next transaction, and Previous has led to one that is in the
// books.
bool BarcodeReader::Code::IsStillThere() const {
    // The handle is tested first, since the window may have been destroyed while the code waited
    // and nothing in it could be read then.
    if (!IsLiveHandle(window, kFormWindowHandle) || !IsOpen(window) || window->IsHidden()) return false;
    // A window without a record number, or with the one noted in Keep, still counts as the same.
    const bool isOther = window->recNum && window->recNum != record;
    return !isOther || ArrivalOf(window) != Arrival::kOpened;
}

bool BarcodeReader::GiveKept() {
    bool isAnyGiven = false;
    while (!m_kept.empty() && !m_isReading && !FrontMessageBox()) {
        // A copy, because pop_front destroys the entry while its text is still needed.
        const Code next = m_kept.front();
        const bool isThere = next.IsStillThere();
        // The code stays in front and the later ones wait behind it, which keeps their order.
        if (isThere && !TakesInput(next.window)) break;
        m_kept.pop_front();
        if (isThere) Input::Scan(next.window, next.text);
        // A code whose window is gone is dropped and counts as well, since the queue has moved on.
        isAnyGiven = true;
    }
    return isAnyGiven;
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
