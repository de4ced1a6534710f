// Serial numbers, lots and expiry dates of what is built and of its components.

#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/serialnumbers.h"
#include "src/inventory/builditem.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/addmultipleserialdlg.h"
#include "src/inventorytools/numbertexts.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

namespace {

bool DoBuildsHaveDates() {
    return NumberPrefs().IsExpirationDateFeatureEnabled() && NumberPrefs().GetExpirationDateAssembly();
}
// A date belongs to a serial or lot number, so without a number there is nothing to date. The item
// is tested for validity before the preferences are asked about it.
bool TakesDate(const CBuildAssembly& build) {
    return DoBuildsHaveDates() && build.GetAssemblyItem().IsValid() &&
           NumberPrefs().GetExpirationDateTracking(build.GetAssemblyItem()) &&
           !build.GetSerialNumber().IsEmpty();
}

// `added` are those of the units that it didn't have when it was stored.
bool DoNumbersSuit(const CItem& item, const Util::TString& text, uint64_t units, int64_t added,
                   const CSite* takenFrom) {
    // Only inventory items and assemblies are held to numbers; any other kind of item passes
    // whatever its text says.
    if (!item.IsInventoryOrAssembly()) return true;
    const std::vector<Util::TString> numbers = SplitNumbers(text);
    const bool areWanted = NumberPrefs().ShowSerialNumberBlankWarn(item);
    // Serial numbers go one to a unit. With 3 units, 3 numbers pass, 2 pass only if the item
    // doesn't want a warning about blanks, and 4 never pass.
    if (NumberPrefs().GetSerialNumberTracking())
        return numbers.size() == units || (numbers.size() < units && !areWanted);
    // For lots only additional units matter. A line stored with 5 and now at 4 has added = -1: it
    // takes nothing more, so its lot isn't questioned.
    if (!areWanted || added < 1) return true;
    // Without a site to take from, as for the assembly itself, having a lot number is enough. With
    // one, a missing number fails here, which also makes front() below valid.
    if (numbers.empty() || !takenFrom) return !numbers.empty();
    // The lot must cover just the added units: a line that goes from 5 to 8 needs 3 on hand at its
    // site. Only the first number in the text is compared.
    return std::ranges::any_of(FindNumbersOnHand(item, *takenFrom, CSite(), "%"), [&](const SNForSale& lot) {
        return lot.number == numbers.front() && int64_t(UnitsIn(lot.quantity)) >= added;
    });
}

}  // namespace

void CBuildAssemblyUI::ShowNumberFields() {
    FormWinTag* window = GetHFormWin();
    const bool hasNumbers = TracksNumbers() && NumberPrefs().GetSerialNumberAssembly();
    for (int16_t object : {kNumbersLabel, kNumbers}) FormWinSetObjShown(window, object, hasNumbers);
    // Showing the date depends on general preferences alone, while enabling it further down also
    // depends on the item and its number. The field can therefore be visible but disabled until a
    // number is entered.
    for (int16_t object : {kExpiryLabel, kExpiry})
        FormWinSetObjShown(window, object, hasNumbers && DoBuildsHaveDates());
    if (!hasNumbers) return;
    FormWinSetObjTitle(window, kNumbersLabel,
                       NumberPrefs().GetLotNumberTracking() ? "Lot number" : "Serial number");
    FormWinSetObjEnabled(window, kExpiry, TakesDate(Build()));
    PopulateSerialQuickView();
}

void CBuildAssemblyUI::PopulateSerialQuickView() {
    // With several sites in use, the numbers also depend on the site. Until both it and the
    // assembly are known, the field stays disabled and its list isn't refilled.
    const bool isReady =
        Build().GetAssemblyItem().IsValid() && (!StockPrefs().GetMultiSite() || Build().GetSite().IsValid());
    FormWinSetObjEnabled(GetHFormWin(), kNumbers, isReady);
    if (isReady) m_assemblyNumbers->PopulateDropdownForPurchase(GetTransaction());
}

// Only lots are looked up, and the text is used whole, as one number. A lot without a known date
// gives zero, and then the date already in the build stays.
void CBuildAssemblyUI::TakeExpiryOfLot() {
    if (!TakesDate(Build()) || !NumberPrefs().GetLotNumberTracking()) return;
    const DateType32 known =
        GetExpirationDateOf(Build().GetAssemblyItem().GetRecNum(), Build().GetSerialNumber());
    if (!known.IsZero()) Build().SetExpirationDate(known);
}

