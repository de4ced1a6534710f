/*
 * Keeps the expense and item lines of a purchase transaction in step with its totals, its header
 * amount and the window. Target 0 is the header, the expenses follow from 1 and the items come
 * right after them, so the count of expenses decides where each item row is found. The sums are
 * kept in the edit as lineTotal and receiptTotal. A change of lines recounts, sums, retitles the
 * tabs and then sets the header, which refreshes the amount in words and the paid stamp. Counts
 * must therefore be right before sums are taken.
 */
#include "src/purchases/purchtbl.h"

#include "host/books/commonkit/amountinwords.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/invrecalc.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/tedit.h"
#include "src/edit/tedittabletag.h"
#include "src/payables/purchpmt.h"
#include "src/purchases/expenseaccounts.h"
#include "src/purchases/purchaseobjects.h"

using namespace KxEnumerations;
using namespace PurchaseObject;

namespace {

// The header's view decides this, so it holds for the whole transaction and not for one line.
bool IsCreditIn(const TransTag& trans) {
    return IsCredit(trans.GetTarget(0)->GetView());
}
// Item rows count from 0 and targets from 1 after the header: with 2 expenses, item row 0 is
// target 3.
int32_t LineOfItemRow(const TransTag& trans, int32_t row) {
    return trans.GetNumExpenseTargs() + 1 + row;
}
ItemTypeType KindAt(const TransTag& trans, int32_t index) {
    const TargType* line = trans.GetTarget(index);
    return line ? line->GetItem().GetType() : kItemNone;
}

// Without its lines of tax and of other companies, and those that only the company file sees.
int32_t CountEntered(const TransTag& trans) {
    int32_t count = trans.GetNumTargets();
    // Works back from the end, since tax and special lines stand last, and stops at the first
    // ordinary one. Of 6 targets with 2 tax lines at the end 4 are left, and one ME target brings
    // that to 3.
    while (count > 0 && (trans.GetTarget(count)->GetIsTransTax() ||
                         trans.GetTarget(count)->GetLineKind() != kLineOrdinary))
        --count;
    return count - trans.GetNumMETargs();
}

// Over no lines it is blank.
BalType SumOf(const TransTag& trans, int32_t first, int32_t count) {
    BalType sum = refBalEmptyDollar();
    for (int32_t index = first; index < first + count; ++index) {
        // Lines that are themselves sums are passed over, or their amounts would count twice: 10,
        // 20 and a subtotal of 30 make 30, not 60.
        if (!trans.GetTarget(index)->IsSum()) sum = sum + trans.GetTarget(index)->GetForeignAmount();
    }
    return sum;
}

void ShowTotal(FormWinTag* window, const TEditTag& edit, bool ofItems) {
    constexpr int16_t kPreviewTabs = 375, kPreviewItems = 376, kPreviewExpenses = 378, kBesideCaption = 2;
    constexpr int32_t kTotalFormat = 0x2000;
    const bool isPreview = edit.view == TVIEW_LIABCHECK;
    FormObjTag* tabs = FormWinGetObjHandle(window, isPreview ? kPreviewTabs : int16_t(kTabs));
    // A window without tabs has nowhere to show the total, and a paycheck gets none.
    if (!tabs || edit.view == TVIEW_PAYCHECK) return;
    const int16_t tab =
        isPreview ? (ofItems ? kPreviewItems : kPreviewExpenses) : int16_t(ofItems ? kItemTab : kExpenseTab);
    const BalType& total = ofItems ? edit.receiptTotal : edit.lineTotal;
    // A credit keeps its lines negative, so the sign is turned for the caption only; the stored
    // total stays as it is.
    FOTabSetTitle(tabs, tab, kBesideCaption,
                  Money2Str(IsCreditIn(*edit.t) ? -total : total, kTotalFormat).c_str());
}

// It stays paid while it is no more than was paid, and to the same vendor.
void PurchTblShowPaidStamp(FormWinTag* window, const TEditTag& edit) {
    constexpr int16_t kPaidStamp = 356;
    // Also guards the next lines: the old transaction is read only for a stored bill.
    if (edit.type != kEditStored || edit.view != TVIEW_BILL) return FormWinHideObj(window, kPaidStamp);
    const TargType &now = *edit.t->GetTarget(0), &before = *edit.oldT->GetTarget(0);
    // A bill's header amount is negative, so "at least" means owing no more: from -100 to -80
    // keeps the stamp, from -100 to -120 hides it. The balance tested is that of the bill as
    // stored.
    FormWinSetObjShown(window, kPaidStamp,
                       IsZero(OpenTargetBalance(&before, 1)) &&
                           now.GetForeignAmount() >= before.GetForeignAmount() &&
                           now.GetName() == before.GetName());
}

void PurchTblUpdateHeaderAmount(FormWinTag* window, TEditTag* edit) {
    // Without this bit the header amount is not derived from the lines and stays untouched.
    if (!(edit->bits.word1 & TEditBits::kAmountFollowsLines)) return;
    const int32_t firstTax = FindFirstTaxTarg(edit->t);
    // Tax runs from its first line to the last target: with 5 targets and tax from 4 on, 5 + 1 - 4
    // = 2 lines. A negative index means no tax, and the sum is then blank.
    const BalType tax = SumOf(*edit->t, firstTax, firstTax < 0 ? 0 : edit->t->GetNumTargets() + 1 - firstTax);
    // The header balances the lines: expenses of 30, items of 70 and tax of 5 give -105. The
    // event, the words and the stamp come after it because they depend on the new amount.
    edit->t->GetTarget(0)->SetAllAmounts(-(edit->lineTotal + edit->receiptTotal + tax));
    SendEvent(window->manager, kFormPurchaseTotalChanged);
    CheckFillAmountText(window, edit);
    PurchTblShowPaidStamp(window, *edit);
}

void PurchTblRecalcItems(TEditTag* edit, TevraTableTag* table) {
    // One pass object serves all rows and gathers their net total, so it must not be made anew
    // inside the loop. Only rows for which AddTarg returns true are redrawn.
    InvRecalcType pass(true, false, true, false);
    for (int32_t row = 0; row < edit->t->GetNumItemTargs(); ++row) {
        const int32_t index = LineOfItemRow(*edit->t, row);
        if (pass.AddTarg(edit->t, edit->t->GetTarget(index), index)) TableRedrawRow(table, row);
    }
    edit->receiptTotal = pass.document[kNetTotal];
    ShowTotal(FormWinGetHandleFromTable(table), *edit, true);
    PurchTblUpdateHeaderAmount(FormWinGetHandleFromTable(table), edit);
}

// What receives against orders is no credit.
void PurchTblUpdateReceiptControls(TEditTag* edit, TevraTableTag* table) {
    constexpr int16_t kAsCharge = 319;
    FormWinTag* window = FormWinGetHandleFromTable(table);
    const bool hasOrders = PurchPoAgainstOrder(edit);
    for (int16_t kind : {int16_t(kCredit), kAsCharge}) {
        // On an item receipt without orders both controls are left as they are, neither enabled
        // nor disabled here.
        if (hasOrders || edit->view != TVIEW_ITEMRECEIPT) FormWinSetObjEnabled(window, kind, !hasOrders);
    }
    for (int16_t button : {kShowOrder, kReceiveAll}) FormWinSetObjEnabled(window, button, hasOrders);
    hasOrders ? TableShowColumn(table, ItemColumn::kOrderNumber, 1)
              : TableHideColumn(table, ItemColumn::kOrderNumber, 1);
}

void ShowExpenseAmount(TevraTableTag* table, int64_t row, const BalType& amount) {
    // The current row has a buffer of its own, so the new amount is put there and announced as a
    // change. Other rows take it from the transaction when redrawn.
    if (table->currentRow != row) return TableRedrawRow(table, row);
    static_cast<TEditTableTag*>(table->rowBuffer)->SetDebit(amount);
    TableDataChanged(table, ExpenseColumn::kAmount);
}

}  // namespace

