/*
 * Decides what a transaction line does to its item's stock and by what quantity. The marks pick a
 * role first, and the overload for lines then drops it when the line brings no quantity or value
 * that counts. NoteImpliedQuantities has to run before lines without a quantity are judged, since
 * MovedQuantity falls back on its note.
 */
#include "host/books/postingkernel/stockroles.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"

StockRole StockRoleOf(const StockLineMarks& marks) {
    // Builds come first because only there a source line moves stock; the next test drops it
    // everywhere else.
    if (marks.view == TVIEW_BUILDASSEMBLY) return marks.isSource ? StockRole::kBuilt : StockRole::kUsed;
    if (marks.isSource) return StockRole::kNone;
    if (marks.view == TVIEW_INVENTORYTRANSFER) return StockRole::kMoved;
    if (marks.view == TVIEW_ITEMADJ)
        return marks.isValueAdjustment ? StockRole::kRevalued : StockRole::kCounted;
    if (marks.isPurchase && marks.isValueAdjustment) return StockRole::kRevalued;  // by landed cost
    return marks.isSale ? StockRole::kSold : marks.isPurchase ? StockRole::kBought : StockRole::kNone;
}

StockRole StockRoleOf(const TargType& line) {
    const MasterType& master = line.GetMaster();
    if (line.GetLineKind() != kLineOrdinary || !master.Posts() || !line.GetItem().IsInventoryOrAssembly())
        return StockRole::kNone;
    const StockRole role = StockRoleOf(
        {master.GetView(), line.GetIsSource(), line.GetIsSale(), line.GetIsPurchase(), line.GetIsValAdj()});
    // For these two an amount alone is enough: a landed cost of 50.00 without a quantity keeps its
    // role, a count of 0 doesn't.
    const bool bringsValue = role == StockRole::kBought || role == StockRole::kRevalued;
    const bool moves = IsNonZero(MovedQuantity(line)) || (bringsValue && IsNonZero(line.GetAmount()));
    return moves ? role : StockRole::kNone;
}

bool IsTakenInPayment(const TargType& line) {
    return line.GetIsSale() && line.GetIsValAdj();
}

bool HasCostLines(StockRole role, const BalType& quantity, const BalType& amount) {
    return role == StockRole::kSold || role == StockRole::kRevalued ||
           (role == StockRole::kBought && (!IsGTZero(quantity) || amount.IsNegative()));
}

namespace {

BalType ImpliedQuantityOf(const TargType& line) {
    const BalType& amount = line.GetForeignAmount();
    const bool isVoid = line.GetCleared() == kCleared && IsZero(amount);
    const bool isOneUnit = line.GetIsSale() ? !isVoid : line.GetIsPurchase() && IsNonZero(amount);
    if (!isOneUnit || line.GetQuantity().HasFigure() || !line.GetItem().IsInventoryOrAssembly())
        return refBalEmptyQty();
    // Amounts that go out are negative: a sale of -20.00 implies -1, a purchase of 20.00 implies
    // +1. Without an amount the view decides, and only a credit memo brings the unit back.
    const bool goesOut = IsZero(amount) ? line.GetMaster().GetView() != TVIEW_CREDMEMO : amount.IsNegative();
    return goesOut ? -BalType_ONE_QUANTITY : BalType_ONE_QUANTITY;
}

}  // namespace

void NoteImpliedQuantities(const TransTag& trans) {
    // Lines that imply nothing are set too, which clears an older note.
    for (int32_t n = 1; TargType* line = trans.GetTarget(n); ++n)
        line->SetImpliedQuantity(ImpliedQuantityOf(*line));
}

BalType MovedQuantity(const TargType& line) {
    const BalType& quantity = line.GetQuantity().HasFigure() ? line.GetQuantity() : line.GetImpliedQuantity();
    return BalType(kBalQuantity, quantity.Figure());
}
