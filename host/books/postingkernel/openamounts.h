#pragma once
// What is open. A line on receivables or payables is open until links have taken all of it; so is a
// prepayment, and an amount on Undeposited Funds until a deposit takes it. The open lines have a table of
// their own, which every save keeps up to date: asking costs the same beside any number of settled ones.
//
// For one line ask OpenTargetBalance (links.h), for a live list TCritType::SetPaid.

#include <vector>

#include "host/books/postingkernel/links.h"

class CAccnt;

// Charges debit receivables and credit payables, whatever kind of transaction they stand in.
enum class OpenSide { kBoth, kCharges, kCredits };

struct OpenLine {
    uint32_t line, master;
    TViewType view;
    int32_t name;  // the line's own
    DateType32 date;
    BalType open;  // in the transaction's currency, with the line's sign
};
// By date, then by record number. Name 0: of all names.
std::vector<OpenLine> OpenLines(const CAccnt& account, int32_t name, OpenSide side);
// All that may have been open on a day: what is open now, and what something later has settled.
std::vector<uint32_t> LinesToSettleAfter(const CAccnt& account, DateType32 day);

// As OpenTargetBalance in the transaction's currency, of a line on such an account when no save is under way:
// one question in place of two or three.
BalType StoredOpenAmount(uint32_t line);
// As OpenTargetBalance in the transaction's currency, but what is dated after that day has not happened yet.
BalType OpenTargetBalanceOn(const TargType& line, DateType32 day);

// --- Inside this library ---
bool KeepsOpenLines(const CAccnt& account);
// What the lines that name this one take off it (TargType::SetTargToLink); never negative.
BalType TakenByNamingLines(uint32_t line, bool foreign);
void StoreOpenAmount(uint32_t line);
void StoreAllOpenAmounts();  // of lines that were put into the company file without a save
