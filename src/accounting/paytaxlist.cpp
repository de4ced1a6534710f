/*
 * Gathers the sales tax owed up to a day into sorted rows, adds them up and groups them by agency.
 * GetTaxPayableList checks the permission, takes the lock kept in the record, then calls
 * PayTaxInit before PayTaxLoadList, because the rows are read for the dueThrough that PayTaxInit
 * sets. GroupTaxItemsByPayee relies on the order the load leaves behind, and its groups refer to
 * the record's rows instead of copying them.
 */
#include "src/accounting/paytaxlist.h"

#include <algorithm>
#include <tuple>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "src/edit/sourceaccount.h"

namespace {

// Rows without a figure are skipped and the sum starts out empty, so a column in which no row has
// one gives an empty total, not zero.
BalType SumOf(const std::vector<CPayTaxTable>& rows, BalType CPayTaxTable::*amount) {
    BalType sum = refBalEmptyDollar();
    for (const CPayTaxTable& row : rows) {
        if ((row.*amount).HasFigure()) sum = sum + row.*amount;
    }
    return sum;
}

DateType32 EndOfLastTaxPeriod() {
    constexpr DateMacro kPeriods[] = {kLastYear, kLastQuarter, kLastMonth};
    const size_t paid = size_t(SalesPrefs().GetTaxCollected());
    DateCritTag period;
    // The preference serves as an index: 1 picks kLastQuarter. Anything past the table, also a
    // negative value that size_t turns into a huge one, falls back to the fiscal year to date.
    period.macro = paid < std::size(kPeriods) ? kPeriods[paid] : kThisFiscalYearToDate;
    ExpandDateCrit(&period);
    return period.to;
}

auto PlaceOf(const CPayTaxTable& row) {
    // False sorts before true, which puts the row without an item behind the others of its agency.
    return std::tuple(Util::FoldCase(row.agency.GetQualifiedName().c_str()), row.item.IsNotValid(),
                      Util::FoldCase(row.item.GetName()));
}

}  // namespace

BalType CPayTax::GetTotalDue() const {
    return SumOf(rows, &CPayTaxTable::due);
}
BalType CPayTax::GetTotalPaid() const {
    return SumOf(rows, &CPayTaxTable::toPay);
}

HRESULT PayTaxInit(CPayTax* record, DateType32 dueThrough) {
    if (!record) return kErrNoTaxRecord;
    record->checkDate = GetSystemDate();
    if (!LegalDate(dueThrough, 1, 0)) return kErrTaxDateNotLegal;
    record->dueThrough = dueThrough.IsZero() ? EndOfLastTaxPeriod() : dueThrough;
    if (MultiUserMode()) EdListRefreshList(GetAccntListPtr(), 1);
    record->payFrom = AccountPrefs().GetPaySalesTaxAccnt();
    if (record->payFrom.IsNotValid() || record->payFrom.IsForeignCurrency())
        GetNewSourceAccnt(record->payFrom, TVIEW_SALESTAXPMT, GetHomeCurrency());
    record->toBePrinted = BankingPrefs().GetCheckToPrint();
    return kOk;
}

void PayTaxLoadList(CPayTax* record) {
    record->rows.clear();
    for (const SalesTaxDue& each : GetSalesTaxDue(record->dueThrough))
        record->rows.push_back({.due = each.due, .item = CItem(each.item), .agency = CName(each.agency)});
    std::ranges::sort(record->rows, {}, &PlaceOf);
}

HRESULT GetTaxPayableList(DateType32 dueThrough, CPayTax* record) {
    if (!FeaturePermissionAvailable(kSalesTaxPayments, kActionOpen, true)) return kErrTaxNotAllowed;
    if (!record) return kErrNoTaxRecord;
    LockReturnInfoType info;
    if (!record->lock.AcquireLock(&info, GetKXWinInstance(), kSalesTaxLock)) return kErrTaxInUse;
    const HRESULT result = PayTaxInit(record, dueThrough);
    if (SUCCEEDED(result)) PayTaxLoadList(record);
    return result;
}

bool CPayeeWithTaxItemsNDues::PutTaxItemWithDue(CTaxItemWithDue* item) {
    if (item) totalDue = totalDue + item->due;
    return Put(item);
}

HRESULT GroupTaxItemsByPayee(CTaxPayableItemsGroupedByPayee& payees, const CPayTax& record) {
    CPayeeWithTaxItemsNDues* payee = nullptr;
    for (const CPayTaxTable& row : record.rows) {
        // Comparing with the latest payee is enough because an agency's rows stand together: rows
        // A, A, B make two payees. A row out of order would open a second entry for its agency.
        if (!payee || !(payee->agency == row.agency)) {
            payee = new CPayeeWithTaxItemsNDues(row.agency);
            payees.PutPayeeTaxItemWithDues(payee);
        }
        payee->PutTaxItemWithDue(new CTaxItemWithDue{row.item, row.due});
    }
    return kOk;
}
