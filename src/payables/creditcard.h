#pragma once
// What the forms of a card charge and of a card credit have in common. They share a layout, and the user
// turns one into the other with its two radio buttons.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "src/payables/payableform.h"
#include "src/paybills/xselldiscoverybox.h"

class CCreditCardForm : public CPayableForm {
  public:
    CCreditCardForm(CTransactionForm* stack, CPurchaseTransaction* purchase);

    int64_t OnGetOffsets(SubFormTag* subForm) override;
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void DisplayBitmaps() override;
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_CCARD_CHARGE_ENTER", 1; }
    int32_t GetWindowTitleResIndex() override;

    HRESULT ValidateName(const CName& payee) const override;
    void OnNameChanged() override;
    void OnDataChanged(int16_t objId) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;

    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) override;
    bool OnGetLinkInfo(int16_t objId, int64_t link) override;

  protected:
    TViewType KindChosenBy(int16_t objId) const override;
    virtual int16_t GetHeading() const = 0;  // its place in the texts

  private:
    void SetFormTitle();

    const XSellDiscoveryBox m_offer{"EnterCreditCardCharges"};
};
