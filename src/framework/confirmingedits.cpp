/*
 * Puts the questions that stand between a changed transaction and leaving it, and records it where
 * the answer calls for that. TxnOkToEdit first looks at what depends on the transaction; then Ask
 * goes through relinking, the transaction's own check, its TXNConfirm and the general question.
 * One Leaving travels through them, and a step that sets `handled` ends the chain with its answer.
 * Dropping the changes is left to the caller, who learns of it from the result. Apart from that,
 * services are told of voided transactions, and the user is asked about lines without a class.
 */
#include "src/framework/confirmingedits.h"

#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/relinking.h"
#include "host/documents/postingmodel/servicehelper.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/transactionform.h"

namespace {

// Pairs EnterModal with LeaveModal for one scope, so that each return from TxnOkToEdit is covered,
// also the one after a failed Record. A copy would leave twice, hence none can be made.
class ModalBracket {
  public:
    explicit ModalBracket(CTransaction* transaction) : m_transaction(transaction) {
        m_transaction->EnterModal();
    }
    ModalBracket(const ModalBracket&) = delete;
    ModalBracket& operator=(const ModalBracket&) = delete;
    ~ModalBracket() { m_transaction->LeaveModal(); }

  private:
    CTransaction* m_transaction;
};

struct Leaving {
    CTransaction* transaction;
    bool movingOn, alwaysAsk, movingOnFromNew;
    CTransactionForm* form;

    bool handled = false;  // somebody has asked already

    bool IsStored() const { return transaction->GetEditState() == kEditStored; }
    // One of the three makes a yes record at once. With none set, a yes becomes kGoAhead and
    // nothing has been recorded here.
    bool SavesHere() const { return movingOn || alwaysAsk || movingOnFromNew; }
};

// --- Transactions that others depend on; kNotAsked: nothing speaks against it ---

FormQueryCloseActionType AskAboutDependents(const CTransaction& transaction) {
    constexpr int16_t kPrepaidEntry = 3058, kCreditsTitle = 365, kCreditsText = 366;
    TViewType view = transaction.GetTViewType();
    uint32_t recNum = transaction.GetRecNum();
    if (view == TVIEW_INVOICE || transaction.GetEditState() != kEditStored || IsCondenseInProgress())
        return kNotAsked;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    bool isPrepaid = PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(recNum, view);
    if (view == TVIEW_GENJRNL && isPrepaid) {
        message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kTextsWarnings,
                               "Edit transaction", kPrepaidEntry);
        return kStay;
    }
    // A prepayment skips the question about credits. A no to that question drops the changes; a
    // yes gives kNotAsked, so the ordinary questions still follow.
    bool hasCredits = !isPrepaid && CTransferOfCreditsCaller::IsTransferOfCreditsApplied(recNum);
    return hasCredits && !message.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kCreditsTitle, kCreditsText)
               ? kLeaveWithoutRecording
               : kNotAsked;
}

// --- The questions in their order; each may end them by setting `handled` ---

YNC_Tag AskConfirmation(Leaving& leaving) {
    TXNConfirm* confirm = leaving.transaction->GetConfirm();
    _BOConfirmType answer =
        leaving.IsStored()
            ? confirm->ConfirmOkToEdit(leaving.alwaysAsk, leaving.movingOn, &leaving.handled)
            : confirm->ConfirmOkToNew(leaving.alwaysAsk, leaving.movingOnFromNew, &leaving.handled);
    if (answer == kConfirmNo) return kAnswerNo;
    return answer == kConfirmCancel ? kAnswerCancel : kAnswerYes;
}

bool WantsGeneralQuestion(const Leaving& leaving) {
    if (leaving.alwaysAsk) return true;
    // Which flag counts depends on the state: movingOn for a stored transaction, movingOnFromNew
    // for another. The user's preference must agree, unless alwaysAsk has settled it above.
    bool movesOn = leaving.IsStored() ? leaving.movingOn : leaving.movingOnFromNew;
    return movesOn && PrefGetPrefHandle()->GetWarnOnEdit();
}

