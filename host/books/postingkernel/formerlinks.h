#pragma once
// What pays a charge gives way by itself when either of the two is lowered, goes, or gets another name. What
// somebody had applied there is kept, and grows back as soon as the two allow it: else a slip that is put
// right leaves an invoice open beside the money that has paid it, and a refund is paid out a second time. Who
// applies them otherwise has chosen anew.

#include <set>
#include <vector>

#include "host/books/postingkernel/appliedamounts.h"

// Of these lines, with what they had. Money comes before what was only given up.
std::vector<AppliedAmount> FormerLinksOf(const std::set<uint32_t>& lines);
// What that transaction has paid, at most.
std::vector<AppliedAmount> FormerLinksOfPayer(uint32_t master);
// What it would pay again of that, discounts first, and last what went back to its customer; where its lines
// are not the same any more, it must be saved anew. A discount has shrunk with its charge.
std::vector<AppliedAmount> WhatPaysAgain(uint32_t payer);
// What the save of that line, as it stands now, makes of that by itself: it pays so much more, or is paid
// with it.
std::vector<AppliedAmount> WhatComesBack(const TargType& line);
// It was saved so, and nobody has chosen that: what it pays less than formerly may still come back.
void KeepFormerLinks(const std::vector<AppliedAmount>& former, const std::vector<AppliedAmount>& now);
// Who saves it has seen what it pays of that charge, and decided.
void EndFormerLinks(uint32_t payer, uint32_t charge);
// Of what the line has paid, the part on charges that were voided or deleted since.
BalType PaidForNothing(uint32_t line);

// --- Inside this library ---
void KeepFormerLink(const AppliedAmount& applied);  // before it gives way
void TakeChosenLink(const AppliedAmount& link);     // somebody applies so much instead
void KeepPayerOf(const TargType& droppedLine);
void DropFormerLinks(uint32_t deletedMaster);

BalType RoomFor(const AppliedAmount& former);  // what the two can settle of each other again
bool MayComeBack(uint32_t discount);           // it has no charge at present
