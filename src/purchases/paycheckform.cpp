// The tab of Write Checks that shows a paycheck. Only its header can be typed: the figures come from Paycheck
// Detail, and stand below as a summary.

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/paycheck.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formcommand.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/services/wageengine/paycheckdetail.h"
#include "host/services/wageonline/wageonline.h"
#include "src/framework/module.h"
#include "src/payables/payableobjects.h"
#include "src/payables/purchasestack.h"
#include "src/printing/paystub.h"
#include "src/purchases/payrollform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;

namespace {

constexpr int16_t kLayout = PayableObjects::kPaycheckTab;
constexpr int16_t kEarnings = 358, kFirstDay = 360, kLastDay = 385, kAdditions = 362, kHours = 364,
                  kTaxes = 366, kDeductions = 370;
constexpr int16_t kDetail = 374, kSentTo = 381, kSentOn = 382, kPrintStub = 383;

// --- Commands ---

FormWinTag* FrontPaycheck() {
    // Null when no form is in front or when it shows another kind of transaction, so the result
    // serves as a yes or no as well.
    FormWinTag* front = FormWinHandleFromWindow(WMFrontWindow());
    return front && front->view == TVIEW_PAYCHECK ? front : nullptr;
}

// Clicks the button of the form instead of printing by itself, so that command and button both go
// through PrintStub, with its saving and its warning. Execute needs a paycheck in front, the
// condition that IsOffered tests.
struct PrintPayStubCommand : KXCommand {
    PrintPayStubCommand() : KXCommand("kxw:print_paystub", "Print the pay stub", "") {}
    bool IsOffered() const override { return FrontPaycheck(); }
    int32_t Execute(const CArguments&, const KXCommandMap*) const override {
        FormWinObjClick(FrontPaycheck(), kPrintStub);
        return kOk;
    }
};

// Like the print command it presses the form's own button, but in the window that it is given, not
// in the one in front. The click ends in ReviewDetail.
struct CPaycheckDetailCommand : FormCommand {
    CPaycheckDetailCommand() : FormCommand(GetTabrixInstance(), "paycheck_detail") {}
    using FormCommand::Execute;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        FormWinObjClick(window, kDetail);
        return kOk;
    }
};

int32_t OnPaycheckCommand(const CArguments& arguments, const KXCommandMap* map) {
    // EditTransWithArgs reports through this argument; kOk stands if it sets nothing.
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_PAYCHECK, PayableObjects::kMenuWriteChecks, arguments, map, result);
    return result;
}

HRESULT AddPaycheckCommand() {
    KXCommands.Add(new PrintPayStubCommand);
    // The result of this second command alone decides whether the initialiser reports a failure.
    return PayrollCommand::Add("paycheck", &OnPaycheckCommand) ? kOk : kErrFailure;
}
// Being a static object, it hands AddPaycheckCommand over when the program is loaded, for the
// kCheckStack stage of the forms.
const FormsInitialiser kInitialiser(FormsInitialiser::kCheckStack, &AddPaycheckCommand);

// --- The form ---

class CPayCheckForm : public CPayrollCheckForm {
  public:
    using Base = CPayrollCheckForm;
    // Passes kEmployee as the payee field; the base class uses it as the first field and to notice
    // a change of the payee.
    CPayCheckForm(CTransactionForm* stack, CPaycheck* paycheck)
        : Base(stack, paycheck, PayrollObject::kEmployee) {}

    // --- Its life ---

    int64_t OnGetOffsets(SubFormTag* subForm) override { return BindLayout(subForm, kLayout); }
    int64_t OnRefresh() override {
        // The base shows the header first; the lines about sending and the summary are known to
        // this class alone and follow.
        Base::OnRefresh();
        DisplaySentStatus();
        RefreshPaycheckSummary();
        return 0;
    }
    void DisplayBitmaps() override { ShowObjects({PayrollObject::kStamp}, IsReconciled()); }
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_PAYCHECK", 1; }
    int32_t GetWindowTitleResIndex() override { return kWindowTitle; }

