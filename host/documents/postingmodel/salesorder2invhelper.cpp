/*
 * Brings the lines of sales orders onto an invoice. PrepareToTransfer runs once per order and
 * collects its lines in m_lines; m_orders notes where each order begins, and m_there, index for
 * index, which invoice lines already stand for an offer. Selection and quantities may then be
 * changed, before FinishTransferInvoice settles which lines go, corrects those that are there and
 * appends the rest. m_there holds pointers into the invoice, so it has to be kept in step when
 * lines are deleted.
 */
#include "host/documents/postingmodel/salesorder2invhelper.h"

#include <algorithm>
#include <map>
#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/postingmodel/salestaxlines.h"

using namespace KxEnumerations;

namespace {

ItemTypeType TypeOf(const OfferedLine& offer) {
    return offer.line.GetItem().GetType();
}

// A remark, or an item without a price: it goes with the first invoice.
bool IsUntoldRemark(const OfferedLine& offer, uint32_t invoice) {
    // offer.line carries a link to the ordered line, so GetLinkedLine gives that line's number. A
    // remark billed on invoice 7 is not offered to invoice 8, but is offered again when 7 itself
    // is edited.
    const auto isOther = [invoice](uint32_t line) { return TargNumToMasterNum(line, TVIEW_ANY) != invoice; };
    return IsZero(offer.progress.ordered) && !offer.progress.isClosed &&
           std::ranges::none_of(LinesLinkedTo(offer.line.GetLinkedLine(), kLinkOrderInvoice), isOther);
}

// Of a line that stands by itself. One that is selected with no units shows that they are backordered.
bool IsTaken(const OfferedLine& offer) {
    // With 10 ordered and none left, the line goes only if a quantity was entered; with 4 left it
    // goes even at quantity 0.
    const bool isDone = IsNonZero(offer.progress.ordered) && IsZero(offer.progress.Left());
    return offer.isSelected && (!isDone || IsNonZero(offer.quantity));
}

using Numbers = std::set<Util::TString>;

void TakeNumbersOf(const TargType& line, Numbers& numbers) {
    for (const Util::TString& number : SplitNumbers(line.GetSerialNumbers())) numbers.insert(number);
}
Numbers NumbersOn(const CInvoice& invoice, const CItem& item) {
    Numbers numbers;
    for (int32_t n = 1; const TargType* line = invoice.GetTEditHandle()->t->GetTarget(n); ++n) {
        if (line->GetItem() == item) TakeNumbersOf(*line, numbers);
    }
    return numbers;
}
// Reads the stored lines, not the edited ones: numbers that the saved invoice took may count as
// gone from stock, and NumbersLeft has to let them through.
Numbers NumbersStoredOn(const CInvoice& invoice, const TargType& ordered) {
    Numbers numbers;
    for (const uint32_t line : LinesLinkedTo(ordered.GetLinkedLine(), kLinkOrderInvoice)) {
        const TargType part(line, kFeatureLookOnly);
        if (part.GetMasterRecNum() == invoice.GetRecNum()) TakeNumbersOf(part, numbers);
    }
    return numbers;
}

// Those that are left: some have gone already with another part, to somebody else, or as scrap. What the
// invoice itself had of them it keeps. Those that lie at the line's site come first.
std::vector<Util::TString> NumbersLeft(const TargType& ordered, const CInvoice& invoice) {
    const int32_t item = ordered.GetItem().GetRecNum(), site = ordered.GetSite().GetRecNum();
    const Numbers own = NumbersStoredOn(invoice, ordered), others = NumbersOn(invoice, ordered.GetItem());
    std::vector<Util::TString> numbers = SplitNumbers(ordered.GetSerialNumbers());
    // A serial number can stand on the invoice once, a lot number on several lines. Of A, B and C,
    // with A sold elsewhere and B stored on this invoice, B and C are left.
    std::erase_if(numbers, [&](const Util::TString& number) {
        const bool isOnInvoice = others.contains(number) && !ordered.GetIsLot();
        return isOnInvoice || (!own.contains(number) && IsNumberGone(item, number));
    });
    std::stable_partition(numbers.begin(), numbers.end(), [&](const Util::TString& number) {
        return own.contains(number) || IsNumberThere(item, number, site);
    });
    return numbers;
}

Util::TString NumbersOfPart(const OfferedLine& offer, const CInvoice& invoice) {
    const TargType& ordered = offer.line;
    // Goods that go out have a negative quantity here. For a return the numbers are taken as
    // ordered, without a look at the stock.
    const bool goOut = ordered.GetQuantity().IsNegative();
    std::vector<Util::TString> numbers =
        goOut ? NumbersLeft(ordered, invoice) : SplitNumbers(ordered.GetSerialNumbers());
    // One serial number stands for one unit: of five numbers with a quantity of 3 the first three
    // go, which is why NumbersLeft moves those at the site to the front. Lots keep all their
    // numbers.
    if (!ordered.GetIsLot()) numbers.resize(std::min(numbers.size(), size_t(offer.quantity.GetDollars())));
    Util::TString text;
    for (const Util::TString& number : numbers) text += Util::TString(text.IsEmpty() ? "" : ", ") + number;
    return text;
}

// The order's line, as much of it as is taken.
TargType PartOf(const OfferedLine& offer, const CInvoice& invoice) {
    TargType part = offer.line;
    const OrderProgress& progress = offer.progress;
    if (offer.IsCounted() && offer.quantity != progress.ordered) {
        const BalType units = offer.quantity.HasFigure() ? offer.quantity : BalType(kBalQuantity, 0);
        part.SetQuantity(part.GetQuantity().IsNegative() ? BalNegate(units) : units);
        // The quantity must be set before this, since RestOfAmount is given the part. Its figure,
        // if there is one, wins over the price.
        const BalType rest = RestOfAmount(part, *invoice.GetTEditHandle()->t);
        part.SetNetAmount(rest.HasFigure() ? rest
                                           : PriceOfOrder(part).For(part.GetQuantity(), part.GetUnit()));
    } else if (progress.isByAmount && IsNonZero(progress.received)) {
        // Bills what is left by amount: of 100 ordered with 40 billed, a net amount of -100
        // becomes -60, and the entered price 60.
        part.SetNetAmount(BalScale(part.GetNetAmount(), progress.Left(), progress.ordered));
        part.SetEnteredPrice(Bal2Qnty(BalNegate(part.GetNetAmount())));
    }
    if (offer.IsCounted()) part.SetSerialNumbers(NumbersOfPart(offer, invoice));
    return part;
}

HRESULT Append(CInvoice& invoice, const TargType& line) {
    CTarget* added = nullptr;
    const HRESULT result = invoice.AddTarget(&added);
    if (FAILED(result)) return result;
    auto& taken = static_cast<CSalesItemTarget&>(*added);
    taken.TakeOver(line);
    taken.CompletePlace();
    if (taken.GetItem().IsValid()) taken.TakeUpAccount();
    return result;
}

}  // namespace

