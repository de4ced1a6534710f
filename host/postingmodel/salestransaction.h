#pragma once
// What invoices, sales receipts, credit memos and orders have in common: a customer or job, lines of items,
// and an amount that always follows them. The customer brings addresses, terms, rep and tax along.

#include "host/postingmodel/saleslines.h"
#include "host/postingmodel/transaction.h"
#include "host/templatedesigns/formstyle.h"

class CSalesTransaction : public CTransaction {
  public:
    PROPERTY(Util::TString, GetCustomerMsg, SetCustomerMsg, AdviseCustomerMsg, UnadviseCustomerMsg,
             CustomerMsgBinder);
    bool GetIsOpeningBalance() const;  // what the customer owed before the books began

    CFormStyle* GetFormStyle() const override;

  protected:
    using CTransaction::CTransaction;

    bool HasItemTable() const override { return true; }
    bool SellsItems() const override { return true; }
    bool AlwaysFollowsLines() const override { return true; }
    int32_t GetLineSign() const override { return -1; }
    bool TakesAutoNumber() const override { return true; }
    void SetDefaults() override;
    void Stored(const char* getter) override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    void TakeUpCustomer();

    mutable std::unique_ptr<CFormStyle> m_formStyle;  // of the template record that it was made for
};
