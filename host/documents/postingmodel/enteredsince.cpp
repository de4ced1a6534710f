/*
 * Finds the open orders, receipts and unpaid bills of a transaction's name, and tells those that
 * turned up since the name was chosen from those that were there. NameChosen fills m_known with
 * the numbers of the masters; IsAccepted searches again by the items now on the lines and asks
 * about what m_known lacks. Both go through AddOpenGoods and AddUnpaidBills, so they must keep to
 * the same rules, or old ones would pass for new.
 */
#include "host/documents/postingmodel/enteredsince.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// What the window of a kind speaks of when its name is chosen.
struct Told {
    TViewType kind, open;
};
// A kind may have several rows, and AddOpenGoods follows each of them: a bill looks for purchase
// orders and for item receipts. A kind without a row finds no goods.
constexpr Told kTold[] = {
    {TVIEW_INVOICE, TVIEW_SALESORDER},   {TVIEW_BILL, TVIEW_PURCHORD},    {TVIEW_BILL, TVIEW_ITEMRECEIPT},
    {TVIEW_ITEMRECEIPT, TVIEW_PURCHORD}, {TVIEW_ITEMRECEIPT, TVIEW_BILL}, {TVIEW_CHECK, TVIEW_PURCHORD},
    {TVIEW_CHECK, TVIEW_ITEMRECEIPT},    {TVIEW_CCARD, TVIEW_PURCHORD},
};

// As ?3 it makes the test 0 IN (0, item), which holds for each row; with item 12 it is 12 IN (0,
// item), which holds for that item alone.
constexpr int32_t kAnyItem = 0;

void AddOpenGoods(const CTransaction& transaction, int32_t item, std::set<uint32_t>& found) {
    Sql row("SELECT DISTINCT master FROM open_part WHERE name = ?1 AND view = ?2 AND ?3 IN (0, item)");
    for (const Told& told : kTold) {
        if (told.kind != transaction.GetTViewType()) continue;
        for (row.With(transaction.GetName().GetRecNum(), told.open, item); row.Next();)
            found.insert(uint32_t(row.Int(0)));
    }
}

// A check may be meant for one of them, whatever stands on it.
void AddUnpaidBills(const CTransaction& transaction, std::set<uint32_t>& found) {
    if (transaction.GetTViewType() != TVIEW_CHECK) return;
    // In SQLite the CROSS JOIN keeps open_line as the outer table, so the search starts from the
    // name's open lines.
    Sql row(
        "SELECT line.master FROM open_line open INDEXED BY open_line_name CROSS JOIN line ON line.id = "
        "open.line WHERE open.name = ? AND line.view = ? AND line.place = 0");
    for (row.With(transaction.GetName().GetRecNum(), TVIEW_BILL); row.Next();)
        found.insert(uint32_t(row.Int(0)));
}

// That this one could be, too: goods of which it has some, unless it takes them from there.
std::set<uint32_t> FindTheSame(const CTransaction& transaction) {
    std::set<uint32_t> found;
    AddUnpaidBills(transaction, found);
    for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
        // A line without an item is passed over, since the number 0 would match every item.
        if (line->GetItem().IsValid()) AddOpenGoods(transaction, line->GetItem().GetRecNum(), found);
    }
    Sql source("SELECT master FROM line WHERE id = ?");
    const TransTag& saved = *transaction.GetTEditHandle()->t;
    for (int32_t n = 0; const TargType* line = saved.GetTarget(n); ++n) {
        // One linked line is enough to take out the whole order, receipt or bill that it belongs
        // to.
        if (line->GetLinkedLine() && source.With(line->GetLinkedLine()).Next())
            found.erase(uint32_t(source.Int(0)));
    }
    found.erase(transaction.GetRecNum());
    return found;
}

}  // namespace

void EnteredSince::NameChosen(const CTransaction& transaction) {
    m_isWatching = true;
    // What was known for the name before must not hide anything of this one.
    m_known.clear();
    AddUnpaidBills(transaction, m_known);
    AddOpenGoods(transaction, kAnyItem, m_known);
}

bool EnteredSince::IsAccepted(const CTransaction& transaction) {
    if (!m_isWatching || transaction.IsVoid()) return true;
    Util::TString list;
    for (const uint32_t master : FindTheSame(transaction)) {
        // The insert comes before the question, so whatever the answer, each is asked about once.
        // With 5 and 7 known and 7 and 9 found, only 9 is listed, and the next save lists nothing.
        if (m_known.insert(master).second)
            list += Util::TString("\n") + BeginSentence(DescribeTransaction(master));
    }
    if (list.IsEmpty()) return true;
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskEnteredSince + 1), list);
    return transaction.GetConfirm()->Ask(kAskEnteredSince, question) == kConfirmYes;
}
