/*
 * Posts the receipt of goods and their bill apart, with an account for received purchases between
 * them. Stock comes in with the receipt, the bill clears the account between, and what the two
 * costs differ by goes to the value of stock or to the cost of goods sold. The two halves are
 * joined by a link of type kLinkReceiptBill, which either of them may hold, so most calculations
 * look from both sides. A changed or deleted receipt makes its bills compute their differences
 * anew, through the follow-up kBillsFollow. PostBill has to come before PutCostDifferences, which
 * takes over the account that it gives to a line.
 */
#include "host/documents/postingmodel/enhancedreceiving.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

TargType* ItemLine(const TransTag& trans, int32_t row) {
    return trans.GetTarget(1 + trans.GetNumExpenseTargs() + row);
}

std::vector<TargType*> ItemLines(const TransTag& trans) {
    std::vector<TargType*> lines;
    for (int32_t row = 0; row < trans.GetNumItemTargs(); ++row) {
        TargType* line = ItemLine(trans, row);
        // Rows without an item and sums are left out, so a position in this list is not a row
        // number.
        if (line->GetItem().IsValid() && !line->IsSum()) lines.push_back(line);
    }
    return lines;
}

// The cost lines of what was entered stand before them, and stay.
void DropCostDifferences(TransTag& trans) {
    int32_t first = 1 + trans.GetNumExpenseTargs() + trans.GetNumItemTargs() + trans.GetNumMETargs();
    while (first <= trans.GetNumTargets() && trans.GetTarget(first)->GetLineKind() != kLineOrdinary) ++first;
    // From the end, so that a deletion doesn't shift the lines that are still to be visited. Lines
    // of tax stay, wherever they stand behind `first`.
    for (int32_t index = trans.GetNumTargets(); index >= first; --index) {
        const TargType& line = *trans.GetTarget(index);
        if (line.GetIsTransTax()) continue;
        if (line.GetTarget()) line.GetTarget()->LetGo();
        trans.DeleteTargs(index, 1);
    }
}

// What the lines of other transactions that are linked to one have taken of it.
struct Linked {
    BalType quantity{kBalQuantity, 0}, amount = BalType_ZERO_DOLLAR;
};

// Adds up the lines that point to `line`, without those of `butTransaction`. With
// `isOfEarlierOnes` only transactions with a lower record number count; one that has no number yet
// comes after all that are recorded.
Linked LinkedTo(uint32_t line, uint32_t butTransaction, bool isOfEarlierOnes = false) {
    Sql row(
        "SELECT coalesce(sum(quantity), 0), coalesce(sum(amount), 0) FROM line "
        "WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ? AND master <> ? AND master < ?");
    const uint32_t limit = isOfEarlierOnes && butTransaction ? butTransaction : UINT32_MAX;
    if (!line || !row.With(line, kLinkReceiptBill, butTransaction, int64_t(limit)).Next()) return {};
    return {row.Balance(0, kBalQuantity), row.Balance(1)};
}

// The bills of one receipt, and the receipts of one bill, take shares that add up to its amount, to the cent.
BalType ShareOf(const TargType& linked, const TargType& taker, uint32_t master, bool keepsItsTurn) {
    // Without a quantity there is nothing to divide by, so the taker keeps its own amount.
    if (IsZero(linked.GetQuantity())) return taker.GetAmount();
    const BalType before = LinkedTo(linked.GetRecNum(), master, keepsItsTurn).quantity;
    auto costOf = [&](const BalType& quantity) {
        return BalScale(linked.GetAmount(), quantity, linked.GetQuantity());
    };
    // The difference of two running totals, not a share rounded by itself. If 3 pieces cost 10.00
    // and are taken one by one, the totals 3.33, 6.67 and 10.00 give shares of 3.33, 3.34 and
    // 3.33, and no cent is lost.
    return costOf(before + taker.GetQuantity()) - costOf(before);
}

BalType ShareOfLinkedLine(const TargType& taker, uint32_t master, bool keepsItsTurn = false) {
    return ShareOf(TargType(taker.GetLinkedLine(), kFeatureLookOnly), taker, master, keepsItsTurn);
}

// True only of the line that holds the link. The line that it points to answers false, and its
// takers have to be looked up with LinkedTo.
bool TakesOtherHalf(const TargType& line) {
    return line.GetLinkType() == kLinkReceiptBill && line.GetLinkedLine();
}

