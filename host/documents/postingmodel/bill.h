#pragma once
// What vendors deliver, bill and credit. A bill and an item receipt credit payables and bring stock in at the
// amounts of their lines; a vendor credit is the reverse. A receipt becomes its bill, and so posts once.
//
// With enhanced receiving the two stay apart (enhancedreceiving.cpp): the receipt brings the stock in against
// Received Purchases, and the bill moves what is owed from there to payables.

#include <functional>
#include <map>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/rowsbeside.h"

constexpr HRESULT kErrShippingBillSpent = HRESULT(0x80042201);   // it has less left than this bill takes
constexpr HRESULT kErrShippingBillSpread = HRESULT(0x80042202);  // it would have less than others took
constexpr HRESULT kErrLandedCostChanged = HRESULT(0x80042203);   // lines or rate, since it was spread

class CBill : public KindOf<CBill, CPayablePurchase, TVIEW_BILL>, public RowsBeside {
  public:
    explicit CBill(TEditTag* edit) : KindOf(edit) {}

    // The last day for the discount of its terms; the null date: they give none.
    SHOWN_PROPERTY(DateType32, GetDiscountDate, AdviseDiscountDate, UnadviseDiscountDate, DiscountDateBinder);

    static DateType32 GetUsualDueDate(const CTerm& terms, DateType32 date);
    void WorkOutDates();  // when it is due and discounted, by its terms

    HRESULT ConvertFromItemReceipt(CTransaction* from) { return ConvertFromOtherKind(from); }
    // It bills a receipt or has taken freight since it was stored, and whoever saves it has said so.
    bool IsMeantToBeSaved() const { return BilledReceipt() || !m_unsavedShares.empty(); }

    // --- Landed cost (billlandedcost.cpp) ---
    int32_t IsLandedCostCalculated() const;
    // It adjusts the landed cost of a bill in a closed accounting period.
    int32_t IsLandedCostCalculatedForCAP() const;
    bool IsShippingBill() const;  // its amount is spread over the items of others
    // So much of that bill, in the home currency, is this one's from the next save on.
    HRESULT AddLinkedShippingBill(int32_t recNum, const BalType& amount);
    BalType LeftOfShippingBill(int32_t recNum) const;  // once this one is saved as it stands
    bool HasLostShippingBill() const;  // its goods still carry the freight of a bill that is gone
    void ClearUnsavedLCData();
    // What follows from the landed cost once it is saved.
    void AfterLandedCost(std::function<void()> follow) { m_afterLandedCost.push_back(std::move(follow)); }
    bool GetLandedCostPromptDone() const { return m_isLandedCostPromptDone; }  // until the next Load
    void SetLandedCostPromptDone(bool done) { m_isLandedCostPromptDone = done; }
    void SetLandedCostRemoved(bool removed) { m_isLandedCostRemoved = removed; }

  protected:
    void Stored(const char* getter) override;
    void Begun() override;
    void TakeUpName() override;
    void TakeUpDate() override;
    void Converted() override;
    void CompleteEntries() override;
    HRESULT Validate() const override;
    void RecomputeHomeAmounts() override;
    void PutOwnLines() override;
    bool StoreWithSave() override;
    void Saved() override;
    void Voided() override;

  private:
    HRESULT ValidateLandedCost() const;
    BalType TakenOfShippingBills() const;
    bool AreSharesLeft() const;
    bool IsLandedCostWhole() const;
    bool TakesBackWhatIsSpread() const;
    void PostAsAdjustment();

    std::map<int32_t, BalType> m_unsavedShares;  // by shipping bill
    std::vector<std::function<void()>> m_afterLandedCost;
    float m_rateOfLandedCost = 1;
    bool m_isLandedCostPromptDone = false, m_isLandedCostRemoved = false;
};

// Nothing is due by it. What its bill said about that stays until this is stored, for whoever only looks.
class CPurchaseNotDue : public CPayablePurchase {
  protected:
    using CPayablePurchase::CPayablePurchase;

    void Stored(const char* getter) override;
    void DropBlankLines() override;
    void Converted() override;
};

class CBillRefund : public KindOf<CBillRefund, CPurchaseNotDue, TVIEW_BILLREFUND> {
  public:
    explicit CBillRefund(TEditTag* edit) : KindOf(edit) {}

  protected:
    void Converted() override;
};

// Nothing can be paid yet.
class CItemReceipt : public KindOf<CItemReceipt, CPurchaseNotDue, TVIEW_ITEMRECEIPT> {
  public:
    explicit CItemReceipt(TEditTag* edit) : KindOf(edit) {}

  protected:
    KxEnumerations::AccntTypeType GetSourceType() const override;
    bool AlwaysFollowsLines() const override;
    void SetDefaults() override;
    void CompleteEntries() override;
    void CompleteAmounts() override;
};
