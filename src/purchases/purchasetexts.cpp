/*
 * Prepares texts for labels and shows the questions and warnings of the purchase forms. The host's
 * filled texts supply the wording, with `about` put in.
 */
#include "src/purchases/purchasetexts.h"

#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"

// Doubles each ampersand, so "R&D" becomes "R&&D" and shows as one.
Util::TString AsLabelText(const Util::TString& text) {
    std::string label;
    for (char c : std::string_view(text.c_str())) label.append(c == '&' ? 2 : 1, c);
    return label.c_str();
}

bool AskYesNo(int16_t list, int16_t title, int16_t text, const Util::TString& about) {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), list, title, FilledText(list, text, about));
}

// The number picks both the text and the message to remember.
bool TellOnce(int32_t message, const Util::TString& about) {
    const Util::TString text = FilledText(kTextsOneTimeMessages, message, about);
    return OneTimeMessage(nullptr, message, nullptr, text, nullptr) == kOneTimeYes;
}

void TellAboutIntercompany(int32_t warning, const char* title) {
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kTextsWarnings, title,
                        warning);
}
