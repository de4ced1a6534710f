#pragma once
// The vendors' open credits beside the bills of the Pay Bills window. Which bill uses how much of them stands
// in the window's list of applied credits; a row only holds the credit's lock while it is used.

#include "host/books/commonkit/advisorsite.h"
#include "src/paybills/openbillstxlist.h"

class CPayBillsForm;

class CPayBillCreditTxlItem : public OpenBillsTxlItem {
  public:
    explicit CPayBillCreditTxlItem(CPayBillsForm& form) : m_form(form) {}

    HRESULT Lock(LockReturnInfoType* info) override;                   // the form hears of a refusal
    const BalType& GetCreditAmount() const { return GetAmountDue(); }  // what is open; positive
    BalType GetCreditBalance() const;                                  // less what the bills use

  private:
    CPayBillsForm& m_form;
};

class CPayBillCreditTxList : public OpenBillsTxList<CPayBillCreditTxlItem> {
  public:
    explicit CPayBillCreditTxList(CPayBillsForm& form) : m_form(form) {}

    std::vector<CPayBillCreditTxlItem*> CreditsOf(const CName& vendor) const;  // in the list's order

    // A credit came, went or was changed.
    void AdviseChanged(CBFunctor0 changed) { m_changed.Advise(changed); }
    void UnadviseChanged(CBFunctor0 changed) { m_changed.Unadvise(changed); }

  private:
    CPayBillCreditTxlItem* OnTxlItemAlloc() override { return new CPayBillCreditTxlItem(m_form); }
    void OnTxlItemAdd(CPayBillCreditTxlItem&) override { Changed(); }
    void OnTxlItemUpdate(CPayBillCreditTxlItem& credit, TxUpdateTag* update) override;
    void OnTxlItemDelete(uint32_t line) override;
    void Changed();

    CPayBillsForm& m_form;
    CSimpleAdvisorSite m_changed;
};
