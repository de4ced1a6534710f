// What transactions cost, as ratios within one run, so that they mean the same on every machine:
//
//   storing 20 lines       against SQLite storing the same rows alone, a database transaction each: at most 3
//
// and in a company of many transactions against one of 1,000: at most 1.5
//
//   opening a transaction  and reading a balance
//   next and previous      within the account, by date, by number
//
//   bench_postings [how many are many, 1,000,000 unless told]
#include <sqlite3.h>
#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>

#include "bench/support/median.h"
#include "bench/support/storingalone.h"
#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transfer.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/edit/neighbours.h"
#include "src/edit/tedit.h"

namespace {

// Measures storing and reading transactions without any window, in companies made in a temporary
// folder that main removes at the end. One company serves for storing, where the kernel is set
// against bare SQLite; a small and a large one are filled by direct SQL and compared for opening
// and stepping. The storing functions and Multiply work on whichever company was opened last, so
// the order of calls in main matters.
std::filesystem::path g_folder;

std::vector<CAccnt> MakeCompany(const char* name) {
    if (CreateCompany((g_folder / name).c_str()) != CompanyOpenResult::kOpened) std::exit(1);
    std::vector<CAccnt> accounts;
    for (int i = 0; i < 30; ++i) {
        CAccnt account;
        account.SetName(("Account " + std::to_string(i)).c_str());
        account.SetType(KxEnumerations::kAccntBank);
        account.Save();
        accounts.push_back(account);
    }
    return accounts;
}

void Fill(TransTag& trans, const std::vector<CAccnt>& accounts) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, 20);
    trans.GetMaster()->SetView(TVIEW_GENJRNL);
    trans.GetMaster()->SetDate(GetSystemDate());
    for (int32_t n = 0; n <= 20; ++n) {
        trans.GetTarget(n)->SetAccnt(accounts[size_t(n)]);
        trans.GetTarget(n)->SetStrMemo("Materials for the workshop");
        trans.GetTarget(n)->SetAllAmounts(BalCreate(n ? kBalPositive : kBalNegative, n ? 5 : 100, 0));
    }
}

double StoreThroughTheKernel(const std::vector<CAccnt>& accounts) {
    // Filling the transaction is inside the timed run, so its cost counts as the kernel's.
    return MedianTime(300, [&](int) {
        TransTag trans;
        Fill(trans, accounts);
        if (!trans.Record(nullptr)) std::exit(1);
    });
}

double StoreAlone(const std::vector<CAccnt>& accounts) {
    TransTag trans;
    Fill(trans, accounts);
    // Recorded once through the kernel, to serve as the pattern for the rows that are then stored
    // alone.
    trans.Record(nullptr);
    return TimeOfStoringAlone(300, trans);
}

// Transfers of two lines, written in bulk.
void Multiply(int count, const std::vector<CAccnt>& accounts) {
    int32_t first = accounts[0].GetRecNum();
    WriteTransaction write;
    Sql("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) "
        "INSERT INTO master(id, view, date, writeCount, documentOrder) "
        "SELECT i * 3, 26, 20200101 + i % 28, 1, printf('%020d1%d', i, i) FROM n")
        .With(count)
        .Run();
    // The two sides carry opposite amounts and fall on neighbouring accounts: master 21 posts to
    // first + 7 and first + 8, wrapping around after 30. This counts on the 30 accounts having
    // consecutive record numbers. Only side 0 bears a document number, here 7.
    Sql("INSERT INTO line(id, master, place, view, account, amount, foreignAmount, accountAmount, date, "
        "posted, writeCount, document) "
        "SELECT id + 1 + side, id, side, 26, ? + (id / 3 + side) % 30, 100000 * (2 * side - 1), 100000 * (2 "
        "* side - 1), "
        "100000 * (2 * side - 1), date, 1, 1, CASE side WHEN 0 THEN id / 3 END FROM master, (SELECT 0 AS "
        "side UNION ALL SELECT 1)")
        .With(first)
        .Run();
    // These lines did not pass through the kernel, so the balances are summed here, within the
    // same database transaction.
    Sql("INSERT INTO balance SELECT 1, account, sum(amount) FROM line GROUP BY account").Run();
    if (!write.Commit()) std::exit(1);
}