bool WasOfOtherCustomer(const CInvoice& invoice) {
    // A new invoice has no stored customer to compare, so oldT is not looked at. Target 0 is the
    // header, which holds the name.
    return invoice.GetRecNum() &&
           !(invoice.GetTEditHandle()->oldT->GetTarget(0)->GetName() == invoice.GetName());
}

// --- What is offered ---

HRESULT CSalesOrder2InvHelper::PrepareToTransfer(const CSalesOrder& order, LockReturnInfoType* info) {
    if (!Fits(order)) return kErrOrderDoesNotFit;
    const size_t first = m_lines.size();
    const HRESULT result = order.OfferLines(m_lines, kLinkOrderInvoice, m_invoice.GetRecNum(), info);
    if (FAILED(result)) return result;
    m_orders.push_back({order.GetRecNum(), first, order.GetDate(), order.GetDocNum()});
    // The order of these steps matters: the selection looks at m_there, the search for returned
    // lines looks at the selection, and the quantities are summed from what both searches found.
    FindWhatIsThere();
    SelectWhatIsLeft(first);
    if (WasOfOtherCustomer(m_invoice)) FindWhatReturns();
    OfferAsItStands();
    return kOk;
}

// Its figures must mean the same on the invoice.
bool CSalesOrder2InvHelper::Fits(const CSalesOrder& order) const {
    const CCurrency currency = order.GetCurrencyHelper()->GetCurrency();
    if (m_invoice.GetName().IsValid() && !(m_invoice.GetCurrencyHelper()->GetCurrency() == currency))
        return false;
    if (m_invoice.GetItemTargetCount() > 0)
        return m_invoice.GetAmountsIncludeTax() == order.GetAmountsIncludeTax();
    // While the invoice has no lines, the first order will settle whether amounts include tax, so
    // further orders are held against that one.
    return m_orders.empty() ||
           MasterType(m_orders.front().recNum, kFeatureLookOnly, TVIEW_ANY).GetAmountsIncludeTax() ==
               order.GetAmountsIncludeTax();
}

