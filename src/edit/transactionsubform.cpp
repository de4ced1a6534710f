/*
 * Routes the events of a subform and the messages of its table to a CTransactionSubForm.
 * SubFormProc and TableProc fetch the form from the form manager, then look the event up in a
 * constant table. What has a row there goes to the form's own handler, and the rest goes to
 * ServeEvent or ServeTable. The defaults at the end cover size, clicks and row colours.
 */
#include "src/edit/transactionsubform.h"

#include "host/books/recordelements/edlistfields.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/eventtable.h"

// --- What it answers itself; the rest is answered as by any transaction form ---

namespace {

// Filled by position in SubFormProc, so the order of the fields must match the braces there. d1
// and d2 are raw values that each row converts to the type its event carries.
struct SubFormEvent {
    CTransactionSubForm& form;
    FormMgrTag* manager;
    FormObjTag* object;
    int16_t objId;
    int64_t d1, d2;
};
struct SubFormTableMessage {
    CTransactionSubForm& form;
    TevraTableTag* table;
    int64_t w, l;
    int64_t row;  // the current one
};

using E = SubFormEvent&;
using T = SubFormTableMessage&;

// clang-format off
constexpr EventRow<SubFormEvent> kOwnEvents[] = {
    {kFormSubFormLayout, [](E e) { return e.form.OnGetOffsets(To<SubFormTag>(e.d2)); }},
    {kFormSubFormReady,  [](E e) { return e.form.OnInitSubForm(e.manager); }},
    {kFormAfterRead,     [](E e) { return e.form.OnRefresh(); }},
    {kFormObjLeft,       [](E e) { return e.form.OnSubFormEvent12(e.object); }},
    {kFormBackground,    [](E e) { e.form.OnEnhanceBkgnd(e.objId, To<GDrawDeviceType>(e.d1), To<RECT>(e.d2)); }},
    {kFormLinkTexts,     [](E e) { return e.form.OnGetLinkInfo(e.objId, e.d1); }},
    {kFormSizeLimits,    [](E e) { return e.form.OnGetMinMaxSize(To<POINT>(e.d1), To<POINT>(e.d2)); }},
    {kFormQuickAdded,    [](E e) { return e.d2 == kNameList && e.form.OnElementQuickAdded(int32_t(e.d1)); }},
};

// In these rows w is the column and l, where used, a pointer to what the handler fills in. For
// kTableCellCurrency a null pointer ends in false without calling the handler.
constexpr EventRow<SubFormTableMessage> kOwnTableMessages[] = {
    {kTableEnterCell,     [](T m) { m.form.OnEnterTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableLeaveCell,     [](T m) { m.form.OnExitTableField(m.table, m.row, int16_t(m.w)); }},
    {kTableRowColours,    [](T m) { return m.form.OnTableGetRowStyle(m.table, To<TableRowStyleTag>(m.l)); }},
    {kTableHasRowColours, [](T m) { return m.form.OnTableAcceptsBarcodes(m.table); }},
    {kTableCellCurrency,  [](T m) { int32_t* currency = ToFill<int32_t>(m.l);
                                    return currency && m.form.OnTableGetFieldCurrencyInfo(m.table, int16_t(m.w),
                                                                                          *currency); }},
};
// clang-format on

constexpr EventTable kEvents(kOwnEvents);
constexpr EventTable kTableMessages(kOwnTableMessages);

}  // namespace

// Without a form behind the manager the answer is 0, and no handler runs.
int64_t CTransactionSubForm::SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag* object,
                                         int16_t objId, int64_t d1, int64_t d2) {
    auto* form = static_cast<CTransactionSubForm*>(SubFormGetRefConFromFormMgr(manager));
    if (!form) return 0;
    if (kEvents.Serves(event)) return kEvents.Serve(event, {*form, manager, object, objId, d1, d2});
    return form->ServeEvent(form->GetHFormWin(), event, object, objId, d1, d2);
}

int64_t CTransactionSubForm::TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = static_cast<CTransactionSubForm*>(SubFormGetRefConFromFormMgr(table->manager));
    if (!form) return 0;
    // The current row is read from the table here, when the message arrives, and handed on with
    // it.
    if (kTableMessages.Serves(message))
        return kTableMessages.Serve(message, {*form, table, w, l, table->currentRow});
    return form->ServeTable(table, message, w, l);
}

// --- Defaults ---

void CTransactionSubForm::OnResize(uint16_t width, uint16_t height) {
    m_width = width;
    m_height = height;
}

// The window acts on the button, so that the whole stack takes part in the save.
FormClickReturnType CTransactionSubForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t*) {
    // The base class writes the button to a local variable, and the caller's pointer stays
    // untouched. Answer and button are posted to the form manager, with 0 in place of the object
    // id for kObjSaveNew. The caller gets kClickHandled whatever the base class answered.
    int16_t button = 0;
    const FormClickReturnType answer = CTransactionForm::OnObjClick(objId, d1, d2, &button);
    FormMgrPostBtnClick(GetFormMgr(), answer, button, objId == kObjSaveNew ? int16_t(0) : objId);
    return kClickHandled;
}

bool CTransactionSubForm::OnGetMinMaxSize(POINT* least, POINT* greatest) {
    constexpr int32_t kAnySize = 9999;
    // Either pointer may be null and is then skipped. The limits run from 0 to 9999 in both
    // directions.
    if (least) *least = {};
    if (greatest) *greatest = {kAnySize, kAnySize};
    return false;
}

bool CTransactionSubForm::OnTableGetRowStyle(TevraTableTag*, TableRowStyleTag* row) {
    constexpr uint16_t kOddRow = 0x1;
    constexpr int16_t kOddRowPen = 60, kRowPen = 12;
    // Only the lowest bit of the flags counts: flags of 3 give pen 60, flags of 2 give pen 12.
    row->background = row->flags & kOddRow ? kOddRowPen : kRowPen;
    return true;
}
