// What follows in the window when a cell of an item line was changed. The line has the new value already.

#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "src/framework/numbersonlines.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/purchases/purchasehelper.h"
#include "src/purchases/purchaseitemform.h"
#include "src/purchases/purchasetexts.h"

using namespace KxEnumerations;
using namespace ItemColumn;
using Base = CPurchaseTransactionEditForm;
using Form = CPurchaseTransactionItemEditForm;

namespace {

// The row of another line that `matches`; -1: there is none.
template <class Matches>
int32_t FindOtherRow(const CTransaction& transaction, int64_t row, Matches matches) {
    // The walk ends at the first row without a target, so no row count is needed. The changed row
    // is skipped, and among several matches the lowest row wins.
    for (int32_t other = 0; const CItemTarget* line = transaction.GetItemTarget(other); ++other) {
        if (other != row && matches(*line)) return other;
    }
    return -1;
}

// The item must match too, since the same text may be a number of two different items. Case
// counts: "a1" and "A1" are two lots.
bool IsLot(const CItemTarget& line, const CItem& item, const Util::TString& lot) {
    return line.GetItem() == item && line.GetSerialNumber().Compare(lot, Util::kExactCase) == Util::kEqual;
}

// A line whose quantity is empty counts as one unit, so merging it with a line of 4 gives 5.
BalType UnitsOn(const CItemTarget& line) {
    return line.GetUOMQuantity().HasFigure() ? line.GetUOMQuantity() : BalType_ONE_QUANTITY;
}

}  // namespace

void Form::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    Base::OnTableDataChanged(table, row, column);
    // Base has handled both tables by now. The cases below hold only for item columns and need a
    // line in the row.
    if (KindOfTable(table) != kItemTable || !ItemLine(row)) return;
    // A refused asset takes its whole line away. The return matters, because nothing below may
    // touch a line that is gone.
    if (column == kItem && !HandleFixedAssetOTM(row)) {
        GetTransaction()->DeleteTargetsAt(int32_t(row), 1);
        return;
    }
    // Taken only now, after the step that may delete the line.
    CPurchaseItemTarget& line = *ItemLine(row);
    switch (column) {
        case kItem:
            SetPurchaseOrderFields();  // it has left its order
            ProposeBin(line);
            break;
        // The asset check comes first because it may put the amount back, and the helper should
        // work with the amount that stays.
        case kAmount:
            ConfirmAssetAmount(line);
            [[fallthrough]];
        case kCost:
            PurchaseHelper().HandleItemCostChanging(int32_t(row), GetPurchase());
            break;
        case kSite:
            ProposeBin(line);
            break;
        case kBin:
            WarnOfSharedBin(line);
            break;
        case kSerialNumbers:
            NumbersChanged(table, row);
            break;
        case kExpirationDate:
            if (!line.GetSerialNumber().IsEmpty()) HandleExpDateUpdateError(&line, row);
            break;
    }
    if (column == kItem || column == kDescription)
        TellRibbon("SearchFound=%d", GetTransaction()->GetSearchMatchCount());
    // Cells are opened and closed for a whole column, not for one row, so only the current row may
    // set them up. A new site, for instance, opens the bin cell. A description changes none of
    // this.
    if (column != kDescription && table->currentRow == row) OnTableActivateRow(table, row);
    SetupTotalTaxFields();
}

// --- Fixed assets and taxes ---

bool Form::HandleFixedAssetOTM(int64_t row) {
    constexpr int16_t kTitle = 208, kKeepIt = 209;
    constexpr int32_t kTaxItemOnLine = 2272;
    const CItem item = ItemLine(row)->GetItem();
    if (item.GetType() == kItemSalesTax && ACECachedValues::UsingExtendedTaxModel()) TellOnce(kTaxItemOnLine);
    const auto hasIt = [&item](const CItemTarget& other) { return other.GetItem() == item; };
    // The question is asked only for a fixed asset that another row has already. False, which
    // makes the caller delete the line, means that the user declined.
    return item.GetType() != kItemFixedAsset || FindOtherRow(*GetTransaction(), row, hasIt) < 0 ||
           AskYesNo(kTextsAboutLines, kTitle, kKeepIt);
}

void Form::ConfirmAssetAmount(CItemTarget& line) {
    constexpr int32_t kOtherThanAsset = 2217;
    const BalType cost = line.GetItem().GetUnitCost();
    // Lines that send goods back carry negative amounts, so the size alone is compared: -500
    // agrees with a cost of 500.
    const bool differs = line.GetItem().GetType() == kItemFixedAsset && BalAbs(line.GetAmount()) != cost;
    // Refusing puts the asset's cost back with the sign of the form. With a cost of 500 and a
    // typed 450 the line returns to 500, or to -500 on a credit.
    if (differs && !TellOnce(kOtherThanAsset)) line.SetAmount(ReceivesGoods() ? cost : -cost);
}

// --- Bins ---

void Form::ProposeBin(CItemTarget& line) {
    // Without a valid site there is nothing to choose from, and the bin stays as it was.
    if (!StockPrefs().GetWasRSBOn() || line.GetSite().IsNotValid()) return;
    BinMap bins;
    SerialNumberQueries::GetRSBList(line.GetItem(), line.GetSite(), "", bins);
    AutoFillRSBSite(bins, &line);
}

