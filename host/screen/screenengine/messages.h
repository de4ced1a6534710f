#pragma once
// The messages that the product shows: warnings, information, questions, and messages with named actions.
// Each returns when it is answered. Their texts come by number from the host's string lists, or as they are;
// an entry that is missing gives an empty text and never stops anything.

#include <vector>

#include "host/ground/base/answers.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/ops.h"

// A text of its own, or the number of an entry in the string list that the call names.
class MsgText {
  public:
    MsgText(int32_t entry) : m_entry(entry) {}
    MsgText(const char* text) : m_text(text ? text : ""), m_isText(true) {}
    MsgText(const Util::TString& text) : m_text(text), m_isText(true) {}

    bool IsText() const { return m_isText; }
    int32_t GetEntry() const { return m_entry; }
    Util::TString Get(HINSTANCE module, int16_t list) const;

  private:
    int32_t m_entry = 0;
    Util::TString m_text;
    bool m_isText = false;
};

enum MessageIcon : int16_t {
    kIconNone = 0,
    kIconStop = 2,
    kIconWarning = 3,
    kIconInformation = 4,
    kIconQuestion = 5,
};
enum MessageButtons : int16_t {
    kButtonsYesNo = 0,
    kButtonsOkCancel = 1,
    kButtonsYesNoCancel = 2,
    kButtonsOk = 3,
    kButtonsContinueCancel = 4,
    kButtonsGiven = 12,
    kButtonsGivenToo = 13,
};

// --- Warnings by number. The numbers and the entries of lists 2000 to 2003 are one numbering. ---

// `argument` replaces %1; the source is only logged. The three are alike.
void KXWarnMsgO(int32_t unused, const Util::SourceContext& source, MsgText text, bool html = false,
                const char* argument = nullptr);
void KXWarnMsgO2(int32_t unused, const Util::SourceContext& source, MsgText text, bool html = false,
                 const char* argument = nullptr);
void KXWarnMsgO3(int32_t unused, const Util::SourceContext& source, MsgText text, bool html = false,
                 const char* argument = nullptr);
void KXErrorMsgO(int32_t unused, const Util::SourceContext& source, MsgText text, bool html = false,
                 const char* argument = nullptr);
void KXInfoMsgO(int32_t unused, const Util::SourceContext& source, MsgText text, bool html = false,
                const char* argument = nullptr);
bool KXConfirmMsgO(int unused, const Util::SourceContext& source, MsgText text, MsgText caption = 0,
                   bool defaultYes = true);
void WarnMsgO(int unused, const Util::SourceContext& source, HINSTANCE module, int16_t list, int16_t entry,
              bool html = false);

// Keys and clicks reach the front window at once, so none wait for a modal one.
inline void ClearModalQueue() {}

// --- Messages with named actions ---

struct ActMsgText {
    char first[512] = "";
    char main[1536] = "";
    char second[1024] = "";
};
// Answers the number of the chosen action.
int32_t KXActionMessageO(int unused, const Util::SourceContext& source, HINSTANCE host, int32_t message,
                         const ActMsgText* texts, bool last);

// --- Files. The answer is a path, empty when the user cancelled. ---

// `kind` is what is offered, "Companies (*.brennick)"; empty: all files. A new file gets its ending.
Util::TString AskForFile(const Util::TString& title, const char* kind = "");
Util::TString AskForNewFile(const Util::TString& title, const char* name, const char* kind = "");
Util::TString AskForUnusedFile(const Util::TString& title, const char* kind);  // for who replaces none
Util::TString WithEndingOf(const char* kind, const Util::TString& file);  // "St. Anne" has none yet

// --- Questions with the texts of a string list. Title and text may come in either order. ---

class MessageContextContainer {
  public:
    MessageContextContainer(const char* file, int line, const char* function)
        : m_source(file, line, function) {}

    int32_t YesNoMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text, int defaultYes = 1,
                      bool html = false);  // 1 yes, 0 no
    YNC_Tag YesNoCancelMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text, int defaultYes = 1,
                            bool html = false);

    // Answers the index of the button, from 0. The close box answers as `cancelButton`, -1 the last one.
    int32_t KXMSG_MessageO(HINSTANCE module, HWND owner, int16_t icon, int16_t buttons, int16_t list,
                           MsgText title, MsgText text, const std::vector<MsgText>& captions = {},
                           int defaultButton = 0, int cancelButton = -1);
    int32_t KXMSG_MessageOHTML(HINSTANCE module, HWND owner, int16_t icon, int16_t buttons, int16_t list,
                               MsgText title, MsgText text);

    void InfoMsgO(HINSTANCE module, int16_t list, MsgText title, MsgText text);
    void InfoMsgOHTML(HINSTANCE module, int16_t list, MsgText title, MsgText text);

  private:
    int32_t ShowBox(HINSTANCE module, int16_t icon, int16_t buttons, int16_t list, const MsgText& title,
                    const MsgText& text, const std::vector<MsgText>& captions, int defaultButton, bool html,
                    int cancelButton = -1);

    Util::SourceContext m_source;
};