std::vector<uint32_t> Numbers(Sql& rows) {
    std::vector<uint32_t> numbers;
    while (rows.Next()) numbers.push_back(uint32_t(rows.Int(0)));
    return numbers;
}

// The item lines of this transaction to which others point. One with two takers comes twice, which
// makes no difference to the test in KeepsWhatIsMatched.
std::vector<uint32_t> MatchedLines(uint32_t master) {
    Sql rows(
        "SELECT own.id FROM line own JOIN line taker ON taker.linkedLine = own.id AND taker.linkedLine > 0 "
        "WHERE own.master = ? AND own.item IS NOT NULL AND taker.linkType = ?");
    rows.With(master, kLinkReceiptBill);
    return Numbers(rows);
}

BalType DifferenceTo(const Linked& received, const TargType& billed) {
    // What the received part costs by the bill, less what it was received at. With 10 billed for
    // 50.00 and 4 received at 18.00 it is 20.00 - 18.00 = 2.00. The billed quantity must not be
    // zero, which the callers check first.
    return BalScale(billed.GetAmount(), received.quantity, billed.GetQuantity()) - received.amount;
}

// The bill may have come after its receipt, or before it.
BalType CostDifference(const TargType& billed, uint32_t bill) {
    if (IsZero(billed.GetQuantity())) return BalType_ZERO_DOLLAR;
    // It keeps its turn, so a later bill for the same receipt leaves the share of this one as it
    // was.
    if (TakesOtherHalf(billed)) return billed.GetAmount() - ShareOfLinkedLine(billed, bill, true);
    return DifferenceTo(LinkedTo(billed.GetRecNum(), bill), billed);
}

// The lines of tax stay the last.
TargType& AppendLine(TransTag& bill, const TargType& billed, const CAccnt& account, const BalType& amount) {
    const int32_t firstTax = FindFirstTaxTarg(&bill);
    const int32_t index = firstTax < 0 ? bill.GetNumTargets() + 1 : firstTax;
    bill.InsertTargs(index, 1);
    TargType& line = *bill.GetTarget(index);
    line.SetAccnt(account);
    line.SetName(billed.GetName());
    line.SetClass(billed.GetClass());
    line.SetStrMemo(billed.GetItem().GetName());
    // Differences are reckoned in the home currency, also on a foreign bill.
    line.SetHomeAmount(amount);
    return line;
}

BalType StillThere(const TargType& billed) {
    const BalType there = StockOn(billed.GetItem().GetRecNum(), billed.GetMaster().GetDate()).quantity;
    // Of 10 billed, 4 in stock give 4 and 15 give 10; a stock below zero gives none.
    return std::clamp(there, BalType(kBalQuantity, 0), billed.GetQuantity());
}

// Of a difference, the landed cost goes to those of the line's goods that are still there on the bill's day.
BalType LandedCostInStock(const TargType& billed, const BalType& difference) {
    if (!IsGTZero(billed.GetLandedCostExpenses()) || !IsGTZero(billed.GetQuantity())) return {};
    // The landed cost stands in the currency of the bill, while the difference that it is compared
    // with is at home.
    BalType landed = BalTimesRate(billed.GetLandedCostExpenses(), billed.GetMaster().GetExchangeRate());
    // Where the receipt points to the bill, or there is no receipt, no more than the difference
    // can be landed cost: of 30.00 with a difference of 20.00 it is 20.00, and with a negative one
    // nothing.
    if (!TakesOtherHalf(billed)) landed = std::clamp(difference, BalType_ZERO_DOLLAR, landed);
    // With 30.00 landed on 10 pieces of which 4 are still there, 12.00 goes to stock.
    // PutCostDifferences leaves the rest to the cost of goods sold.
    return BalScale(landed, StillThere(billed), billed.GetQuantity());
}

// With the two lines that take what of it turns out to have left before.
void AppendValueLine(TransTag& bill, const TargType& billed, const BalType& value) {
    const CItem& item = billed.GetItem();
    TargType& line = AppendLine(bill, billed, item.GetInvAccnt(), value);
    line.SetItem(item);
    // No goods move, only their value does. How many pieces it is meant for is kept apart, as the
    // valued quantity.
    line.SetQuantity(BalType(kBalQuantity, 0));
    line.SetIsPurchase(true);
    line.SetIsValAdj(true);
    line.SetValuedQuantity(StillThere(billed));
    line.SetValuedAmount(value);
    for (const LineKindType kind : {kLineStock, kLineCost}) {
        const CAccnt account = kind == kLineStock ? item.GetInvAccnt() : item.GetCogsAccnt();
        TargType& cost = AppendLine(bill, billed, account, BalType_ZERO_DOLLAR);
        cost.SetItem(item);
        cost.SetLineKind(kind);
    }
}

