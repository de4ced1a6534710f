// The discounts-and-credits window for a bill of the Pay Bills window.

#include <algorithm>

#include "host/books/settingsstore/purchaseprefs.h"
#include "src/paybills/discountcredits.h"
#include "src/paybills/discounts.h"
#include "src/paybills/paybillcredittxlist.h"
#include "src/paybills/paybilltxlitem.h"

namespace {

// Fills the common window from a row of the Pay Bills list and writes the outcome back to it. It
// refers to the caller's credit list and listens to its changes, so the list must outlive the
// window.
class CAPDiscountCredits : public CDiscountCredits {
  public:
    CAPDiscountCredits(const PayBillsTxlItem& bill, CPayBillCreditTxList& credits,
                       const CAppliedCreditsList& applied, const DateType32& paymentDate,
                       EDiscountCreditsOption option);
    // Ends what the constructor began; otherwise the list would go on calling a window that no
    // longer exists.
    ~CAPDiscountCredits() override { m_credits.UnadviseChanged(ListChanged()); }

    bool HandBack(PayBillsTxlItem& bill, CAppliedCreditsList& applied);

  private:
    // Built anew for each call from the same object and method, so that advising and unadvising
    // name the same listener.
    CBFunctor0 ListChanged() { return {this, &CAPDiscountCredits::OnCreditsListChanged}; }
    void CreateCreditLists() override;
    void StoreCredit(const CreditsTableTag& credit) override;
    int32_t GetNoAccountWarning() const override { return 380; }

    CPayBillCreditTxList& m_credits;
};

CAPDiscountCredits::CAPDiscountCredits(const PayBillsTxlItem& bill, CPayBillCreditTxList& credits,
                                       const CAppliedCreditsList& applied, const DateType32& paymentDate,
                                       EDiscountCreditsOption option)
    : CDiscountCredits(applied, option, TVIEW_BILL), m_credits(credits) {
    const PurchasePrefs prefs;
    m_recNum = bill.GetRecNum();
    m_number = bill.GetBillNumber();
    m_name = bill.GetVendor();
    m_terms = bill.GetTerms();
    m_date = bill.GetBillDate();
    m_discountDate = bill.GetDiscountDate();
    m_paymentDate = paymentDate;
    // The row has the bill's negative amounts and the window works with positive ones, so a bill
    // of -500 becomes 500. HandBack has to turn the sign again when it compares.
    m_originalAmount = -bill.GetBillAmount();
    m_amountDue = m_openAmount = m_discountCeiling = -bill.GetAmountDue();
    m_isDiscountAllowed = bill.IsBillView();
    m_suggestedDiscount = CalcSuggestedDiscount(bill.GetMasterRecNum(), m_originalAmount, m_terms,
                                                m_discountDate, paymentDate, kLinkVendorDiscount);
    m_discount = bill.GetDiscount();
    // The discount account already chosen for the bill comes first. Without a valid one, the
    // preference for automatic discounts decides which of the two default accounts is proposed.
    m_discountAccount = bill.GetDiscountAccount().IsValid() ? bill.GetDiscountAccount()
                        : prefs.GetAutoDiscInPayBills()     ? prefs.GetDefaultPurchDiscountAccnt()
                                                            : prefs.GetAPdiscountAccnt();
    m_discountClass = bill.GetDiscountClass();
    // Comes last, so that a change in the list meets a window whose fields are all set.
    m_credits.AdviseChanged(ListChanged());
}

// Offers just the credits of this bill's vendor, so m_name must be set by then. Each credit brings
// the lock it has, and StoreCredit gives the list the lock as it stands afterwards.
void CAPDiscountCredits::CreateCreditLists() {
    for (const CPayBillCreditTxlItem* credit : m_credits.CreditsOf(m_name))
        AddCredit(kAvailableCredits, credit->GetRecNum(), credit->GetCreditAmount(), credit->GetTransLock());
}

void CAPDiscountCredits::StoreCredit(const CreditsTableTag& credit) {
    m_credits.Find(credit.recNum)->SetTransLock(credit.lock);
}

// False: the bill was changed meanwhile, and what was chosen for it does not fit any more.
bool CAPDiscountCredits::HandBack(PayBillsTxlItem& bill, CAppliedCreditsList& applied) {
    // Tested before anything is handed over, so on false the caller's applied credits and the
    // bill's discount stay as they were.
    if (!bill.GetPaid() || -bill.GetAmountDue() != m_amountDue) return false;
    CommitCredits();
    applied = m_appliedCredits;
    if (m_discount != bill.GetDiscount()) {  // else it was only looked at
        // What can still be paid limits the suggestion. With 20 suggested, a discount of 15 and
        // nothing left to pay, the limit is 0 + 15 = 15, so 15 counts as the suggested discount
        // although it is less than 20. A discount of zero never does.
        const BalType suggested = std::min(m_suggestedDiscount, m_amountToPay + m_discount);
        bill.SetDiscount(m_discount);
        if (IsNonZero(m_discount) && m_discount == suggested) bill.ChooseSuggestedDiscount();
    }
    bill.SetDiscountAccount(m_discountAccount);
    bill.SetDiscountClass(m_discountClass);
    bill.SetCreditsUsed(m_creditsUsed);
    // Has to follow the setters above: the rest is what the new discount and credits leave of the
    // bill.
    bill.PayTheRest();
    return true;
}

}  // namespace

bool PayBillsDiscountCredits(PayBillsTxlItem* bill, CPayBillCreditTxList& credits,
                             CAppliedCreditsList& applied, FormWinTag* parent, const DateType32& paymentDate,
                             EDiscountCreditsOption option) {
    CAPDiscountCredits dialog(*bill, credits, applied, paymentDate, option);
    // HandBack runs after Done alone; a cancelled window leaves the bill and the applied credits
    // as they are.
    return dialog.Run(parent) && dialog.HandBack(*bill, applied);
}
