#pragma once
// Asks for the discount that a bill payment takes on one of its bills. It changes nothing itself.

#include "host/documents/postingmodel/billtxlitem.h"
#include "host/screen/screenengine/formif.h"

class CBillDiscountForm : public CFormIF {
  public:
    explicit CBillDiscountForm(const CBillTxlItem& bill);  // proposes its discount, else the suggested one

    bool Run(HWND parent);  // true: the user wants another discount than the bill has
    const BalType& GetDiscount() const { return m_discount; }
    const CAccnt& GetDiscountAccount() const { return m_account; }
    const CClass& GetDiscountClass() const { return m_class; }

  private:
    FieldEntry FieldOf(int16_t id);
    bool OnCreate(FormWinTag* window) override;
    bool OnValidateField(int16_t id, FormObjTag*, void* value, bool mayTell, bool) override;
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) override;
    bool ValidateForm();
    bool Accepts(HRESULT verdict, int16_t id, bool mayTell = true) const;

    const CBillTxlItem& m_bill;
    struct {
        Util::TString number;
        DateType32 discountDate;
        BalType amount, due, suggested;
        CTerm terms;
    } m_shown;
    BalType m_discount;
    CAccnt m_account;
    CClass m_class;
};
