// The small questions of the Reconcile window, and the payment that is offered after a card's statement.

#include <algorithm>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "src/banking/recondata.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/postedithandler.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/tedit.h"
#include "src/framework/module.h"
#include "src/payables/presetpurchase.h"

using namespace KxEnumerations;

namespace {

// A dialog with one text that depends on the case. Every button ends it.
class Question : public CFormIF {
  public:
    // Both arguments can be left out for a layout without a varying text, as the paper date and
    // the column boxes do.
    explicit Question(int16_t label = 0, const Util::TString& text = "") : m_label(label), m_text(text) {}

    // The button starts as kObjCancel, so a window that ends without setting one counts as
    // cancelled. The entries carry addresses of the caller's variables, which therefore have to
    // live until the call returns.
    int16_t Ask(int16_t layout, HWND parent, const std::vector<FieldEntry>& fields = {}) {
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), layout, &Proc, nullptr, parent, this, 1, &button, fields);
        return button;
    }

    static constexpr int16_t kLeave = 4203, kRate = 4217;

  private:
    bool OnCreate(FormWinTag* window) override { return FormWinSetObjTitle(window, m_label, m_text), true; }
    // kLeave ends the window the way a cancel does, yet AskForAdjustment can still tell the two
    // apart by the button number that Ask returns.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        return id == kLeave ? kClickCancel : kClickDefault;
    }
    // Only the rate is checked: zero and negative numbers are refused, whether or not the warning
    // may be shown. The value is read as a float, so whatever is bound to kRate has to be one.
    bool OnValidateField(int16_t id, FormObjTag*, void* value, bool mayTell, bool) override {
        if (id != kRate || *static_cast<float*>(value) > 0) return true;
        if (mayTell) FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, id, kTextsWarnings, kWarnRate);
        return false;
    }

    const int16_t m_label;
    const Util::TString m_text;
};

}  // namespace

// Asks in up to two steps. The first window offers to enter the difference, to leave, or to go
// back, and any button other than kObjOk and kLeave counts as going back. The second appears only
// for an account in a foreign currency and settles the rate; without its kObjOk the answer is
// kReturn as well.
AdjustmentAnswer AskForAdjustment(ReconDataTag& data, HWND parent) {
    constexpr int16_t kLayout = 4200, kText = 4201, kRateLayout = 4210, kAccount = 4212, kDate = 4213,
                      kDiscrepancy = 4215, kRateText = 4216;
    ReconDraft& draft = data.draft;
    // A copy with the sign that the user sees, shown in both windows. The amount in the draft
    // keeps the sign of the books.
    BalType amount = AsShown(data.Account(), draft.adjustment.amount);
    const int16_t button = Question(kText, ReconText(kTextDiscrepancy, WithCurrency(data.Account(), amount)))
                               .Ask(kLayout, parent);
    if (button != kObjOk)
        return button == Question::kLeave ? AdjustmentAnswer::kLeave : AdjustmentAnswer::kReturn;
    if (!data.Account().IsForeignCurrency()) return AdjustmentAnswer::kEnter;
    // The draft's rate is replaced before the second window opens, because the field there edits
    // it in place. It has therefore changed even when the answer is kReturn.
    draft.adjustment.rate = data.ReconLookupExchangeRate(draft.date);
    // A rate already given for interest or a service charge of the same day goes before the
    // looked-up one, and the service charge is looked at last. With interest at 1.25 and a charge
    // at 1.30, both on the statement date, 1.30 is proposed. A rate of 1 is passed over.
    for (const ReconEntry* entry : {&draft.interest, &draft.serviceCharge}) {
        if (entry->date == draft.date && entry->rate != 1) draft.adjustment.rate = entry->rate;
    }
    CAccnt account = data.Account();
    // Reads like "USD for 1 EUR" when the home currency is USD and the account is kept in EUR, so
    // the rate is the home amount for one foreign unit.
    Question rate(kRateText,
                  Util::TString(GetHomeCurrency().GetCode()) + " for 1 " + CurrencyCodeOf(account));
    const std::vector<FieldEntry> fields{{kAccount, kFieldElementShown, &account},
                                         {kDate, kFieldDateShown, &draft.date},
                                         {kDiscrepancy, kFieldAmountShown, &amount},
                                         {Question::kRate, kFieldNumber, &draft.adjustment.rate}};
    return rate.Ask(kRateLayout, parent, fields) == kObjOk ? AdjustmentAnswer::kEnter
                                                           : AdjustmentAnswer::kReturn;
}

