/*
 * Submits a saved liability check as an e-payment and notes the outcome on it. Submit obtains the
 * answer and ends either in Accept, which stores a status, or in Refuse, which deletes the check;
 * both read and lock the check afresh by its record number. Checks that keep the not-transmitted
 * status are found later by HandleLimboTransactions, as long as the pending flag is set.
 */
#include "host/services/wagetools/epayment.h"

#include <chrono>
#include <thread>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/services/wagestrings/wagestrings.h"
#include "host/services/wagetools/payrollprefs.h"

using Statuses = LiabilityPayment::EFPStatusStringMap;

// --- Statuses ---

const Util::TString* Statuses::GetkStrs() {
    // The order must follow Status, whose values serve as indexes here. The array ends before
    // kUnknown, which therefore has no text and may not be used as an index.
    static const Util::TString texts[kUnknown] = {kEfeNotTransmitted, "Submitted", "Received", "Paid",
                                                  "Scheduled"};
    return texts;
}

Statuses::Status Statuses::StatusOf(const Util::TString& text) {
    // The position found is the status: "Paid" stands at 3 and gives kPaid. A text that is not in
    // the table gives the end position 5, which is kUnknown.
    return Status(std::find(GetkStrs(), GetkStrs() + kUnknown, text) - GetkStrs());
}

bool Statuses::IsRejectedStatus(const Util::TString& text) {
    return text == kEfeRejected;
}

// --- The local submitter ---

namespace {

// The lock is tried only after a successful read, so false can mean either failure.
bool ReadLocked(uint32_t recNum, TransTag& check) {
    TransTag* read = &check;
    LockReturnInfoType info;
    return TransTag::ReadTrans(recNum, &read) && check.AcquireTransLock(&info, false);
}

}  // namespace

HRESULT EFP::EFPPayment::Submit() {
    const auto method = m_payment.GetEPayMethod();
    const Util::TString answer = method ? method->GetRule("Answer") : PayrollText(kTextTakesNoEPayments);
    // The wait blocks the calling thread. A missing or non-numeric rule makes atoi give 0, hence
    // no wait.
    if (method) std::this_thread::sleep_for(std::chrono::seconds(std::atoi(method->GetRule("Seconds"))));

    const Util::TString* statuses = Statuses::GetkStrs();
    if (answer.IsEmpty() || answer == "Accepted") return Accept(statuses[Statuses::kSubmitted]);
    if (answer == statuses[Statuses::kPaid]) return Accept(statuses[Statuses::kPaid]);
    if (answer == kEfeRejected) return Accept(kEfeRejected);
    // Stored like an ordinary submission; the comma drops Accept's result in favour of the code
    // that tells the caller of the missing payment.
    if (answer == "Missing") return Accept(statuses[Statuses::kSubmitted]), kSubmittedButOneMissing;
    Refuse(answer);
    return kErrFailure;
}

// The agency has the payment, whether or not that can be noted.
HRESULT EFP::EFPPayment::Accept(const Util::TString& status) const {
    TransTag check;
    const bool isLocked = ReadLocked(m_recNum, check);
    check.GetMaster()->SetEfeStatus(status);
    // Recording is tried only under the lock. If the status cannot be stored the user is warned,
    // but the result stays kOk, because a failure would suggest that the agency had not taken the
    // payment.
    if (!isLocked || !check.Record(nullptr)) new DelayedWarnMsg(PayrollText(kTextStatusNotStored));
    return kOk;
}

void EFP::EFPPayment::Refuse(const Util::TString& reason) const {
    TransTag check;
    // If the check cannot be read, locked or deleted, the message is the one for a check that was
    // kept.
    const bool isDeleted = ReadLocked(m_recNum, check) && check.Delete(nullptr);
    new DelayedWarnMsg(
        PayrollText(isDeleted ? kTextRefused : kTextRefusedAndKept, m_payment.GetName(), reason));
}

// --- Afterwards ---

void EFP::HandleLimboTransactions() {
    if (!GetPPayrollDynPrefs()->GetEFPPendingTxns()) return;
    Util::TString payees;
    Sql row(
        "SELECT line.name FROM master JOIN line ON line.master = master.id AND place = 0 "
        "WHERE master.view = ? AND efeStatus = ? AND amount <> 0");
    // The query takes the name from the line in place 0 and leaves out zero amounts.
    for (row.With(TVIEW_LIABCHECK, Statuses::GetkStrs()[Statuses::kNotTransmitted]); row.Next();)
        payees += Util::TString("\n") + CName(int32_t(row.Int(0))).GetQualifiedName();
    // The flag is cleared only when no such check is left; until then each call tells the user
    // again.
    if (payees.IsEmpty()) return GetPPayrollDynPrefs()->SetEFPPendingTxns(false);
    new DelayedWarnMsg(PayrollText(kTextNotTransmitted, payees));
}

void FileAndPayRejectionDialog::Create(uint32_t recNum) {
    const TargType source(recNum, kFeatureLookOnly);
    const DateType32 submitted = DateAndTimeToDate(source.GetMaster().GetEfeSubmitted());
    KXInfoMsgO(0, KX_HERE, PayrollText(kTextRejected, source.GetName().GetName(), DateToString(submitted)));
}

bool CPayrollServiceHelper::ValidateLegalInformation() {
    // Needs loaded preferences. Any address that is not empty will do.
    return !PrefGetPrefHandle()->GetCompanyAddress().IsEmpty();
}

Util::TString CPayrollServiceHelper::GetPsid() {
    Util::TString id;
    FileSystem::SORVEL::GetValue2("PayrollService", "Id", id);
    return id;
}
