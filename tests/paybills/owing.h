/*
 * Builds the debts that the tests pay: Owe fetches or creates the vendor and the account Supplies
 * by name, then stores a bill or a credit through the transaction object, with no window involved.
 * AccountNamed and VendorNamed look a record up first and create it when the name is missing, so a
 * test can ask for the same name repeatedly and get one record.
 */
#pragma once
// Vendors, their bills and their credits, entered without a window.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/confirmprompts/txnconfirm.h"

inline CAccnt AccountNamed(const char* name,
                           KxEnumerations::AccntTypeType type = KxEnumerations::kAccntExpense) {
    // An account that is found comes back as it is; the type counts only for a new one.
    CAccnt account(GetAccntListPtr()->FindChild(0, name));
    if (account.IsValid()) return account;
    account.SetName(name);
    account.SetType(type);
    account.Save();
    return account;
}

inline CName VendorNamed(const std::string& name, const CCurrency& currency = CCurrency()) {
    CName vendor(GetNameListPtr()->FindChild(0, name.c_str()));
    if (vendor.IsValid()) return vendor;
    vendor.SetName(name.c_str());
    vendor.SetType(KxEnumerations::kNameVendor);
    if (currency.IsValid()) vendor.SetCurrency(currency);
    vendor.Save();
    return vendor;
}

// For supplies, today; a negative amount is a credit. Answers its record number, 0 when it was refused.
inline uint32_t Owe(const std::string& vendor, const char* amount, const char* number = "",
                    const CTerm& terms = CTerm(), float rate = 1) {
    const BalType owed = String2Bal(amount);
    CTransaction* bill = nullptr;
    CTransaction::Create(0, new TXNConfirm, &bill, kFeatureOrdinary,
                         owed.IsNegative() ? TVIEW_BILLREFUND : TVIEW_BILL);
    bill->SetName(VendorNamed(vendor));
    bill->SetDate(GetSystemDate());
    bill->SetDocNum(number);
    if (terms.IsValid()) bill->SetTerms(terms);
    if (rate != 1) bill->GetCurrencyHelper()->SetExchangeRate(rate);
    CPurchaseAccntTarget* line = nullptr;
    bill->AddPurchaseAccntOnlyTarget(&line);
    line->SetAccnt(AccountNamed("Supplies"));
    line->SetAmount(owed);
    // Line and total have opposite signs: owing 100 puts 100 on the line and -100 in the total,
    // and a credit of -90 turns both round.
    bill->SetAmount(-owed);
    // The number is read while the object lives, before Destroy.
    const uint32_t recNum = SUCCEEDED(bill->SaveKeepEditing(true)) ? bill->GetRecNum() : 0;
    bill->Destroy();
    return recNum;
}
