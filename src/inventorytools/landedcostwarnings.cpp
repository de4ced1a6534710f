// What the user hears before he edits, voids or deletes a bill that has landed cost, adjusts it, or gave it.

#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/documents/postingmodel/bill.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/messages.h"
#include "src/inventorytools/landedcostinfomgr.h"
#include "src/inventorytools/landedcostutil.h"

namespace {

// By ActionType.
constexpr struct {
    const char *verb, *title;
} kActions[] = {{"delete", "Delete transaction"}, {"void", "Void transaction"}, {"edit", "Edit transaction"}};

// The cast to size_t turns a negative action into a huge number, so this one comparison rejects
// values on both sides of the table.
bool IsKnown(int32_t action) {
    return size_t(action) < std::size(kActions);
}

// Indexes kActions unchecked, so the action must have passed IsKnown first. A text may hold %1
// several times, as the shipping bill question does.
Util::TString WithVerb(const char* text, int32_t action) {
    Util::TString filled;
    filled.FormatParams(text, kActions[action].verb);
    return filled;
}

// Returns the stop code itself, so that a caller can refuse and leave in one statement.
HRESULT Refuse(const char* title, const Util::TString& html) {
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageOHTML(GetKXWinInstance(), nullptr, kIconStop, kButtonsOk, 0, title, html);
    return kErrLandedCostStops;
}

HRESULT Ask(const char* title, const Util::TString& html) {
    // Only answer 0 counts as consent; every other answer stops the action.
    constexpr int32_t kYes = 0;
    const int32_t answer =
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageOHTML(GetKXWinInstance(), nullptr, kIconWarning, kButtonsYesNo, 0, title, html);
    return answer == kYes ? kOk : kErrLandedCostStops;
}

}  // namespace

// The checks go from the most specific case to the loosest: an adjusting bill, then a bill with
// landed cost, then one that may have given its cost to others. Without a bill, with an unknown
// action or with the feature off, kOk comes back and nothing is shown.
HRESULT CLandedCostUtil::CheckAndDisplayMessage(int32_t action, CBill* bill) {
    if (!bill || !IsKnown(action) || !CLandedCostLauncher::IsLandedCostFeatureEnabled()) return kOk;
    if (bill->IsLandedCostCalculatedForCAP()) return CheckAndDisplayMessageforCAP(action);
    if (!bill->IsLandedCostCalculated()) return AskAboutShippingBill(action, *bill);
    // While m_isCalculating is set, edits pass silently, but voiding and deleting are still
    // refused.
    if (action == kEdit && m_isCalculating) return kOk;
    return Refuse(kActions[action].title,
                  WithVerb("Some or all items in this transaction includes landed cost. To %1 this "
                           "transaction, select <b>Remove Landed Cost</b> and try again.",
                           action));
}

// Checks the action itself because it is also called directly, not just through
// CheckAndDisplayMessage. An edit is refused outright, whereas deleting and voiding are left to
// the user's answer.
HRESULT CLandedCostUtil::CheckAndDisplayMessageforCAP(int32_t action) {
    if (!IsKnown(action) || (action == kEdit && m_isCalculating)) return kOk;
    if (action == kEdit) {
        return Refuse("Landed cost adjustments",
                      "You can't perform this action as this bill has landed cost adjustments.");
    }
    return Ask(kActions[action].title,
               WithVerb("This transaction was auto-generated to make landed cost adjustments. Performing "
                        "this action may cause accounting discrepancies.<br><br>Are you sure you want to %1 "
                        "this transaction?",
                        action));
}

// Closes the list that the introduction in AskAboutShippingBill opens, so the two texts belong
// together.
Util::TString CLandedCostUtil::ListItemBills(const std::vector<int32_t>& bills) {
    constexpr size_t kShown = 3;
    Util::TString list;
    for (size_t n = 0; n < std::min(bills.size(), kShown); ++n) {
        if (CTransaction* bill = OpenTransaction(uint32_t(bills[n]))) {
            // The message is HTML, so names and numbers are encoded; otherwise a "<" or "&" in
            // them would be read as markup. The text is put together before the bill is closed.
            list += Util::TString("<li>Vendor: ") + Util::XMLEncode(bill->GetName().GetQualifiedName()) +
                    ", Ref. no.: " + Util::XMLEncode(*bill->GetDocNum() ? bill->GetDocNum() : "NA");
            CloseTransaction(bill);
        }
        Util::TString more;
        // The remainder goes into the last entry shown: of five bills, the third entry ends with
        // "(+2 more)".
        if (n + 1 == kShown && bills.size() > kShown) more.Format("<br>(+%zu more)", bills.size() - kShown);
        list += more + "</li>";
    }
    return list + "</ul>";
}

HRESULT CLandedCostUtil::AskAboutShippingBill(int32_t action, CBill& bill) {
    const bool edits = action == kEdit;
    std::vector<int32_t> itemBills;
    // Only edits remember that the question was answered; voiding and deleting ask each time.
    if (edits && bill.GetLandedCostPromptDone()) return kOk;
    if (!LandedCostInfoMgr::GetInstance()->GetMappedItemBills(int32_t(bill.GetRecNum()), itemBills))
        return kOk;
    const char* question =
        edits ? "You can %1 items now, but to avoid inaccurate accounting entries suggest removing landed "
                "cost and %1 them.<br><br>Do you want to %1 items now?"
              : "You can %1 the transaction now, but to avoid inaccurate accounting entries suggest removing "
                "landed cost and %1 them.<br><br>Do you want to %1 the transaction now?";
    const Util::TString introduction =
        "Shipping and handling cost from this bill was used to calculate landed cost for following "
        "transactions. <ul>";
    // Only the question goes through WithVerb. The list stays outside it, so a "%1" in a vendor's
    // name is printed as it is.
    const HRESULT result = Ask(edits ? "Edit item" : kActions[action].title,
                               introduction + ListItemBills(itemBills) + WithVerb(question, action));
    // Set only after a yes, so a refused edit is asked about again next time.
    if (edits && SUCCEEDED(result)) bill.SetLandedCostPromptDone(true);
    return result;
}