// OK with an empty date is no answer either, so a caller that gets true can rely on a date being
// there.
bool AskForPaperStatementDate(DateType32& date, HWND parent) {
    constexpr int16_t kLayout = 4300, kDate = 4301;
    return Question().Ask(kLayout, parent, {{kDate, kFieldDate, &date}}) == kObjOk && !date.IsZero();
}

// Packs both preferences into one number, the payments in bits 0 to 4 and the deposits in bits 5
// to 9. Payments 3 and deposits 4 give 3 + 128 = 131, which ticks the boxes 0, 1 and 7. The
// payment value has to stay below 32, or it would run into the bits of the deposits.
CustomizeColumnsDLG::CustomizeColumnsDLG() {
    const BankingPrefs prefs;
    const uint32_t shown = prefs.GetReconPaymentColumns() | prefs.GetReconDepositColumns() << kColumns;
    for (size_t column = 0; column < std::size(m_isShown); ++column) m_isShown[column] = shown >> column & 1;
}

// The boxes are numbered without a gap in the order of m_isShown: 4183 to 4187 for the payments,
// 4188 to 4192 for the deposits. They work on m_isShown directly, and the preferences stay as they
// are until ReconSaveColumnPrefs is called.
int16_t CustomizeColumnsDLG::DoModal(HWND parent) {
    constexpr int16_t kLayout = 4180, kFirstBox = 4183;
    std::vector<FieldEntry> fields;
    for (size_t column = 0; column < std::size(m_isShown); ++column)
        fields.push_back({int16_t(kFirstBox + column), kFieldCheck, &m_isShown[column]});
    return Question().Ask(kLayout, parent, fields);
}

// The reverse of the constructor: 131 is split into 131 % 32 = 3 for the payments and 131 >> 5 = 4
// for the deposits. Each element has to be 0 or 1, since a larger one would set the bit of a
// neighbour.
void CustomizeColumnsDLG::ReconSaveColumnPrefs() const {
    uint32_t shown = 0;
    for (size_t column = 0; column < std::size(m_isShown); ++column)
        shown |= uint32_t(m_isShown[column]) << column;
    BankingPrefs().SetReconPaymentColumns(shown % (1 << kColumns));
    BankingPrefs().SetReconDepositColumns(shown >> kColumns);
}

// --- Paying a card ---

namespace {

// The next payment is proposed like this one.
class PayCCBillPostEdit : public PostEditHandler {
  public:
    PayCCBillPostEdit(TEditTag* edit, const CAccnt& card)
        : PostEditHandler(edit, kPostEditOnce), m_card(card) {}

    // The pointer is not kept here; the handler is tied to its edit by what it passes to the base
    // class.
    void CopyTo(TEditTag* to) override { new PayCCBillPostEdit(to, m_card); }
    // Target 0 is the paying side, as ProposePayment laid it out. Account, payee and memo are
    // taken as the user left them, not as they were proposed, and the amount is not kept.
    // PayCardBalanceAfterRecon reads them back for the same card.
    void Record(TEditTag* edit) override {
        const TargType& source = *edit->t->GetTarget(0);
        ReconCcPaymentInfo{m_card, source.GetAccnt(), source.GetName(), source.GetStrMemo()}.Store();
    }
    // There is nothing to take for a write lock, so this succeeds at once. The internal lock is
    // that of the card, and its release below has to match it.
    bool AcquireWriteLock(TEditTag*) override { return true; }
    bool AcquireInternalLock(TEditTag*) override { return m_card.AcquireInternalLock(); }
    void ReleaseWriteLock(TEditTag*) override {}
    void ReleaseInternalLock(TEditTag*) override { m_card.ReleaseInternalLock(); }

