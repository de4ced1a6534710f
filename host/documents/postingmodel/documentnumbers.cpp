// Document numbers. Checks and the like go on from the last number of their account; sales go on from the
// last one of their kind, on whatever account they stand.

#include <cstring>

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/text.h"

namespace {

const CompanySchema kLastNumbers(
    "CREATE TABLE IF NOT EXISTS kind_number(view INTEGER PRIMARY KEY, last TEXT NOT NULL)");

void GetLastOfKind(TViewType view, char (&out)[21]) {
    Sql row("SELECT last FROM kind_number WHERE view = ?");
    Util::CopyText(out, row.With(view).Next() ? row.Text(0) : "");
}

bool HasDigit(const char* number) {
    return std::strpbrk(number, "0123456789") != nullptr;
}

// A bit for each. All that is written on a check takes its number from the same book.
int64_t KindsNumberedWith(TViewType view) {
    constexpr int64_t kOnChecks = 1 << TVIEW_CHECK | 1 << TVIEW_BILLCHECK | 1 << TVIEW_SALESTAXPMT |
                                  1 << TVIEW_PAYCHECK | 1 << TVIEW_LIABCHECK;
    const int64_t own = int64_t(1) << view;
    return own & kOnChecks ? kOnChecks : own;
}

}  // namespace

// Numbers that were entered belatedly, 1041 after 1042, leave used ones behind them.
HRESULT CTransaction::GetDefaultDocNum(char (&number)[21]) const {
    if (NumbersByKind()) {
        GetLastOfKind(GetTViewType(), number);
    } else {
        CAccnt(GetAccount().GetRecNum()).GetLastHandDoc(number);  // as it is now, not when it was chosen
    }
    do {
        GetFormsLibrary().IncrementDoc(number, true);
    } while (IsNumberUsed(number));
    return kOk;
}

void CTransaction::AssignNextDocNum() {
    char number[21];
    GetDefaultDocNum(number);
    SetDocNum(number);
    m_edit->bits.word1 |= TEditBits::kAutomaticNumber;
}

bool CTransaction::IsNumberUsed(const char* number) const {
    if (!HasDigit(number)) return false;
    Sql other(
        "SELECT 1 FROM line INDEXED BY line_document WHERE document = ?1 AND place = 0 AND ?2 >> view & 1 "
        "AND "
        "master <> ?3 "
        "AND (?4 = 0 OR account = ?4) AND (?5 = 0 OR name = ?5)");
    const int32_t account = NumbersByKind() ? 0 : GetAccount().GetRecNum();
    const int32_t payee = HasNumberOfPayee() ? GetName().GetRecNum() : 0;
    if (HasNumberOfPayee() && !payee) return false;
    return other.With(number, KindsNumberedWith(GetTViewType()), GetRecNum(), account, payee).Next();
}

HRESULT CTransaction::ValidateDocNum() const {
    return IsNumberUsed(GetDocNum()) ? kErrNumberUsed : kOk;
}

// With the save: the next one goes on from this number. Numbers of a printer have a sequence of their own.
void CTransaction::StoreNumberSequence() {
    const char* number = GetDocNum();
    const bool isUsedNow =
        GetEditState() == kEditNew || std::strcmp(number, m_edit->oldT->GetTarget(0)->GetDocument()) != 0;
    if (!HasDigit(number) || !isUsedNow || HasNumberOfPayee()) return;
    if (NumbersByKind()) {
        Sql("INSERT OR REPLACE INTO kind_number(view, last) VALUES(?, ?)").With(GetTViewType(), number).Run();
    } else if (!GetToPrintFlag() && GetAccount().IsValid()) {
        CAccnt account(GetAccount().GetRecNum());
        char printed[21];
        account.GetLastPrintDoc(printed);
        if (std::strcmp(number, printed) == 0) return;  // in its window, just now
        account.SetLastHandDoc(number);
        account.Save();
    }
}
