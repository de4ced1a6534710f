// How a template window keeps in step with the rest of the program, and what it does with keys and menus.

#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "src/framework/changereactions.h"
#include "src/styleforms/cstyleform.h"

namespace {

template <class Data, void (CStyleUI::*react)(const Data*)>
class StyleUISubscriber final : public CNotify<Data> {
  public:
    explicit StyleUISubscriber(CStyleUI* form) : m_form(form) {}
    void Notify(const Data* data) override {
        if (!m_form->IsDeafToNotifications()) (m_form->*react)(data);
    }

  private:
    CStyleUI* m_form;
};

using StyleUITransChanged = StyleUISubscriber<CNotifyDataTransChanged, &CStyleUI::OnTransChanged>;
using StyleUIEdListChanged = StyleUISubscriber<CNotifyDataEdListElementForUI, &CStyleUI::OnEdlistChanged>;

}  // namespace

void CStyleUI::OnAddNotification() {
    m_subscribers.push_back(std::make_unique<StyleUIEdListChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUITransChanged>(this));
}
void CStyleUI::OnRemoveNotification() {
    m_subscribers.clear();
}

void CStyleUI::OnTransChanged(const CNotifyDataTransChanged* data) {
    TxnDefTransOnNotify(GetHFormWin(), GetTransaction(), data);
}
void CStyleUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    TxnDefEdListOnNotify(GetHFormWin(), GetTransaction(), data);
}
void CStyleUI::OnPrefsChanged(bool, PrefsTag*, PrefsTag*) {}
void CStyleUI::OnCustFieldChanged() {
    RefreshTableInPlace();
}
void CStyleUI::OnTxnAmntInclTaxChanged() {
    RefreshTableInPlace();
}
void CStyleUI::RefreshTableInPlace() {
    TableRefreshInPlace(GetHFormWin(), GetTableObjID());
}
void CStyleUI::OnSalesTaxCodeChanged() {
    UpdateSalesTaxCodes();
    UpdateDisplay(false);
}
void CStyleUI::OnTxnTaxItemChanged() {
    SetupTaxFields(false);
}

void CStyleUI::OnDataChanged(int16_t) {
    GetTransaction()->SetUserHasModified(true);
}
bool CStyleUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    return CTransactionForm::OnBeforeKey(key, objId);
}
void CStyleUI::OnResize(uint16_t width, uint16_t height) {
    CTransactionForm::OnResize(width, height);
}
int64_t CStyleUI::OnObjsRepositioned() {
    return 0;
}
void CStyleUI::OnActivate(bool active, FormObjTag*, int16_t, int64_t, int64_t) {
    OnWinActivate(active);
}
void CStyleUI::OnMenuState(SetMenuStateTag* state) {
    OnSetMenuState(state);
}
void CStyleUI::OnSetMenuState(SetMenuStateTag* state) {
    CTransactionForm::OnSetMenuState(state);
}
void CStyleUI::OnSetTransactionMenuState(SetMenuStateTag*) {}
bool CStyleUI::OnHasToolTip(FormObjTag*, int16_t) {
    return false;
}
bool CStyleUI::OnGetToolTipText(FormObjTag*, Util::TString&, int16_t) {
    return false;
}
