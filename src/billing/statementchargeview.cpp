/*
 * Answers for statement charges what the program asks of a kind of transaction. Opening one leads
 * to the register: a record number to the stored charge, zero to the place where new ones are
 * entered. Accounts are limited to receivables.
 */
#include "src/billing/statementchargeview.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/edit/tedit.h"
#include "src/framework/ledgerviews.h"

namespace {

// Null: it has gone.
HWND EditStored(uint32_t recNum) {
    MasterType master(recNum, kFeatureOrdinary, TVIEW_STMTCHG);
    TargType line;
    // The master is tested first, so no line is read for a charge that has gone. The line then
    // supplies the account whose register is opened.
    if (!master.IsValid() || !line.Read(recNum, 0, TVIEW_STMTCHG)) return nullptr;
    return LedgerViewsEditStatementCharge(line.GetAccnt(), 0, line, 0, 1);
}

}  // namespace

void StatementChargeView::GetFormResource(uint16_t* id, HINSTANCE* module) {
    *id = kRegisterLayout;
    *module = GetKXWinInstance();
}

void StatementChargeView::GetViewName(char* text, int16_t length) {
    GetIndStringC(text, GetKXWinInstance(), kTextsViewNames, TVIEW_STMTCHG, size_t(length));
}
void StatementChargeView::GetViewTitle(char* text, const TargType*, int32_t which) {
    // Zero asks for the short name, anything else for the full one.
    GetIndStringC(text, GetKXWinInstance(), which ? kTextsViewNames : kTextsShortNames, TVIEW_STMTCHG);
}

int64_t StatementChargeView::OpenTransaction(TEditTag* edit, uint32_t recNum) {
    HWND window = recNum ? EditStored(recNum) : LedgerViewsOpenStatementCharges(edit);
    // Freed on both paths, though only the one for new charges uses it; the caller must not touch
    // it afterwards.
    FreeTEdit(edit);
    return int64_t(window);
}

bool StatementChargeView::GetDefaultAccount(SourceAccntOffer*, uint32_t* accntType, CAccnt* account) {
    *account = AccountPrefs().GetInvoiceAccnt();
    *accntType = KxEnumerations::kAccntReceivable;
    return true;
}
bool StatementChargeView::IsAccountAllowed(const CAccnt& account) {
    return account.GetType() == KxEnumerations::kAccntReceivable;
}
