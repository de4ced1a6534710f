// Landed cost for a bill of a closed period: a new bill of no amount takes what is still in stock out at its
// old cost and brings it in at the new one. The share of what has gone since is cost of goods sold.

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/resultreporting.h"
#include "src/inventorytools/landedcostdescription.h"
#include "src/inventorytools/landedcostutil.h"

namespace {

// The lower bound of what AdjustLine moves, so that stock of zero or below moves nothing.
constexpr BalType kNoQuantity(kBalQuantity, 0);

// The units stay where they are, with their numbers; they are neither taxed nor billed on again. Landed cost
// that they have already is part of their old cost.
CItemTarget* AddCopy(CBill& adjustment, const CItemTarget& original, const BalType& quantity) {
    // The count before the insertion is the row of the new last line, so copies stand in the order
    // of the calls: for each share the line that goes out, then the one that comes in.
    const int32_t row = adjustment.GetItemTargetCount();
    if (FAILED(adjustment.InsertTargetAt(row))) return nullptr;
    CItemTarget* line = adjustment.GetItemTarget(row);
    if (FAILED(line->CopyDataFrom(&original, 0))) return nullptr;
    line->SetSerialNumber("");
    line->SetExpirationDate({});
    line->SetSalesTaxCode({});
    // The copy starts without landed cost so that RaiseLine takes it for a line raised for the
    // first time and keeps its old cost and amount. With the copied figure still there, RaiseLine
    // would add to it and keep neither.
    line->SetLandedCostExpenses(BalType_ZERO_DOLLAR);
    line->SetTargetOriginalCost(refBalEmptyQty());
    line->SetTargetOriginalAmount(refBalEmptyDollar());
    if (line->GetName().IsValid()) line->SetIsReimbursable(kReimbNotBillable);
    // AdjustLine takes the amount that the line has after this as the old cost of the moved units,
    // so the quantity is set last.
    line->SetQuantity(quantity);
    return line;
}

// Whoever changes the goods later hears of the adjustment.
void LinkToGoods(CBill& adjustment, const CItemTarget& in, const CItemTarget& goods) {
    // Targets are counted from 1 and the walk ends at the first null. The line is found by
    // identity, as two copies of the same goods can't be told apart by item.
    for (int32_t n = 1; TargType* line = adjustment.GetTEditHandle()->t->GetTarget(n); ++n) {
        if (line->GetTarget() != &in) continue;
        line->SetTargToLink(goods.GetRecNum(), nullptr, TVIEW_BILL);
        line->SetLinkType(kLinkLandedCost);
    }
}

// Sets the date, vendor and account in turn and stops at the first refusal. The exchange rate is
// taken over for a foreign account, since the shares are in the currency of the bill and must be
// worth the same here.
HRESULT TakeHeader(CBill& adjustment, CBill& bill) {
    // Today lies in an open period: IsBillInClosedPeriod, which leads here, holds when today is
    // past the closing date.
    HRESULT result = adjustment.SetDate(GetSystemDate());
    if (SUCCEEDED(result)) result = adjustment.SetName(bill.GetName());
    if (SUCCEEDED(result)) result = adjustment.SetAccount(bill.GetAccount());
    if (FAILED(result) || !bill.GetAccount().IsForeignCurrency()) return result;
    return adjustment.GetCurrencyHelper()->SetExchangeRate(bill.GetCurrencyHelper()->GetExchangeRate());
}

void showLCForClosedPeriodSuccessMsg() {
    CLandedCostLauncher::TrackLandedCostRelatedActivities("EVENT = LandedCostForCAP Action = Save");
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), 0, "Landed cost adjustments",
                  "New transaction created to adjust calculated landed cost. No changes made to the original "
                  "transaction.");
}

}  // namespace

// Asks for the permission without a message to the user; the caller just gets false.
bool CLandedCostUtil::validatebeforeLC(CBill* bill) const {
    return KX_VERIFY(bill) && HasBillPermissions(false);
}

