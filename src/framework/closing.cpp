// Leaving a transaction that was changed: record it, drop the changes, or stay.

#include <algorithm>

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/viewtable.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"

namespace {

// The window stays open and shows something else afterwards.
bool IsMovingOn(int16_t button) {
    constexpr int16_t kMovingOn[] = {kButtonOk,   kButtonSaveReload, kButtonPrevious,
                                     kButtonNext, kButtonNew,        kButtonPlainRestart};
    return std::ranges::find(kMovingOn, button) != std::end(kMovingOn);
}

// The window is wanted for another transaction while it lies behind others, so the question names both.
YNC_Tag AskToEmptyWindow(TViewType view, int16_t button) {
    constexpr int16_t kTexts = 14519, kWindowWanted = 1, kRecordFirst = 2, kANew = 3, kAnother = 5;
    constexpr int32_t kMessage = 15110, kDontRecord = 54, kCancel = 55;
    const int16_t wanted = button == kButtonForNew ? kANew : kAnother;
    auto text = [](int16_t entry) { return HostText(kTexts, entry); };
    char viewName[64] = "";
    TViewToName(viewName, sizeof viewName, view);
    std::string kind = Util::FoldCase(viewName);

    Util::TString first, second;
    first.Format(text(kWindowWanted), text(wanted).c_str(), kind.c_str());
    // The entry after the wanted one belongs to the second sentence: 3 is followed by 4 for
    // kButtonForNew, and 5 by 6 otherwise.
    second.Format(text(kRecordFirst), kind.c_str(), text(int16_t(wanted + 1)).c_str(), kind.c_str());
    ActMsgText texts;
    Util::CopyText(texts.main, first);
    Util::CopyText(texts.second, second);
    int32_t answer = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kMessage, &texts, false);
    // Whatever is neither 54 nor 55 counts as yes.
    return answer == kDontRecord ? kAnswerNo : answer == kCancel ? kAnswerCancel : kAnswerYes;
}

}  // namespace

FormQueryCloseActionType CTransactionForm::OnQueryClose(int16_t button, bool force) {
    CTransaction* transaction = GetTransaction();
    // `force` skips this test, so an unchanged transaction can be asked about too. A suppressed
    // confirmation, tested next, holds even then.
    if (!force && !transaction->HasChanged()) return kGoAhead;
    if (transaction->IsConfirmSuppressed()) return kGoAhead;
    // A proposed transaction that is left by force, Previous or Next is dropped without a
    // question; with another button it is asked about like the rest.
    const bool isLeft = force || button == kButtonPrevious || button == kButtonNext;
    FormQueryCloseActionType answer = kLeaveWithoutRecording;  // what was proposed can be had again
    if (!isLeft || !transaction->IsProposed()) {
        // ShowOkToRecordMessage reads this button when TxnOkToEdit calls back into the form. The
        // zero afterwards keeps a later question from taking it for its own.
        m_closeButton = button;
        answer = ConfirmOkToEdit(IsMovingOn(button), force);
        m_closeButton = 0;
    }
    // TxnOkToEdit merely answers. The changes are dropped here, for a proposed transaction as well
    // as after a no.
    if (answer == kLeaveWithoutRecording) transaction->Revert();
    return answer;
}

FormQueryCloseActionType CTransactionForm::ConfirmOkToEdit(bool movingOn, bool force) {
    // The false is movingOnFromNew: for a transaction never recorded the general question comes
    // with `force` alone, while a yes still records it when movingOn is set.
    return TxnOkToEdit(GetTransaction(), movingOn, force, false, this);
}

YNC_Tag CTransactionForm::ShowOkToRecordMessage(bool* asked) {
    constexpr int16_t kTexts = 14539, kTitle = 1, kQuestion = 2;
    if (m_closeButton == kButtonForNew || m_closeButton == kButtonForStored) {
        *asked = true;
        return AskToEmptyWindow(GetView(), m_closeButton);
    }
    // `asked` is left untouched here, so AskGenerally ignores this yes and puts its own question
    // with three answers.
    if (m_allowsRevertDuringSave) return kAnswerYes;
    *asked = true;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    // No means stay. This question offers no way to drop the changes, so kAnswerNo does not come
    // out of it.
    return message.YesNoMsgO(GetTabrixInstance(), kTexts, kTitle, kQuestion) ? kAnswerYes : kAnswerCancel;
}
