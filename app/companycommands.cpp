/*
 * Registers the commands that make and open a company and carries out both along one path: take a
 * file, paint the desktop, open it, then either tell why it did not open or note it as the latest
 * and restore its windows. The menu commands post that work to the message loop, while
 * OpenCompanyOnDesktop does it at once.
 */
#include "app/companycommands.h"

#include <filesystem>

#include "app/lastcompanies.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/ops.h"
#include "host/program/apphost/application.h"
#include "host/program/desktop/desktop.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"

namespace {

constexpr char kCompanies[] = "Companies (*.brennick)";

// Its owner is asked at once to say more about it.
CompanyOpenResult Create(const char* path) {
    const CompanyOpenResult result = CreateNamedCompany(path);
    if (result == CompanyOpenResult::kOpened) ExecuteCommandDelayed("kxw:preferences");
    return result;
}

// `open` is all that differs between making and opening a company. An empty file name ends it
// here, before anything is painted or opened.
void OpenWith(CompanyOpenResult (*open)(const char* path), const Util::TString& file) {
    if (file.IsEmpty()) return;
    const WaitCursor wait;
    Desktop::Paint();
    CompanyOpenResult result = open(file.c_str());
    if (result != CompanyOpenResult::kOpened) return TellWhyNotOpen(result, file.c_str());
    // NoteOpenCompany reads the path of the current company, so it may run only after a successful
    // open.
    NoteOpenCompany();
    RestoreDesktop();
}

// The company that is open closes its windows first, so both wait until the command is done.
int32_t New(const CArguments&, const KXCommandMap*) {
    MessageLoop::Post([] { OpenWith(&Create, AskForUnusedFile("New Company", kCompanies)); });
    return kOk;
}
int32_t Open(const CArguments&, const KXCommandMap*) {
    MessageLoop::Post([] { OpenWith(&OpenCompany, AskForFile("Open Company", kCompanies)); });
    return kOk;
}

}  // namespace

void AddCompanyCommands() {
    KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "new_company", &New));
    KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "open_company", &Open));
    AddLastCompaniesToMenu();
}

void OpenCompanyOnDesktop(const std::string& file) {
    OpenWith(&OpenCompany, file.c_str());
}

void TellWhyNotOpen(CompanyOpenResult result, const std::string& file) {
    std::string text = file + "\n\n" + OpenResultText(result);
    KXWarnMsgO(0, KX_HERE, text.c_str());
}

CompanyOpenResult CreateNamedCompany(const char* path) {
    const CompanyOpenResult result = CreateCompany(path);
    // The stem drops the folder and the last extension: "/books/Oak Farm.brennick" becomes "Oak
    // Farm". If no company was made, the preferences are left alone.
    if (result == CompanyOpenResult::kOpened)
        PrefGetPrefHandle()->SetCompanyName(std::filesystem::path(path).stem().c_str());
    return result;
}
