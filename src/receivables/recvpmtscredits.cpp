// Discounts and credits in Receive Payments, and what becomes of a payment that is more or less than is due.

#include <algorithm>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/resultreporting.h"
#include "src/framework/usageevents.h"
#include "src/paybills/applydiscountcredits.h"
#include "src/receivables/giverefund.h"
#include "src/receivables/recvpmts.h"
#include "src/receivables/recvpmtsobjects.h"
#include "src/receivables/recvpmtstabledata.h"
#include "src/receivables/writeoff.h"

using namespace ReceivePaymentsObjects;

namespace {

// Returns the position of the pressed button in the given list, counted from 0, so callers depend
// on the order in which they list the buttons. The last argument is the position of the usual
// answer. The place recorded with the message is this helper, not its caller.
int32_t Ask(MessageIcon icon, const char* title, const Util::TString& text,
            const std::vector<MsgText>& buttons, int usual = 0) {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, icon, kButtonsGiven, kWarnings, title, text, buttons,
                        usual);
}

// Copies the row into the form that the dialog reads. Nothing flows back through it: the user's
// choice comes out as a DiscountInformation, and the credits through the list.
ARDiscountCreditsInfoFromInvoice InfoOf(const CInvoiceTxItem& row, const CAppliedCreditsList& links) {
    ARDiscountCreditsInfoFromInvoice info;
    info.view = row.txnType;
    info.masterRecNum = row.recNum;
    info.recNum = row.lineRecNum;
    info.number = row.docNum;
    info.customer = row.job;
    info.date = row.date;
    info.originalAmount = row.originalAmount;
    // Credits the row began with are taken off, and those since withdrawn are added back. With 500
    // due, 100 of beginning credits, 20 of them withdrawn, a discount of 10 and a payment of 200,
    // the result is 500 - 100 + 20 - 10 - 200 = 210.
    info.openAmount = row.GetDueWithoutCredits() - links.TotalBeginningCredits(row.lineRecNum) +
                      links.CreditsDecreasedFor(row.lineRecNum) - row.discount - row.payment;
    info.isDiscountAllowed = row.TakesDiscount();
    info.discount = row.discount;
    info.credits = row.creditsApplied;
    info.payment = row.payment;
    info.terms = row.terms;
    info.discountDate = row.discountDate;
    info.dueDate = row.dueDate;
    info.discountAccount = row.discountAccount;
    info.discountClass = row.discountClass;
    return info;
}

}  // namespace

// --- Discounts and credits of one row ---

// That on which the user has worked last.
std::shared_ptr<CInvoiceTxItem> CReceivePaymentsForm::RowForDiscount() const {
    // If no row has been active, the first ticked row is taken, and failing that the first row of
    // the list. An empty list ends in null, which the caller has to test for.
    if (const auto row = Rows().HoldRow(int32_t(TableGetLastActiveRow(GetTableHandle(kTable))))) return row;
    const auto ticked = std::ranges::find_if(Rows().Rows(), [](const auto& row) { return row->applied; });
    return ticked == Rows().Rows().end() ? Rows().HoldRow(0) : *ticked;
}

FormClickReturnType CReceivePaymentsForm::OnDiscountAndCredits() {
    constexpr int32_t kNoRows = 361;
    if (m_card.ShouldBypassDiscountsAndCredits()) return kClickHandled;
    TevraTableTag* table = GetTableHandle(kTable);
    const std::shared_ptr<CInvoiceTxItem> row = RowForDiscount();
    if (!row) return KXWarnMsgO(0, KX_HERE, kNoRows), kClickHandled;
    // A read-only window stops here, before the lists are refreshed or a change is begun.
    if (!FormWinIsEditable(GetHFormWin())) return kClickHandled;
    Payment().RefreshLists();  // others may have spent a credit
    // The refresh may have dropped the row from the list. The shared pointer still keeps the
    // object alive, but working on it would no longer change the payment, so its presence is
    // checked first.
    if (Rows().IndexOfRow(row.get()) < 0) return kClickHandled;
    // The change is opened and closed here because ChooseDiscountAndCredits() returns from several
    // places; in this way EndChange() follows on each of them.
    Rows().BeginChange();
    ChooseDiscountAndCredits(*row);
    Rows().EndChange();
    TableRefreshInPlace(GetHFormWin(), kTable);
    // The position is looked up again, since the row may stand elsewhere after the change.
    TableSelectRow(table, Rows().IndexOfRow(row.get()), 0,
                   TableGetColumnPosition(table, CReceivePaymentsTableData::kPayment), 0);
    return kClickHandled;
}