// --- Totals ---

void PurchTblCountExpenses(TransTag& trans) {
    // Expenses are what remains of the entered lines once the items are taken off, so the item
    // count must already be right.
    trans.SetNumExpenseTargs(uint16_t(CountEntered(trans) - trans.GetNumItemTargs()));
}

void PurchTblUpdateTotals(FormWinTag* window, TEditTag* edit, bool force, bool countsOnly) {
    // A payment with a bill list does not get its totals from these lines.
    if (edit->bits.word1 & kEditHasBillList) return;
    TransTag& trans = *edit->t;
    // Only with no items is every entered line surely an expense; otherwise the stored count is
    // kept.
    if (trans.GetNumItemTargs() == 0) PurchTblCountExpenses(trans);
    if (countsOnly) return;
    const BalType expenses = SumOf(trans, 1, trans.GetNumExpenseTargs());
    const BalType items = SumOf(trans, LineOfItemRow(trans, 0), trans.GetNumItemTargs());
    // The new sum is stored before the comparison decides, so the edit is current even when the
    // caption needs no change.
    if (std::exchange(edit->lineTotal, expenses) != expenses || force) ShowTotal(window, *edit, false);
    if (std::exchange(edit->receiptTotal, items) != items || force) ShowTotal(window, *edit, true);
    PurchTblUpdateHeaderAmount(window, edit);
}

