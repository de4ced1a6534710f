/*
 * Turns an early-payment discount into payment lines, takes them out again, and works out a bill's
 * dates. A discount of 20 adds -20 to one flagged line shared by all discounts of the payment and
 * puts +20 on a line of its own, linked to the bill, so the two sides balance. Removal relies on
 * this order: it cuts from the flagged line to the end.
 */
#include "src/paybills/discounts.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/ground/base/editrecord.h"

namespace {

TargType* AddLine(TEditTag* payment) {
    const int32_t index = payment->t->GetNumTargets() + 1;
    return SetTotTargets(&payment->t, index) ? payment->t->GetTarget(index) : nullptr;
}

// False: there is no discount line yet.
bool AddToDiscountLines(TransTag& payment, const BalType& discount) {
    bool isThere = false;
    for (int32_t i = 0; i <= payment.GetNumTargets(); ++i) {
        TargType& line = *payment.GetTarget(i);
        if (line.GetIsDiscount()) {
            // The shared line runs negative: at -20, a further discount of 5 makes it -25.
            line.SetAllAmounts(line.GetForeignAmount() - discount);
            isThere = true;
        }
        line.SetOpenBalance(refBalEmptyDollar());
    }
    return isThere;
}

}  // namespace

BalType CalcSuggestedDiscount(uint32_t masterRecNum, BalType amount, const CTerm& terms,
                              const DateType32& discountDate, const DateType32& paymentDate,
                              LinkTypeType linkType) {
    // The discount date itself still counts; a later payment gets nothing.
    if (terms.IsNotValid() || discountDate < paymentDate) return BalType_ZERO_DOLLAR;
    return DiscountLeft(amount, terms, DiscountTaken(masterRecNum, linkType));
}

bool AddDiscountToPayment(TEditTag* payment, uint32_t billRecNum, BalType discount,
                          const CAccnt& appliedAccount, const CAccnt& discountAccount, const CName& name,
                          const char* memo, LinkTypeType linkType, TransLock* billLock,
                          const CClass& discountClass) {
    const auto addLine = [&](const CAccnt& account, const BalType& amount) {
        TargType* line = AddLine(payment);
        if (!line) return line;
        line->SetAccnt(account);
        line->SetAllAmounts(amount);
        line->SetName(name);
        line->SetStrMemo(memo);
        line->SetClass(discountClass);
        return line;
    };
    if (!AddToDiscountLines(*payment->t, discount)) {
        TargType* shared = addLine(discountAccount, -discount);
        if (!shared) return false;
        shared->SetIsDiscount(true);
    }
    TargType* applied = addLine(appliedAccount, discount);
    if (!applied) return false;
    applied->SetTargToLink(billRecNum, billLock, TVIEW_ANY);
    applied->SetLinkType(linkType);
    applied->SetIsReimb(kReimbNone);
    return true;
}

void RemoveDiscountsFromPayment(TransTag* payment) {
    const int32_t last = payment->GetNumTargets();
    for (int32_t i = 1; i <= last; ++i) {
        if (!payment->GetTarget(i)->GetIsDiscount()) continue;
        // With five lines and the flagged one at 3, this deletes 5 - 3 + 1 = 3 lines.
        payment->DeleteTargs(i, last - i + 1);
        return;
    }
}

void CalcBillTxDates(TEditTag* bill, TxDateFieldType wanted) {
    MasterType& master = *bill->t->GetMaster();
    TargType& payables = *bill->t->GetTarget(0);
    const CTerm& terms = master.GetTerms();
    // The due date must come first, because the discount date is worked out from it. When only the
    // discount date is wanted, the present due date is used.
    if (wanted != kTxDiscountDate) payables.SetDueDate(CBill::GetUsualDueDate(terms, master.GetDate()));
    if (wanted != kTxDueDate && terms.IsValid())
        master.SetDiscountDate(terms.CalculateDiscountDate(master.GetDate(), payables.GetDueDate()));
}
