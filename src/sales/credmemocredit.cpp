// What becomes of a credit memo's credit: it stays, goes back to the customer, or pays his invoices.

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/edittrans.h"
#include "src/edit/initvalues.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/recordingneeded.h"
#include "src/framework/resultreporting.h"
#include "src/receivables/giverefund.h"
#include "src/sales/applycreditmemotoinvoice.h"
#include "src/sales/credmemo.h"

namespace {

constexpr int32_t kNoCreditLeft = 1567, kIsPending = 1568, kNoOpenInvoice = 1569;

}  // namespace

// --- Saving ---

FormQueryCloseActionType CCreditMemoUI::OnQueryClose(int16_t button, bool force) {
    int32_t isHandled = 0;
    const FormQueryCloseActionType answer =
        GetOnlinePaymentUI()->OnQueryCloseEx(button, force, kStay, &isHandled);
    return isHandled ? answer : CCardSaleUI::OnQueryClose(button, force);
}

bool CCreditMemoUI::ConfirmChangedInvoice() {
    constexpr int16_t kQuestions = 2100, kTitle = 155, kDeleted = 156, kChanged = 157;
    const TargType invoice(Memo().GetMaster()->GetCreditedInvoice(), kFeatureLookOnly);
    Util::TString text;
    text.FormatParams(HostText(kQuestions, invoice.GetRecNum() ? kChanged : kDeleted),
                      Money2Str(BalAbs(Memo().GetAmount())), TitleOfTransaction(invoice.GetMasterRecNum()),
                      Money2Str(BalAbs(invoice.GetForeignAmount())), invoice.GetName().GetQualifiedName());
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, text, 0);
}

// Two clerks may each give the same invoice back, or one who has forgotten it.
bool CCreditMemoUI::ConfirmSecondMemo() {
    if (Memo().HasInvoiceChanged() && !ConfirmChangedInvoice()) return false;
    constexpr int16_t kQuestions = 2100, kTitle = 153, kText = 154;
    const uint32_t invoice = Memo().GetMaster()->GetCreditedInvoice();
    const TargType stored(Memo().GetSourceTargRecNum(), kFeatureLookOnly);
    const bool wasGivenBack = stored.GetName() == Memo().GetName() &&
                              BalAbs(Memo().GetAmount()) <= BalAbs(stored.GetForeignAmount());
    if (!invoice || wasGivenBack || IsZero(Memo().GetAmount())) return true;
    const uint32_t earlier =
        FindCreditMemoOf(invoice, Memo().GetName().GetRecNum(), *Memo().GetTEditHandle()->t->GetTarget(0));
    if (!earlier) return true;
    const Util::TString title = TitleOfTransaction(invoice);
    Util::TString text;
    text.FormatParams(HostText(kQuestions, kText), BeginSentence(DescribeTransaction(earlier)),
                      title.IsEmpty() ? Util::TString("the same invoice") : title);
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, text, 0);
}

bool CCreditMemoUI::OnPreLockValidate() {
    CMASParentFormUI& cards = *GetOnlinePaymentUI();
    if (!ConfirmSecondMemo() || !CCardSaleUI::OnPreLockValidate() ||
        cards.GetProcessReceivePmtState() == kProcessingRefused)
        return false;
    if (!cards.SendRequired()) return true;
    if (FAILED(cards.Send(GetWindow()))) return false;
    cards.CreateCreditCardJournalEntry();
    return true;
}

FormSaveReturnType CCreditMemoUI::OnSave(int16_t button) {
    const FormSaveReturnType result = CCardSaleUI::OnSave(button);
    if (SUCCEEDED(result)) AskAboutCredit();
    return result;
}

void CCreditMemoUI::AskAboutCredit() {
    const bool hasCredit = IsNonZero(Memo().GetRemainingCredit()) && !Memo().GetPending();
    if (hasCredit && !m_availableCreditHandled)
        ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:available_credit?showasOTM=IS_NOT_OTM"));
}

