/*
 * Runs the liability check form on top of the general payroll check form: it binds the period and
 * settlement dates, keeps the table of liabilities in step with the check, and shows what became
 * of an e-payment. The base class does its part first in most overrides, and this code then adds
 * what concerns liabilities. Whether the amount follows the lines is one flag on the check, which
 * typing an amount, recalculating and clearing the lines each set. Static objects at the top
 * register the tab and the menu command.
 */
#include "src/accounting/liabilitycheck.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/commonkit/colours.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/services/wageonline/wageonline.h"
#include "host/services/wagetools/epayment.h"
#include "src/edit/initvalues.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/ledgerviews.h"
#include "src/payables/payableobjects.h"
#include "src/payables/purchasestack.h"
#include "src/purchases/purchasetexts.h"

using namespace LiabilityObject;
using namespace PayrollObject;
using namespace PurchaseObject;
using Form = CLiabilityCheckForm;
using Statuses = LiabilityPayment::EFPStatusStringMap;

namespace {

constexpr int16_t kLayout = 470;
constexpr int16_t kEftps = 399, kReason = 463, kLearnMore = 464, kPeriodLabel = 1001, kPeriodDash = 1003;

const PurchaseTab kTab(kLayout, TVIEW_LIABCHECK, &MakeTabForm<CLiabilityCheckForm, CLiabilityCheck>,
                       PurchaseTab::kNextOfFirstTab);

// The result travels by reference: it begins as success, and EditTransWithArgs can replace it
// before it is returned to the command map.
int32_t OnLiabilityCheckCommand(const CArguments& arguments, const KXCommandMap* map) {
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_LIABCHECK, PayableObjects::kMenuWriteChecks, arguments, map, result);
    return result;
}

HRESULT AddLiabilityCheckCommand() {
    return PayrollCommand::Add("liability_check", &OnLiabilityCheckCommand) ? kOk : kErrFailure;
}
const FormsInitialiser kInitialiser(FormsInitialiser::kCheckStack, &AddLiabilityCheckCommand);

}  // namespace

// --- Its life ---

int32_t Form::GetWindowTitleResIndex() {
    constexpr int32_t kLiabilityCheck = 48;
    return kLiabilityCheck;
}

int64_t Form::OnGetOffsets(SubFormTag* subForm) {
    return BindLayout(subForm, kLayout);
}

// Three dates are bound here, each through Guard with its own field number; any other field is
// left to the base class, so a new field of this form needs a case of its own.
FieldEntry Form::BindObject(int16_t id) {
    switch (id) {
        case kPeriodBegin:
            return {kFieldDate, Guard(id, Check().PeriodBeginBinder())};
        case kPeriodThrough:
            return {kFieldDate, Guard(id, Check().PeriodEndBinder())};
        case kSettlementDate:
            return {kFieldDate, Guard(id, Check().SettlementDateBinder())};
        default:
            return CPayrollCheckForm::BindObject(id);
    }
}

void Form::WatchTransaction(bool on) {
    CPayrollCheckForm::WatchTransaction(on);
    // The functors are built anew on each call, so the ones that unadvise must name the same form
    // and the same methods as those that advised. A change to one side alone would leave the check
    // calling a form that has stopped watching.
    const RowsFunctor inserted(this, &Form::OnTargetsInserted<kLiabilityTable>),
        deleted(this, &Form::OnTargetsDeleted<kLiabilityTable>);
    on ? Check().AdviseLiabilityTargetInserted(inserted) : Check().UnadviseLiabilityTargetInserted(inserted);
    on ? Check().AdviseLiabilityTargetDeleted(deleted) : Check().UnadviseLiabilityTargetDeleted(deleted);
}

// The base class sets up the form before its columns, tabs and fields are touched. The status and
// period are shown here once, from the check as it stands at that moment.
void Form::InitForm() {
    CPayrollCheckForm::InitForm();
    SetTableColumns();
    ShowLiabilitiesOfStored();
    ShowEPaymentStatus();
    ShowPeriodFields();
    ShowObjects({kEftps}, ShouldEnableEFTPSPayment(Check().GetTEditHandle()->t));
}

// Undo may bring back other lines and another number, so the number field and the choice of tab
// are set again after the base class has restored the check.
int32_t Form::OnUndo() {
    const int32_t result = CPayrollCheckForm::OnUndo();
    SetDocField();
    ShowLiabilitiesOfStored();
    return result;
}

void Form::ShowLiabilitiesOfStored() {
    // A check that is new or being changed keeps the tab it is on; only a stored one with at least
    // one liability line switches to the liabilities.
    if (Check().GetEditState() == kEditStored && Check().GetNumPayrollLiabilityTargets())
        ActivateLinesTab(kLiabilityTab);
}

