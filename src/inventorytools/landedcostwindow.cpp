/*
 * Lets the user choose shipping bills and turns their sum into shares for the stock lines of a
 * bill. SpreadLandedCost leads the way: it looks for obstacles, runs ShippingBillsWindow, and
 * sends the resulting description as text with a command rather than changing the bill here.
 * Afterwards it compares the version of the bill's lines to see whether the command took effect,
 * and only then offers the new item costs. The window keeps its own copy of the rows and a running
 * total, which must change together.
 */
#include "src/inventorytools/landedcostwindow.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/datapostings/landedcostmap.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/module.h"
#include "src/inventorytools/landedcostdescription.h"
#include "src/inventorytools/landedcostutil.h"

namespace {

constexpr int16_t kLayout = 31200, kGoods = 1, kTotal = 2, kTickColumn = 0, kAmountColumn = 5;
constexpr int16_t kTexts = 31200;
// kFine has to stay zero, because SpreadLandedCost tests the result of FindObstacle as a
// condition. The other values are passed on as entries of the text list.
enum Text : int16_t {
    kFine = 0,
    kNoAccount,
    kNoStock,
    kNothingLeft,
    kNothingTicked,
    kMoreThanLeft,
    kSaveFirst,
    kIncludesTax,
    kBillIsGone,
    kBillOfAdjustmentIsGone,
};

void Warn(Text text) {
    WarnMsgO(0, KX_HERE, GetTabrixInstance(), kTexts, text);
}

// --- The shares of the lines ---

using Weights = std::map<int32_t, BalType>;  // by row

// What the vendor asks for the goods, whatever was spread over them before.
Weights StockLinesOf(const CBill& bill) {
    Weights lines;
    for (int32_t row = 0; const CItemTarget* line = bill.GetItemTarget(row); ++row) {
        // A line of 100 that already carries 10 of landed cost stands at 110 but still weighs 100,
        // so spreading again doesn't favour lines that were raised earlier.
        const BalType amount = line->GetAmount() - line->GetLandedCostExpenses();
        // Only amounts above zero are kept, so the sum that SharesOf divides by is above zero
        // whenever there is a line at all.
        if (line->GetItem().IsInventoryOrAssembly() && IsGTZero(amount)) lines[row] = amount;
    }
    return lines;
}

// Each is rounded, and the last line gets the rest, which is never less than nothing.
std::vector<LandedCostDescription::Share> SharesOf(const CBill& bill, const BalType& sum) {
    const Weights lines = StockLinesOf(bill);
    BalType whole = BalType_ZERO_DOLLAR, rest = sum;
    for (const auto& [row, amount] : lines) whole = whole + amount;
    std::vector<LandedCostDescription::Share> shares;
    for (const auto& [row, amount] : lines) {
        const bool isLast = shares.size() + 1 == lines.size();
        // With rounding to cents, 10.00 over three equal lines gives 3.33, 3.33 and, as the rest,
        // 3.34. The minimum keeps shares that were rounded up from using more than is left.
        const BalType share = isLast ? rest : std::min(rest, BalScale(sum, amount, whole));
        shares.push_back({row, share, bill.GetItemTarget(row)->GetItem().GetQualifiedName()});
        rest = rest - share;
    }
    return shares;
}

// --- The window ---

class ShippingBillsWindow : SmallWindow<ShippingBillsWindow> {
    // The base is private and so are the handlers it calls, hence the friend declaration.
    friend class SmallWindow<ShippingBillsWindow>;

  public:
    explicit ShippingBillsWindow(const CBill& bill) : m_bill(bill) {
        for (int32_t recNum : DMInventoryLandedcostMap::ShippingBills()) {
            const BalType left = bill.LeftOfShippingBill(recNum);
            // The bill can't be a source of its own landed cost, and a shipping bill that is used
            // up has nothing to offer. If no row remains, IsEmpty tells the caller not to open the
            // window.
            if (uint32_t(recNum) == bill.GetRecNum() || !IsGTZero(left)) continue;
            const TargType source(uint32_t(recNum), kFeatureLookOnly);
            m_rows.push_back({0, source.GetDate(), source.GetName().GetQualifiedName(), source.GetDocument(),
                              left, refBalEmptyDollar(), recNum});
        }
    }

