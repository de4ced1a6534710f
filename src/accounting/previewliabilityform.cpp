/*
 * Leads the user through a sequence of proposed payroll liability payments, one at a time, each to
 * be stored as a check or sent as an e-payment. The stack shares ownership of the sequence and
 * fills a new check from its current payment; the form then sets its controls from that payment
 * and the check. Saving or skipping to the next one goes through GoOn, which advances the sequence
 * and posts a restart, so that the stack fills the window anew. What gets saved is collected in
 * the stack and shown as a summary when the window is destroyed.
 */
#include "src/accounting/previewliabilityform.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/proposals.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/wageonline/wageonline.h"
#include "host/services/wagestrings/wagestrings.h"
#include "host/services/wagetools/epayment.h"
#include "host/services/wagetools/payrollprefs.h"
#include "src/accounting/legaladdress.h"
#include "src/accounting/liabilitycheck.h"
#include "src/accounting/liabilitysequence.h"
#include "src/framework/module.h"

using namespace LiabilityObject;
using namespace PayrollObject;
using namespace PurchaseObject;

// --- The window ---

HWND PreviewLiabilityStack::Create(TEditTag* edit, uint32_t recNum, TViewType view,
                                   TransactionFormDataSource* sequence) {
    // The cast is unchecked: whoever opens this window must pass a LiabilityPaymentSequence as its
    // data source.
    return Open(std::make_unique<PreviewLiabilityStack>(edit, recNum, view,
                                                        static_cast<LiabilityPaymentSequence&>(*sequence)));
}

// The sequence must already be held by a shared pointer, as shared_from_this needs an owner to
// share with. The window then keeps it alive by itself.
PreviewLiabilityStack::PreviewLiabilityStack(TEditTag* edit, uint32_t recNum, TViewType view,
                                             LiabilityPaymentSequence& sequence)
    : CCheckStack(Look{.layout = kLayout, .strip = 0, .bar = 0, .contextMenu = 0}, edit, recNum, view),
      m_sequence(sequence.shared_from_this()) {}

// A payment that is only looked at is nothing to be asked about when it is left.
bool PreviewLiabilityStack::OnGetData() {
    if (IsNotNew()) return CCheckStack::OnGetData();
    // Prepare runs first, and the base class must have loaded the transaction before FillCheck can
    // write the current payment into it. If any of the three fails, the window gets no data.
    if (!m_sequence->Prepare() || !CCheckStack::OnGetData()) return false;
    return SUCCEEDED(m_sequence->GetCurrent().FillCheck(static_cast<CLiabilityCheck&>(*GetTransaction())));
}

void PreviewLiabilityStack::OnRestart(int16_t button) {
    // GoOn posts kButtonNext after it has called Advance. A restart for any other reason, such as
    // a changed paycheck, must keep to the payment at hand.
    if (button != kButtonNext) m_sequence->Stay();
    CCheckStack::OnRestart(button);
}

void PreviewLiabilityStack::AddToSummary(uint32_t recNum) {
    const UpcomingPayment& payment = m_sequence->GetCurrent();
    // One payment can be saved more than once, for instance by Print and then by OK. The record
    // number keeps it to a single line, with the name and description of its first save.
    if (!std::ranges::count(m_summary, recNum, &LiabilityPaymentSummaryData::recNum))
        m_summary.push_back({recNum, payment.GetName(), payment.GetDescription()});
}

void PreviewLiabilityStack::OnDestroy() {
    if (SystemIsOpen()) EFP::HandleLimboTransactions();
    // The books are asked about again, so no summary opens if they are closed by the time the
    // first call returns. Both steps come before the base class takes the window down.
    if (SystemIsOpen()) LiabilityPaymentSummaryScreen::Create(m_summary);
    CCheckStack::OnDestroy();
}

// --- The payment in it ---

