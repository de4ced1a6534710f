// Document numbers. Checks and the like go on from the last number of their account; sales go on from the
// last one of their kind, on whatever account they stand.

#include <cstring>
#include <string>
#include <utility>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transactionwork.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace {

const CompanySchema kLastNumbers(
    "CREATE TABLE IF NOT EXISTS kind_number(view INTEGER PRIMARY KEY, last TEXT NOT NULL)");

const CompanySchema kPrintedNumbers(
    "CREATE TABLE IF NOT EXISTS printed_check(account INTEGER, number TEXT, PRIMARY KEY(account, number)) "
    "WITHOUT ROWID");

bool WasPrinted(const CAccnt& bank, const char* number) {
    Sql row("SELECT 1 FROM printed_check WHERE account = ? AND number = ?");
    return row.With(bank.GetRecNum(), number).Next();
}

void GetLastOfKind(TViewType view, char (&out)[21]) {
    Sql row("SELECT last FROM kind_number WHERE view = ?");
    Util::CopyText(out, row.With(view).Next() ? row.Text(0) : "");
}

bool HasDigit(const char* number) {
    return std::strpbrk(number, "0123456789") != nullptr;
}

constexpr int64_t kOnChecks = 1 << TVIEW_CHECK | 1 << TVIEW_BILLCHECK | 1 << TVIEW_SALESTAXPMT |
                              1 << TVIEW_PAYCHECK | 1 << TVIEW_LIABCHECK;

// A bit for each. All that is written on a check takes its number from the same book.
int64_t KindsNumberedWith(TViewType view) {
    const int64_t own = int64_t(1) << view;
    return own & kOnChecks ? kOnChecks : own;
}

// So many numbers further on, with the same text around it. Empty when that doesn't fit.
std::string NumberPlus(const std::string& document, uint64_t steps) {
    constexpr size_t kLongest = 20;
    const std::string_view digits = NumberInDocument(document);
    std::string sum(digits);
    for (size_t place = sum.size(); steps; steps /= 10) {
        if (place) {
            steps += uint64_t(sum[--place] - '0');
        } else {
            sum.insert(0, 1, '0');
        }
        sum[place] = char('0' + steps % 10);
    }
    const std::string further =
        std::string(document).replace(size_t(digits.data() - document.data()), digits.size(), sum);
    return further.size() <= kLongest ? further : "";
}

}  // namespace

uint32_t FindNumberHolder(const char* number, TViewType view, uint32_t except, int32_t account,
                          int32_t payee) {
    if (!HasDigit(number)) return 0;
    // What was pasted may have brought a blank along, also those in the books.
    Util::TString plain(number);
    plain.Trim();
    Sql other(
        "SELECT master FROM line INDEXED BY line_document WHERE document IN (?1, ?1 || ' ') AND place = 0 "
        "AND ?2 >> view & 1 AND master <> ?3 AND (?4 = 0 OR account = ?4) AND (?5 = 0 OR name = ?5) "
        "ORDER BY foreignAmount = 0");  // voids last
    return other.With(plain, KindsNumberedWith(view), except, account, payee).Next() ? uint32_t(other.Int(0))
                                                                                     : 0;
}

namespace {

// A free number that follows a used one, after `used`: in doubling strides, then by halves.
template <class Test>
std::string EndOfUsedRun(const std::string& used, Test isUsed) {
    uint64_t taken = 0, free = 1;
    while (isUsed(NumberPlus(used, free).c_str())) taken = std::exchange(free, 2 * free);
    while (free - taken > 1) {
        const uint64_t middle = taken + (free - taken) / 2;
        (isUsed(NumberPlus(used, middle).c_str()) ? taken : free) = middle;
    }
    return NumberPlus(used, free);
}

// Numbers that were entered belatedly, 1041 after 1042, leave used ones behind them. A gap close by is
// filled; beyond that a few dozen questions find the end of any run, and may pass gaps in it.
template <class Test>
void GoToNextFree(char (&number)[21], Test isUsed) {
    constexpr int32_t kCloseBy = 32;
    for (int32_t step = 0; step < kCloseBy; ++step) {
        GetFormsLibrary().IncrementDoc(number, true);
        if (!isUsed(number)) return;
    }
    Util::CopyText(number, EndOfUsedRun(number, isUsed).c_str());
}

}  // namespace

bool IsCheckNumberUsed(const CAccnt& bank, const char* number, uint32_t except) {
    return FindNumberHolder(number, TVIEW_CHECK, except, bank.GetRecNum(), 0) != 0;
}

Util::TString WhoPrintsFrom(const CAccnt& account) {
    LockReturnInfoType info;
    const bool isFree = CFeatureLock().AcquireLock(&info, GetKXWinInstance(), kCheckPrintingLock,
                                                   uint32_t(account.GetRecNum()));
    return isFree ? "" : WhoHasTheLock(info);
}
void GoToNextCheckNumber(const CAccnt& bank, char (&number)[21], uint32_t except) {
    GoToNextFree(number, [&](const char* next) {
        return IsCheckNumberUsed(bank, next, except) || WasPrinted(bank, next);
    });
}

