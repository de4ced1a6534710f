#pragma once
// What the three forms of the bill window share: the vendor, the choice between bill, credit and item
// receipt, and two helps for goods that were ordered, Split Line and Compare To PO.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "src/payables/payableform.h"

class CBillStack;

class CBillBaseForm : public CPayableForm {
  public:
    CBillBaseForm(CTransactionForm* stack, CPurchaseTransaction* purchase);

    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void InitForm() override;
    bool StartsAtPayee() const override { return true; }  // the preference is about checks
    void OnNameChanged() override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    bool EdListElementChanged(const CNotifyDataEdListElementForUI* data) override;
    bool EdListElementDeleted(const CNotifyDataEdListElementForUI* data) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    int32_t GetHapID(Util::TString& topic) override;
    int32_t GetWindowTitleResIndex() override;

    void SetupMultiCurrencyFields() override;
    bool OnGetLinkInfo(int16_t objId, int64_t link) override;

    void SetupItemTableRow(TevraTableTag* table, int64_t row) override;
    int32_t OnTableAcceptsBarcodes(TevraTableTag* table) override;
    bool OnTableGetRowStyle(TevraTableTag* table, TableRowStyleTag* row) override;

  protected:
    FieldEntry BindObject(int16_t id) override;
    TViewType KindChosenBy(int16_t objId) const override;
    CBillStack& BillStack() const;

    virtual void ShowAPAccountFields();
    virtual void UpdateSplitLineButton(int64_t row);
    virtual void OfferWhatIsOpen() {}  // of the vendor whom the user has just chosen
    // With enhanced receiving: orders, and what was received or billed without its other half.
    void OfferOpenPurchases(bool areThere, int32_t title, int32_t question);

  private:
    void TellStrip();
    BalType LeftToSplitOff(int64_t row) const;
    HRESULT SplitLine();
    void CompareToPO();

    bool m_comparesToOrder = false;
};
