// What is open costs the same beside any number of settled lines, and a live list follows a change at the
// cost of that change. In the large company (its scale is the argument), against one a hundredth of it:
//
//   a list of 20 open invoices of one customer     at most 1.5 times
//   a link, heard by the list of all open bills    at most 1.5 times

#include "bench/support/largecompany.h"
#include "bench/support/median.h"
#include "bench/support/report.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/txlist.h"
#include "host/program/apphost/application.h"

namespace {

constexpr int kRuns = 101;
constexpr size_t kOpen = 20;

struct Times {
    double listing, following;
};

CAccnt Special(int32_t special) {
    return CAccnt(special, kOnlyLook, 0, kFeatureOrdinary);
}

TxListTag* ListOpen(const CAccnt& account, int32_t name, uint8_t side) {
    TCritType criteria;
    criteria.account = account.GetRecNum();
    criteria.name = name;
    criteria.side = side;
    criteria.SetPaid(TCritType::kUnpaid);
    TxListTag* list = nullptr;
    CreateTxList(&criteria, nullptr, nullptr, nullptr, nullptr, 0, 0, &list, nullptr);
    return list;
}

// The customer with the most invoices gets as many open ones in every company.
double TimeListing() {
    const CAccnt account = Special(KxEnumerations::kSpecialReceivables);
    const int32_t name = GetNameListPtr()->FindByName("Customer 0");
    std::vector<OpenLine> open = OpenLines(account, name, OpenSide::kCharges);
    for (size_t n = 0; n < std::max(open.size(), kOpen); ++n) {
        TransTag invoice;
        TransTag* read = &invoice;
        TransTag::ReadTrans(open[n < open.size() ? n : 0].master, &read);
        if (n >= kOpen) invoice.Delete(nullptr);
        TransTag another;
        if (n >= open.size() && another.MakeCopyOf(&invoice)) another.Record(nullptr);
    }
    return MedianTime(kRuns, [&](int) {
        TxListTag* list = ListOpen(account, name, TCritType::kDebits);
        if (size_t(list->GetCount()) != kOpen) std::exit(1);
        CloseTxList(list);
    });
}

double TimeFollowing() {
    const CAccnt account = Special(KxEnumerations::kSpecialPayables);
    const OpenLine credit = OpenLines(account, 0, OpenSide::kCredits).at(0);
    const OpenLine bill = OpenLines(account, credit.name, OpenSide::kCharges).at(0);
    TxListTag* list = ListOpen(account, 0, TCritType::kCredits);
    WriteTransaction withoutTheDisk;
    const double time = MedianTime(kRuns, [&](int run) {
        const BalType amount = run % 2 ? BalType_ZERO_DOLLAR : BalType_ONE_DOLLAR;
        if (!StoreAppliedAmounts({{credit.line, bill.line, amount, kLinkBillCheck}})) std::exit(1);
    });
    CloseTxList(list);
    return time;
}

Times Measure(double scale) {
    const LargeCompany company(scale);
    return {TimeListing(), TimeFollowing()};
}

}  // namespace

int main(int argc, char** argv) {
    StartApplication();
    const double scale = LargeCompany::ScaleOf(argc, argv);
    const Times small = Measure(scale / 100), large = Measure(scale);
    bool isQuick = Report("listing 20 open, times", large.listing, small.listing, 1.5);
    isQuick &= Report("following a link, times", large.following, small.following, 1.5);
    EndApplication();
    return isQuick ? 0 : 1;
}
