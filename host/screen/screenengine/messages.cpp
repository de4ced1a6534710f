#include "host/screen/screenengine/messages.h"

#include <algorithm>
#include <filesystem>

#include "host/books/commonkit/usercontact.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/view.h"

namespace {

// --- The buttons of each sort of box; their answers are their places. The last one is the close box's too.
// ---

struct ButtonRow {
    int16_t buttons;
    std::vector<int32_t> captions;
};
const std::vector<ButtonRow>& StandardButtons() {
    static const std::vector<ButtonRow> rows{
        {kButtonsYesNo, {kCaptionYes, kCaptionNo}},
        {kButtonsOkCancel, {kCaptionOk, kCaptionCancel}},
        {kButtonsYesNoCancel, {kCaptionYes, kCaptionNo, kCaptionCancel}},
        {kButtonsOk, {kCaptionOk}},
        {kButtonsContinueCancel, {kCaptionContinue, kCaptionCancel}},
    };
    return rows;
}

std::vector<Util::TString> CaptionsOf(int16_t buttons) {
    const auto& rows = StandardButtons();
    auto row = std::find_if(rows.begin(), rows.end(),
                            [buttons](const ButtonRow& r) { return r.buttons == buttons; });
    std::vector<Util::TString> captions;
    if (row != rows.end()) {
        for (int32_t caption : row->captions) captions.push_back(HostText(kTextsCaptions, caption));
    }
    if (captions.empty()) captions.push_back(HostText(kTextsCaptions, kCaptionOk));
    return captions;
}

void Log(const Util::SourceContext& source, const OpenMessageBox& box) {
    Util::Ops::MessageFunctor(Util::GetOps(), 4, 5, source.file, source.line, source.function,
                              source.signature)("Message: %s", box.text.c_str());
}

int32_t Show(const Util::SourceContext& source, OpenMessageBox& box) {
    Log(source, box);
    if (box.buttons.empty()) box.buttons = CaptionsOf(kButtonsOk);
    if (box.cancelButton < 0) box.cancelButton = int32_t(box.buttons.size()) - 1;
    return RunMessageBox(box);
}

OpenMessageBox MakeBox(int16_t icon, const Util::TString& title, const Util::TString& text, int16_t buttons,
                       bool isHtml = false) {
    OpenMessageBox box;
    box.icon = icon;
    box.title = title;
    box.text = text;
    box.isHtml = isHtml;
    box.buttons = CaptionsOf(buttons);
    box.mayLoseWork = true;
    return box;
}

// --- Messages by number ---

void ShowNumbered(int16_t icon, int16_t list, const Util::SourceContext& source, const MsgText& text,
                  bool isHtml, const char* argument) {
    Util::TString shown = text.Get(GetKXWinInstance(), list);
    if (argument) shown.FormatParams(shown, argument);
    OpenMessageBox box = MakeBox(icon, "", shown, kButtonsOk, isHtml);
    Show(source, box);
}

// Title and text of a box may come in either order: the entry that is marked as a title is it.
struct TitleAndText {
    Util::TString title, text;
};
TitleAndText InOrder(HINSTANCE module, int16_t list, const MsgText& title, const MsgText& text) {
    bool isSwapped = !text.IsText() && IsTitleText(module, list, text.GetEntry()) &&
                     (title.IsText() || !IsTitleText(module, list, title.GetEntry()));
    const MsgText& first = isSwapped ? text : title;
    const MsgText& second = isSwapped ? title : text;
    return {first.Get(module, list), second.Get(module, list)};
}

constexpr int32_t kNoButton = 1;

// --- For the libraries below ---

void TellPlainly(const char* text) {
    OpenMessageBox box = MakeBox(kIconWarning, "", text, kButtonsOk);
    Show(KX_HERE, box);
}

bool AskPassword(const char* question, Util::TString& typed) {
    OpenMessageBox box = MakeBox(kIconQuestion, "", question, kButtonsOkCancel);
    box.input = BoxInput::kPassword;
    bool isGiven = Show(KX_HERE, box) == 0;
    typed = box.typed;
    return isGiven;
}

bool AskPlainly(const char* question) {
    OpenMessageBox box = MakeBox(kIconQuestion, "", question, kButtonsYesNo);
    box.defaultButton = kNoButton;  // it is about the closed year
    return Show(KX_HERE, box) == 0;
}

const bool kContact = [] {
    GetUserContact().tell = &TellPlainly;
    GetUserContact().askPassword = &AskPassword;
    GetUserContact().ask = &AskPlainly;
    return true;
}();

}  // namespace

