// Shipping programs, and the ship-to address that the user chooses.

#include "host/screenengine/combobox.h"
#include "src/styleforms/cstyleform.h"

void CStyleUI::OnLaunchShipping(const char*) {}
void CStyleUI::OnLaunchShippingManagerOrlenta(const char*) {}
void CStyleUI::OnShippingInfoCopied(const char*) {}
bool CStyleUI::lineOnFormIsEmpty(const char*) {
    return true;
}
void CStyleUI::getCityStateZipFromFormInfo(const char*, Util::TString&, Util::TString&, Util::TString&) {}
CNameShipToComboBox* CStyleUI::GetShipToComboBox() {
    return nullptr;
}
bool CStyleUI::AddShipToAddress(char*) {
    return false;
}
void CStyleUI::UpdateShipToComboboxUI() {}
void CStyleUI::ShowShipToComboBoxUI() {}
void CStyleUI::HideShipToComboBoxUI() {}
void CStyleUI::EnableShipToComboBoxUI() {}
void CStyleUI::DisableShipToComboBoxUI() {}
void CStyleUI::ShowShipToAddresses() {}