// The bills that a receipt stands on, and those that stand on it.
void AddBillsOf(const TransTag& receipt, std::set<uint32_t>& bills) {
    for (const TargType* line : ItemLines(receipt)) {
        Sql rows(
            "SELECT master FROM line WHERE id = ? UNION "
            "SELECT master FROM line WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ?");
        // The first half of the query finds the transaction that this line points to, the second
        // those that point to this line. A line without such a link passes 0 to the first. The set
        // keeps a bill once, however many lines lead to it.
        rows.With(TakesOtherHalf(*line) ? line->GetLinkedLine() : 0, line->GetRecNum(), kLinkReceiptBill);
        for (uint32_t bill : Numbers(rows)) bills.insert(bill);
    }
}

// The difference as far as it hangs on one receipt, in a version of it that need not be the stored one. Null:
// without that receipt.
BalType DifferenceWith(const TargType& billed, uint32_t receipt, const TransTag* version) {
    if (TakesOtherHalf(billed)) {
        const TargType* received = FindLine(version, billed.GetLinkedLine());
        // Without the received line there is nothing to measure the bill against, so no difference
        // hangs on it.
        if (!received) return BalType_ZERO_DOLLAR;
        return billed.GetAmount() - ShareOf(*received, billed, billed.GetMaster().GetRecNum(), true);
    }
    // The recorded lines of this receipt are left out and those of the given version added
    // instead. So the same bill can be compared before and after a change, whichever of the two is
    // stored at the moment.
    Linked received = LinkedTo(billed.GetRecNum(), receipt);
    for (const TargType* line : version ? ItemLines(*version) : std::vector<TargType*>()) {
        if (!TakesOtherHalf(*line) || line->GetLinkedLine() != billed.GetRecNum()) continue;
        received = {received.quantity + line->GetQuantity(), received.amount + line->GetAmount()};
    }
    return DifferenceTo(received, billed);
}

using Bills = std::vector<std::unique_ptr<TransTag>>;

// A bill's differences are measured against its receipts, so they follow when one is changed or deleted.
Bills BillsThatMustFollow(const TransTag* previous, const TransTag* changed) {
    std::set<uint32_t> linked;
    // Both versions are searched, since the change may have added a link or taken one away. Either
    // may be null, for a new or a deleted receipt, but not both.
    for (const TransTag* trans : {previous, changed}) {
        if (trans && trans->GetMaster()->GetView() == TVIEW_ITEMRECEIPT && EnhancedReceiving::IsOn())
            AddBillsOf(*trans, linked);
    }
    const uint32_t receipt = (changed ? changed : previous)->GetMaster()->GetRecNum();
    // Only a difference that really changes makes a bill follow. If 4 pieces go from 18.00 to
    // 20.00 against 20.00 billed, it falls from 2.00 to nothing; a new memo on the receipt changes
    // none.
    const auto differs = [&](const TargType* billed) {
        return billed->GetItem().IsInventoryOrAssembly() && IsNonZero(billed->GetQuantity()) &&
               DifferenceWith(*billed, receipt, previous) != DifferenceWith(*billed, receipt, changed);
    };
    Bills bills;
    for (uint32_t recNum : linked) {
        auto bill = std::make_unique<TransTag>();
        TransTag* read = bill.get();
        if (!TransTag::ReadTrans(recNum, &read) || bill->GetMaster()->GetView() != TVIEW_BILL) continue;
        if (std::ranges::any_of(ItemLines(*bill), differs)) bills.push_back(std::move(bill));
    }
    return bills;
}

// Null: another user has it, or a window of this one with unsaved changes.
std::shared_ptr<TransLock> LockOf(const TransTag& bill, LockReturnInfoType* info = nullptr) {
    TransLock* lock = TransLock::AcquireLock(info, {bill.GetMaster()->GetRecNum(), TVIEW_BILL});
    // The pointer gives the lock back through Release when its last owner goes, instead of
    // deleting it.
    return lock ? std::shared_ptr<TransLock>(lock, std::mem_fn(&TransLock::Release)) : nullptr;
}

