/*
 * Finds or makes the customers, the item and the invoices that tests need, straight in the posting
 * model. Charge gets its customer from CustomerNamed, so a test can bill a name that does not
 * exist yet, and both reuse what an earlier call has made.
 */
#pragma once
// Customers and their invoices, entered without a window.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/term.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "tests/paybills/owing.h"

// "Ann", or her job "Ann:Attic".
inline CName CustomerNamed(const std::string& name) {
    // The last colon splits off the job: "Ann:Attic" gives the parent "Ann", found or made first
    // by recursion, and "Attic". Without a colon, npos + 1 wraps to 0 and the whole name is taken.
    const size_t colon = name.rfind(':');
    const CName parent = colon == std::string::npos ? CName() : CustomerNamed(name.substr(0, colon));
    const std::string own = name.substr(colon + 1);
    CName customer(GetNameListPtr()->FindChild(parent.GetRecNum(), own.c_str()));
    if (customer.IsValid()) return customer;
    customer.SetName(own.c_str());
    customer.SetType(KxEnumerations::kNameCustomer);
    if (parent.IsValid()) customer.SetParentRecNum(parent.GetRecNum());
    customer.Save();
    return customer;
}

// For work, today. Answers its record number, 0 when it was refused.
inline uint32_t Charge(const std::string& customer, const char* amount, float rate = 1) {
    CItem work(GetItemListPtr()->FindByName("Work"));
    if (work.IsNotValid()) {
        work.SetName("Work");
        work.SetType(KxEnumerations::kItemOtherCharge);
        work.SetPostAccnt(AccountNamed("Sales", KxEnumerations::kAccntIncome));
        work.Save();
    }
    CInvoice* invoice = nullptr;
    CInvoice::Create(new TXNConfirm, &invoice);
    invoice->SetName(CustomerNamed(customer));
    invoice->SetDate(GetSystemDate());
    if (rate != 1) invoice->GetCurrencyHelper()->SetExchangeRate(rate);
    CTarget* line = nullptr;
    invoice->AddTarget(&line);
    static_cast<CItemTarget*>(line)->SetItem(work);
    // The line takes the opposite sign: a charge of 100 is entered as -100.
    line->SetAmount(-String2Bal(amount));
    const uint32_t recNum = SUCCEEDED(invoice->SaveKeepEditing(true)) ? invoice->GetRecNum() : 0;
    invoice->Destroy();
    return recNum;
}
