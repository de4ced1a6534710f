/*
 * Answers questions about stored lines from their kind, account, item and name. The sales-tax
 * functions all rest on the index of the first tax line and on the tax lines coming last. For
 * costs and revenues, TEditTargIsCostOrRevenue finds the rule for the line's kind in kCostRules,
 * sees to it that a customer is there, and hands that customer back; a kind without a row is put
 * to its registered TransView. Nothing is kept between calls.
 */
#include "src/edit/linepredicates.h"

#include <array>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/services/addonfunctions/items.h"
#include "src/edit/viewtable.h"

using namespace KxEnumerations;

// --- Sales tax ---

int16_t GetNumNonTaxTargets(const TransTag* trans) {
    int32_t first = FindFirstTaxTarg(trans);
    return int16_t(first < 0 ? trans->GetNumTargets() : first - 1);
}

int16_t GetNumTaxTargets(const TransTag* trans) {
    return int16_t(trans->GetNumTargets() - GetNumNonTaxTargets(trans));
}

TargType* GetTaxTarget(const TransTag* trans, int16_t n) {
    int32_t first = FindFirstTaxTarg(trans);
    return first < 0 ? nullptr : trans->GetTarget(first + n);
}

// --- Orders and billing on ---

bool TargIsInvoicable(const TargType* line) {
    // A line that states no kind is treated like one of a sales order.
    if (line->GetView() != TVIEW_SALESORDER && line->GetView() != TVIEW_ANY) return false;
    // An item decides alone, even when the amount is zero; only a line without one needs an
    // amount.
    if (line->GetItem().IsValid()) return ItemIsInvoicable(line->GetItem());
    return IsNonZero(line->GetAmount());
}

bool TargIsReceivable(const TargType* line) {
    TViewType view = line->GetView();
    bool isReceipt = view == TVIEW_ITEMRECEIPT || view == TVIEW_BILL;
    bool isOrder = view == TVIEW_PURCHORD || view == TVIEW_ANY;
    // Orders pass whatever the settings say. Receipts and bills count only while enhanced
    // receiving is switched on, and the setting is asked for nothing else.
    if (!isOrder && !(isReceipt && StockPrefs().GetEnhancedInventoryReceiving())) return false;
    if (line->GetItem().IsValid()) return ItemIsReceivable(line->GetItem());
    return !line->GetIsGainLoss() && IsNonZero(line->GetAmount());
}

// The answer is an HRESULT and not a bool, so it has to be tested with SUCCEEDED. A customer is
// required first; then an item is enough whatever the account, and only a line without an item is
// judged by the type of its account.
HRESULT TargIsReimb(const CAccnt& account, const CName& name, const CItem& item) {
    if (!name.IsValid() || name.GetType() != kNameCustomer) return kErrNotReimbursable;
    if (item.IsValid()) return kOk;
    if (!account.IsValid()) return kErrNotReimbursable;
    switch (account.GetType()) {
        case kAccntOtherCurrentAsset:
        case kAccntCostOfGoodsSold:
        case kAccntExpense:
        case kAccntOtherExpense:
            return kOk;
        default:
            return kErrNotReimbursable;
    }
}

// --- Void ---

bool SourceTargIsVoid(const TargType* line) {
    return CTransaction::IsVoid(*line);
}

bool TargIsVoid(const TargType* line, const MasterType* master) {
    if (line->GetIsSource()) return SourceTargIsVoid(line);
    // A line that is not cleared or still has an amount cannot be void, and this settles most
    // lines without reading another record.
    if (line->GetCleared() != kCleared || !IsZero(line->GetForeignAmount())) return false;
    // The number of the transaction comes from master when given, else from the line; the record
    // read with it decides.
    TargType source(master ? master->GetRecNum() : line->GetMasterRecNum(), kFeatureLookOnly);
    return SourceTargIsVoid(&source);
}

// --- Costs and revenues of a customer ---

