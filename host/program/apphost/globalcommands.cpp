#include "host/program/apphost/globalcommands.h"

#include <filesystem>
#include <fstream>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/hostservices/session.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/sharing.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/help.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/findwindow.h"
#include "host/services/carddesk/localprocessor.h"
#include "host/services/managedextensions/billpaypartner.h"
#include "host/services/managedextensions/onlinetexts.h"
#include "host/services/tabulate/reports.h"

namespace {

int32_t Tell(int32_t information) {
    KXInfoMsgO(0, KX_HERE, information);
    return kOk;
}

int32_t OpenAccountRegister(const CArguments& arguments, const KXCommandMap*) {
    CAccnt account;
    if (!arguments.GetEdListElem("Account", account)) return Tell(kInfoNoRegister);
    ShowRegister(account);
    return kOk;
}

// Some questions about cards have an answer of their own.
int32_t ShowHelp(const CArguments& arguments, const KXCommandMap*) {
    constexpr std::pair<const char*, int16_t> kTopics[] = {
        {"HAP_CCARD_ISSUE_REFUND_UF", 40}, {"HAP_CCARD_ISSUE_REFUND", 41}, {"HAP_REFUND_WHY_NOT_AVAIL", 42}};
    Util::TString asked;
    arguments.GetString("hapid", asked);
    for (const auto& [topic, answer] : kTopics) {
        if (asked != topic) continue;
        KXInfoMsgO(0, KX_HERE, HostText(kTextsCardService, answer));
        return kOk;
    }
    const Util::TString help = HelpOn(asked);
    if (help.IsEmpty()) return Tell(kInfoNoHelp);
    KXInfoMsgO(0, KX_HERE, help);
    return kOk;
}

int32_t ExchangeJournal(const CArguments&, const KXCommandMap*) {
    return Tell(kInfoNoExchange);
}

int32_t SignUpForPayments(const CArguments&, const KXCommandMap*) {
    using namespace OnlineTexts;
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .InfoMsgO(GetKXWinInstance(), kList, int32_t(kSignUpTitle), int32_t(kSignUp));
    return kOk;
}

// A window that looks for its own kind has a command of the same text.
int32_t Find(const CArguments&, const KXCommandMap*) {
    if (SystemIsOpen()) DoFind(kFindAnyKind);
    return kOk;
}

// There is no way to the accountant: what he would have been told is kept for the user.
int32_t KeepQuestion(const CArguments& arguments, const KXCommandMap*) {
    if (!SystemIsOpen()) return kErrFailure;
    Util::TString data;
    arguments.GetString("postData", data);
    const std::filesystem::path company = CompanyFile::Current()->Path();
    const std::string file =
        company.parent_path() / (company.stem().string() + " - questions to the accountant.txt");
    const bool isNew = !std::filesystem::exists(file);
    std::ofstream stream(file, std::ios::app);
    stream << data.c_str() << std::endl;
    if (isNew) ShareWithCompany(file);
    if (!stream) {
        KXWarnMsgO(0, KX_HERE, kWarnQuestionLost, false, file.c_str());
        return kErrFailure;
    }
    KXInfoMsgO(0, KX_HERE, kInfoQuestionKept, false, file.c_str());
    return kOk;
}

// No window here shows pages of the web; a program for them may be there.
int32_t Browse(const CArguments& arguments, const KXCommandMap*) {
    constexpr int32_t kInfoPage = 9021, kInfoNoPage = 9024;
    Util::TString address;
    arguments.GetString("url", address);
    const bool isKnown =
        !address.IsEmpty() && !std::string_view(address).starts_with('?');  // only a question
    KXInfoMsgO(0, KX_HERE, !isKnown ? kInfoNoPage : kInfoPage, false, address.c_str());
    return kOk;
}

int32_t OrderForms(const CArguments&, const KXCommandMap* map) {
    CArguments page;
    page.PutString("url", ACE::ACEAccess::GetURLAddress("OrderFormsURL"));
    return Browse(page, map);
}

// The window that asked for these may itself be closed by them, so they wait until it is done.
int32_t CloseTheCompany(const CArguments&, const KXCommandMap*) {
    MessageLoop::Post([] {
        const WaitCursor wait;
        CloseCompany();
    });
    return kOk;
}
int32_t Exit(const CArguments&, const KXCommandMap*) {
    MessageLoop::Post([] { EndApplication(); });
    return kOk;
}

// The plug-ins belong to the bill-pay partner and to the card service.
int32_t LaunchPlugin(const CArguments& arguments, const KXCommandMap*) {
    Util::TString plugin, context;
    arguments.GetString("pluginid", plugin);
    arguments.GetString("plugincontext", context);
    constexpr int16_t kNothingToFund = 35;
    if (plugin == "InstantFundingPlugin")
        return KXInfoMsgO(0, KX_HERE, HostText(kTextsCardService, kNothingToFund)), kOk;
    return plugin == "TilvoPlugin" ? GetBillPayPartner().Take(context.c_str()) : kErrFailure;
}

// Shipping programs can't be reached from here. What they would have been told stands in the log, from where
// it can be taken over by hand.
int32_t LogShipping(const CArguments& arguments, const KXCommandMap*) {
    constexpr int32_t kInfoNoShipping = 9026;
    KX_LOG(4, 6)("Shipping: %s", arguments.GetText().c_str());
    return Tell(kInfoNoShipping);
}

int32_t SetUpReminders(const CArguments&, const KXCommandMap*) {
    constexpr int32_t kInfoNoReminders = 31302;
    return Tell(kInfoNoReminders);
}

// Services that don't exist here. Windows offer them all the same.
int32_t DoNothing(const CArguments&, const KXCommandMap*) {
    return kOk;
}

struct HostCommand {
    const char* name;
    int32_t (*run)(const CArguments&, const KXCommandMap*);
};
constexpr HostCommand kCommands[] = {
    {"OpenAccountRegister", &OpenAccountRegister},
    {"kxhelp", &ShowHelp},
    {"browser", &Browse},
    {"kxbrowser", &Browse},
    {"order_forms", &OrderForms},
    {"find", &Find},
    {"close_company", &CloseTheCompany},
    {"exit", &Exit},
    {"AMCClientAskTxn2", &KeepQuestion},
    {"launch_appshell_plugin", &LaunchPlugin},
    {"launch_shiptarn", &LogShipping},
    {"launch_shiptarn_choice_form", &LogShipping},
    {"launch_shipping_manager", &LogShipping},
    {"set_up_txnreminders", &SetUpReminders},
    {"manage_accb", &DoNothing},
    {"launch_PEMBLO_Nudge", &DoNothing},
    {"Launch_SPAWindow", &SignUpForPayments},
    {"exportGJE", &ExchangeJournal},
    {"importGJE", &ExchangeJournal},
    {"AMCAccntAskTxn2", &KeepQuestion},
};

}  // namespace

void AddHostCommands() {
    for (const HostCommand& command : kCommands) {
        KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), command.name, command.run));
    }
}
