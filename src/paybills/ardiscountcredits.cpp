// The discounts-and-credits window for a customer's invoice. Its credits stand in up to three tables:
// prepayments, those of which something is left, and those that the invoice has used up.

#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/paybills/discountcredits.h"
#include "src/paybills/discounts.h"

namespace {

// Asks the stored line for its open balance, opened just for looking, so the answer does not
// include what is being chosen in the window.
bool IsUsedUp(uint32_t recNum) {
    const TargType line(recNum, kFeatureLookOnly);
    return IsZero(OpenTargetBalance(&line, 1));
}

// While it is open its caller keeps the credits as they are.
class CARDiscountCredits : public CDiscountCredits {
  public:
    // The credits are held by reference and must outlive the window. The caller's view is kept
    // apart from the view of the document, because the window can be opened from an invoice as
    // well as from a payment.
    CARDiscountCredits(const ARDiscountCreditsInfoFromInvoice& info, const DateType32& paymentDate,
                       ARCreditsList& credits, EDiscountCreditsOption option, TViewType callerView);

    bool ConfirmCredits();
    void HandBack(BalType* discount, CAccnt* account);
    const CClass& GetDiscountClass() const { return m_discountClass; }

  private:
    bool UsesPrepayments() const;
    CreditType TableFor(const ARCreditItem& credit);
    template <class Test>
    bool UsesCredit(Test test);

    void CreateCreditLists() override;
    void StoreCredit(const CreditsTableTag& credit) override;
    void SetupLabels() override;
    void AutoApplyCredits() override;
    void OnCreditCleared() override;
    int32_t GetNoAccountWarning() const override { return 192; }
    // The comma first assigns the topic and then makes the result true.
    bool OnGetHapID(Util::TString* topic) override { return *topic = "HAP_AR_DISCOUNT_CREDITS", true; }

