#include "src/edit/teditactions.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/stringlists.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "src/banking/deposit.h"
#include "src/edit/viewpredicates.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/payables/purchpmt.h"

bool CanSendInquiry(TViewType view, int32_t onlineState, const CAccnt& source) {
    constexpr int16_t kOnlyForChecks = 786, kNotSentYet = 787, kNotOnline = 809, kAccntNotOnline = 810;
    if (view != TVIEW_CHECK && view != TVIEW_BILLCHECK) {
        KXWarnMsgO(0, KX_HERE, kOnlyForChecks);
    } else if (onlineState == OLSTATE_NOTONLINE) {
        KXWarnMsgO(0, KX_HERE, kNotOnline);
    } else if (onlineState == OLSTATE_SEND) {
        KXWarnMsgO(0, KX_HERE, kNotSentYet);
    } else if (onlineState == OLSTATE_SENT) {
        if (IsAccntPOL(source)) return true;
        Util::TString text = MsgText(kAccntNotOnline).Get(GetKXWinInstance(), kTextsWarnings);
        ParamString(text, source.GetName());
        KXWarnMsgO(0, KX_HERE, text);
    }
    return false;
}

bool TEditCanSendInquiry(TEditTag* edit) {
    const TargType& source = *edit->t->GetTarget(0);
    return CanSendInquiry(edit->view, source.GetOnlineState(), source.GetAccnt());
}

bool TEditHasInBoundLinks(TEditTag* edit, bool show, bool copy) {
    constexpr int16_t kDepositCopied = 253, kDepositMemorized = 235, kReceiptCopied = 320,
                      kReceiptMemorized = 321;
    int16_t warning = 0;
    if (edit->view == TVIEW_DEPOSIT && DepositHasPayments(edit)) {
        warning = copy ? kDepositCopied : kDepositMemorized;
    } else if (TEditViewIsPurchase(edit->view) && PurchPoAgainstOrder(edit)) {
        warning = copy ? kReceiptCopied : kReceiptMemorized;
    }
    if (warning && show) KXWarnMsgO(0, KX_HERE, warning);
    return warning != 0;
}
