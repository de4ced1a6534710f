/*
 * Keeps the lines of a transaction in order and works out what follows when they change. Index 0
 * is the source line; expense, item and entity lines come after it, then cost, tax and other
 * lines, so a line's group is read from its index and the counts held in the TransTag. Wrapper
 * objects for the lines are made on first request. Insertions and deletions in the three counted
 * groups pass through Insert and Delete, which fix the counts and tell the listeners. A changed
 * amount leads to AmountsChanged, which recomputes items, then sales tax, then the source amount,
 * unless an open LinesEdit postpones it.
 */
#include "host/documents/postingmodel/transactionlines.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/invrecalc.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/screen/screenengine/delayedmessages.h"

using namespace KxEnumerations;

// Describes one counted group so that Insert and Delete can serve all three. It is a snapshot:
// first and count do not follow later insertions, so fetch a new one after any change to the
// lines.
struct TransactionLines::Rows {
    int32_t first, count;  // index of the first line
    void (TransTag::*setCount)(uint16_t);
    RowsSite &inserted, &deleted;
};

TransactionLines::Rows TransactionLines::ItemRows() {
    return {FirstItemIndex(), GetItemTargetCount(), &TransTag::SetNumItemTargs, m_itemsInserted,
            m_itemsDeleted};
}
TransactionLines::Rows TransactionLines::ExpenseRows() {
    // Expenses start at 1 because index 0 is the source line.
    return {1, GetNumAccntOnlyTargets(), &TransTag::SetNumExpenseTargs, m_expensesInserted,
            m_expensesDeleted};
}
TransactionLines::Rows TransactionLines::EntityRows() {
    return {FirstEntityIndex(), GetNumMETargets(), &TransTag::SetNumMETargs, m_entitiesInserted,
            m_entitiesDeleted};
}

TransactionLines::TransactionLines(TEditTag* edit)
    : m_edit(edit), m_stock(std::make_unique<TransactionStock>(*this)) {}

// Destroying the TransactionStock made by the constructor needs its full type, which this file
// includes.
TransactionLines::~TransactionLines() = default;

// --- Lines and rows ---

int32_t TransactionLines::GetTargetCount() const {
    // The count held by TransTag leaves out the source, so three lines behind the source give 4
    // here. The result is also the index just past the last line, which AddTarget uses to append.
    return Trans().GetNumTargets() + 1;
}
int32_t TransactionLines::GetItemTargetCount() const {
    return Trans().GetNumItemTargs();
}
int32_t TransactionLines::GetNumAccntOnlyTargets() const {
    return Trans().GetNumExpenseTargs();
}
int32_t TransactionLines::GetNumMETargets() const {
    return Trans().GetNumMETargs();
}
TargType& TransactionLines::Source() const {
    return *Trans().GetTarget(0);
}
// A transaction whose master has no record number yet has no stored state to compare with, hence
// null.
const TransTag* TransactionLines::GetStored() const {
    return Trans().GetMaster()->GetRecNum() ? m_edit->oldT : nullptr;
}

// The tests run in index order and each relies on the ones before it. With FirstItemIndex() at 3,
// three items, FirstEntityIndex() at 6 and one entity, indexes 1 and 2 are expenses, 3 to 5 items
// and 6 the entity; from 7 on the tax flag of the line decides.
TransactionLines::LineGroup TransactionLines::GroupOf(int32_t index) const {
    if (index == 0) return LineGroup::kSource;
    if (index < FirstItemIndex()) return LineGroup::kExpenses;
    if (index < FirstItemIndex() + GetItemTargetCount()) return LineGroup::kItems;
    if (index < FirstEntityIndex() + GetNumMETargets()) return LineGroup::kEntities;
    return Trans().GetTarget(index)->GetIsTransTax() ? LineGroup::kTax : LineGroup::kOthers;
}

// The class chosen here must fit the group, since GetItemTarget, GetAccntOnlyTarget and
// GetMETarget cast without checking. Tax lines share the class of items. The first cast requires
// that every TransactionLines is part of a CTransaction.
CTarget* TransactionLines::NewTarget(TargType* line, LineGroup group) {
    auto* owner = static_cast<CTransaction*>(this);
    switch (group) {
        case LineGroup::kExpenses:
            return new CPurchaseAccntTarget(owner, line);
        case LineGroup::kEntities:
            return new CPurchaseMETarget(owner, line);
        case LineGroup::kItems:
        case LineGroup::kTax:
            return new CItemTarget(owner, line);
        default:
            return new CTarget(owner, line);
    }
}