    ARCreditsList& m_credits;
    TViewType m_documentView;
};

CARDiscountCredits::CARDiscountCredits(const ARDiscountCreditsInfoFromInvoice& info,
                                       const DateType32& paymentDate, ARCreditsList& credits,
                                       EDiscountCreditsOption option, TViewType callerView)
    : CDiscountCredits(credits.GetAppliedCreditsList(), option, callerView),
      m_credits(credits),
      m_documentView(info.view) {
    m_recNum = info.recNum;
    m_number = info.number;
    m_name = info.customer;
    m_terms = info.terms;
    m_date = info.date;
    m_paymentDate = paymentDate;
    // A given discount date is used as it is. A missing one is worked out from the terms, if there
    // are valid ones, and stays null otherwise.
    m_discountDate = info.discountDate == NullDate() && m_terms.IsValid()
                         ? m_terms.CalculateDiscountDate(info.date, info.dueDate)
                         : info.discountDate;
    m_originalAmount = info.originalAmount;
    // The caller's open amount is already reduced by discount and payment, so both are added back
    // in turn. An open amount of 180 with a discount of 20 and a payment of 300 gives 200 here,
    // and a ceiling of 500 for the discount. If the invoice began with credits of 50, of which 10
    // were given back, the amount due is 500 + 50 - 10 = 540.
    m_openAmount = info.openAmount + info.discount;
    m_discountCeiling = m_openAmount + info.payment;
    // What was given back in this edit is part of the caller's amount already.
    m_amountDue = m_discountCeiling + m_appliedCredits.TotalBeginningCredits(m_recNum) -
                  m_appliedCredits.CreditsDecreasedFor(m_recNum);
    m_isDiscountAllowed = info.isDiscountAllowed;
    // Uses the discount date and terms set above, so it has to come after them.
    m_suggestedDiscount = CalcSuggestedDiscount(info.masterRecNum, info.originalAmount, m_terms,
                                                m_discountDate, paymentDate, kLinkCustomerDiscount);
    m_discount = IsZero(info.discount) ? BalType_ZERO_DOLLAR : info.discount;
    m_discountAccount =
        info.discountAccount.IsValid() ? info.discountAccount : SalesPrefs().GetARdiscountAccnt();
    m_discountClass = info.discountClass;
    // The table of prepayments is shown only where they are in use; the one for used-up credits is
    // shown in every case.
    m_tables[kPrepaymentCredits].isShown = UsesPrepayments();
    m_tables[kPreviousCredits].isShown = true;
}

bool CARDiscountCredits::UsesPrepayments() const {
    return !PrefGetPrefHandle()->GetIsAccntntCopy() && HasPrepayments();
}

// A prepayment for another order than the invoice's stands among the other credits, and is asked about.
CreditType CARDiscountCredits::TableFor(const ARCreditItem& credit) {
    const AppliedCreditLink* link = m_appliedCredits.FindLink(m_recNum, credit.lineRecNum);
    // Tested first, so a prepayment that is used up also goes to the previous credits. A credit of
    // 80 that the invoice took in full before goes there; if 30 of it are still open, it goes to
    // one of the other two tables.
    if (link && IsNonZero(link->beginningAmount) && IsUsedUp(credit.lineRecNum)) return kPreviousCredits;
    const bool isOwnPrepayment = credit.isPrepayment && !credit.askBeforeUse;
    // Where prepayments are not in use, their table is not shown, so they are listed among the
    // available credits.
    return isOwnPrepayment && UsesPrepayments() ? kPrepaymentCredits : kAvailableCredits;
}

// A job's own credits stand first, and so are used before those of the customer's other jobs.
std::vector<const ARCreditItem*> SortCreditsForTransferOfCredits(const ARCreditsList& list,
                                                                 const CName& job) {
    std::vector<const ARCreditItem*> credits;
    for (int32_t i = 0; const ARCreditItem* credit = list.GetCredit(i); ++i) credits.push_back(credit);
    // Keeps the order of the list inside both groups: credits of jobs 9, 7, 9, 7 become 7, 7, 9, 9
    // for job 7. The pointers lead into the list, so they are good while its credits stay in
    // place.
    std::stable_partition(credits.begin(), credits.end(),
                          [&](const ARCreditItem* credit) { return credit->customer == job.GetRecNum(); });
    return credits;
}

void CARDiscountCredits::CreateCreditLists() {
    for (const ARCreditItem* credit : SortCreditsForTransferOfCredits(m_credits, m_name)) {
        const bool isLinked = m_appliedCredits.FindLink(m_recNum, credit->lineRecNum);
        // Counts what all invoices take from the credit, not this one alone.
        const bool isLeft = credit->openAmount > m_appliedCredits.TotalCreditUsed(credit->lineRecNum);
        // A credit that this invoice uses is listed even if nothing is left of it, so that it can
        // be taken back. With 100 open and 100 used, it is hidden if other invoices took it all,
        // but shown if 30 of that belong to this one.
        if (!isLinked && (!isLeft || !credit->MayPay(m_name))) continue;
        AddCredit(TableFor(*credit), credit->lineRecNum, credit->openAmount, credit->lock).isPrepayment =
            credit->isPrepayment;
    }
}

void CARDiscountCredits::StoreCredit(const CreditsTableTag& credit) {
    ARCreditItem* item = m_credits.FindCreditByRecNum(credit.recNum);
    if (!item) return;
    const BalType used = m_appliedCredits.TotalCreditUsed(credit.recNum);
    // Compared before the old figure is overwritten below. The flag is only ever added to, so a
    // change noted earlier is not lost when the amount stays the same this time.
    item->changed |= used != item->used;
    item->lock = credit.lock;
    item->used = used;
    // With 100 open and 40 used, 60 remain available, and the credit counts as in use because 40
    // is above zero.
    item->available = item->openAmount - used;
    item->inUse = IsGTZero(used);
}

// Sends a usage event and nothing more; the switch just picks a word of its text and changes
// nothing about how credits are cleared here.
void CARDiscountCredits::OnCreditCleared() {
    const bool isOn = KillSwitchHelper::IsFeatureEnabled("ClearButton", "ApplyCreditsRecvPayment");
    TrackUsageEvent(kUsageOfWindows, "30_2023_DCC_Legacy_Issue_Fix", "Apply Credits Recv Payments Clear",
                    "Clearing Credits Bug fix %s", isOn ? "Enabled" : "Disabled");
}

void CARDiscountCredits::SetupLabels() {
    constexpr int16_t kViewNames = 4300, kTexts = 14424;
    enum Text : int16_t { kCustomer = 2, kNo = 3, kBalance = 4, kCreditNo = 5, kAvailable = 6, kOther = 7 };
    const auto text = [](Text entry) { return MsgText(entry).Get(GetTabrixInstance(), kTexts); };
    // The available credits are called "other" when the window was opened from an invoice and the
    // prepayments have a table of their own beside them.
    const bool hasOthers = UsesPrepayments() && m_callerView == TVIEW_INVOICE;
    // The heading names the kind of the document being paid, which need not be the window that the
    // user came from.
    FormWinSetObjTitle(m_hFormWin, kHeading, MsgText(m_documentView).Get(GetKXWinInstance(), kViewNames));
    for (auto [object, entry] :
         {std::pair(kName, kCustomer), std::pair(kNumber, kNo), std::pair(kAmountToPay, kBalance),
          std::pair(kAvailableLabel, hasOthers ? kOther : kAvailable)}) {
        FormWinGetObjHandle(m_hFormWin, object)->title = text(entry);
    }
    FormWinSetObjShown(m_hFormWin, kPreviousText, !UsesPrepayments());
    for (const CreditTable& table : m_tables) {
        TableSetColumnTitle(TableOf(table), kNumberColumn, text(kCreditNo), 0);
        TableShowColumn(TableOf(table), kJobColumn, 0);
        if (UsesPrepayments()) TableShowColumn(TableOf(table), kTypeColumn, 0);
    }
}

void CARDiscountCredits::AutoApplyCredits() {
    // Available credits get their turn only if ApplyCreditsOfType answers false for the
    // prepayments.
    if (!ApplyCreditsOfType(kPrepaymentCredits)) ApplyCreditsOfType(kAvailableCredits);
}

// More of such a credit than before.
template <class Test>
bool CARDiscountCredits::UsesCredit(Test test) {
    for (int32_t i = 0; const ARCreditItem* credit = m_credits.GetCredit(i); ++i) {
        const AppliedCreditLink* link = m_appliedCredits.FindLink(m_recNum, credit->lineRecNum);
        // The beginning amount is what the invoice used before this edit. A credit that stays at
        // 30 or falls below it does not count, so the user is not asked again about what he
        // settled earlier; one that goes from 30 to 50 does.
        if (link && link->amount > link->beginningAmount && test(*credit)) return true;
    }
    return false;
}

// Goes through up to two questions, and a no to either returns false, so that
// ReceivePaymentsDiscountCredits hands nothing back. The question about credits of another
// customer or job comes first.
bool CARDiscountCredits::ConfirmCredits() {
    constexpr int16_t kQuestions = 4900, kTransferTitle = 363, kTransfer = 364, kPrepaymentTitle = 389,
                      kPrepayment = 390;
    constexpr int32_t kPrepaymentIsUsed = 2674;
    const auto agrees = [](int16_t title, int16_t question) {
        return MessageContextContainer(__FILE__, __LINE__, "ConfirmCredits")
                   .YesNoMsgO(GetKXWinInstance(), kQuestions, title, question) != 0;
    };
    const auto isOfAnother = [this](const ARCreditItem& credit) {
        return credit.customer != m_name.GetRecNum();
    };
    // Where transfers of credits do not apply, credits of another job are used without a question.
    const bool asks = CTransferOfCredits::IsTransferOfCreditsApplicable();
    if (asks && UsesCredit(isOfAnother) && !agrees(kTransferTitle, kTransfer)) return false;
    // The answer to this question is final: the one-time message below is for prepayments that
    // need no question, and does not follow when one was asked.
    if (UsesCredit([](const ARCreditItem& credit) { return credit.isPrepayment && credit.askBeforeUse; }))
        return agrees(kPrepaymentTitle, kPrepayment);
    if (UsesCredit([](const ARCreditItem& credit) { return credit.isPrepayment; }))
        OneTimeMessage(nullptr, kPrepaymentIsUsed, nullptr, nullptr, nullptr);
    return true;
}

void CARDiscountCredits::HandBack(BalType* discount, CAccnt* account) {
    // The window works on its own copy of the applied credits, and the caller's list gets it here.
    // Until then a cancelled window or a refused question leaves that list as it was. The credits
    // are committed before the copy is handed over.
    CommitCredits();
    m_credits.GetAppliedCreditsList() = m_appliedCredits;
    *discount = m_discount;
    *account = m_discountAccount;
}

}  // namespace

