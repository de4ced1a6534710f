/*
 * Opens reports from a transaction window: the journal of one transaction and the profitability by
 * customer. The journal exists as two commands under the same name, and AddTxnJournalReportCommand
 * picks one by kind: one reaches the transaction through the form, the other through the edit
 * record in the window's reference value. Both need a source line with a record number and
 * otherwise tell the user to record first.
 */
#include "src/framework/reportcommands.h"

#include <memory>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/tabulate/reports.h"
#include "src/edit/menucommands.h"
#include "src/edit/tedit.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/usageevents.h"

namespace {

constexpr char kJournal[] = "rpt_trans_journal";

// Returns kOk although no report opens, because telling the user completes the command.
int32_t TellToRecordFirst() {
    constexpr int32_t kRecordFirst = 77;
    KXInfoMsgO(0, KX_HERE, kRecordFirst);
    return kOk;
}

}  // namespace

bool AddTxnJournalReportCommand(FormWinTag*, KXCommandMap* commands, int32_t kind) {
    if (kind == kJournalOfForm) commands->Add(new CTxnJournalRptCommand);
    if (kind == kJournalOfEditRecord) commands->Add(new CTxnJournalRptCommand4OldForms);
    return true;
}

CTxnJournalRptCommand::CTxnJournalRptCommand() : FormCommand(GetTabrixInstance(), kJournal) {}
CTxnJournalRptCommand4OldForms::CTxnJournalRptCommand4OldForms()
    : FormCommand(GetTabrixInstance(), kJournal) {}

int32_t CTxnJournalRptCommand::Execute(const char*, const KXCommandMap*, FormWinTag* window) const {
    CTransactionForm* form = FormOfWindow(window);
    if (!form) return kOk;
    CTransaction* transaction = form->GetTransaction();
    // This test must stay ahead of the next call, which uses the source line without checking it.
    if (!transaction || !transaction->GetSourceTargRecNum()) return TellToRecordFirst();
    TxnDoMenuCommand(kMenuJournal, window, transaction, transaction->GetSourceTarget()->GetAccnt());
    return kOk;
}

int32_t CTxnJournalRptCommand4OldForms::Execute(const char*, const KXCommandMap*, FormWinTag* window) const {
    // The cast holds only where the reference value is an edit record, so a window with a form
    // must not get this command.
    const auto* edit = static_cast<const TEditTag*>(FormWinGetRefCon(window));
    const TargType* source = edit && edit->t ? edit->t->GetTarget(0) : nullptr;
    if (!source || !source->GetRecNum()) return TellToRecordFirst();
    TEditDoTransJournal(source->GetRecNum(), source->GetView());
    return kOk;
}

// --- What the invoices of a customer earned ---

int32_t FormCommands::ShowProfitability(CTransactionForm& form) {
    const TViewType view = form.GetView();
    if (view != TVIEW_INVOICE && view != TVIEW_ESTIMATE) return kOk;
    // Counted before the customer is looked at, so a report without a customer counts too.
    TrackUsageEvent(kUsageOfWindows, "INVOICE_PROFITABILITY", "LAUNCH_REPORT",
                    view == TVIEW_INVOICE ? "INVOICE" : "ESTIMATE", "");
    const CName& customer = form.GetTransaction()->GetName();
    if (!customer.IsValid()) {
        CreateStdReport(KxEnumerations::kReportProfitabilityByCustomer, nullptr, nullptr);
        return kOk;
    }
    DateCritTag dates;
    dates.macro = kAllDatesToo;
    std::unique_ptr<TCritEditTag, void (*)(TCritEditTag*)> criteria(TCritEditNew(), &TCritEditDelete);
    // The number of a name in the criteria follows after the entries that the list counts: if
    // EdListCritHowMany returns 6, customer record 12 becomes 6 - 1 + 12 = 17.
    criteria->name = EdListCritHowMany(GetNameListPtr()) - 1 + customer.GetRecNum();
    CreateStdReport(KxEnumerations::kReportProfitabilityByCustomer, &dates, criteria.get());
    return kOk;
}
