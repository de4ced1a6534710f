#include "src/framework/askaccountant.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/product.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/wageonline/wageonline.h"
#include "src/framework/formcommands.h"
#include "src/framework/transactionform.h"

namespace {

// --- Words of the service ---

struct KindWord {
    TViewType view;
    const char* word;
};
constexpr KindWord kKindWords[] = {
    {TVIEW_CCARD, "CreditCardCharge"},
    {TVIEW_DEPOSIT, "Deposit"},
    {TVIEW_CHECK, "Check"},
    {TVIEW_INVOICE, "Invoice"},
    {TVIEW_CASHSALE, "SalesReceipt"},
    {TVIEW_CREDMEMO, "CreditMemo"},
    {TVIEW_APPPAY, "ReceivePayment"},
    {TVIEW_GENJRNL, "JournalEntry"},
    {TVIEW_BILL, "Bill"},
    {TVIEW_AP_CCREFUND, "CreditCardCredit"},
    {TVIEW_BILLREFUND, "Credit"},
    {TVIEW_AR_CCREFUND, "CreditCardRefund"},
    {TVIEW_BILLCHECK, "BillPaymentCheck"},
    {TVIEW_BILLCCARD, "BillPaymentCreditCard"},
    {TVIEW_STMTCHG, "StatementCharge"},
    {TVIEW_SALESTAXPMT, "SalesTaxPaymentCheck"},
    {TVIEW_LIABCHECK, "LiabilityCheck"},
    {TVIEW_TRANSFER, "Transfer"},
    {TVIEW_PAYCHECK, "Paycheck"},
    {TVIEW_BEGINBALCHECK, "YTDAdjustment"},
    {TVIEW_ITEMRECEIPT, "ItemReceipt"},
    {TVIEW_ITEMADJ, "InventoryAdjustment"},
    {TVIEW_BUILDASSEMBLY, "BuildAssembly"},
    {TVIEW_PURCHORD, "PurchaseOrder"},
    {TVIEW_SALESORDER, "SalesOrder"},
    {TVIEW_ESTIMATE, "Estimate"},
    {TVIEW_LIABADJUST, "LiabilityAdjustment"},
    {TVIEW_PRIORPMT, "LiabilityAdjustmentPriorPmt"},
    {TVIEW_REFUNDCHECK, "LiabilityAdjustmentRefundCheck"},
    {TVIEW_CARRYOVER, "LiabilityAdjustmentCarryOver"},
};

const char* WordFor(TViewType view) {
    auto found = std::ranges::find(kKindWords, view, &KindWord::view);
    return found == std::end(kKindWords) ? "" : found->word;
}

Util::TString CompanyId() {
    Util::TString id;
    DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr();
    return file && file->GetClientCompanyID(id).Succeeded() ? id : Util::TString();
}

int32_t Ask(const char* participant, const char* command, FormWinTag* window) {
    Util::TString data = SaveAndReturnPostData(window);
    if (data.IsEmpty()) return kOk;
    CArguments arguments;
    arguments.PutString("postData", (participant + std::string(data.c_str())).c_str());
    ExecuteCommand(CCommandAndArgs(command, arguments));
    return kOk;
}

}  // namespace

int32_t CTransactionFormAMCClientAskTxn::Execute(const char*, const KXCommandMap*, FormWinTag* window) const {
    return Ask("Participant=Client&", "kxw:AMCClientAskTxn2", window);
}
int32_t CTransactionFormAMCAccntAskTxn::Execute(const char*, const KXCommandMap*, FormWinTag* window) const {
    return Ask("Participant=Acctnt&", "kxw:AMCAccntAskTxn2", window);
}

Util::TString SaveAndReturnPostData(FormWinTag* window) {
    DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr();
    if (file && file->IsSampleFile()) {
        KXWarnMsgO(0, KX_HERE, "Partelo cannot be accessed from a sample company file.");
        return {};
    }
    CTransactionForm* form = FormOfWindow(window);
    return form && form->OnSaveBeforeAccntChat() == kOk ? BuildPostData(form->GetTransaction())
                                                        : Util::TString();
}

Util::TString BuildPostData(CTransaction* transaction) {
    auto encoded = [](const Util::TString& text) { return URLEncode(text, true); };
    Util::TString data;
    data.Format(
        "ClientCompanyID=%s&TransType=%s&TransID=%d&Date=%s&DocNo=%s&Account=%s&Name=%s&Amount=%s&Memo=%s"
        "&KXVersion=%d&KXRelease=R%d",
        CompanyId().c_str(), WordFor(transaction->GetTViewType()), int32_t(transaction->GetRecNum()),
        encoded(DateToString(transaction->GetDate())).c_str(), encoded(transaction->GetDocNum()).c_str(),
        encoded(transaction->GetAccount().GetName()).c_str(),
        encoded(transaction->GetName().GetName()).c_str(),
        encoded(Money2Str(BalAbs(transaction->GetAmount()), kMoneyRate)).c_str(),
        encoded(transaction->GetMemo()).c_str(), kProductVersion, kProductRelease);
    return data;
}

// --- Only what is recorded can be asked about ---

namespace {

// Somebody else may have changed it since it was read; the lock tells.
void ShowLatest(CTransaction* transaction, FormWinTag* window) {
    LockReturnInfoType info;
    if (SUCCEEDED(transaction->CheckEditable(&info))) {
        transaction->Revert();
    } else if (info.state == kLockChanged) {
        FormWinSetRecNoAndTxnView(window, transaction->GetRecNum(), transaction->GetTViewType());
        FormWinRestart(window);
    }
}

}  // namespace

int32_t CTransactionForm::OnSaveBeforeAccntChat() {
    constexpr int32_t kNothingToRecord = 34;
    CTransaction* transaction = GetTransaction();
    if (!FormWinValidateCurObj(GetHFormWin()) || !transaction) return kErrFailure;
    if (OnIsFormDirty()) {
        const bool allowedBefore = std::exchange(m_allowsRevertDuringSave, false);
        bool isRecorded = RecordForChat();
        m_allowsRevertDuringSave = allowedBefore;
        return isRecorded ? kOk : kErrFailure;
    }
    if (transaction->GetEditState() == kEditNew) {
        KXWarnMsgO(0, KX_HERE, kNothingToRecord);
        return kErrFailure;
    }
    ShowLatest(transaction, GetHFormWin());
    return kOk;
}

// A new transaction is recorded without a question elsewhere; here its user did not ask for it.
bool CTransactionForm::RecordForChat() {
    bool isAsked = false;
    if (GetTransaction()->GetEditState() == kEditNew && ShowOkToRecordMessage(&isAsked) != kAnswerYes)
        return false;
    FormQueryCloseActionType answer;
    if (GetView() != TVIEW_ITEMADJ)
        return SUCCEEDED(SaveChangesAndContinueEdit(false, &answer, true, false, true));
    // The window of stock adjustments writes its lines while the engine saves it.
    constexpr int16_t kSave = 2, kStaysOpen = 1;
    return (isAsked || ConfirmOkToEdit(true, false) == kGoAhead) &&
           FormMgrSaveNClose(GetFormMgr(), GetKXWinInstance(), kTextsQuestions, kSave, kStaysOpen, 0, 0, 0,
                             kButtonSaveReload, 0);
}