void CReceivePaymentsForm::ChooseDiscountAndCredits(CInvoiceTxItem& row) {
    CReceivedPayment& payment = Payment();
    ARCreditsList& credits = *payment.GetCreditsList();
    // The credits of this invoice have to be in the list before the copy is taken below, or the
    // copy would not describe the state to go back to.
    credits.AddDocument(row.lineRecNum);
    credits.ReadPrePaymentsAssocWithTransactions(row.recNum);
    const bool mayUseCredits = ApproveUITransChanged(kPaymentCredits, this).ApproveAll().Succeeded();
    // Without approval for credits the dialog opens on the discount. With it, a row that takes no
    // discount opens on the credits, and another row does so only if unused credits are left.
    const bool opensOnCredits = mayUseCredits && (!row.TakesDiscount() || IsCreditAvailable());
    // A copy, not a reference: the dialog is given the live list and works on that, so this is the
    // only way back if the row then refuses the change.
    const CAppliedCreditsList before = credits.GetAppliedCreditsList();
    const CAccnt offered = row.discountAccount;
    DiscountInformation chosen;
    if (!ReceivePaymentsDiscountCredits(GetHFormWin(), InfoOf(row, before), payment.GetAccount(),
                                        payment.GetDate(), payment.GetDate(), &credits,
                                        opensOnCredits ? kOpenOnCredits : kOpenOnDiscount, &chosen.discount,
                                        &chosen.account, &chosen.discountClass, TVIEW_APPPAY))
        return;
    if (SetDiscountAndCreditData(chosen, row)) {
        // A discount equal to the suggested one is marked as such, even if the user typed it. Zero
        // is left out, so that taking no discount does not pass for accepting a suggestion of
        // zero.
        if (IsNonZero(row.discount) && row.discount == row.GetSuggestedDiscount(payment.GetDate()))
            row.ChooseSuggestedDiscount();
        // The account of what was written off is remembered there.
        if (!(row.discountAccount == offered)) SalesPrefs().SetARdiscountAccnt(row.discountAccount);
        return;
    }
    // The row refused, so the earlier links are put back and the list is counted again. The row
    // takes up its credits anew only if it is locked by now.
    credits.GetAppliedCreditsList() = before;
    credits.Recount();
    if (row.lock) row.TakeUpCredits();
}

// With the credits that the list has for it by now. False: the row could not be had, and is as it was.
bool CReceivePaymentsForm::SetDiscountAndCreditData(const DiscountInformation& chosen, CInvoiceTxItem& row) {
    // The object must have a name: it gathers until the end of the scope, on each return, whereas
    // an unnamed one would be gone at the end of this line.
    const ChargeLockErrors::Gathering gathering(m_lockErrors);
    // Comes first because it can fail: until it has succeeded, neither the discount, the class nor
    // the account has been touched.
    if (FAILED(row.TakeUpCredits())) return false;
    if (row.TakesDiscount() && FAILED(row.SetLineDiscount(chosen.discount))) return false;
    row.discountClass = chosen.discountClass;
    // An account that is missing or cannot take a discount is passed over without failure, and the
    // row keeps the one it had.
    if (chosen.account.IsValid() && CanTakeDiscount(chosen.account)) row.discountAccount = chosen.account;
    Rows().CheckForChanges();
    return true;
}

// --- What the user wants done with a difference ---

