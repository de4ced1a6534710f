#include "host/screen/commandshell/onetimemessages.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <set>

#include "host/books/settingsstore/user.h"
#include "host/books/storekernel/settings.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/view.h"

namespace {

// What speaks of the money at hand is switched off in its company alone.
bool IsNotedInCompany(int32_t number) {
    return GetCurrentUser() && FindOneTimeMessage(std::abs(number)).isAboutMoney;
}
std::string AreaInCompany() {
    return std::string("one-time messages of ") + GetCurrentUser()->GetName().c_str();
}

// One number a line, a negative one where the answer was no. It is read each time: another program of the
// same user may have added to it.
std::string FileName() {
    return UserSettingsFolder() + "onetimemessages";
}

bool IsNoted(int32_t wanted) {
    Util::TString value;
    if (IsNotedInCompany(wanted))
        return ReadSetting(AreaInCompany(), std::to_string(wanted).c_str(), value);
    std::ifstream file(FileName());
    for (int32_t noted = 0; file >> noted;) {
        if (noted == wanted) return true;
    }
    return false;
}
void Note(int32_t number) {
    if (IsNotedInCompany(number))
        StoreSetting(AreaInCompany(), std::to_string(number).c_str(), "1");
    else
        std::ofstream(FileName(), std::ios::app) << number << '\n';
}

}  // namespace

bool OneTimeMessageAsked(int32_t id) {
    return IsNoted(id) || IsNoted(-id);
}

void SetOneTimeMessageAsked(int32_t id) {
    if (!OneTimeMessageAsked(id)) Note(id);
}

int32_t OneTimeMessage(HINSTANCE, int32_t id, HWND, const char* text, const char* detail) {
    if (OneTimeMessageAsked(id)) return IsNoted(-id) ? kOneTimeNo : kOneTimeYes;
    HostMessageBox message = FindOneTimeMessage(id);
    OpenMessageBox box;
    box.icon = message.icon;
    box.title = message.title;
    box.text = text && *text ? text : message.text.c_str();
    if (detail && *detail) box.text += Util::TString("\n\n") + detail;
    for (const HostMessageBox::Button& button : message.buttons) box.buttons.push_back(button.caption);
    box.defaultButton = message.mainButton;
    box.mayLoseWork = message.mayLoseWork;
    auto escape = std::ranges::find(message.buttons, kOneTimeCancel, &HostMessageBox::Button::answer);
    if (escape == message.buttons.end())
        escape = std::ranges::find(message.buttons, kOneTimeNo, &HostMessageBox::Button::answer);
    box.cancelButton = int32_t(std::min(escape, message.buttons.end() - 1) - message.buttons.begin());
    box.hasDontShowAgain = !message.isToldOnce;
    int32_t answer = message.buttons[size_t(RunMessageBox(box))].answer;
    // Switched off most answer yes from then on, so a no must be asked again.
    if (message.isToldOnce || (box.dontShowAgain && answer == kOneTimeYes)) SetOneTimeMessageAsked(id);
    if (box.dontShowAgain && answer == kOneTimeNo && message.remembersNo) Note(-id);
    return answer;
}