void CSalesOrder2InvHelper::FindWhatIsThere() {
    // One ordered line may stand on several invoice lines, so they are collected by its number.
    // Offers that have none get an empty list.
    std::map<uint32_t, std::vector<TargType*>> lines;
    const TransTag& invoice = *m_invoice.GetTEditHandle()->t;
    for (int32_t n = 1; TargType* line = invoice.GetTarget(n); ++n) {
        if (line->GetLinkType() == kLinkOrderInvoice) lines[line->GetLinkedLine()].push_back(line);
    }
    m_there.resize(m_lines.size());
    for (size_t n = 0; n < m_lines.size(); ++n) m_there[n] = lines[m_lines[n].line.GetLinkedLine()];
}

// Else the same goods would stand there twice.
void CSalesOrder2InvHelper::FindWhatReturns() {
    std::vector<const TargType*> ordered;
    std::vector<size_t> offers;
    for (size_t n = 0; n < m_lines.size(); ++n) {
        if (!m_lines[n].isSelected || !m_there[n].empty()) continue;
        ordered.push_back(&m_lines[n].line);
        offers.push_back(n);
    }
    const std::vector<TargType*> returned = FindReturned(ordered, *m_invoice.GetTEditHandle()->t);
    for (size_t n = 0; n < offers.size(); ++n) {
        if (returned[n]) m_there[offers[n]].push_back(returned[n]);
    }
}

static BalType SumOfQuantities(const std::vector<TargType*>& lines) {
    BalType quantity(kBalQuantity, 0);
    for (const TargType* line : lines) quantity = quantity + QuantityTakenBy(*line);
    return quantity;
}

void CSalesOrder2InvHelper::OfferAsItStands() {
    // Runs over the lines of all orders so far, so a quantity that was changed before another
    // order is added is set back. Of 10 ordered, lines of 3 and 1 on the invoice make it start
    // from 4; with none there and 3 sent earlier, from 7.
    for (size_t n = 0; n < m_lines.size(); ++n) {
        OfferedLine& offer = m_lines[n];
        if (!offer.IsCounted()) continue;
        offer.quantity = m_there[n].empty() ? offer.progress.Left() : SumOfQuantities(m_there[n]);
        CountWhatIsLeft(offer.line, offer.quantity);
    }
}

void CSalesOrder2InvHelper::SelectWhatIsLeft(size_t first) {
    // Begins at the order that was just added, which leaves the selection in earlier ones alone.
    size_t head = 0;
    bool isAnyMember = false;
    for (size_t n = first; n < m_lines.size(); ++n) {
        OfferedLine& offer = m_lines[n];
        if (TypeOf(offer) == kItemGroup) {
            head = n;
            isAnyMember = false;
        } else if (TypeOf(offer) == kItemGroupEnd) {
            // Known only at the end of the group, so the head is set from here. Lines that follow
            // others are selected but do not count: a group with only a subtotal left stays
            // unselected.
            offer.isSelected = m_lines[head].isSelected = isAnyMember;
        } else {
            offer.isSelected = FollowsOtherLines(offer.line) || IsNonZero(offer.progress.Left()) ||
                               IsUntoldRemark(offer, m_invoice.GetRecNum()) || !m_there[n].empty();
            isAnyMember |= offer.isSelected && !FollowsOtherLines(offer.line);
        }
    }
}

