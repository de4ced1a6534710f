#pragma once
// What the books tell about a name and about one transaction, for the panel beside a form. A customer counts
// with his jobs, a job alone; amounts are in the name's currency.

#include <string>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"

class TransTag;

struct NameBalance {
    BalType open = refBalEmptyDollar();  // what he owes, or is owed, less unused credits
    bool isOverdue = false;              // an open invoice or bill was due before today
};
NameBalance ReadNameBalance(const CName& name);
int32_t CountOpenOrders(const CName& name, TViewType view);

struct CTransactionDetailLine {
    uint32_t master = 0;
    TViewType view = TVIEW_ANY;
    DateType32 date;
    Util::TString document;
    BalType amount;        // without sign
    bool isWhole = false;  // else the sum of the lines that name him or his jobs
    bool isBounced = false;

    // Of invoices and bills.
    bool isCharge = false;
    BalType open;
    DateType32 dueDate, paidOn;  // the second is zero unless one payment settled it
};
std::vector<CTransactionDetailLine> GetTransactionNameDetailList(
    const CName& name);  // six at most, the latest first

// SQL that answers the master numbers of all that names him or one of his jobs, on whichever line.
std::string MastersThatName(const CName& name);

struct TransactionAuthors {
    Util::TString creator, editor;  // no editor until it is changed; neither in files of earlier versions
    uint32_t created = 0, edited = 0;
};
TransactionAuthors ReadAuthors(uint32_t master);
Util::TString MomentToString(uint32_t time);  // short: date, hour and minute

// A transaction as it was saved once.
struct TransactionVersion {
    uint32_t saved = 0;
    Util::TString user;
    DateType32 date;
    Util::TString document, name, memo;
    BalType amount;  // with the sign of the books, in the home currency
};
std::vector<TransactionVersion> ReadVersions(uint32_t master);  // the last is how it stands

Util::TString TransactionNotesRead(uint32_t master);
uint32_t FirstLineOf(uint32_t master);  // 0: there is no such transaction

// --- Inside this library ---
void StoreAuthor(uint32_t master, bool isNew);
void KeepVersion(const TransTag& replaced);  // before its author is
