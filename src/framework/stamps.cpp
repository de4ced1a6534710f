/*
 * Finds what the stamps on sales forms say and draws the payment date into a copy of the PAID
 * bitmap. A window takes the shared font, fetches the date as text, has it written into its own
 * copy of the stamp and later gives the font back. The font and the count of its users are shared
 * by all windows, so each get needs exactly one destroy.
 */
#include "src/framework/stamps.h"

#include <algorithm>
#include <memory>

#include "host/books/postingkernel/links.h"
#include "host/documents/postingmodel/pastdue.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"

// The setting is read at the first call and the answer kept until the program ends. A missing
// entry, an empty one and "1" switch the stamp on; other text, such as "0", switches it off.
bool IsPastDueStampFeatureEnabled() {
    static const bool isEnabled = [] {
        Util::TString value;
        return !FileSystem::SORVEL::GetValue("enablePastDueStamp", value) || value.IsEmpty() || value == "1";
    }();
    return isEnabled;
}

bool TxnUtilIsPastDue(CTransaction* transaction) {
    return IsPastDue(*transaction);
}

// --- Payments ---

void TxnUtilGetLatestPaymentDateString(CTransaction* transaction, Util::TString& date) {
    LTransListTag* links = nullptr;
    // The list comes back through `links` and is this function's to free. The loop takes a null
    // list as one without payments.
    ReadLinksTrans2Trans(transaction->GetRecNum(), &links, 0, 1u << kLinkPayment, 0);
    DateType32 latest;
    for (int32_t i = 0; links && i < links->used; ++i) latest = std::max(latest, links->entries[i].date);
    Util::GetMemoryManager()->Free(links);
    date = DateToString(latest);
}

// --- The date on the stamp ---

namespace {

struct StampLook {
    LOGFONTA font;
    int32_t x, y;     // where the date begins, at the foot of its letters
    COLORREF colour;  // where the stamp has none
};
// Letters of 11 and 9 points.
constexpr StampLook kLarge{{-15, 700, 250, "Arial Black"}, 11, 70, 0x00008B},
    kSmall{{-12, 700, 0, "Arial"}, 80, 20, 0x49BE80};

std::unique_ptr<HostFont> g_font;
int32_t g_fontUsers = 0;

// Adds up the differences of the three colour bytes, 0 to 765. White against 0x00008B gives 116 +
// 255 + 255 = 626.
int32_t Contrast(COLORREF a, COLORREF b) {
    int32_t sum = 0;
    for (int32_t channel : {0, 8, 16})
        sum += std::abs(int32_t(a >> channel & 0xFF) - int32_t(b >> channel & 0xFF));
    return sum;
}

// What stands out most in the middle row: the edges of letters are paler than the ink.
COLORREF InkOf(const HostBitmap& stamp, COLORREF otherwise) {
    // Beside its frame a stamp lets the window shine through, which is light.
    constexpr COLORREF kPaper = 0xFFFFFF;
    const auto onPaper = [](COLORREF pixel) { return pixel > kPaper ? kPaper : pixel; };
    // The first pixel stands for the ground, so the bitmap must have pixels;
    // TxnUtilWriteDateInPAIDBitmap checks that.
    const COLORREF ground = onPaper(stamp.pixels.front());
    const auto row = stamp.pixels.begin() + stamp.width * (stamp.height / 2);
    const COLORREF ink = *std::max_element(row, row + stamp.width, [&](COLORREF a, COLORREF b) {
        return Contrast(onPaper(a), ground) < Contrast(onPaper(b), ground);
    });
    return Contrast(ink, ground) ? ink : otherwise;
}

void Copy(const HostBitmap& from, HostBitmap& to) {
    // A copy larger than the stamp keeps the ground colour around it, a smaller one cuts it off at
    // the right and the foot.
    std::ranges::fill(to.pixels, from.pixels.front());
    for (int32_t y = 0; y < std::min(from.height, to.height); ++y) {
        std::copy_n(from.pixels.begin() + y * from.width, std::min(from.width, to.width),
                    to.pixels.begin() + y * to.width);
    }
}

}  // namespace

HFONT TxnUtilGetPaidDateFont(bool large) {
    // `large` counts only while there is no font yet; later callers get the existing one.
    if (!g_font) g_font.reset(GDrawCreateFont(&(large ? kLarge : kSmall).font));
    ++g_fontUsers;
    return g_font.get();
}
void TxnUtilDestroyPaidDateFont() {
    // The last user frees the font. Setting the count to 0 keeps a surplus call from leaving it
    // negative.
    if (--g_fontUsers > 0) return;
    g_font.reset();
    g_fontUsers = 0;
}

bool TxnUtilWriteDateInPAIDBitmap(HBITMAP stamp, HBITMAP copy, HFONT font, Util::TString& date, bool large) {
    constexpr int32_t kAboveFoot = 80;  // percent of a line
    if (!stamp || !copy || !font || stamp->pixels.empty()) return false;
    Copy(*stamp, *copy);
    const StampLook& look = large ? kLarge : kSmall;
    // The text is placed by its top, so most of the line height is taken off the foot: with a
    // height of 20 the large date begins at 70 - 16 = 54.
    DrawTextInBitmap(copy, look.x, look.y - GetFontHeight(font) * kAboveFoot / 100, date, font,
                     InkOf(*stamp, look.colour));
    return true;
}
