#pragma once
// A company tries online payment by sending one invoice to the payments network itself: to the customer
// "Corvane", whose address is the network's mailbox. It may from its sign-up until that invoice has gone.

#include <string>

class CName;

class CInvoiceCorvaneMgr {
  public:
    static std::string GetInvoiceCorvaneEmail();
    static bool IsInvoiceCorvaneEnabled();
    static bool IsCustomerInvoiceCorvane(const CName& customer);
    static bool InvoiceCorvaneInit(const char* arguments);  // true: the window of the sign-up was shown
    static void InvoiceCorvaneDisable();                    // after the e-mail to that customer
};
