// What a person waits for in the journal and in Pay Sales Tax, through the real windows, in frames of a
// screen that shows 60 a second:
//
//   Pay Sales Tax on 100,000 lines of tax            at most 12 times what 10,000 take
//   a tick there                                     at most 1
//   the journal, 100,000 entries outside its list    at most 2
//   an amount typed into an entry of 1,000 lines     at most 1

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

constexpr int kRuns = 15;

// A recorded entry of two years ago with that many lines, of which the first owes tax.
uint32_t RecordEntry(int lines) {
    CGeneralJournal* journal = nullptr;
    CGeneralJournal::Create(new TXNConfirm, &journal);
    journal->SetDate(SameDayLastYear(SameDayLastYear(GetSystemDate())));
    journal->AddLine(CAccnt(KxEnumerations::kSpecialSalesTax, kMakeMissing, 0, kFeatureOrdinary),
                     -BalCreate(kBalPositive, uint64_t(lines - 1), 0),
                     CName(GetNameListPtr()->FindChild(0, "State Board of Taxes")));
    const CAccnt rent(GetAccntListPtr()->FindChild(0, "Rent"));
    for (int line = 1; line < lines; ++line) journal->AddLine(rent, BalType_ONE_DOLLAR);
    if (FAILED(journal->SaveKeepEditing(true))) std::exit(1);
    const uint32_t entry = journal->GetRecNum();
    journal->Destroy();
    return entry;
}

void AddEntries(int count) {
    ScriptThread::Step([count] {
        TransTag entry;
        TransTag* read = &entry;
        TransTag::ReadTrans(RecordEntry(2), &read);
        CopyTransaction(entry, count - 1);
    });
}

// The window stays open.
double TimeOpening(const char* command) {
    g_user.Open(command);
    return MedianTime(
        kRuns,
        [](int) {
            g_user.Close();
            Paint();
        },
        [command](int) {
            g_user.Open(command);
            Paint();
        });
}

double TimeTyping(int row, const char* column, const char* one, const char* other) {
    return MedianTime(kRuns, [=](int run) {
        g_user.Cell(row, column, run % 2 ? other : one);
        Paint();
    });
}

bool Measure() {
    SetOneTimeMessageAsked(kTipAboutEntryNumbers);
    AddEntries(10'000);
    const double few = TimeOpening("pay_sales_tax");
    g_user.Close();
    AddEntries(90'000);
    const double many = TimeOpening("pay_sales_tax");
    std::printf("Pay Sales Tax opens in %.0f ms and %.0f ms\n", few / 1000, many / 1000);
    bool isFast = Report("100,000 lines of tax against 10,000, times", many / few, 12);
    isFast &= Report("a tick, frames", TimeTyping(1, "Pay", "Yes", "No") / kFrame, 1);
    g_user.Close();

    isFast &= Report("opening the journal, frames", TimeOpening("genjrnl") / kFrame, 2);
    g_user.Close();
    ScriptThread::Step([] { GetFormsLibrary().EditTransaction(RecordEntry(1000), TVIEW_GENJRNL); });
    isFast &=
        Report("an amount among 1,000 lines, frames", TimeTyping(500, "Debit (USD)", "2", "3") / kFrame, 1);
    g_user.Click("Revert");
    g_user.Close();
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
