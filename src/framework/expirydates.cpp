// Expiry dates of the serial and lot numbers on a line: where the company wants them, and what becomes of the
// date that it knows when a user enters another one.

#include <algorithm>
#include <string>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"

namespace {

// --- Where dates are wanted ---

enum EmptyDate : int16_t {
    kDateRequired = 19670,
    kDateIsEmpty = 19671,       // it will be known from here on
    kDateIsEmptyOnSale = 19672  // it should be known already
};

// One row for each view that can keep dates. The preference stands as a pointer to a member, so it
// is read again at each lookup and a change in the settings counts at once.
struct ExpiryView {
    TViewType view;
    bool (NumberPrefs::*areDatesKept)() const;
    bool mayRequire;  // elsewhere a date that the item needs is only asked for
    EmptyDate warning;
};
// A view without a row counts as one where no dates are kept: it is neither warned about nor made
// to require a date. The lookup takes the first match, so a second row for the same view would
// have no effect.
constexpr ExpiryView kExpiryViews[] = {
    {TVIEW_INVOICE, &NumberPrefs::GetExpirationDateSales, false, kDateIsEmptyOnSale},
    {TVIEW_CASHSALE, &NumberPrefs::GetExpirationDateSales, false, kDateIsEmptyOnSale},
    {TVIEW_CREDMEMO, &NumberPrefs::GetExpirationDateSales, false, kDateIsEmptyOnSale},
    {TVIEW_SALESORDER, &NumberPrefs::GetExpirationDateSales, false, kDateIsEmptyOnSale},
    {TVIEW_CCARD, &NumberPrefs::GetExpirationDatePurchases, false, kDateIsEmpty},
    {TVIEW_CHECK, &NumberPrefs::GetExpirationDatePurchases, false, kDateIsEmpty},
    {TVIEW_BILL, &NumberPrefs::GetExpirationDatePurchases, false, kDateIsEmpty},
    {TVIEW_BILLREFUND, &NumberPrefs::GetExpirationDatePurchases, false, kDateIsEmpty},
    {TVIEW_ITEMRECEIPT, &NumberPrefs::GetExpirationDatePurchases, true, kDateIsEmpty},
    {TVIEW_ITEMADJ, &NumberPrefs::GetExpirationDateInvAdjust, true, kDateIsEmpty},
    {TVIEW_INVENTORYTRANSFER, &NumberPrefs::GetExpirationDateInvAdjust, true, kDateIsEmpty},
    {TVIEW_BUILDASSEMBLY, &NumberPrefs::GetExpirationDateAssembly, false, kDateIsEmptyOnSale},
};

// A row whose preference is switched off gives null as well, so callers need no check of their own
// for the setting.
const ExpiryView* FindExpiryView(TViewType view) {  // null: no dates are kept there
    const auto* found = std::ranges::find(kExpiryViews, view, &ExpiryView::view);
    return found != std::end(kExpiryViews) && (NumberPrefs().*found->areDatesKept)() ? found : nullptr;
}

}  // namespace

bool CTransactionForm::IsExpDateValidationApplicableOnTransactionType(TViewType view) {
    return FindExpiryView(view) != nullptr;
}

// An item whose date is mandatory still gets a mere warning where the view may not require it. On
// an invoice such an item leads to 19672, on an item receipt the mandatory check takes over and
// the message is 19670.
bool CTransactionForm::IsExpDateWarnCheckApplicable(const CItem& item, TViewType view) {
    const ExpiryView* found = FindExpiryView(view);
    return found && item.IsValid() &&
           (NumberPrefs().ShowExpirationDateBlankWarn(item) ||
            (!found->mayRequire && NumberPrefs().IsExpirationDateMandatory(item)));
}

// The transaction is used without a check for null, so the caller has to make sure that there is
// one.
bool CTransactionForm::IsExpDateMandatoryCheckApplicable(const CItem& item, CTransaction* transaction) {
    const ExpiryView* found = FindExpiryView(transaction->GetTViewType());
    return found && found->mayRequire && item.IsValid() && NumberPrefs().IsExpirationDateMandatory(item);
}

// --- Is the date there? ---

uint8_t CTransactionForm::GeneralExpDateValidation(TViewType view, DateType32 date, const CItem& item,
                                                   const CSite& site, uint8_t mandatory, uint8_t tells,
                                                   Util::TString*) {
    // The answer 1 means that nothing stands in the way, 0 that the date is missing. With several
    // sites in use, a line that has no valid site yet passes here, before its date is looked at.
    if (StockPrefs().GetMultiSite() && site.IsNotValid()) return 1;
    if (!NumberPrefs().GetExpirationDateTracking(item) || !date.IsZero()) return 1;
    // Any other value of `tells` gets the same answer without a message.
    if (tells != 1) return 0;
    // A warning implies that the view has a row, which is why the lookup below can be used without
    // a check for null. A mandatory date skips this and uses the fixed message.
    const bool isWarned = !mandatory && IsExpDateWarnCheckApplicable(item, view);
    if (mandatory || isWarned)
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(),
                         mandatory ? kDateRequired : FindExpiryView(view)->warning, nullptr, false);
    // This is 0 even if no message was shown, as for an item that is tracked but has neither the
    // warning nor the duty.
    return 0;
}