// Discount, payment and discount date keep their defaults. With valid terms the window then works
// out the discount date from the document's date and due date.
ARDiscountCreditsInfoFromInvoice::ARDiscountCreditsInfoFromInvoice(CInvoice* invoice)
    : view(invoice->GetTViewType()),
      masterRecNum(invoice->GetRecNum()),
      recNum(invoice->GetSourceTargRecNum()),
      number(invoice->GetDocNum()),
      customer(invoice->GetName()),
      date(invoice->GetDate()),
      originalAmount(invoice->GetAmount()),
      openAmount(invoice->GetBalanceDue()),
      terms(invoice->GetTerms()),
      dueDate(invoice->GetDueDate()) {}

bool ReceivePaymentsDiscountCredits(FormWinTag* parent, const ARDiscountCreditsInfoFromInvoice& info,
                                    const CAccnt&, const DateType32&, const DateType32& paymentDate,
                                    ARCreditsList* credits, EDiscountCreditsOption option, BalType* discount,
                                    CAccnt* discountAccount, CClass* discountClass, TViewType callerView) {
    // The receivables account and the separate due date are not used; the due date that counts is
    // the one in the info.
    CARDiscountCredits dialog(info, paymentDate, *credits, option, callerView);
    const bool isDone = dialog.Run(parent);
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "APPLY_CREDITS_OPENED",
                    callerView == TVIEW_INVOICE ? "INVOICE" : "RECEIVE_PAYMENTS", "");
    *discountClass = dialog.GetDiscountClass();
    // The questions are asked after Done, when the window has closed, and before anything of the
    // caller's is overwritten except the class.
    if (!isDone || !dialog.ConfirmCredits()) return false;
    dialog.HandBack(discount, discountAccount);
    return true;
}
