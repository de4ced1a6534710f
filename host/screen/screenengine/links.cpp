// Links in a window: objects that are one line to click, and HTML texts with several links in them.

#include <algorithm>

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/screentext.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr std::string_view kCallback = "callback://", kCommand = "kxw:", kPage = "kxks2://";

LinkMsgTag AskForm(FormObjTag* object) {
    LinkMsgTag link;
    SendEvent(object, kFormLinkTexts, reinterpret_cast<int64_t>(&link));
    return link;
}

}  // namespace

// A form that answers only blanks lays the link over the layout's text.
void ReadLink(FormObjTag* object) {
    const Util::TString text = AskForm(object).text;
    if (ScreenText::Trimmed(text.c_str()).empty()) return;
    object->title = text;
    GetEngineView().ObjectChanged(object);
}

bool FollowLink(FormObjTag* object) {
    const LinkMsgTag link = AskForm(object);
    if (link.command.IsEmpty()) return false;
    RunUserCommand(object->manager->window, link.command.c_str());
    return true;
}

void Input::ClickLink(FormObjTag* html, const char* target) {
    if (!TakesInput(html) || !html->IsEnabled()) return;
    FormWinTag* window = html->manager->window;
    std::string_view rest = target;
    const bool isPage = rest.starts_with(kPage);
    if (isPage) rest.remove_prefix(kPage.size());
    if (rest.starts_with(kCommand)) {
        const std::string command(rest);
        if (isPage && html->linkProcedure)  // which only hears of it
            html->linkProcedure(html, kLinkClicked, reinterpret_cast<int64_t>(command.c_str()), 0);
        RunUserCommand(window, command.c_str());
        return;
    }
    if (!rest.starts_with(kCallback) || !html->linkProcedure) return;
    rest.remove_prefix(kCallback.size());
    WindowAtWork atWork(window);
    if (!StoreAllTyped(window)) return;
    html->linkProcedure(html, kLinkClicked, reinterpret_cast<int64_t>(std::string(rest).c_str()), 0);
}
