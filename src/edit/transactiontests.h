#pragma once
// Questions about a transaction buffer as a whole, and small changes to one, for forms and other libraries.
// Lines count from 0, the source line.

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/editrecord.h"

class CAccnt;
class CItem;
class TargType;
class TransTag;
struct FormWinTag;

enum OpenBalType : int32_t {
    kNoOpeningBalance = 0,
    kOpeningBalanceOfAccnt = 1,
    kOpeningBalanceOfCustomer = 2,
};
OpenBalType IsOpeningBalance(const TransTag* trans);
bool IsUndepFundsZeroAmount(const TransTag* trans);  // money to deposit, without an amount
bool TransHasReceiptTarg(const TransTag* trans);     // received against an order
bool TransHasSeperator(const TransTag* trans);       // a blank line stands before the sales tax
bool HasSalesTaxLineItems(const TransTag* trans);
bool AllowMarkAsPending(TransTag* trans);
// Is the line a member of a group item? `pGroup`, if given, becomes that item.
bool AlreadyInGroup(const TransTag* trans, int32_t index, CItem* pGroup);

BalType SetBalance(const TransTag* trans);  // without the lines that only sum up others
BalType RealTargQty(const TargType* line);
DateType32 DeriveTaxDueDate(const TransTag* trans);  // end of the company's sales-tax period

// Adds a line and takes its amount off the source line. `flag` of an inventory adjustment: it changes the
// value; of all others: it is a purchase. Always true.
bool AddTargToQtyTrans(TEditTag* edit, const CAccnt& account, const BalType& amount, const BalType& quantity,
                       const CItem& item, const char* memo, uint8_t flag);
bool AutoFill(TEditTag* edit, int16_t selector);  // from an earlier one with the same name; true: done

// While a new transaction is filled in by code, nobody insists on its lock. False: other users are there. One
// end serves for any number of starts; it may restart the window, once.
bool StartInitializeMode(const TransTag* trans);
void EndInitializeMode(FormWinTag* window, uint8_t restart);
