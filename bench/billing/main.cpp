// What a person waits for at the month's end, through the real windows:
//
//   saving a batch of 1,000 invoices          at most 12 times a batch of 100
//   each of them                              at most 1.5 times one that is saved alone
//   printing 1,000 statements                 at most 12 times 100
//   one statement among 1,000,000 others'     at most 1.5 times what it takes among 1,000
//   marking a finance charge among 5,000      at most a frame of a screen that shows 60 a second

#include "bench/support/bulk.h"
#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "src/billing/newinvoice.h"

namespace {

constexpr int kRuns = 15;

// One run only, since the click takes the window on to its next state. The time is in
// microseconds, so the report below divides it by 1000 for milliseconds.
double TimeClick(const char* button) {
    return MedianTime(1, [button](int) {
        g_user.Click(button);
        Paint();
    });
}

// Makes a company with one item and the customers "Customer 1" up to the given number, all in one
// transaction that ends with Commit. The file is called after that number, and Measure uses a
// different one each time, so the files stay apart.
void BeginCompany(int customers) {
    ScriptThread::Step([customers] {
        CreateCompany((Desk::Folder() / (std::to_string(customers) + ".brennick")).c_str());
        WriteTransaction write;
        CItem item;
        item.SetName("Service");
        item.SetPostAccnt(
            CAccnt(KxEnumerations::kSpecialUncategorisedIncome, kMakeMissing, 0, kFeatureOrdinary));
        item.SetSalesPrice(String2Bal("100"));
        item.Save();
        for (int n = 1; n <= customers; ++n) {
            CName name;
            name.SetName(("Customer " + std::to_string(n)).c_str());
            name.Save();
        }
        write.Commit();
    });
}

// Of last year: the customer's one, and that many copies for the others in turn.
void AddInvoices(int64_t copies, int customers) {
    ScriptThread::Step([=] {
        const OwnedInvoice invoice = NewInvoice();
        invoice->SetName(CName(1));
        invoice->SetDate(SameDayLastYear(GetSystemDate()));
        CTarget* line = nullptr;
        invoice->AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(CItem(GetItemListPtr()->FindByName("Service")));
        if (FAILED(SaveWithNextNumber(*invoice))) std::exit(1);
        // The expression spreads the copies over all customers but the first. With 200 of them, n
        // % 199 is 0 to 198, which gives the names 2 to 200. There must be at least 2 customers,
        // or the divisor would be 0.
        CopyTransaction(
            *invoice->GetTEditHandle()->t, copies,
            {{"name", "iif(original.name, 2 + n % " + std::to_string(customers - 1) + ", NULL)"}});
    });
}

struct MonthsEnd {
    double batch, statements;
};
// The order counts: the new company has no invoices until the batch makes them, and those are what
// the statements are printed from.
MonthsEnd TimeMonthsEnd(int customers) {
    BeginCompany(customers);
    g_user.Open("batchinvoice");
    for (const char* button : {"Select All", "Add >", "Next"}) g_user.Click(button);
    g_user.Cell(1, "Item", "Service");
    // "Next" has to be clicked before "Create Invoices", and the two declarations run from left to
    // right.
    const double review = TimeClick("Next"), batch = TimeClick("Create Invoices");
    g_user.Close();
    g_user.Open("statements");
    const double statements = TimeClick("Print");
    g_user.Close();
    std::printf("%d customers: review %.0f ms, batch %.0f ms, statements %.0f ms\n", customers, review / 1000,
                batch / 1000, statements / 1000);
    return {batch, statements};
}

double TimeOneInvoice() {
    g_user.Open("invoice");
    // "Save & New" leaves a new form behind, so it is filled again for each run.
    auto fill = [](int) {
        g_user.Type("Customer:Job", "Customer 1");
        g_user.Cell(1, "Item", "Service");
        Paint();
    };
    const double time = MedianTime(kRuns, fill, [](int) { g_user.Click("Save & New"); });
    g_user.Close();
    return time;
}

double TimeOneStatement() {
    g_user.Open("statements");
    g_user.Click("One Customer");
    g_user.Type("Customer", "Customer 1");
    const double time = MedianTime(kRuns, [](int) { g_user.Click("Print"); });
    g_user.Close();
    return time;
}

double TimeMarking(int customers) {
    BeginCompany(customers);
    // Customer 1 gets the original and the others share the copies: for 5,000 customers, 4,999
    // copies make one invoice for each of the others.
    AddInvoices(customers - 1, customers);
    ScriptThread::Step([] {
        CountBooksAnew();
        BillingPrefs::SetPercentageRate(String2Bal("18"));
    });
    g_user.Open("finance_charges");
    // Yes and No take turns, so that each run changes the mark that the run before has set. The
    // row is one from the middle, 2500 of 5,000.
    const double time = MedianTime(kRuns, [=](int run) {
        g_user.Cell(customers / 2, "Assess", run % 2 ? "Yes" : "No");
        Paint();
    });
    g_user.Close();
    return time;
}

bool Measure(int64_t others) {
    const MonthsEnd few = TimeMonthsEnd(100), many = TimeMonthsEnd(1000);
    // `&=` works out its right side even when isFast is already false, so each measurement is run
    // and reported.
    bool isFast = Report("a batch of 1,000 against 100, times", many.batch / few.batch, 12);
    // The time for one alone is taken in the company of 1,000 customers, which is still open here.
    // It has to come before TimeMarking, which makes another company.
    isFast &= Report("one of the batch against one alone, times", many.batch / 1000 / TimeOneInvoice(), 1.5);
    isFast &= Report("1,000 statements against 100, times", many.statements / few.statements, 12);
    isFast &= Report("marking a charge among 5,000, frames", TimeMarking(5000) / kFrame, 1);

    constexpr int kCustomers = 200;
    BeginCompany(kCustomers);
    AddInvoices(1000, kCustomers);
    const double amongFew = TimeOneStatement();
    // Adds to the same company, so that only the number of others' invoices differs between the
    // two times. Of 1,000,000 others, 1,000 are there already and 999,000 are added.
    AddInvoices(others - 1000, kCustomers);
    std::printf("among %ld transactions of others:\n", others);
    // Report stands to the left of `&&`, so this result is printed even if an earlier one was too
    // slow.
    return Report("one statement against that among 1,000, times", TimeOneStatement() / amongFew, 1.5) &&
           isFast;
}

}  // namespace

int main(int argc, char** argv) {
    constexpr int32_t kTipAboutBatches = 2396;
    const Desk desk;
    // These tips are marked as seen, so that no message comes between the timed clicks.
    for (const int32_t tip : {kTipAboutEstimates, kTipAboutBatches}) SetOneTimeMessageAsked(tip);
    PdfOutput::Begin();
    PdfOutput::SetPath(Desk::Folder().c_str());
    bool isFast = false;
    // The first argument sets the number of others' invoices in the last measurement; a smaller
    // one makes for a shorter run.
    Unattended::Run([&] { isFast = Measure(argc > 1 ? std::atoll(argv[1]) : 1'000'000); });
    return isFast ? 0 : 1;
}
