// What a template window shows by its template.

#include "host/screenengine/formmanager.h"
#include "host/screenengine/formobject.h"
#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "host/templatedesigns/formstyle.h"
#include "src/framework/stamps.h"
#include "src/styleforms/cstyleform.h"

bool IsStyleFormNum(int16_t layout) {
    constexpr int16_t kLayouts[] = {401, 600, 700, 800, 2600, 30000};
    return std::ranges::find(kLayouts, layout) != std::end(kLayouts);
}

TEditTag* StyleGetTEdit(FormWinTag* window) {
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    if (!form) return nullptr;
    CTransaction* pTrans = form->GetTransaction();
    return KX_VERIFY(pTrans) ? pTrans->GetTEditHandle() : nullptr;
}

void CStyleUI::TemplateChanged() {
    TableReinit(GetLineTable(), 2);
    SetTitleString();
    SetClassFields();
}

void CStyleUI::UpdateDisplay(bool templateChanged) {
    if (templateChanged) TemplateChanged();
    SetupTaxFields(false);
    CTransactionForm::UpdateDisplay();
}

void CStyleUI::UpdateStylePreference() {}
void CStyleUI::AddObjectFormats() {}
void CStyleUI::CreateResources() {}
void CStyleUI::DestroyResources() {}

HFONT CStyleUI::GetPaidDateFont() {
    if (!m_paidDateFont) m_paidDateFont = TxnUtilGetPaidDateFont(false);
    return m_paidDateFont;
}
void CStyleUI::DestroyPaidDateFont() {
    if (std::exchange(m_paidDateFont, nullptr)) TxnUtilDestroyPaidDateFont();
}
bool CStyleUI::WriteDateInPAIDBitmap(FormObjTag*, FormObjTag*, HFONT, Util::TString&) {
    return false;
}

void CStyleUI::SetTitleString() {
    FormWinSetObjTitle(GetHFormWin(), GetTitleObjID(), GetFormStyle()->m_GetTitle());
}
void CStyleUI::NameChanged() {}
void CStyleUI::OnGotoTransfer() {}
void CStyleUI::OnCustomize() {}
bool CStyleUI::OnSelListElementChosen(FormWinTag*, FormObjTag*, int16_t, EdListResCritTag*, int32_t) {
    return false;
}
