// A line has one expiry date, its serial numbers may have several: then each date gets a line of its own.

#include <algorithm>
#include <string>

#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/serialnumbers.h"
#include "src/framework/transactionform.h"
#include "src/inventorytools/serialnumbersquickview.h"

namespace {

struct DateGroup {
    DateType32 date;
    std::vector<Util::TString> numbers;
};

DateType32 StoredDate(const CItem& item, const Util::TString& number) {
    return SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(
        std::to_string(item.GetRecNum()).c_str(), number);
}

// In the order in which the dates occur.
std::vector<DateGroup> GroupByDate(const CItem& item, const std::vector<Util::TString>& numbers) {
    std::vector<DateGroup> groups;
    for (const Util::TString& number : numbers) {
        const DateType32 date = StoredDate(item, number);
        auto found = std::ranges::find(groups, date, &DateGroup::date);
        if (found == groups.end()) found = groups.insert(groups.end(), {date, {}});
        found->numbers.push_back(number);
    }
    return groups;
}

Util::TString Join(const std::vector<Util::TString>& numbers) {
    Util::TString text;
    for (const Util::TString& number : numbers) {
        if (!text.IsEmpty()) text += ',';
        text += number;
    }
    return text;
}

HRESULT PutGroup(CItemTarget& line, const DateGroup& group) {
    const int32_t sign = line.GetView() == TVIEW_CREDMEMO ? kBalPositive : kBalNegative;
    HRESULT result = line.SetSerialNumber(Join(group.numbers));
    if (SUCCEEDED(result)) result = line.SetExpirationDate(group.date);
    if (SUCCEEDED(result)) result = line.SetQuantity(QntyCreate(sign, group.numbers.size(), 0, 0));
    return result;
}

TargType* StoredLineOf(const CItemTarget& line) {
    const TransTag& lines = *line.GetTransaction()->GetTEditHandle()->t;
    int32_t index = 1;
    while (lines.GetTarget(index)->GetTarget() != &line) ++index;
    return lines.GetTarget(index);
}

// What was ordered is invoiced with all of its lines, or the rest would be sold once more.
void KeepOrder(const CItemTarget& from, const CItemTarget& to) {
    const TargType& ordered = *StoredLineOf(from);
    if (ordered.GetLinkType() == kLinkOrderInvoice) CopyLink(ordered, *StoredLineOf(to));
}

// A discount or a tax below it is of this line alone. A remark, the markup and an amount off may stand
// between.
bool HasItsPercentage(const CItemTarget& line) {
    const CTransaction& transaction = *line.GetTransaction();
    for (int32_t row = transaction.GetTargetRow(&line) + 1;
         const CItemTarget* below = transaction.GetItemTarget(row); ++row) {
        if (below->GetUnitPrice().IsPercent()) return true;
        const bool isRemark = below->GetItem().IsNotValid() && IsZero(below->GetAmount());
        const bool isBetween = isRemark || IsMarkup(*StoredLineOf(*below)) ||
                               below->GetItem().GetType() == KxEnumerations::kItemDiscount;
        if (!isBetween) return false;
    }
    return false;
}

// Right below it, where the same subtotal, discount or group counts it. Null: there is none.
CItemTarget* AddLineLike(const CItemTarget& line, const DateGroup& group) {
    CTransaction& transaction = *line.GetTransaction();
    const int32_t row = transaction.GetTargetRow(&line) + 1;
    if (HasItsPercentage(line) || FAILED(transaction.InsertTargetAt(row))) return nullptr;
    CItemTarget* other = transaction.GetItemTarget(row);
    if (SUCCEEDED(other->CopyDataFrom(&line)) && SUCCEEDED(PutGroup(*other, group))) {
        KeepOrder(line, *other);
        return other;
    }
    transaction.DeleteTargetsAt(row, 1);
    return nullptr;
}

void TellNotSplit(const std::vector<Util::TString>& numbers) {
    constexpr int16_t kTexts = 14586, kNoLineAdded = 5;
    const Util::TString text(GetTabrixInstance(), kTexts, kNoLineAdded);
    KXWarnMsgO(0, KX_HERE, WithNumbers(text, NumberSet(numbers.begin(), numbers.end())));
}

}  // namespace

