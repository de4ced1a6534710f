#pragma once
// The invoice window. It is not built yet: the record that it is given goes, and no window opens.

#include "src/edit/tedit.h"
#include "src/styleforms/cstyleform.h"

class CInvoiceUI : public CStyleUI {
  public:
    using CStyleUI::CStyleUI;
    virtual void OnOnlinePay() {}  // the user chooses how the customer may pay online
};

inline HWND EditInvoice(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}
