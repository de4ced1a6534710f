// Which operation of a transaction window serves which event of the form engine, and which message of its
// line tables and their footers. What is not listed is answered 0. Many events are asked the other way
// round: there "!" stands before the operation, and 1 means refused.

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/freerow.h"
#include "src/edit/copypaste.h"
#include "src/framework/eventtable.h"
#include "src/framework/freerows.h"
#include "src/framework/offeringchanges.h"
#include "src/framework/transactionform.h"

namespace {

// What the engine tells, and the form for which it does.
struct WindowEvent {
    // A reference, so no event exists without its form; FormProc has sorted out a null one before
    // this is filled.
    CTransactionForm& form;
    FormWinTag* window;
    // The number that has chosen the row. Rows that name a single operation do not need it any
    // more, but PassAll hands it on with the rest.
    FormEventType event;
    FormObjTag* object;
    int16_t objId;
    // What these hold depends on the event: a number, a flag, a packed pair or an address that To
    // turns back into a pointer. The same thing may also change places: the button code is in the
    // upper half of d1 for kFormQueryClose, but of d2 for kFormSave. The row must therefore unpack
    // what its own event brings.
    int64_t d1, d2;
};
// One message of a line table or of its footer. ServeTable and TableFooterProc both fill it by
// position, so a field put in the middle or moved has to be changed in both of them.
struct TableMessage {
    CTransactionForm& form;
    TevraTableTag* table;
    // Their meaning changes with the message. kTableCellChanged has the row in w and the column in
    // l, kTableCellRefused the error in w and the column in l, and kTableAdvise the column in w
    // and a pointer in l. A wrong choice still compiles, because the casts accept any word.
    int64_t w, l;
    // Taken from the table when the message arrives. The messages about the list that drops from a
    // cell bring no row of their own and rely on this one.
    int64_t row;  // the current one
};

// Gives bits 16 to 31 as a signed number and drops what lies above them: 0x00030001 gives 3, and
// 0xFFFE0001 gives -2.
int16_t UpperHalf(int64_t word) {
    return int16_t(word >> 16);
}

// The button code stands above the answer; together they are one signed number of 32 bits.
int32_t Click(const WindowEvent& e) {
    // Stays 0 when the operation names no button, and the upper half of the result is then 0 as
    // well.
    int16_t button = 0;
    FormClickReturnType answer = e.form.OnObjClick(e.objId, e.d1, e.d2, &button);
    // Button 2 with answer 1 gives 0x00020001, which is 131073. Both parts go through uint16_t
    // first, because a negative answer would otherwise be extended with ones and overwrite the
    // button above it. A negative button makes the whole number negative, and the sign is kept
    // when the table widens it to 64 bits.
    return int32_t(uint32_t(uint16_t(button)) << 16 | uint16_t(answer));
}

// Some operations want to know everything.
int64_t PassAll(const WindowEvent& e,
                int64_t (CTransactionForm::*operation)(FormWinTag*, FormEventType, FormObjTag*, int16_t,
                                                       int64_t, int64_t)) {
    // The parentheses are needed, since a call binds tighter than the operator that takes the
    // member. If the operation is virtual, the pointer still leads to the override of the actual
    // form.
    return (e.form.*operation)(e.window, e.event, e.object, e.objId, e.d1, e.d2);
}

using W = WindowEvent&;
using T = TableMessage&;

// clang-format off
constexpr EventRow<WindowEvent> kWindowEvents[] = {
    // Its life
    {kFormCreate,           [](W e) { return !e.form.OnCreate(e.window, e.d1); }},
    {kFormGetData,          [](W e) { return !e.form.OnGetData(); }},
    {kFormInitValues,       [](W e) { e.form.OnSetInitValues(SetInitValueStateType(e.d1)); }},
    {kFormFirstObj,         [](W e) { return e.form.OnGetFirstObj(); }},
    {kFormRestart,          [](W e) { ForgetCopyNote(e.form.GetHFormWin()); e.form.OnRestart(int16_t(e.d1)); }},
    {kFormRestarted,        [](W e) { e.form.OnRestarted(); }},
    {kFormActivate,         [](W e) { e.form.Activated(uint8_t(e.d1) != 0); }},
    {kFormResize,           [](W e) { e.form.OnResize(uint16_t(e.d1), uint16_t(e.d2)); }},
    {kFormBackground,       [](W e) { e.form.OnEnhanceBkgnd(e.objId, To<GDrawDeviceType>(e.d1)); }},
    {kFormSaveDesktop,      [](W e) { e.form.OnSaveDesktop(FormWinGetWindow(e.window)); }},
    {kFormClose,            [](W e) { return e.form.OnClose(); }},
    {kFormDestroy,          [](W e) { e.form.OnDestroy(); }},

    // Leaving and saving
    {kFormIsDirty,          [](W e) { return e.form.OnIsFormDirty(); }},
    {kFormQueryClose,       [](W e) { return e.form.OnQueryClose(UpperHalf(e.d1), e.d2 != 0); }},
    {kFormPreLockValidate,  [](W e) { return !e.form.OnPreLockValidate(); }},
    {kFormLock,             [](W e) { return !e.form.OnLock(); }},
    {kFormPostLockValidate, [](W e) { return !e.form.OnPostLockValidate(); }},
    {kFormSave,             [](W e) { return e.form.OnSave(UpperHalf(e.d2)); }},
    {kFormUnlock,           [](W e) { e.form.OnUnlock(); }},
    {kFormUndo,             [](W e) { return e.form.OnUndo(); }},

    // Editing
    {kFormIsLocked,         [](W e) { return e.form.OnIsLocked(); }},
    {kFormIsEditable,       [](W e) { return !e.form.OnIsEditable(To<uint8_t>(e.d1)); }},
    {kFormValidateField,    [](W e) { return !e.form.OnValidateField(e.objId, e.object, To<void>(e.d2),
                                                                     uint8_t(e.d1 >> 16), uint8_t(e.d1)); }},
    {kFormFieldRefused,     [](W e) { e.form.OnValidateFieldFailed(e.objId, e.object, HRESULT(e.d1)); }},
    {kFormDataChanged,      [](W e) { e.form.OnDataChanged(e.objId); }},
    {kFormDatePicked,       [](W e) { e.form.OnDatePickDateClicked(e.objId, To<DateType32>(e.d1)); }},
    {kFormHasStaticText,    [](W e) { return e.form.OnFieldHasCustomStaticText(e.objId); }},
    {kFormStaticText,       [](W e) { Util::TString* text = ToFill<Util::TString>(e.d2);
                                      // A null address is reported by ToFill and ends the test
                                      // here, so the form is not asked and the answer is 0, the
                                      // same as for a field without such a text.
                                      return text && e.form.OnGetFieldCustomStaticText(e.objId, *text); }},
    {kFormHelpTopic,        [](W e) { return e.form.OnGetHapID(To<Util::TString>(e.d1)); }},
    {kFormBarcode,          [](W e) { return e.form.OnBarcodeReceived(e.window, To<char>(e.d1)); }},

    // Clicks, keys, menus and commands
    {kFormObjClick,         [](W e) { return Click(e); }},
    {kFormHeaderClick,      [](W e) { return PassAll(e, &CTransactionForm::OnHeaderClick); }},
    {kFormKey,              [](W e) { return e.form.OnBeforeKey(To<KeyEvenInfoTag>(e.d1), e.objId); }},
    {kFormIsResetAction,    [](W e) { return e.form.OnIsObjectResetAction(e.objId, ResetActionStateType(e.d1)); }},
    {kFormIsResetCommand,   [](W e) { return e.form.OnIsNavBarObjectResetAction(To<char>(e.d1),
                                                                                ResetActionStateType(e.d2)); }},
    {kFormMenuState,        [](W e) { e.form.OnSetMenuState(To<SetMenuStateTag>(e.d1)); }},
    {kFormMenuCommand,      [](W e) { return e.form.OnDoMenuCommand(int16_t(e.d1)); }},
    {kFormContextMenu,      [](W e) { return e.form.OnGetContextMenu(e.objId); }},
    // Said to be done, or a window would free again what its part has freed.
    {kFormFreeContextMenu,  [](W e) { e.form.OnFreeContextMenu(To<MenuInfo>(e.d1)); return true; }},
    {kFormCommands,         [](W e) { e.form.OnSetCommandContext(To<KXCommandMap>(e.d1)); }},
    {kFormFillBar,          [](W e) { e.form.OnFillNavBar(To<CKXNavBar>(e.d1)); }},
    {kFormReloadBar,        [](W e) { return e.form.OnReloadNavBar(); }},
    {kFormBarDropDown,      [](W e) { e.form.OnNavBarDropDown(To<char>(e.d1), To<CKXNavBar>(e.d2)); }},
    {kFormSaveButtons,      [](W e) { e.form.OnSetSaveButtons(); OfferChanges(e.form); }},

    // What others do
    {kFormSubscribe,        [](W e) { e.form.OnAddNotification(); }},
    {kFormUnsubscribe,      [](W e) { e.form.OnRemoveNotification(); }},
    {kFormMayRefresh,       [](W e) { return e.form.OnIsMultiUserRefreshable(); }},
    {kFormRefresh,          [](W e) { e.form.OnMultiUserRefresh(); }},

    // First-use tips
    {kFormTipPlace,         [](W e) { return PassAll(e, &CTransactionForm::OnGetFTURect); }},
    {kFormTipAvailable,     [](W e) { return PassAll(e, &CTransactionForm::OnIsFtuAvailable); }},
    {kFormTipMayShow,       [](W e) { return PassAll(e, &CTransactionForm::OnCanShowFtu); }},
};

// The messages of the line table itself. Validation and the questions about editing are turned
// round, so a true from the form becomes 0. Freeing a buffer has no answer of its own, and the
// comma makes it 1 after the call. For kTableDropTabs the column is in l and the array in w, the
// other way round than for its neighbours. kTableEntryJustify has two numbers in l: 0x00020001
// brings 2 and then 1. EventRow makes each lambda anew from its type when it is called, so a row
// cannot capture anything.
constexpr EventRow<TableMessage> kTableMessages[] = {
    // Columns and row buffers
    {kTableDescribe,        [](T m) { return !m.form.OnTableGetOffsets(m.table, int16_t(m.w)); }},
    {kTableNewBuffer,       [](T m) { return m.form.OnTableAllocStringBuffer(m.table); }},
    {kTableClearBuffer,     [](T m) { return m.form.OnTableClearStringBuffer(m.table, To<void>(m.w)); }},
    {kTableFreeBuffer,      [](T m) { return m.form.OnTableFreeStringBuffer(m.table, To<void>(m.w)), 1; }},
    {kTableBindRow,         [](T m) { return m.form.OnTableGetStrings(m.table, To<void>(m.l), m.w); }},
    {kTableAdvise,          [](T m) { m.form.OnTableAdviseField(m.table, int16_t(m.w), To<CellAdvisor>(m.l)); }},
    {kTableUnadvise,        [](T m) { m.form.OnTableUnadviseField(m.table, int16_t(m.w), To<CellAdvisor>(m.l)); }},

    // Rows
    {kTableCount,           [](T m) { return m.form.OnTableGetItemCount(m.table); }},
    {kTableLineOfRow,       [](T m) { return m.form.OnTableGetLine(m.table, m.w); }},
    {kTableRowOfLine,       [](T m) { return m.form.OnTableFindLine(m.table, uint32_t(m.w)); }},
    {kTableIsRowFree,       [](T m) { const auto* rows = dynamic_cast<HasFreeRows*>(&m.form);
                                      // Not each form has free rows. The cast looks at the actual
                                      // object and finds HasFreeRows beside CTransactionForm if
                                      // its class derives from both; otherwise it gives null and
                                      // the row counts as not free.
                                      return rows && rows->IsRowFree(m.table, m.w); }},
    {kTableEnterRow,        [](T m) { m.form.OnTableActivateRow(m.table, m.w); }},
    {kTableAddRow,          [](T m) { return m.form.OnTableAddRow(m.table, m.w, int32_t(m.l)); }},
    {kTableInsertRows,      [](T m) { return m.form.OnTableInsertRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteRows,      [](T m) { return m.form.OnTableDeleteRow(m.table, m.w, int32_t(m.l)); }},
    {kTableDeleteTogether,  [](T m) { return m.form.OnTableGetNumToDel(m.table, m.w); }},
    {kTableValidateRow,     [](T m) { return !m.form.OnTableValidateRow(m.table, To<PopValidateRowInfo>(m.w),
                                                                        int32_t(m.l)); }},
    {kTableIsEditable,      [](T m) { return !m.form.OnTableIsEditable(m.table, m.w, int16_t(m.l)); }},

    // Cells
    {kTableValidateCell,    [](T m) { return !m.form.OnTableValidateField(m.table, To<PopValidateInfo>(m.w),
                                                                          To<void>(m.l)); }},
    {kTableCellRefused,     [](T m) { m.form.OnTableValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableCellChanged,     [](T m) { m.form.OnTableDataChanged(m.table, m.w, int16_t(m.l)); }},
    {kTableKey,             [](T m) { return m.form.OnTableBeforeKey(m.table, int16_t(m.w), To<KeyEvenInfoTag>(m.l)); }},

    // Their look
    {kTableCellFormat,      [](T m) { m.form.OnTableGetFormattingInfo(m.table, m.w, int16_t(m.l)); }},
    {kTableHiddenCells,     [](T m) { m.form.OnTableGetHideMask(m.table, To<uint64_t>(m.w)); }},
    {kTableIsMatch,         [](T m) { return m.form.OnTableGetHighlightLineFlag(m.table, int32_t(m.w), int32_t(m.l)); }},

    // The list that drops from a cell of the current row
    {kTableDropWidth,       [](T m) { return m.form.OnTableGetSelectionListWidth(m.table, m.row, int16_t(m.w)); }},
    {kTableDropTabs,        [](T m) { m.form.OnTableGetSelectionListTabStops(m.table, m.row, int16_t(m.l),
                                                                             To<int16_t>(m.w)); }},
    {kTableEntryCount,      [](T m) { return m.form.OnTableGetUserFieldCount(m.table, m.row, int16_t(m.w)); }},
    {kTableEntryText,       [](T m) { m.form.OnTableGetUserFieldLabel(m.table, m.row, int16_t(m.w),
                                                                      To<char>(m.l)); }},
    {kTableEntryValue,      [](T m) { m.form.OnTableGetUserFieldValue(m.table, m.row, int16_t(m.w),
                                                                      To<char>(m.l)); }},
    {kTableEntryJustify,    [](T m) { return m.form.OnTableGetSelectionFieldJustification(
                                          m.table, m.row, int16_t(m.w), UpperHalf(m.l), int16_t(m.l)); }},
};

// The footer is sent the same message numbers as its table, but other operations serve them, and
// these take no row. That is why it has rows of its own and cannot share those above. A message
// that is missing here, such as kTableCount, gets 0 and is not passed on to the table's operation.
constexpr EventRow<TableMessage> kFooterMessages[] = {
    {kTableDescribe,        [](T m) { return !m.form.OnTableFooterGetOffsets(m.table, int16_t(m.w)); }},
    {kTableIsEditable,      [](T m) { return !m.form.OnTableFooterIsEditable(m.table); }},
    {kTableCellChanged,     [](T m) { m.form.OnTableFooterDataChanged(m.table, int16_t(m.l)); }},
    {kTableCellRefused,     [](T m) { m.form.OnTableFooterValidateFieldFailed(m.table, int16_t(m.l), HRESULT(m.w)); }},
    {kTableHasStaticText,   [](T m) { return m.form.OnTableFooterFieldHasCustomStaticText(m.table, int16_t(m.w)); }},
    {kTableStaticText,      [](T m) { Util::TString* text = ToFill<Util::TString>(m.l);
                                      // As for the window, but the text to be filled comes in l,
                                      // while w has the column. A null address gives 0 without
                                      // asking the form.
                                      return text && m.form.OnTableFooterGetFieldCustomStaticText(m.table, int16_t(m.w),
                                                                                                  *text); }},
};
// clang-format on

constexpr EventTable kWindows(kWindowEvents);
// Built while compiling: each row puts its function at the place of its number, so serving a
// message is one access to an array and no search. A number of 202 or more would not compile here.
// Of two rows with the same number the later one would win, without a word from the compiler.
constexpr EventTable kTables(kTableMessages);
// A table apart, because one number can lead to just one function within an EventTable.
constexpr EventTable kFooters(kFooterMessages);

// The way from a table to its form leads over the window, whose reference value holds the form.
// The cast checks nothing, so these procedures belong to windows whose reference value is a
// CTransactionForm or null.
CTransactionForm* FormOf(TevraTableTag* table) {
    return static_cast<CTransactionForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
}

}  // namespace

int64_t CTransactionForm::ServeEvent(FormWinTag* window, FormEventType event, FormObjTag* object,
                                     int16_t objId, int64_t d1, int64_t d2) {
    // The values in braces follow the order of the fields in WindowEvent. Serve takes the event by
    // value, so a row works on a copy; what is to reach the engine goes through the answer or
    // through an address in d1 or d2.
    return kWindows.Serve(event, {*this, window, event, object, objId, d1, d2});
}
int64_t CTransactionForm::ServeTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    // currentRow is read before the operation runs. If the operation moves to another row, the
    // message still has the former one.
    return kTables.Serve(message, {*this, table, w, l, table->currentRow});
}

// The engine's way in for window events: it finds the form that belongs to the window and lets
// that form look up the event in kWindows.
int64_t CTransactionForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                   int64_t d1, int64_t d2) {
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    // While the window has no form, each event is answered 0, the same as one that is not listed.
    // For the events asked the other way round this means not refused.
    return form ? form->ServeEvent(window, event, object, objId, d1, d2) : 0;
}

// The same for the line tables. All tables of a window come to one form, so the table is passed
// along and the operations can tell by it which one is meant.
int64_t CTransactionForm::TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    CTransactionForm* form = FormOf(table);
    return form ? form->ServeTable(table, message, w, l) : 0;
}

int64_t CTransactionForm::TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    CTransactionForm* form = FormOf(table);
    // Goes to kFooters directly, without a member like ServeTable in between. The row is filled in
    // as for a table, although no footer operation uses it.
    return form ? kFooters.Serve(message, {*form, table, w, l, table->currentRow}) : 0;
}