void KeepPrintedNumber(const CAccnt& bank, const char* number) {
    WriteTransaction write;
    Sql("INSERT OR IGNORE INTO printed_check VALUES(?, ?)").With(bank.GetRecNum(), number).Run();
    write.Commit();
}
void ForgetPrintedNumber(const CAccnt& bank, const char* number) {
    WriteTransaction write;
    Sql("DELETE FROM printed_check WHERE account = ? AND number = ?").With(bank.GetRecNum(), number).Run();
    write.Commit();
}

HRESULT CTransaction::GetDefaultDocNum(char (&number)[21]) const {
    if (NumbersByKind()) {
        GetLastOfKind(GetTViewType(), number);
    } else {
        CAccnt(GetAccount().GetRecNum()).GetLastHandDoc(number);  // as it is now, not when it was chosen
    }
    GoToNextFree(number, [this](const char* next) { return !m_work->IsNumberFree(next); });
    return kOk;
}

void CTransaction::AssignNextDocNum() {
    char number[21];
    GetDefaultDocNum(number);
    SetDocNum(number);
    m_edit->bits.word1 |= TEditBits::kAutomaticNumber;
}

void CTransaction::Work::KeepNumberFrom(const char* next) {
    const bool isReplaced = HasDigit(txn.GetDocNum()),
               isAutomatic = !txn.GetRecNum() && (edit->bits.word1 & TEditBits::kAutomaticNumber);
    if (!isReplaced && !HasDigit(next)) return;
    ownNumber = isReplaced && !isAutomatic && !HasDigit(next) ? txn.GetDocNum() : "";
    accountOfNumber = txn.GetAccount();
}

void CTransaction::NumberAgain() {
    const std::string own = GetAccount() == m_work->accountOfNumber ? m_work->ownNumber : "";
    own.empty() ? AssignNextDocNum() : void(SetDocNum(own.c_str()));
}

uint32_t CTransaction::FindHolderOf(const char* number) const {
    const int32_t account = NumbersByKind() ? 0 : GetAccount().GetRecNum();
    const int32_t payee = HasNumberOfPayee() ? GetName().GetRecNum() : 0;
    if (HasNumberOfPayee() && !payee) return 0;
    return FindNumberHolder(number, GetTViewType(), GetRecNum(), account, payee);
}

// To be given to this transaction. Who types that of a spoiled check may use it again.
bool CTransaction::Work::IsNumberFree(const char* number) const {
    const bool isOfCheck = kOnChecks >> txn.GetTViewType() & 1;
    return !txn.FindHolderOf(number) && !(isOfCheck && WasPrinted(txn.GetAccount(), number));
}

// As the books have it, for better or worse: it is no longer the program's to change, and whoever has the
// same one was spoken of when it was first saved.
bool CTransaction::Work::IsNumberRecorded() const {
    if (!txn.GetRecNum()) return false;
    const TargType &now = *edit->t->GetTarget(0), &stored = *edit->oldT->GetTarget(0);
    return std::strcmp(now.GetDocument(), stored.GetDocument()) == 0 && edit->view == edit->savedView &&
           (txn.NumbersByKind() || now.GetAccnt() == stored.GetAccnt()) &&
           (!txn.HasNumberOfPayee() || now.GetName() == stored.GetName());
}

HRESULT CTransaction::ValidateDocNum() const {
    return FindHolderOf(GetDocNum()) ? kErrNumberUsed : kOk;
}

// The same number and the same name: most likely the same paper lies on the desk once more.
HRESULT CTransaction::Work::AskAboutNumber() const {
    TransTag other;
    TransTag* read = &other;
    const uint32_t holder = txn.FindHolderOf(txn.GetDocNum());
    if (!holder || !TransTag::ReadTrans(holder, &read)) return kOk;
    const TargType& source = *other.GetTarget(0);
    const bool isSame = txn.GetName().IsValid() && source.GetName() == txn.GetName() &&
                        !CTransaction::IsVoid(source) && !txn.IsVoid();
    return txn.m_confirm->AllowDuplicateDocNum(DescribeTransaction(other), isSame) == kConfirmNo
               ? kErrNumberUsed
               : kOk;
}

// With the save: the next one goes on from this number. Numbers of a printer have a sequence of their own.
void CTransaction::Work::StoreNumberSequence() {
    const char *number = txn.GetDocNum(), *before = edit->oldT->GetTarget(0)->GetDocument();
    const bool isNew = txn.GetEditState() == kEditNew, isUsedNow = isNew || std::strcmp(number, before) != 0;
    if (!HasDigit(number) || !isUsedNow || txn.HasNumberOfPayee()) return;
    if (txn.NumbersByKind()) {
        Sql("INSERT OR REPLACE INTO kind_number(view, last) VALUES(?, ?)")
            .With(txn.GetTViewType(), number)
            .Run();
    } else if (!txn.GetToPrintFlag() && txn.GetAccount().IsValid()) {
        CAccnt account(txn.GetAccount().GetRecNum());
        char printed[21], written[21];
        account.GetLastPrintDoc(printed);
        account.GetLastHandDoc(written);
        if (std::strcmp(number, printed) != 0) {
            account.SetLastHandDoc(number);
        } else if (!isNew && HasDigit(before) && std::strcmp(before, written) == 0) {
            GetFormsLibrary().IncrementDoc(written, false);  // saved before it was printed: that one is free
            account.SetLastHandDoc(written);
        } else {
            return;  // printed in its window, just now
        }
        account.Save();
    }
}