namespace {

constexpr int16_t kTabLayout = 480;
constexpr int16_t kSaveAndNext = 54, kAsEPayment = 101, kAsCheck = 102, kCounter = 103, kReasons = 104,
                  kPrint = 105, kEPay = 108, kSkip = 109, kWithdrawsAtOnce = 465;
constexpr int16_t kHowToEPay = 115, kWhichToChoose = 116, kAboutEPay = 117;

constexpr std::pair<int16_t, const char*> kHelpLinks[] = {
    {kHowToEPay, "HAP_PAYROLL_TAX_EPAY_NOT_SELECTED"},
    {kWhichToChoose, "HAP_PAYROLL_TAX_EPAY_OR_PRINTED"},
    {kAboutEPay, "HAP_PAY_INFO_EPAY_NOT_SELECTED_LEARN_ABOUT"},
};

// What the user may choose between, and the link that explains it.
struct Choice {
    bool offersCheck = false, offersEPayment = false;
    int16_t link = 0;

    // The order of the tests decides which link is shown. A payment that can be printed offers
    // both ways with kWhichToChoose if e-pay is usable, else the check alone with kHowToEPay. One
    // that cannot be printed offers no check, and so nothing at all while e-pay is unusable.
    static Choice Of(const UpcomingPayment& payment, bool isEPayUsable) {
        if (!payment.GetEPayMethod()) return {};
        if (IsCompanySample()) return {true, false, kHowToEPay};
        if (!IsActiveEFileAndPay()) return {true, false, kAboutEPay};
        if (!payment.CanBePrinted()) return {false, isEPayUsable};
        return {true, isEPayUsable, isEPayUsable ? kWhichToChoose : kHowToEPay};
    }
};

class PreviewLiabilityForm : public CLiabilityCheckForm {
  public:
    using Base = CLiabilityCheckForm;
    using Base::Base;

    // --- Its life ---
    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kTabLayout); }
    void OnRestarted() override;
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_PAYROLL_TAX_LIABILITY_PAYMENT", 1; }
    int32_t GetWindowTitleResIndex() override { return kWindowTitle; }
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyNewDay(const CNotifyNewDay*) override;

    // --- Changing, saving, leaving ---
    bool OnIsEditable(uint8_t* unused = nullptr) override;
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;

  private:
    static constexpr int32_t kWindowTitle = 126;

    // The unchecked cast holds only as long as this form lives inside a PreviewLiabilityStack.
    PreviewLiabilityStack& Stack() const { return static_cast<PreviewLiabilityStack&>(*GetStackForm()); }
    LiabilityPaymentSequence& Sequence() const { return Stack().GetSequence(); }
    const UpcomingPayment& Payment() const { return Sequence().GetCurrent(); }
    bool ChecksWithdrawDate() const {
        const auto method = Payment().GetEPayMethod();
        return method && method->GetChecksSettlementDate();
    }

    FieldEntry BindObject(int16_t id) override;
    void ShowEPaymentStatus() override {}
    void ShowPeriodFields() override;

    void FollowDate();
    void ShowPlaceInSequence();
    void FillPaymentReasons();
    int32_t GetPaymentReasonIndex() const;
    HRESULT ValidatePaymentReason(const int32_t& index) const;
    HRESULT SetPaymentReason(const int32_t& index, CBFunctor0 = {});

    bool IsEPayUsable();
    void ToggleEPaymentsChecks();
    void ShowWayOfPaying();
    void ShowSubmitted();

    bool BeginSaving();
    bool Record();
    void ShowRecord(uint32_t recNum);
    void GoOn(FormClickReturnType how);
    void OnEPay();
    bool ValidateWithdrawOnDate() const;
    void DoEPay();

    PickListTag m_reasons;      // by their places
    bool m_printsLater = true;  // as the check before it
    // Raised while DoEPay submits, so that OnNotifyTransChanged ignores the changes this causes
    // and does not restart the window halfway.
    bool m_isSubmitting = false;
};

using Form = PreviewLiabilityForm;

const PurchaseTab kTab(kTabLayout, TVIEW_LIABCHECK, &MakeTabForm<PreviewLiabilityForm, CLiabilityCheck>);

// Until it is sent, an e-payment has nothing that is fixed.
FieldEntry Form::BindObject(int16_t id) {
    switch (id) {
        case kAsEPayment:
        case kAsCheck:
            // Both radio buttons share one flag of the check; ToggleEPaymentsChecks reads it back
            // after a click.
            return {kFieldRadio, Check().IsEfePaymentBinder()};
        case kSettlementDate:
            return {kFieldDate, Check().SettlementDateBinder()};
        case kReasons:
            return {kFieldPickList,
                    MakeBinder<int32_t>(this, &Form::GetPaymentReasonIndex, &Form::SetPaymentReason,
                                        &Form::ValidatePaymentReason),
                    &m_reasons};
        default:
            return Base::BindObject(id);
    }
}

