#include "src/styleforms/batchsending.h"

#include <utility>

#include "host/addonfunctions/outboxview.h"
#include "host/base/messageloop.h"
#include "host/commandshell/commandmap.h"
#include "host/hostservices/notifications.h"
#include "src/framework/module.h"

namespace {

bool s_mayOpen = true;

void TellForms(int32_t phase) {
    CNotifyDataSendBatch data;
    data.phase = phase;
    CNotify<CNotifyDataSendBatch>::NotifyAll(&data);
}

// True: no open form has refused.
bool AskForms() {
    constexpr int32_t kAboutToOpen = 0;
    s_mayOpen = true;
    TellForms(kAboutToOpen);
    return std::exchange(s_mayOpen, true);
}

int32_t OpenOutBox(const CArguments&, const KXCommandMap*) {
    constexpr int32_t kOpened = 1;
    if (!AskForms()) return kOk;
    MessageLoop::Post([] {
        CMessageOutBoxView::Show();
        TellForms(kOpened);
    });
    return kOk;
}

constexpr struct {
    const char* name;
    int32_t (*run)(const CArguments& arguments, const KXCommandMap* map);
} kCommands[] = {
    {"batch_send_forms", &OpenOutBox},
};

}  // namespace

void BatchSending::Refuse() {
    s_mayOpen = false;
}

void BatchSending::AddCommands() {
    for (const auto& command : kCommands)
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), command.name, command.run));
}
