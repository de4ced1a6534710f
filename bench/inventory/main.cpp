// What a person waits for while counting stock and changing prices, through the real windows:
//
//   another date for a count of 10,000 items          at most 12 times what 1,000 take
//   the same for items with 200 days of history       at most 1.5 times what new items take
//   a quantity typed into a count of 1,000 rows       at most a frame of a screen that shows 60 a second
//   saving a count of 1,000 rows                      at most 12 times what 100 take
//   marking, adjusting and saving 10,000 prices       at most 12 times what 1,000 take

#include <optional>

#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/inventoryadjust.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

constexpr int kRuns = 3;

std::vector<CItem> g_parts;

void HaveParts(size_t count) {
    ScriptThread::Step([count] {
        const CItem model(GetItemListPtr()->FindByName("Desk Lamp"));
        WriteTransaction write;
        while (g_parts.size() < count) {
            CItem part;
            part.SetName(("Part " + std::to_string(g_parts.size())).c_str());
            part.SetType(KxEnumerations::kItemInventory);
            part.SetUnitCost(String2Qnty("2"));
            part.SetSalesPrice(String2Qnty("5"));
            part.SetPostAccnt(model.GetPostAccnt());
            part.SetInvAccnt(model.GetInvAccnt());
            part.SetCogsAccnt(model.GetCogsAccnt());
            if (!part.Save()) std::exit(1);
            g_parts.push_back(part);
        }
        if (!write.Commit()) std::exit(1);
    });
}

uint32_t StoreCount(size_t rows, DateType32 date) {
    return ScriptThread::StepFor([rows, date] {
        CInventoryAdjust* count = nullptr;
        CInventoryAdjust::Create(new TXNConfirm, &count);
        count->SetAccount(CAccnt(GetAccntListPtr()->FindChild(0, "Rent")));
        count->SetDate(date);
        count->SetSite(CSite(GetSiteListPtr()->FindChild(0, "Shop")));
        std::optional<LinesEdit> edit(count);
        for (size_t row = 0; row < rows; ++row) {
            CTarget* added = nullptr;
            count->AddTarget(&added);
            auto& line = static_cast<CItemTarget&>(*added);
            line.SetItem(g_parts[row]);
            line.SetSite(count->GetSite());
            line.SetQuantity(String2Qnty("5"));
        }
        edit.reset();
        if (FAILED(count->SaveKeepEditing(true))) std::exit(1);
        const uint32_t stored = count->GetRecNum();
        count->Destroy();
        return stored;
    });
}

void OpenCount(size_t rows) {
    const uint32_t stored = StoreCount(rows, GetSystemDate());
    ScriptThread::Step([stored] { GetFormsLibrary().EditTransaction(stored, TVIEW_ITEMADJ); });
}

void TypeQuantity(int run) {
    g_user.Cell(50, "Qty Difference", std::to_string(6 + run));
    Paint();
}

void TypeDate(int run) {
    g_user.Type("Adjustment Date", DateToString(DateAdd(GetSystemDate(), -1 - run)).c_str());
    Paint();
}

void Finish(const char* button) {
    g_user.Click(button);
    for (const char* answer : {"Yes", "OK"}) {  // what it changes, and that others were counted later
        if (!g_user.Message().empty()) g_user.Answer(answer);
    }
    if (FrontFormWindow()) throw User::Error("not saved: " + g_user.Window());
}

// With another date, so that every line is stored anew.
double TimeSaving(size_t rows) {
    return MedianTime(
        kRuns,
        [rows](int run) {
            OpenCount(rows);
            TypeDate(run);
        },
        [](int) { Finish("Save & Close"); });
}

double TimeInCount(size_t rows, void (*action)(int)) {
    OpenCount(rows);
    const double time = MedianTime(kRuns, action);
    Finish("Save & Close");
    return time;
}

double TimePrices() {
    return MedianTime(
        kRuns,
        [](int) {
            g_user.Open("Change Item Prices");
            g_user.Type("Item Type", "Inventory Part");
        },
        [](int) {
            g_user.Click("Mark All");
            g_user.Type("Adjust price of marked items by (amount or %)", "10%");
            g_user.Click("Adjust");
            Finish("OK");
        });
}

bool MeasureHistories() {
    constexpr size_t kRows = 100;
    constexpr int kDays = 200, kLastDay = 10;
    const double young = TimeInCount(kRows, &TypeDate);
    for (int ago = kDays + kLastDay; ago > kLastDay; --ago) StoreCount(kRows, DateAdd(GetSystemDate(), -ago));
    return Report("a date, long histories against none, times", TimeInCount(kRows, &TypeDate), young, 1.5);
}

bool Measure() {
    HaveParts(1000);
    const double fewSaved = TimeSaving(100);
    bool isFast = Report("saving 1,000 rows against 100, times", TimeSaving(1000), fewSaved, 12);
    isFast &= Report("a quantity among 1,000 rows, frames", TimeInCount(1000, &TypeQuantity), kFrame, 1);
    const double fewDated = TimeInCount(1000, &TypeDate), fewPrices = TimePrices();
    isFast &= MeasureHistories();
    HaveParts(10'000);
    isFast &= Report("10,000 prices against 1,000, times", TimePrices(), fewPrices, 12);
    isFast &=
        Report("a date, 10,000 items against 1,000, times", TimeInCount(10'000, &TypeDate), fewDated, 12);
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure, true);
}