bool IsFreeElseTell(const TransTag& bill) {
    constexpr int16_t kTexts = 31290, kBillInUse = 1;
    LockReturnInfoType info;
    // This only tries the lock and gives it back at once. LetBillsFollowReceipt has to take it
    // again, and can still fail there.
    if (LockOf(bill, &info)) return true;
    Util::TString text;
    text.FormatParams(HostText(kTexts, kBillInUse), DateToString(bill.GetMaster()->GetDate()),
                      WhoHasTheLock(info));
    TellUser(text);
    return false;
}

bool IsInClosedPeriod(const TransTag* trans) {
    return trans && TxnAffectClosedPeriod(true, trans->GetMaster()->GetDate(), {});
}

// Who may change a receipt of the closed period has been asked already.
bool MayBillsFollowReceipt(const TransTag* previous, const TransTag* changed) {
    const Bills bills = BillsThatMustFollow(previous, changed);
    // It stops at the first bill in use, so the user hears of one, not of a whole series.
    if (!std::ranges::all_of(bills, [](const auto& bill) { return IsFreeElseTell(*bill); })) return false;
    const auto closed = std::ranges::find_if(bills, &IsInClosedPeriod, &Bills::value_type::get);
    // The question is left out when no bill is closed, or when the receipt lies in the closed
    // period itself, before or after the change.
    if (closed == bills.end() || IsInClosedPeriod(previous) || IsInClosedPeriod(changed)) return true;
    const MasterType& bill = *(*closed)->GetMaster();
    // Asked for the first closed bill alone. The date is given twice because the bill keeps it.
    return SUCCEEDED(PasswordDateTransAvailable(bill.GetRecNum(), bill.GetDate(), bill.GetDate()));
}

// All are locked before the first is stored, because its windows hear of that at once.
bool LetBillsFollowReceipt(const TransTag* previous, const TransTag* saved) {
    const Bills bills = BillsThatMustFollow(previous, saved);
    std::vector<std::shared_ptr<TransLock>> locks;
    for (const auto& bill : bills) {
        // Locks that were taken before the one that failed are given back with the vector, and no
        // bill has been touched yet.
        if (!locks.emplace_back(LockOf(*bill))) return false;
    }
    // The first bill that cannot be recorded ends this with false. The locks are held until all
    // are through.
    return std::ranges::all_of(bills, [](const auto& bill) {
        EnhancedReceiving::PutCostDifferences(*bill);
        return bill->Record(nullptr);
    });
}

const FollowUpOfRecording kBillsFollow(&LetBillsFollowReceipt, &MayBillsFollowReceipt);

}  // namespace

bool EnhancedReceiving::IsOn() {
    return StockPrefs().GetEnhancedInventoryReceiving();
}

// Receipts and bills that were recorded the one way would not match those of the other.
bool EnhancedReceiving::IsFixed() {
    // A single receipt is enough. Without one, stock items on bills, checks, card charges or their
    // refunds fix the choice too, because their accounts depend on it.
    if (Sql("SELECT 1 FROM line WHERE place = 0 AND view = ?").With(TVIEW_ITEMRECEIPT).Next()) return true;
    return Sql("SELECT 1 FROM item CROSS JOIN line ON line.item = item.id "
               "WHERE item.type IN (?, ?) AND line.view IN (?, ?, ?, ?, ?)")
        .With(kItemInventory, kItemAssembly, TVIEW_BILL, TVIEW_BILLREFUND, TVIEW_CHECK, TVIEW_CCARD,
              TVIEW_AP_CCREFUND)
        .Next();
}

CAccnt EnhancedReceiving::ReceivedPurchases() {
    return CAccnt(kSpecialReceivedPurchases, kMakeMissing, 0, kFeatureOrdinary);
}

// A line on the account of the source line gives back what that takes for it. One that came from a bill has
// the bill's account until now.
void EnhancedReceiving::PostReceipt(TransTag& receipt) {
    const CAccnt between = ReceivedPurchases();
    for (int32_t index = 1; index <= receipt.GetNumExpenseTargs(); ++index) {
        // Blank rows keep the account that they have.
        if (!receipt.GetTarget(index)->IsBlank()) receipt.GetTarget(index)->SetAccnt(between);
    }
    for (TargType* line : ItemLines(receipt)) {
        const CItem& item = line->GetItem();
        // Stock is on hand from now on and goes to its own account. Anything else waits on the
        // account between until the bill brings its cost.
        line->SetAccnt(item.IsInventoryOrAssembly() ? item.GetAccntForPurchases() : between);
        line->SetIsPurchase(true);
    }
}

