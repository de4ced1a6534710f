#include "host/documents/postingmodel/enhancedreceiving.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/target.h"

using namespace KxEnumerations;

namespace {

std::vector<TargType*> ItemLines(const TransTag& trans) {
    std::vector<TargType*> lines;
    for (int32_t row = 0; row < trans.GetNumItemTargs(); ++row) {
        TargType* line = trans.GetTarget(1 + trans.GetNumExpenseTargs() + row);
        if (line->GetItem().IsValid() && !line->IsSum()) lines.push_back(line);
    }
    return lines;
}

void DropCostDifferences(TransTag& trans) {
    const int32_t entered = trans.GetNumExpenseTargs() + trans.GetNumItemTargs() + trans.GetNumMETargs();
    for (int32_t index = trans.GetNumTargets(); index > entered; --index) {
        const TargType& line = *trans.GetTarget(index);
        if (line.GetLineKind() != kLineOrdinary || line.GetIsTransTax()) continue;
        if (line.GetTarget()) line.GetTarget()->LetGo();
        trans.DeleteTargs(index, 1);
    }
}

// What the lines of other transactions that are linked to one have taken of it.
struct Linked {
    BalType quantity{kBalQuantity, 0}, amount = BalType_ZERO_DOLLAR;
};

Linked LinkedTo(uint32_t line, uint32_t butTransaction) {
    Sql row(
        "SELECT coalesce(sum(quantity), 0), coalesce(sum(amount), 0) FROM line "
        "WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ? AND master <> ?");
    if (!line || !row.With(line, kLinkReceiptBill, butTransaction).Next()) return {};
    return {row.Balance(0, kBalQuantity), row.Balance(1)};
}

// The bills of one receipt take shares that add up to its amount, to the cent.
BalType CostOfReceipt(const TargType& billed, uint32_t bill) {
    const TargType received(billed.GetLinkedLine(), kFeatureLookOnly);
    if (IsZero(received.GetQuantity())) return billed.GetAmount();
    const BalType before = LinkedTo(received.GetRecNum(), bill).quantity;
    auto costOf = [&](const BalType& quantity) {
        return BalScale(received.GetAmount(), quantity, received.GetQuantity());
    };
    return costOf(before + billed.GetQuantity()) - costOf(before);
}

// The bill may have come after its receipt, or before it.
BalType CostDifference(const TargType& billed, uint32_t bill) {
    if (IsZero(billed.GetQuantity())) return BalType_ZERO_DOLLAR;
    if (billed.GetLinkType() == kLinkReceiptBill && billed.GetLinkedLine())
        return billed.GetAmount() - CostOfReceipt(billed, bill);
    const Linked received = LinkedTo(billed.GetRecNum(), bill);
    return BalScale(billed.GetAmount(), received.quantity, billed.GetQuantity()) - received.amount;
}

void AppendLine(TransTag& bill, const TargType& billed, const CAccnt& account, const BalType& amount) {
    const int32_t index = bill.GetNumTargets() + 1;
    bill.InsertTargs(index, 1);
    TargType& line = *bill.GetTarget(index);
    line.SetAccnt(account);
    line.SetName(billed.GetName());
    line.SetClass(billed.GetClass());
    line.SetStrMemo(billed.GetItem().GetName());
    line.SetHomeAmount(amount);
}

}  // namespace

bool EnhancedReceiving::IsOn() {
    return PrefGetPrefHandle()->GetEnhancedInventoryReceiving();
}

CAccnt EnhancedReceiving::ReceivedPurchases() {
    return CAccnt(kSpecialReceivedPurchases, kMakeMissing, 0, kFeatureOrdinary);
}

// A line on the account of the source line gives back what that takes for it. One that came from a bill has
// the bill's account until now.
void EnhancedReceiving::PostReceipt(TransTag& receipt) {
    const CAccnt between = ReceivedPurchases();
    for (int32_t index = 1; index <= receipt.GetNumExpenseTargs(); ++index) {
        if (!receipt.GetTarget(index)->IsBlank()) receipt.GetTarget(index)->SetAccnt(between);
    }
    for (TargType* line : ItemLines(receipt)) {
        const CItem& item = line->GetItem();
        line->SetAccnt(item.IsInventoryOrAssembly() ? item.GetAccntForPurchases() : between);
        line->SetIsPurchase(true);
    }
}

void EnhancedReceiving::PostBill(TransTag& bill) {
    for (TargType* line : ItemLines(bill)) {
        const CItem& item = line->GetItem();
        const bool isStock = item.IsInventoryOrAssembly();
        line->SetIsPurchase(!isStock);
        if (isStock) {
            line->SetAccnt(ReceivedPurchases());
        } else if (line->GetAccnt().IsSpecial(kSpecialReceivedPurchases)) {  // it came from a receipt
            line->SetAccnt(item.GetAccntForPurchases());
        }
    }
}

void EnhancedReceiving::PutCostDifferences(TransTag& bill) {
    DropCostDifferences(bill);
    for (const TargType* line : ItemLines(bill)) {
        if (!line->GetItem().IsInventoryOrAssembly()) continue;
        const BalType difference = CostDifference(*line, bill.GetMaster()->GetRecNum());
        if (IsZero(difference)) continue;
        AppendLine(bill, *line, line->GetAccnt(), -difference);
        AppendLine(bill, *line, line->GetItem().GetCogsAccnt(), difference);
    }
}

void EnhancedReceiving::PostPlainly(TransTag& purchase) {
    DropCostDifferences(purchase);
    for (TargType* line : ItemLines(purchase)) {
        line->SetAccnt(line->GetItem().GetAccntForPurchases());
        line->SetIsPurchase(true);
    }
}
