/*
 * Sorts list rows by values worked out once for each line rather than by comparing the lines
 * themselves. A CTxGenericSortBag collects its keys from a sort kind or through AddFromSortBy,
 * ValuesOf turns a line into one value for each key and a last one that breaks ties, and IsBefore
 * compares two such rows. Both rows must come from the same bag with the same keys, as values are
 * matched by position.
 */
#include "host/books/postingkernel/lineorder.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/ops.h"

namespace {

using Line = const TargType&;

TxSortValue ByNumber(int64_t number) {
    return {number, {}};
}
TxSortValue ByText(const Util::TString& text) {
    return TextInOrder(text.c_str());
}
DateType32 DueDateOf(Line line) {
    return line.GetDueDate().IsZero() ? line.GetDate() : line.GetDueDate();
}

struct KeyRow {
    TxSortKey key;
    TxSortValue (*of)(Line);
};
// A key needs a row here before AddFromSortBy accepts it. Each function fills the number or the
// text and leaves the other equal, so that one comparison serves both. Marked lines give 0 and the
// rest 1, which puts the marked ones first in ascending order.
constexpr KeyRow kKeys[] = {
    {kTxKeyType, [](Line line) { return ByNumber(line.GetView()); }},
    {kTxKeyDate, [](Line line) { return ByNumber(line.GetDate().AsULong()); }},
    {kTxKeyNumber,
     [](Line line) {
         return TxSortValue{0, DocumentOrder(line.GetNonEmptyDocument().c_str())};
     }},
    {kTxKeyName, [](Line line) { return ByText(line.GetNonEmptyName().GetQualifiedName()); }},
    {kTxKeyMemo, [](Line line) { return ByText(line.GetStrMemo()); }},
    {kTxKeyMarked, [](Line line) { return ByNumber(line.GetCleared() != kClearedMarked); }},
    {kTxKeyAmount, [](Line line) { return ByNumber(line.GetAccntAmount().Figure()); }},
    {kTxKeyDueDate, [](Line line) { return ByNumber(DueDateOf(line).AsULong()); }},
    {kTxKeyDiscountDate, [](Line line) { return ByNumber(LastDayOfDiscount(line).AsULong()); }},
    {kTxKeyPayMeth, [](Line line) { return ByText(line.GetPayMeth().GetName()); }},
    {kTxKeyNameInList, [](Line line) { return ByNumber(line.GetNonEmptyName().GetIndexPosition()); }},
    {kTxKeyForeignAmount, [](Line line) { return ByNumber(line.GetForeignAmount().Figure()); }},
};

constexpr std::pair<int16_t, TxSortKey> kKinds[] = {
    {TCritType::kByName, kTxKeyName},           {TCritType::kByNameToo, kTxKeyName},
    {TCritType::kByNumber, kTxKeyNumber},       {TCritType::kByNumberToo, kTxKeyNumber},
    {TCritType::kByDueDate, kTxKeyDueDate},     {TCritType::kByAmount, kTxKeyForeignAmount},
    {TCritType::kByPayMeth, kTxKeyPayMeth},     {TCritType::kByDiscountDate, kTxKeyDiscountDate},
    {TCritType::kByCustomer, kTxKeyNameInList},
};

}  // namespace

TxSortValue TextInOrder(const char* text) {
    std::string lower = text;
    for (char& letter : lower) letter = Util::LowerLetter(letter);
    return {0, lower};
}

CTxGenericSortBag::CTxGenericSortBag(int16_t sortKind) {
    // Without keys, the tie-breaker alone gives the order by date.
    if (sortKind == 0 || sortKind == TCritType::kByDate) return;
    auto kind = std::ranges::find(kKinds, sortKind, &std::pair<int16_t, TxSortKey>::first);
    if (KX_VERIFY_AS(kind != std::end(kKinds), "known sort kind")) AddFromSortBy(kind->second, false);
}

void CTxGenericSortBag::AddFromSortBy(int32_t key, bool descending, TCritType*, bool invert) {
    auto row = std::ranges::find(kKeys, TxSortKey(key), &KeyRow::key);
    if (!KX_VERIFY_AS(row != std::end(kKeys), "known sort key")) return;
    // On an inverted list, ascending amounts as shown are descending as stored, so the direction
    // flips, for this key alone.
    m_keys.push_back({row->of, descending != (invert && key == kTxKeyAmount)});
}

std::vector<TxSortValue> CTxGenericSortBag::ValuesOf(const TargType& line) const {
    std::vector<TxSortValue> values;
    for (const Key& key : m_keys) values.push_back(key.of(line));
    // The date fills the upper 32 bits and the record number the lower ones: record 9 of day 2
    // comes before record 1 of day 3.
    values.push_back(ByNumber(int64_t(line.GetDate().AsULong()) << 32 | line.GetRecNum()));
    return values;
}

bool CTxGenericSortBag::IsBefore(const std::vector<TxSortValue>& a, const std::vector<TxSortValue>& b) const {
    for (size_t n = 0; n < m_keys.size(); ++n) {
        // Equal values have to be passed over before the direction is applied, or each of two
        // equal rows would come before the other when descending. The tie-breaker ignores the
        // direction.
        if (a[n] != b[n]) return (a[n] < b[n]) != m_keys[n].isDescending;
    }
    return a.back() < b.back();
}