// The wrapper is made at the first request and kept by the line, so its class is settled by where
// the line stands at that moment. Ask for one only when the group counts match the lines. An index
// without a line gives null.
CTarget* TransactionLines::GetTarget(int32_t index) const {
    TargType* line = Trans().GetTarget(index);
    if (!line) return nullptr;
    if (!line->GetTarget())
        line->SetTarget(const_cast<TransactionLines*>(this)->NewTarget(line, GroupOf(index)));
    return line->GetTarget();
}

// Takes a row within a group, not an index, and gives null outside 0 to count - 1, so callers may
// probe beyond the end.
CTarget* TransactionLines::GetLineIn(int32_t first, int32_t count, int32_t row) const {
    return row >= 0 && row < count ? GetTarget(first + row) : nullptr;
}
// Compares only wrappers that exist already and makes none: a line without one cannot be the line
// sought. Gives -1 for null or for a line of another group.
int32_t TransactionLines::GetRowIn(int32_t first, int32_t count, const CTarget* line) const {
    for (int32_t row = 0; line && row < count; ++row) {
        if (Trans().GetTarget(first + row)->GetTarget() == line) return row;
    }
    return -1;
}

CItemTarget* TransactionLines::GetItemTarget(int32_t row) const {
    return static_cast<CItemTarget*>(GetLineIn(FirstItemIndex(), GetItemTargetCount(), row));
}
int32_t TransactionLines::GetRowCount() const {
    return HasItemTable() ? GetItemTargetCount() + GetTaxTargetCount() : Trans().GetNumTargets();
}
// With an item table the tax lines are shown directly below the items: with 4 items, row 5 is tax
// row 1. Without one, the rows are all lines after the source.
CTarget* TransactionLines::GetTargetAt(int32_t row) const {
    if (!HasItemTable()) return GetLineIn(1, Trans().GetNumTargets(), row);
    return row < GetItemTargetCount() ? GetItemTarget(row) : GetTaxTarget(row - GetItemTargetCount());
}
// With an item table this searches the items alone, so a tax line yields -1 although GetTargetAt
// can return it.
int32_t TransactionLines::GetTargetRow(const CTarget* line) const {
    return HasItemTable() ? GetRowIn(FirstItemIndex(), GetItemTargetCount(), line)
                          : GetRowIn(1, Trans().GetNumTargets(), line);
}

CPurchaseAccntTarget* TransactionLines::GetAccntOnlyTarget(int32_t row) const {
    return static_cast<CPurchaseAccntTarget*>(GetLineIn(1, GetNumAccntOnlyTargets(), row));
}
int32_t TransactionLines::GetAccntOnlyIndex(const CTarget* line) const {
    return GetRowIn(1, GetNumAccntOnlyTargets(), line);
}

CPurchaseMETarget* TransactionLines::GetMETarget(int32_t row) const {
    return static_cast<CPurchaseMETarget*>(GetLineIn(FirstEntityIndex(), GetNumMETargets(), row));
}
int32_t TransactionLines::GetMEIndex(const CTarget* line) const {
    return GetRowIn(FirstEntityIndex(), GetNumMETargets(), line);
}

// --- Inserting and deleting ---

HRESULT TransactionLines::Insert(const Rows& rows, int32_t row, int32_t count, RowsFunctor except) {
    // A row equal to the count is allowed and appends behind the last line of the group.
    if (row < 0 || row > rows.count || count < 1) return kErrBadArgument;
    if (HRESULT may = MayChange(); FAILED(may)) return may;
    Trans().InsertTargs(rows.first + row, count);
    (Trans().*rows.setCount)(uint16_t(rows.count + count));
    // Lines, count and version must agree before anybody is told. A listener that asks for the new
    // line makes its wrapper, and with the old count GroupOf could put that line in the wrong
    // group.
    LinesHaveChanged();
    rows.inserted.AdviseAllExcept(except, row, count);
    m_rowsChanged.AdviseAll();
    return kOk;
}

