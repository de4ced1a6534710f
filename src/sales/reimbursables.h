#pragma once
// Time and costs that a customer pays for: they become lines of his next invoice or sales receipt.

#include "host/books/hostservices/notifications.h"
#include "host/screen/screenengine/records.h"

class CSalesTransaction;

// Lets the user choose among what the customer of the sale has not been billed for, and adds it. True: there
// are new lines.
bool AddReimbExpenses(CSalesTransaction* sale, int16_t formId, FormWinTag* window);
// The same as statement charges, for the customer of the register in that window. True: they are saved.
bool AddRExpensesRegister(FormWinTag* window);

// The account on which such costs are kept has changed: lines in open windows follow.
class SalesTxnUIReimbAccntChanged final : public CNotify<CNotifyDataReimbAccntChanged> {
  public:
    explicit SalesTxnUIReimbAccntChanged(FormWinTag* window) : m_window(window) {}
    void Notify(const CNotifyDataReimbAccntChanged* data) override;

  private:
    FormWinTag* m_window;
};