double OpenAndAsk(const char* company, int count) {
    if (OpenCompany((g_folder / company).c_str()) != CompanyOpenResult::kOpened) std::exit(1);
    CAccnt account;
    account.StringToItem("Account 7");
    return MedianTime(3000, [&](int run) {
        CTransfer* transfer = nullptr;
        // Strides of 7919 scatter the runs over 1 to count, and the factor 3 turns the result into
        // a master number: run 1 of 1,000 gives 919 + 1, so 2760.
        CTransfer::Create(uint32_t(1 + run * 7919LL % count) * 3, new TXNConfirm, &transfer);
        if (!transfer) std::exit(1);
        transfer->Destroy();
        if (account.GetTotalEndingBal().IsError()) std::exit(1);
    });
}

// To the next and the previous one: in the account, by date, by number.
double StepAlong(const char* company, int count) {
    if (OpenCompany((g_folder / company).c_str()) != CompanyOpenResult::kOpened) std::exit(1);
    std::vector<TEditTag*> edits;
    // The edits are filled before the timing, which then covers only the search for neighbours,
    // six to a run: next and previous in the account, by date and by number.
    for (int n = 1; n <= 100; ++n) {
        edits.push_back(AllocTEdit(kFeatureLookOnly));
        edits.back()->SetView(TVIEW_TRANSFER);
        FillTEditBuffer(uint32_t(1 + n * 7919LL % count) * 3, edits.back(), kEditStored, 0, nullptr,
                        TVIEW_TRANSFER, 0);
    }
    double time = MedianTime(3000, [&](int run) {
        TEditTag* edit = edits[size_t(run) % edits.size()];
        TxnRecordIDType found;
        TEditNextTxnRecordID(&found, edit, {});
        TEditPrevTxnRecordID(&found, edit, {});
        for (int32_t byDocument : {0, 1}) {
            TEditNextTxnRecordIDByDate(&found, edit, {}, byDocument);
            TEditPrevTxnRecordIDByDate(&found, edit, {}, byDocument);
        }
    });
    for (TEditTag* edit : edits) FreeTEdit(edit);
    return time;
}

// By turns and the best of each, for this machine has other work too.
void Compare(const char* what, int many, double (*work)(const char* company, int count)) {
    double few = 1e9, lots = 1e9;
    for (int turn = 0; turn < 5; ++turn) {
        // The work opens its company itself on each call, which is what lets the two take turns.
        few = std::min(few, work("small.brn", 1000));
        lots = std::min(lots, work("large.brn", many));
    }
    std::printf("%-22s %7.1f us, few   %7.1f us   ratio %.2f (at most 1.5)\n", what, lots, few, lots / few);
}

}  // namespace

int main(int count, char** arguments) {
    // Has to be at least 1, for the stepping through the transactions takes remainders by it.
    int many = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    // mkdtemp writes the folder's real name over the X's, so this has to be a writable array and
    // not a pointer to a literal.
    char name[] = "/tmp/bench-XXXXXX";
    g_folder = mkdtemp(name);

    std::vector<CAccnt> accounts = MakeCompany("storing.brn");
    double alone = StoreAlone(accounts), stored = StoreThroughTheKernel(accounts);
    std::printf("storing 20 lines       %7.0f us, alone %7.0f us   ratio %.2f (at most 3)\n", stored, alone,
                stored / alone);

    // The argument is evaluated first and leaves the new company open, so Multiply's rows land in
    // it.
    Multiply(1000, MakeCompany("small.brn"));
    Multiply(many, MakeCompany("large.brn"));
    Compare("opening a transaction", many, &OpenAndAsk);
    Compare("next and previous", many, &StepAlong);
    CloseCompany();
    std::filesystem::remove_all(g_folder);
}
