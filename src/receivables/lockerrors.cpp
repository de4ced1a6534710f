/*
 * Turns the lock errors of an invoice list into messages for the user. Each code that the list
 * reports is looked up in kErrors, and an unknown one is ignored. A known one is shown at once or,
 * while a Gathering lives, kept; the end of the outermost Gathering then sends one message per
 * table.
 */
#include "src/receivables/lockerrors.h"

#include <algorithm>
#include <map>

#include "host/screen/screenengine/delayedmessages.h"

namespace {

enum Reason { kDeleted, kChanged, kInUse };
struct LockError {
    HRESULT code;
    int16_t table;
    Reason reason;
};
constexpr LockError kErrors[] = {
    {kErrCreditDeleted, kTableOfCredits, kDeleted},  {kErrCreditChanged, kTableOfCredits, kChanged},
    {kErrCreditInUse, kTableOfCredits, kInUse},      {kErrChargeDeleted, kTableOfInvoices, kDeleted},
    {kErrChargeChanged, kTableOfInvoices, kChanged}, {kErrChargeInUse, kTableOfInvoices, kInUse},
    {kErrOrderInUse, TVIEW_SALESORDER, kInUse},      {kErrEstimateInUse, TVIEW_ESTIMATE, kInUse},
};

const LockError* Find(HRESULT code) {
    const LockError* found = std::ranges::find(kErrors, code, &LockError::code);
    return found == std::end(kErrors) ? nullptr : found;
}

}  // namespace

ChargeLockErrors::ChargeLockErrors(CInvoiceTxList& list) : m_list(list) {
    // The destructor must name the same object and method, or the list would go on calling an
    // object that is gone.
    m_list.AdviseLockError({this, &ChargeLockErrors::OnLockError});
}
ChargeLockErrors::~ChargeLockErrors() {
    m_list.UnadviseLockError({this, &ChargeLockErrors::OnLockError});
}

bool ChargeLockErrors::IsLockError(HRESULT code) {
    return Find(code);
}

void ChargeLockErrors::OnLockError(int32_t code) {
    const LockError* error = Find(code);
    if (!error) return;
    if (m_gatherings) {
        m_gathered.insert(code);
    } else if (error->reason == kInUse) {
        new DelayedMultiUserMsg(new MU_TxInTblInUseMsg(error->table));
    } else if (error->reason == kChanged) {
        new DelayedMultiUserMsg(new MU_TxInTblChangedMsg(error->table, false));
    } else {
        new DelayedMultiUserMsg(new MU_TxInTblDeletedMsg(error->table, false));
    }
}

void ChargeLockErrors::HandleInvoiceLockErrors() {
    std::map<int16_t, std::set<Reason>> met;
    // Only codes that Find knows are gathered, so its result needs no check. Credit deleted,
    // credit in use and charge changed make two messages: one for credits with two reasons, one
    // for invoices with one.
    for (HRESULT code : std::exchange(m_gathered, {})) met[Find(code)->table].insert(Find(code)->reason);
    for (const auto& [table, reasons] : met) {
        new DelayedMultiUserMsg(new MU_TxInTblMultipleMsg(
            table, reasons.contains(kDeleted), reasons.contains(kChanged), reasons.contains(kInUse)));
    }
}
