/*
 * Runs the two commands for searching the lines of a transaction: one starts a search and shows
 * its first match, the other moves the selection from match to match. Both find the form from the
 * window and do nothing without a transaction. The matches live in the transaction, so the second
 * command uses what the first left there.
 */
#include "src/framework/linesearch.h"

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/formcommands.h"
#include "src/framework/transactionform.h"

namespace {

// Null: there is no transaction, or none with a table.
CTransactionForm* FormWithTransaction(FormWinTag* window) {
    CTransactionForm* form = FormOfWindow(window);
    return form && form->GetTransaction() ? form : nullptr;
}
TevraTableTag* TableToSearch(CTransactionForm& form, FormWinTag* window) {
    TevraTableTag* hTable = form.GetHTable(window);
    return KX_VERIFY(hTable) && KX_VERIFY(hTable->hList) ? hTable : nullptr;
}

// The matches are marked, and the first of them is in sight.
void ShowMatches(CTransactionForm& form, FormWinTag* window) {
    const TevraTableTag* table = TableToSearch(form, window);
    if (!table) return;
    const int32_t match = form.GetTransaction()->GetCurrentMatch();
    // A first match out of sight is brought to the top. If it is in sight already, or negative and
    // so no row at all, the table is only redrawn to bring its marks up to date.
    if (match >= 0 && !ListItemIsVisible(table->hList, match)) {
        ListItemToTop(table->hList, match);
    } else {
        FormWinRefreshObj(window, int16_t(form.GetItemTableObjId()));
    }
}

}  // namespace

int32_t CTransactionFormSearchInTxnTableCommand::Execute(const char* text, const KXCommandMap*,
                                                         FormWinTag* window) const {
    CTransactionForm* form = FormWithTransaction(window);
    if (!form) return kOk;
    const CArguments arguments(text);
    Util::TString wanted;
    if (arguments.GetString("SearchText", wanted)) {
        // Must come first: ShowMatches and the count for the ribbon read what the search leaves in
        // the transaction.
        form->GetTransaction()->SearchTargets(wanted);
        ShowMatches(*form, window);
        const FormObjTag* hWPFFormObj = FormWinGetObjHandle(window, form->GetRibbonWPFContainerID());
        if (KX_VERIFY(hWPFFormObj))
            form->TellRibbon("SearchFound=%d", form->GetTransaction()->GetSearchMatchCount());
    }
    return kOk;
}

int32_t CTransactionFormSearchPrevNextMatchedLineCommand::Execute(const char* text, const KXCommandMap*,
                                                                  FormWinTag* window) const {
    CTransactionForm* form = FormWithTransaction(window);
    TevraTableTag* table = form ? TableToSearch(*form, window) : nullptr;
    bool isNext = false;
    // Without a readable NextLine the command ends here; the false that isNext starts with is not
    // taken as a direction.
    if (!table || !KX_VERIFY_AS(CArguments(text).GetBool("NextLine", isNext), "NextLine")) return kOk;
    const CTransaction& transaction = *form->GetTransaction();
    // Counted from the current row, not from the last match, so selecting another line moves the
    // starting point.
    const int32_t row = table->hList->currentIndex;
    const int32_t match = isNext ? transaction.GetNextMatch(row) : transaction.GetPrevMatch(row);
    CTransactionForm::ChangeToItemTab(window);
    TableSelectRow(table, match, false, 0, false);
    return kOk;
}
