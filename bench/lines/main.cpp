// What sorting a transaction by a column costs, finding a text in its lines (at most 15), and changing one
// quantity, after which all amounts are worked out (at most 12), with 1,000 lines against 100. Every tenth
// line is a discount on the one above it, every tenth a subtotal. A ratio within one run, so that it means
// the same on every machine.

#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "bench/support/unattended.h"
#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/program/apphost/application.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/edittrans.h"
#include "src/framework/transactionform.h"

namespace {

constexpr int32_t kLinesToANeedle = 50;
constexpr int16_t kDescriptionColumn = 2, kAmountColumn = 14;

CItem MakeItem(const char* name, KxEnumerations::ItemTypeType type, const CAccnt& account,
               const BalType& price) {
    CItem item;
    item.SetName(name);
    item.SetType(type);
    item.SetPostAccnt(account);
    item.SetSalesPrice(price);
    if (!item.Save()) std::exit(1);
    return item;
}

CTransactionForm* Enter(int32_t lines, const CItem& sold, const CItem& discount, const CItem& subtotal) {
    FormWinTag* window = FormWinHandleFromWindow(EditTrans(0, 0, TVIEW_INVOICE));
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    for (int32_t n = 0; n < lines; ++n) {
        if (!TableInsertRows(form->GetHTable(window), n, 1, 0)) std::exit(1);
        CItemTarget& line = *form->GetTransaction()->GetItemTarget(n);
        line.SetItem(n % 10 == 5 ? discount : n % 10 == 9 ? subtotal : sold);
        const std::string part = "Part " + std::to_string(n * 7919 % lines);
        line.SetMemo((n % kLinesToANeedle ? part : part + " with needle").c_str());
        if (n % 10 != 5 && n % 10 != 9) line.SetAmount(QntyCreate(1, uint64_t(n * 7919 % lines), 0, 0));
    }
    return form;
}

struct Cost {
    double sorting = 1e12, searching = 1e12,
           editing = 1e12;  // microseconds; the best of many runs, for this machine works
};

double Time(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

// Counts the lines that have the text, goes to each of them, and round to the first again.
void Search(CTransaction& sale) {
    sale.SearchTargets("needle");
    const int32_t found = sale.GetSearchMatchCount();
    if (found != sale.GetItemTargetCount() / kLinesToANeedle) std::exit(1);
    for (int32_t n = 0, row = -1; n <= found; ++n) row = sale.GetNextMatch(row);
}

void Measure(CTransactionForm& form, Cost& cost) {
    for (int run = 0; run < 10; ++run) {
        const int16_t column = run % 4 < 2 ? kAmountColumn : kDescriptionColumn;
        cost.sorting = std::min(cost.sorting, Time([&] { form.SortTable(column, run % 2); }));
        cost.searching = std::min(cost.searching, Time([&] { Search(*form.GetTransaction()); }));
        CItemTarget& edited = *form.GetTransaction()->GetItemTarget(0);
        static uint64_t pieces = 1;  // each time another quantity, whatever line sorting has brought there
        const BalType quantity = QntyCreate(kBalNegative, ++pieces, 0, 0);
        cost.editing = std::min(cost.editing, Time([&] {
                                    if (FAILED(edited.SetUOMQuantity(quantity))) std::exit(1);
                                }));
    }
}

bool Compare(const char* what, double many, double few, double limit) {
    std::printf("%s 1,000 lines %.0f us, 100 lines %.0f us: ratio %.1f (at most %.0f)\n", what, many, few,
                many / few, limit);
    return many / few <= limit;
}

}  // namespace

int main() {
    char folder[] = "/tmp/bench-XXXXXX";
    const std::filesystem::path company = std::filesystem::path(mkdtemp(folder)) / "company.brn";
    StartApplication();
    if (CreateCompany(company.c_str()) != CompanyOpenResult::kOpened) return 1;
    SetOneTimeMessageAsked(kTipAboutEstimates);
    CAccnt sales;
    sales.SetName("Sales");
    sales.SetType(KxEnumerations::kAccntIncome);
    if (!sales.Save()) return 1;
    const CItem sold = MakeItem("Lamp", KxEnumerations::kItemService, sales, BalType_ONE_QUANTITY);
    const CItem discount =
        MakeItem("Discount", KxEnumerations::kItemDiscount, sales, BalType(kBalPercent, -10000));
    const CItem subtotal = MakeItem("Subtotal", KxEnumerations::kItemSubtotal, sales, refBalEmptyQty());

    Cost few, many;
    for (int turn = 0; turn < 5; ++turn) {
        for (auto [lines, cost] : {std::pair(100, &few), {1000, &many}}) {
            CTransactionForm* form = Enter(lines, sold, discount, subtotal);
            Measure(*form, *cost);
            SendMessageA(form->GetWindow(), kWmCloseNow, 0, 0);
        }
    }
    const bool isSortingFine = Compare("sorting  ", many.sorting, few.sorting, 15);
    const bool isSearchingFine = Compare("searching", many.searching, few.searching, 15);
    const bool isEditingFine = Compare("editing  ", many.editing, few.editing, 12);
    EndApplication();
    std::filesystem::remove_all(folder);
    return isSortingFine && isSearchingFine && isEditingFine ? 0 : 1;
}
