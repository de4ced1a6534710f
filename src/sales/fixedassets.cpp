// A fixed asset that the company sells: its record tells when it went, for how much and how the sale
// described it. Before a sale is recorded, the records of its assets are brought into line with it.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/stringlists.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/sales/salestabrix.h"

using namespace KxEnumerations;

namespace {

constexpr auto kFixedAssets = ApproveUITransChangedFields(23);
constexpr int32_t kPriceDiffers = 2220, kUpdateAssets = 2222;

// A blank row has no line, so null gives false. Callers rely on this and use the line without a
// further check once it has passed.
bool IsAsset(const CItemTarget* line) {
    return line && line->GetItem().IsValid() && line->GetItem().GetType() == kItemFixedAsset;
}
// All three fields have to be empty. A record with no price and no date but the description "Van"
// counts as filled in, and TryToAutoUpdateFixedAssetItems leaves it alone.
bool HasNoSaleData(const CItem& item) {
    return !IsNonZero(item.GetSalesPrice()) && item.GetSaleDate().IsZero() && !*item.GetLongDesc();
}

// Whole cents of the home currency, in which the item's price is.
int64_t PriceInCents(const CSalesTransaction& sale, const BalType& price) {
    return sale.GetCurrencyHelper()->ToHome(price).AsPennies();
}

// Rounded to cents, a price may come back from the other currency with one cent more or less.
bool IsPriceOfItem(const CSalesTransaction& sale, const CItemTarget& line) {
    const BalType own = line.GetItem().GetSalesPrice(), price = line.GetUnitPrice();
    // Either direction of the conversion is enough. If one unit of the sale's currency is worth
    // 3.00 at home, an item of 10.00 becomes 3.33 when rounded to cents. Back at home that is 999
    // cents, not 1000, so the first test fails, but 3.33 equals the converted price and the second
    // succeeds.
    return PriceInCents(sale, price) == own.AsPennies() ||
           price == sale.GetCurrencyHelper()->PriceFromHome(own);
}

void StoreSale(const CSalesTransaction& sale, const CItemTarget& line) {
    constexpr size_t kDescriptionSize = 4096;
    CItem item(line.GetItem().GetRecNum());
    LockReturnInfoType info;
    // Without the write lock the record stays as it was and nobody is told here;
    // FindFixedAssetExceptions compares it afterwards and can still list it.
    if (item.IsNotValid() || !item.AcquireWriteLock(&info)) return;
    // A zero price, a missing date or an empty memo on the sale is passed over, so it never
    // overwrites a field of the record.
    if (IsNonZero(line.GetUnitPrice())) {
        BalType price;
        price.SetFromPennies(PriceInCents(sale, line.GetUnitPrice()));
        item.SetSalesPrice(price);
    }
    if (!sale.GetDate().IsZero()) item.SetSaleDate(sale.GetDate());
    if (!line.GetMemo().IsEmpty()) {
        char description[kDescriptionSize];
        Util::CopyText(description, line.GetMemo());
        item.SetLongDesc(description);
    }
    if (item.AcquireInternalLock()) item.Save();
    // Runs whether or not the save took place, as the write lock is held in both cases.
    item.ReleaseAllLocks();
}

Util::TString BuildFixedAssetStringFromMap(const std::map<int32_t, Util::TString>& items) {
    constexpr int16_t kTexts = 14509, kBefore = 1, kBehind = 2;
    char part[256];
    // The text is copied out of the buffer at once, because the closing text is read into the same
    // buffer below.
    std::string text = GetIndStringC(part, GetTabrixInstance(), kTexts, kBefore, sizeof part);
    // Empty for the first name, so the separator stands only between names. Records 4 "Truck" and
    // 7 "Van" give "Truck,\nVan", in the order of their record numbers.
    const char* separator = "";
    for (const auto& [recNum, name] : items) {
        text += separator;
        text += name.c_str();
        separator = ",\n";
    }
    return (text + GetIndStringC(part, GetTabrixInstance(), kTexts, kBehind, sizeof part)).c_str();
}

void DisplayEditDialogForItemsInMap(const std::map<int32_t, Util::TString>& items) {
    for (const auto& [recNum, name] : items) {
        // An element that can't be made is skipped, and the others are still opened for editing.
        std::unique_ptr<CAbstractEdListElement> item(EdListInstantiateClass(GetItemListPtr(), recNum));
        if (item) EdListDoEdit(GetItemListPtr(), 0, item.get());
    }
}

}  // namespace

