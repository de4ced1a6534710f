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
WEAK bool CAbstractEdListElement::GetIsHidden() const {
    return false;
}
WEAK void CAbstractEdListElement::SetRecNum(int32_t) {}
WEAK CAbstractEdListElement& CAbstractEdListElement::operator=(const CAbstractEdListElement&) {
    return *this;
}
WEAK bool EdListTag::IsInView(const EdListRow&, int16_t) const {
    return false;
}
WEAK std::shared_ptr<const EdListRow> EdListTag::Row(int32_t) const {
    return nullptr;
}
WEAK const std::vector<int32_t>& EdListTag::Order() const {
    static std::vector<int32_t> v;
    return v;
}
WEAK int32_t EdListTag::FindByName(const char*) const {
    return 0;
}
WEAK int32_t EdListMaybeAddNewItem(FormObjTag*, EdListTag*, int32_t, int16_t, HWND, const char*,
                                   CAbstractEdListElement*, EdListAddNewMiscData&) {
    return 0;
}
WEAK bool EdListSetupItem(CAbstractEdListElement&, EdListTag*, int16_t, HWND, const char*, void*,
                          const EdListAddNewMiscData&) {
    return false;
}
WEAK CAbstractEdListElement* EdListInstantiateClass(EdListTag*, int32_t, FeatureType) {
    return nullptr;
}
WEAK EdListTag* EdListTypeToList(int16_t) {
    return nullptr;
}
WEAK Util::TString EdListGetListName(EdListTag*) {
    return {};
}
#include "host/screenengine/picklist.h"
WEAK Util::TString PickListGetText(const PickListTag*, int16_t) {
    return {};
}
