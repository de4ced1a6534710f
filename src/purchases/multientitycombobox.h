#pragma once
// The other companies of the group, as the cell of an intercompany line offers them: by their name, and with
// the name of the account where the same one occurs twice.

#include <optional>

#include "host/books/companygroupdata/multientitydbmanager.h"
#include "host/screen/screenengine/combobox.h"

class MultiEntityComboBox : public ComboBox {
  public:
    MultiEntityComboBox() : ComboBox(0) {}

    int32_t GetItemCount() override;  // as they are now
    bool UpdateList();                // false: they can't be read, and the entries stay

    // What an entry stands for; the name alone does too.
    static std::optional<DMMultiEntityRelation::DBMultiEntityRelation> FindRelation(
        const Util::TString& text);
};
