#pragma once
// What vendors deliver, bill and credit. A bill and an item receipt credit payables and bring stock in at the
// amounts of their lines; a vendor credit is the reverse. A receipt becomes its bill, and so posts once.
//
// With enhanced receiving the two stay apart (enhancedreceiving.cpp): the receipt brings the stock in against
// Received Purchases, and the bill moves what is owed from there to payables.

#include "host/documents/postingmodel/postedpurchase.h"

class CBill : public KindOf<CBill, CPayablePurchase, TVIEW_BILL> {
  public:
    explicit CBill(TEditTag* edit) : KindOf(edit) {}

    // The last day for the discount of its terms; the null date: they give none.
    SHOWN_PROPERTY(DateType32, GetDiscountDate, AdviseDiscountDate, UnadviseDiscountDate, DiscountDateBinder);

    HRESULT ConvertFromItemReceipt(CTransaction* from) { return ConvertFromOtherKind(from); }
    HRESULT ConvertFromBillRefund(CTransaction* from) { return ConvertFromOtherKind(from); }

    // --- Landed cost. TODO: none is calculated yet ---
    int32_t IsLandedCostCalculated() const { return 0; }
    int32_t IsLandedCostCalculatedForCAP() const { return 0; }
    bool IsShippingBill() const { return false; }  // its amount is spread over the items of others
    void ClearUnsavedLCData() {}
    bool GetLandedCostPromptDone() const { return m_isLandedCostPromptDone; }  // until the next Load
    void SetLandedCostPromptDone(bool done) { m_isLandedCostPromptDone = done; }
    bool GetLandedCostRemoved() const { return m_isLandedCostRemoved; }
    void SetLandedCostRemoved(bool removed) { m_isLandedCostRemoved = removed; }

  protected:
    void SetDefaults() override;
    void Stored(const char* getter) override;
    void Loaded() override;
    void TakeUpPayee() override;
    void Converted() override;
    void CompleteEntries() override;
    void PutOwnLines() override;

  private:
    void WorkOutDates();

    bool m_isLandedCostPromptDone = false, m_isLandedCostRemoved = false;
};

class CBillRefund : public KindOf<CBillRefund, CPayablePurchase, TVIEW_BILLREFUND> {
  public:
    explicit CBillRefund(TEditTag* edit) : KindOf(edit) {}
    HRESULT ConvertFromBill(CTransaction* from) { return ConvertFromOtherKind(from); }

  protected:
    void Converted() override;
};

// Nothing is due yet, and nothing can be paid.
class CItemReceipt : public KindOf<CItemReceipt, CPayablePurchase, TVIEW_ITEMRECEIPT> {
  public:
    explicit CItemReceipt(TEditTag* edit) : KindOf(edit) {}
    HRESULT ConvertFromBill(CTransaction* from) { return ConvertFromOtherKind(from); }

  protected:
    KxEnumerations::AccntTypeType GetSourceType() const override;
    bool AlwaysFollowsLines() const override;
    void SetDefaults() override;
    void Converted() override;
    void CompleteEntries() override;
    void CompleteAmounts() override;
};
