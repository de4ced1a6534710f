#pragma once
// What a purchase does with the list that its edit record carries, where its window has no transaction
// object: the bills that a payment pays, or the orders against which a purchase receives.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/postingkernel/txlist.h"
#include "host/screen/screenengine/codes.h"

class TransLock;
struct TEditTag;
struct TevraTableTag;

// --- Bills ---

constexpr uint32_t kEditHasBillList = 1 << 27;  // in the first flag word of the record

// A row of the list, whose amounts are negative like the bill; and of the table, which shows them positive.
struct BillPmtRowTag : ItemInTxListTag {
    BillPmtRowTag() : ItemInTxListTag() {}

    DateType32 dueDate, discountDate;
    char billNumber[21] = "";
    BalType billAmount = refBalEmptyDollar(), amountDue = refBalEmptyDollar();  // less the discount
    BalType discount = refBalEmptyDollar(), payment = refBalEmptyDollar();
    uint8_t isPaid = 0, isChanged = 0;
    CName vendor;
    CAccnt account;             // of the bill
    TransLock* lock = nullptr;  // while a row of the list is paid; its owner gives it back
};

// The table of those bills, in a window whose reference value is the edit record.
int64_t BillPmtTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
BalType BillPmtRecalcAmt(TxListTag* list);                 // the sum of its payments
bool BillPmtLockRow(BillPmtRowTag* row, TxListTag* list);  // false: the user hears why
bool LockBillPmtForEditing(TEditTag* edit);                // the bills that it pays already

// --- Orders ---

bool PurchPoAgainstOrder(const TEditTag* edit);  // a line receives against one
// Before those lines are deleted: the list forgets the orders that no other line comes from.
void PurchRemoveRowsReceiptLinks(TEditTag* edit, int16_t first, uint16_t last);
