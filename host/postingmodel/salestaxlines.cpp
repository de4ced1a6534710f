// The lines of the sales tax. They follow the transaction's tax item and the taxable lines, and stand behind
// all others.

#include "host/catalogmodel/salestaxcode.h"
#include "host/postingkernel/postingfunctions.h"
#include "host/postingmodel/itemtarget.h"
#include "host/postingmodel/transaction.h"

using namespace KxEnumerations;

int32_t TransactionLines::GetTaxTargetCount() const {
    // Tax lines are the tail of the list, so the first one's index gives their number: of 10 lines
    // with the first tax at 7, 3 are tax. A negative index means that there is none.
    const int32_t first = FindFirstTaxTarg(&Trans());
    return first < 0 ? 0 : GetTargetCount() - first;
}
CItemTarget* TransactionLines::GetTaxTarget(int32_t i) const {
    // i counts from the first tax line, not from the start of the transaction.
    const int32_t count = GetTaxTargetCount();
    return static_cast<CItemTarget*>(GetLineIn(GetTargetCount() - count, count, i));
}

const CItem& TransactionLines::GetTxnSalesTaxItem() const {
    static const CItem none;
    // SetTxnSalesTaxItem puts the chosen item first, so for a group this line names the group and
    // not one of its members.
    const TargType* first =
        GetTaxTargetCount() ? Trans().GetTarget(GetTargetCount() - GetTaxTargetCount()) : nullptr;
    return first ? first->GetItem() : none;
}

HRESULT TransactionLines::SetTxnSalesTaxItem(const CItem& item, CBFunctor0 except) {
    const bool isTax = item.GetType() == kItemSalesTax || item.GetType() == kItemSalesTaxGroup;
    auto store = [&] {
        const int32_t count = GetTaxTargetCount();
        // The line objects must let go before the lines are deleted; a window that still holds one
        // would otherwise reach into a deleted line.
        for (int32_t i = 0; i < count; ++i) GetTaxTarget(i)->LetGo();
        if (count) Trans().DeleteTargs(GetTargetCount() - count, count);
        std::vector<CItem> taxes;
        if (item.IsValid()) taxes.push_back(item);
        // A group gets a line of its own, followed by one for each member: group G with A and B
        // makes the lines G, A, B.
        for (const CItem::Member& member : item.GetMembers()) taxes.push_back(CItem(member.item));
        for (const CItem& tax : taxes) AddTaxLine(tax);
        SetModified();
        AmountsChanged();
    };
    // An item that isn't valid passes the test of its type, so that an empty one can take the tax
    // away.
    return Put("GetTxnSalesTaxItem", except, GetTxnSalesTaxItem(), item, store,
               item.IsValid() && !isTax ? kErrItemNotAllowed : ValidateElement(item));
}

// Owed to the agency of the tax.
void TransactionLines::AddTaxLine(const CItem& tax) {
    // Added at the very end, since the counting above takes everything from the first tax line on
    // as tax.
    Trans().InsertTargs(GetTargetCount(), 1);
    TargType& line = *Trans().GetTarget(GetTargetCount() - 1);
    line.SetIsTransTax(true);
    line.SetItem(tax);
    line.SetStrMemo(tax.GetLongDesc());
    line.SetEnteredPrice(tax.GetSalesPrice());
    // A group's line only names it. Account, agency and amount belong to the members' lines; an
    // amount here too would count twice in the total.
    if (tax.GetIsGroup()) return;
    line.SetAccnt(CAccnt(kSpecialSalesTax, kMakeMissing, 0, kFeatureOrdinary));
    line.SetName(tax.GetPrefVendor());
}

void TransactionLines::RecomputeTax() {
    const int32_t count = GetTaxTargetCount();
    if (!count) return;
    // Kept to compare at the end, so that listeners hear only of a total that has really changed.
    const BalType before = GetTxnSalesTaxTotal();
    BalType taxable = BalType_ZERO_DOLLAR;
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        const TargType* line = Trans().GetTarget(FirstItemIndex() + row);
        if (line->GetSalesTaxCode().GetIsTaxable()) taxable = taxable + line->GetForeignAmount();
    }
    for (int32_t i = 0; i < count; ++i) {
        TargType& line = *Trans().GetTarget(GetTargetCount() - count + i);
        // Each tax is taken on the same sum, never on another tax: 200.00 taxable at 0.05 and 0.02
        // gives 10.00 and 4.00.
        if (!line.GetItem().GetIsGroup()) line.SetAllAmounts(BalMultiply(taxable, line.GetEnteredPrice()));
    }
    if (!(GetTxnSalesTaxTotal() == before)) Tell("GetTxnSalesTaxTotal");
}

BalType TransactionLines::GetTxnSalesTaxTotal() const {
    BalType total = BalType_ZERO_DOLLAR;
    for (int32_t i = GetTargetCount() - GetTaxTargetCount(); i < GetTargetCount(); ++i) {
        total = total + Trans().GetTarget(i)->GetForeignAmount();
    }
    return total;
}