  private:
    CAccnt m_card;
};

// Lays out a payment of two lines that cancel each other. A card that owes 500 has an ending
// balance of -500, so the source gets -500 and the card 500. The date is set first because the
// exchange rate is looked up for it.
void ProposePayment(TransTag& trans, const ReconCcPaymentInfo& last, bool isBill,
                    const BalType& endingBalance) {
    constexpr int32_t kAddressLines = 5;
    // Whoever enters older papers meanwhile doesn't pay a statement before it is there.
    trans.MoveToDate(std::max(KXGetNewTransDate(), ReconGetLastStatementDate(last.cardAccount)));
    // The line of the card has to exist before GetTarget(1) is used below.
    trans.InsertTargs(1, 1);
    trans.SetNumExpenseTargs(1);
    if (const CAccnt& account = last.cardAccount; account.IsForeignCurrency()) {
        trans.GetMaster()->SetCurrency(account.GetCurrency());
        trans.GetMaster()->SetExchangeRate(GetLatestNumericExchangeRateForCurrency(
            account.GetCurrency().GetRecNum(), trans.GetMaster()->GetDate()));
    }
    TargType &source = *trans.GetTarget(0), &card = *trans.GetTarget(1);
    // The account used last time is taken only if it suits the document: a bank account for a
    // check, another kind for a bill. If a check was written last time and a bill is chosen now,
    // the source keeps the account it came with.
    if (last.payFromAccount.IsValid() && (last.payFromAccount.GetType() != kAccntBank) == isBill)
        source.SetAccnt(last.payFromAccount);
    // The terms come from the topmost parent of the payee, the address from the payee itself.
    // Without a payee the master keeps its own.
    if (last.payee.IsValid()) {
        source.SetName(last.payee);
        trans.GetMaster()->SetTerms(last.payee.GetParentRoot().GetTerms());
        for (int32_t line = 0; line < kAddressLines; ++line)
            trans.GetMaster()->SetAddr(line, last.payee.GetAddr(line));
    }
    source.SetStrMemo(last.memo);
    source.SetAllAmounts(endingBalance);
    card.SetAccnt(last.cardAccount);
    card.SetAllAmounts(-endingBalance);
}

// Not valid: there is none.
CAccnt BankForCheck(const ReconCcPaymentInfo& last) {
    // The last account serves again if it is a bank account. Otherwise one is looked for that
    // suits checks in the currency of the card.
    CAccnt bank = last.payFromAccount;
    if (bank.IsNotValid() || bank.GetType() != kAccntBank)
        GetNewSourceAccnt(bank, TVIEW_CHECK, last.cardAccount.GetCurrency());
    return bank;
}

}  // namespace

// Nothing is recorded by this function itself: it fills an edit and opens it for the user. It ends
// early when the question is not confirmed, when a check has no bank account to be drawn on, or
// when the edit cannot be filled.
void PayCardBalanceAfterRecon(const CAccnt& card, const BalType& endingBalance) {
    constexpr int16_t kLayout = 8950, kText = 8952, kWriteCheck = 8953, kEnterBill = 8954;
    const ReconCcPaymentInfo last = ReconCcPaymentInfo::Of(card);
    // Both radio buttons share this number, 0 for a check and 1 for a bill. It starts with the
    // kind used last time, and with a check when nothing is remembered.
    int32_t isBill = last.payFromAccount.IsValid() && last.payFromAccount.GetType() != kAccntBank;
    Question question(kText, ReconText(kTextCardBalance, WithCurrency(card, -endingBalance)));
    if (question.Ask(kLayout, nullptr,
                     {{kWriteCheck, kFieldRadio, &isBill}, {kEnterBill, kFieldRadio, &isBill}}) != kObjOk)
        return;
    const TViewType view = isBill ? TVIEW_BILL : TVIEW_CHECK;
    CAccnt bank = isBill ? CAccnt() : BankForCheck(last);
    if (!isBill && bank.IsNotValid()) return;
    // The deleter frees the edit on each way out from here, including the early return below.
    const std::unique_ptr<TEditTag, void (*)(TEditTag*)> edit(AllocTEdit(kFeatureOrdinary), &FreeTEdit);
    edit->SetView(view);
    if (!FillTEditBuffer(0, edit.get(), kEditNew, 1, &bank, view, 0)) return;
    ProposePayment(*edit->t, last, isBill, endingBalance);
    MaybeGetNextDoc(edit.get());
    // Has to be attached before the edit is opened, so that it is there when the payment is
    // recorded.
    new PayCCBillPostEdit(edit.get(), card);
    EditPresetPurchase(edit.get());
}
