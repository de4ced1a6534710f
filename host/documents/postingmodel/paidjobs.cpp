// A customer pays for all his jobs. When an invoice turns out to be that of another one, what he has paid for
// it goes along: the payment is stored anew, with a line for that job. So does a credit of his that an entry
// has brought to the job.

#include "host/documents/postingmodel/paidjobs.h"

#include <set>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/documents/postingmodel/receivedpayment.h"

namespace {

// Whose money it is that stands there under the name of a job; 0: it is the job's own.
int32_t PayerOf(const TargType& credit) {
    TransTag trans;
    TransTag* read = &trans;
    if (!TransTag::ReadTrans(credit.GetMasterRecNum(), &read)) return 0;
    if (credit.GetView() == TVIEW_APPPAY) return trans.GetTarget(0)->GetName().GetRecNum();
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line->GetRecNum())) {
            if (link.type == kLinkCreditTransfer && link.charge == line->GetRecNum())
                return TargType(link.credit, kFeatureLookOnly).GetName().GetRecNum();
        }
    }
    return 0;
}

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

template <class Use>
bool ForChargesOfOtherNames(const TransTag* previous, const TransTag* now, Use use) {
    for (int32_t n = 0; const TargType* line = previous && now ? now->GetTarget(n) : nullptr; ++n) {
        const TargType* before = FindLine(previous, line->GetRecNum());
        if (before && !(before->GetName() == line->GetName()) && !use(*before, *line)) return false;
    }
    return true;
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

bool TakePaymentsAlong(const TransTag* previous, const TransTag* saved) {
    std::set<uint32_t> payments;
    const bool isDone =
        ForChargesOfOtherNames(previous, saved, [&payments](const TargType& before, const TargType& charge) {
            for (const AppliedAmount& link : FormerLinksOf({charge.GetRecNum()})) {
                if (!GoesAlong(link, before, charge)) continue;
                const TargType credit(link.credit, kFeatureLookOnly);
                if (credit.GetView() == TVIEW_APPPAY) {
                    payments.insert(credit.GetMasterRecNum());
                } else if (!(credit.GetName() == charge.GetName()) &&
                           !GiveEntryTo(charge.GetName(), link.credit)) {
                    return false;
                }
            }
            return true;
        });
    for (const uint32_t payment : payments)
        CReceivedPayment::ChangeStored(payment,
                                       [](CReceivedPayment& stored) { return stored.PayAgain(), kOk; });
    return isDone;
}

const FollowUpOfRecording kTakesPaymentsAlong(&TakePaymentsAlong);

}  // namespace
