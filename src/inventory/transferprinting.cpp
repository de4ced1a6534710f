// A transfer on paper.

#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/framework/module.h"
#include "src/inventory/invtransfer.h"
#include "src/inventory/stockwindows.h"

namespace {

// The values run on up to kTo, 32155. 32156 is passed over, so kExpiry needs its own number.
enum Title : int16_t { kOnHand = 32152, kQuantity, kFrom, kTo, kExpiry = 32157 };
constexpr int16_t kColumnNames = 14351, kItemName = 36, kDescriptionName = 8, kClassName = 93;

// Dates are printed only beside numbers, so a date column never stands without a number column.
// PrintList and Joined both rely on this.
bool HasDates() {
    return TracksNumbers() && DoAdjustmentsHaveDates();
}

// The layout chosen here must have the columns that Joined supplies. Dates are asked about first,
// since they imply numbers: with bins, numbers and no dates it is 15582, and with dates 15584.
int16_t PrintList() {
    if (StockPrefs().GetRSB()) return HasDates() ? 15584 : TracksNumbers() ? 15582 : 15581;
    return HasDates() ? 15583 : TracksNumbers() ? 15572 : 15570;
}

// Titles and RowOf fill these by position, so a change of their order must be made there too.
struct PrintedRow {
    Util::TString item, description, from, onHand, quantity, to, numbers, expiry;

    char* Joined() const {
        // A null ends the list of strings early. Without numbers the list stops at the first of
        // these, and with numbers but no dates at the second.
        const char* last[] = {TracksNumbers() ? numbers.c_str() : nullptr,
                              HasDates() ? expiry.c_str() : nullptr};
        // Without bins, the columns for where the goods come from and go to are left out.
        if (!StockPrefs().GetRSB()) {
            return CatStrings(nullptr, 0, item.c_str(), description.c_str(), onHand.c_str(), quantity.c_str(),
                              last[0], last[1], nullptr);
        }
        return CatStrings(nullptr, 0, item.c_str(), description.c_str(), from.c_str(), onHand.c_str(),
                          quantity.c_str(), to.c_str(), last[0], last[1], nullptr);
    }
};

PrintedRow Titles() {
    auto title = [](Title entry) { return Util::TString(GetTabrixInstance(), kTransferTexts, entry); };
    return {HostText(kColumnNames, kItemName),
            HostText(kColumnNames, kDescriptionName),
            title(kFrom),
            title(kOnHand),
            title(kQuantity),
            title(kTo),
            NumberPrefs().GetSerialOrLotNumberStr(),
            title(kExpiry)};
}

PrintedRow RowOf(const CInventoryTransferItemTarget& line) {
    const DateType32& expiry = line.GetExpirationDate();
    // The date is left blank if the line has none.
    return {line.GetItem().GetQualifiedName(),
            line.GetItem().GetLongDesc(),
            line.GetFromRSBSite().GetName(),
            Money2Str(line.GetQtyAvailAtSourceSite()),
            Money2Str(line.GetUOMQuantity()),
            line.GetRSBSite().GetName(),
            line.GetSerialNumber(),
            expiry.IsZero() ? Util::TString() : DateToString(expiry)};
}

// Called back for each part of the print, with the transfer that OnPrint passes as data. Row 0
// holds the titles and row 1 the first line, hence the minus one below. Other messages, and rows
// past the last line, get null.
char* SupplyRow(void* data, PListMsgTag message, int32_t row, int64_t parameter) {
    const auto& transfer = *static_cast<const CInventoryTransfer*>(data);
    if (message == kPrintHeader) {
        const Util::TString from = transfer.GetTransferFromSite().GetQualifiedName(),
                            to = transfer.GetTransferToSite().GetQualifiedName();
        // A class set earlier isn't printed once classes are switched off in the preferences.
        const bool hasClass = PrefGetPrefHandle()->GetUseClasses() && transfer.GetClass().IsValid();
        const Util::TString ofClass =
            hasClass ? HostText(kColumnNames, kClassName) + ": " + transfer.GetClass().GetQualifiedName()
                     : Util::TString();
        return CatStrings(nullptr, 0, DateToString(transfer.GetDate()).c_str(), transfer.GetDocNum(),
                          ofClass.c_str(), from.c_str(), to.c_str(), transfer.GetMemo().c_str(), nullptr);
    }
    if (message != kPrintRow) return nullptr;
    if (row == 0) {
        *reinterpret_cast<PListRowInfo*>(parameter) = {.emphasis = 1, .lines = 3};
        return Titles().Joined();
    }
    const CInventoryTransferItemTarget* line = transfer.GetLine(row - 1);
    return line ? RowOf(*line).Joined() : nullptr;
}

}  // namespace

int32_t CInventoryTransferForm::OnPrint() {
    constexpr int16_t kTransfers = 177, kPrinting = 3;
    // The permission is asked about first, so that a refused user doesn't set off a save.
    if (!FeaturePermissionAvailable(kTransfers, kPrinting, true) || SaveBeforePrint() < 0) return 0;
    int16_t jobType = 0;
    // One row more than there are lines, for the titles.
    PListResPrint(GetTabrixInstance(), PrintList(), &Transfer(), &SupplyRow,
                  Transfer().GetItemTargetCount() + 1, &jobType, GetWindow());
    return 0;
}