// A line that stays as it was keeps its cost: a bill that was changed since has posted the difference.
void EnhancedReceiving::TakeCostsOfBills(TransTag& receipt, const TransTag& stored) {
    TargType& source = *receipt.GetTarget(0);
    const CCurrency& currency = receipt.GetMaster()->GetCurrency();
    const bool isAtHome = currency.IsNotValid() || currency.IsHomeCurrency();
    for (TargType* line : ItemLines(receipt)) {
        // Without a quantity there is no share to take, and the entered amount stays.
        if (!TakesOtherHalf(*line) || IsZero(line->GetQuantity())) continue;
        const TargType* before = FindLine(&stored, line->GetRecNum());
        const bool isSame = before && before->GetQuantity() == line->GetQuantity();
        // An unchanged quantity keeps the recorded amount. Otherwise the share is reckoned behind
        // what all other receipts have taken of the billed line, not only the earlier ones.
        const BalType cost =
            isSame ? before->GetAmount() : ShareOfLinkedLine(*line, receipt.GetMaster()->GetRecNum());
        // Taken before the line gets its new amount, for the source line has to move by as much
        // the other way: if the line goes from 18.00 to 20.00, the source goes from -18.00 to
        // -20.00 and the receipt still balances.
        const BalType more = cost - line->GetAmount();
        // In a foreign currency only the home amounts are adjusted, and the foreign ones stay as
        // entered.
        if (isAtHome) {
            line->SetForeignAmount(cost);
            source.SetForeignAmount(source.GetForeignAmount() - more);
        }
        line->SetAmount(cost);
        source.SetAmount(source.GetAmount() - more);
    }
}

void EnhancedReceiving::PostBill(TransTag& bill) {
    for (TargType* line : ItemLines(bill)) {
        const CItem& item = line->GetItem();
        const bool isStock = item.IsInventoryOrAssembly();
        // Stock has come in with its receipt, so the bill must not count as its purchase again.
        // Other items are purchased here.
        line->SetIsPurchase(!isStock);
        if (isStock) {
            line->SetAccnt(ReceivedPurchases());
        } else if (line->GetAccnt().IsSpecial(kSpecialReceivedPurchases)) {  // it came from a receipt
            line->SetAccnt(item.GetAccntForPurchases());
        }
    }
}

void EnhancedReceiving::PutCostDifferences(TransTag& bill) {
    // Those of the last time go first, so that this can be repeated on a recorded bill without
    // posting a difference twice.
    DropCostDifferences(bill);
    for (const TargType* line : ItemLines(bill)) {
        if (!line->GetItem().IsInventoryOrAssembly()) continue;
        const BalType difference = CostDifference(*line, bill.GetMaster()->GetRecNum());
        const BalType landed = LandedCostInStock(*line, difference);
        // The lines for one item add up to nothing. Of a difference of 5.00 with 3.00 landed in
        // stock, -5.00 goes to the account of the billed line, 3.00 to stock and 2.00 to the cost
        // of goods sold.
        if (IsNonZero(difference)) AppendLine(bill, *line, line->GetAccnt(), -difference);
        if (IsNonZero(landed)) AppendValueLine(bill, *line, landed);
        // The landed part can exceed the difference, and then this amount is negative: 2.00 less
        // 3.00 credits the cost of goods sold with 1.00.
        if (difference != landed)
            AppendLine(bill, *line, line->GetItem().GetCogsAccnt(), difference - landed);
    }
}

// The way back to posting without the account between: the lines for differences go, and stock on
// any purchase returns to its own account.
void EnhancedReceiving::PostPlainly(TransTag& purchase) {
    DropCostDifferences(purchase);
    for (TargType* line : ItemLines(purchase)) {
        if (line->GetItem().IsInventoryOrAssembly()) line->SetAccnt(line->GetItem().GetAccntForPurchases());
        line->SetIsPurchase(true);
    }
}

