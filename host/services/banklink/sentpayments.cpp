// What a bank would do with the payments: a local stand-in sends them when they are saved, and notes what the
// user then asks of it.

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/paymentrequests.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/enums.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"

namespace {

bool SendsPayments() {
    Util::TString sends;
    return FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "SENDS", sends) && sends == "1";
}

struct Sender : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        if (data->kind != kTransRecording || !data->trans || !SendsPayments()) return;
        TargType& source = *data->trans->GetTarget(0);
        const bool waits = source.GetOnlineState() == OLSTATE_SEND && IsAccntPOL(source.GetAccnt());
        if (waits) source.SetOnlineState(OLSTATE_SENT);
    }
};
const Sender kSender;

}  // namespace

OnlinePayment::OnlinePayment(const TargType& line) : m_master(line.GetMasterRecNum()) {}

bool OnlinePayment::CanStopPayeePayment(const CName&, int16_t* reason) const {
    if (reason) *reason = 0;
    return SendsPayments();
}
bool OnlinePayment::MakeStopPayment() {
    if (SendsPayments()) NoteRequest(m_master, PaymentRequest::kStop);
    return IsStopPending();
}
bool OnlinePayment::IsStopPending() const {
    return IsRequested(m_master, PaymentRequest::kStop);
}
bool OnlinePayment::IsPaymentInquiry() const {
    return IsRequested(m_master, PaymentRequest::kInquiry);
}

void CreatePaymentInquiry(uint32_t lineRecNum) {
    NoteRequest(TargType(lineRecNum, kFeatureLookOnly).GetMasterRecNum(), PaymentRequest::kInquiry);
    KXInfoMsgO(0, KX_HERE, kInfoInquiryMade);
}
