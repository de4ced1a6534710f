#pragma once
// The window of bills, vendor credits and item receipts. It is not built yet: the record that it is given
// goes, and no window opens.

#include "src/edit/stack.h"
#include "src/edit/tedit.h"

class CBill;

class CBillStack : public CStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t, TViewType, uint8_t /*itemsTab*/) {
        FreeTEdit(edit);
        return nullptr;
    }
    // False: the text cannot be taken over.
    bool FillUploadBillsData(CBill*, const Util::TString&) { return false; }
    bool FillLandedcostData(CBill*, const Util::TString&) { return false; }
};
