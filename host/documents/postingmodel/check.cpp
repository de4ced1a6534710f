/*
 * Adds to a purchase what depends on a check's account and payee: its number and whether it goes
 * by direct deposit.
 */
#include "host/documents/postingmodel/check.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/directdeposit.h"

namespace {

const TransactionKind kCheck = TransactionKind::Of<CCheck>({TVIEW_CHECK});

}  // namespace

void CCheck::Stored(const char* getter) {
    KindOf::Stored(getter);
    const std::string_view stored = getter;
    // A recorded check keeps its number, and so does one without the automatic flag.
    const bool isAutomatic = !GetRecNum() && (m_edit->bits.word1 & TEditBits::kAutomaticNumber);
    if (stored == "GetAccount" && isAutomatic && TakesAutoNumber()) AssignNextDocNum();
}

void CCheck::TakeUpName() {
    KindOf::TakeUpName();
    SetDirectDeposit(IsPaidByDirectDeposit(GetName()));
}