void PurchTblSetBalanceTarg(FormWinTag* window, TEditTag* edit, PurchaseSplitsMode mode, bool force,
                            TevraTableTag* table) {
    const TransTag& trans = *edit->t;
    // An empty expense table first gets a row to hold the balance. The count is read again below
    // because the insertion changes it.
    if (mode == kPutBalance && trans.GetNumExpenseTargs() == 0 && !TableInsertRows(table, 0, 1)) return;
    const int32_t last = trans.GetNumExpenseTargs();
    TargType* line = last > 0 ? trans.GetTarget(last) : nullptr;
    // Only the last expense line may carry the balance, and only if nothing was entered on it.
    // With force, a single line may be overwritten even so.
    if (!line || !(SaysNothing(*line) || (force && last == 1 && mode == kPutBalance))) return;
    const BalType balancing = BalancingAmount(trans, line->GetForeignAmount());
    if (mode == kPutBalance && IsNonZero(trans.GetTarget(0)->GetForeignAmount())) {
        line->SetAllAmounts(balancing);
        // Target numbers start at 1 and table rows at 0, hence last - 1.
        ShowExpenseAmount(table, last - 1, balancing);
    } else if (mode == kTakeBalanceOut && line->GetForeignAmount() == balancing) {
        line->SetAllAmounts(BalType_ZERO_DOLLAR);
    } else {
        return;
    }
    PurchTblUpdateTotals(window, edit, false, false);
}

BalType GetLiabBalance(const TransTag* trans) {
    // Header included, hence the start at 0 and the extra 1: a transaction in balance gives zero.
    return SumOf(*trans, 0, trans->GetNumTargets() + 1);
}

// --- Item rows ---

uint16_t PurchTblGetNumItemLines(const TransTag* trans, int32_t row) {
    const int32_t first = LineOfItemRow(*trans, row);
    if (KindAt(*trans, first) != kItemGroup) return 1;
    int32_t last = first;
    while (last < trans->GetNumTargets() && KindAt(*trans, last) != kItemGroupEnd) ++last;
    // The group line and its end both count: a group at target 3 that ends at 6 has 4 lines.
    return uint16_t(last - first + 1);
}

bool PurchTblDeleteItemRows(TEditTag* edit, TevraTableTag* table, int32_t row, int32_t count,
                            bool insideGroup) {
    constexpr int32_t kDeleteGroup = 12, kTitle = 38;
    TransTag& trans = *edit->t;
    const int32_t first = LineOfItemRow(trans, row);
    if (row >= trans.GetNumItemTargs()) return true;
    // Deleting a group's end means deleting the group. From an end at row 5 the search goes back
    // to the group at row 2 and removes 4 rows; false tells the caller that this row needs no
    // deletion of its own.
    if (KindAt(trans, first) == kItemGroupEnd && !insideGroup) {
        int32_t start = row;
        while (start >= 0 && KindAt(trans, LineOfItemRow(trans, start)) != kItemGroup) --start;
        if (start >= 0) {  // an end without a beginning goes like any line
            TableDeleteRows(table, start, PurchTblGetNumItemLines(&trans, start), 1);
            return false;
        }
    }
    if (KindAt(trans, first) == kItemGroup) {
        const char* const group = trans.GetTarget(first)->GetItem().GetName();
        if (!KXConfirmMsgO(0, KX_HERE, FilledText(kTextsConfirmations, kDeleteGroup, group), kTitle, false))
            return false;
    }
    // Keeps the deletion within the item rows: from row 2 of 3, a count of 4 becomes 1.
    count = std::min(count, trans.GetNumItemTargs() - row);
    // The links go while the targets still have their numbers; after the deletion the same indexes
    // would point at other lines. The item count is then derived from what is left, before the
    // recalculation walks the rows by it.
    PurchRemoveRowsReceiptLinks(edit, int16_t(first), uint16_t(first + count - 1));
    trans.DeleteTargs(first, count);
    CTransaction::DetachAllClasses(edit, true);
    trans.SetNumItemTargs(uint16_t(CountEntered(trans) - trans.GetNumExpenseTargs()));
    PurchTblRecalcItems(edit, table);
    PurchTblUpdateReceiptControls(edit, table);
    return true;
}