    bool IsEmpty() const { return m_rows.empty(); }

    std::optional<LandedCostDescription> Run() {
        // Starts as Cancel, so a window that ends without setting a button yields no description.
        int16_t button = kObjCancel;
        FormWinCreate(
            GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
            {{kGoods, FieldEntry::Table(0, &RowsProcedure)}, {kTotal, kFieldAmountShown, &m_total}});
        if (button != kObjOk) return std::nullopt;
        // The total is converted from home currency to the bill's currency before it is split, so
        // rounding happens in the currency of the lines. The amounts per shipping bill below go
        // into the description unconverted.
        LandedCostDescription chosen{SharesOf(m_bill, m_bill.GetCurrencyHelper()->FromHome(m_total)), {}};
        for (const Row& row : m_rows) {
            if (row.isTicked)
                chosen.shippingBills.push_back({row.recNum, row.spread, "", row.vendor, row.number});
        }
        return chosen;
    }

  private:
    // `left` is the upper limit for `spread`, and a row is ticked exactly when its `spread` is
    // above zero; TakeUp restores this after each change.
    struct Row {
        uint8_t isTicked = 0;
        DateType32 date;
        Util::TString vendor, number;
        BalType left = refBalEmptyDollar(), spread = refBalEmptyDollar();
        int32_t recNum = 0;
    };
    // The order is fixed by kTickColumn and kAmountColumn, which are positions in this list: 0 for
    // the tick and 5 for the amount.
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isTicked>}, {kFieldDateShown, &CellAt<&Row::date>},
                {kFieldTextShown, &CellAt<&Row::vendor>},     {kFieldTextShown, &CellAt<&Row::number>},
                {kFieldAmountShown, &CellAt<&Row::left>},     {kFieldAmount, &CellAt<&Row::spread>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }

    // Steps in only when OK is clicked with a total that isn't above zero; for everything else 0
    // is returned.
    int64_t Answer(FormWinTag*, FormEventType event, int16_t object) {
        if (event != kFormObjClick || object != kObjOk || IsGTZero(m_total)) return 0;
        Warn(kNothingTicked);
        return kClickHandled;
    }

    // The meaning of `w` and `l` depends on the message: cell information and the typed value when
    // validating, row and column after a change. The validation result is negated because a
    // nonzero answer rejects the input.
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        Row* current = static_cast<Row*>(table->rowBuffer);
        if (message == kTableValidateCell)
            return !IsLeft(*reinterpret_cast<PopValidateInfo*>(w), *current, reinterpret_cast<void*>(l));
        if (message == kTableCellChanged && size_t(w) < m_rows.size()) TakeUp(table, size_t(w), int16_t(l));
        return 0;
    }

    static bool IsLeft(const PopValidateInfo& cell, const Row& row, const void* typed) {
        const auto* amount = static_cast<const BalType*>(typed);
        // The column is tested first, since `typed` points to an amount only in the amount column.
        // With 80 left, anything from 0 to 80 is accepted.
        if (cell.column != kAmountColumn || (!amount->IsNegative() && *amount <= row.left)) return true;
        if (cell.mayShowMessages) Warn(kMoreThanLeft);
        return false;
    }

    // A tick takes all that is left, and an amount ticks its row.
    void TakeUp(TevraTableTag* table, size_t place, int16_t column) {
        // The row buffer already holds the new input, while m_rows still has the state before it.
        Row& row = *static_cast<Row*>(table->rowBuffer);
        if (column == kTickColumn) row.spread = row.isTicked ? row.left : refBalEmptyDollar();
        // Derived from the amount and not from the click, so typing 0 takes the tick away again.
        row.isTicked = IsGTZero(row.spread);
        // Must run before the row is stored, as it needs the old amount: with a total of 50,
        // changing a row from 20 to 30 gives 50 - 20 + 30 = 60.
        m_total = m_total - m_rows[place].spread + row.spread;
        m_rows[place] = row;
        for (int16_t changed : {kTickColumn, kAmountColumn})
            TableRefreshCell(table, int64_t(place), TableGetColumnPosition(table, changed));
        FormWinRefreshObj(FormWinGetHandleFromTable(table), kTotal);
    }

    // Held by reference, so the bill has to outlive the window.
    const CBill& m_bill;
    std::vector<Row> m_rows;
    BalType m_total = BalType_ZERO_DOLLAR;
};

