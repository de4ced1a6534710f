#pragma once
// The form of a check. It looks like one, may go out online or as a direct deposit, and sends whoever writes
// one to a vendor with unpaid bills on to Pay Bills.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "src/payables/payableform.h"

class CCheck;

class CCheckForm : public CPayableForm {
  public:
    CCheckForm(CTransactionForm* stack, CCheck* check);

    // --- Its life ---
    int64_t OnGetOffsets(SubFormTag* subForm) override;
    int64_t OnRefresh() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    FormCloseActionType OnClose() override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_CHECK_WRITE_STANDARD", 1; }
    int32_t GetWindowTitleResIndex() override;

    // --- The payee ---
    HRESULT ValidateName(const CName& payee) const override;
    HRESULT SetName(const CName& payee, CBFunctor0 except = CBFunctor0()) override;
    void OnNameChanged() override;
    int32_t ShowOpenBillsForVendor() override;

    // --- Its objects ---
    void OnDataChanged(int16_t objId) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void SetupMultiCurrencyFields() override;
    void DisplayBitmaps() override;
    void MakeOrderChecksButtonOCDble();

    // --- Saving ---
    bool OnIsEditable(uint8_t* unused) override;
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;
    YNC_Tag ShowOkToRecordMessage(bool* asked) override;
    void FormSaved() override;

  protected:
    FieldEntry BindObject(int16_t id) override;
    void OnAmountChanged() override;

  private:
    void PutAccountNumberInMemo(const CName& payee);
    bool WarnOfNameCurrency(int32_t row);

    bool m_confirmsDirectDeposit = false;  // when the window closes
};