// Removes lines of one group after checking all of them. Blank lines vanish without marking the
// transaction as modified and without a recompute, which is what lets DropBlanks tidy up
// unnoticed.
HRESULT TransactionLines::Delete(const Rows& rows, int32_t row, int32_t count, RowsFunctor except) {
    if (row < 0 || count < 1 || row + count > rows.count) return kErrBadArgument;
    if (HRESULT may = MayChange(); FAILED(may)) return may;
    // Every line is asked before the first is touched, so a refusal in the middle leaves the
    // transaction whole.
    for (int32_t index = rows.first + row; index < rows.first + row + count; ++index) {
        if (HRESULT may = MayDelete(*Trans().GetTarget(index)); FAILED(may)) return may;
    }
    bool hadContent = false;
    for (int32_t index = rows.first + row; index < rows.first + row + count; ++index) {
        TargType* line = Trans().GetTarget(index);
        hadContent |= !line->IsBlank();
        // The wrapper is let go while its line still exists; DeleteTargs comes after.
        if (line->GetTarget()) line->GetTarget()->LetGo();
    }
    (Trans().*rows.setCount)(uint16_t(rows.count - count));
    Trans().DeleteTargs(rows.first + row, count);
    LinesHaveChanged();
    if (hadContent) SetModified();
    rows.deleted.AdviseAllExcept(except, row, count);
    // Recomputing waits until the listeners know which rows are gone, since it can send messages
    // about the remaining lines.
    if (hadContent) AmountsChanged();
    m_rowsChanged.AdviseAll();
    return kOk;
}

HRESULT TransactionLines::AddTarget(CTarget** out) {
    *out = nullptr;
    HRESULT result = kOk;
    if (HasItemTable()) {
        result = InsertTargetAt(GetItemTargetCount());
        if (SUCCEEDED(result)) *out = GetItemTarget(GetItemTargetCount() - 1);
    } else {
        result = MayChange();
        if (SUCCEEDED(result)) Trans().InsertTargs(GetTargetCount(), 1);
        if (SUCCEEDED(result)) *out = GetTarget(GetTargetCount() - 1);
    }
    return result;
}
HRESULT TransactionLines::InsertTargetAt(int32_t row, RowsFunctor except) {
    return HasItemTable() ? Insert(ItemRows(), row, 1, except) : kErrBadArgument;
}
// Widens the range so that a group goes as a whole: deleting one row at row 1, where a group of 4
// lines starts, gives last = 1 + 4 - 1 = 4. The scan then counts openings against ends and refuses
// a range that holds an end without its first line.
HRESULT TransactionLines::DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor except) {
    if (row < 0 || row >= GetItemTargetCount()) return kErrBadArgument;
    const int32_t last = row + std::max(count, GetNumTargetsToDelete(row)) - 1;
    int32_t openGroups = 0;
    for (int32_t n = row; n <= last && n < GetItemTargetCount(); ++n) {
        const ItemTypeType type = GetItemTarget(n)->GetItem().GetType();
        openGroups += type == kItemGroup ? 1 : type == kItemGroupEnd ? -1 : 0;
        if (openGroups < 0) return kErrNotEditable;  // the end of a group goes with its first line
    }
    return Delete(ItemRows(), row, last - row + 1, except);
}
HRESULT TransactionLines::DeleteAllItemTargets() {
    return GetItemTargetCount() ? Delete(ItemRows(), 0, GetItemTargetCount(), RowsFunctor()) : kOk;
}
// Counts the first line, the members and the end line: a group at row 2 whose end is at row 5
// gives 6 - 2 = 4. If no end line follows, everything to the last item counts. Any other line
// gives 1.
int32_t TransactionLines::GetNumTargetsToDelete(int32_t row) const {
    const CItemTarget* line = GetItemTarget(row);
    if (!line || line->GetItem().GetType() != kItemGroup) return 1;
    int32_t end = row + 1;
    while (end < GetItemTargetCount() && GetItemTarget(end)->GetItem().GetType() != kItemGroupEnd) ++end;
    return std::min(end + 1, GetItemTargetCount()) - row;
}

HRESULT TransactionLines::InsertAccntOnlyTarget(int32_t row, RowsFunctor except) {
    return Insert(ExpenseRows(), row, 1, except);
}
HRESULT TransactionLines::DeleteAccntOnlyTarget(int32_t first, int32_t count, RowsFunctor except) {
    return Delete(ExpenseRows(), first, count, except);
}
HRESULT TransactionLines::AddPurchaseAccntOnlyTarget(CPurchaseAccntTarget** out) {
    HRESULT result = InsertAccntOnlyTarget(GetNumAccntOnlyTargets());
    *out = SUCCEEDED(result) ? GetAccntOnlyTarget(GetNumAccntOnlyTargets() - 1) : nullptr;
    return result;
}