// One of the bills that adjust it still has the freight of a bill that is gone.
bool HasLostAdjustment(const CBill& bill) {
    // Starts from the lines of this bill and finds the transactions whose lines link to them as
    // landed cost. DISTINCT has each such transaction checked once, however many lines it adjusts.
    Sql adjustment(
        "SELECT DISTINCT line.master FROM line goods JOIN line ON line.linkedLine = goods.id AND "
        "line.linkedLine > 0 WHERE goods.master = ? AND line.linkType = ?");
    for (adjustment.With(bill.GetRecNum(), kLinkLandedCost); adjustment.Next();) {
        if (DMInventoryLandedcostMap::HasLostShippingBill(int32_t(adjustment.Int(0)))) return true;
    }
    return false;
}

// Returns the first obstacle that applies, so the order decides which message the user sees.
Text FindObstacle(const CBill& bill, bool isClosed) {
    if (CLandedCostLauncher::GetPreferredAccount().IsNotValid()) return kNoAccount;
    if (StockLinesOf(bill).empty()) return kNoStock;
    if (bill.UsesTaxTargets() && bill.GetAmountsIncludeTax()) return kIncludesTax;
    if (bill.HasLostShippingBill()) return kBillIsGone;
    if (HasLostAdjustment(bill)) return kBillOfAdjustmentIsGone;
    // A closed period calls for a stored bill: one without a record number, or with unsaved
    // changes, has to be saved first.
    return isClosed && (!bill.GetRecNum() || bill.HasChanged()) ? kSaveFirst : kFine;
}

}  // namespace

void SpreadLandedCost(CBill& bill) {
    CLandedCostUtil landed;
    // The message is shown for its own sake; the result is dropped, because an adjusting bill
    // never gets landed cost of its own here.
    if (bill.IsLandedCostCalculatedForCAP()) return void(landed.CheckAndDisplayMessageforCAP(landed.kEdit));
    const bool isClosed = landed.IsBillInClosedPeriod(&bill);
    if (const Text obstacle = FindObstacle(bill, isClosed)) return Warn(obstacle);
    if (isClosed && !landed.HasBillPermissions(true)) return;
    ShippingBillsWindow window(bill);
    if (window.IsEmpty()) return Warn(kNothingLeft);
    const std::optional<LandedCostDescription> description = window.Run();
    if (!description) return;

    // Has to be read before the command runs, as an unchanged version afterwards means that the
    // lines were left alone.
    const uint64_t before = bill.GetLinesVersion();
    CArguments arguments;
    arguments.PutString("BillParams", description->AsText());
    ExecuteCommand(CCommandAndArgs("kxw:bill", arguments));
    // For a closed period the bill itself stays as it was, so there are no new costs to offer from
    // it.
    if (isClosed || bill.GetLinesVersion() == before || !bill.IsLandedCostCalculated()) return;
    CLandedCostUtil::LandedCosts costs;
    for (const LandedCostDescription::Share& share : description->shares) costs[share.row] = share.expense;
    landed.OfferNewCosts(&bill, costs);
}
