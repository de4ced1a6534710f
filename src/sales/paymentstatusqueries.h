#pragma once
// Once a day the payment network is asked two things about the company, in the background: whether it has an
// account there already, and whether it may take cards. What it answers is kept in the company file, and new
// invoices follow it.

struct FormMgrTag;

void QueryPaymentStatus();  // after a new invoice; the user waits for nothing

// An account was found: the user is reminded once, in a new invoice.
void RemindOfPaymentNetwork(FormMgrTag* manager);
