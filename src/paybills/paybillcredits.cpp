// Marking all bills of the Pay Bills window at once, and the discounts and credits of those that are marked.

#include <algorithm>

#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/paybills/applydiscountcredits.h"
#include "src/paybills/discounts.h"
#include "src/paybills/paybills.h"

using namespace PayBillsObjects;

// --- All at once ---

void CPayBillsForm::OnPayAll() {
    if (!FormWinIsEditable(GetHFormWin())) return;
    VerifyCheckDate(true);
    if (m_markedCount > 0 && !ConfirmClearSelections()) return;
    const ManyChanges changes(*this);
    m_markedCount > 0 ? ClearPayments() : PayAllBills();
}

// One that can't be marked is passed over.
void CPayBillsForm::PayAllBills() {
    for (PayBillsTxlItem& bill : m_billsTxList) bill.SetPaid(true);
}

void CPayBillsForm::ClearPayments() {
    for (PayBillsTxlItem& bill : m_billsTxList) bill.ClearPayment();
    for (CPayBillCreditTxlItem& credit : m_creditsTxList) credit.Unlock();
    m_appliedCredits.RemoveAll();
}

bool CPayBillsForm::ConfirmClearSelections() const {
    return (IsZero(m_totalDiscount) && IsZero(m_totalCredits)) || AgreesToClearDiscountsAndCredits();
}
bool CPayBillsForm::AgreesToClearDiscountsAndCredits() {
    constexpr int32_t kClearsDiscountsAndCredits = 2157;
    return OneTimeMessage(nullptr, kClearsDiscountsAndCredits, nullptr, nullptr, nullptr) != kOneTimeCancel;
}

HRESULT CPayBillsForm::ClearDiscounts() {
    const ManyChanges changes(*this);
    for (PayBillsTxlItem& bill : m_billsTxList) {
        if (IsZero(bill.GetDiscount())) continue;
        if (const HRESULT refused = bill.SetDiscount(BalType_ZERO_DOLLAR); FAILED(refused)) return refused;
    }
    return kOk;
}

// --- By themselves ---

namespace {

// A vendor has given money back with it: to the bank, to a card, or to what waits for its deposit.
bool BringsMoney(const PayBillsTxlItem& charge) {
    using namespace KxEnumerations;
    TransTag trans;
    TransTag* read = &trans;
    if (charge.IsBillView() || !TransTag::ReadTrans(charge.GetMasterRecNum(), &read)) return false;
    for (int32_t n = 0; const TargType* line = trans.GetTarget(n); ++n) {
        const CAccnt& account = line->GetAccnt();
        const bool isMoney = account.GetType() == kAccntBank || account.GetType() == kAccntCreditCard ||
                             account.IsSpecial(kSpecialUndepositedFunds);
        if (isMoney && IsGTZero(line->GetAmount())) return true;
    }
    return false;
}

}  // namespace

// Money that has moved already counts first. What a vendor has given back settles the credit that he gave it
// for, and what he was paid for a bill that is gone settles his next one.
HRESULT CPayBillsForm::AutoApplyDiscountCredits(PayBillsTxlItem& bill) {
    constexpr auto kSelectedBills = ApproveUITransChangedFields(5);
    if (ApproveUITransChanged(kSelectedBills).ApproveAll().Failed()) return kOk;
    AutoApplyDiscount(bill);
    return AutoApplyCredits(bill);
}

// Without an account the discount is taken all the same, and the run asks for one.
void CPayBillsForm::AutoApplyDiscount(PayBillsTxlItem& bill) {
    const PurchasePrefs prefs;
    const bool isChosen = bill.HasChosenSuggestedDiscount();
    if (!(isChosen || prefs.GetAutoDiscInPayBills()) || !bill.IsBillView()) return;
    const BalType suggested =
        CalcSuggestedDiscount(bill.GetMasterRecNum(), bill.GetBillAmount(), bill.GetTerms(),
                              bill.GetDiscountDate(), m_checkDate, kLinkVendorDiscount);
    if (IsZero(suggested)) return;
    bill.SetDiscount(std::min(suggested, -bill.GetLeftToPay()));
    if (isChosen && bill.GetDiscountAccount().IsValid()) return;
    if (FAILED(bill.SetDiscountAccount(prefs.GetDefaultPurchDiscountAccnt())))
        bill.SetDiscountAccount(prefs.GetAPdiscountAccnt());
}

