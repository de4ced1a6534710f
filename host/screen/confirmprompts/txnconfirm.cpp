#include "host/screen/confirmprompts/txnconfirm.h"

#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/naming.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"

namespace {

// Entries of the texts; the title of a question stands before it.
constexpr int16_t kTexts = 2091;
constexpr int32_t kNumberUsed = 4, kEnteredTwice = 10, kNumberChanged = 6;

_BOConfirmType AskYesNo(int32_t title, MsgText text, bool beginsWithYes) {
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    return message.YesNoMsgO(GetKXWinInstance(), kTexts, title, text, beginsWithYes) == 1 ? kConfirmYes
                                                                                          : kConfirmNo;
}

}  // namespace

_BOConfirmType TXNConfirmUI::ConfirmOkToEdit(bool, bool, bool* handled) {
    constexpr int32_t kTitle = 31, kReconciled = 32, kRecordChanges = 34;
    if (!IsReconciled(FormWinGetRecNo(GetFormWin()))) return kConfirmYes;
    *handled = true;
    Util::TString text;
    text.FormatParams(HostText(kTexts, kReconciled) + " " + HostText(kTexts, kRecordChanges),
                      BeginSentence(DescribeTransaction(FormWinGetRecNo(GetFormWin()))));
    const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .YesNoCancelMsgO(GetKXWinInstance(), kTexts, kTitle, text);
    return answer == kAnswerYes ? kConfirmYes : answer == kAnswerNo ? kConfirmNo : kConfirmCancel;
}

_BOConfirmType TXNConfirmUI::AllowDuplicateDocNum(const char* other, bool isSame) {
    return AskYesNo(kNumberUsed - 1, FilledText(kTexts, isSame ? kEnteredTwice : kNumberUsed, other),
                    !isSame);
}

void TXNConfirmUI::DocNumChanged(const char* given) {
    KXInfoMsgO(0, KX_HERE, FilledText(kTexts, kNumberChanged, given));
}

// Many answer with Enter, unread: that deletes nothing, and pays nothing twice.
_BOConfirmType TXNConfirmUI::Ask(int32_t question, const Util::TString& text) {
    return AskYesNo(question, text, question != kAskDelete && question != kAskPaidTwice);
}

void TXNConfirmUI::Tell(const Util::TString& text) {
    KXWarnMsgO(0, KX_HERE, text);
}