const CSalesOrder2InvHelper::Order& CSalesOrder2InvHelper::GetOrderOf(size_t line) const {
    return *std::prev(std::ranges::upper_bound(m_orders, line, {}, &Order::firstLine));
}

std::pair<size_t, size_t> CSalesOrder2InvHelper::GetGroupOf(size_t line) const {
    size_t first = line, last = line;
    while (TypeOf(m_lines[first]) != kItemGroup) {
        if (first == 0 || TypeOf(m_lines[--first]) == kItemGroupEnd) return {line, line};
    }
    while (last + 1 < m_lines.size() && TypeOf(m_lines[last]) != kItemGroupEnd) ++last;
    return {first, last};
}

// --- What is taken ---

namespace {

// What the subtotals of an order, or of a group in it, have to sum up.
struct Summed {
    bool isAny = false, isAnySinceSubtotal = false, wasSubtotal = false;

    void Count(bool isTaken) {
        isAny |= isTaken;
        isAnySinceSubtotal |= isTaken;
        wasSubtotal = false;
    }
    // The second of two sums up all lines from the first on.
    bool TakeSubtotal() {
        // The exchange also marks this subtotal for the next one. After a taken line, a subtotal
        // gives true; after a further line that is not taken, the next gives false, and one right
        // below that gives true again, because it sums up everything.
        const bool hasLines = std::exchange(wasSubtotal, true) ? isAny : isAnySinceSubtotal;
        isAnySinceSubtotal = false;
        return hasLines;
    }
};

}  // namespace

// A percentage goes with the line above it, a subtotal with any that it sums up, a group with any member.
std::vector<bool> CSalesOrder2InvHelper::FindTakenLines() const {
    std::vector<bool> isTaken(m_lines.size());
    size_t head = 0;
    bool isInGroup = false;
    Summed ofOrder, ofGroup;
    for (size_t n = 0; n < m_lines.size(); ++n) {
        const OfferedLine& offer = m_lines[n];
        const bool isFirst = GetOrderOf(n).firstLine == n, isBelowTaken = !isFirst && isTaken[n - 1];
        if (isFirst) ofOrder = {};
        if (TypeOf(offer) == kItemGroup) {
            head = n;
            ofGroup = {};
            isInGroup = true;
        } else if (TypeOf(offer) == kItemGroupEnd) {
            isTaken[n] = isTaken[head] = ofGroup.isAny;
            isInGroup = false;
        } else if (TypeOf(offer) == kItemSubtotal) {
            // TakeSubtotal stands first because it moves the count on, even for a subtotal that is
            // not selected.
            isTaken[n] = (isInGroup ? ofGroup : ofOrder).TakeSubtotal() && offer.isSelected;
        } else {
            isTaken[n] = FollowsOtherLines(offer.line) ? offer.isSelected && isBelowTaken : IsTaken(offer);
            ofOrder.Count(isTaken[n]);
            if (isInGroup) ofGroup.Count(isTaken[n]);
        }
    }
    return isTaken;
}

bool CSalesOrder2InvHelper::HasSomethingToInvoice() const {
    const std::vector<bool> isTaken = FindTakenLines();
    return std::ranges::find(isTaken, true) != isTaken.end();
}