HRESULT TransactionLines::InsertMETarget(int32_t row, RowsFunctor except) {
    return Insert(EntityRows(), row, 1, except);
}
HRESULT TransactionLines::DeleteMETarget(int32_t row, int32_t count, RowsFunctor except) {
    return Delete(EntityRows(), row, count, except);
}
HRESULT TransactionLines::ForceRemoveMETargets() {
    return GetNumMETargets() ? DeleteMETarget(0, GetNumMETargets()) : kOk;
}

// Goes from the bottom up, so a deletion does not shift the rows still to be visited. The result
// counts only blanks that had content below them: content, blank, content, blank loses two lines
// but returns 1.
int32_t TransactionLines::DropBlanks(Rows (TransactionLines::*rowsOf)()) {
    int32_t inTheMiddle = 0;
    bool isBehindContent = false;
    for (int32_t row = (this->*rowsOf)().count - 1; row >= 0; --row) {
        // Fetched anew each time, because the deletion before has changed the count.
        const Rows rows = (this->*rowsOf)();
        if (!Trans().GetTarget(rows.first + row)->IsBlank()) {
            isBehindContent = true;
        } else if (SUCCEEDED(Delete(rows, row, 1, RowsFunctor()))) {
            inTheMiddle += isBehindContent;
        }
    }
    return inTheMiddle;
}
void TransactionLines::DropBlankLines() {
    const int32_t inTheMiddle = DropBlanks(&TransactionLines::ItemRows) +
                                DropBlanks(&TransactionLines::ExpenseRows) +
                                DropBlanks(&TransactionLines::EntityRows);
    // Blanks at the end of a group go silently; listeners hear only of those whose removal moved
    // other lines up.
    if (inTheMiddle) m_blanksRemoved.AdviseAll(inTheMiddle);
}

// Each sale of stock has two lines more: what it cost leaves the stock account and counts as goods sold, for
// the same customer and class. The save finds out how much that is. So has what goes back to its vendor, for
// the value that would be left without any stock.
void TransactionLines::PutCostLines() {
    // Must come first, because the choice of sales below depends on the quantities moved.
    NoteImpliedQuantities(Trans());
    std::vector<const TargType*> sold;
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        const TargType* line = Trans().GetTarget(FirstItemIndex() + row);
        if (HasCostLines(StockRoleOf(*line), MovedQuantity(*line), line->GetAmount())) sold.push_back(line);
    }
    const int32_t first = FirstItemIndex() + GetItemTargetCount() + Trans().GetNumMETargs();
    int32_t there = 0;
    // Cost lines follow the entities without a gap, so the first ordinary line ends them. Their
    // wrappers are let go since the lines are about to be reused for possibly different sales.
    for (const TargType* line = Trans().GetTarget(first); line && line->GetLineKind() != kLineOrdinary;
         line = Trans().GetTarget(first + ++there)) {
        if (line->GetTarget()) line->GetTarget()->LetGo();
    }
    const int32_t wanted = 2 * int32_t(sold.size());
    // Lines already there are kept and only the difference is deleted or inserted, so that they
    // keep their record numbers. With 2 there and 4 wanted, two are inserted at first + 2.
    if (there > wanted) Trans().DeleteTargs(first + wanted, there - wanted);
    if (there < wanted) Trans().InsertTargs(first + there, wanted - there);
    for (int32_t n = 0; n < wanted; ++n) {
        // Lines go in pairs, stock before cost: n = 2 and n = 3 both belong to sold[1], and the
        // odd one is the cost.
        const TargType& sale = *sold[size_t(n) / 2];
        const CItem& item = sale.GetItem();
        TargType& line = *Trans().GetTarget(first + n);
        // A recorded cost stays where it was posted, like the income of its sale, until somebody chooses the
        // item again.
        const auto* target = static_cast<const CItemTarget*>(sale.GetTarget());
        // Has to be worked out before SetLineKind and SetItem below, which overwrite the very
        // values it compares.
        const bool isRecorded = line.GetRecNum() && line.GetLineKind() == kLineCost &&
                                line.GetItem() == item && !(target && target->m_formerItems.Find(item));
        // What a sale was taken to cost stays with it, until it is typed anew.
        if (!(line.GetItem() == item) || !line.GetRecNum() || !sale.GetRecNum()) {
            line.SetHomeAmount(BalType_ZERO_DOLLAR);
            line.SetEnteredPrice(refBalEmptyQty());
        }
        line.SetLineKind(n % 2 ? kLineCost : kLineStock);
        line.SetItem(item);
        if (!isRecorded) line.SetAccnt(n % 2 ? item.GetCogsAccnt() : item.GetInvAccnt());
        line.SetName(sale.GetName());
        line.SetClass(sale.GetClass());
    }
}