YNC_Tag AskGenerally(Leaving& leaving) {
    constexpr int16_t kTitle = 1, kStoredText = 81, kNewText = 82;
    if (leaving.form) {
        YNC_Tag answer = leaving.form->ShowOkToRecordMessage(&leaving.handled);
        // If the form leaves `handled` false its answer is discarded, and the question below is
        // put instead.
        if (leaving.handled) return answer;
    }
    const TEditTag& edit = *leaving.transaction->GetTEditHandle();
    const Util::TString question =
        leaving.IsStored() ? FilledText(kTextsQuestions, kStoredText, DescribeTransaction(*edit.oldT))
                           : FilledText(kTextsQuestions, kNewText, DescribeTransaction(*edit.t));
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, question);
}

YNC_Tag Ask(Leaving& leaving) {
    CTransaction* transaction = leaving.transaction;
    YNC_Tag answer = kAnswerYes;
    if (leaving.IsStored())
        answer = ConfirmRelink(transaction, leaving.movingOn || leaving.alwaysAsk, &leaving.handled);
    // ConfirmSave is skipped when relinking was not answered with yes. Without `handled` neither
    // answer stands: AskConfirmation replaces it.
    if (answer == kAnswerYes) answer = transaction->ConfirmSave(&leaving.handled);
    if (leaving.handled) return answer;
    answer = AskConfirmation(leaving);
    if (leaving.handled || !WantsGeneralQuestion(leaving)) return answer;
    return AskGenerally(leaving);
}

}  // namespace

FormQueryCloseActionType TxnOkToEdit(CTransaction* transaction, bool movingOn, bool alwaysAsk,
                                     bool movingOnFromNew, CTransactionForm* form) {
    // For a transaction deleted elsewhere no question is put and no Record is tried.
    if (transaction->GetEditState() == kEditDeletedElsewhere) return kLeaveWithoutRecording;
    FormQueryCloseActionType early = AskAboutDependents(*transaction);
    if (early != kNotAsked) return early;

    ModalBracket bracket(transaction);
    Leaving leaving{transaction, movingOn, alwaysAsk, movingOnFromNew, form};
    YNC_Tag answer = Ask(leaving);
    // A failed Record turns the yes into kStay, so the transaction is not left with its changes
    // unrecorded.
    if (answer == kAnswerYes && leaving.SavesHere() && FAILED(transaction->Record())) return kStay;
    if (answer == kAnswerNo) return kLeaveWithoutRecording;
    return answer == kAnswerCancel ? kStay : kGoAhead;
}

void TxnTellServicesOfVoid(CTransaction* transaction) {
    if (transaction->GetVoidedPaycheck()) {
        if (CServiceHelper* helper = transaction->GetServiceHelper()) helper->ConfirmPendingVoid();
        // Cleared so that the next save, which comes here too, does not confirm the same void
        // again.
        transaction->SetVoidedPaycheck(false);
    }
    if (!transaction->GetOnlineInvoiceId()->IsEmpty() && transaction->IsVoid())
        CEInvoiceManager::ProcessVoidInvoiceRequest(dynamic_cast<CInvoice*>(transaction));
}

bool TxnDisplayClassMissingPrompt(EClassMissingMsg kind) {
    constexpr int16_t kTexts[] = {1314, 1315, 1322, 1463, 1517};
    constexpr int32_t kRecord = 0, kGoBack = 1, kHelp = 2;
    // Kinds 1 to 4 have their own text, for instance 2 gives 1322. Zero and values outside the
    // enumeration take the first, 1314, which keeps the index within the table.
    bool isKnown = kind > kClassMissingOnLines && kind <= kClassMissingOnPayments;
    // Help leads back to the question, as would an answer that is none of the three buttons.
    // Record Anyway ends the loop with true, Go Back with false.
    for (;;) {
        int32_t answer =
            MessageContextContainer(__FILE__, __LINE__, __func__)
                .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kTextsWarnings,
                                "Items not assigned classes", kTexts[isKnown ? kind : 0],
                                {"&Record Anyway", "&Go Back", "&Help"}, kRecord, kGoBack);
        if (answer == kRecord || answer == kGoBack) return answer == kRecord;
        if (answer == kHelp)
            ExecuteCommand(
                "kxw:kxhelp?action=show&hapid=HAP_NO_ITEMS_ASSIGNED_CLASS_MSG&scope=topic&"
                "mode=default");
    }
}