HRESULT CReceivePaymentsForm::SetOverpaymentType(const int32_t& choice, CBFunctor0) {
    // The functor is not used. Choosing to refund marks the payment as modified, since the choice
    // alone may be the user's only change; going back to 0 does not remove that mark.
    m_overpaymentType = choice;
    if (choice) Payment().SetUserHasModified(true);
    return kOk;
}
HRESULT CReceivePaymentsForm::SetUnderpaymentType(const int32_t& choice, CBFunctor0) {
    m_underpaymentType = choice;
    if (choice) Payment().SetUserHasModified(true);
    return kOk;
}

// Writes the fields directly, so the bound buttons do not learn of it by themselves and all four
// have to be redrawn.
void CReceivePaymentsForm::ResetChoices() {
    m_overpaymentType = kLeaveAsCredit;
    m_underpaymentType = kLeaveOpen;
    for (int16_t objId : {kLeaveUnderpaid, kWriteOff, kLeaveCredit, kRefund})
        FormWinRefreshObj(GetHFormWin(), objId);
}

bool CReceivePaymentsForm::DoOverUnderAlert() {
    // Copied before the write-off runs, so that a later ResetChoices() does not lose what the user
    // wanted for this save. Without a wish to write off, the method succeeds at once and
    // OnWriteoff() is not called.
    m_overpaymentTypeAtAlert = m_overpaymentType;
    return m_underpaymentType != kWriteItOff || OnWriteoff();
}

// The result is false whether or not the refund window was opened, so it says nothing about
// success.
bool CReceivePaymentsForm::OnCreateRefundCheck() {
    if (OnIsEditable()) GiveRefundForm::Execute(this);
    return false;
}

// What each ticked invoice still lacks becomes its discount.
bool CReceivePaymentsForm::OnWriteoff() {
    constexpr int32_t kNotAllApplied = 15207;
    constexpr int16_t kAddToDiscounts = 10, kOnlyInvoices = 11;
    CReceivedPayment& payment = Payment();
    // While part of the payment is still unapplied, what the invoices lack is not final, so the
    // write-off is refused with a message.
    if (IsNonZero(payment.GetUnappliedPayment()))
        return KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kNotAllApplied, nullptr, false), false;
    CWriteOff dialog(-GetBalanceOfSelectedInvoices(), payment.GetCurrencyHelper()->GetCurrency());
    if (dialog.RunWriteOffDialog(GetWindow()) != kObjOk) return false;

    // Stays empty until the first row that lacks money and already has a discount. The user is
    // then asked once, and his answer holds for the remaining rows.
    std::optional<bool> addsToDiscounts;
    bool isWhole = true, metOtherKind = false;
    Rows().BeginChange();
    for (const auto& row : Rows().Rows()) {
        // With 95 left to pay and 80 paid, 15 is lacking. If the row already has a discount of 5
        // and the user agrees to add to it, the new discount is 20. Rows that are not ticked or
        // lack nothing are passed over.
        const BalType lacking = row->GetLeftToPay() - row->payment;
        if (!row->applied || !IsGTZero(lacking)) continue;
        if (IsGTZero(row->discount) && !addsToDiscounts)
            addsToDiscounts = Ask(kIconInformation, "Write off Information",
                                  HostText(kAlertTexts, kAddToDiscounts), {"&Yes", "&No"}) == 0;
        metOtherKind |= !row->TakesDiscount();
        const bool takesIt = row->TakesDiscount() && (IsZero(row->discount) || *addsToDiscounts);
        // The old values must be saved before the next statement overwrites them.
        if (takesIt)
            m_beforeWriteOff.push_back({row, {row->discount, row->discountAccount, row->discountClass}});
        // One failure makes the whole false but does not end the loop, so the rows after it still
        // get their write-off. A row that does not take it counts as a failure too.
        isWhole &= takesIt && SetDiscountAndCreditData(
                                  {row->discount + lacking, dialog.GetAccount(), dialog.GetClass()}, *row);
    }
    Rows().EndChange();
    if (!isWhole) m_beforeWriteOff.clear();  // what could be written off stays, and he sees the rest
    if (metOtherKind)
        Ask(kIconInformation, "Write off Information", HostText(kAlertTexts, kOnlyInvoices), {"OK"});
    return isWhole;
}

