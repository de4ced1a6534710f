#pragma once
// Asks to which account and class the rest of underpaid invoices is written off, and remembers them.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/screen/screenengine/formif.h"

class CWriteOff : public CFormIF {
  public:
    CWriteOff(const BalType& amount, const CCurrency& currency) : m_amount(amount), m_currency(currency) {}
    int16_t RunWriteOffDialog(HWND owner);  // the button that closed it
    const CAccnt& GetAccount() const { return m_account; }
    const CClass& GetClass() const { return m_class; }

  private:
    bool OnCreate(FormWinTag* window) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;
    void OnWriteOffValidateFailed() const;
    bool IsFit(const CAccnt& account) const;

    const BalType m_amount;
    const CCurrency m_currency;
    CAccnt m_account;
    CClass m_class;
};
