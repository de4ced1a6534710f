// Header fields whose value is the form's own, and the fields that the company defined.

#include "host/screenengine/combobox.h"
#include "host/screenengine/formwindow.h"
#include "host/settingsstore/prefs.h"
#include "src/history/namehistorysubform.h"
#include "src/styleforms/cstyleform.h"

FieldEntry CStyleUI::GetOwnField(int16_t objId) {
    constexpr int32_t kByReference = 2, kByValue = 3;
    constexpr int16_t kClass = 607, kToBeSent = 700;
    switch (objId) {
        case kClass:
            return {kFieldElementAdd, kByReference, DefaultClassBinder()};
        case kToBeSent:
            return {kFieldCheck, kByValue, ToBeSentBinder()};
        default:
            return {kFieldTextShown, 0, nullptr};
    }
}

FOBinderVoidStar* CStyleUI::ComboBoxBinder() {
    return MakeBinder<Util::TString>(this, &CStyleUI::GetComboBoxString, &CStyleUI::SetComboBoxString,
                                     &CStyleUI::ValidateComboBoxString, &CStyleUI::AdviseComboBoxString,
                                     &CStyleUI::UnadviseComboBoxString);
}
HRESULT CStyleUI::ValidateComboBoxString(const Util::TString&) const {
    return kOk;
}
HRESULT CStyleUI::SetComboBoxString(const Util::TString&, CBFunctor0) {
    return kOk;
}
const Util::TString& CStyleUI::GetComboBoxString() const {
    static const Util::TString none;
    return none;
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
    const HRESULT result = GetTransaction()->SetClass(value, except);
    if (SUCCEEDED(result)) m_defaultClassSite.AdviseAllExcept(except);
    return result;
}
HRESULT CStyleUI::ValidateDefaultClass(const CClass& value) const {
    return ValidateElement(value);
}
void CStyleUI::AdviseDefaultClass(CBFunctor0 changed) {
    m_defaultClassSite.Advise(changed);
}
void CStyleUI::UnadviseDefaultClass(CBFunctor0 changed) {
    m_defaultClassSite.Unadvise(changed);
}
void CStyleUI::SetClassFields() {
    const bool usesClasses = PrefGetPrefHandle()->GetUseClasses();
    for (int16_t object : {int16_t(606), int16_t(607)})
        usesClasses ? FormWinShowObj(GetHFormWin(), object) : FormWinHideObj(GetHFormWin(), object);
}
CustomFieldComboBox* CStyleUI::GetItemCustomFieldCombo(int32_t) {
    return nullptr;
}
CustomFieldComboBox* CStyleUI::GetNameCustomFieldCombo(int32_t, int16_t) {
    return nullptr;
}
int32_t CStyleUI::WhichCustomFieldIsThisTableColumn(int16_t column) {
    if (column >= 3 && column <= 7) return column - 3;
    return column >= 34 && column <= 43 ? column - 29 : -1;
}
void CStyleUI::HandleCustomFieldFill(HRESULT) {}
