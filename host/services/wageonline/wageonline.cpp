/*
 * Decides whether the payroll service stands in the way of a change, and puts its reasons into
 * delayed messages. The restriction checks and the error handler answer true when they apply, so a
 * caller can stop without composing a text of its own.
 */
#include "host/services/wageonline/wageonline.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/payrollcheck.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "host/services/wagestrings/wagestrings.h"

bool PSRestrictOnServicePayrollTx(const TransTag* trans, bool tell) {
    // A null transaction or an invalid master counts as not held.
    const bool isHeld = trans && trans->GetMaster()->IsValid() && trans->GetMaster()->GetOnService();
    if (isHeld && tell) new DelayedWarnMsg(PayrollText(kTextHeldByService));
    return isHeld;
}

bool PSRestrictPaycheck(const TEditTag* edit) {
    return PSRestrictOnServicePayrollTx(edit->t, true);
}

bool PSRestrictPaycheckDateCantChange(DateType32 date, DateType32 oldDate) {
    Util::TString text;
    DateType32 filed;
    // Testing the earlier of the two dates covers moves into the filed period and out of it. Filed
    // through day 90, a change from 92 to 89 or from 89 to 92 is refused, while 92 to 95 passes. A
    // missing or unreadable setting restricts nothing.
    if (date == oldDate || !IsPayrollServiceOn() ||
        !FileSystem::SORVEL::GetValue2("PayrollService", "FiledThrough", text) ||
        !StringToDate(text, &filed) || std::min(date, oldDate) > filed)
        return false;
    new DelayedWarnMsg(PayrollText(kTextDateIsFiled, DateToString(filed)));
    return true;
}

// The stand-in answers at once.
bool PayServTargEverAcked(const TargType& line) {
    return line.GetRecNum() && line.GetMaster().GetOnService();
}

DelayedLaunchFilePayMissingTxnMsg::DelayedLaunchFilePayMissingTxnMsg()
    : DelayedWarnMsg(PayrollText(kTextPaymentMissing)) {}

bool HandlePayrollServiceErrors(HRESULT code) {
    // The groups rely on the numeric order of the codes: whatever lies between the two bounds gets
    // that group's text.
    const bool isHeld = code >= kErrAmountHeld && code <= kErrLineAmountHeld;
    const bool isSent = code >= kErrSettlementSent && code <= kErrLineAmountSent;
    if (!isHeld && !isSent && code != kErrPeriodReversed) return false;
    new DelayedWarnMsg(PayrollText(isHeld   ? kTextHeldByService
                                   : isSent ? kTextFixedByEPayment
                                            : kTextPeriodReversed));
    return true;
}

Util::TString URLEncode(const Util::TString& text, bool) {
    return Util::EncodeURIComponent(text);
}
