/*
 * Fills the drop-down with the ship-to addresses of a name, selects the one whose lines were
 * given, and hands a new name to the form's callback.
 */
#include "host/screen/listwindows/shiptocombobox.h"

#include <algorithm>

#include "host/books/catalogmodel/addressonforms.h"

namespace {

bool HasLines(const Address& address, const std::vector<Util::TString>& lines) {
    // Compares the number of lines too, so an empty list matches no address.
    return std::equal(lines.begin(), lines.end(), std::begin(address.line), std::end(address.line),
                      [](const Util::TString& a, const char* b) { return a == b; });
}

}  // namespace

void CNameShipToComboBox::Init(const CName& name, const std::vector<Util::TString>& addressLines) {
    Clear();
    SetInitialState();
    for (const Address& address : name.GetShipToAddresses()) {
        AddItem(address.id, address.name);
        const bool isIt = HasLines(address, addressLines) || HasLines(OnForms(name, address), addressLines);
        // Of several addresses with the same lines the first stays selected.
        if (isIt && GetCurrentSelectionText().IsEmpty()) OnSetCurrentSelectionId(address.id);
    }
}

bool CNameShipToComboBox::OnAddNewItem(char* text) {
    return m_add(text);
}
