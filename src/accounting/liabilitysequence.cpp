/*
 * Works out which agencies to pay, on which date, and steps through them one payment at a time.
 * Begin takes the lock and finds the first date with something owed; Prepare then settles on the
 * current payment, moving on only if Advance was called since. The command at the end starts a
 * sequence or brings forward the window already open.
 */
#include "src/accounting/liabilitysequence.h"

#include <algorithm>

#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/payrolldue.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/wagestrings/wagestrings.h"
#include "src/accounting/previewliabilityform.h"
#include "src/edit/edittrans.h"
#include "src/edit/transactionwindows.h"
#include "src/framework/module.h"
#include "src/purchases/payrollform.h"

std::shared_ptr<LiabilityPaymentSequence> LiabilityPaymentSequence::Begin() {
    auto sequence = std::make_shared<LiabilityPaymentSequence>();
    // Locked before the books are read, so that no other user can pay what is about to be listed.
    if (!sequence->m_lock.LockFeature(nullptr, true)) return nullptr;
    sequence->FindFirst();
    if (sequence->GetCount()) return sequence;
    sequence.reset();  // nobody waits while the message is read
    KXInfoMsgO(0, KX_HERE, PayrollText(kTextNothingOwed));
    return nullptr;
}

// It begins as every new transaction does. If nothing is owed by then, it begins today, or pays ahead what is
// held back next.
void LiabilityPaymentSequence::FindFirst() {
    m_date = KXGetNewTransDate();
    m_agencies = UpcomingPayment::GetAgenciesOwed(m_date);
    for (DateType32 day = GetSystemDate(); m_agencies.empty() && !day.IsZero(); day = GetNextPayday(day)) {
        // The date does not go back: with a new transaction date of the 10th and today the 3rd,
        // the first round tries the 10th again, and only a payday after it moves the date. A zero
        // payday ends the search with an empty list.
        m_date = std::max(m_date, day);
        m_agencies = UpcomingPayment::GetAgenciesOwed(m_date);
    }
}

void LiabilityPaymentSequence::BeginAgain() {
    m_index = 0;
    FindFirst();
}

void LiabilityPaymentSequence::SetDate(DateType32 date) {
    m_date = date;
    m_current.emplace(m_agencies[m_index], date);
    // Payments up to the present one keep their places, and the rest are found anew. At the second
    // of A, B, C, with B and D owed on the new date, the list becomes A, B, D. The present index
    // must lie within the list.
    m_agencies.resize(m_index + 1);
    for (const CName& agency : UpcomingPayment::GetAgenciesOwed(date)) {
        if (!std::ranges::count(m_agencies, agency)) m_agencies.push_back(agency);
    }
}

bool LiabilityPaymentSequence::Prepare() {
    // The exchange adds one step and clears the flag, so asking twice without Advance gives the
    // same payment again. Agencies with nothing due any more are passed over.
    for (m_index += std::exchange(m_advances, false); m_index < m_agencies.size(); ++m_index) {
        m_current.emplace(m_agencies[m_index], m_date);
        if (m_current->IsDue()) return true;
    }
    return false;
}

namespace {

int32_t PayLiabilities(const CArguments&, const KXCommandMap*) {
    if (HWND open = FindOurWindow(kFormWindow, PreviewLiabilityStack::kLayout, GetTabrixInstance())) {
        ChooseWindow(open);
    } else if (const auto sequence = LiabilityPaymentSequence::Begin()) {
        EditTrans(0, 0, TVIEW_LIABCHECK, nullptr, kUseForm, 0, nullptr, kFeatureOrdinary, sequence.get());
    }
    return kOk;
}

HRESULT AddCommand() {
    return PayrollCommand::Add("pay_liabilities", &PayLiabilities) ? kOk : kErrFailure;
}
const FormsInitialiser kInitialiser(FormsInitialiser::kCheckStack, &AddCommand);

}  // namespace
