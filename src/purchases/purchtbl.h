#pragma once
// The lines of a purchase for windows that work on the edit record itself, as registers do: their totals, the
// line that balances them, groups of items, and what a check shows of them. Expense row r is line r + 1; the
// item rows follow the expenses.

#include "host/books/commonkit/containers.h"
#include "host/ground/base/editrecord.h"
#include "host/screen/screenengine/records.h"

class TargType;

constexpr auto kFormPurchaseTotalChanged = FormEventType(84);  // the amount has followed the lines

void PurchTblCountExpenses(TransTag& trans);  // after some were inserted or deleted

// Sums both groups into the record, and shows what has changed, or all, in the titles of the window's tabs.
void PurchTblUpdateTotals(FormWinTag* window, TEditTag* edit, bool force, bool countsOnly);

// A last expense line that says nothing takes what the others leave of the amount, or gives that back. With
// `force` an only line takes it whatever it says.
enum PurchaseSplitsMode : int32_t { kPutBalance = 0, kTakeBalanceOut = 1 };
void PurchTblSetBalanceTarg(FormWinTag* window, TEditTag* edit, PurchaseSplitsMode mode, bool force,
                            TevraTableTag* table);

uint16_t PurchTblGetNumItemLines(const TransTag* trans, int32_t row);  // of a group's first row: all of its
// False: the rows stay for now. The user has kept a group, or the table deletes all of it by itself.
bool PurchTblDeleteItemRows(TEditTag* edit, TevraTableTag* table, int32_t row, int32_t count,
                            bool insideGroup);
// Which of these orders or receipts the line was taken from; 0: none.
uint32_t PurchTblFindLinkedReceipt(const TargType* line, const SetTag* orders);
int32_t PurchTblGetTableFormat(const TransTag* trans, int32_t line, int16_t column);

BalType GetLiabBalance(const TransTag* trans);  // of all lines, the source too

void CheckFillAmountText(FormWinTag* window, TEditTag* edit);  // in words, where it is a check
void CheckFillAddr(TEditTag* edit);                            // the payee's

// With the bills that it pays. False: the user has heard why not.
bool LockPurchaseTEditForEditing(TEditTag* edit, FormWinTag* window);

// The table of expenses in a register, which says whose it is (src/framework/ledgerviews.h). Its columns are
// the first seven of ExpenseColumn.
int64_t RegTblExpenseProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