Util::TString MsgText::Get(HINSTANCE module, int16_t list) const {
    Util::TString text = m_text;
    if (!m_isText) Util::GetResourceManager()->LoadString(module, list, int16_t(m_entry), text);
    return text;
}

void KXWarnMsgO(int32_t, const Util::SourceContext& source, MsgText text, bool html, const char* argument) {
    ShowNumbered(kIconWarning, kTextsWarnings, source, text, html, argument);
}
void KXWarnMsgO2(int32_t unused, const Util::SourceContext& source, MsgText text, bool html,
                 const char* argument) {
    KXWarnMsgO(unused, source, text, html, argument);
}
void KXWarnMsgO3(int32_t unused, const Util::SourceContext& source, MsgText text, bool html,
                 const char* argument) {
    KXWarnMsgO(unused, source, text, html, argument);
}
void KXErrorMsgO(int32_t, const Util::SourceContext& source, MsgText text, bool html, const char* argument) {
    ShowNumbered(kIconStop, kTextsErrors, source, text, html, argument);
}
void KXInfoMsgO(int32_t, const Util::SourceContext& source, MsgText text, bool html, const char* argument) {
    ShowNumbered(kIconInformation, kTextsInformation, source, text, html, argument);
}

bool KXConfirmMsgO(int, const Util::SourceContext& source, MsgText text, MsgText caption, bool defaultYes) {
    HINSTANCE host = GetKXWinInstance();
    OpenMessageBox box = MakeBox(kIconQuestion, caption.Get(host, kTextsConfirmations),
                                 text.Get(host, kTextsConfirmations), kButtonsYesNo);
    box.defaultButton = defaultYes ? 0 : kNoButton;
    return Show(source, box) == 0;
}

void WarnMsgO(int, const Util::SourceContext& source, HINSTANCE module, int16_t list, int16_t entry,
              bool html) {
    OpenMessageBox box = MakeBox(kIconWarning, "", MsgText(entry).Get(module, list), kButtonsOk, html);
    Show(source, box);
}

int32_t KXActionMessageO(int, const Util::SourceContext& source, HINSTANCE, int32_t message,
                         const ActMsgText* texts, bool) {
    HostMessageBox wanted = FindActionMessage(message);
    OpenMessageBox box;
    box.icon = wanted.icon;
    box.title = wanted.title;
    for (const char* part : {texts ? texts->first : "", texts ? texts->main : "", wanted.text.c_str(),
                             texts ? texts->second : ""}) {
        if (!*part) continue;
        if (!box.text.IsEmpty()) box.text += "\n\n";
        box.text += part;
    }
    for (const HostMessageBox::Button& button : wanted.buttons) box.buttons.push_back(button.caption);
    box.defaultButton = wanted.mainButton;
    return wanted.buttons[size_t(Show(source, box))].answer;
}

// --- Files ---

namespace {

Util::TString AskForPath(BoxInput input, const Util::TString& title, const char* name, const char* kind) {
    OpenMessageBox box = MakeBox(kIconQuestion, title, EngineText(kTextWhichFile), kButtonsOkCancel);
    box.input = input;
    box.typed = name;
    box.fileKind = kind;
    if (Show(KX_HERE, box) != 0) return "";
    return input == BoxInput::kFile ? box.typed : WithEndingOf(kind, box.typed);
}

}  // namespace

