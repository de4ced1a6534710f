/*
 * Turns a transaction into finished pages and then prints them. PrintSlip passes the edit to
 * BillPages, whose Build picks the lines by their position in the transaction, makes a page from
 * each group and drops the empty ones. Taxes and the grand total are added last, because they
 * belong on whichever page remains at the end. BillPages only reads the transaction, through
 * references, so the edit has to outlive it. The two functions at the end check the kind of
 * transaction and then share PrintSlip.
 */
#include "src/payables/billprint.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/pageoutput/slips.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/documents/postingmodel/transaction.h"
#include "src/printing/papertexts.h"

namespace {

// All amounts are in the bill's currency, and as its window shows them.
class BillPages {
  public:
    // Target 0 is taken without a test, so the transaction must have one. It supplies the
    // currency, number, memo and total.
    BillPages(const TEditTag& edit, bool withoutLandedCost)
        : m_edit(edit), m_bill(*edit.t), m_source(*edit.t->GetTarget(0)), m_isPlain(withoutLandedCost) {}

    std::vector<PaperSlip> Build() const {
        // The targets lie in a fixed order: the source at 0, then expenses, items and intercompany
        // lines. With 2 expenses and 3 items, expenses are 1 to 2, items 3 to 5 and intercompany
        // lines begin at 6. Items are still printed first.
        const int32_t expenses = m_bill.GetNumExpenseTargs(), items = m_bill.GetNumItemTargs();
        std::vector<PaperSlip> pages;
        for (const PaperSlip& page : {Items(Lines(1 + expenses, items)), Expenses(Lines(1, expenses), false),
                                      Expenses(Lines(1 + expenses + items, m_bill.GetNumMETargs()), true)}) {
            if (!page.table.rows.empty()) pages.push_back(page);
        }
        // Without any lines an empty expense page is made, because the taxes and total need a page
        // and PrintSlip takes the first one.
        if (pages.empty()) pages.push_back(Expenses({}, false));
        AddTaxes(pages.back().table);
        // The source amounts of bills and credits have opposite signs; BalAbs gives both a
        // positive total.
        if (ShowsCosts())
            pages.back().table.totals.push_back(
                {(std::string(Title()) + " Total").c_str(),
                 GrandMoney(BalAbs(m_source.GetForeignAmount()), m_source.GetCurrency()), true});
        return pages;
    }

  private:
    using LineList = std::vector<const TargType*>;

    bool IsReceipt() const { return m_edit.view == TVIEW_ITEMRECEIPT; }
    bool IsCredit() const { return m_edit.view == TVIEW_BILLREFUND; }
    // False just for an item receipt while enhanced receiving is on. Its pages then carry
    // quantities but no costs, amounts, item total or grand total.
    bool ShowsCosts() const { return !IsReceipt() || !StockPrefs().GetEnhancedInventoryReceiving(); }
    // On a print without landed cost, such an item goes back to its original figures and such an
    // expense is left out.
    bool LosesLandedCost(const TargType& line) const {
        return m_isPlain && IsNonZero(line.GetLandedCostExpenses());
    }
    const char* Title() const { return IsCredit() ? "Credit" : IsReceipt() ? "Item Receipt" : "Bill"; }
    // The lines of a credit are stored with their signs turned, so -40.00 is printed as 40.00.
    BalType Shown(const BalType& value) const { return IsCredit() ? -value : value; }
    Util::TString Money(const BalType& amount) const { return FigureText(amount, m_source.GetCurrency()); }

    LineList Lines(int32_t first, int32_t count) const {
        LineList lines;
        for (int32_t n = first; n < first + count; ++n) {
            // Missing and blank targets are skipped, so the list may be shorter than count.
            if (const TargType* line = m_bill.GetTarget(n); line && !line->IsBlank()) lines.push_back(line);
        }
        return lines;
    }

    void AddTaxes(PaperTable& table) const {
        const char* how = m_bill.GetMaster()->GetAmountsIncludeTax() ? " (included)" : "";
        // Runs from the first tax target until GetTarget gives null, so whatever follows the first
        // tax is treated as tax too.
        for (int32_t n = FindFirstTaxTarg(&m_bill); const TargType* tax = m_bill.GetTarget(n); ++n) {
            if (tax->GetItem().GetIsGroup()) continue;
            table.totals.push_back(
                {Util::TString(tax->GetItem().GetName()) + how, Money(Shown(tax->GetForeignAmount()))});
        }
    }

    PaperSlip Head(const char* heading) const {
        const MasterType& master = *m_bill.GetMaster();
        PaperSlip page;
        page.title = Title();
        page.number = m_source.GetDocument();
        page.heading = heading;
        page.addresseeLabel = "Vendor";
        page.addressee = AddressBlock(m_bill);
        page.identity = {{"Date", DateToString(master.GetDate())}, {"Ref. No.", m_source.GetDocument()}};
        if (m_edit.view == TVIEW_BILL)
            page.terms = {{"Terms", master.GetTerms().GetName()},
                          {"Bill Due", DateToString(m_source.GetDueDate())}};
        page.terms.push_back({"Memo", m_source.GetStrMemo()});
        // Void is set after Paid and replaces it, so a page has one stamp at most.
        if (!IsReceipt() && m_edit.transaction && m_edit.transaction->IsPaid()) page.stamp = "Paid";
        if (CTransaction::IsVoid(m_source)) page.stamp = "Void";
        // The currency is copied into the function because the pages outlive the BillPages object
        // that made them.
        page.table.money = [currency = m_source.GetCurrency()](const BalType& amount) {
            return FigureText(amount, currency);
        };
        page.table.isShaded = KillSwitchHelper::IsFeatureEnabled("BILL_SLIP", "Shading");
        return page;
    }

