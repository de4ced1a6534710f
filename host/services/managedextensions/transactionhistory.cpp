// What happened to a transaction, as a list for the window that floats over its form: when it was entered,
// what was paid or credited, and what is still open.

#include <algorithm>
#include <memory>

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/hostedcontrols.h"

namespace {

constexpr int16_t kTexts = 2102;
enum TextNumber : int16_t { kTextEntered = 1, kTextOpen = 2, kTextGone = 3 };

// The list comes from the program's memory manager and has to go back there, which is why the
// unique_ptr below doesn't use plain delete.
struct FreeLinks {
    void operator()(LTransListTag* list) const { Util::GetMemoryManager()->Free(list); }
};

struct Entry {
    DateType32 date;
    Util::TString what, amount;
};

// Only the middle text is encoded: it may hold a name with "&" or "<", which would otherwise be
// read as markup.
std::string Row(const Entry& entry) {
    return "<tr><td>" + std::string(DateToString(entry.date).c_str()) + "</td><td>" +
           Util::XMLEncode(entry.what.c_str()).c_str() + "</td><td align=right>" + entry.amount.c_str() +
           "</td></tr>";
}

// In the order in which it happened.
std::vector<Entry> LinkedTransactions(const TransTag& trans) {
    int32_t count = 0;
    // The call also fills count, the only bound of the loop below. It starts at 0, so a call that
    // leaves it alone yields an empty history.
    const std::unique_ptr<LTransListTag, FreeLinks> links(GetLinksForTHist(&trans, &count));
    std::vector<Entry> entries;
    for (int32_t i = 0; i < count; ++i) {
        const LTransEntry& link = links->entries[i];
        entries.push_back({link.date, HostText(kTextsViewNames, link.secondView), Money2Str(link.amount)});
    }
    // Stable, so that links of the same day keep the order in which the list gave them.
    std::ranges::stable_sort(entries, {}, &Entry::date);
    return entries;
}

// A transaction that can't be read gives a single row saying so, in place of the history.
std::string Rows(uint32_t kind, uint32_t recNum) {
    TransTag trans;
    TransTag* read = &trans;
    if (!TransTag::ReadTrans(recNum, &read, false, kFeatureLookOnly, TViewType(kind)))
        return "<tr><td>" + std::string(HostText(kTexts, kTextGone).c_str()) + "</td></tr>";
    // Target 0 supplies both the amount entered and the balance still open. Both go through
    // BalAbs, so they show without a sign; the linked amounts in between are shown as the links
    // hold them.
    const TargType& source = *trans.GetTarget(0);
    std::string rows = Row({trans.GetMaster()->GetDate(), HostText(kTexts, kTextEntered),
                            Money2Str(BalAbs(source.GetForeignAmount()))});
    for (const Entry& entry : LinkedTransactions(trans)) rows += Row(entry);
    // What is open is a state and no event, so it comes last, after the sorted entries, with an
    // empty date.
    return rows + Row({{}, HostText(kTexts, kTextOpen), Money2Str(BalAbs(OpenTargetBalance(&source, 1)))});
}

HWND ShowHistory(HWND container, const void* data) {
    const auto* asked = static_cast<const uint32_t*>(data);  // kind and record number
    // The joined string lives only until the end of this statement, so its pointer mustn't be kept
    // for later.
    ObjectOfContainer(container)->shown =
        ("<table width=100% cellpadding=6>" + Rows(asked[0], asked[1]) + "</table>").c_str();
    return NewControl(container, nullptr);
}

const LibraryEntry kEntry("ManagedExtensions.dll", "LaunchTxnHistoryWindow", &ShowHistory);

}  // namespace