Util::TString WithEndingOf(const char* kind, const Util::TString& file) {
    const std::string_view offered(kind);
    const size_t begin = offered.find("*.");
    if (begin == offered.npos || file.IsEmpty()) return file;
    const std::string ending(offered.substr(begin + 1, offered.find(')') - begin - 1));
    const bool hasIt = Util::TString(std::filesystem::path(file.c_str()).extension().c_str()) == ending.c_str();
    return hasIt ? file : file + ending.c_str();
}
Util::TString AskForFile(const Util::TString& title, const char* kind) {
    return AskForPath(BoxInput::kFile, title, "", kind);
}
Util::TString AskForNewFile(const Util::TString& title, const char* name, const char* kind) {
    return AskForPath(BoxInput::kNewFile, title, name, kind);
}
Util::TString AskForUnusedFile(const Util::TString& title, const char* kind) {
    return AskForPath(BoxInput::kUnusedFile, title, "", kind);
}

// --- Questions ---

int32_t MessageContextContainer::KXMSG_MessageO(HINSTANCE module, HWND, int16_t icon, int16_t buttons,
                                                int16_t list, MsgText title, MsgText text,
                                                const std::vector<MsgText>& captions, int defaultButton,
                                                int cancelButton) {
    return ShowBox(module, icon, buttons, list, title, text, captions, defaultButton, false, cancelButton);
}

int32_t MessageContextContainer::KXMSG_MessageOHTML(HINSTANCE module, HWND, int16_t icon, int16_t buttons,
                                                    int16_t list, MsgText title, MsgText text) {
    return ShowBox(module, icon, buttons, list, title, text, {}, 0, true);
}
void MessageContextContainer::InfoMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text) {
    ShowBox(module, kIconInformation, kButtonsOk, list, title, text, {}, 0, false);
}
void MessageContextContainer::InfoMsgOHTML(HINSTANCE module, int16_t list, MsgText title, MsgText text) {
    ShowBox(module, kIconInformation, kButtonsOk, list, title, text, {}, 0, true);
}

int32_t MessageContextContainer::ShowBox(HINSTANCE module, int16_t icon, int16_t buttons, int16_t list,
                                         const MsgText& title, const MsgText& text,
                                         const std::vector<MsgText>& captions, int defaultButton, bool html,
                                         int cancelButton) {
    TitleAndText shown = InOrder(module, list, title, text);
    OpenMessageBox box = MakeBox(icon, shown.title, shown.text, buttons, html);
    if (!captions.empty()) box.buttons.clear();
    for (const MsgText& caption : captions) box.buttons.push_back(caption.Get(module, list));
    box.defaultButton = std::clamp(defaultButton, 0, int(box.buttons.size()) - 1);
    constexpr int16_t kAboutRecords = 2095;  // Quick Add or Set Up: neither loses anything
    box.mayLoseWork = captions.empty() || list != kAboutRecords;
    box.cancelButton = cancelButton;
    return Show(m_source, box);
}

int32_t MessageContextContainer::YesNoMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text,
                                           int defaultYes, bool html) {
    int defaultButton = defaultYes ? 0 : kNoButton;
    return ShowBox(module, kIconQuestion, kButtonsYesNo, list, title, text, {}, defaultButton, html) == 0;
}

YNC_Tag MessageContextContainer::YesNoCancelMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text,
                                                 int defaultYes, bool html) {
    constexpr YNC_Tag kAnswers[] = {kAnswerYes, kAnswerNo, kAnswerCancel};
    int defaultButton = defaultYes ? 0 : kNoButton;
    return kAnswers[ShowBox(module, kIconQuestion, kButtonsYesNoCancel, list, title, text, {}, defaultButton,
                            html)];
}

// --- What the engine itself says ---

namespace {
constexpr int16_t kTextsFormEngine = 2080;
}

Util::TString EngineText(int32_t number, const char* argument) {
    Util::TString text;
    text.FormatParams(HostText(kTextsFormEngine, number), Util::Excerpt(argument).c_str());
    return text;
}
void WarnEngine(int32_t number, const char* argument) {
    OpenMessageBox box = MakeBox(kIconWarning, "", EngineText(number, argument), kButtonsOk);
    Show(KX_HERE, box);
}
bool AskEngine(int32_t number, const char* argument) {
    OpenMessageBox box = MakeBox(kIconQuestion, "", EngineText(number, argument), kButtonsYesNo);
    return Show(KX_HERE, box) == 0;
}

void MU_Message::ShowMessage() const {
    OpenMessageBox box = MakeBox(kIconInformation, "", m_text, kButtonsOk);
    Show(KX_HERE, box);
}
