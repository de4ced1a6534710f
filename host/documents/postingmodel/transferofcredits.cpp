#include "host/documents/postingmodel/transferofcredits.h"

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/multiusermessages.h"

bool CTransferOfCredits::IsTransferOfCreditsApplicable() {
    return KillSwitchHelper::IsFeatureEnabled("TransferOfCredits", "Enabled");
}

bool CTransferOfCreditsCaller::IsTransferOfCreditsApplied(uint32_t recNum) {
    Sql linked(
        "SELECT 1 FROM line WHERE master = ?1 AND "
        "(EXISTS(SELECT 1 FROM applied WHERE credit = line.id AND type = ?2) OR "
        "EXISTS(SELECT 1 FROM applied WHERE charge = line.id AND type = ?2))");
    return linked.With(recNum, kLinkCreditTransfer).Next();
}

bool CTransferOfCreditsCaller::Apply(ARCreditsList& credits, CTransaction* transaction) {
    for (int32_t i = 0; ARCreditItem* credit = credits.GetCredit(i); ++i) {
        LockReturnInfoType info;
        if (!credit->inUse || credits.LockCredit(*credit, &info)) continue;
        transaction->GetConfirm()->Tell(MU_TxInTblInUseMsg(kTableOfCredits).GetText());
        return false;
    }
    return true;
}

// At the credit's own rate: what that differs from the invoice's, their link posts.
bool TransferCredit(const TargType& credit, const TargType& charge, const AppliedAmount& wanted,
                    DateType32 date, std::vector<AppliedAmount>& links) {
    constexpr int16_t kTexts = 30501, kOfOtherJob = 1, kOfPrepayment = 2;
    TransTag entry;
    TransTag* lines = &entry;
    if (!credit.GetRecNum() || !charge.GetRecNum() || !SetTotTargets(&lines, 1)) return false;
    MasterType& master = *entry.GetMaster();
    master.SetView(TVIEW_GENJRNL);
    master.SetDate(date.AsULong() ? date : std::max(credit.GetDate(), charge.GetDate()));
    master.SetCurrency(credit.GetMaster().GetCurrency());
    master.SetExchangeRate(credit.GetMaster().GetExchangeRate());
    const bool isPrepaid = credit.GetAccnt().IsSpecial(KxEnumerations::kSpecialCustomerPrepayments);
    Util::TString memo;
    memo.FormatParams(HostText(kTexts, isPrepaid ? kOfPrepayment : kOfOtherJob),
                      TitleOfTransaction(charge.GetMasterRecNum()),
                      credit.GetName().GetQualifiedName().c_str());
    for (const TargType* side : {&credit, &charge}) {
        TargType& line = *entry.GetTarget(side == &credit ? 0 : 1);
        line.SetAccnt(side->GetAccnt());
        line.SetName(side->GetName());
        line.SetStrMemo(memo);
        line.SetAllAmounts(side == &credit ? wanted.amount : -wanted.amount);
    }
    if (!entry.Record(nullptr)) return false;
    links.push_back(
        {credit.GetRecNum(), entry.GetTarget(0)->GetRecNum(), wanted.amount, kLinkCreditTransfer});
    links.push_back(
        {entry.GetTarget(1)->GetRecNum(), charge.GetRecNum(), wanted.amount, kLinkPayment, wanted.owner});
    return true;
}