    // When the date is refused, the click counts as handled, so nothing is recorded and the window
    // stays open.
    FormClickReturnType OnOK() override { return DateCantChange() ? kClickHandled : kClickRecordAndClose; }
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override {
        const FormQueryCloseActionType answer = Base::OnQueryClose(button, force);
        // The date is tested only if the base would let the window close. An answer that already
        // keeps it open is passed on as it is.
        return answer == kGoAhead && DateCantChange() ? kStay : answer;
    }

    // --- Fields, buttons and menus ---

    void OnDataChanged(int16_t objId) override {
        constexpr int32_t kTipAboutDefaultAccount = 2152;
        Base::OnDataChanged(objId);
        if (objId == kAccount) TellOnce(kTipAboutDefaultAccount);
        // The summary fields are shown, not typed, and they depend on more than their own input. A
        // new date or employee can change them, so they are drawn again here.
        if (objId == kDate || objId == PayrollObject::kEmployee) RefreshPaycheckSummary();
    }
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override {
        constexpr int16_t kWarnings = 2500, kAmountFollowsDetail = 517;
        // This code comes from the kRules entry that refuses any new amount on a paycheck. If 500
        // is stored and 600 is typed, the user gets the warning about the detail, and the refresh
        // below brings 500 back.
        if (code != kErrAmountHeld) return Base::OnValidateFieldFailed(objId, object, code);
        new DelayedWarnMsg(GetKXWinInstance(), kWarnings, kAmountFollowsDetail);
        FormMgrRefreshObj(GetOwnManager(), kAmount);
    }
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override {
        if (objId != kDetail && objId != kPrintStub) return Base::OnObjClick(objId, d1, d2, button);
        objId == kDetail ? ReviewDetail() : PrintStub();
        return kClickHandled;
    }

    void OnSetMenuState(SetMenuStateTag* state) override {
        constexpr int32_t kMenuNew = 133;
        if (state->skip) return;
        for (int32_t item : {kMenuNew, int32_t(kMenuOtherRegister)}) GlueDisableMenuItem(state->menu, item);
    }
    bool OnDoMenuCommand(int16_t command) override {
        // Reports the command as done without doing anything, so neither the base nor a later
        // handler opens the other register.
        if (command == kMenuOtherRegister) return true;
        const bool isDone = Base::OnDoMenuCommand(command);
        // A menu command that was carried out may have changed the transaction, and with it the
        // figures below.
        if (isDone) RefreshPaycheckSummary();
        return isDone;
    }
    void OnSetCommandContext(KXCommandMap* commands) override {
        commands->Add(new CPaycheckDetailCommand);
        Base::OnSetCommandContext(commands);
    }

  private:
    static constexpr int32_t kWindowTitle = 47;

    // The cast holds because kTab, at the end, makes this form together with a CPaycheck.
    CPaycheck& Paycheck() const { return static_cast<CPaycheck&>(*GetTransaction()); }
    const TransTag& Stored() const { return *Paycheck().GetTEditHandle()->t; }
    const char* GetOrderChecksCommand() const override { return "kxw:WENDAXOrderChecksPaycheck"; }
    bool DateCantChange() const {
        // The date before editing comes from oldT, while Paycheck() gives the one now in the form.
        // The service judges the step from one to the other.
        const DateType32 before = Paycheck().GetTEditHandle()->oldT->GetMaster()->GetDate();
        return PSRestrictPaycheckDateCantChange(Paycheck().GetDate(), before);
    }

    // --- The summary ---

    template <PayItemKind kind>
    BalType GetSum() const {
        // The kind is a template argument because a binder calls a method that takes no arguments.
        // Each kind thus becomes a method of its own that BindSum can name.
        return Paycheck().GetDetail().Sum(kind);
    }
    template <PayItemKind kind>
    FieldEntry BindSum() {
        return {kFieldAmountShown, MakeBinder<BalType>(this, &CPayCheckForm::GetSum<kind>)};
    }
    Util::TString GetHours() const { return Paycheck().GetDetail().HoursText(); }
    template <DateType32 PaycheckDetail::*day>
    DateType32 GetPeriod() const {
        // Takes the period from ProposeDetail, not from GetDetail as the sums and hours do. `day`
        // points to the member wanted, so one method serves both ends of the period.
        return Paycheck().ProposeDetail().*day;
    }
    template <DateType32 PaycheckDetail::*day>
    FieldEntry BindPeriod() {
        return {kFieldDateShown, MakeBinder<DateType32>(this, &CPayCheckForm::GetPeriod<day>)};
    }

