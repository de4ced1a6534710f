#include "host/documents/postingmodel/check.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/ground/base/choices.h"

namespace {

const TransactionKind kCheck = TransactionKind::Of<CCheck>({TVIEW_CHECK});

// By a check or for his bills. Not valid: not yet.
CAccnt BankThatPaid(const CName& payee) {
    Sql last(
        "SELECT account FROM line WHERE place = 0 AND name = ? AND view IN (?, ?) AND foreignAmount <> 0 "
        "ORDER BY date DESC, master DESC LIMIT 1");
    if (!last.With(payee.GetRecNum(), TVIEW_CHECK, TVIEW_BILLCHECK).Next()) return {};
    const CAccnt account(int32_t(last.Int(0)));
    return account.IsValid() && !account.GetIsHidden() ? account : CAccnt();
}

}  // namespace

// Nothing is owed on a bank account, so that the payee's currency doesn't ask for another one.
void CCheck::Stored(const char* getter) {
    const bool isAccountChosen = GetChoices().Has("GetAccount");
    KindOf::Stored(getter);
    if (isAccountChosen) GetChoices().Add("GetAccount");
    const std::string_view stored = getter;
    const bool isAutomatic = !GetRecNum() && (m_edit->bits.word1 & TEditBits::kAutomaticNumber);
    if (stored == "GetAccount" && isAutomatic && TakesAutoNumber()) AssignNextDocNum();
}

void CCheck::TakeUpName() {
    KindOf::TakeUpName();
    if (!GetRecNum() && AccountPrefs().GetCheckingAccnt().IsNotValid()) TakeUpBank();
    SetDirectDeposit(IsPaidByDirectDeposit(GetName()));
}

// Who was never paid gets his check from the account that it began with.
void CCheck::TakeUpBank() {
    const CAccnt paid = BankThatPaid(GetName()), begunWith = m_edit->oldT->GetTarget(0)->GetAccnt();
    if (const CAccnt& bank = paid.IsValid() ? paid : begunWith; bank.IsValid()) SetAccount(bank);
}

void CCheck::KeepAccount() {
    GetChoices().Add("GetAccount");
}

// The one that somebody has chosen stays.
void CCheck::ProposeAccount(const CAccnt& account) {
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    if (account.IsValid()) SetAccount(account);
}