void Form::OnSetInitValues(SetInitValueStateType state) {
    CPayrollCheckForm::OnSetInitValues(state);
    const TEditInitValueInfo* values = Check().GetInitValues();
    // The memo is set only after the fields have been read, for a valid payee and with the
    // preference on. As the base class has already run, this memo replaces one that it may have
    // set.
    if (values && state == kAfterFieldsRead && values->name.IsValid() &&
        PurchasePrefs().GetAutoFillAccNumInCheckMemo())
        Check().SetMemo(values->name.GetNoteOrAccNum());
}

// Only income and expenses are told apart by class.
bool Form::HandlePromptForClasses() {
    using namespace KxEnumerations;
    constexpr AccntTypeType kWithClass[] = {kAccntIncome, kAccntExpense, kAccntOtherIncome,
                                            kAccntOtherExpense};
    // Lines are numbered from 1, and the loop ends at the first number that yields no target.
    for (int32_t index = 1; const CTarget* line = Check().GetTarget(index); ++index) {
        // The first line that lacks a class decides for the whole check, so the user is asked once
        // at most. With an expense line that has its class, a bank line without one and an expense
        // line without one, the third brings up the prompt.
        if (line->GetAccnt().IsValid() && line->GetClass().IsNotValid() &&
            std::ranges::count(kWithClass, line->GetAccnt().GetType()))
            return TxnDisplayClassMissingPrompt(kClassMissingOnLines);
    }
    return true;
}

// --- What it shows of period and e-payment ---

namespace {

// Empty: it has none.
const char* StampOfEPayment(const Util::TString& status) {
    // The order must follow the numbers that StatusOf returns: 0 gives TRANSMISSION ERROR, 1 and 2
    // give SUBMITTED, 3 gives PAID, and 4 and 5 give no stamp. A rejected status is caught first
    // and does not use the table.
    constexpr const char* kStamps[] = {"TRANSMISSION ERROR", "SUBMITTED", "SUBMITTED", "PAID", "", ""};
    return Statuses::IsRejectedStatus(status) ? "REJECTED" : kStamps[Statuses::StatusOf(status)];
}

}  // namespace

void Form::DisplayBitmaps() {
    // Reconciliation comes first: an e-payment that is both paid and reconciled shows CLEARED, not
    // PAID. A check that is neither reconciled nor an e-payment gets the empty stamp.
    const char* stamp = IsReconciled()              ? "CLEARED"
                        : Check().GetIsEfePayment() ? StampOfEPayment(Check().GetEfeStatus())
                                                    : "";
    SetObjectTitle(kStamp, stamp);
    // The first character serves as the condition, so an empty stamp hides the object.
    ShowObjects({kStamp}, *stamp);
}

void Form::ShowEPaymentStatus() {
    const bool isEPayment = Check().GetIsEfePayment();
    // Only an e-payment can count as rejected here, whatever status text the check holds.
    const bool isRejected = isEPayment && Statuses::IsRejectedStatus(Check().GetEfeStatus());
    SetObjectTitle(kEPaymentBanner, isRejected ? "Payroll Tax E-payment Rejected" : "Payroll Tax E-payment");
    SetFormTextColor(GetHFormWin(), kEPaymentBanner, isRejected ? kColourError : kColourText);
    SetObjectTitle(kReason, AsLabelText(Check().GetEfeReason()));
    ShowObjects({kEPaymentBanner, kWithdrawLabel, kSettlementDate}, isEPayment);
    ShowObjects({kLearnMore}, isRejected);
    // The reason depends on there being a text, not on a rejection, so an e-payment that was not
    // rejected can show one too.
    ShowObjects({kReasonLabel, kReason}, isEPayment && !Check().GetEfeReason().IsEmpty());
    // These buttons would change or print the check, which is closed to them once it is an
    // e-payment; they come back for an ordinary one.
    EnableObjects({kPrintLater, kClearSplits, kRecalculate, kObjRevert}, !isEPayment);
}

void Form::ShowPeriodFields() {
    // A zero date means that the period has no beginning. The label, the first date and the dash
    // then give way to a single text, while the through date is not touched.
    const bool hasBeginning = !Check().GetPeriodBegin().IsZero();
    ShowObjects({kPeriodLabel, kPeriodBegin, kPeriodDash}, hasBeginning);
    ShowObjects({kPeriodText}, !hasBeginning);
}

// --- Fields, buttons and the menu ---

// An amount that was typed follows the lines no more: what they leave is for the fees.
void Form::OnDataChanged(int16_t objId) {
    // Set before the base class handles the change, so that its work already sees the new flag. An
    // emptied amount has no figure and turns the automatic amount on again; typing 500 turns it
    // off and leads to the balancing below.
    if (objId == kAmount) Check().SetIsAutoCalculateAmount(!Check().GetAmount().HasFigure());
    CPayrollCheckForm::OnDataChanged(objId);
    if (objId == kAmount && !Check().GetIsAutoCalculateAmount()) Balance(true);
}

