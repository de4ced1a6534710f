#include "host/catalogmodel/shiptocombobox.h"

#include <algorithm>

#include "host/baseruntime/text.h"

namespace {

bool HasLines(const Address& address, const std::vector<Util::TString>& lines) {
    return std::equal(lines.begin(), lines.end(), std::begin(address.line), std::end(address.line),
                      [](const Util::TString& a, const char* b) { return a == b; });
}

}  // namespace

void CNameShipToComboBox::Init(const CName& name, const std::vector<Util::TString>& addressLines) {
    Clear();
    SetInitialState();
    for (const Address& address : name.GetShipToAddresses()) {
        AddItem(address.id, address.name);
        if (HasLines(address, addressLines) && GetCurrentSelectionText().IsEmpty())
            OnSetCurrentSelectionId(address.id);
    }
}

bool CNameShipToComboBox::OnAddNewItem(char* text) {
    char name[Address::kNameSize];
    if (strlen(text) >= sizeof name) return false;
    Util::CopyText(name, text);
    if (!m_add(name)) return false;
    strcpy(text, name);  // shorter than the 256 bytes of the engine
    return true;
}
