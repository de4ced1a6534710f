#pragma once
// Revaluing: what the balances of one foreign currency are worth at a day's rate, against what the books say.
// Saving writes the differences of the selected lines as one journal entry, which leaves the foreign balances
// as they are.

#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/locks.h"
#include "host/documents/postingmodel/property.h"

constexpr int16_t kRevaluingLock = 34;
constexpr HRESULT kErrRevaluesHomeCurrency = HRESULT(0x80043701), kErrRevaluingRate = HRESULT(0x80043702),
                  kErrNothingToRevalue = HRESULT(0x8004370B), kErrRevaluingNotAllowed = HRESULT(0x8004370D);

// An account, or one name on receivables and payables. Debits are positive.
struct HomeCurrencyLine {
    CAccnt account;
    CName name;
    BalType foreignBalance, balance, adjustedBalance, gainLoss;
    bool selected = false;
};

class CHomeCurrencyAdjustment : public PropertyOwner {
  public:
    // Null: somebody else is at it, and `info` says who.
    static std::unique_ptr<CHomeCurrencyAdjustment> Create(CFeatureLock& lock, LockReturnInfoType& info);

    // --- What is asked; another currency brings its rate, another date too until one is typed ---
    PROPERTY(DateType32, GetDate, SetDate, AdviseDate, UnadviseDate, AdjustmentDateBinder);
    CHECKED_PROPERTY(CCurrency, GetCurrency, SetCurrency, ValidateCurrency, AdviseCurrency, UnadviseCurrency,
                     CurrencyBinder);
    CHECKED_PROPERTY(float, GetExchangeRate, SetExchangeRate, ValidateExchangeRate, AdviseExchangeRate,
                     UnadviseExchangeRate, ExchangeRateBinder);
    PROPERTY(Util::TString, GetMemo, SetMemo, AdviseMemo, UnadviseMemo, MemoBinder);
    PROPERTY(bool, GetReportCheck, SetReportCheck, AdviseReportCheck, UnadviseReportCheck, ReportCheckBinder);
    void StartOver();  // today, no currency, no lines

    // --- The lines ---
    void Calculate();
    bool HasLines() const { return !m_lines.empty(); }
    bool InputsChanged() const { return !(m_inputs == m_calculated); }  // since the lines were calculated
    void RestoreInputs() { m_inputs = m_calculated; }
    const std::vector<HomeCurrencyLine>& GetLines() const { return m_lines; }
    void DeleteLine(size_t i) { m_lines.erase(m_lines.begin() + ptrdiff_t(i)); }
    void Select(size_t i, bool isSelected) { m_lines[i].selected = isSelected; }
    void ToggleSelectAll();
    bool AreAllSelected() const;
    BalType GetTotalGainLoss() const;  // of the selected ones

    bool IsDirty() const { return HasLines() || InputsChanged(); }
    HRESULT Save(uint32_t* entry);  // receives the number of the journal entry

  private:
    struct Inputs {
        DateType32 date;
        CCurrency currency;
        float rate = 1.0f;
        bool operator==(const Inputs&) const = default;
    };
    void LookUpRate();
    void AddLinesOf(const CAccnt& account);

    Inputs m_inputs, m_calculated;
    Util::TString m_memo;
    bool m_showsReport = false, m_isRateTyped = false;
    std::vector<HomeCurrencyLine> m_lines;
};
