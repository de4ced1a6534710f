/*
 * Asks the user whether doubtful serial or lot numbers are to be saved. Numbers that he was told
 * of earlier are noted with their stock and left out of the question, unless things got worse.
 * These notes are shared by all transactions and kept under the address of the edit, so they have
 * to be forgotten when it ends; another edit at the same address would take them over.
 */
#include "host/documents/postingmodel/numberquestions.h"

#include <algorithm>
#include <map>
#include <string>

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/numberfaults.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// By their items, with what was in stock of each then.
using ToldNumbers = std::map<std::pair<int32_t, Util::TString>, BalType>;

std::map<const TEditTag*, ToldNumbers>& Told() {
    static std::map<const TEditTag*, ToldNumbers> told;
    return told;
}

// Two kinds have warnings of their own, set by item. Any other fault is warned of wherever the
// item's numbers are tracked.
bool IsWarnedOf(const NumberFault& fault) {
    const CItem item(fault.item);
    return fault.kind == NumberFault::kNotInStock     ? NumberPrefs().ShowSerialNumberNotExistWarn(item)
           : fault.kind == NumberFault::kEnteredTwice ? NumberPrefs().ShowSerialNumberDuplicateWarn(item)
                                                      : NumberPrefs().GetSerialNumberTracking(item);
}

BalType StockOf(int32_t item, const Util::TString& number) {
    std::vector<SNForSale> found;
    SerialNumberQueries::GetAvailableSNList(std::to_string(item).c_str(), number, found);
    // Only the very same number counts among those found; without it the stock is zero.
    const auto same = std::ranges::find(found, number, &SNForSale::number);
    return same == found.end() ? BalType(kBalQuantity, 0) : same->quantity;
}

}  // namespace

void NumbersWereTold(const CTransaction& transaction, const CItem& item, const Util::TString& numbers) {
    ToldNumbers& told = Told()[transaction.GetTEditHandle()];
    // A number that is told again gets the stock of now in place of the earlier one.
    for (const Util::TString& number : SplitNumbers(numbers))
        told[{item.GetRecNum(), number}] = StockOf(item.GetRecNum(), number);
}
static bool IsKnown(const NumberFault& fault, const TEditTag* edit) {
    const auto ofTransaction = Told().find(edit);
    if (ofTransaction == Told().end()) return false;
    const auto told = ofTransaction->second.find({fault.item, fault.number});
    if (told == ofTransaction->second.end()) return false;
    // Told with 2 in stock, a missing number is reported again once there is only 1. Other kinds
    // of fault stay known whatever the stock is.
    return fault.kind != NumberFault::kNotInStock || StockOf(fault.item, fault.number) >= told->second;
}
void ForgetToldNumbers(const TEditTag* edit) {
    Told().erase(edit);
}

Util::TString ListNumberFaults(const CTransaction& transaction, const TransTag* saved) {
    constexpr int32_t kShown = 10;
    const uint32_t recNum = transaction.GetRecNum();
    const TEditTag* edit = transaction.GetTEditHandle();
    Util::TString list;
    int32_t count = 0;
    for (const NumberFault& fault : FindNumberFaults(recNum ? edit->oldT : nullptr, saved)) {
        // The count comes last, so only faults that would be listed use up the ten; from the
        // eleventh on they are passed over. Refused ones are no matter for a question, and are
        // left out, too.
        if (IsKnown(fault, edit) || !IsWarnedOf(fault) || IsRefused(fault, edit->view) || ++count > kShown)
            continue;
        if (!list.IsEmpty()) list += "\n";
        list += DescribeNumberFault(fault, recNum);
    }
    return list;
}

bool AreNumbersAccepted(const CTransaction& transaction) {
    TransTag& saved = *transaction.GetTEditHandle()->t;
    const bool areLots = NumberPrefs().GetLotNumberTracking();
    // This and the implied quantities are written into the edited transaction itself, before the
    // faults are looked for, so that they are found in the lines as they will be saved.
    for (int32_t n = 0; TargType* line = saved.GetTarget(n); ++n) line->SetIsLot(areLots);
    NoteImpliedQuantities(saved);
    const Util::TString faults = ListNumberFaults(transaction, &saved);
    if (faults.IsEmpty()) return true;
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskNumbers + 1), faults);
    // Any answer but yes means that the numbers aren't accepted.
    return transaction.GetConfirm()->Ask(kAskNumbers, question) == kConfirmYes;
}