// Collects the facts from the line for the overload above. Without a line or its transaction there
// is nothing to check, and the answer is 1.
uint8_t CTransactionForm::GeneralExpDateValidation(CItemTarget* line, uint8_t tells, Util::TString* warning) {
    CTransaction* transaction = line ? line->GetTransaction() : nullptr;
    if (!transaction) return 1;
    const bool isMandatory = IsExpDateMandatoryCheckApplicable(line->GetItem(), transaction);
    const uint8_t answer =
        GeneralExpDateValidation(transaction->GetTViewType(), line->GetExpirationDate(), line->GetItem(),
                                 line->GetSite(), isMandatory, tells, warning);
    // This happens whatever the answer was, also when the date is there. A mandatory date leaves
    // the flags as they are.
    if (!isMandatory) line->SetExpDateFieldsDirty(false);  // one warning will do
    return answer;
}

// --- The user has changed a date ---

namespace {

bool IsMissing(const CItemTarget* line, const char* operation) {
    if (!line) KX_LOG(4, 5)("INV_ENHANCEMENTS:: pTarg is NULL inside %s method", operation);
    return !line;
}

// The line's date holds now; one that was entered with its numbers would replace it at the save.
void ForgetEnteredDates(const CItemTarget& line) {
    // The map is kept per item and changed in place through the pointer. Erasing a number that has
    // no entry does nothing.
    auto* dates = line.GetTransaction()->GetSNExpDateMap(line.GetItem().GetRecNum());
    for (const Util::TString& number : SplitNumbers(line.GetSerialNumber())) dates->erase(number);
}

// Refused while another program saves.
bool StoreDate(const CItemTarget& line) {
    // Success is judged by reading the date back: what is stored afterwards must equal the line's
    // date. The text of the record number is held in a variable because both calls use its
    // characters.
    const std::string item = std::to_string(line.GetItem().GetRecNum());
    const Util::TString& numbers = line.GetSerialNumber();
    SerialNumberQueries::SetExpirationDateGivenItemNumberSerialLotNumber(item.c_str(), numbers,
                                                                         line.GetExpirationDate());
    return SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(item.c_str(), numbers) ==
           line.GetExpirationDate();
}

}  // namespace

// Compares the date known before with the one on the line now. Known and different, which includes
// a date that was cleared, asks the user; known and equal does nothing; newly entered where none
// was known is taken over without a question.
void CTransactionForm::HandleExpDateUpdateError(CItemTarget* line, int64_t row) {
    if (IsMissing(line, "CTransactionForm::HandleExpDateUpdateError")) return;
    const DateType32 oldDate = line->GetOldExpDateFromMemory(), date = line->GetExpirationDate();
    if (!oldDate.IsZero()) {
        if (!(oldDate == date)) ShowExpDateUpdateError(line, oldDate, row);
    } else if (!date.IsZero()) {
        RefreshExpDateColumn(line, row);
    }
}

void CTransactionForm::ShowExpDateUpdateError(CItemTarget* line, DateType32 oldDate, int64_t row) {
    constexpr int32_t kOtherDateKnown = 2791;
    constexpr int16_t kWhichDate = 19669;
    constexpr int32_t kOldDate = 77, kNewDate = 78;
    constexpr int16_t kTexts = 14586, kDateNotStored = 6;
    constexpr const char* kName = "CTransactionForm::ShowExpDateUpdateError";
    KX_LOG(0, 6)("INV_ENHANCEMENTS::Entering %s", kName);
    if (IsMissing(line, kName)) return;
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kOtherDateKnown), line->GetItem().GetName(),
                NumberPrefs().GetLotNumberTracking() ? "lot number" : "serial number",
                line->GetSerialNumber().c_str());
    ActMsgText texts;
    Util::CopyText(texts.main, text);
    const int32_t chosen = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kWhichDate, &texts, false);
    // The stored date was not touched yet, so putting the old one back on the line is enough.
    if (chosen == kOldDate) line->SetExpirationDate(oldDate);
    if (chosen == kNewDate) {
        // Storing comes first, because the refresh copies the new date to other lines and drops
        // the entered ones. After a refusal this line alone has to go back to the old date.
        if (StoreDate(*line)) {
            RefreshExpDateColumn(line, row);
        } else {
            line->SetExpirationDate(oldDate);
            KXWarnMsgO(0, KX_HERE, Util::TString(GetTabrixInstance(), kTexts, kDateNotStored));
        }
    }
    KX_LOG(0, 6)("INV_ENHANCEMENTS::Exiting %s method", kName);
}

// Spreads the line's date to the transaction's other lines with the same item and numbers. `row`
// counts as GetItemTarget does, from 0, and the loop ends at the first null.
void CTransactionForm::RefreshExpDateColumn(CItemTarget* line, int64_t row) {
    if (IsMissing(line, "CTransactionForm::RefreshExpDateColumn")) return;
    ForgetEnteredDates(*line);
    for (int32_t n = 0; CItemTarget* other = GetTransaction()->GetItemTarget(n); ++n) {
        // The whole text of the numbers is compared, not number by number: a line with "A,B" gives
        // its date to another with "A,B", but not to one with "A".
        if (n != row && other->GetItem() == line->GetItem() &&
            other->GetSerialNumber() == line->GetSerialNumber())
            other->SetExpirationDate(line->GetExpirationDate());
    }
}