// --- What follows from a change ---

void TransactionLines::LineChanged(CTarget& line, std::string_view getter) {
    m_linesVersion = ++s_lastVersion;
    // A new transaction does not count as modified while the changed line is still blank.
    if (m_edit->t->GetMaster()->GetRecNum() || !line.IsBlank()) SetModified();
    m_fieldChanged.AdviseAll(&line);
    if (getter == "GetItem") m_itemChanged.AdviseAll(&line);
    // These two can alter the tax without altering the amount of the line, so they recompute but
    // do not announce a new amount.
    if (getter == "GetSalesTaxCode" || getter == "GetCustFldDataAt") AmountsChanged();
    if (getter != "GetAmount") return;
    m_amountChanged.AdviseAll(&line);
    AmountsChanged();
}

void TransactionLines::LinesHaveChanged() {
    m_linesVersion = ++s_lastVersion;
    // Sum lines have to be worked out again by the next ShowSums.
    m_areSumsShown = false;
}

void TransactionLines::ForgetFormerItems() {
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        // Reads the wrapper directly instead of through GetTarget, which would make one for each
        // line just to clear nothing.
        CTarget* line = Trans().GetTarget(FirstItemIndex() + row)->GetTarget();
        if (line) static_cast<CItemTarget*>(line)->ForgetFormerItems();
    }
}

// While at least one LinesEdit lives, recomputing is only noted. They may be nested: the last to
// go does the work once, and only if an amount changed meanwhile. A null pointer is accepted and
// does nothing.
LinesEdit::LinesEdit(TransactionLines* lines) : m_lines(lines) {
    if (m_lines) ++m_lines->m_openEdits;
}
LinesEdit::~LinesEdit() {
    if (m_lines && --m_lines->m_openEdits == 0 && m_lines->m_haveAmountsChanged) m_lines->AmountsChanged();
}

// The order matters: tax is figured on the taxable total from RecomputeLines, and SumUp must see
// the finished tax lines. Calls that arrive while the items are being recomputed return at once,
// otherwise each new amount would start the whole thing again.
void TransactionLines::AmountsChanged() {
    if (m_isRecomputing) return;
    m_haveAmountsChanged = m_openEdits > 0;
    if (m_haveAmountsChanged) return;
    FitTaxLines();
    SalesTaxLines(*this).Recompute(RecomputeLines());
    SumUp();
}

// Whoever shows a line hears of its new amount.
BalType TransactionLines::RecomputeLines() {
    m_isRecomputing = true;
    InvRecalcType pass(true, false, false, false);
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        TargType* line = Trans().GetTarget(FirstItemIndex() + row);
        // Called for its effect: it makes sure that a line whose amount depends on others has its
        // wrapper before the pass gives it a new amount.
        if (line->GetEnteredPrice().IsPercent() || line->IsSum()) GetItemTarget(row);
        pass.AddTarg(&Trans(), line, FirstItemIndex() + row);
    }
    m_isRecomputing = false;
    m_areSumsShown = true;
    BalType taxable = pass.document[kTaxableTotal];
    // The pass covers items only, so taxable expenses are added here.
    for (int32_t index = 1; index < FirstItemIndex(); ++index) {
        const TargType& expense = *Trans().GetTarget(index);
        if (expense.GetIsTaxable()) taxable = taxable + expense.GetNetAmount();
    }
    return taxable;
}

