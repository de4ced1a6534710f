#include "host/hostresources/globalcommands.h"

#include "host/apphost/application.h"
#include "host/commandshell/commandmap.h"

namespace {

// Services that don't exist here. Windows offer them all the same; the command does nothing, and only a
// plug-in tells that it hasn't started.
struct AbsentService {
    const char* name;
    int32_t answer;
};
constexpr AbsentService kAbsentServices[] = {
    {"launch_appshell_plugin", kErrFailure},
    {"AMCClientAskTxn2", kOk},
    {"AMCAccntAskTxn2", kOk},
    {"manage_accb", kOk},
    {"exportGJE", kOk},
    {"importGJE", kOk},
};

class AbsentServiceCommand : public KXCommand {
  public:
    explicit AbsentServiceCommand(const AbsentService& service)
        : KXCommand(GetKXWinInstance(), service.name), m_answer(service.answer) {}
    int32_t Execute(const CArguments&, const KXCommandMap*) const override { return m_answer; }

  private:
    int32_t m_answer;
};

}  // namespace

void AddHostCommands() {
    for (const AbsentService& service : kAbsentServices) KXCommands.Add(new AbsentServiceCommand(service));
}
