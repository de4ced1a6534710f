#pragma once
// A void lets go what its lines had taken of other transactions (an order, a cost), and what others had taken
// of them. That is kept, so that whoever fills the lines in again doesn't use the same twice.

#include <cstdint>
#include <set>

#include "host/books/postingkernel/links.h"

class TargType;

// Goods, work and costs that one transaction takes over from another. What pays or settles is chosen anew.
constexpr bool IsTakeover(LinkTypeType type) {
    return type == kNoLink || type == kLinkOrderReceipt || type == kLinkEstimateInvoice ||
           type == kLinkOrderInvoice || type == kLinkReceiptBill || type == kLinkOrderBill ||
           type == kLinkOrderOrder;
}

bool HasFigures(const TargType& line);

// A line that names what the stored one had taken before it was voided. It names nothing when the line was
// never voided, is of another item now, or when that is gone.
TargType TakenBeforeVoid(const TargType& line);

// --- Inside this library ---
void KeepLinksOfVoid(uint32_t line);  // before it is stored without them
// Others take of the line what they took before it was voided; answers their lines.
std::set<uint32_t> LinkAgainTo(uint32_t line);
// The last number that was given before the line lost its link; UINT32_MAX: it never did.
uint32_t LastNumberBeforeVoid(uint32_t line);
// The stored line takes more than before, or again. Whoever was offered the same earlier will ask.
void NoteLaterClaim(uint32_t line);
// Which of the lines that take of the same has done so after that number; answers its transaction, 0 none.
uint32_t FindClaimSince(const TargType& line, LinkTypeType other, uint32_t number);
