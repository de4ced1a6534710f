#pragma once
// What the forms of bills, checks and card charges add alike to the purchase base: a payee field that knows
// when the user has filled it, the choice between a purchase and its credit, the currency fields
// (payablecurrency.cpp), and the checks of serial and lot numbers (payablenumbers.cpp). A credit is shown
// with all signs turned, so that people read every amount as positive.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/colours.h"
#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "src/payables/payableobjects.h"
#include "src/payables/purchasestack.h"
#include "src/purchases/purchaseitemform.h"

class CPayableForm : public CPurchaseTransactionItemEditForm {
  public:
    using CPurchaseTransactionItemEditForm::CPurchaseTransactionItemEditForm;

    // --- Its life ---
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    void InitForm() override;
    int64_t OnRefresh() override;
    int16_t OnGetFirstObj() override;
    int32_t OnUndo() override;
    bool OnPreLockValidate() override;
    bool HandlePromptForClasses() override;
    FormSaveReturnType OnSave(int16_t button) override;
    void FormSaved() override;

    // --- The payee's field ---
    virtual const CName& GetName() const { return GetTransaction()->GetName(); }
    virtual HRESULT ValidateName(const CName& payee) const { return GetTransaction()->ValidateName(payee); }
    virtual HRESULT SetName(const CName& payee, CBFunctor0 except = CBFunctor0());
    void AdviseName(CBFunctor0 changed) { GetTransaction()->AdviseName(changed); }
    void UnadviseName(CBFunctor0 changed) { GetTransaction()->UnadviseName(changed); }

    // --- Its objects ---
    void OnDataChanged(int16_t objId) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) override;
    void OnSetMenuState(SetMenuStateTag* state) override;

    // --- Its lines ---
    HRESULT OnSelectPO() override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;

    // --- Currencies ---
    void DisplayTotals() override;
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) override;
    struct LineWarnings {
        int32_t withPayee, withoutPayee;
    };

  protected:
    FieldEntry BindObject(int16_t id) override;
    void WatchTransaction(bool on) override;

    CPostedPurchase& Posted() const { return static_cast<CPostedPurchase&>(*GetTransaction()); }
    CPurchaseStack& Stack() const { return static_cast<CPurchaseStack&>(*GetStackForm()); }
    bool GetCredit() const { return GetView() == TVIEW_BILLREFUND || GetView() == TVIEW_AP_CCREFUND; }
    bool IsSettingPayee() const { return m_isSettingPayee; }  // the user has chosen the one that is being set
    bool IsChangeApproved(int32_t field) const;               // by whoever may veto it
    bool IsReconciled() const {
        return GetTransaction()->GetClearedState() == kCleared && !GetTransaction()->IsVoid();
    }

    virtual void OnAmountChanged() { DisplayTotals(); }
    virtual GlueColorTag GetBkgndBorderColor() const { return GetTransaction()->GetAccount().GetColor(); }

    // --- The objects that make it another kind of transaction ---
    virtual TViewType KindChosenBy(int16_t /*objId*/) const { return TVIEW_ANY; }  // any: it is none of them
    virtual bool MayBecome(TViewType) { return true; }                             // a refusal was told
    virtual void UpdateKindChoice() {}                                             // which can be used now
    static FieldEntry BindKindChoice(int16_t kind, bool isSet);

    // --- Currencies ---
    virtual bool UseMultiCurrency() const;
    virtual void OnCurrencyChanged();
    CCurrency GetCurrency() const { return GetTransaction()->GetCurrencyHelper()->GetCurrency(); }
    // Warns of a line on a foreign account that is not in the transaction's currency. True: it did.
    bool WarnOfLineCurrency(const CTarget* line, const LineWarnings& warnings);
    void WarnOfLineCurrencies(const LineWarnings& warnings);  // of the first such line
    void Warn(int32_t warning);

    // --- Serial and lot numbers ---
    virtual bool ChecksNumbersOf(CItemTarget& line);

  private:
    void SetFormats();
    void AddTaxFilters();
    void StorePayPeriodEnd();
    bool HasRequiredNumbers();
    bool ValidateIncomingNumbers(TevraTableTag* table, CItemTarget& line, int64_t row, uint8_t tells);
    bool ValidateOutgoingNumbers(CItemTarget& line, uint8_t tells);
    TargType* StoredLineOf(const CItemTarget& line) const;

    bool m_isSettingPayee = false;
};