void Form::OnRestarted() {
    Base::OnRestarted();
    ActivateLinesTab(kLiabilityTab);
    ShowPlaceInSequence();
    // The reasons must be filled before the next step, because ShowWayOfPaying hides their field
    // when the list is empty.
    FillPaymentReasons();
    Check().IsSentEfePayment() ? ShowSubmitted() : ToggleEPaymentsChecks();
    // Marked last, after the steps above have put their own values into the check.
    // OnNotifyTransChanged and OnNotifyNewDay go by this mark when they decide whether the window
    // may start over.
    Check().MarkAsProposed();
}

// What is proposed follows the paychecks, until somebody has changed it.
void Form::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    if (m_isSubmitting) return;
    Base::OnNotifyTransChanged(data);
    const bool isDone =
        data->kind == kTransStored || data->kind == kTransDeleted || data->kind == kTransChangedToo;
    // Only a payment without a record number, still marked as proposed and not being recorded at
    // this moment, may be replaced. Without the last test the form's own save could restart it.
    const bool isOnlyProposed =
        !Check().GetRecNum() && Check().IsProposed() && !Check().RecordingTransaction();
    // The restart is posted rather than done here, so that the notification can finish while the
    // form still stands.
    if (isDone && isOnlyProposed && Payment().IsAnotherDue()) new DelayedFormWinRestartAppMsg(GetHFormWin());
}

void Form::OnNotifyNewDay(const CNotifyNewDay*) {
    // Somebody in the middle of typing would lose the entry to a restart, even if the check still
    // counts as proposed.
    if (!Check().IsProposed() || IsUserTyping(GetHFormWin())) return;
    Sequence().BeginAgain();
    new DelayedFormWinRestartAppMsg(GetHFormWin());
}

void Form::ShowPlaceInSequence() {
    // At the last payment there is nothing to go on to. FollowDate calls this again, since another
    // date can change the place and the count.
    EnableObjects({kSaveAndNext, kSkip}, !Sequence().IsAtLast());
    Util::TString counter;
    counter.Format("Payment %d of %d", Sequence().GetPosition(), Sequence().GetCount());
    SetObjectTitle(kCounter, counter);
}

void Form::ShowPeriodFields() {
    SetObjectTitle(kPeriodText, Util::TString("Period: ") + DateToString(Check().GetPeriodBegin(), 0) +
                                    " - " + DateToString(Check().GetPeriodEnd(), 0));
}

// --- The reason of an e-payment ---

void Form::FillPaymentReasons() {
    m_reasons.items.clear();
    if (const auto method = Payment().GetEPayMethod()) {
        for (const Util::TString& reason : method->GetPaymentReasons())
            PickListAddItem(&m_reasons, PickListGetCount(&m_reasons), reason);
    }
    // A new payment starts with the first reason, while a stored one keeps its own. With an empty
    // list the call changes nothing.
    if (!Check().GetRecNum()) SetPaymentReason(0);
    FormMgrSetObjPickListHandle(GetOwnManager(), kReasons, &m_reasons);
    FormMgrRefreshObj(GetOwnManager(), kReasons);
}

int32_t Form::GetPaymentReasonIndex() const {
    // The check keeps the reason as text, so its place is found by comparing. A text that is not
    // in the list gives -1, which ValidatePaymentReason refuses unless there are no reasons to
    // choose from.
    for (int16_t index = 0; index < PickListGetCount(&m_reasons); ++index) {
        if (PickListGetText(&m_reasons, index) == Check().GetEfeReason()) return index;
    }
    return -1;
}

HRESULT Form::ValidatePaymentReason(const int32_t& index) const {
    if (index >= 0 || m_reasons.items.empty()) return kOk;
    new DelayedWarnMsg(PayrollText(kTextNoReason));
    return kErrFailure;
}

HRESULT Form::SetPaymentReason(const int32_t& index, CBFunctor0) {
    // A place outside the list is passed over and still reported as kOk; refusing it is left to
    // ValidatePaymentReason. This lets callers propose reason 0 without looking at the list first.
    const bool isListed = index >= 0 && index < PickListGetCount(&m_reasons);
    return isListed ? Check().SetEfeReason(PickListGetText(&m_reasons, int16_t(index))) : kOk;
}