FormClickReturnType Form::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    switch (objId) {
        case kRecalculate:
            return OnRecalculate(), kClickHandled;
        case kClearSplits:
            return OnClearDistribution(), kClickHandled;
        case kEftps:
            return SendEFTPSPayment(Check().GetTEditHandle()->t), kClickHandled;
        case kLineTabs:
            return Balance(false), kClickHandled;
        case kLearnMore:
            return FileAndPayRejectionDialog::Create(Check().GetRecNum()), kClickHandled;
        default:
            return CPayrollCheckForm::OnObjClick(objId, d1, d2, button);
    }
}

void Form::OnRecalculate() {
    // If the form cannot be edited or the recalculation fails, the flag stays as it was, and a
    // typed amount remains the user's own.
    if (!FormWinIsEditable(GetHFormWin()) || FAILED(Check().Recalculate())) return;
    Check().SetIsAutoCalculateAmount(true);
}

void Form::OnClearDistribution() {
    constexpr int16_t kTitle = 108, kQuestion = 109;
    const bool isMeant = MessageContextContainer(__FILE__, __LINE__, __func__)
                             .YesNoMsgO(GetKXWinInstance(), kTextsAboutLines, kTitle, kQuestion, 0);
    // The question comes first, so a user who declines meets no message about service payroll. The
    // lines are deleted only if the form is editable and that restriction does not apply.
    if (!isMeant || !FormWinIsEditable(GetHFormWin()) ||
        PSRestrictOnServicePayrollTx(Check().GetTEditHandle()->t, true))
        return;
    ActivateLinesTab(kFeeTab);
    // Lines start at index 1, so a single target means that there are none to delete. The fee tab
    // has been brought forward by then all the same.
    if (Check().GetTargetCount() <= 1) return;
    // Switched off before the lines go, or the amount would follow them down as they are deleted.
    Check().SetIsAutoCalculateAmount(false);
    // Each kind of line is counted just before it is deleted, and a count of zero skips the call.
    if (const int32_t count = Check().GetNumAccntOnlyTargets()) Check().DeleteAccntOnlyTarget(0, count);
    if (const int32_t count = Check().GetNumPayrollLiabilityTargets())
        Check().DeletePayrollLiabilityTarget(0, count);
    Balance(false);
    DisplayTotals();
    TableSelectRow(TableOf(kExpenseTable), 0, 0, 0, 0);
}

bool Form::OnDoMenuCommand(int16_t command) {
    const TevraTableTag* table = TableOf(kLiabilityTable);
    // Before any row has been chosen the current row may be negative, so row 0 is used instead.
    const CTarget* line = LineOf(table, std::max<int64_t>(table->currentRow, 0));
    // The register of the line's account is opened only from the liabilities tab and for a line
    // with a valid account; in any other case the base class answers the command.
    if (command != kMenuOtherRegister || GetActiveTabID() != kLiabilityTab || !line ||
        line->GetAccnt().IsNotValid())
        return CPayrollCheckForm::OnDoMenuCommand(command);
    LedgerViewsGoToRegister(line->GetAccnt(), TargType(line->GetRecNum(), kFeatureOrdinary, 0, GetView()), 1,
                            1, 0, 0);
    return true;
}

// --- The table of liabilities ---

void Form::DisplayTotals() {
    CPayrollCheckForm::DisplayTotals();
    SetTabTotal(kLiabilityTab, Check().GetPayrollLiabilityTotal(), false);
}

// The base class sees to its own columns first; the class column of the liabilities table then
// follows the preference for using classes.
void Form::SetTableColumns(const PrefsTag* after, const PrefsTag* before, bool redraw) {
    CPayrollCheckForm::SetTableColumns(after, before, redraw);
    (PrefGetPrefHandle()->GetUseClasses() ? TableShowColumn : TableHideColumn)(
        TableOf(kLiabilityTable), LiabilityColumn::kClass, redraw);
}

bool Form::OnTableGetOffsets(TevraTableTag* table, int16_t columns) {
    if (!CPayrollCheckForm::OnTableGetOffsets(table, columns)) return false;
    if (KindOfTable(table) == kLiabilityTable)
        TableChangeColumnView(table, LiabilityColumn::kItem, kViewOfLiabilityItems);
    return true;
}

bool Form::OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) {
    constexpr int16_t kWarnings = 2500, kRowNeedsItem = 518;
    const auto* line = dynamic_cast<const CPayrollLiabilityTarget*>(LineOf(table, info->row));
    // The cast yields null for a row without a line or with another kind of line, and such rows
    // pass. A missing item is refused only in interactive use, so validation without the user lets
    // it through.
    if (!line || !line->LacksItsItem() || !info->interactive) return true;
    WarnMsgO(0, KX_HERE, GetKXWinInstance(), kWarnings, kRowNeedsItem);
    return false;
}

void Form::OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) {
    CPayrollCheckForm::OnTableValidateFieldFailed(table, column, code);
    if (KindOfTable(table) == kLiabilityTable) TableDataChanged(table, column);
}
