// A customer pays for all his jobs. When an invoice turns out to be that of another one, what he has paid for
// it goes along: the payment is stored anew, with a line for that job. So does a credit of his that an entry
// has brought to the job. An entry that has nothing left to pay ends.

#include "host/documents/postingmodel/paidjobs.h"

#include <set>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/documents/postingmodel/transferofcredits.h"

namespace {

// Nobody is changing it, and a save wouldn't be refused.
bool CanBeStoredAnew(uint32_t payment) {
    bool can = false;
    CReceivedPayment::ChangeStored(payment, [&can](CReceivedPayment& stored) {
        can = SUCCEEDED(stored.PreLockValidate());
        return kErrFailure;  // it was only tried
    });
    return can;
}

}  // namespace

// A payment of the closed period stays as it is, unless the charge belongs there, too: who changes that was
// let in.
bool GoesAlong(const AppliedAmount& link, const TargType& before, const TargType& now) {
    const TargType credit(link.credit, kFeatureLookOnly);
    const uint32_t payment = credit.GetMasterRecNum();
    const bool isPaid = link.charge == now.GetRecNum() && !DoesLink(link.type, kSpend) &&
                        credit.GetAccnt() == now.GetAccnt() && now.GetIsPosted(),
               isClosed = TxnAffectClosedPeriod(true, credit.GetDate(), {}) &&
                          !TxnAffectClosedPeriod(true, before.GetDate(), {});
    if (!isPaid || isClosed || IsInEditElsewhere(payment, nullptr)) return false;
    const int32_t payer = PayerOf(credit);
    return payer && MayPayFor(payer, now.GetName()) &&
           (credit.GetView() != TVIEW_APPPAY || CanBeStoredAnew(payment));
}

namespace {

// It doesn't pay for the charge what it could.
bool HasMoneyFor(uint32_t payment, const TargType& charge) {
    TransTag trans;
    TransTag* read = &trans;
    if (!IsGTZero(OpenTargetBalance(&charge, 1)) || !TransTag::ReadTrans(payment, &read)) return false;
    for (int32_t n = 1; const TargType* line = trans.GetTarget(n); ++n) {
        if (line->GetAccnt() == charge.GetAccnt() && OpenTargetBalance(line, 1).IsNegative()) return true;
    }
    return false;
}

// Each entry brings its credit to one charge.
bool GiveEntryTo(const CName& job, uint32_t creditLine) {
    TransTag entry;
    TransTag* read = &entry;
    if (!TransTag::ReadTrans(TargType(creditLine, kFeatureLookOnly).GetMasterRecNum(), &read)) return false;
    for (int32_t n = 0; TargType* line = entry.GetTarget(n); ++n) {
        if (line->GetRecNum() == creditLine) line->SetName(job);
    }
    return entry.Record(nullptr) != 0;
}

// So does what has come back to a charge that was lowered: the money may stand under the customer's name.
bool TakePaymentsAlong(const TransTag* previous, const TransTag* saved) {
    std::set<uint32_t> payments;
    for (int32_t n = 0; const TargType* charge = previous && saved ? saved->GetTarget(n) : nullptr; ++n) {
        const TargType* before = FindLine(previous, charge->GetRecNum());
        if (!before || !KeepsOpenLines(charge->GetAccnt())) continue;
        const bool isOfAnother = !(before->GetName() == charge->GetName());
        for (const AppliedAmount& link : FormerLinksOf({charge->GetRecNum()})) {
            const TargType credit(link.credit, kFeatureLookOnly);
            const bool isPayment = credit.GetView() == TVIEW_APPPAY;
            const bool isMissing =
                isOfAnother || (isPayment && HasMoneyFor(credit.GetMasterRecNum(), *charge));
            if (!isMissing || !GoesAlong(link, *before, *charge)) continue;
            if (isPayment) {
                payments.insert(credit.GetMasterRecNum());
            } else if (!(credit.GetName() == charge->GetName()) &&
                       !GiveEntryTo(charge->GetName(), link.credit)) {
                return false;
            }
        }
    }
    for (const uint32_t payment : payments)
        CReceivedPayment::ChangeStored(payment,
                                       [](CReceivedPayment& stored) { return stored.PayAgain(), kOk; });
    return !previous || LetEntriesFollowCharges(*previous, saved);
}

const FollowUpOfRecording kTakesPaymentsAlong(&TakePaymentsAlong);

}  // namespace