    static CUnit UnitOf(const TargType& line) {
        // A line without a unit of its own falls back on the base unit of its item's set.
        return line.GetUnit().IsValid() ? line.GetUnit() : CUnit(line.GetItem().GetUnitSet().GetBaseRecNum());
    }

    static Util::TString ClassOf(const TargType& line) {
        return PrefGetPrefHandle()->GetUseClasses() ? Util::TString(line.GetClass().GetName()) : "";
    }

    // A column where no row says anything isn't printed.
    void PrintItemsTableRow(PaperTable& table, const TargType* line, bool showsUnits) const {
        const bool isPlain = LosesLandedCost(*line);
        const BalType amount = Shown(isPlain ? line->GetTargetOriginalAmount() : line->GetNetAmount());
        // The cost isn't passed through Shown. On a credit, a quantity of -3 and an amount of
        // -30.00 are turned to 3 and 30.00, while the cost of 10.00 is right as it stands.
        const BalType cost = isPlain ? line->GetTargetOriginalCost() : line->GetEnteredPrice();
        // The cells must keep the order of the columns set in Items. One that doesn't apply is
        // left empty rather than omitted, or those after it would move to the left.
        table.rows.push_back({line->GetItem().GetQualifiedName(), line->GetStrMemo(),
                              Money2Str(Shown(GetUOMTargQty(line))),
                              showsUnits ? Util::TString(UnitOf(*line).GetAbbv()) : "",
                              ShowsCosts() ? Money2Str(cost, kMoneyRate) : "",
                              ShowsCosts() ? Money(amount) : "", CustomerOf(*line), ClassOf(*line)});
        // A line that sums others counts as zero: 10.00, 20.00 and their sum line of 30.00 add up
        // to 30.00, not 60.00.
        if (ShowsCosts()) table.amounts.push_back(line->IsSum() ? BalType_ZERO_DOLLAR : amount);
    }

    PaperSlip Items(const LineList& lines) const {
        PaperSlip page = Head("Items");
        PaperTable& table = page.table;
        table.columns = {{"Item"},       {"Description"},  {"Qty", true},    {"U/M"},
                         {"Cost", true}, {"Amount", true}, {"Customer:Job"}, {"Class"}};
        // Decided for the whole table: as soon as one line needs its unit, all lines show theirs.
        const bool showsUnits =
            std::ranges::any_of(lines, [](const TargType* line) { return ShowsUnit(*line); });
        for (const TargType* line : lines) PrintItemsTableRow(table, line, showsUnits);
        if (ShowsCosts()) table.totals = {{"Item Total", Money(table.Sum())}};
        return page;
    }

    PaperSlip Expenses(const LineList& lines, bool isIntercompany) const {
        PaperSlip page = Head(isIntercompany ? "Intercompany Transactions" : "Expenses");
        PaperTable& table = page.table;
        table.columns = {{"Account"},
                         {"Memo"},
                         {"Amount", true},
                         {isIntercompany ? "Company" : "Customer:Job"},
                         {"Class"}};
        for (const TargType* line : lines) {
            // If this leaves no rows, Build drops the page.
            if (LosesLandedCost(*line)) continue;
            const BalType amount = Shown(line->GetNetAmount());
            table.amounts.push_back(amount);
            table.rows.push_back({line->GetAccnt().GetQualifiedName(), line->GetStrMemo(), Money(amount),
                                  isIntercompany ? Util::TString(line->GetEntity()) : CustomerOf(*line),
                                  ClassOf(*line)});
        }
        table.totals = {{isIntercompany ? "Intercompany Total" : "Expense Total", Money(table.Sum())}};
        return page;
    }

    Util::TString CustomerOf(const TargType& line) const {
        // A line that bears the vendor's own name has no customer, so the cell stays empty.
        return line.GetName() == m_source.GetName() ? Util::TString() : line.GetName().GetQualifiedName();
    }

    const TEditTag& m_edit;
    const TransTag& m_bill;
    const TargType& m_source;
    const bool m_isPlain;
};

}  // namespace

bool BillPrintSlip::PrintSlip(TEditTag* edit, bool, bool withoutLandedCost) {
    const std::vector<PaperSlip> pages = BillPages(*edit, withoutLandedCost).Build();
    std::string title = pages.front().title.c_str();
    // The job is called, say, Bill 1042, or just Bill when there is no number.
    if (const std::string number = edit->t->GetTarget(0)->GetDocument(); !number.empty())
        title += " " + number;
    // Credits are printed with the form settings of bills; item receipts have their own.
    return PrintSlips(title.c_str(), edit->view == TVIEW_ITEMRECEIPT ? kFormOfItemReceipts : kFormOfBills,
                      [&](SlipJob& job) { job.Print(pages); });
}

bool PrintBillUsingTrans(CTransaction* bill) {
    return bill && bill->GetTViewType() != TVIEW_ITEMRECEIPT && PrintBillforBillTrackerUsingTrans(bill);
}

bool PrintBillforBillTrackerUsingTrans(CTransaction* bill) {
    // A null transaction becomes TVIEW_ANY, which matches none of the three kinds, so the handle
    // isn't asked for.
    const TViewType view = bill ? bill->GetTViewType() : TVIEW_ANY;
    return (view == TVIEW_BILL || view == TVIEW_BILLREFUND || view == TVIEW_ITEMRECEIPT) &&
           BillPrintSlip().PrintSlip(bill->GetTEditHandle(), false, false);
}