// Lines of the opposite kind that were made from the same order line and are still open, in the
// order of their record numbers. Transactions that already point to a line of `taker` are left
// out, or the two would end up linked to each other in both directions.
std::vector<uint32_t> EnhancedReceiving::WaitingFor(TViewType view, uint32_t orderLine, uint32_t taker) {
    if (!IsOn() || (view != TVIEW_BILL && view != TVIEW_ITEMRECEIPT)) return {};
    Sql rows(
        "SELECT id FROM line WHERE linkedLine = ? AND linkedLine > 0 AND view = ? AND ? >> linkType & 1 "
        "AND id IN (SELECT line FROM open_part) AND master NOT IN (SELECT other.master FROM line own JOIN "
        "line "
        "other ON other.linkedLine = own.id AND other.linkedLine > 0 WHERE own.master = ?) ORDER BY id");
    rows.With(orderLine, view == TVIEW_BILL ? TVIEW_ITEMRECEIPT : TVIEW_BILL,
              LinksThat(kUseOrders | kPurchase), taker);
    return Numbers(rows);
}

namespace {

// What neither other transactions nor the lines here take of it.
BalType LeftOfOtherHalf(const CPostedPurchase& purchase, uint32_t half) {
    // LeftFor is told to disregard this purchase as recorded, so its rows are subtracted as they
    // stand now. Without that, two rows could take the same goods.
    BalType left = LeftFor(purchase.GetTViewType(), half, purchase.GetRecNum());
    for (int32_t row = 0; const CItemTarget* taker = purchase.GetItemTarget(row); ++row) {
        if (taker->GetTargetToLink() == half) left = left - taker->GetQuantity();
    }
    return left;
}

// They belong together: what has come is not offered to be received, nor what was billed to be billed. A line
// that takes more than the other half has goes on with the rest in the next one, whose turn comes after it.
void MeetOtherHalf(CPostedPurchase& purchase, int32_t row, TargType& line) {
    const TViewType view = purchase.GetTViewType();
    const uint32_t lastNumber = MomentOfLink(line).lastNumber;
    for (uint32_t half : EnhancedReceiving::WaitingFor(view, line.GetLinkedLine(), purchase.GetRecNum())) {
        const BalType left = LeftOfOtherHalf(purchase, half);
        // A half whose claim is not younger than the link of this line to its order is passed
        // over, as is one with nothing left.
        if (NumberOfClaim(half) <= lastNumber || !IsGTZero(left)) continue;
        // If the line has 10 and the other half 6, the row is split: 4 go to the next row and 6
        // stay here. When the split fails, the next half is tried.
        if (const BalType rest = line.GetQuantity() - left; IsGTZero(rest)) {
            if (FAILED(purchase.SplitItemLine(row, rest))) continue;
            purchase.GetItemTarget(row)->SetQuantity(left);
        }
        // The link to the order line is replaced, so from now on the line draws on the other half
        // and no longer on the order.
        line.SetLinkedLine(half);
        line.SetTargToLinkView(view == TVIEW_BILL ? TVIEW_ITEMRECEIPT : TVIEW_BILL);
        line.SetLinkType(kLinkReceiptBill);
        return;
    }
}

}  // namespace

void EnhancedReceiving::MeetOtherHalves(CPurchaseTransaction& purchase) {
    // Purchases of another class pass through unchanged.
    auto* posted = dynamic_cast<CPostedPurchase*>(&purchase);
    if (!posted || !IsOn()) return;
    const TransTag& trans = *purchase.GetTEditHandle()->t;
    // The number of rows is read again on each turn, so a rest that was split off into the next
    // row looks for its own half there.
    for (int32_t row = 0; row < trans.GetNumItemTargs(); ++row) {
        TargType& line = *ItemLine(trans, row);
        const bool isOfOrder = line.GetLinkedLine() && DoesLink(line.GetLinkType(), kUseOrders | kPurchase);
        if (isOfOrder) MeetOtherHalf(*posted, row, line);
    }
}

bool EnhancedReceiving::KeepsWhatIsMatched(const TransTag& changed, const TransTag& stored) {
    const uint32_t master = changed.GetMaster()->GetRecNum();
    // A new transaction has nothing matched yet, and without this way of receiving there is
    // nothing to keep.
    if (!master || !IsOn()) return true;
    const bool isOfSameVendor = changed.GetTarget(0)->GetName() == stored.GetTarget(0)->GetName();
    // Each matched line must still be there with the same item, under the same vendor. If none is
    // matched, all may change, the vendor too. Quantities and amounts are not compared here.
    return std::ranges::all_of(MatchedLines(master), [&](uint32_t line) {
        const TargType *now = FindLine(&changed, line), *before = FindLine(&stored, line);
        return isOfSameVendor && now && before && now->GetItem() == before->GetItem();
    });
}
