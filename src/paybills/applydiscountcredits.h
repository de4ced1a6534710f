#pragma once
// Opens the window in which one bill or invoice gets its discount and the credits that pay it. Nothing is
// stored: the caller's rows and lists are changed, and only when the user has changed something and clicked
// Done, which is when these answer true.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/documents/postingmodel/arcredits.h"

class CInvoice;
class CPayBillCreditTxList;
class PayBillsTxlItem;
struct FormWinTag;

enum EDiscountCreditsOption : int32_t {
    kOpenOnDiscount = 0,
    kOpenOnCredits = 1,    // proposes a credit that surely is the one, unless some are used already
    kOpenToUseCredits = 2  // somebody has just agreed to use what is left
};

struct ARDiscountCreditsInfoFromInvoice {
    ARDiscountCreditsInfoFromInvoice() = default;
    explicit ARDiscountCreditsInfoFromInvoice(CInvoice* invoice);  // in its own window: takes no discount

    TViewType view = TVIEW_INVOICE;
    uint32_t masterRecNum = 0, recNum = 0;  // the transaction, its line on receivables
    Util::TString number;
    CName customer;
    DateType32 date;
    BalType originalAmount;
    BalType openAmount;              // amount due less the payment
    bool isDiscountAllowed = false;  // of invoices and statement charges
    BalType discount, credits, payment;
    CTerm terms;
    DateType32 discountDate, dueDate;  // the first may be null: it follows from the terms
    CAccnt discountAccount;
    CClass discountClass;
};

// The class is handed back whatever the answer is.
bool ReceivePaymentsDiscountCredits(FormWinTag* parent, const ARDiscountCreditsInfoFromInvoice& info,
                                    const CAccnt& receivables, const DateType32& dueDate,
                                    const DateType32& paymentDate, ARCreditsList* credits,
                                    EDiscountCreditsOption option, BalType* discount, CAccnt* discountAccount,
                                    CClass* discountClass, TViewType callerView);

// The vendor's credits are those of the list, which knows the account and the last date.
bool PayBillsDiscountCredits(PayBillsTxlItem* bill, CPayBillCreditTxList& credits,
                             CAppliedCreditsList& applied, FormWinTag* parent, const DateType32& paymentDate,
                             EDiscountCreditsOption option);