// Nothing else may change by looking at it: also percentages stand as they were stored.
void TransactionLines::ShowSums() const {
    if (m_areSumsShown || m_isRecomputing) return;
    // Set before the pass, so that a call coming back here during it returns at once.
    m_areSumsShown = true;
    InvRecalcType pass(true, false, true, true);
    pass.keepsPercentages = true;
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        TargType* line = Trans().GetTarget(FirstItemIndex() + row);
        pass.AddTarg(&Trans(), line, FirstItemIndex() + row);
        // Only sum lines are written; the pass goes through the others just to build up the
        // totals.
        if (line->IsSum()) line->SetNetAmount(pass.GetLineAmount());
    }
}

void TransactionLines::TakeUpPrices() {
    // Holds back the recompute until every line has its price, so it happens once instead of per
    // line.
    const LinesEdit edit(this);
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) GetItemTarget(row)->FollowPrice();
}

void TransactionLines::KeepAgreedPrices(const CCurrency& currency) {
    const int32_t name = Source().GetName().GetRecNum();
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        TargType& line = *Trans().GetTarget(FirstItemIndex() + row);
        line.SetHomeWorth(refBalEmptyDollar());
        line.SetAgreedPrice({name, currency.GetRecNum(), line.GetUnit().GetRecNum(), line.GetEnteredPrice()});
    }
}

bool TransactionLines::LeaveOutBilledCosts() {
    const int32_t before = GetItemTargetCount();
    bool isBelowCost = false;
    for (int32_t row = 0; row < GetItemTargetCount();) {
        const TargType& line = *Trans().GetTarget(FirstItemIndex() + row);
        // A markup goes only if a cost stands somewhere above it and no other markup has used that
        // cost up. From cost, cost, markup, item, markup the first three are removed and the last
        // markup stays.
        const bool isMarkup = isBelowCost && IsMarkup(line);
        isBelowCost = line.IsCostOnSale() || (isBelowCost && !isMarkup);
        // After a deletion the next line moves up into the same row, so the row advances only when
        // the line stays.
        line.IsCostOnSale() || isMarkup ? void(DeleteTargetsAt(row, 1)) : void(++row);
    }
    return GetItemTargetCount() < before;
}

void TransactionLines::BringUpToDate() {
    if (!HasItemTable() || OnlyMovesItems()) return;
    constexpr int32_t kCostsLeftOut = 960;
    const LinesEdit edit(this);
    // They were bought once. What a customer got back for them, he gets with each copy of his credit memo.
    const bool charges = SellsItems() && GetLineSign() < 0;
    if (charges && LeaveOutBilledCosts()) new DelayedWarnMsg(kCostsLeftOut);
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        if (CItemTarget& line = *GetItemTarget(row); line.GetItem().IsValid()) line.TakeUpAccount();
    }
    SalesTaxLines(*this).Renew();
}

HRESULT TransactionLines::Recalculate() {
    if (HRESULT may = MayChange(); FAILED(may)) return may;
    const bool followed = GetIsAutoCalculateAmount();
    // SumUp leaves a typed amount alone, so following is switched on for this one run and then put
    // back as it was.
    SetIsAutoCalculateAmount(true);
    AmountsChanged();
    SetIsAutoCalculateAmount(followed);
    return kOk;
}

// Says false for transactions that always follow their lines, because there the bit has no say;
// SumUp tests both.
bool TransactionLines::GetIsAutoCalculateAmount() const {
    return !AlwaysFollowsLines() && (m_edit->bits.word1 & TEditBits::kAmountFollowsLines) != 0;
}
HRESULT TransactionLines::SetIsAutoCalculateAmount(bool follows, CBFunctor0) {
    constexpr uint32_t kBit = TEditBits::kAmountFollowsLines;
    m_edit->bits.word1 = follows ? m_edit->bits.word1 | kBit : m_edit->bits.word1 & ~kBit;
    return kOk;
}

// Whoever hears of the new amount may take it for a typed one, after which it would follow no more.
void TransactionLines::SumUp() {
    if (!AlwaysFollowsLines() && !GetIsAutoCalculateAmount()) return;
    BalType sum = BalType_ZERO_DOLLAR;
    bool hasFigure = false;
    for (int32_t index = 1; const TargType* line = Trans().GetTarget(index); ++index) {
        sum = sum + line->GetForeignAmount();
        hasFigure |= line->GetForeignAmount().HasFigure();
    }
    // The source balances the lines: 70 and 30 give -100. If no line has a figure the amount
    // becomes empty rather than zero, except where it always follows.
    const BalType amount = hasFigure || AlwaysFollowsLines() ? -sum : refBalEmptyDollar();
    // Stopping at an equal value keeps listeners from being told of a change that is none.
    if (IsSameValue(Source().GetForeignAmount(), amount)) return;
    Source().SetAllAmounts(amount);
    if (Trans().GetMaster()->GetExchangeRate() != 1.0f)
        RecomputeHomeAmounts();  // each line was rounded by itself
    Tell("GetAmount");
    if (!AlwaysFollowsLines()) SetIsAutoCalculateAmount(true);
}