// An untouched credit of the amount of an untouched bill belongs to it; else the oldest go first. Without the
// preference it is only what was paid for nothing. Answers whether the last one that was tried could be
// locked.
HRESULT CPayBillsForm::AutoApplyCredits(PayBillsTxlItem& bill) {
    const bool takesAll = PurchasePrefs().GetAutoCreditsInPayBills() || BringsMoney(bill);
    std::vector<CPayBillCreditTxlItem*> credits = m_creditsTxList.CreditsOf(bill.GetVendor());
    const BalType whole = -bill.GetBillAmount();
    if (-bill.GetLeftToPay() == whole) {
        std::stable_partition(credits.begin(), credits.end(), [&whole](const CPayBillCreditTxlItem* credit) {
            return credit->GetCreditAmount() == whole && credit->GetCreditBalance() == whole;
        });
    }
    HRESULT locked = kOk;
    for (CPayBillCreditTxlItem* credit : credits) {
        const BalType balance = credit->GetCreditBalance(),
                      free = takesAll ? balance
                                      : PaidForNothing(credit->GetRecNum()) -
                                            m_appliedCredits.TotalCreditUsed(credit->GetRecNum()),
                      amount = std::min({-bill.GetLeftToPay(), balance, free});
        if (!IsGTZero(amount)) continue;
        if (locked = credit->Lock(nullptr); FAILED(locked)) continue;
        m_appliedCredits.UpdateLink(bill.GetRecNum(), credit->GetRecNum(), amount);
        bill.SetCreditsUsed(bill.GetCreditsUsed() + amount);
    }
    return locked;
}

// --- By the user ---

void CPayBillsForm::OnDiscountAndCredits(int16_t objId) {
    constexpr int32_t kNotWithPartner = 2976, kNoBillSelected = 361, kNoBill = 332;
    const RowReference<PayBillsTxlItem> bill = ReferenceTo(GetHighlightedBill());
    if (m_paymentType == kPayByPartner) return Warn(0, kNotWithPartner);
    if (!bill || !bill->GetPaid()) return Warn(0, kNoBillSelected);
    if (objId == kSetDiscount && !bill->IsBillView()) return Warn(0, kNoBill);
    if (!FormWinIsEditable(GetHFormWin())) return;
    PayBillsDiscountCredits(bill.get(), m_creditsTxList, m_appliedCredits, GetHFormWin(), m_checkDate,
                            objId == kSetDiscount ? kOpenOnDiscount : kOpenOnCredits);
    OnBillsTxListChanged();
}

// --- Taking credits back ---

void CPayBillsForm::UnapplyCredits(uint32_t bill) {
    while (const AppliedCreditLink* link = m_appliedCredits.FindInvoice(bill)) {
        const uint32_t credit = link->credit;
        m_appliedCredits.DeleteLink(bill, credit);
        CPayBillCreditTxlItem* row = m_creditsTxList.Find(credit);
        if (row && !m_appliedCredits.FindCredit(credit)) row->Unlock();
    }
}

void CPayBillsForm::UncheckBills(uint32_t credit) {
    while (const AppliedCreditLink* link = m_appliedCredits.FindCredit(credit)) {
        const uint32_t bill = link->document;
        PayBillsTxlItem* row = m_billsTxList.Find(bill);
        row ? Uncheck(*row) : UnapplyCredits(bill);
    }
}

void CPayBillsForm::Uncheck(PayBillsTxlItem& bill) {
    const bool wasMarked = bill.GetPaid();
    UnapplyCredits(bill.GetRecNum());
    bill.ClearPayment();
    if (!wasMarked) return;
    if (m_uncheckedBills.empty()) AfterEvent(&CPayBillsForm::TellOfUncheckedBills);
    m_uncheckedBills.insert(bill.GetMasterRecNum());
}

void CPayBillsForm::TellOfUncheckedBills() {
    constexpr int16_t kTexts = 3450, kUnchecked = 3463;
    Util::TString names, text;
    for (const uint32_t bill : std::exchange(m_uncheckedBills, {}))
        names += Util::TString("\n") + BeginSentence(DescribeTransaction(bill));
    text.FormatParams(Util::TString(GetTabrixInstance(), kTexts, kUnchecked), names);
    KXWarnMsgO(0, KX_HERE, text);
}

void CPayBillsForm::RefreshDiscountDates(const CAbstractEdListElement& terms) {
    for (PayBillsTxlItem& bill : m_billsTxList) {
        if (!(bill.GetTerms() == terms)) continue;
        bill.RefreshDiscountDate();
        bill.TakeUpDue(bill.GetLeftToPay());
    }
    OnBillsTxListChanged();
}
