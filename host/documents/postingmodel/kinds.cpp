/*
 * Keeps one maker function for each view, which constructors register and Find looks up.
 */
#include "host/documents/postingmodel/kinds.h"

#include <array>

namespace {

// Being local, the table exists before any global TransactionKind writes to it.
std::array<TransactionKind::Maker, TVIEW_TOTVIEWS>& Makers() {
    static std::array<TransactionKind::Maker, TVIEW_TOTVIEWS> makers{};
    return makers;
}

}  // namespace

TransactionKind::TransactionKind(std::initializer_list<TViewType> views, Maker make) {
    for (TViewType view : views) Makers()[view] = make;
}

TransactionKind::Maker TransactionKind::Find(TViewType view) {
    return view >= TVIEW_ANY && view < TVIEW_TOTVIEWS ? Makers()[view] : nullptr;
}