namespace {

bool IsCustomer(const CName& name) {
    return name.IsValid() && name.GetType() == kNameCustomer;
}

bool IsStock(const TargType& line) {
    return line.GetItem().IsValid() && line.GetItem().IsInventoryOrAssembly();
}

// The line of a purchase belongs to its own customer, else to that of the line on the other side.
TargCostRevType OfPurchase(const TargType& line, CName& customer) {
    const CAccnt& account = line.GetAccnt();
    // The source and the receivable and payable lines are the money or debt side of a purchase and
    // would count the same sum again.
    if (line.GetIsSource() || account.GetType() == kAccntReceivable || account.GetType() == kAccntPayable)
        return kNeitherCostNorRevenue;
    // A stock item counts as a cost only on a cost-of-goods-sold account; on an asset account it
    // is still stock.
    if (IsStock(line) && account.GetType() != kAccntCostOfGoodsSold) return kNeitherCostNorRevenue;
    // Example: an expense line that names no customer, with a customer as its sibling name, is a
    // cost of that customer.
    customer = IsCustomer(line.GetName()) ? line.GetName() : line.GetSiblingName();
    return IsCustomer(customer) ? kCost : kNeitherCostNorRevenue;
}

TargCostRevType OfDeposit(const TargType& line, CName&) {
    return line.GetIsSource() || line.GetAccnt().IsSpecial(kSpecialUndepositedFunds) ? kNeitherCostNorRevenue
                                                                                     : kRevenue;
}

TargCostRevType OfSale(const TargType& line, CName&) {
    if (line.GetIsSource()) return kNeitherCostNorRevenue;
    // Selling a stock item leaves several lines, and each must count once. The kLineStock line is
    // neither, the kLineCost line on cost of goods sold is a cost, and the line that sells the
    // item falls through to the switch as revenue.
    if (IsStock(line) && line.GetLineKind() == kLineStock) return kNeitherCostNorRevenue;
    if (line.GetAccnt().GetType() == kAccntCostOfGoodsSold && line.GetLineKind() == kLineCost) return kCost;
    switch (line.GetItem().GetType()) {
        case kItemService:
        case kItemInventory:
        case kItemAssembly:
        case kItemNonInventory:
        case kItemOtherCharge:
        case kItemDiscount:
            return kRevenue;
        case kItemNone:
            // Without an item the line is revenue, except an unsplit one on the uncategorised
            // income account.
            return line.GetAccnt().IsSpecial(kSpecialUncategorisedIncome) && !line.GetIsSplit()
                       ? kNeitherCostNorRevenue
                       : kRevenue;
        default:
            return kNeitherCostNorRevenue;
    }
}

TargCostRevType OfReceivedPayment(const TargType& line, CName&) {
    const CAccnt& account = line.GetAccnt();
    // The lines are told apart by account and not by GetIsSource: money, debt and the special
    // accounts below drop out, and whatever remains is revenue.
    bool isMoneyOrDebt = DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable) ||
                         DoAccntTypesMatch(account.GetType(), kAccntsBankAndCard);
    switch (account.GetSpecialType()) {
        case kSpecialUndepositedFunds:
        case kSpecialSystem:
        case kSpecialPurchaseOrders:
        case kSpecialSalesTax:
            return kNeitherCostNorRevenue;
        default:
            return isMoneyOrDebt ? kNeitherCostNorRevenue : kRevenue;
    }
}

TargCostRevType OfJournalEntry(const TargType& line, CName&) {
    switch (line.GetAccnt().GetType()) {
        case kAccntIncome:
        case kAccntOtherIncome:
            return kRevenue;
        case kAccntExpense:
        case kAccntOtherExpense:
        case kAccntCostOfGoodsSold:
            return kCost;
        default:
            return kNeitherCostNorRevenue;
    }
}