// --- E-payment or check ---

bool Form::IsEPayUsable() {
    if (!IsActiveEFileAndPay() || !Payment().IsEPayment()) return false;
    // The method can be used without a null test here: if there is none, ChecksWithdrawDate is
    // false and the line returns before reaching it.
    if (!ChecksWithdrawDate() || Payment().GetEPayMethod()->ValidSettlementDateExists()) return true;
    new DelayedWarnMsg(PayrollText(kTextOutsideSettlementDates));
    return false;
}

// One that is stored as a check stays one.
void Form::ToggleEPaymentsChecks() {
    // IsEPayUsable can post a warning, so it is asked once and the answer handed to Choice::Of.
    // For a stored payment it is not asked at all.
    const bool isUsable = !Check().GetRecNum() && IsEPayUsable();
    if (!isUsable) Check().SetIsEfePayment(false);
    const Choice choice = Choice::Of(Payment(), isUsable);
    ShowObjects({kAsEPayment, kAsCheck}, choice.offersCheck || choice.offersEPayment);
    EnableObjects({kAsCheck}, choice.offersCheck);
    EnableObjects({kAsEPayment}, choice.offersEPayment);
    for (const auto& [link, topic] : kHelpLinks) ShowObjects({link}, link == choice.link);
    ShowWayOfPaying();

    // What follows proposes values, and would overwrite those of a stored payment.
    if (Check().GetRecNum()) return;
    const bool isEPayment = Check().GetIsEfePayment();
    // An e-payment is never left to be printed. A check takes over the choice made for the one
    // before it, which Save and Next keeps in m_printsLater.
    Check().SetToPrintFlag(!isEPayment && m_printsLater);
    OnToPrintChanged();
    if (!isEPayment) return;
    Check().SetName(Payment().GetAgency());
    Check().SetDocNum("E-pay");
    Payment().ProposeWithdrawal(Check());  // a check that was tried first has neither day nor reason
    if (Check().GetEfeReason().IsEmpty()) SetPaymentReason(0);
}

void Form::ShowWayOfPaying() {
    const bool isEPayment = Check().GetIsEfePayment();
    // An e-payment shows either the withdrawal date or the notice that stands in its place,
    // depending on whether its method checks the date; a check shows neither.
    ShowObjects({kWithdrawLabel, kSettlementDate}, isEPayment && ChecksWithdrawDate());
    ShowObjects({kWithdrawsAtOnce}, isEPayment && !ChecksWithdrawDate());
    ShowObjects({kReasonLabel, kReasons}, isEPayment && !m_reasons.items.empty());
    ShowObjects({kEPaymentBanner, kEPay, kSkip}, isEPayment);
    ShowObjects({kObjOk, kSaveAndNext, kPrint}, !isEPayment);
    EnableObjects({kAgency, kPrintLater}, !isEPayment);
    // ShowSubmitted disables these and changes the two titles below. The same window goes on to
    // other payments, so all of it has to be set back here.
    EnableObjects({kEPay, kRecalculate});
    SetObjectTitle(kSkip, "&Skip");
    SetObjectTitle(kObjCancel, "Cancel");
}

void Form::ShowSubmitted() {
    ShowWayOfPaying();
    // This must follow ShowWayOfPaying, which enables E-Pay and Recalculate and sets the titles
    // for a payment not yet sent.
    EnableObjects({kAsEPayment, kAsCheck, kEPay, kRecalculate}, false);
    SetObjectTitle(kSkip, "&Next");
    SetObjectTitle(kObjCancel, "Close");
}

// --- Changing, saving, leaving ---

bool Form::OnIsEditable(uint8_t* unused) {
    constexpr int32_t kIsSubmitted = 15214;
    if (!Check().GetRecNum() || !Check().IsSentEfePayment()) return Base::OnIsEditable(unused);
    // Asking is not silent: for a payment already sent, the user sees this message each time the
    // question comes up.
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kIsSubmitted, nullptr, false);
    return false;
}

void Form::OnDataChanged(int16_t objId) {
    constexpr int32_t kAgencyMustKnowAccount = 15218;
    Base::OnDataChanged(objId);
    if (objId == kDate) FollowDate();
    if (objId == kAccount && Check().GetIsEfePayment())
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kAgencyMustKnowAccount, nullptr, true);
}