void CReceivePaymentsForm::TakeBackWriteOff() {
    if (m_beforeWriteOff.empty()) return;
    Rows().BeginChange();
    // The list is emptied as it is taken over, so a second call finds nothing and does nothing.
    // The loop holds the old content, and with it the rows, until it ends.
    for (const auto& [row, before] : std::exchange(m_beforeWriteOff, {})) {
        SetDiscountAndCreditData(before, *row);
        // Set directly because SetDiscountAndCreditData() ignores an account that is not valid or
        // not fit for discounts, and the earlier one may have been just that.
        row->discountAccount = before.account;
    }
    Rows().EndChange();
    SetUnderpaymentType(kWriteItOff);  // he still wants it
    for (int16_t objId : {kLeaveUnderpaid, kWriteOff}) FormWinRefreshObj(GetHFormWin(), objId);
}

// --- The credit that is left, on paper ---

bool CReceivePaymentsForm::ShowPrintCreditMemoDialog() {
    constexpr int16_t kMessages = 4700, kCreditRemains = 77;
    enum Answer { kPrint, kGoOn, kCancel };
    const CReceivedPayment& payment = Payment();
    const bool leavesCredit =
        payment.GetName().IsValid() && !payment.GetRecNum() && IsGTZero(payment.GetUnappliedPayment());
    // The question is only for a new payment with a customer and an unapplied amount above zero.
    // Otherwise the method answers true and the save goes on unasked.
    if (!leavesCredit || m_card.ShouldBypassCreditMemoUI()) return true;
    // The answers in the enum follow the order of the buttons, so both have to be changed
    // together. The usual one is plain OK.
    const int32_t answer = Ask(kIconInformation, "Payment Credit",
                               FilledText(kMessages, kCreditRemains, Money2Str(payment.GetUnappliedPayment()),
                                          payment.GetName().GetName()),
                               {"&Print Credit Memo", "OK", "Cancel"}, kGoOn);
    TrackUsageEvent(kUsageOfWindows, "ShowCreditPrintCreditMemoMessage",
                    answer == kCancel ? "DECLINED CREDIT" : "ADDED CREDIT", "VIEW_SUMMARY", "");
    m_printsCreditMemo = answer == kPrint;
    return answer != kCancel;
}

bool CReceivePaymentsForm::GetPrintCrMemoStatus() {
    // With 100 unapplied and 30 of credits used, 70 is left and a memo can be printed; with 100
    // and 100 it cannot. The ribbon is told each time, so asking also updates the screen.
    const bool isLeft = IsGTZero(Payment().GetUnappliedPayment() - Payment().GetTotalCreditsUsed());
    TellRibbon("ShowPrintCrMemo=%d", isLeft);
    return isLeft;
}

namespace {

// It is pending for good: the credit stands on the payment, and counts once.
HRESULT RecordAndPrintCreditMemo(const CReceivedPayment& payment, const BalType& credit) {
    constexpr int16_t kDescriptions = 3242, kOverpayment = 4;
    CCreditMemo* memo = nullptr;
    // If this fails there is no memo to destroy, so it returns at once. From here on the first
    // failure is kept, the later steps are skipped, and all paths reach Destroy().
    if (HRESULT refused = CCreditMemo::Create(new TXNConfirmUI, &memo); FAILED(refused)) return refused;
    memo->SetName(payment.GetName());
    memo->SetAccount(payment.GetAccount());
    memo->SetDate(payment.GetDate());
    memo->SetPending(true);
    CTarget* line = nullptr;
    HRESULT result = memo->AddTarget(&line);
    if (SUCCEEDED(result))
        result = line->SetAccnt(CAccnt(KxEnumerations::kSpecialSystem, kMakeMissing, 0, kFeatureOrdinary));
    if (SUCCEEDED(result)) result = line->SetMemo(HostText(kDescriptions, kOverpayment));
    if (SUCCEEDED(result)) result = line->SetAmount(credit);
    if (SUCCEEDED(result)) result = memo->SaveKeepEditing(true);
    // Printed only once the memo is recorded, so that no paper exists for a credit memo that was
    // refused.
    if (SUCCEEDED(result)) PrintFormOf(*memo);
    memo->Destroy();
    return result;
}

}  // namespace

