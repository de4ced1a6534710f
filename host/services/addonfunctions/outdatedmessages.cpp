// While a message waits in the out box, what it asks for may change: its invoice is voided, paid or
// corrected. Then it is taken out, so that nobody is asked for money that he doesn't owe. A corrected form
// stays, whose window asks whether it is to go out again. The user hears of messages that spoke of something
// else, too.

#include <algorithm>

#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/outgoingmessage.h"

namespace {

class TellWithdrawn : public AppMsg {
  public:
    TellWithdrawn(const std::string& transaction, const std::string& messages)
        : m_transaction(transaction), m_messages(messages) {}
    void ProcessMsg() override {
        constexpr int16_t kWithdrawn = 135;
        Util::TString text;
        text.FormatParams(HostText(kTextsMail, kWithdrawn), m_transaction.c_str(), m_messages.c_str());
        KXInfoMsgO(0, KX_HERE, text);
    }

  private:
    const std::string m_transaction, m_messages;
};

struct Change {
    explicit Change(const CNotifyDataTransChanged& data) {
        isGone = data.kind == kTransDeleted;
        if (data.kind != kTransChanged || !data.trans) return;
        const TargType& now = *data.trans->GetTarget(0);
        isGone = CTransaction::IsVoid(now);
        hasOtherAmount =
            data.previous && data.previous->GetTarget(0)->GetForeignAmount() != now.GetForeignAmount();
        isPaid = !data.edit && IsZero(StoredOpenAmount(now.GetRecNum()));
    }
    bool Outdates(OutBox::Matter::Kind kind) const {
        return isGone || (kind != OutBox::Matter::kForms && hasOtherAmount) ||
               (kind == OutBox::Matter::kReminder && isPaid);
    }

    bool isGone = false, hasOtherAmount = false, isPaid = false;
};

struct Withdrawer : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        const Change change(*data);
        if (!change.isGone && !change.hasOtherAmount && !change.isPaid) return;
        std::string withdrawn;
        for (const OutBox::Message& message : OutBox::Messages()) {
            const std::vector<uint32_t>& about = message.matter.transactions;
            if (!std::ranges::count(about, data->recNum) || !change.Outdates(message.matter.kind) ||
                !OutBox::Remove(message.file))
                continue;
            if (about.size() > 1) withdrawn += "\n" + message.file.stem().string() + ": " + message.to;
        }
        if (withdrawn.empty()) return;
        const char* number = data->trans ? data->trans->GetTarget(0)->GetDocument() : "";
        new TellWithdrawn(NameOfForm(data->view, number), withdrawn);
    }
};
const Withdrawer kWithdrawer;

}  // namespace