// Whoever prepares the payment of a later day pays what is held back until then.
void Form::FollowDate() {
    if (Check().GetRecNum()) return;
    // A copy, not a reference: SetDate can change what Payment returns, and TakePlaceOf needs the
    // payment as it was before to compare with the new one.
    const UpcomingPayment before = Payment();
    Sequence().SetDate(Check().GetDate());
    Payment().TakePlaceOf(before, Check());
    ShowPeriodFields();
    ShowPlaceInSequence();
}

FormClickReturnType Form::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    const bool saves = objId == kObjOk || objId == kSaveAndNext || objId == kEPay || objId == kPrint;
    // Every button that stores the payment passes through here first, E-Pay and Print included.
    // Skip and Cancel do not, so they also work without a payee.
    if (saves && !BeginSaving()) return kClickHandled;
    switch (objId) {
        case kObjCancel:
            return OnCancel(), kClickHandled;
        case kSaveAndNext:
            m_printsLater = Check().GetToPrintFlag();
            return GoOn(kClickRecordAndRestart), kClickHandled;
        case kSkip:
            return GoOn(kClickRestart), kClickHandled;
        case kAsEPayment:
        case kAsCheck:
            return ToggleEPaymentsChecks(), kClickHandled;
        case kEPay:
            return OnEPay(), kClickHandled;
        case kPrint:
            // BeginSaving has marked a new check as modified, so it is recorded here and has a
            // number to show and print. A stored check without changes is printed as it is.
            if (OnIsFormDirty() && !Record()) return kClickHandled;
            ShowRecord(Check().GetRecNum());
            return Stack().OnPrint(), kClickHandled;
        default:
            break;
    }
    for (const auto& [link, topic] : kHelpLinks) {
        if (link == objId) ExecuteCommand((std::string("kxw:kxhelp?action=show&hapid=") + topic).c_str());
    }
    return Base::OnObjClick(objId, d1, d2, button);
}

// A new payment is saved also when nothing was typed.
bool Form::BeginSaving() {
    constexpr int16_t kTexts = 14542, kNoPayee = 1;
    if (Check().GetName().IsNotValid()) {
        KXErrorMsgO(0, KX_HERE, Util::TString(GetTabrixInstance(), kTexts, kNoPayee));
        return false;
    }
    // A stored payment is not marked, so that Print can still tell whether it was changed.
    if (!Check().GetRecNum()) Check().SetUserHasModified(true);
    return true;
}

void Form::GoOn(FormClickReturnType how) {
    // Record number 0 asks for a new payment. The click is posted, so it is handled after Advance
    // has been called, and its kButtonNext keeps OnRestart from calling Stay.
    Stack().SetNextTrans({0, TVIEW_LIABCHECK});
    Sequence().Advance();
    FormMgrPostBtnClick(GetFormMgr(), how, kButtonNext, 0);
}

// An e-payment that was recorded and not sent would count as paid.
FormQueryCloseActionType Form::OnQueryClose(int16_t button, bool force) {
    // This also drops changes without asking. DoEPay does not depend on it, since it records
    // through Record before it submits.
    return Check().GetIsEfePayment() ? kLeaveWithoutRecording : Base::OnQueryClose(button, force);
}

// A check that was written by hand meanwhile may have paid it.
bool Form::OnPreLockValidate() {
    // Only a new payment can be overtaken, and only if something of its proposal is already taken.
    // Then the save is refused and the window restarts with what is still due.
    if (Check().GetRecNum() || Payment().GetProposal().WhatIsTaken().empty())
        return Base::OnPreLockValidate();
    KXWarnMsgO(0, KX_HERE, PayrollText(kTextPaidMeanwhile, Payment().GetName()));
    new DelayedFormWinRestartAppMsg(GetHFormWin());
    return false;
}

FormSaveReturnType Form::OnSave(int16_t button) {
    const Proposal proposal = Check().GetRecNum() ? Proposal() : Payment().GetProposal();
    // This object must live until the base class has saved, and the proposal it was made from is
    // declared before it so that it lasts longer. A stored payment gets an empty proposal.
    const ProposalOfSave proposed(proposal);
    const FormSaveReturnType result = Base::OnSave(button);
    // A new payment has its record number only after a successful save, so the summary cannot be
    // filled any earlier.
    if (result == kOk) Stack().AddToSummary(Check().GetRecNum());
    return result;
}

