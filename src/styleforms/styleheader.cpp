// Header fields whose value is the form's own, and the fields that the company defined.

#include <algorithm>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/screen/listwindows/shiptocombobox.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"
#include "src/styleforms/styletabledata.h"

FieldEntry CStyleUI::GetOwnField(int16_t objId) {
    if (objId == GetShipToComboBoxId())
        return {kFieldComboText, ComboBoxBinder(), FieldEntry::Extra(GetShipToComboBox())};
    for (int32_t i = 0; i < kCustomNameFields; ++i) {
        if (objId == NameCustomPlace(i).value)
            return {kFieldCustom, GetTransaction()->NameCustFieldBinder(i),
                    FieldEntry::Extra(GetNameCustomFieldCombo(i, kNameList))};
    }
    switch (UsualObject(objId)) {
        case StyleObjects::kClass:
            return {kFieldElementAdd, DefaultClassBinder()};
        case StyleObjects::kToBeSent:
            return {kFieldCheck, ToBeSentBinder()};
        default:
            return {kFieldTextShown, nullptr};
    }
}

FOBinderVoidStar* CStyleUI::ComboBoxBinder() {
    return MakeBinder<Util::TString>(this, &CStyleUI::GetComboBoxString, &CStyleUI::SetComboBoxString,
                                     &CStyleUI::ValidateComboBoxString, &CStyleUI::AdviseComboBoxString,
                                     &CStyleUI::UnadviseComboBoxString);
}
HRESULT CStyleUI::ValidateComboBoxString(const Util::TString& text) const {
    if (text.IsEmpty()) {
        auto* form = const_cast<CStyleUI*>(this);
        FormWinRefreshObj(GetHFormWin(), form->GetShipToComboBoxId());
    }
    return text.GetLength() < int64_t(Address::kNameSize) ? kOk : kErrFailure;
}
HRESULT CStyleUI::SetComboBoxString(const Util::TString& text, CBFunctor0 except) {
    if (HRESULT refused = ValidateComboBoxString(text); FAILED(refused)) return refused;
    if (CNameShipToComboBox* combo = GetShipToComboBox()) {
        combo->SetCurrentSelectionText(text);
        GetTransaction()->SetShipToAddressId(std::max(combo->GetCurrentSelectionId(), 0));
    } else {
        KX_LOG(5, 5)("CStyleUI::SetComboBoxString failed to get combobox object.");
    }
    m_comboBoxSite.AdviseAllExcept(except);
    return kOk;
}
Util::TString CStyleUI::GetComboBoxString() const {
    return m_shipToCombo ? m_shipToCombo->GetCurrentSelectionText() : Util::TString();
}
void CStyleUI::AdviseComboBoxString(CBFunctor0 changed) {
    m_comboBoxSite.Advise(changed);
}
void CStyleUI::UnadviseComboBoxString(CBFunctor0 changed) {
    m_comboBoxSite.Unadvise(changed);
}

FOBinderVoidStar* CStyleUI::DefaultClassBinder() {
    return MakeBinder<CClass>(this, &CStyleUI::GetDefaultClass, &CStyleUI::SetDefaultClass,
                              &CStyleUI::ValidateDefaultClass, &CStyleUI::AdviseDefaultClass,
                              &CStyleUI::UnadviseDefaultClass);
}
const CClass& CStyleUI::GetDefaultClass() const {
    return GetTransaction()->GetClass();
}
HRESULT CStyleUI::SetDefaultClass(const CClass& value, CBFunctor0 except) {
    return GetTransaction()->SetClass(value, except);
}
HRESULT CStyleUI::ValidateDefaultClass(const CClass& value) const {
    return ValidateElement(value);
}
void CStyleUI::AdviseDefaultClass(CBFunctor0 changed) {
    GetTransaction()->AdviseClass(changed);
}
void CStyleUI::UnadviseDefaultClass(CBFunctor0 changed) {
    GetTransaction()->UnadviseClass(changed);
}
void CStyleUI::SetClassFields() {
    for (int16_t object : {StyleObjects::kClassLabel, StyleObjects::kClass})
        FormWinSetObjShown(GetHFormWin(), OwnObject(object), PrefGetPrefHandle()->GetUseClasses());
    GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), kFormResize, nullptr, 0, 0, 0);  // closes up
}

// --- Fields that the company defined ---

CustomFieldComboBox* CStyleUI::GetItemCustomFieldCombo(int32_t field) {
    std::unique_ptr<CustomFieldComboBox>& combo = m_itemFieldCombos[size_t(field)];
    if (!combo) combo = std::make_unique<CustomFieldComboBox>(field, CustomFieldComboBox::kItems);
    return combo.get();
}
CustomFieldComboBox* CStyleUI::GetNameCustomFieldCombo(int32_t field, int16_t kind) {
    std::unique_ptr<CustomFieldComboBox>& combo = m_nameFieldCombos[size_t(field)];
    if (!combo) combo = std::make_unique<CustomFieldComboBox>(field, kind);
    return combo.get();
}
int32_t CStyleUI::WhichCustomFieldIsThisTableColumn(int16_t column) {
    for (int32_t field = 0; column != kNoColumn && field < kCustomItemFields; ++field) {
        if (column == OwnColumn(ItemCustomColumn(field))) return field;
    }
    return -1;
}

void CStyleUI::HandleCustomFieldFill(HRESULT code) {
    if (CustomFieldsDataType::IsItemCustomFieldError(code))
        ShowEmptyItemField(CustomFieldsDataType::ComputeItemFieldId(code));
    if (CustomFieldsDataType::IsNameCustomFieldError(code))
        ShowEmptyNameField(CustomFieldsDataType::ComputeNameFieldId(code));
}

// In the first line that lacks it.
void CStyleUI::ShowEmptyItemField(int32_t id) {
    int32_t row = 0;
    const CItemTarget* line = GetTransaction()->GetItemTarget(0);
    while (line && SUCCEEDED(line->ValidateRequiredCustFld())) line = GetTransaction()->GetItemTarget(++row);
    if (!line || id >= kCustomItemFields) return;
    const int32_t field = GetFormStyle()->GetItemCustomFieldID(id);
    const FormField* column = GetFormStyle()->GetFieldManager()->GetColumnFieldByID(field);
    if (!column || !column->IsOnScreen()) return;
    TevraTableTag* table = GetLineTable();
    TableSelectRow(table, row, 1, TableGetColumnPosition(table, column->GetScreenFieldID()), 0);
}

void CStyleUI::ShowEmptyNameField(int32_t id) {
    if (id >= kCustomNameFields) return;
    const int32_t field = GetFormStyle()->GetNameCustomFieldID(id);
    const FormField* shown = GetFormStyle()->GetFieldManager()->GetFieldByID(field);
    if (shown && shown->IsOnScreen()) FormMgrSelectObj(GetFormMgr(), shown->GetValueFieldID(), 0, 2);
}
