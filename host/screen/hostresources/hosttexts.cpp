#include "host/screen/hostresources/hosttexts.h"

#include <algorithm>
#include <charconv>

#include "host/ground/baseruntime/resources.h"

namespace {

const ResourceNode* FindText(HINSTANCE module, int16_t list, int32_t entry) {
    const ResourceNode* texts = FindResource(module, kResTexts, list);
    return texts ? texts->Find(std::to_string(entry).c_str()) : nullptr;
}

HostMessageBox FindBox(int16_t list, int32_t number, int32_t okAnswer) {
    static const ResourceNode kNone;
    const ResourceNode* found = FindText(GetKXWinInstance(), list, number);
    const ResourceNode& message = found ? *found : kNone;
    HostMessageBox box;
    box.icon = int16_t(message.Number("icon", box.icon));
    box.title = message.Text("title").c_str();
    box.text = message.value.c_str();
    box.remembersNo = message.Number("remembersNo") != 0;
    box.mayLoseWork = message.Number("mayLoseWork") != 0;
    if (const ResourceNode* buttons = message.Find("buttons")) {
        for (const ResourceNode& button : buttons->children) {
            int32_t answer = 0;
            std::from_chars(button.key.data(), button.key.data() + button.key.size(), answer);
            box.buttons.push_back({answer, button.value.c_str()});
        }
    }
    if (box.buttons.empty()) box.buttons.push_back({okAnswer, HostText(kTextsCaptions, kCaptionOk)});
    const int32_t mainAnswer = int32_t(message.Number("main", box.buttons.front().answer));
    const auto main = std::ranges::find(box.buttons, mainAnswer, &HostMessageBox::Button::answer);
    if (main != box.buttons.end()) box.mainButton = int32_t(main - box.buttons.begin());
    return box;
}

}  // namespace

Util::TString HostText(int16_t list, int32_t entry) {
    const ResourceNode* text = FindText(GetKXWinInstance(), list, entry);
    return text ? text->value.c_str() : "";
}

bool IsTitleText(HINSTANCE module, int16_t list, int32_t entry) {
    const ResourceNode* text = FindText(module, list, entry);
    return text && text->Find("title");
}

HostMessageBox FindActionMessage(int32_t number) {
    return FindBox(kTextsActionMessages, number, 0);
}
HostMessageBox FindOneTimeMessage(int32_t number) {
    HostMessageBox box = FindBox(kTextsOneTimeMessages, number, 1);
    const ResourceNode* text = FindText(GetKXWinInstance(), kTextsOneTimeMessages, number);
    const bool onlyExplains = box.buttons.size() == 1;
    box.isToldOnce = text ? text->Number("once", onlyExplains) != 0 : onlyExplains;
    box.isAboutMoney = box.remembersNo || (text && text->Number("once", 1) == 0);
    return box;
}