HRESULT CSalesOrder2InvHelper::FinishTransferInvoice() {
    if (!HasSomethingToInvoice()) return kErrNothingToInvoice;
    if (m_invoice.GetItemTargetCount() == 0) {
        const OwnedTransaction first(
            CSalesOrderStatus::OpenTransaction(m_orders.front().recNum, TVIEW_SALESORDER));
        if (!first) return kErrTransDeleted;
        TakeOverHeader(static_cast<const CSalesOrder&>(*first));
    }
    const LinesEdit edit(&m_invoice);
    const std::vector<bool> isTaken = FindTakenLines();
    // Comes before AddLines, which goes by m_there to see which lines are new. The orders then
    // follow one by one: 8 lines with starts at 0 and 5 are added as [0, 5) and [5, 8), and the
    // first failure ends the loop.
    LinkWhatIsThere(isTaken);
    HRESULT result = kOk;
    for (size_t n = 0; n < m_orders.size() && SUCCEEDED(result); ++n)
        result = AddLines(isTaken, m_orders[n].firstLine,
                          n + 1 < m_orders.size() ? m_orders[n + 1].firstLine : m_lines.size());
    return result;
}

// An invoice that has its customer keeps him. He comes first: the order settles what he brings along.
void CSalesOrder2InvHelper::TakeOverHeader(const CSalesOrder& order) {
    if (m_invoice.GetName().IsNotValid()) m_invoice.SetName(order.GetName());
    // A currency that has no rate of the day gives 1.
    if (CCurrencyHelper& currency = *m_invoice.GetCurrencyHelper(); currency.GetExchangeRate() == 1)
        currency.SetExchangeRate(order.GetCurrencyHelper()->GetExchangeRate());
    m_invoice.TakeOverHeader(order);
    SalesTaxLines(m_invoice).Renew();
    m_invoice.SetAmountsIncludeTax(order.GetAmountsIncludeTax());
}

void CSalesOrder2InvHelper::DeleteLinesOf(const std::set<uint32_t>& orderedLines) {
    for (int32_t row = 0; const CItemTarget* line = m_invoice.GetItemTarget(row);) {
        const bool goes = orderedLines.contains(line->GetTargetToLink());
        // After a deletion the next line has moved to this row. If it fails the row moves on,
        // which keeps the loop from running forever.
        if (!goes || FAILED(m_invoice.DeleteTargetsAt(row, 1))) ++row;
    }
}

// It stays as it was corrected, unless the user has chosen otherwise now.
void CSalesOrder2InvHelper::LinkWhatIsThere(const std::vector<bool>& isTaken) {
    std::set<uint32_t> notTaken;
    for (size_t n = 0; n < m_lines.size(); ++n) {
        if (!isTaken[n]) notTaken.insert(m_lines[n].line.GetLinkedLine());
        // The links have to be in place before FindWhatIsThere runs again below, since it finds
        // lines by nothing else. It must run again because the deletion can leave pointers to
        // lines that are gone.
        for (TargType* line : isTaken[n] ? m_there[n] : std::vector<TargType*>())
            CopyLink(m_lines[n].line, *line);
    }
    DeleteLinesOf(notTaken);
    FindWhatIsThere();
    for (size_t n = 0; n < m_lines.size(); ++n) {
        const bool isThere = !m_there[n].empty() && m_lines[n].IsCounted();
        // Equal quantities leave the line alone: one that stands at 4 keeps its corrections unless
        // another figure was chosen.
        if (isThere && !IsSameValue(m_lines[n].quantity, SumOfQuantities(m_there[n]))) PutQuantity(n);
    }
}

void CSalesOrder2InvHelper::PutQuantity(size_t n) {
    const OfferedLine& offer = m_lines[n];
    std::vector<TargType*>& there = m_there[n];
    for (; there.size() > 1; there.pop_back())
        m_invoice.DeleteTargetsAt(m_invoice.GetTargetRow(there.back()->GetTarget()), 1);
    TargType& stored = *there.front();
    const bool hasNumbers = *offer.line.GetSerialNumbers();
    if (hasNumbers) stored.SetSerialNumbers("");  // else they would count as used
    const TargType part = PartOf(offer, m_invoice);
    auto& line = static_cast<CItemTarget&>(*stored.GetTarget());
    line.SetUnit(part.GetUnit());
    line.SetQuantity(part.GetQuantity());
    if (hasNumbers) stored.SetSerialNumbers(part.GetSerialNumbers());
    const size_t head = GetGroupOf(n).first;
    if (head == n) return;  // else it may be no whole group any more
    // A group's quantity holds only for complete sets, so it is worked out again after a member
    // has changed.
    for (TargType* group : m_there[head]) group->SetQuantity(NewLine(head).GetQuantity());
}

