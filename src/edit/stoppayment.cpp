#include "src/edit/stoppayment.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "src/framework/notifications.h"

namespace {

// Why the payment goes its way; empty: it can be stopped.
Util::TString FindObstacle(const TargType& line, const OnlinePayment& payment) {
    // The numbers are those of warning texts. The order decides which one the user reads when
    // several apply: first the account, then the payee, then the state of the payment itself.
    constexpr int16_t kAccntNotOnline = 811, kStopPending = 789, kCancelled = 806, kInquiryInstead = 981;
    auto text = [](int16_t warning) { return MsgText(warning).Get(GetKXWinInstance(), kTextsWarnings); };
    if (!IsAccntPOL(line.GetAccnt())) {
        Util::TString notOnline = text(kAccntNotOnline);
        ParamString(notOnline, line.GetAccnt().GetName());
        return notOnline;
    }
    int16_t reason = 0;
    // A refusal counts only when it comes with a reason; false with reason 0 goes on to the checks
    // below.
    if (!payment.CanStopPayeePayment(line.GetName(), &reason) && reason) return text(reason);
    if (payment.IsStopPending()) return text(kStopPending);
    if (payment.IsCanceledPayment()) return text(kCancelled);
    return payment.IsPaymentInquiry() ? text(kInquiryInstead) : "";
}

bool AskToStop(const TargType& line) {
    constexpr int16_t kQuestions = 12100, kText = 48;
    constexpr int32_t kStop = 0, kDont = 1, kHelp = 2;
    // A line without a due date shows the date of the transaction instead.
    const DateType32 due = line.GetDueDate().IsZero() ? line.GetMasterDate() : line.GetDueDate();
    Util::TString text;
    text.FormatParams(MsgText(kText).Get(GetKXWinInstance(), kQuestions), line.GetName().GetName(),
                      DateToString(due), Money2Str(BalAbs(line.GetAmount())));
    // Help opens its topic and then the question returns, so the loop ends only with an answer
    // other than 2: 0 gives true, 1 gives false.
    for (;;) {
        int32_t answer =
            MessageContextContainer(__FILE__, __LINE__, __func__)
                .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kQuestions, "",
                                text, {"&Stop Payment", "Cancel", "&Help"}, kDont, kDont);
        if (answer != kHelp) return answer == kStop;
        ExecuteCommand("kxw:kxhelp?action=show&hapid=HAP_ONLINE_CANCEL_PAYMENT&scope=topic&mode=default");
    }
}

void Stop(const TargType& line) {
    constexpr int32_t kStopRequested = 33;
    OnlinePayment payment(line);
    const Util::TString obstacle = FindObstacle(line, payment);
    if (!obstacle.IsEmpty()) return KXWarnMsgO(0, KX_HERE, obstacle);
    if (!AskToStop(line)) return;
    payment.MakeStopPayment();
    // MakeStopPayment returns nothing that is used here, so the payment is asked again. If no stop
    // is pending now, the user gets no confirmation and no window is notified.
    if (!payment.IsStopPending()) return;
    KXInfoMsgO(0, KX_HERE, kStopRequested);
    // Lives only until this function returns, so a receiver that needs it longer has to copy it.
    const CNotifyDataEPmt change{0, line.GetRecNum()};
    CNotify<CNotifyDataEPmt>::NotifyAll(&change);
}

}  // namespace

bool TEditStopPayment(TEditTag* edit) {
    Stop(*edit->t->GetTarget(0));
    return true;
}
bool TEditStopPayment(CTransaction* transaction) {
    return TEditStopPayment(transaction->GetTEditHandle());
}