// Goes through the steps of a save directly, without a click for the form manager, so the caller
// knows the result at once. When the lock was obtained it is given back whether or not the save
// worked; a refusal before that has nothing to unlock.
bool Form::Record() {
    if (!OnPreLockValidate() || !OnLock()) return false;
    const bool isSaved = OnPostLockValidate() && OnSave(0) == kOk;
    OnUnlock();
    return isSaved;
}

// 0: the present payment, as the books have it now.
void Form::ShowRecord(uint32_t recNum) {
    FormWinSetRecNoAndTxnView(GetHFormWin(), recNum, TVIEW_LIABCHECK);
    FormWinRestart(GetHFormWin());
}

// --- The e-payment ---

void Form::OnEPay() {
    constexpr int16_t kServiceTexts = 5100, kNotInSample = 95;
    constexpr int32_t kPaysNothing = 213, kPaysNothingTitle = 214;
    TrackEPayButton();
    if (IsCompanySample()) return KXInfoMsgO(0, KX_HERE, HostText(kServiceTexts, kNotInSample));
    if (!FeaturePermissionAvailable(kElectronicPayments, kActionPrint, false))
        return KXWarnMsgO(0, KX_HERE, PayrollText(kTextMayNotEPay));
    if (!ValidateWithdrawOnDate()) return;
    // A payment of zero is allowed, but only after the user has confirmed it.
    if (IsZero(Check().GetPayrollLiabilityTotal()) &&
        !KXConfirmMsgO(0, KX_HERE, kPaysNothing, kPaysNothingTitle))
        return;
    // Both conditions come last because OnIsEditable may show a message of its own. Nothing has
    // been recorded up to here, so each way out leaves the payment as it was.
    if (HasLegalAddressFor(Payment().GetName()) && OnIsEditable()) DoEPay();
}

bool Form::ValidateWithdrawOnDate() const {
    Util::TString why;
    // A method that does not check the date accepts any; otherwise the method itself supplies the
    // reason for refusing.
    if (!ChecksWithdrawDate() ||
        Payment().GetEPayMethod()->ValidateSettlementDate(Check().GetSettlementDate(), why))
        return true;
    KXErrorMsgO(0, KX_HERE, PayrollText(kTextWithdrawDateRefused, why));
    return false;
}

void Form::DoEPay() {
    using Statuses = LiabilityPayment::EFPStatusStringMap;
    CPayrollDynPrefs& prefs = *GetPPayrollDynPrefs();
    // The earlier value is kept because another payment may have raised the flag already. Undoing
    // this one must not clear it for that other payment.
    const bool werePending = prefs.GetEFPPendingTxns();
    prefs.SetEFPPendingTxns(true);
    // The status has to be set before Record, so that the payment is stored as not transmitted
    // until the submitter is done. If recording fails, status and flag are both put back.
    Check().SetEfeStatus(Statuses::GetkStrs()[Statuses::kNotTransmitted], GetKXRealSystemTime());
    if (!Record()) {
        Check().SetEfeStatus("", 0);
        return prefs.SetEFPPendingTxns(werePending);
    }
    Check().Revert();  // the submitter needs its lock

    // Read only now, as a new payment gets its number from Record.
    const uint32_t recNum = Check().GetRecNum();
    const RaisedFlag submitting(m_isSubmitting);
    // The lambda limits the wait cursor to the submission itself, so it is gone before the window
    // is shown again.
    const HRESULT result = [&] {
        const WaitCursor waiting;
        return EFP::EFPPayment(recNum, Payment()).Submit();
    }();
    if (result == EFP::kSubmittedButOneMissing) new DelayedLaunchFilePayMissingTxnMsg;
    // The submission may have removed the record, so it is looked up again. If payment 57 is still
    // there, 57 is shown; if not, the pending flag goes back to its earlier value and 0 brings up
    // a new proposal.
    const bool isStored = MasterType::GetViewByMasterId(recNum) != TVIEW_ANY;
    if (!isStored) prefs.SetEFPPendingTxns(werePending);
    ShowRecord(isStored ? recNum : 0);
}

}  // namespace
