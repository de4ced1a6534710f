/*
 * Works out the sales tax owed for each tax item and agency in two passes over one tally. The
 * first adds up the posted lines of the tax account. Where tax is owed only on payment, the second
 * takes off again the share that invoices, credit memos, bills and the like still have open. Both
 * passes hand over rows that begin with the same three columns, from which the tally finds its
 * key. Amounts stay as the ledger has them and change sign only on the way out.
 */
#include "host/books/postingkernel/salestaxdue.h"

#include <map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/discountedtaxes.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/salesprefs.h"

using namespace KxEnumerations;

namespace {

bool IsVendor(const CName& name) {
    return name.IsValid() && name.GetType() == kNameVendor;
}

// Each row of its queries begins with a line's item, its name, and the name on the other side.
class Sums {
  public:
    void Add(const Sql& row, const BalType& amount) {
        BalType& sum = m_sums[{int32_t(row.Int(0)), AgencyOf(row)}];
        sum = sum + amount;
    }
    std::vector<SalesTaxDue> GetDue() const {
        std::vector<SalesTaxDue> rows;
        for (const auto& [of, sum] : m_sums) {
            // Tax that is owed stands as a negative amount, so a sum of -80 comes out as 80 due.
            if (IsNonZero(sum)) rows.push_back({of.first, of.second, -sum});
        }
        return rows;
    }

  private:
    // Never the customer, who stands on a tax that was entered as a line of his sale.
    static int32_t AgencyOf(const Sql& row) {
        const CItem item(int32_t(row.Int(0)));
        // The first vendor wins: the one on the line itself, then the preferred vendor of the tax
        // item, last the name on the other side. Without one the agency is 0.
        for (const CName& name :
             {CName(int32_t(row.Int(1))), item.GetPrefVendor(), CName(int32_t(row.Int(2)))}) {
            if (IsVendor(name)) return name.GetRecNum();
        }
        return 0;
    }

    std::map<std::pair<int32_t, int32_t>, BalType> m_sums;
};

void AddAllLines(Sums& sums, const CAccnt& payable, DateType32 through) {
    Sql row(
        "SELECT item, name, CASE WHEN name IS NULL THEN (SELECT other.name FROM line other WHERE "
        "other.master = line.master AND other.place = (line.place = 0)) END, sum(amount) FROM line "
        "WHERE account = ? AND posted AND (date <= ? OR (view IN (?, ?, ?) AND NOT isTransTax)) GROUP BY 1, "
        "2, 3");
    row.With(payable.GetRecNum(), through.AsULong(), TVIEW_CHECK, TVIEW_GENJRNL, TVIEW_SALESTAXPMT);
    while (row.Next()) sums.Add(row, row.Balance(3));
}

// Of a credit memo it is the share that the customer hasn't used yet.
void TakeOffUnpaidShare(Sums& sums, const CAccnt& payable, uint32_t owed, DateType32 through) {
    // CROSS JOIN and the plus before tax.account keep SQLite from starting with the whole tax
    // account: it begins at the one source line and looks only at the lines of that transaction.
    Sql row(
        "SELECT tax.item, tax.name, source.name, tax.amount FROM line source "
        "CROSS JOIN line tax ON tax.master = source.master WHERE source.id = ? AND source.place = 0 "
        "AND source.date <= ? AND source.view IN (?, ?, ?, ?, ?) AND +tax.account = ? AND tax.item IS NOT "
        "NULL");
    row.With(owed, through.AsULong(), TVIEW_INVOICE, TVIEW_CREDMEMO, TVIEW_BILL, TVIEW_ITEMRECEIPT,
             TVIEW_BILLREFUND, payable.GetRecNum());
    BalType open, total;
    while (row.Next()) {
        // Balances are looked up at the first tax line only; a debt without tax never needs them.
        if (!total.HasFigure()) {
            const TargType source(owed, kFeatureLookOnly);
            open = OpenTargetBalanceOn(source, through);
            total = TotalBeforePayments(source);
        }
        const BalType tax = row.Balance(3);
        // With a tax of -8 on a total of 108 of which 54 is open, the paid share is -4, so +4 is
        // added. Together with the -8 of the first pass that leaves -4, or 4 due.
        if (IsNonZero(open)) sums.Add(row, BalScale(tax, total - open, total) - tax);
    }
}

void TakeOffUnpaidShares(Sums& sums, const CAccnt& payable, DateType32 through) {
    CAccnt account;
    EdListViewIter debts(GetAccntListPtr(), kAccntsReceivableAndPayable + 1, kWithHidden);
    for (bool more = debts.First(account); more; more = debts.Next(account)) {
        for (const uint32_t owed : LinesToSettleAfter(account, through))
            TakeOffUnpaidShare(sums, payable, owed, through);
    }
}

}  // namespace

bool IsTaxOwedWhenPaid() {
    constexpr int32_t kOwedWhenPaid = 0;
    return SalesPrefs().GetTaxAppMeth() == kOwedWhenPaid;
}

std::vector<SalesTaxDue> GetSalesTaxDue(DateType32 through) {
    const CAccnt payable(kSpecialSalesTax, kOnlyLook, 0, kFeatureOrdinary);
    if (payable.IsNotValid()) return {};
    // Both passes must see the same state. Otherwise an invoice stored between them would have its
    // unpaid share taken off though its tax was never added.
    const ReadSnapshot snapshot;
    Sums sums;
    AddAllLines(sums, payable, through);
    if (IsTaxOwedWhenPaid()) TakeOffUnpaidShares(sums, payable, through);
    return sums.GetDue();
}