const TargType* TransactionLines::FindStored(const CTarget& line) const {
    return FindLine(m_edit->oldT, line.GetRecNum());
}

// --- Sums ---

namespace {

BalType SumOf(const TransTag& trans, int32_t first, int32_t count) {
    BalType sum = BalType_ZERO_DOLLAR;
    for (int32_t index = first; index < first + count; ++index) {
        sum = sum + trans.GetTarget(index)->GetForeignAmount();
    }
    return sum;
}

}  // namespace

BalType TransactionLines::GetItemTotal() const {
    return SumOf(Trans(), FirstItemIndex(), GetItemTargetCount());
}
BalType TransactionLines::GetAccntOnlyTotal() const {
    return SumOf(Trans(), 1, GetNumAccntOnlyTargets());
}
BalType TransactionLines::GetMETotal() const {
    return SumOf(Trans(), FirstEntityIndex(), GetNumMETargets());
}

// --- Groups ---

void TransactionLines::FillGroup(CItemTarget& first) {
    if (first.GetItem().GetType() != kItemGroup) return;
    const std::vector<CItem::Member> members = first.GetItem().GetMembers();
    // The members and one end line go directly below the first line: three members of a group at
    // row 4 take rows 5 to 7 and the end row 8. If the insertion is refused, the first line stays
    // alone.
    const int32_t row = GetTargetRow(&first) + 1;
    if (FAILED(Insert(ItemRows(), row, int32_t(members.size()) + 1, RowsFunctor()))) return;
    for (size_t n = 0; n < members.size(); ++n)
        GetItemTarget(row + int32_t(n))->SetItem(CItem(members[n].item));
    GetItemTarget(row + int32_t(members.size()))->SetItem(CItem::GetGroupEnd());
    ScaleGroup(first);
}

// Must run while the first line still holds the group item, or its length comes out as 1 and
// nothing is removed. It uses Delete directly because DeleteTargetsAt would refuse an end line
// without its first line.
void TransactionLines::EmptyGroup(CItemTarget& first) {
    const int32_t row = GetTargetRow(&first), together = GetNumTargetsToDelete(row);
    if (together > 1) Delete(ItemRows(), row + 1, together - 1, RowsFunctor());
}

// Two sets of a group have twice of each member.
void TransactionLines::ScaleGroup(CItemTarget& first) {
    if (first.GetItem().GetType() != kItemGroup) return;
    BalType sets = first.GetQuantity();
    first.ConvertEmptyQuantity(sets);
    const int32_t row = GetTargetRow(&first), end = row + GetNumTargetsToDelete(row);
    const std::vector<CItem::Member> members = first.GetItem().GetMembers();
    auto member = members.begin();
    for (int32_t n = row + 1; n < end; ++n) {
        CItemTarget* line = GetItemTarget(n);
        auto isOf = [line](const CItem::Member& each) { return each.item == line->GetItem().GetRecNum(); };
        // The search goes on behind the last match, so an item that occurs twice in the group gets
        // each of its quantities in turn. Order counts: with members A, B, C and lines B, A, the
        // line B matches, but A is then sought from C onwards and keeps its quantity.
        auto found = std::find_if(member, members.end(), isOf);
        if (found == members.end()) continue;  // the user has put another line there
        line->SetQuantity(BalMultiplyQnty(found->quantity, sets));
        member = found + 1;
    }
}

// The nearest group start or end above the line decides. The end line itself therefore counts as
// inside, the first line does not count by itself, and a line that is not among the items gives
// false.
bool TransactionLines::IsInGroup(const CItemTarget& line) const {
    for (int32_t row = GetTargetRow(&line) - 1; row >= 0; --row) {
        const ItemTypeType type = GetItemTarget(row)->GetItem().GetType();
        if (type == kItemGroup || type == kItemGroupEnd) return type == kItemGroup;
    }
    return false;
}
