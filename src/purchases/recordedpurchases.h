#pragma once
// What is remembered of online purchases that were recorded: their references, so that one which comes again
// is known, and what the user chose for each seller and each card.

#include "src/purchases/purchaserequest.h"

bool IsPurchaseRecorded(
    const std::string& reference);  // of more than a hundred, all are forgotten afterwards
bool MarkPurchaseRecorded(const std::string& reference);

// Qualified names; empty: none is remembered.
struct DFRAssociations {
    std::string vendor, expenseAccount, cardAccount;
};
DFRAssociations ReadDFRAssociations(const CCreditCardTransaction& charge);
bool SaveDFRAssociations(const CCreditCardTransaction& charge, const DFRAssociations& chosen);
