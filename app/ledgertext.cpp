/*
 * Writes the balances of accounts and the lines of one account as plain text. Each public function
 * reads the ledger anew and turns amounts into text through AmountText. The two that give lists
 * collect rows of strings first and leave the layout to AsTable, which needs all rows before it
 * knows the widths.
 */
#include "app/ledgertext.h"

#include <algorithm>
#include <map>
#include <vector>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/ledger.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

using Row = std::vector<std::string>;
constexpr size_t kGap = 2;

// Counts the characters of UTF-8 text by skipping the bytes that continue one, which look like
// 10xxxxxx: "é" has two bytes and counts as one. Padding by bytes would shift the columns behind
// such a letter.
size_t LettersOf(const std::string& text) {
    return size_t(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

// Columns as wide as their longest text; those from `figures` on stand to the right.
std::string AsTable(const std::vector<Row>& rows, size_t figures) {
    std::vector<size_t> widths;
    for (const Row& row : rows) {
        // Rows may differ in length; a column that is new here starts at width 0.
        widths.resize(std::max(widths.size(), row.size()));
        for (size_t i = 0; i < row.size(); ++i) widths[i] = std::max(widths[i], LettersOf(row[i]));
    }
    std::string text;
    for (const Row& row : rows) {
        std::string line;
        for (size_t i = 0; i < row.size(); ++i) {
            std::string room(widths[i] - LettersOf(row[i]), ' ');
            line += i >= figures ? room + row[i] : row[i] + room;
            line.append(kGap, ' ');
        }
        // The padding at the end is cut off. For a line of spaces only, the search gives npos, and
        // npos + 1 is 0, so just the line break remains.
        text += line.substr(0, line.find_last_not_of(' ') + 1) + '\n';
    }
    return text;
}

std::string AmountText(const BalType& amount) {
    return Money2Str(amount).c_str();
}

}  // namespace

std::string BalancesAsText() {
    // The rows follow the order of the account list, not of the ledger, so the balances are first
    // filed by record number.
    std::map<int32_t, BalType> balances;
    BalType sum = BalType_ZERO_DOLLAR;
    for (const LedgerBalance& balance : GetAllBalances()) {
        balances[balance.account] = balance.balance;
        // The sum comes from the ledger and not from the rows, so a balance whose account gets no
        // row below still counts.
        sum = sum + balance.balance;
    }
    std::vector<Row> rows;
    for (int32_t recNum : GetAccntListPtr()->Order()) {
        const CAccnt account(recNum);
        if (account.GetType() == KxEnumerations::kAccntNonPosting) continue;  // orders and estimates
        auto posted = balances.find(recNum);
        BalType balance = posted == balances.end() ? BalType_ZERO_DOLLAR : posted->second;
        rows.push_back({account.GetQualifiedName().c_str(), AmountText(balance)});
    }
    rows.push_back({"Total", AmountText(sum)});
    return AsTable(rows, 1);
}

std::string BalanceAsText(const std::string& account) {
    const int32_t wanted = GetAccntListPtr()->FindByName(account.c_str());
    // Empty text stands for an unknown account only; one without a balance in the ledger gets the
    // text of zero.
    if (!wanted) return {};
    for (const LedgerBalance& balance : GetAllBalances()) {
        if (balance.account == wanted) return AmountText(balance.balance);
    }
    return AmountText(BalType_ZERO_DOLLAR);
}

bool AccountAsText(const std::string& name, std::string& text) {
    int32_t account = GetAccntListPtr()->FindByName(name.c_str());
    if (!account) return false;
    std::vector<Row> rows{{"Date", "Type", "No.", "Name", "Memo", "Amount", "Balance"}};
    for (const LedgerLine& line : GetAccountLines(CAccnt(account))) {
        rows.push_back({DateToString(line.date).c_str(), HostText(kTextsViewNames, line.view).c_str(),
                        line.document.c_str(), line.name.c_str(), line.memo.c_str(), AmountText(line.amount),
                        AmountText(line.balance)});
    }
    // Amount and Balance are columns 5 and 6, counted from 0, so they stand to the right.
    text = AsTable(rows, 5);
    return true;
}
