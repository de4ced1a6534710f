// A customer pays for all his jobs. When an invoice turns out to be that of another one, what he has paid for
// it goes along: the payment is stored anew, with a line for that job.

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

bool GoesAlong(const AppliedAmount& link, const TargType& charge) {
    const TargType credit(link.credit, kFeatureLookOnly);
    const bool isPaid = link.charge == charge.GetRecNum() && !DoesLink(link.type, kSpend);
    if (!isPaid || credit.GetView() != TVIEW_APPPAY || IsInEditElsewhere(credit.GetMasterRecNum(), nullptr))
        return false;
    TransTag payment;
    TransTag* read = &payment;
    if (!TransTag::ReadTrans(credit.GetMasterRecNum(), &read)) return false;
    const bool isOnSameAccount = credit.GetAccnt() == charge.GetAccnt() && charge.GetIsPosted();
    return isOnSameAccount && MayPayFor(payment.GetTarget(0)->GetName().GetRecNum(), charge.GetName());
}

namespace {

template <class Use>
bool ForChargesOfOtherNames(const TransTag* previous, const TransTag* now, Use use) {
    for (int32_t n = 0; const TargType* line = previous && now ? now->GetTarget(n) : nullptr; ++n) {
        const TargType* before = FindLine(previous, line->GetRecNum());
        if (before && !(before->GetName() == line->GetName()) && !use(*line)) return false;
    }
    return true;
}

// Another program may have the payment in hand: then it lets go, as of any other name.
bool TakePaymentsAlong(const TransTag* previous, const TransTag* saved) {
    std::set<uint32_t> payments;
    ForChargesOfOtherNames(previous, saved, [&payments](const TargType& charge) {
        for (const AppliedAmount& link : FormerLinksOf({charge.GetRecNum()})) {
            if (GoesAlong(link, charge))
                payments.insert(TargType(link.credit, kFeatureLookOnly).GetMasterRecNum());
        }
        return true;
    });
    for (const uint32_t payment : payments)
        CReceivedPayment::ChangeStored(payment,
                                       [](CReceivedPayment& stored) { return stored.PayAgain(), kOk; });
    return true;
}

bool MayTakeThemAlong(const TransTag* previous, const TransTag* changed) {
    return ForChargesOfOtherNames(previous, changed, [](const TargType& charge) {
        for (const AppliedAmount& link : ReadAppliedAmounts(charge.GetRecNum())) {
            const TargType line(link.credit, kFeatureLookOnly);
            if (GoesAlong(link, charge) &&
                FAILED(PasswordDateTransAvailable(line.GetMasterRecNum(), line.GetDate(), line.GetDate())))
                return false;
        }
        return true;
    });
}

const FollowUpOfRecording kTakesPaymentsAlong(&TakePaymentsAlong, &MayTakeThemAlong);

}  // namespace
