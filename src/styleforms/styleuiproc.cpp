// Which operation of a template form serves which event, click and menu command of its window. What is not
// listed is answered 0, also what the framework would serve for other windows.

#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/copypaste.h"
#include "src/framework/eventtable.h"
#include "src/framework/offeringchanges.h"
#include "src/framework/transactionkeys.h"
#include "src/framework/transactionmenu.h"
#include "src/printing/invoicelikeforms.h"
#include "src/sales/invoice.h"
#include "src/styleforms/cstyleform.h"

namespace {

// One event of the window, unpacked for the rows below. d1 and d2 hold a number or a pointer as
// the event wants it, and some events pack a value into the upper half: saving reads d2 shifted
// right by 16, so 0x30000 gives 3.
struct StyleEvent {
    CStyleUI& form;
    FormWinTag* window;
    FormEventType event;
    FormObjTag* object;
    int16_t objId;
    int64_t d1, d2;
};
using S = StyleEvent&;

// --- Clicks ---

struct ClickRow {
    // A click on object runs command, if there is one, and then gives answer, whatever the command
    // did.
    int16_t object;
    const char* command;
    FormClickReturnType answer;
};
// Command and answer are independent of each other. Preview runs its command and still answers
// kClickDefault, so the framework goes on with the click, while next and previous run nothing here
// and leave it all to the framework.
constexpr ClickRow kClicks[] = {
    {kObjOk, "kxw:ok", kClickHandled},
    {kObjCancel, "kxw:cancel", kClickHandled},
    {kObjNext, nullptr, kClickDefault},
    {kObjPrevious, nullptr, kClickDefault},
    {kObjSave, "kxw:save", kClickHandled},
    {kObjSaveNew, "kxw:new", kClickHandled},
    {kObjPreview, "kxw:preview", kClickDefault},
    {647, "kxw:txnhistory", kClickHandled},
    {651, "kxw:print", kClickHandled},
    {723, "kxw:OnlinePayments", kClickHandled},
    {797, "kxw:apply_credits_to_invoice", kClickHandled},
    {798, "kxw:rexpenses", kClickHandled},
    {892, "kxw:print", kClickDefault},
    {893, "kxw:spelling", kClickDefault},
    {894, "kxw:txnhistory", kClickDefault},
};

// Links to receipts and the buttons of the payment toolbar are the form's own.
constexpr bool IsOwnObject(int16_t objId) {
    // Both ends of the range belong to it: 14373 is the form's own, 14374 isn't.
    constexpr int16_t kReceiptLink = 5679, kFirstPayment = 14362, kLastPayment = 14373;
    return objId == kReceiptLink || (objId >= kFirstPayment && objId <= kLastPayment);
}

// Revert and the form's own objects are dealt with before the list is searched, since they call
// the form directly and need no command.
int64_t Click(const StyleEvent& e) {
    if (e.objId == kObjRevert) {
        e.form.OnUndo();
        return kClickDefault;
    }
    if (IsOwnObject(e.objId)) {
        // OnObjClick wants a place for its result, but the answer to the window is kClickDefault
        // whatever it says.
        int16_t result = 0;
        e.form.OnObjClick(e.objId, e.d1, e.d2, &result);
        return kClickDefault;
    }
    auto row = std::ranges::find(kClicks, e.objId, &ClickRow::object);
    // An object that isn't listed is left to the framework.
    if (row == std::end(kClicks)) return kClickDefault;
    if (row->command) ExecuteCommandInCurrentContext(CCommandAndArgs(row->command));
    return row->answer;
}

// --- Menu commands ---

// Print all forms of a kind that wait for it.
constexpr std::pair<int64_t, TViewType> kPrintAll[] = {
    {217, TVIEW_INVOICE}, {391, TVIEW_CASHSALE}, {431, TVIEW_PURCHORD}, {463, TVIEW_CREDMEMO}};

// The answer depends on who serves the command: 0 for the ones handled by name, 1 after printing,
// and otherwise whatever the form's OnDoMenuCommand says.
int64_t DoMenuCommand(const StyleEvent& e) {
    constexpr int64_t kGoToRegister = 387, kMarkPending = 507, kBillableCosts = 655;
    switch (e.d1) {
        case kGoToRegister:
            e.form.OnGotoTransfer();
            return 0;
        case kMarkPending:
            e.form.OnMarkPending();
            return 0;
        case kBillableCosts:
            e.form.OnReimbExpense();
            return 0;
        default:
            break;
    }
    // The number of the command picks the kind of form to print, whichever form the menu belongs
    // to: 391 prints the cash sales even when chosen from an invoice.
    for (const auto& [command, view] : kPrintAll) {
        if (e.d1 != command) continue;
        PrintInvoiceLikeForms(nullptr, view);
        return 1;
    }
    // The comparisons above use the full 64 bits; the form gets only the low 16.
    return e.form.OnDoMenuCommand(int16_t(e.d1));
}

// --- Tool tips: of the current row, unless they are switched off ---

bool AreToolTipsOn() {
    // Read from the file once and kept until the program ends, so a change of the setting shows
    // after the next start. Without an entry the default of 1 leaves the tips on.
    static const bool areOn =
        _UtilGetPrivateProfileInt("INVENTORY", "TOOLTIPS", 1, GetKXDataIniFileName()) != 0;
    return areOn;
}
// Gives -1 if the form has no table, so the tool tip operations have to cope with a row that
// doesn't exist.
int16_t CurrentRow(const StyleEvent& e) {
    const TevraTableTag* table = FormWinGetObjRefHandle(e.window, e.form.GetTableObjID());
    return table ? int16_t(table->currentRow) : int16_t(-1);
}

// Fills in the text for the one button that has an explanation here, the same object 798 that runs
// kxw:rexpenses in the list of clicks. For others it answers false and leaves the text untouched.
bool Explain(const StyleEvent& e) {
    constexpr int16_t kBillableCosts = 798;
    auto* text = To<Util::TString>(e.d1);
    // The pointer is tested before it is written through, as the event may come without a place
    // for the text.
    if (!text || e.objId != kBillableCosts) return false;
    *text = "Select outstanding billable time and/or costs to add to this invoice.";
    return true;
}

// The template lays out what follows the window's size; the link beside an invoice's title lies between
// others.
int64_t Resize(const StyleEvent& e) {
    // The order matters: the form takes in the new size, then the style's procedure lays out the
    // objects, and only then can the link be put between them. The width is in d1 and the height
    // in d2, of which the low 16 bits count.
    e.form.OnResize(uint16_t(e.d1), uint16_t(e.d2));
    const int64_t result =
        e.form.GetFormStyle()->m_StyleInvoiceProc(e.window, e.event, e.object, e.objId, e.d1, e.d2);
    // Only an invoice has this link; for other forms the cast gives null and the step is left out.
    if (auto* invoice = dynamic_cast<CInvoiceUI*>(&e.form)) invoice->ShowSeeHistoryLink();
    // The answer is that of the style's procedure, kept from before the link was placed.
    return result;
}

// For operations that take the event just as it came. What the operation answers is dropped and
// the window gets 0. A call through a member pointer still reaches the override of a derived form
// if the operation is virtual, unlike the calls below that name CTransactionForm outright.
int64_t PassAll(const StyleEvent& e,
                int64_t (CTransactionForm::*operation)(FormWinTag*, FormEventType, FormObjTag*, int16_t,
                                                       int64_t, int64_t)) {
    (e.form.*operation)(e.window, e.event, e.object, e.objId, e.d1, e.d2);
    return 0;
}

// clang-format off
constexpr EventRow<StyleEvent> kStyleEvents[] = {
    // Its life
    {kFormCreate,           [](S e) { e.form.CTransactionForm::OnCreate(e.window, 0);
                                      // The base class has to be set up with the window before the
                                      // form's own OnCreate runs. Success is true there but 0 for
                                      // the window, hence the negation, which the other checks of
                                      // this table, such as locking and validating, need as well.
                                      return !e.form.OnCreate(); }},
    {kFormGetData,          [](S e) { e.form.OnGetData(); }},
    {kFormInitValues,       [](S e) { e.form.OnSetInitValues(SetInitValueStateType(e.d1)); }},
    {kFormFirstObj,         [](S e) { return e.form.OnGetFirstObj(); }},
    {kFormRestart,          [](S e) { ForgetCopyNote(e.form.GetHFormWin()); e.form.OnRestart(int16_t(e.d1)); }},
    {kFormRestarted,        [](S e) { e.form.OnRestarted(); }},
    {kFormActivate,         [](S e) { e.form.OnActivate(int16_t(e.d1) == 1, e.object, e.objId, e.d1, e.d2); }},
    {kFormResize,           [](S e) { return Resize(e); }},
    {kFormRepositioned,     [](S e) { return e.form.OnObjsRepositioned(); }},
    {kFormBackground,       [](S e) { e.form.OnEnhanceBkgnd(e.objId, To<GDrawDeviceType>(e.d1)); }},
    {kFormSaveDesktop,      [](S e) { e.form.OnSaveDesktop(e.form.GetWindow()); }},
    {kFormClose,            [](S e) { return e.form.OnClose(); }},
    {kFormDestroy,          [](S e) { e.form.OnDestroy(); }},

    // Leaving and saving
    {kFormIsDirty,          [](S e) { return e.form.OnIsFormDirty(); }},
    {kFormQueryClose,       [](S e) { return e.form.OnQueryClose(int16_t(e.d1 >> 16), uint8_t(e.d2) != 0); }},
    {kFormPreLockValidate,  [](S e) { return !e.form.OnPreLockValidate(); }},
    {kFormLock,             [](S e) { return !e.form.OnLock(); }},
    {kFormPostLockValidate, [](S e) { return !e.form.OnPostLockValidate(); }},
    {kFormSave,             [](S e) { return e.form.OnSave(int16_t(e.d2 >> 16)); }},
    {kFormUnlock,           [](S e) { e.form.OnUnlock(); }},
    {kFormUndo,             [](S e) { return e.form.OnUndo(); }},

    // Editing
    {kFormIsLocked,         [](S e) { return e.form.OnIsLocked(); }},
    {kFormIsEditable,       [](S e) { return !e.form.OnIsEditable(To<uint8_t>(e.d1)); }},
    {kFormObjLeft,          [](S e) { return e.form.OnExitField(int16_t(e.d1), e.objId); }},
    {kFormDataChanged,      [](S e) { e.form.OnDataChanged(e.objId); }},
    {kFormFieldRefused,     [](S e) { e.form.OnValidateFieldFailed(e.objId, e.object, HRESULT(e.d1)); }},
    {kFormQuickAdded,       [](S e) { if (e.d2 == kNameList) e.form.OnElementQuickAdded(int32_t(e.d1)); }},
    {kFormEntryChosen,      [](S e) { return e.form.OnSelListElementChosen(e.window, e.object, e.objId,
                                                                           To<EdListResCritTag>(e.d1), int32_t(e.d2)); }},
    {kFormDropWidth,        [](S e) { return e.form.OnDropListWidth(e.objId); }},
    {kFormDatePicked,       [](S e) { return e.form.OnDatePickDateClicked(e.objId, To<DateType32>(e.d1)); }},
    {kFormHasStaticText,    [](S e) { return e.form.OnFieldHasCustomStaticText(e.objId); }},
    {kFormStaticText,       [](S e) { return e.form.OnGetFieldCustomStaticText(e.objId, *To<Util::TString>(e.d2)); }},
    {kFormMayAddItems,      [](S e) { return e.form.AllowAddExistingMultipleItems(); }},
    {kFormAddItems,         [](S e) { return e.form.MaybeAddExistingMultipleItems(); }},
    {kFormBarcode,          [](S e) { const int32_t result = e.form.CTransactionForm::OnBarcodeReceived(
                                          e.window, To<char>(e.d1));
                                      // The scan may have changed the lines, so the rows are shown
                                      // anew before the answer, which is kept in the meantime,
                                      // goes back.
                                      e.form.RefreshTableInPlace();
                                      return result; }},

    // Clicks, keys, menus and commands
    {kFormObjClick,         [](S e) { return Click(e); }},
    {kFormHeaderClick,      [](S e) { return PassAll(e, &CTransactionForm::OnHeaderClick); }},
    {kFormKey,              [](S e) { return e.form.OnBeforeKey(To<KeyEvenInfoTag>(e.d1), e.objId); }},
    {kFormIsResetAction,    [](S e) { return TxnHandleResetObj(e.form.GetTransaction(), e.objId,
                                                               ResetActionStateType(e.d1)); }},
    {kFormIsResetCommand,   [](S e) { return TxnHandleNavBarResetObj(e.form.GetTransaction(), To<char>(e.d1),
                                                                     ResetActionStateType(e.d2)); }},
    {kFormMenuState,        [](S e) { e.form.OnMenuState(To<SetMenuStateTag>(e.d1)); }},
    {kFormMenuCommand,      [](S e) { return DoMenuCommand(e); }},
    {kFormContextMenu,      [](S e) { return e.form.OnGetContextMenu(e.objId); }},
    {kFormFreeContextMenu,  [](S e) { e.form.OnFreeContextMenu(To<MenuInfo>(e.d1)); }},
    {kFormCommands,         [](S e) { e.form.OnSetCommandContext(To<KXCommandMap>(e.d1)); }},
    {kFormFillBar,          [](S e) { return !e.form.OnFillNavBar(To<CKXNavBar>(e.d1)); }},
    {kFormBarDropDown,      [](S e) { e.form.OnNavBarDropDown(To<char>(e.d1), To<CKXNavBar>(e.d2)); }},
    {kFormSaveButtons,      [](S e) { e.form.OnSetSaveButtons(); OfferChanges(e.form); }},
    {kFormLinkTexts,        [](S e) { return e.form.OnGetLinkInfo(e.objId, To<LinkMsgTag>(e.d1)); }},

    // What the program tells, help
    {kFormSubscribe,        [](S e) { e.form.OnAddNotification(); }},
    {kFormUnsubscribe,      [](S e) { e.form.OnRemoveNotification(); }},
    {kFormObjExplain,       [](S e) { return Explain(e); }},
    {kFormHasToolTip,       [](S e) { return AreToolTipsOn() &&
                                             e.form.OnHasToolTip(To<FormObjTag>(e.d2), CurrentRow(e)); }},
    {kFormToolTip,          [](S e) { return AreToolTipsOn() &&
                                             e.form.OnGetToolTipText(To<FormObjTag>(e.d2), *To<Util::TString>(e.d1),
                                                                     CurrentRow(e)); }},
    {kFormTipPlace,         [](S e) { return PassAll(e, &CTransactionForm::OnGetFTURect); }},
    {kFormTipAvailable,     [](S e) { return PassAll(e, &CTransactionForm::OnIsFtuAvailable); }},
    {kFormTipMayShow,       [](S e) { return PassAll(e, &CTransactionForm::OnCanShowFtu); }},
};
// clang-format on

constexpr EventTable kEvents(kStyleEvents);

}  // namespace

// Entry point for the events of the window. It finds the form, packs the event and leaves the
// choice of the operation to the table above; the packed event lives only for this call, so no
// handler may keep a reference to it.
int64_t StyleUIProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId, int64_t d1,
                    int64_t d2) {
    // The window keeps its form as an untyped value, so it has to be read back as CTransactionForm
    // first; only from there can the dynamic cast check that it is a CStyleUI.
    auto* pStyleUI = dynamic_cast<CStyleUI*>(static_cast<CTransactionForm*>(FormWinGetRefCon(window)));
    // Another kind of form, or a window that has none yet, is reported by the check and answered
    // 0.
    if (!KX_VERIFY(pStyleUI)) return 0;
    return kEvents.Serve(event, {*pStyleUI, window, event, object, objId, d1, d2});
}
