#pragma once
// What the account of an expense line means for the rest of that line, on a form and in a register alike.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/screenengine/records.h"

class TargType;
class TransTag;

constexpr int16_t kViewOfExpenseAccounts = KxEnumerations::kAccntExpense + 1;

// Payables and sales tax are owed to a vendor; everything else may have been spent for a customer.
KxEnumerations::NameTypeType NameTypeOnLinesOf(const CAccnt& account);
void PurchTblSetupNameColumn(const CAccnt& account, TevraTableTag* table);  // offers those names

// Asks about the account of sales tax, and that of the transaction itself. True: the line may have it.
bool IsUnusualAccountWanted(const CAccnt& account, const CAccnt& source);

ReimbType GetExpenseBillableCompanyPref();  // of a new line with a customer

// Nothing but perhaps an amount: such a line may take what the others leave.
template <class Line>
bool NamesNothing(const Line& line) {
    return line.GetAccnt().IsNotValid() && line.GetName().IsNotValid() && line.GetClass().IsNotValid();
}
inline bool SaysNothing(const CTarget& line) {
    return NamesNothing(line) && line.GetMemo().IsEmpty();
}
bool SaysNothing(const TargType& line);

// What a line that holds `own` now must hold for the transaction to balance.
BalType BalancingAmount(const TransTag& trans, const BalType& own);
