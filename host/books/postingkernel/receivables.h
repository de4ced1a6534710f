#pragma once
// What customers owe, and since when: who is late, and what a customer's statement says.

#include <array>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"

class TargType;

DateType32 DueDateOf(const TargType& line);  // its own, else its transaction's, else the day it was posted

// What is open on a receivables account.
struct OpenReceivable {
    uint32_t line = 0;
    TViewType view = TVIEW_ANY;
    int32_t name = 0;
    DateType32 date, dueDate;  // as DueDateOf says
    Util::TString document;
    BalType open;  // negative: a credit
    bool isFinanceCharge = false;
    bool operator==(const OpenReceivable&) const = default;
};
// By date, then by record number; 0: of all names.
std::vector<OpenReceivable> OpenReceivables(const CAccnt& account, int32_t name = 0);

std::vector<int32_t> FindOverdueNames();  // with an open charge that was due before today; ascending

DateType32 FinChrgFindMostRecentFC(const CAccnt& account, int32_t name);  // zero: there was none

// The latest other credit memo that was made from the invoice for that customer, when `memo` would give him
// back more than the invoice came to. 0: it doesn't.
uint32_t FindCreditMemoOf(uint32_t invoice, int32_t customer, const TargType& memo);

// The flags are those of check boxes.
struct StatementOptions {
    enum Kind : int16_t { kBalanceForward = 0, kOpenTransactions = 1 };

    DateType32 startDate, endDate, statementDate;
    CAccnt account;
    uint8_t isPerJob = 0;  // else a customer's includes his jobs
    int16_t kind = kBalanceForward;
    uint8_t onlyPastDue = 0;  // of open transactions: more than daysPastDue
    int16_t daysPastDue = 0;
    uint8_t showsInvoiceDetail = 0, printsDueDate = 0, printsMemo = 1, isInZipOrder = 0;
    uint8_t suppressesZero = 0, suppressesBelow = 0, suppressesNoActivity = 0, suppressesInactive = 0;
    BalType threshold = refBalEmptyDollar();

    DateType32 LastDay() const { return kind == kOpenTransactions ? statementDate : endDate; }
    bool operator==(const StatementOptions&) const = default;
};

// The buckets add up to the amount due: current with unused credits, then by 30 days past due.
struct AgeBalsTag {
    static constexpr int32_t kBuckets = 5, kBucketDays = 30;

    BalType forward = refBalEmptyDollar(), activity = forward, amountDue = forward;
    std::array<BalType, kBuckets> buckets{forward, forward, forward, forward, forward};

    bool operator==(const AgeBalsTag&) const = default;
    AgeBalsTag& operator+=(const AgeBalsTag& other);
    bool IsZero() const;  // or empty
    static Util::TString GetBalString(const BalType& amount);
    Util::TString ToString() const;  // all eight, with tabs between them
    void Dump() const;               // into the log
};

// In the currency of the account.
struct CustomerStatement {
    struct Row {
        uint32_t line, master;
        TViewType view;
        int32_t name;
        DateType32 date, dueDate;  // credits aren't due
        Util::TString document, memo;
        bool isFinanceCharge, isDiscount;
        BalType original;
        BalType amount;  // of an open transaction: what was open on the last day
        BalType balance;
    };

    CustomerStatement(const StatementOptions& options, const CName& customer);
    bool IsSuppressed(const StatementOptions& options) const;

    CName name;
    std::vector<Row> rows;         // by date
    AgeBalsTag ageing{BalType()};  // zeros
};
