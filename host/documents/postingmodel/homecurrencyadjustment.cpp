/*
 * Revalues the balances of one foreign currency at a given rate and posts the differences as a
 * journal entry. Calculate turns the inputs into one line per account, or per name on receivables
 * and payables, and remembers the inputs it used. The user then selects lines, and Save posts the
 * selected ones that differ, with one balancing line on the exchange gain or loss account. While
 * saving, the balances are read again and compared with those shown. A successful save keeps the
 * rate and starts over.
 */
#include "host/documents/postingmodel/homecurrencyadjustment.h"

#include <algorithm>
#include <cmath>

#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

std::unique_ptr<CHomeCurrencyAdjustment> CHomeCurrencyAdjustment::Create(CFeatureLock& lock,
                                                                         LockReturnInfoType& info) {
    // Without the lock there is no adjustment at all. The lock object is the caller's and is not
    // kept here.
    if (!lock.AcquireLock(&info, GetKXWinInstance(), kRevaluingLock)) return nullptr;
    auto adjustment = std::make_unique<CHomeCurrencyAdjustment>();
    adjustment->StartOver();
    return adjustment;
}

void CHomeCurrencyAdjustment::StartOver() {
    // Both sets of inputs become equal, with the rate at its default of 1, so that with the lines
    // gone IsDirty is false. The report check is left as it was.
    m_inputs = m_calculated = {GetSystemDate(), CCurrency()};
    m_isRateTyped = false;
    m_memo.Empty();
    m_lines.clear();
}

// --- What is asked ---

const DateType32& CHomeCurrencyAdjustment::GetDate() const {
    return m_inputs.date;
}
HRESULT CHomeCurrencyAdjustment::SetDate(const DateType32& date, CBFunctor0 except) {
    auto store = [&] {
        m_inputs.date = date;
        // The date is stored first because LookUpRate reads it back. A typed rate survives another
        // date, and so does the present rate where the search finds none.
        if (!m_isRateTyped && SearchForLatestExchangeRate(GetCurrency().GetRecNum(), date, false, false))
            LookUpRate();
    };
    return Put("GetDate", except, GetDate(), date, store, LegalDate(date, 0, 0) ? kOk : kErrNoDate);
}

const CCurrency& CHomeCurrencyAdjustment::GetCurrency() const {
    return m_inputs.currency;
}
HRESULT CHomeCurrencyAdjustment::ValidateCurrency(const CCurrency& currency) const {
    return currency.IsHomeCurrency() ? kErrRevaluesHomeCurrency : kOk;
}
HRESULT CHomeCurrencyAdjustment::SetCurrency(const CCurrency& currency, CBFunctor0 except) {
    auto store = [&] {
        m_inputs.currency = currency;
        // Runs even over a typed rate, since that one belonged to the other currency.
        LookUpRate();
    };
    return Put("GetCurrency", except, GetCurrency(), currency, store, ValidateCurrency(currency));
}

void CHomeCurrencyAdjustment::LookUpRate() {
    SetExchangeRate(GetLatestNumericExchangeRateForCurrency(GetCurrency().GetRecNum(), GetDate()));
    // SetExchangeRate has just marked the rate as typed. Without this reset a later date would no
    // longer bring its own rate.
    m_isRateTyped = false;
}
float CHomeCurrencyAdjustment::GetExchangeRate() const {
    return m_inputs.rate;
}
HRESULT CHomeCurrencyAdjustment::ValidateExchangeRate(float rate) const {
    // Zero, negative, infinite and NaN rates are refused.
    return std::isfinite(rate) && rate > 0 ? kOk : kErrRevaluingRate;
}
HRESULT CHomeCurrencyAdjustment::SetExchangeRate(float rate, CBFunctor0 except) {
    const HRESULT result = Put(
        "GetExchangeRate", except, GetExchangeRate(), rate, [&] { m_inputs.rate = rate; },
        ValidateExchangeRate(rate));
    m_isRateTyped |= SUCCEEDED(result);
    return result;
}

const Util::TString& CHomeCurrencyAdjustment::GetMemo() const {
    return m_memo;
}
HRESULT CHomeCurrencyAdjustment::SetMemo(const Util::TString& memo, CBFunctor0 except) {
    return Put("GetMemo", except, m_memo, memo, [&] { m_memo = memo; });
}
bool CHomeCurrencyAdjustment::GetReportCheck() const {
    return m_showsReport;
}
HRESULT CHomeCurrencyAdjustment::SetReportCheck(bool shows, CBFunctor0 except) {
    return Put("GetReportCheck", except, m_showsReport, shows, [&] { m_showsReport = shows; });
}

// --- The lines ---

void CHomeCurrencyAdjustment::Calculate() {
    m_lines.clear();
    // Taken before the lines are built, so that InputsChanged compares with what the lines rest
    // on.
    m_calculated = m_inputs;
    CAccnt account;
    EdListViewIter accounts(GetAccntListPtr(), 0, kWithHidden);
    for (bool more = accounts.First(account); more; more = accounts.Next(account)) {
        if (account.IsForeignCurrency() && account.GetCurrency() == GetCurrency()) AddLinesOf(account);
    }
}

