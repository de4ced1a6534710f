/*
 * Makes a PDF of each covered customer's statement and sends it by mail or fax. SendStatements
 * gathers the names, clears the statements listed so far and takes one of two ways: a single
 * statement goes through EditAndSend, while several go out in a run with progress, whose results
 * BatchRun collects and reports at the end. A statement that fails is deleted, one that was sent
 * stays listed.
 */
#include "src/billing/stmtsend.h"

#include "host/books/commonkit/progress.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/helpmessage.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/sendfieldsview.h"
#include "host/services/addonfunctions/statementmessage.h"
#include "src/billing/statement.h"
#include "src/billing/stmtedit.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kTexts = 31301;
enum TextNumber : int16_t { kWorking = 1, kNotSentTo = 2 };
constexpr int32_t kNoPDFDriver = 16015, kNoFolder = 19654, kNoFolders = 19655;

// The result is false in every case, so that callers can warn and give up in one return.
bool Warn(FormWinTag* window, int32_t warning) {
    FormWinWarnMsg(GetKXWinInstance(), window, kStmtViewSelected, kTextsWarnings, warning);
    return false;
}

// Any code not named here ends in the message about the PDF driver.
bool TellWhyNoFile(FormWinTag* window, HRESULT code) {
    if (code == CStatement::kErrNoCustomer) return Warn(window, kWarnNobodyCovered);
    if (code == CStatement::kErrSuppressed) return Warn(window, kWarnNothingToSend);
    if (code == CStatement::kErrNoFolder) {
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNoFolder, nullptr, false);
    } else {
        KXActionMessageWithHelpO(0, KX_HERE, GetKXWinInstance(), kNoPDFDriver,
                                 "HAP_PDF_DRIVER_INIT_FAILED_FOR_SEND", nullptr, false);
    }
    return false;
}

// The values fill CStatementCriteria by position: first the options that it shares with the edit,
// then custJob, custType and styleRecNum. A change to the order of those fields must be made here,
// too.
CStatementCriteria CriteriaOf(const StmtEditTag& edit, const CName& customer) {
    return {edit, customer, edit.custType, edit.style.GetRecNum()};
}

bool CheckStatementSendFields(const CName& customer, int16_t command) {
    CSendFieldsView fields;
    const CName now(customer.GetRecNum());
    if (command != kStmtEmail) return fields.GetMissingFields(kSentByFax, now);
    // The sender comes first; if that fails, the customer's fields are not asked for.
    return fields.GetMissingSender() && fields.GetMissingFields(kSentByMail, now);
}

// The statement's PDF must have been made before, since its file name is attached here.
std::unique_ptr<COutgoingMessage> MessageWith(const CStatement& statement, int16_t command) {
    const CStatementMessage about(statement.GetCriteria(), statement.GetCustomer(), statement.GetAmountDue());
    std::unique_ptr<COutgoingMessage> message;
    if (command == kStmtEmail) {
        message.reset(CMailMessage::Create(about));
    } else {
        message.reset(CFaxMessage::Create(about));
    }
    message->SetAttachedTxnFile(statement.GetPDFFileName());
    return message;
}

bool SendOneStatement(const StmtEditTag& edit, const CName& customer, int16_t command, FormWinTag* window) {
    CStatement* statement = CStatement::Create(CriteriaOf(edit, customer));
    HRESULT result = statement->GeneratePDF();
    if (FAILED(result)) {
        TellWhyNoFile(window, result);
    } else if (command != kStmtEmail ||
               CheckStatementSendFields(customer, command)) {  // a fax asks by itself
        result = MessageWith(*statement, command)->EditAndSend();
        // Only kOk itself moves the dates; another success code leaves them alone. For one
        // customer chosen by hand they stay as well, so that the next regular period is not
        // shifted.
        if (result == kOk && edit.AreTheLastOnes()) statement->UpdateTxDates();
    }
    if (FAILED(result)) CStatement::Delete(statement);
    return SUCCEEDED(result);
}

// The statements that it has sent stay listed.
struct BatchRun {
    enum End { kWhole, kAborted, kUnreachable };

