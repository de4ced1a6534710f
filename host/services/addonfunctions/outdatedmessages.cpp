// While a message waits in the out box, what it asks for may change: its invoice is voided, paid, corrected
// or moved to another customer. Then it is taken out, so that nobody is asked for money that he doesn't owe.
// A corrected form stays, whose window asks whether it is to go out again. The user hears of messages that
// spoke of something else, too.

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/outboxview.h"
#include "host/services/addonfunctions/outgoingmessage.h"

namespace {

struct Change {
    explicit Change(const CNotifyDataTransChanged& data) : transaction(data.recNum) {
        isGone = data.kind == kTransDeleted;
        if (!data.trans) return;
        const TargType& now = *data.trans->GetTarget(0);
        name = NameOfForm(data.view, now.GetDocument());
        if (data.kind != kTransChanged) return;
        isGone = CTransaction::IsVoid(now);
        if (data.previous) {
            const TargType& before = *data.previous->GetTarget(0);
            hasOtherAmount = before.GetForeignAmount() != now.GetForeignAmount();
            isGone = isGone || RootOf(before) != RootOf(now);  // who has the message owes it no more
        }
        isPaid = !data.edit &&
                 TransactionSendForms(*data.trans->GetMaster()).GetLastSentMessageType() != kNeverSent &&
                 IsZero(StoredOpenAmount(now.GetRecNum()));
    }
    bool Outdates(const OutBox::Matter& matter) const {
        const bool isForm = matter.kind == OutBox::Matter::kForms,
                   isReminder = matter.kind == OutBox::Matter::kReminder;
        return std::ranges::count(matter.transactions, transaction) &&
               (isGone || (!isForm && hasOtherAmount) || (isReminder && isPaid));
    }

    static int32_t RootOf(const TargType& line) { return line.GetName().GetParentRoot().GetRecNum(); }

    uint32_t transaction;
    std::string name;
    bool isGone = false, hasOtherAmount = false, isPaid = false;
};

// The out box is looked through once for all that a save has changed, when that is done.
class WithdrawOutdated : public AppMsg {
  public:
    static void For(const Change& change) {
        if (!change.isGone && !change.hasOtherAmount && !change.isPaid) return;
        if (s_changes.empty()) new WithdrawOutdated;
        s_changes.push_back(change);
    }

    void ProcessMsg() override {
        constexpr int16_t kWithdrawn = 135;
        const std::vector<Change> changes = std::exchange(s_changes, {});
        std::string withdrawn;
        for (const OutBox::Message& message : OutBox::Messages()) {
            const auto change = std::ranges::find_if(
                changes, [&](const Change& each) { return each.Outdates(message.matter); });
            if (change == changes.end() || !OutBox::Remove(message.file)) continue;
            if (message.matter.transactions.size() > 1)
                withdrawn +=
                    "\n" + message.file.stem().string() + ", " + message.to + " (" + change->name + ")";
        }
        CMessageOutBoxView::Refresh();
        if (!withdrawn.empty())
            KXInfoMsgO(0, KX_HERE, HostText(kTextsMail, kWithdrawn), false, withdrawn.c_str());
    }

  private:
    static inline std::vector<Change> s_changes;
};

struct Listener : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        if (data->kind == kTransChanged || data->kind == kTransDeleted) WithdrawOutdated::For(Change(*data));
    }
};
const Listener kListener;

}  // namespace
