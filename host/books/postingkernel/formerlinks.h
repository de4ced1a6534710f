#pragma once
// A line lets go what it had taken of another transaction (an order, a cost, a payment) when it is voided, or
// gets another item or customer; a void also lets go what others had taken of it. That is kept, so that
// whoever takes such a change back doesn't use the same twice.

#include <cstdint>
#include <set>

#include "host/books/postingkernel/links.h"

class TargType;

// What one transaction takes over from another, whole or in part. What pays or settles is chosen anew.
constexpr bool IsTakeover(LinkTypeType type) {
    return type == kNoLink || type == kLinkDeposit || type == kLinkOrderReceipt ||
           type == kLinkEstimateInvoice || type == kLinkOrderInvoice || type == kLinkReceiptBill ||
           type == kLinkOrderBill || type == kLinkOrderOrder;
}

bool HasFigures(const TargType& line);

bool HasFormerLinks(uint32_t master);
// A line that names what the stored one had taken when it was of the same item. It names nothing when that is
// gone or was changed to something else, or there was none. Where a receipt or bill was voided too, it names
// the order of both.
TargType FormerLinkOf(const TargType& line);
// The last number that was given before the line lost its link; UINT32_MAX: it never did.
uint32_t LastNumberWithLink(uint32_t line);
// The number of the moment when the line took what it has: when it was new, or took more or again.
uint32_t NumberOfClaim(uint32_t line);

// --- Inside this library ---
// What was invoiced of a discount that follows other lines, or ordered from a vendor, is no part of what the
// line of a sales order is now.
bool IsOtherItemOfOrder(const TargType& before, const TargType& now);
// Before the changed line is stored.
void KeepFormerLinks(const TargType& before, const TargType& now);
// Others take of the line what they took before it was voided, if it still is that; answers their lines.
std::set<uint32_t> LinkAgainTo(const TargType& line);
// The line of a receipt or bill is deleted. Whoever had taken of it takes of its order when he comes back.
void PassOnOrder(const TargType& dropped);
// The stored line takes more than before, or again. Whoever was offered the same earlier will ask.
void NoteLaterClaim(uint32_t line);
// Which of the lines that take of the same has done so after that number; answers its transaction, 0 none.
uint32_t FindClaimSince(const TargType& line, LinkTypeType other, uint32_t number);
