#include "host/documents/postingmodel/check.h"

#include "host/books/recordelements/edlistelement.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/ground/base/choices.h"

namespace {

const TransactionKind kCheck = TransactionKind::Of<CCheck>({TVIEW_CHECK});

}  // namespace

void CCheck::Stored(const char* getter) {
    KindOf::Stored(getter);
    const std::string_view stored = getter;
    const bool isAutomatic = !GetRecNum() && (m_edit->bits.word1 & TEditBits::kAutomaticNumber);
    if (stored == "GetAccount" && isAutomatic && TakesAutoNumber()) AssignNextDocNum();
}

void CCheck::TakeUpName() {
    KindOf::TakeUpName();
    SetDirectDeposit(IsPaidByDirectDeposit(GetName()));
}

// The one that somebody has chosen stays.
void CCheck::ProposeAccount(const CAccnt& account) {
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    if (account.IsValid()) SetAccount(account);
}