// By its link: two orders may have the same number.
uint32_t PurchTblFindLinkedReceipt(const TargType* line, const SetTag* orders) {
    // Zero stands for no order: the line is missing, is no receipt, or is linked to an order
    // outside the given set.
    if (!line || !orders || !line->GetIsReceipt()) return 0;
    const uint32_t order = TargNumToMasterNum(line->GetLinkedLine(), TVIEW_ANY);
    return SetContains(orders, order) ? order : 0;
}

int32_t PurchTblGetTableFormat(const TransTag* trans, int32_t line, int16_t column) {
    if (!trans->GetTarget(line)) return 0;
    const ItemTypeType kind = KindAt(*trans, line);
    const auto isOneOf = [kind](auto... kinds) { return ((kind == kinds) || ...); };
    const bool isBought =
        isOneOf(kItemService, kItemInventory, kItemAssembly, kItemNonInventory, kItemOtherCharge);
    const bool isSum = isOneOf(kItemSubtotal, kItemGroupEnd),
               isOnlyMoney = isOneOf(kItemDiscount, kItemPayment);
    // A credit shows quantities and most amounts with the sign turned, but the cost is never
    // turned, so a return reads as 3 at 5.00 and not as -3.
    const int32_t turned = IsCreditIn(*trans) ? kFormatSignReversed : 0;
    switch (column) {
        case ItemColumn::kItem:
            return kind == kItemGroupEnd ? kFormatBlankCell : 0;
        case ItemColumn::kQuantity:
            if (isBought || kind == kItemGroup) return kFormatQuantity | turned;
            return isSum || isOnlyMoney ? kFormatBlankCell : 0;
        case ItemColumn::kCost:
            if (isBought || isOnlyMoney) return kFormatPrice;
            return isSum || kind == kItemGroup ? kFormatBlankCell : 0;
        case ItemColumn::kAmount:
            if (kind == kItemGroup) return kFormatBlankCell;
            return isBought || isSum || kind == kItemPayment ? turned : 0;
        default:
            return 0;
    }
}

// --- Checks ---

void CheckFillAmountText(FormWinTag* window, TEditTag* edit) {
    constexpr TViewType kChecks[] = {TVIEW_CHECK,     TVIEW_BILLCHECK,    TVIEW_PAYCHECK,
                                     TVIEW_LIABCHECK, TVIEW_EFPLIABCHECK, TVIEW_SALESTAXPMT};
    // Other views leave the title alone, so callers need not know which kinds of transaction are
    // checks.
    if (std::ranges::find(kChecks, edit->view) == std::end(kChecks)) return;
    FormWinSetObjTitle(window, kAmountInWords,
                       CheckAmountInWords(edit->t->GetTarget(0)->GetForeignAmount()).c_str());
}

void CheckFillAddr(TEditTag* edit) {
    const CName payee = edit->t->GetTarget(0)->GetName();
    // Copies every address line, blank ones too, so that nothing of an earlier payee stays behind
    // on the check.
    for (int32_t line = 0; line < kAddressLines; ++line)
        edit->t->GetMaster()->SetAddr(line, payee.GetAddr(line));
}

bool LockPurchaseTEditForEditing(TEditTag* edit, FormWinTag* window) {
    if (edit->t->IsWriteLocked()) return true;
    // The transaction is locked first, and the bills of a payment are tried only when that
    // succeeded.
    return LockTEditForEditing(edit, window) &&
           (!(edit->bits.word1 & kEditHasBillList) || LockBillPmtForEditing(edit));
}