FormClickReturnType CReceivePaymentsForm::OnPrintCreditMemo() {
    constexpr int32_t kNoCredit = 254, kNotRecorded = 1033;
    if (!FeaturePermissionAvailable(kCreditMemos, kActionPrint, true)) return kClickHandled;
    if (!GetFormMgr()->busy && FAILED(AlwaysSaveBeforePrint()))
        return kClickHandled;  // else that is under way
    // Asked after the save, which may have changed what is left. It tests the same difference that
    // is then recorded, so a memo is never made for zero or less.
    if (!GetPrintCrMemoStatus()) {
        KXWarnMsgO(0, KX_HERE, kNoCredit);
    } else if (FAILED(RecordAndPrintCreditMemo(
                   Payment(), Payment().GetUnappliedPayment() - Payment().GetTotalCreditsUsed()))) {
        KXWarnMsgO(0, KX_HERE, kNotRecorded);
    }
    return kClickHandled;
}

// --- Prepayments ---

bool CReceivePaymentsForm::ValidatePrepaymentsBeforeSave() {
    constexpr int32_t kNotAllApplied = 33, kNothingToRecord = 34, kMoreThanOrdered = 3043, kNoOrder = 3044,
                      kBeforeOrder = 3048, kSeveralOrders = 3055, kSwitchedOff = 3077;
    CReceivedPayment& payment = Payment();
    // True here means that the rules below do not apply: the payment is no prepayment, has no
    // customer yet, has bounced or is void.
    if (!payment.GetIsNonInvPayment() || payment.GetName().IsNotValid() || payment.GetBounced() ||
        payment.IsVoid())
        return true;
    // Returns false after showing the message, so a rule can be written as one return statement. A
    // field other than 0 is selected, to lead the user to what he has to change.
    const auto refuse = [this](const char* title, int32_t entry, const char* word, int16_t field = 0) {
        Util::TString text;
        text.FormatParams(HostText(kWarnings, entry), word);
        Ask(kIconWarning, title, text, {"OK"});
        if (field) FormWinSelectObj(GetHFormWin(), field, 2);
        return false;
    };
    // Only new payments are stopped by the setting; one that already has a record number can still
    // be saved after the feature is switched off.
    if (!payment.GetRecNum() && !SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL"))
        return refuse("Customer prepayments", kSwitchedOff, "sales order");
    const auto isChosen = [](const auto& row) { return row->applied && row->IsOrder(); };
    const auto found = std::ranges::find_if(Rows().Rows(), isChosen);
    if (found == Rows().Rows().end())
        return payment.HasLostOrder() || refuse("Receive prepayment", kNoOrder, "a sales order");
    // Exactly one order must be ticked. None at all is accepted only when the payment reports that
    // it has lost its order, which the step before has settled.
    if (std::ranges::count_if(Rows().Rows(), isChosen) > 1)
        return refuse("Receive prepayment", kSeveralOrders, "sales order");
    const CInvoiceTxItem& order = **found;
    if (IsZero(payment.GetAmount())) return refuse("Receive prepayment", kNothingToRecord, "", kAmount);
    // With 300 due on the order and 500 entered, the amount is cut back and the save is still
    // refused, so the user sees the new figure before he saves again.
    if (payment.GetAmount() > order.amountDue) {
        payment.SetAmount(payment.GetCutBackAmount());
        return refuse("Edit payment amount", kMoreThanOrdered, "sales order", kAmount);
    }
    if (IsGTZero(payment.GetUnappliedPayment())) return refuse("Receive prepayment", kNotAllApplied, "");
    // A payment on the day of the order passes; one dated before it is refused and the date field
    // is selected.
    return order.date <= payment.GetDate() || refuse("Edit payment date", kBeforeOrder, "sales order", kDate);
}