// Without multiple sites, or for a line that names none, the whole stock of the item counts.
// Otherwise it is the stock at the site of the line, as of today and not of the date of the bill.
BalType CLandedCostUtil::GetAvailableQtyForTarget(CItemTarget* line) const {
    if (!StockPrefs().GetMultiSite() || line->GetSite().IsNotValid()) return line->GetItem().GetQtyOnHand();
    return QuantityAt(line->GetItem().GetRecNum(), line->GetSite().GetRecNum(), 0, GetSystemDate());
}

// Adds an untaxed line for the part of the cost whose goods are gone. An item without a cost of
// goods sold account is refused before a line is added.
HRESULT CLandedCostUtil::AddCogsAdjustmentForTarget(CBill* adjustment, CItemTarget* line,
                                                    const BalType& amount) {
    const CItem item = line->GetItem();
    if (item.GetCogsAccnt().IsNotValid()) return kErrLineNoAccount;
    CPurchaseAccntTarget* cost = nullptr;
    if (HRESULT refused = adjustment->AddPurchaseAccntOnlyTarget(&cost); FAILED(refused)) return refused;
    cost->SetMemo(Util::TString("COGS Account Adjusted for Item: ") + item.GetName());
    cost->SetAccnt(item.GetCogsAccnt());
    cost->SetSalesTaxCode({});
    return cost->SetAmount(amount);
}

// What it moves is no longer available to another line of the same item.
HRESULT CLandedCostUtil::AdjustLine(CBill& adjustment, CItemTarget& line, const BalType& expense,
                                    BalType& available) {
    // A line without a quantity counts as one unit, which also gives the scaling below something
    // to divide by.
    const BalType bought = line.GetQuantity().HasFigure() ? line.GetQuantity() : BalType_ONE_QUANTITY;
    // Of 10 bought with 4 available, 4 are moved; with 25 available, 10; with -3 available, none.
    // A bought quantity below zero also moves none.
    const BalType moved = std::max(std::min(available, bought), kNoQuantity);
    // An expense of 50.00 for 10 bought units, of which 4 are moved, puts 20.00 into stock. When
    // nothing is moved there is no scaling, which keeps a bought quantity of zero from being the
    // divisor.
    const BalType inStock = IsZero(moved) ? BalType_ZERO_DOLLAR : BalScale(expense, moved, bought);
    available = available - moved;

    CItemTarget *out = AddCopy(adjustment, line, -moved), *in = AddCopy(adjustment, line, moved);
    if (!out || !in) return kErrFailure;
    LinkToGoods(adjustment, *in, line);
    // Without units there is no old cost to bring in again, so the amount copied from the bill has
    // to go.
    if (IsZero(moved)) in->SetAmount(BalType_ZERO_DOLLAR);
    // Must come before RaiseLine, so that the old cost cancels out and the pair adds just the new
    // share. With 4 units at 12.00 one line is -48.00, the other 48.00, and a share of 20.00 then
    // raises the latter to 68.00.
    out->SetAmount(-in->GetAmount());
    RaiseLine(*in, inStock);
    // The rest is a difference and not scaled itself, so rounding loses no cent: of 10.00 for 3
    // units with 1 in stock, 3.33 stay in stock and 6.67 are cost of goods sold. Together the
    // lines of a share add up to its expense, which the expense tab takes off again.
    return inStock == expense ? kOk : AddCogsAdjustmentForTarget(&adjustment, in, expense - inStock);
}

HRESULT CLandedCostUtil::FillAdjustment(CBill& adjustment, CBill& bill,
                                        const LandedCostDescription& description) {
    if (HRESULT refused = TakeHeader(adjustment, bill); FAILED(refused)) return refused;
    adjustment.GetMaster()->SetPurchaseTxnType(kLandedCostAdjustment);
    std::map<std::pair<int32_t, int32_t>, BalType> available;  // by item and site
    for (const LandedCostDescription::Share& share : description.shares) {
        // The row isn't checked here: the caller must have had Fits accept the description for
        // this bill.
        CItemTarget& line = *bill.GetItemTarget(share.row);
        const std::pair place(line.GetItem().GetRecNum(), line.GetSite().GetRecNum());
        // The figure of the first line of an item and site stays in the map and shrinks through
        // the reference as lines use it. Two lines of 10 with 12 in stock thus move 10 and then 2.
        BalType& there = available.try_emplace(place, GetAvailableQtyForTarget(&line)).first->second;
        if (HRESULT refused = AdjustLine(adjustment, line, share.expense, there); FAILED(refused))
            return refused;
    }
    for (const LandedCostDescription::ShippingBill& shipping : description.shippingBills)
        adjustment.AddLinkedShippingBill(shipping.recNum, shipping.amount);
    return kOk;
}