void CHomeCurrencyAdjustment::AddLinesOf(const CAccnt& account) {
    const bool isByName = DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable);
    // On receivables and payables the first column is the name, giving one row per name. On other
    // accounts it is null throughout, so all lines fall into one row.
    Sql row(
        "SELECT CASE WHEN ? THEN name END, sum(accountAmount), sum(amount) FROM line "
        "WHERE account = ? AND posted AND date <= ? GROUP BY 1");
    for (row.With(isByName, account.GetRecNum(), GetDate().AsULong()); row.Next();) {
        const BalType foreign = row.Balance(1), home = row.Balance(2);
        // Skipped only if both are zero. With 0 foreign and 5 home left over, the line stays and
        // shows a difference of -5.
        if (IsZero(foreign) && IsZero(home)) continue;
        // 1000 foreign at 1.15 is worth 1150; if the books say 1100, the gain is 50. A debt of
        // -200 at 1.25 is worth -250; against -240 in the books that is -10, a loss.
        const BalType adjusted = BalTimesRate(foreign, GetExchangeRate());
        m_lines.push_back({account, CName(int32_t(row.Int(0))), foreign, home, adjusted, adjusted - home});
    }
}

void CHomeCurrencyAdjustment::ToggleSelectAll() {
    // With two of three lines selected this selects the third; only when all are selected does it
    // clear them.
    const bool selects = !AreAllSelected();
    for (HomeCurrencyLine& line : m_lines) line.selected = selects;
}
bool CHomeCurrencyAdjustment::AreAllSelected() const {
    // An empty list would satisfy all_of, hence the check for lines first.
    return HasLines() && std::ranges::all_of(m_lines, &HomeCurrencyLine::selected);
}

BalType CHomeCurrencyAdjustment::GetTotalGainLoss() const {
    BalType total(0, 0);
    for (const HomeCurrencyLine& line : m_lines) {
        if (line.selected) total = total + line.gainLoss;
    }
    return total;
}

// --- Saving ---

namespace {

// Another program may have stored or deleted something since it was calculated. `entry` is what is being
// saved.
bool IsBalanceAsShown(const HomeCurrencyLine& line, DateType32 date, uint32_t entry) {
    // The same sums as in AddLinesOf, but without the entry being saved, whose own lines would
    // otherwise change the home balance. A missing name counts as 0, and the condition on the name
    // is off for accounts that are not split by name.
    Sql row(
        "SELECT sum(accountAmount), sum(amount) FROM line "
        "WHERE account = ?1 AND posted AND date <= ?2 AND master <> ?3 AND (NOT ?4 OR coalesce(name, 0) = "
        "?5)");
    const bool isByName = DoAccntTypesMatch(line.account.GetType(), kAccntsReceivableAndPayable);
    row.With(line.account.GetRecNum(), date.AsULong(), entry, isByName, line.name.GetRecNum()).Next();
    if (IsZero(row.Balance(0) - line.foreignBalance) && IsZero(row.Balance(1) - line.balance)) return true;
    Util::TString why;
    why.FormatParams("The balance of %1 was changed meanwhile. Calculate the lines again.",
                     line.name.IsValid() ? line.name.GetQualifiedName() : line.account.GetQualifiedName());
    return RefuseSave(why.c_str());
}

}  // namespace

HRESULT CHomeCurrencyAdjustment::Save(uint32_t* entry) {
    std::vector<HomeCurrencyLine> posted;
    std::ranges::copy_if(m_lines, std::back_inserter(posted), [](const HomeCurrencyLine& line) {
        return line.selected && IsNonZero(line.gainLoss);
    });
    if (posted.empty()) return kErrNothingToRevalue;
    // Differences of 50 and -50 balance by themselves and need no further line. A total of 50 puts
    // -50 on the gain or loss account.
    if (IsNonZero(GetTotalGainLoss())) {
        const CAccnt gains(kSpecialExchangeGainLoss, kMakeMissing, 0, kFeatureOrdinary);
        posted.push_back({gains, CName(), {}, {}, {}, -GetTotalGainLoss()});
    }

    auto confirm = std::make_unique<TXNConfirm>();
    CGeneralJournal* journal = nullptr;
    HRESULT result = CGeneralJournal::Create(confirm.get(), &journal);
    // Until here the unique_ptr still owns the prompts and frees them if there is no journal.
    if (FAILED(result)) return result;
    confirm.release();  // the journal's from now on
    journal->SetDate(GetDate());
    journal->SetHomeCurrencyAdjustment(true);
    for (const HomeCurrencyLine& each : posted) {
        CJournalTarget* line = nullptr;
        // After the first failure the remaining lines are skipped, and `line` is used only once
        // AddLine has succeeded.
        if (SUCCEEDED(result)) result = journal->AddLine(each.account, each.gainLoss, each.name, &line);
        if (SUCCEEDED(result)) result = line->SetMemo(m_memo);
    }
    journal->SetLinksOfSave([&] {
        // The gain or loss line was added unselected, so it is not compared: it has no balance
        // from Calculate. The function refers to locals of Save and must not outlive this call.
        return std::ranges::all_of(posted, [&](const HomeCurrencyLine& line) {
            return !line.selected || IsBalanceAsShown(line, GetDate(), journal->GetRecNum());
        });
    });
    if (SUCCEEDED(result)) result = journal->SaveKeepEditing(true);
    *entry = journal->GetRecNum();
    // Also after a failure, and only once the record number has been read from the journal.
    journal->Destroy();
    if (SUCCEEDED(result)) {
        // Has to come before StartOver, which overwrites m_calculated. After a failure inputs and
        // lines stay, so the user can try again.
        KeepExchangeRate(m_calculated.currency.GetRecNum(), m_calculated.date, m_calculated.rate);
        StartOver();
    }
    return result == kErrTold ? kErrRevaluingNotAllowed : result;
}
