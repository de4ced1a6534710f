/*
 * Supplies the texts for printing a history, one string per request of the print list.
 * THistPrintProc answers the header request with the values above the list and each row request
 * with one line of it. Both are collected as separate texts and joined by the same separator. The
 * rows follow info.columns, so the columns must have been set up before printing.
 */
#include "src/edit/thistprint.h"

#include <algorithm>

#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/stringlists.h"
#include "src/edit/thistlist.h"
#include "src/edit/thisttexts.h"

namespace {

Util::TString MoneyOf(const THistInfo& info, const BalType& amount) {
    return Money2StrWithCurrencyFormat(amount, kMoneyWithCurrency, info.currencyFormat);
}

// A value above the list, by the letter that the rows below have for it.
struct Value {
    char sign;
    Util::TString (*text)(const THistInfo& info);
};
constexpr int32_t kPaymentsAndCredits = 38;
// Lambdas without captures convert to plain function pointers, which lets the whole table be
// constexpr.
constexpr Value kValues[] = {
    {'n', [](const THistInfo& info) { return info.name.GetQualifiedName(); }},
    {'d', [](const THistInfo& info) { return DateToString(info.date); }},
    {'u', [](const THistInfo& info) { return DateToString(info.dueDate); }},
    {'#', [](const THistInfo& info) { return info.number; }},
    {'p', [](const THistInfo& info) { return info.payMeth.GetQualifiedName(); }},
    {'a', [](const THistInfo& info) { return info.account.GetQualifiedName(); }},
    {'$', [](const THistInfo& info) { return MoneyOf(info, info.amount); }},
    {'-', [](const THistInfo& info) { return MoneyOf(info, info.paid); }},
    {'o', [](const THistInfo& info) { return MoneyOf(info, info.openBalance); }},
    {'m', [](const THistInfo& info) { return info.memo; }},
    {'t', [](const THistInfo&) { return HostText(kTextsHistory, kPaymentsAndCredits); }},
};

struct Header {
    int16_t printList;
    const char* values;  // in the order of the labels in its resource
};
constexpr const char kWithNumberAndAmount[] = "nd#$m";
// Each letter picks a row of kValues, so "d-o$m" prints date, paid sum, open balance, amount and
// memo. A letter used here must exist there, because HeaderOf uses the search result without a
// test.
constexpr Header kHeaders[] = {
    {15540, "nd#$mt"}, {15541, "ndp#$m"}, {15542, "ndp#$m"}, {15543, "nd$m"},   {15544, "nd$m"},
    {15545, "d-o$m"},  {15546, "ndu#$m"}, {15577, "ndu#$m"}, {15547, "nda#$m"}, {15550, "nd#m"},
    {15551, "nd#m"},   {15575, "nd#m"},   {15576, "nd#m"},
};

// Joined one by one: how many there are depends on the kind.
char* Join(const std::vector<Util::TString>& texts) {
    std::string all;
    for (const Util::TString& text : texts) {
        constexpr char kSeparator = 31;
        if (!all.empty()) all += kSeparator;
        // An empty text becomes a blank. Otherwise an empty first text would leave the string
        // empty, the next one would get no separator, and all later values would move up one
        // place.
        all += text.IsEmpty() ? " " : text.c_str();
    }
    return CatStrings(nullptr, 0, all.c_str(), nullptr);
}

char* HeaderOf(const THistInfo& info) {
    auto header = std::ranges::find(kHeaders, info.printList, &Header::printList);
    std::vector<Util::TString> texts;
    // A print list without a row in kHeaders falls back to name, date, number, amount and memo.
    for (const char* sign = header == std::end(kHeaders) ? kWithNumberAndAmount : header->values; *sign;
         ++sign) {
        texts.push_back(std::ranges::find(kValues, *sign, &Value::sign)->text(info));
    }
    return Join(texts);
}

// Row 0 is the title row and the only one that changes the look. Links follow from row 1, so row 3
// prints links[2], and the row may not exceed the number of links.
char* RowOf(const THistInfo& info, int32_t row, PListRowInfo& look) {
    std::vector<Util::TString> texts;
    if (row == 0) {
        look.emphasis = 1;
        look.lines = 3;
        for (const THistColumn& column : info.columns) texts.push_back(column.title);
        return Join(texts);
    }
    const THistLink& link = info.links[size_t(row - 1)];
    for (const THistColumn& column : info.columns) {
        // Money is printed with the currency of the transaction. A quantity in the amount column
        // has none, so it goes through THistCellText like dates and numbers.
        const bool isMoney =
            column.id == kHistBalance || (column.id == kHistAmount && !link.amount.IsQuantity());
        const BalType& amount = column.id == kHistBalance ? link.runningBalance : link.amount;
        texts.push_back(isMoney ? MoneyOf(info, amount) : THistCellText(info, link, column.id));
    }
    return Join(texts);
}

}  // namespace

// The parameter is a pointer to PListRowInfo for kPrintRow only, so it isn't converted for other
// messages, which get null.
char* THistPrintProc(void* history, PListMsgTag message, int32_t row, int64_t parameter) {
    const THistInfo& info = *static_cast<const THistInfo*>(history);
    if (message == kPrintHeader) return HeaderOf(info);
    return message == kPrintRow ? RowOf(info, row, *reinterpret_cast<PListRowInfo*>(parameter)) : nullptr;
}
