#pragma once
// The rules of discounts for paying early, which bills, Pay Bills and Receive Payments share.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/links.h"

class TransLock;
struct TEditTag;

// What a payment on that day may still take off the bill or invoice: the discount of its terms less those
// that are linked to it already. Never negative, whatever sign the amount has.
BalType CalcSuggestedDiscount(uint32_t masterRecNum, BalType amount, const CTerm& terms,
                              const DateType32& discountDate, const DateType32& paymentDate,
                              LinkTypeType linkType);

// All discounts of a payment share one line on the discount account; after it each has a line on
// `appliedAccount` that is linked to its bill. False: the payment can't have more lines.
bool AddDiscountToPayment(TEditTag* payment, uint32_t billRecNum, BalType discount,
                          const CAccnt& appliedAccount, const CAccnt& discountAccount, const CName& name,
                          const char* memo, LinkTypeType linkType, TransLock* billLock,
                          const CClass& discountClass);
void RemoveDiscountsFromPayment(TransTag* payment);  // the first discount line, and all lines after it

// Works the dates of a bill out anew, from its date and its terms.
enum TxDateFieldType : int32_t { kTxDueDate = 0, kTxDiscountDate = 1, kTxBothDates = 2 };
void CalcBillTxDates(TEditTag* bill, TxDateFieldType wanted);