// Reads the old bill but changes nothing on it. The adjustment is built in memory, saved and then
// opened in a window; true means that it was stored.
bool CLandedCostUtil::CalculateLCForClosedPeriod(CBill* bill, const Util::TString& json) {
    const std::optional<LandedCostDescription> description = LandedCostDescription::Read(json);
    // The order matters: the bill is tested for null before Fits uses it. Whatever is refused here
    // is refused before a transaction exists.
    if (!validatebeforeLC(bill) || !description || !Fits(*bill, *description)) return false;
    // Zero is refused too, whereas CalculateLandedCost accepts it for a bill of an open period.
    if (!IsGTZero(description->Total())) return false;
    auto confirm = std::make_unique<TXNConfirm>();
    CBill* adjustment = nullptr;
    if (FAILED(CBill::Create(confirm.get(), &adjustment))) return false;
    confirm.release();  // the bill's from now on
    OwnedTransaction owned(adjustment);

    HRESULT result = FillAdjustment(*adjustment, *bill, *description);
    // The sign is turned on the way: for 50.00 this passes -50.00, which becomes an expense of
    // 50.00 and a line of -50.00. That brings the adjustment to no amount.
    if (SUCCEEDED(result)) result = AddLandedCostInExpenseTab(adjustment, json, -description->Total());
    if (FAILED(result)) TxnHandleReturn(result, adjustment, nullptr, 0);
    // SaveBillAndGetRecnum deals with its own failures, so the line above handles just those of
    // building the bill. Both end as -1.
    const int32_t recNum = FAILED(result) ? -1 : SaveBillAndGetRecnum(adjustment);
    // The adjustment is let go before the command opens the same bill by its record number.
    owned.reset();
    if (recNum <= 0 || !OpenBillTransaction(uint32_t(recNum))) return false;
    showLCForClosedPeriodSuccessMsg();
    return true;
}

// --- Bills without a window ---

int32_t CLandedCostUtil::SaveBillAndGetRecnum(CBill* bill) {
    // The lines were changed from code, so the bill is recalculated before it is locked and
    // stored. A failure to lock or to save comes back as -1, which callers tell from a record
    // number by its sign.
    bill->Recalculate();
    if (FAILED(LockBillTxn(bill))) return -1;
    const HRESULT result = bill->SaveKeepEditing(true);
    if (SUCCEEDED(result)) return int32_t(bill->GetRecNum());
    KX_LOG(4, 5)("Failed to Save the/Bill. HRESULT: 0x%x", result);
    TxnHandleReturn(result, bill, nullptr, 0);
    return -1;
}

// The answer 1 means that the command was given; 0 stands for a record number of zero.
int32_t CLandedCostUtil::OpenBillTransaction(uint32_t billRecNum) {
    if (!KX_VERIFY(billRecNum > 0)) return 0;
    Util::TString command;
    command.Format("kxw:bill?MasterRecordNumber=%u", billRecNum);
    ExecuteCommand(command.c_str());
    return 1;
}

// Gives null for record number 0 or when the bill can't be created, and the confirmation is then
// deleted here. A transaction that is returned belongs to the caller, who ends it with
// CloseTransaction.
CTransaction* CLandedCostUtil::OpenTransaction(uint32_t recNum) {
    auto confirm = std::make_unique<TXNConfirm>();
    CTransaction* bill = nullptr;
    if (recNum) CTransaction::Create(recNum, confirm.get(), &bill, kFeatureOrdinary, TVIEW_BILL);
    if (bill) confirm.release();  // the bill's from now on
    return bill;
}

// The lock has to be released first, as a locked transaction is left alone and false returned.
// After true the pointer is no longer valid.
bool CLandedCostUtil::CloseTransaction(CTransaction* transaction) {
    if (!transaction || !KX_VERIFY(!transaction->IsLocked())) return false;
    transaction->Destroy();
    return true;
}