void CBuildAssemblyUI::HandleExpirationDateForExistingSerialOrLotError() {
    CBuildAssembly& build = Build();
    const CItem& item = build.GetAssemblyItem();
    const std::vector<Util::TString> numbers = SplitNumbers(build.GetSerialNumber());
    // An answer other than the two handled below changes neither the build nor the stored dates.
    const DateChoice choice = AskWhichExpirationDate(
        item.GetName(), NumberPrefs().GetLotNumberTracking() ? "lot number" : "serial number(s)",
        build.GetSerialNumber());
    if (choice == DateChoice::kUseNew) {
        // These dates are stored here and now, not when the build is saved. That is why the date
        // is remembered: undoing the build doesn't undo this.
        for (const Util::TString& number : numbers)
            SetExpirationDateOf(item.GetRecNum(), number, build.GetExpirationDate());
        m_writtenExpiry = build.GetExpirationDate();
    } else if (choice == DateChoice::kKeepStored) {
        // Several numbers may have several dates, or none: the build then leaves each its own.
        auto dateOf = [&](const Util::TString& number) {
            return GetExpirationDateOf(item.GetRecNum(), number);
        };
        // There must be at least one number, since front() is undefined on an empty vector; call
        // this only with a number entered.
        const DateType32 first = dateOf(numbers.front());
        const bool isOfAll =
            std::ranges::all_of(numbers, [&](const auto& each) { return dateOf(each) == first; });
        // Two numbers that both have date D give the build D. If one has D and the other none, the
        // build gets the zero date.
        build.SetExpirationDate(isOfAll ? first : DateType32());
        FormWinRefreshObj(GetHFormWin(), kExpiry);
    }
}

// Revert can't take back what the company knows by now.
void CBuildAssemblyUI::KeepWrittenExpiry() {
    // Nothing is put back if no date was written, if the build takes none now, or if its present
    // date still passes validation.
    if (!m_writtenExpiry || !TakesDate(Build()) || SUCCEEDED(Build().ValidateExpirationDate())) return;
    if (OnIsEditable()) Build().SetExpirationDate(*m_writtenExpiry);
}

bool CBuildAssemblyUI::ValidateAssemblyExpirationDate() const {
    constexpr int32_t kMessage = 19673, kOfSerials = 3026, kOfLot = 3028;
    const CItem& item = Build().GetAssemblyItem();
    // A wanted warning and a mandatory date have the same effect here: either one makes a blank
    // date fail the check.
    if (!TakesDate(Build()) || !Build().GetExpirationDate().IsZero() ||
        !(NumberPrefs().ShowExpirationDateBlankWarn(item) || NumberPrefs().IsExpirationDateMandatory(item)))
        return true;
    TellExpirationDatesMissing(kMessage, NumberPrefs().GetLotNumberTracking() ? kOfLot : kOfSerials,
                               Build().GetSerialNumber());
    return false;
}

bool CBuildAssemblyUI::ValidateSerialOrLotNumberQty() const {
    constexpr int32_t kSerialsDiffer = 2794, kLotsLack = 2795;
    if (!NumberPrefs().GetSerialNumberAssembly() || !TracksNumbers()) return true;
    const CBuildAssembly& build = Build();
    Util::TString names;
    const uint64_t built = UnitsIn(build.GetQuantityToBuild());
    // All units count as added, even for a build that was stored before, so a lot number is looked
    // for whenever at least one unit is built. No site is passed because the assembly isn't taken
    // from stock.
    if (!DoNumbersSuit(build.GetAssemblyItem(), build.GetSerialNumber(), built, int64_t(built), nullptr))
        names += Util::TString(build.GetAssemblyItem().GetQualifiedName()) + "\n";
    // GetComponent returning null marks the end of the lines. The loop goes through them all, so
    // that one message can name every item that fails.
    for (int32_t row = 0; const Component* line = build.GetComponent(row); ++row) {
        const uint64_t units = UnitsIn(line->GetQuantity());
        // Both counts are made signed before subtracting: going from 5 to 3 must give -2, where
        // unsigned numbers would wrap to a huge count.
        const int64_t added = int64_t(units) - int64_t(UnitsIn(line->GetOldQuantity()));
        if (!DoNumbersSuit(line->GetItem(), line->GetSerialNumber(), units, added, &line->GetSite()))
            names += Util::TString(line->GetItem().GetQualifiedName()) + "\n";
    }
    if (names.IsEmpty()) return true;
    Util::TString text;
    text.Format(
        HostText(kTextsWarnings, NumberPrefs().GetSerialNumberTracking() ? kSerialsDiffer : kLotsLack),
        names.c_str());
    KXWarnMsgO(0, KX_HERE, text);
    return false;
}
