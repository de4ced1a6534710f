// What a person waits for who types names, letter by letter, in the large company against one of a thousandth
// of its size:
//
//   a customer, an item; each until it is painted    at most 1.5 times the small company's

#include "bench/support/desk.h"
#include "bench/support/largecompany.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "tests/support/putaway.h"

namespace {

constexpr int kRuns = 21;

struct Times {
    double customer, item;
};

Times Measure(double scale) {
    const LargeCompany company(scale);
    Times times{};
    Unattended::Run([&] {
        g_user.Open("invoice");
        Paint();
        times.customer = MedianTime(kRuns, [](int run) {
            g_user.Type("Customer:Job", run % 2 ? "Customer 1" : "Customer 10");
            Paint();
        });
        times.item = MedianTime(kRuns, [](int run) {
            g_user.Cell(run + 1, "Item", run % 2 ? "Item 1" : "Item 10");
            Paint();
        });
        PutAllAway();
    });
    return times;
}

}  // namespace

int main(int argc, char** argv) {
    const Desk desk;
    SetOneTimeMessageAsked(kTipAboutEstimates);
    const Times small = Measure(0.001), large = Measure(LargeCompany::ScaleOf(argc, argv));
    bool isQuick = Report("a customer, large : small", large.customer / small.customer, 1.5);
    isQuick &= Report("an item, large : small", large.item / small.item, 1.5);
    return isQuick ? 0 : 1;
}