    End end = kWhole;
    const CStatement* lastSent = nullptr;
    Util::TString failed;  // names, a line each
    bool lackedFolder = false;

    // Takes over the statement: it either stays listed and becomes lastSent, or is deleted here,
    // so lastSent never points to a deleted one.
    void Send(CStatement* statement, CStatementStyle& style, int16_t command) {
        HRESULT result = statement->GenerateBatchPDF(&style);
        if (SUCCEEDED(result) && !CheckStatementSendFields(statement->GetCustomer(), command)) {
            // Missing fields end the whole run rather than counting as one customer's failure, so
            // this name does not join the failed ones.
            end = kUnreachable;
            return CStatement::Delete(statement);
        }
        if (SUCCEEDED(result)) result = MessageWith(*statement, command)->Send();
        if (SUCCEEDED(result)) return void(lastSent = statement);
        lackedFolder |= result == CStatement::kErrNoFolder;
        // A suppressed statement is no failure; it is dropped without being named.
        if (result != CStatement::kErrSuppressed)
            failed += Util::TString("\n") + statement->GetCustomer().GetQualifiedName();
        CStatement::Delete(statement);
    }

    bool TellOutcome(FormWinTag* window) const {
        if (lackedFolder) KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNoFolders, nullptr, false);
        if (!failed.IsEmpty())
            KXWarnMsgO(0, KX_HERE, Util::TString(GetTabrixInstance(), kTexts, kNotSentTo) + failed);
        if (end != kWhole) new SendStatementsBatchCancelMsg(CStatement::NumStatements());
        // Leaves before the batch window is opened, even if some statements went out earlier in
        // the run.
        if (end == kUnreachable) return false;
        if (lastSent) ExecuteCommand("kxw:batch_send_forms?batchSendViewType=1");
        // Nothing sent, nothing failed and nobody stopped the run: then every statement was
        // suppressed.
        if (!lastSent && end == kWhole && failed.IsEmpty()) Warn(window, kWarnNothingToSend);
        return lastSent || failed.IsEmpty();
    }
};

bool SendBatchOfStatements(const StmtEditTag& edit, CStatementCustJobIter& names, int16_t command,
                           FormWinTag* window) {
    constexpr int16_t kCancellable = 25;
    // The style object needs a record that it may change, and the edit is const.
    CCustomStyle record = edit.style;
    CStatementStyle style(&record);
    if (!style.PreparePrintStatements(edit)) return false;
    if (!CStatement::InitPDFDriver()) return TellWhyNoFile(window, CStatement::kErrNoPDFDriver);

    BatchRun run;
    CName name;
    DoWorking(GetTabrixInstance(), names.GetItemCount(), kTexts, int16_t(kWorking), kCancellable);
    for (bool more = names.First(name); more && run.end == BatchRun::kWhole;) {
        run.Send(CStatement::Create(CriteriaOf(edit, name)), style, command);
        // The next name is fetched before the progress call, so that cancelling after the last
        // statement does not count: with more false, the run is still whole.
        more = names.Next(name);
        if (run.end == BatchRun::kWhole && !Percent(1) && more) run.end = BatchRun::kAborted;
    }
    EndWorking();
    // The dates move once, after the whole run. If it was cut off, they stay, as some customers
    // have not had their turn.
    if (run.lastSent && run.end == BatchRun::kWhole && edit.AreTheLastOnes()) run.lastSent->UpdateTxDates();
    return run.TellOutcome(window);
}

}  // namespace

bool SendStatements(const StmtEditTag& edit, int16_t command, FormWinTag* window) {
    CStatementCustJobIter names(&edit);
    CName first;
    // Checked before DeleteAll, so that a choice covering nobody leaves the listed statements
    // alone.
    if (!names.First(first)) return Warn(window, kWarnNobodyCovered);
    CStatement::DeleteAll();
    // The batch starts with First again, which goes back to the beginning, so the name already
    // taken is not lost.
    return names.GetItemCount() == 1 ? SendOneStatement(edit, first, command, window)
                                     : SendBatchOfStatements(edit, names, command, window);
}