// What goes back to the vendor leaves its bin as if it were sold.
void Form::AutoFillRSBSite(BinMap bins, CItemTarget* line) {
    const auto choose = ReceivesGoods() ? &SerialNumberQueries::GetAutoFillRecNumForPurchase
                                        : &SerialNumberQueries::GetAutoFillRecNumForSales;
    // The chosen function answers a record number, which is wrapped as a site because bins are
    // kept as sites too.
    line->SetRSBSite(CSite(choose(line->GetItem().GetRecNum(), line->GetSite().GetRecNum(), bins)));
}

// --- Serial and lot numbers ---

void Form::NumbersChanged(TevraTableTag* table, int64_t row) {
    // At most one of the three ways is taken, and lots go first. With serial numbers, a credit
    // that is no bill refund changes nothing here.
    if (!TakesExpirationDates()) return;
    if (NumberPrefs().GetLotNumberTracking()) {
        TakeUpLotDate(row);
    } else if (ReceivesGoods()) {
        TakeUpSerialDates(*ItemLine(row));
    } else if (GetView() == TVIEW_BILLREFUND) {
        SplitLineForSnByExp(table, int32_t(row));
    }
}

DateType32 Form::GetMatchingRowExpirationDate(int64_t row) const {
    const CItemTarget& line = *ItemLine(row);
    // The row must have a line. A zero answer means either that no other row has this lot or that
    // the first one found has no date yet.
    const int32_t other = FindOtherRow(*GetTransaction(), row, [&](const CItemTarget& each) {
        return IsLot(each, line.GetItem(), line.GetSerialNumber());
    });
    return other < 0 ? DateType32() : ItemLine(other)->GetExpirationDate();
}

// The date that the company knows for the lot, else the one that it has on another line here.
void Form::TakeUpLotDate(int64_t row) {
    CItemTarget& line = *ItemLine(row);
    const Util::TString& lot = line.GetSerialNumber();
    // Stays zero when the number was emptied, so the old lot's date is wiped from the line as
    // well.
    DateType32 date;
    if (!lot.IsEmpty()) {
        date = SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(
            std::to_string(line.GetItem().GetRecNum()).c_str(), lot);
        if (date.IsZero()) date = GetMatchingRowExpirationDate(row);
    }
    line.SetExpirationDate(date);
}

void Form::TakeUpSerialDates(CItemTarget& line) {
    if (!NumberPrefs().GetExpirationDateTracking(line.GetItem())) return;
    SerialOrLotNumberComboBox* numbers = GetSerialOrLotNumberComboBox();
    bool isChanged = false;
    // The line takes the returned text in place of its own. The site's name goes along only where
    // the company has several sites.
    line.SetSerialNumber(
        UpdateSNExpDateMap(line.GetItem(), line.GetSerialNumber(),
                           StockPrefs().GetMultiSite() ? line.GetSite().GetQualifiedName() : "",
                           numbers->GetComboString(), numbers->GetExpDateMarks(), &isChanged, true));
    if (isChanged) SetSignficantTxnChange(true);
}

// The cell shows its old value again.
void Form::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    constexpr int16_t kShownAgain[] = {kItem, kQuantity, kCost, kTax, kAmount};
    // This call names no row, so the current one is taken below.
    Base::OnTableValidateFieldFailed(table, column, code);
    if (KindOfTable(table) == kItemTable && ItemLine(table->currentRow) &&
        std::ranges::find(kShownAgain, column) != std::end(kShownAgain))
        TableDataChanged(table, column);
}

void Form::DuplicateLotNumErrorResponse(TevraTableTag* table, CItemTarget* line, int64_t row,
                                        int32_t answer) {
    // Choosing another lot only moves the selection to the number cell. The next check then
    // returns, as that answer is not the one for merging.
    if (answer == kChangeLotNumber)
        TableSelectRow(table, row, 1, TableGetColumnPosition(table, kSerialNumbers), 0);
    if (answer != kChangeQuantity || !line) return;
    // A number that is still held as temporary goes before the one stored on the line.
    const Util::TString lot =
        line->GetTmpSerialNumber().IsEmpty() ? line->GetSerialNumber() : line->GetTmpSerialNumber();
    const std::string key = KeyOfLot(*line, lot);
    const int32_t other = FindOtherRow(*GetTransaction(), row, [&key](const CItemTarget& each) {
        return KeyOfLot(each, each.GetSerialNumber()) == key;
    });
    if (other < 0) return;
    // It takes up what the deleted one received.
    const BalType units = UnitsOn(*ItemLine(other)) + UnitsOn(*line),
                  amount = ItemLine(other)->GetAmount() + line->GetAmount();
    // Both sums are made before this, since the row and its figures are gone afterwards. If the
    // deletion is refused, neither line has changed.
    if (!TableDeleteRows(table, row, 1, 1)) return;
    // Deleting a row moves the later ones up by one. With row 2 deleted, other 5 becomes 4; with
    // row 5 deleted, other 2 stays 2.
    CItemTarget& kept = *ItemLine(other - (other > row));
    kept.SetUOMQuantity(units);
    // Compared only after the quantity is in. Lines of 3 units for 30 and 2 units for 25 must end
    // as 5 units for 55, whatever amount the line has at this point.
    if (kept.GetAmount() != amount) kept.SetAmount(amount);
    TableSelectRow(table, other - (other > row), 1, TableGetColumnPosition(table, kQuantity), 0);
}
