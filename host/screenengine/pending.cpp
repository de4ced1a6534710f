// Stands in for what the line tables and the lists of the company bring; every definition here gives way to
// theirs.
#include "host/screenengine/engine.h"
#define WEAK __attribute__((weak))
struct TevraTableTag::Rows {};
WEAK TevraTableTag::TevraTableTag() = default;
WEAK TevraTableTag::~TevraTableTag() = default;
WEAK SubFormTag* SubTabTag::GetActive() const {
    return nullptr;
}
WEAK SubTabTag::~SubTabTag() = default;
WEAK void MakeTable(FormObjTag*, const FieldEntry&) {}
WEAK void WatchTable(TevraTableTag*) {}
WEAK void UnwatchTable(TevraTableTag*) {}
WEAK void FreeTableRows(TevraTableTag*) {}
WEAK void ReadTable(TevraTableTag*) {}
WEAK bool StoreTableTyped(TevraTableTag*, StoreMode) {
    return true;
}
WEAK void DropTableTyped(TevraTableTag*) {}
WEAK bool EnterTable(TevraTableTag*, bool) {
    return false;
}
WEAK bool MoveInTable(TevraTableTag*, bool) {
    return false;
}
WEAK void LeaveTable(TevraTableTag*) {}
WEAK int64_t AnswerTableMessage(TevraTableTag*, int16_t, int64_t, int64_t) {
    return 0;
}
WEAK void MakeSubForm(FormObjTag*, const FieldEntry&) {}
WEAK void MakeSubTabs(FormObjTag*, const FieldEntry&) {}
WEAK void MakeTabs(FormObjTag*, const FieldEntry&) {}
WEAK void SizeParts(FormObjTag*) {}
WEAK void ReadySubForm(SubFormTag*) {}
WEAK bool KeyInTable(TevraTableTag*, int16_t*) {
    return false;
}
#include "host/recordelements/edlist.h"
#include "host/recordelements/edlistwindows.h"
#include "host/screenengine/linetable.h"
WEAK void TableSetTotRows(TevraTableTag*, int64_t) {}
WEAK int32_t EdListMaybeAddNewItem(FormObjTag*, EdListTag*, int32_t, int16_t, HWND, const char*,
                                   CAbstractEdListElement*, EdListAddNewMiscData&) {
    return 0;
}
WEAK bool EdListSetupItem(CAbstractEdListElement&, EdListTag*, int16_t, HWND, const char*, void*,
                          const EdListAddNewMiscData&) {
    return false;
}
#include "host/screenengine/picklist.h"
WEAK Util::TString PickListGetText(const PickListTag*, int16_t) {
    return {};
}
#include "host/screenengine/input.h"
WEAK ShownRow GetShownRow(TevraTableTag*, int64_t) { return {}; }
WEAK int16_t TableGetColumnPosition(const TevraTableTag*, int16_t) { return -1; }
WEAK int64_t TableGetTotRows(const TevraTableTag*) { return 0; }
WEAK void Input::ClickTab(FormObjTag*, int16_t) {}
WEAK bool Input::EnterCell(TevraTableTag*, int64_t, int16_t) { return false; }
WEAK bool Input::TypeCell(TevraTableTag*, const char*) { return false; }
