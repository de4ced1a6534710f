#pragma once
// The worksheet of finance charges: for one receivables account and one day, who is late, with what, and what
// he is to be charged. It follows the company file for as long as it lives.

#include <functional>
#include <map>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/settingsstore/billingprefs.h"

// On one overdue amount, rounded to the cent: from when it was due or charged last, whichever is later.
BalType CalcFinChrg(const BalType& balance, const BalType& yearlyRate, DateType32 assessed, DateType32 aged,
                    DateType32 lastCharged);

struct FinChrgRow {
    CName customer;
    std::vector<OpenReceivable> open, overdue;  // by date; nothing overdue: he is there for his jobs
    DateType32 lastCharged;
    BalType balance, computed;
    bool hasCredits = false;
    // What the user has chosen: that he isn't charged, and the amount in place of the computed one.
    bool isLeftOut = false;
    BalType entered = refBalEmptyDollar();
};

class FinChrgTag : private CNotify<CNotifyDataTransChanged> {
  public:
    // `changed` is called when something has happened that Update would take up.
    FinChrgTag(const CAccnt& receivables, std::function<void()> changed);

    bool FinChrgLoadLists();                 // for another account: all choices begin anew
    void Update();                           // takes up what has changed
    BalType UpdateCharge(int32_t customer);  // of one alone; zero: he isn't charged any more
    void Recompute();                        // for another day or rate
    void FollowPreferences();                // recomputes when one has changed that counts

    size_t GetRowCount() const { return m_rows.size(); }
    FinChrgRow& GetRow(size_t row) const { return *m_rows[row]; }
    FinChrgRow* FindRow(int32_t customer);
    bool HasMarked() const;
    bool IsMarked(const FinChrgRow& row) const { return !row.isLeftOut && IsNonZero(GetCharge(row)); }
    BalType GetCharge(const FinChrgRow& row) const;  // were he not left out
    DateType32 GetCutOff() const { return DateSub(date, m_rules.graceDays + 1); }

    CAccnt account;
    DateType32 date = GetSystemDate();
    float exchangeRate = 1;
    CCustomStyle style;
    uint8_t isToBePrinted = 0;

  private:
    struct Rules {
        BalType rate = BillingPrefs::GetPercentageRate(), minimum = BillingPrefs::GetMinFinChrg();
        int32_t graceDays = BillingPrefs::GetGracePeriod();
        bool agesFromDate = BillingPrefs::GetFinChrgAgeFromTx();
        bool chargesCharges = BillingPrefs::GetAssessFConFC();
        bool operator==(const Rules&) const = default;
    };

    void Notify(const CNotifyDataTransChanged* data) override;
    void TakeUp(int32_t customer, std::vector<OpenReceivable> lines);
    void FinChrgRecalcCharge(FinChrgRow& row) const;
    DateType32 AgingDate(const OpenReceivable& element) const;
    void FinChrgAddToRow(FinChrgRow& row, const OpenReceivable& element) const;
    void ArrangeRows();
    BalType FinChrgMinChargeForeign() const;  // in the account's currency

    std::function<void()> m_changed;
    Rules m_rules;
    std::map<int32_t, FinChrgRow> m_customers;  // whoever has anything open, and those above him
    std::vector<FinChrgRow*> m_rows;            // in the order of the names
};