bool CSalesTxnUI::AgreesWithItem(const CSalesItemTarget& line) const {
    const CItem& item = line.GetItem();
    return IsPriceOfItem(Sale(), line) && Sale().GetDate() == item.GetSaleDate() &&
           Util::CompareStrings(line.GetMemo(), item.GetLongDesc()) == Util::kEqual;
}

// --- Before the sale is recorded ---

void CSalesTxnUI::HandleFixedAssetMessages() {
    if (ApproveUITransChanged(kFixedAssets, this).ApproveAll().Failed()) return;
    // The transaction is checked before the lines are searched, since the search goes through
    // Sale().
    if (OneTimeMessageAsked(kUpdateAssets) || !GetTransaction() || !IsFixedAssetInfoUpdateNeeded()) return;
    if (OneTimeMessage(nullptr, kUpdateAssets, nullptr, nullptr, nullptr) != kOneTimeYes) return;
    TryToAutoUpdateFixedAssetItems();
    // Searched again after the update, so that the user gets only the assets that still differ,
    // such as those with data of their own that the update passed over.
    const std::map<int32_t, Util::TString> exceptions = FindFixedAssetExceptions();
    if (exceptions.empty()) return;
    KXWarnMsgO(0, KX_HERE, BuildFixedAssetStringFromMap(exceptions));
    DisplayEditDialogForItemsInMap(exceptions);
}

bool CSalesTxnUI::IsFixedAssetInfoUpdateNeeded() const {
    return !FindFixedAssetExceptions().empty();
}

// What somebody has entered in the record himself stays.
void CSalesTxnUI::TryToAutoUpdateFixedAssetItems() const {
    for (int32_t row = 0; row < Sale().GetItemTargetCount(); ++row) {
        const CSalesItemTarget* line = GetSalesLine(row);
        if (IsAsset(line) && HasNoSaleData(line->GetItem())) StoreSale(Sale(), *line);
    }
}

std::map<int32_t, Util::TString> CSalesTxnUI::FindFixedAssetExceptions() const {
    std::map<int32_t, Util::TString> items;
    for (int32_t row = 0; row < Sale().GetItemTargetCount(); ++row) {
        const CSalesItemTarget* line = GetSalesLine(row);
        if (IsAsset(line) && !AgreesWithItem(*line))
            items[line->GetItem().GetRecNum()] = line->GetItem().GetName();
    }
    return items;
}

// --- While its line is entered ---

void CSalesTxnUI::HandleItemChangedMsgs(int64_t row) {
    constexpr int16_t kQuestions = 4950, kTitle = 208, kKeepBoth = 209;
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!IsAsset(line)) return;
    int32_t others = 0;
    for (int32_t i = 0; i < Sale().GetItemTargetCount(); ++i) {
        const CSalesItemTarget* other = GetSalesLine(i);
        // The row itself is left out of the count, and so are blank rows, which have no line.
        others += i != row && other && other->GetItem() == line->GetItem();
    }
    // Only the second line with the same asset brings the question: it finds one other line. A
    // first line finds none, and a third finds two.
    if (others != 1) return;
    MessageContextContainer ask(__FILE__, __LINE__, __func__);
    // On a no, the row just entered goes and the earlier line stays.
    if (!ask.YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, kKeepBoth, false, false))
        TableDeleteRows(GetLineTable(), row, 1, false);
}

void CSalesTxnUI::KeepAssetPrice(CSalesItemTarget& line) const {
    if (OneTimeMessageAsked(kPriceDiffers)) return;
    if (IsPriceOfItem(Sale(), line)) return;
    // Any reply but yes puts the item's price back, converted into the currency of the sale. The
    // second test in IsPriceOfItem is there to recognise just this value.
    if (OneTimeMessage(nullptr, kPriceDiffers, nullptr, nullptr, nullptr) != kOneTimeYes)
        line.SetUnitPrice(Sale().GetCurrencyHelper()->PriceFromHome(line.GetItem().GetSalesPrice()));
}
