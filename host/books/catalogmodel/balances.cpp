/*
 * Adds up balances in two ways. Running balances are read from the balance table, one row for each
 * record asked for, while fiscal-year figures are summed from posted lines within a range of
 * dates. Both helpers take a list of record numbers, so the caller decides by that list whether
 * descendants count.
 */
#include "host/books/catalogmodel/balances.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/recordelements/leftout.h"
#include "host/books/storekernel/companyfile.h"

namespace {

constexpr char kAmountOfRecord[] = "SELECT amount FROM balance WHERE kind = ? AND record = ?";

BalType BalanceOfRecords(BalanceOf kind, const std::vector<int32_t>& records) {
    BalType sum = BalType_ZERO_DOLLAR;
    Sql balance(kAmountOfRecord);
    for (int32_t recNum : records) {
        if (balance.With(kind, recNum).Next()) sum = sum + balance.Balance(0);
    }
    return sum;
}

// The next year may have begun in the books: with what takes a revaluation of the last day back.
BalType SumOfFiscalYear(const std::vector<int32_t>& accounts) {
    // The end is exclusive: a year that begins on 1 April 2025 runs to 31 March 2026, and a line
    // of 1 April 2026 stays out.
    const DateType32 first = FirstDateOfFisYear(), next = MonthToDate(DateToMonth(first) + 12, 1);
    BalType sum = BalType_ZERO_DOLLAR;
    Sql posted("SELECT sum(amount) FROM line WHERE account = ? AND posted AND date >= ? AND date < ?");
    for (int32_t account : accounts) {
        if (posted.With(account, first.AsULong(), next.AsULong()).Next()) sum = sum + posted.Balance(0);
    }
    return sum;
}

// A debt doesn't end when somebody ticks "inactive".
const StaysThoughInactive kWhoOwes([](const CAbstractEdListElement& element) {
    return element.GetEdListType() == kNameList &&
           BalanceWithDescendants(BalanceOf::kName, element).Figure() != 0;
});

}  // namespace

BalType BalanceAlone(BalanceOf kind, const CAbstractEdListElement& element) {
    return BalanceOfRecords(kind, {element.GetRecNum()});
}

BalType BalanceWithDescendants(BalanceOf kind, const CAbstractEdListElement& element) {
    return BalanceOfRecords(kind, element.GetList()->WithDescendants(element.GetRecNum()));
}

// Relies on the income and cost types lying next to each other in the enumeration.
bool IsIncomeOrCost(const CAccnt& account) {
    return account.GetType() >= KxEnumerations::kAccntIncome &&
           account.GetType() <= KxEnumerations::kAccntOtherExpense;
}

BalType BalanceOfFiscalYear(const CAccnt& account) {
    return SumOfFiscalYear(account.GetList()->WithDescendants(account.GetRecNum()));
}

BalType ResultOfFiscalYear() {
    // Accounts go in singly, without descendants, or a sub-account would count again under its
    // parent.
    std::vector<int32_t> accounts = GetAccntListPtr()->Order();
    std::erase_if(accounts, [](int32_t account) { return !IsIncomeOrCost(CAccnt(account)); });
    // Debits are positive: income of 500 and costs of 300 sum to -200, which turns into a profit
    // of 200.
    return BalNegate(SumOfFiscalYear(accounts));
}

bool WasPostedTo(BalanceOf kind, const CAbstractEdListElement& element) {
    // The row itself is the answer, even if its amount is back at zero.
    return Sql(kAmountOfRecord).With(kind, element.GetRecNum()).Next();
}
