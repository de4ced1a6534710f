/*
 * Turns one combined entry of several lines into separately stored charges. SaveCharges walks the
 * lines inside one write transaction; SaveCharge opens a new transaction, gives it one line, fills
 * it from the combined entry and that line, and saves it. A refusal leaves the walk before the
 * commit, so the charges saved until then do not stay.
 */
#include "host/documents/postingmodel/statementcharges.h"

#include "host/books/hostservices/keptdate.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salesorderstatus.h"

namespace {

const TransactionKind kStatementCharge = TransactionKind::Of<CCombinedStmtCharges>({TVIEW_STMTCHG});

}  // namespace

HRESULT CCombinedStmtCharges::SaveCharges() {
    const KeptNewTransDate date;  // a charge has that of what it bills
    WriteTransaction write;
    for (int32_t index = 1; index <= GetItemTargetCount(); ++index) {
        if (const HRESULT refused = SaveCharge(*Trans().GetTarget(index)); FAILED(refused)) return refused;
    }
    return write.Commit() ? kOk : kErrNotStored;
}

HRESULT CCombinedStmtCharges::SaveCharge(const TargType& line) const {
    const OwnedTransaction charge(CSalesOrderStatus::OpenTransaction(0, TVIEW_STMTCHG));
    CTarget* added = nullptr;
    if (!charge || FAILED(charge->SetName(GetName())) || FAILED(charge->AddTarget(&added)))
        return kErrFailure;
    charge->SetAccount(GetAccount());
    if (const HRESULT refused = charge->SetDate(line.GetServiceDate()); FAILED(refused)) return refused;
    charge->SetMemo(line.GetStrMemo());
    static_cast<CSalesItemTarget*>(added)->TakeOver(line);
    if (line.GetBilledCost()) static_cast<CSalesItemTarget*>(added)->PassOn(line);
    return charge->SaveKeepEditing(true);
}
