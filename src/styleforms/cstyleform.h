#pragma once
// The windows that are printed through a template. None of them is built yet.

#include "src/framework/transactionform.h"

class CStyleUI : public CTransactionForm {
  public:
    using CTransactionForm::CTransactionForm;
    virtual void OnCustFieldChanged() {}    // the lines show their custom fields again
    virtual void UpdateDisplay(uint8_t) {}  // 1: the template's fields too
};

inline bool IsStyleFormNum(int16_t) {
    return false;
}
inline TEditTag* StyleGetTEdit(FormWinTag*) {
    return nullptr;
}
