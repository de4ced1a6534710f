#pragma once
// How receipts and bills are posted where the company keeps them apart. Between them stands the account
// Received Purchases, which holds what has come and is not billed yet.

#include <vector>

#include "host/ground/base/ids.h"

class CAccnt;
class CPurchaseTransaction;
class TransTag;

namespace EnhancedReceiving {

bool IsOn();
bool IsFixed();  // on or off, once stock was bought
CAccnt ReceivedPurchases();

// Its stock comes in against that account; its other lines post nothing.
void PostReceipt(TransTag& receipt);
// What it takes of a bill comes in at what that has cost at home, whatever the rate is today.
void TakeCostsOfBills(TransTag& receipt, const TransTag& stored);
// Its stock lines move no stock and debit that account.
void PostBill(TransTag& bill);
// What a bill's line costs more or less than its receipt goes from there to the item's cost of goods, on two
// lines behind all others. Its landed cost goes to the stock instead.
void PutCostDifferences(TransTag& bill);
// Takes both back, for what was a bill.
void PostPlainly(TransTag& purchase);

// For a bill the lines of receipts, for a receipt those of bills, that are against the order's line. Not
// those of one that stands on `taker` itself.
std::vector<uint32_t> WaitingFor(TViewType view, uint32_t orderLine, uint32_t taker);
// The other half of its lines may have come since they were taken from their orders: a bill is linked to what
// was received meanwhile, a receipt to what was billed.
void MeetOtherHalves(CPurchaseTransaction& purchase);
// The lines that a later bill or receipt stands on are still there, with their items and their vendor.
bool KeepsWhatIsMatched(const TransTag& changed, const TransTag& stored);

}  // namespace EnhancedReceiving
