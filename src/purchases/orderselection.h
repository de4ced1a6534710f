#pragma once
// The dialog in which the user ticks the open orders of a vendor whose goods have come. With enhanced
// receiving it also has the receipts that are not billed yet, or the bills whose goods had not come.

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/containers.h"
#include "host/ground/base/ids.h"

// What is ticked when the dialog opens, and what is when it was accepted.
struct OrderChoice {
    OrderChoice(const CName& whose, const OwnedSet& ticked) : vendor(whose), masters(ticked) {}
    OrderChoice(const OrderChoice&) = delete;
    OrderChoice& operator=(const OrderChoice&) = delete;
    ~OrderChoice();  // gives the locks back

    CName vendor;
    uint32_t receiver = 0;  // the stored transaction that they are chosen for; 0: a new one
    uint32_t atHand = 0;    // the one from whose window he came, which is ticked first
    OwnedSet masters;
    UListType locks{sizeof(void*)};  // a TransLock* of each that could be locked
    bool isScanning = false;         // the user counts the goods by their barcodes
};

// For a transaction of that kind. False: cancelled, or there was nothing to choose; `choice` is as it was.
bool SelectOpenPurchaseOrders(OrderChoice& choice, TViewType view);
bool SelectPurchaseTransactions(OrderChoice& choice, TViewType view);  // with enhanced receiving
