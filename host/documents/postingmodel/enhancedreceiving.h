#pragma once
// How receipts and bills are posted where the company keeps them apart. Between them stands the account
// Received Purchases, which holds what has come and is not billed yet. Used inside this library.

class CAccnt;
class TransTag;

namespace EnhancedReceiving {

bool IsOn();
CAccnt ReceivedPurchases();

// Its stock comes in against that account; its other lines post nothing.
void PostReceipt(TransTag& receipt);
// Its stock lines move no stock and debit that account.
void PostBill(TransTag& bill);
// What a bill's line costs more or less than its receipt goes from there to the item's cost of goods, on two
// lines behind all others.
void PutCostDifferences(TransTag& bill);
// Takes both back, for what was a bill.
void PostPlainly(TransTag& purchase);

}  // namespace EnhancedReceiving
