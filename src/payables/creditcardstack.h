#pragma once
// The window of card charges and credits. It is not built yet: the record that it is given goes, and no
// window opens.

#include "src/edit/stack.h"
#include "src/edit/tedit.h"

class CCreditCardStack : public CStack {
  public:
    static HWND Create(TEditTag* edit, uint32_t, TViewType) {
        FreeTEdit(edit);
        return nullptr;
    }
};