uint8_t CTransactionForm::SplitLineForSnByExp(TevraTableTag* table, int32_t row) {
    CTransaction* transaction = GetTransaction();
    if (!KX_VERIFY_AS(transaction, "pTrans")) return 0;
    CItemTarget* line = transaction->GetItemTarget(row);
    if (!KX_VERIFY_AS(line, "pItemTarget")) return 0;
    if (!NumberPrefs().GetSerialNumberTracking() || !NumberPrefs().GetExpirationDateTracking(line->GetItem()))
        return 0;
    std::vector<DateGroup> groups = GroupByDate(line->GetItem(), SplitNumbers(line->GetSerialNumber()));
    if (groups.empty()) return 0;

    // The line first, or all of them together would seem to sell more than there is.
    DateGroup& own = groups.front();
    BalType ownQuantity = line->GetQuantity(), ownAmount = line->GetAmount();
    PutGroup(*line, own);
    std::vector<Util::TString> left;
    const CItemTarget* last = line;
    for (auto group = groups.begin() + 1; group != groups.end(); ++group) {
        if (const CItemTarget* added = AddLineLike(*last, *group)) {
            last = added;
            ownQuantity = ownQuantity - added->GetQuantity();
            ownAmount = ownAmount - added->GetAmount();
        } else {
            left.insert(left.end(), group->numbers.begin(), group->numbers.end());
        }
    }
    if (!left.empty()) {  // it keeps what no other line takes
        own.numbers.insert(own.numbers.end(), left.begin(), left.end());
        own.date.SetZero();  // none is right for all of them
        PutGroup(*line, own);
        line->SetExpDateFieldsDirty(false);  // and none is asked for
    }
    // A third of 100.00 is rounded on each line, and three of them would come to 99.99.
    const bool isRounded = line->GetQuantity() == ownQuantity && line->GetAmount() != ownAmount;
    const bool isSplit = last != line;
    if (isSplit && isRounded) line->SetAmount(ownAmount);

    if (isSplit) {
        TableReinit(table, 1);
        transaction->Recalculate();
        // The next item isn't to be typed over a line that was added.
        TableSelectRow(table, TableGetTotRows(table), 0, TableGetColumnPosition(table, GetItemColumnObjID()),
                       0);
    }
    if (!left.empty()) TellNotSplit(left);
    return isSplit;
}

// --- Dates that are entered with the numbers ---

Util::TString CTransactionForm::UpdateSNExpDateMap(CItem item, Util::TString numbers, Util::TString site,
                                                   Util::TString oldNumbers,
                                                   std::map<Util::TString, bool>& marks, bool* changed,
                                                   bool openDialog) {
    if (item.IsNotValid() || !NumberPrefs().GetSerialNumberTracking() || numbers == oldNumbers)
        return numbers;
    const int32_t recNum = item.GetRecNum();
    std::map<Util::TString, DateType32> dates = *GetTransaction()->GetSNExpDateMap(recNum);
    std::map<Util::TString, DateType32> shown = dates;  // what is cancelled changes nothing
    SerialNumbersQuickViewDlg dialog(site, item.GetQualifiedName(), numbers, kEditableTable, recNum, shown,
                                     marks, changed);
    if (openDialog && dialog.DoModal() == SerialNumbersQuickViewDlg::kAccepted) {
        numbers = dialog.BuildString();
        for (const auto& [number, date] : dialog.GetSNExpDateMap()) dates[number] = date;
    } else {
        for (const Util::TString& number : SplitNumbers(numbers)) {
            if (!dates.contains(number)) dates[number] = StoredDate(item, number);
        }
    }
    GetTransaction()->SetSNExpDateMap(dates, recNum);
    return numbers;
}