TargCostRevType OfOrder(const TargType& line, CName&) {
    return line.GetIsSource() ? kNeitherCostNorRevenue : kOrderedCost;
}
TargCostRevType OfAdjustment(const TargType& line, CName&) {
    return line.GetIsSource() || !IsStock(line) ? kNeitherCostNorRevenue : kCost;
}
TargCostRevType OfLiabilityCheck(const TargType& line, CName&) {
    return line.GetIsSource() ? kNeitherCostNorRevenue : kCost;
}
// A row with this rule differs from no row at all: it ends the search with a firm no, while a kind
// without a row goes on to its registered TransView.
TargCostRevType Never(const TargType&, CName&) {
    return kNeitherCostNorRevenue;
}

struct CostRule {
    TViewType view;
    TargCostRevType (*answer)(const TargType& line, CName& customer);
};
// The first row that matches the kind ends the search, so a second row for the same kind would
// have no effect.
constexpr std::array kCostRules{
    CostRule{TVIEW_CCARD, &OfPurchase},         CostRule{TVIEW_CHECK, &OfPurchase},
    CostRule{TVIEW_BILL, &OfPurchase},          CostRule{TVIEW_AP_CCREFUND, &OfPurchase},
    CostRule{TVIEW_BILLREFUND, &OfPurchase},    CostRule{TVIEW_PAYCHECK, &OfPurchase},
    CostRule{TVIEW_BEGINBALCHECK, &OfPurchase}, CostRule{TVIEW_DEPOSIT, &OfDeposit},
    CostRule{TVIEW_INVOICE, &OfSale},           CostRule{TVIEW_CASHSALE, &OfSale},
    CostRule{TVIEW_CREDMEMO, &OfSale},          CostRule{TVIEW_STMTCHG, &OfSale},
    CostRule{TVIEW_APPPAY, &OfReceivedPayment}, CostRule{TVIEW_GENJRNL, &OfJournalEntry},
    CostRule{TVIEW_PURCHORD, &OfOrder},         CostRule{TVIEW_ITEMRECEIPT, &OfOrder},
    CostRule{TVIEW_ITEMADJ, &OfAdjustment},     CostRule{TVIEW_LIABCHECK, &OfLiabilityCheck},
    CostRule{TVIEW_BILLCHECK, &Never},          CostRule{TVIEW_BILLCCARD, &Never},
    CostRule{TVIEW_SALESTAXPMT, &Never},        CostRule{TVIEW_LIABADJUST, &Never},
    CostRule{TVIEW_ESTIMATE, &Never},           CostRule{TVIEW_SALESORDER, &Never},
    CostRule{TVIEW_CARRYOVER, &Never},          CostRule{TVIEW_PRIORPMT, &Never},
    CostRule{TVIEW_REFUNDCHECK, &Never},
};

}  // namespace

// pName must not be null. For the kinds in the table it is written only when the line is a cost or
// revenue, so otherwise the caller's old value remains; do not read it without looking at the
// answer.
TargCostRevType TEditTargIsCostOrRevenue(const TargType* line, CName* pName) {
    if (!KX_VERIFY(pName != NULL)) return kNeitherCostNorRevenue;
    for (const CostRule& rule : kCostRules) {
        if (rule.view != line->GetView()) continue;
        // Only a purchase may find its customer on the other side.
        if (rule.answer != &OfPurchase && !IsCustomer(line->GetName())) return kNeitherCostNorRevenue;
        // The rule works on a copy, which OfPurchase may replace by the sibling name before it is
        // handed out.
        CName customer = line->GetName();
        TargCostRevType answer = rule.answer(*line, customer);
        if (answer != kNeitherCostNorRevenue) *pName = customer;
        return answer;
    }
    TransView* registered = GetPTransView(int16_t(line->GetView()));
    // The registered view answers with the numbers of TargCostRevType and fills in the customer
    // itself.
    return registered ? TargCostRevType(registered->GetCostOrRevenue(line, pName)) : kNeitherCostNorRevenue;
}