    FieldEntry BindObject(int16_t id) override {
        switch (id) {
            case kEarnings:
                return BindSum<PayItemKind::kEarnings>();
            case kAdditions:
                return BindSum<PayItemKind::kAddition>();
            case kTaxes:
                return BindSum<PayItemKind::kEmployeeTax>();
            case kDeductions:
                return BindSum<PayItemKind::kDeduction>();
            case kFirstDay:
                return BindPeriod<&PaycheckDetail::periodBegin>();
            case kLastDay:
                return BindPeriod<&PaycheckDetail::periodEnd>();
            case kHours:
                return {kFieldTextShown, MakeBinder<Util::TString>(this, &CPayCheckForm::GetHours)};
            default:
                // Account, date, employee, amount and address are bound by the base, which puts
                // its guard on all of these but the account.
                return Base::BindObject(id);
        }
    }

    void RefreshPaycheckSummary() {
        for (int16_t object : {kEarnings, kAdditions, kTaxes, kDeductions, kHours, kFirstDay, kLastDay})
            FormMgrRefreshObj(GetOwnManager(), object);
    }

    // Whoever only looks at it leaves it free for others.
    void ReviewDetail() {
        // Must be read before OnIsEditable, which may take the lock; afterwards one couldn't tell
        // whether it was held already.
        const bool wasLocked = OnIsLocked();
        if (!OnIsEditable()) return;
        KXPReviewPaycheck(GetHFormWin(), &Paycheck());
        // Reverts only if the form had no lock before and the review changed nothing. With an
        // earlier lock or a changed paycheck, a Revert could throw away the user's work.
        if (!wasLocked && !Paycheck().HasChanged()) Paycheck().Revert();
        RefreshPaycheckSummary();
    }

    // --- The stub ---

    // It tells the employee what is in the books, so changes are saved first.
    void PrintStub() {
        constexpr int32_t kNothingToPrint = 761;
        FormQueryCloseActionType answer;
        // A save that fails or is called off ends the printing too. A form without changes skips
        // the save.
        if (OnIsFormDirty() &&
            FAILED(GetStackForm()->SaveChangesAndContinueEdit(false, &answer, false, false, false)))
            return;
        // Checked after the save, which gives a new paycheck its record number. It is still 0 for
        // a new one in which nothing was typed, and then there is nothing to print.
        Paycheck().GetRecNum() ? PrintPayStub(Stored()) : KXWarnMsgO(0, KX_HERE, kNothingToPrint);
    }

    void DisplaySentStatus() {
        constexpr int16_t kLabels = 4500, kSentToText = 48, kSentOnText = 49;
        // Looks at sending by mail alone. A zero date means that it was not sent that way, and
        // both lines are hidden.
        const DateType32 sent = Stored().GetSendForms()->GetSentDate(kSentByMail);
        ShowObjects({kSentTo, kSentOn}, !sent.IsZero());
        if (sent.IsZero()) return;
        Util::TString when, whom;
        // The texts come from the resources with a place for the date or the address, so the
        // wording can change without this code.
        when.Format(HostText(kLabels, kSentOnText), DateToString(sent).c_str());
        whom.Format(HostText(kLabels, kSentToText), Paycheck().GetName().GetMailAddress().c_str());
        SetObjectTitle(kSentOn, when);
        SetObjectTitle(kSentTo, AsLabelText(whom));
    }
};

// Registers the tab when the program is loaded: its layout, the kind of transaction it shows, and
// the function that makes form and transaction.
const PurchaseTab kTab(kLayout, TVIEW_PAYCHECK, &MakeTabForm<CPayCheckForm, CPaycheck>);

}  // namespace