TargType CSalesOrder2InvHelper::NewLine(size_t n) const {
    const auto isPart = [](const OfferedLine& member) {
        return member.IsCounted() && (!member.isSelected || member.quantity != member.progress.ordered);
    };
    TargType part = PartOf(m_lines[n], m_invoice);
    const bool isGroup = TypeOf(m_lines[n]) == kItemGroup;
    // A member left out or taken in another quantity empties the group's own: with 2 sets ordered
    // and 3 of a member's 4 units taken, it no longer says 2.
    if (isGroup && std::any_of(&m_lines[n], &m_lines[GetGroupOf(n).second], isPart))
        part.SetQuantity(refBalEmptyQty());
    return part;
}

std::vector<std::vector<TargType>> CSalesOrder2InvHelper::TakeOut(size_t first, size_t end) {
    std::vector<std::vector<TargType>> lines(m_lines.size());
    std::set<uint32_t> ordered;
    for (size_t n = first; n < end; ++n) {
        // Copied by value, because the lines themselves are deleted below; the pointers are
        // dropped for the same reason.
        for (const TargType* line : m_there[n]) lines[n].push_back(*line);
        m_there[n].clear();
        ordered.insert(m_lines[n].line.GetLinkedLine());
    }
    DeleteLinesOf(ordered);
    return lines;
}

// What stands there stays at its place, unless the sums of the order have to count what is new.
HRESULT CSalesOrder2InvHelper::AddLines(const std::vector<bool>& isTaken, size_t first, size_t end) {
    bool isAnyNew = false, isAnySum = false;
    const TargType* subtotal = nullptr;
    for (size_t n = first; n < end; ++n) {
        if (!isTaken[n]) continue;
        isAnyNew |= m_there[n].empty();
        isAnySum |= FollowsOtherLines(m_lines[n].line);
        if (!subtotal && TypeOf(m_lines[n]) == kItemSubtotal) subtotal = &m_lines[n].line;
    }
    if (!isAnyNew) return kOk;
    std::vector<std::vector<TargType>> lines(m_lines.size());
    // Subtotals and discounts count what stands above them, so all lines of the order are taken
    // out and appended again in its sequence. Without such lines the new ones simply go to the
    // end.
    if (isAnySum) lines = TakeOut(first, end);
    HRESULT result = subtotal ? CloseOffLinesAbove(*subtotal) : kOk;
    for (size_t n = first; n < end; ++n) {
        // New is a line that neither stands there nor was taken out; those taken out return as
        // they were.
        if (isTaken[n] && m_there[n].empty() && lines[n].empty()) lines[n].push_back(NewLine(n));
        for (const TargType& line : lines[n]) {
            if (SUCCEEDED(result)) result = Append(m_invoice, line);
        }
    }
    return result;
}

// Else the first subtotal of an order, and a discount on it, would also count the orders before it.
HRESULT CSalesOrder2InvHelper::CloseOffLinesAbove(const TargType& subtotal) {
    const CItemTarget* last = m_invoice.GetItemTarget(m_invoice.GetItemTargetCount() - 1);
    if (!last || last->GetItem().GetType() == kItemSubtotal) return kOk;
    TargType unlinked = subtotal;
    // With the link, FindWhatIsThere would take it for the order's own subtotal, and DeleteLinesOf
    // could remove it along with that.
    unlinked.SetTargToLink(0, nullptr, TVIEW_ANY);
    return Append(m_invoice, unlinked);
}