// Also when it is recorded to be printed or sent.
int32_t CCreditMemoUI::SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer,
                                                  bool checkSpelling, bool recheckEditable,
                                                  bool evenUnchanged) {
    if (ConfirmSecondMemo())
        return CCardSaleUI::SaveChangesAndContinueEdit(force, answer, checkSpelling, recheckEditable,
                                                       evenUnchanged);
    *answer = kStay;
    return kErrFailure;
}

void CCreditMemoUI::OnPreviewPrint(bool preview, TemplatePrintout printout) {
    const bool wasUnrecorded = OnIsFormDirty();
    CCardSaleUI::OnPreviewPrint(preview, printout);
    if (wasUnrecorded && !OnIsFormDirty()) AskAboutCredit();
}

// --- Using the credit ---

bool CCreditMemoUI::MayUseCredit() {
    const int32_t refusal = Memo().GetPending()                   ? kIsPending
                            : IsZero(Memo().GetRemainingCredit()) ? kNoCreditLeft
                                                                  : 0;
    if (refusal) KXWarnMsgO(0, KX_HERE, refusal);
    return !refusal;
}

void CCreditMemoUI::OnCreateRefundCheck() {
    constexpr int32_t kTitle = 1, kUsedUp = 1081, kStillEmpty = 1570;
    if (!FeaturePermissionAvailable(kCreditMemos, kActionChange, true)) return;
    if (Memo().GetPending()) return KXWarnMsgO(0, KX_HERE, kIsPending);
    if (IsNonZero(Memo().GetRemainingCredit())) {
        GiveRefundForm::Execute(this);
        return UpdateStatusBitmap();
    }
    const int32_t question = Memo().GetEditState() == kEditNew ? kStillEmpty : kUsedUp;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    if (message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOkCancel, kTextsWarnings,
                               kTitle, question) != 0)
        return;
    CAccnt bank;
    GetNewSourceAccnt(bank, TVIEW_CHECK, Memo().GetCurrencyHelper()->GetCurrency());
    if (bank.IsNotValid()) return;
    TEditInitValueInfo payee(Memo().GetName(), bank);
    EditTrans(0, 0, TVIEW_CHECK, nullptr, kUseForm, 0, &payee);
}

int32_t CCreditMemoUI::SaveAndAskAction(bool first) {
    FormQueryCloseActionType answer = kNotAsked;
    return SaveChangesAndContinueEdit(first, &answer, false, true, false);
}

void CCreditMemoUI::ApplyCreditToInvoice() {
    if (!FeaturePermissionAvailable(kCreditMemos, kActionChange, true)) return;
    if (ApproveLaunchFeature(kCreditMemos).ApproveAll().Failed() || !MayUseCredit()) return;
    const bool wasLocked = OnIsLocked();
    const RecordingNeeded needed(*this);
    FormQueryCloseActionType answer = kNotAsked;
    if (FAILED(SaveChangesAndContinueEdit(false, &answer, true, true, false)) || answer == kStay) return;
    ChooseInvoices();
    Memo().ReleaseLists();
    if (!wasLocked) Memo().Revert();
}

// In the stored credit memo, which nobody else may change meanwhile.
void CCreditMemoUI::ChooseInvoices() {
    CCreditMemo& memo = Memo();
    memo.InitLists();
    if (memo.GetInvoiceList().GetRowCount() == 0)
        return KXWarnMsgO(0, KX_HERE, kNoOpenInvoice, false, memo.GetName().GetName());
    LockReturnInfoType lock;
    if (!FormWinIsEditable(GetHFormWin()) || FAILED(memo.Lock(&lock))) return;
    const HRESULT result = ApplyCreditMemoToInvoiceForm::Execute(&memo) ? memo.RelinkAppliedCredits() : kOk;
    memo.Unlock();
    if (FAILED(result)) TxnHandleReturn(result, &memo, GetHFormWin(), 0);
}

void CCreditMemoUI::OnOnlineCreditReceipt() {
    const uint32_t refund = GiveRefundForm::FirstLinkedCCRefundIfAny(&Memo());
    refund ? void(EditTrans(refund, 0, TVIEW_AR_CCREFUND)) : GetOnlinePaymentUI()->OnOnlinePaymentReceipt();
}
