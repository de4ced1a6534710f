/*
 * Declares the window class and splits its work between two source files, one for the form and one
 * for the payment. The class plays three parts: it is the form, it is the owner to which the
 * payment buttons report, and it listens for merchant service notices. Buttons and ordinary saves
 * meet in OnQueryClose and OnPreLockValidate, so a change to either affects both ways of charging.
 * The buttons, the toolbar and the card object are tied to this one window.
 */
#pragma once
// The sales receipt window: a sale, how it was paid, and where the money goes.

#include "host/documents/postingmodel/cashsale.h"
#include "src/receivables/paymentbuttons.h"
#include "src/receivables/paymenttoolbarsubform.h"
#include "src/sales/cardsale.h"

HWND EditCashSale(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

// The two private bases are there for callbacks: code outside the class cannot treat the window as
// an Owner or a listener, but the class can pass itself on as one.
class CCashSaleUI : public CCardSaleUI, private PaymentButtons::Owner, private CNotify<CNotifyKxmsHunting> {
  public:
    explicit CCashSaleUI(CCashSale* sale);

    int32_t GetRectResID(bool) override { return 700; }
    int16_t GetRibbonWPFContainerID() override { return 729; }
    bool AllowAddExistingMultipleItems() override { return true; }
    FieldEntry GetOwnField(int16_t objId) override;

    // --- Its life, and what happens in it (cashsale.cpp) ---
    using CCardSaleUI::OnCreate;
    bool OnCreate() override;
    bool OnGetData() override;
    void GetNewSourceAccount(CAccnt* account) override;
    void OnSetInitValues(SetInitValueStateType state) override;
    void OnRestart(int16_t button) override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    void OnDataChanged(int16_t objId) override;
    void OnCurrencyChanged() override;
    void OnEdlistChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;

    // --- What it shows ---
    using CCardSaleUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    void SetupTableFooterFields() override;
    void Getpreferenceforforms(char* text) override;
    int64_t OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t d1, int64_t d2) override;

    // --- Commands and output ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    bool HandlePrintForm(bool preview, TemplatePrintout printout) override;
    void ShowErrorMsgForSendRequirements(HRESULT code) override;
    void OnOnlinePaymentReceipt() { GetOnlinePaymentUI()->OnOnlinePaymentReceipt(); }

    // --- Taking the money (cashsalepayment.cpp) ---
    FormClickReturnType OnObjClick(int16_t objId, int64_t, int64_t, int16_t* button) override;
    using CCardSaleUI::OnBeforeKey;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;
    bool OnHasToolTip(FormObjTag* object, int16_t row) override;
    bool OnGetToolTipText(FormObjTag* object, Util::TString& text, int16_t row) override;
    // More than a question to the user: it also holds the window open while the payment buttons
    // are not ready for a save.
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    FormQueryCloseActionType ConfirmOkToEdit(bool movingOn, bool force) override;
    // Can charge the card, so it must not be called merely to test whether the sale is valid.
    bool OnPreLockValidate() override;
    void OnUnlock() override;
    // Puts a waiting card charge aside for the length of the save, so a caller that needs the card
    // charged has to save another way.
    int32_t SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer, bool checkSpelling,
                                       bool recheckEditable, bool evenUnchanged) override;

  private:
    // Dereferences without a test, so it may be used only once the constructor body has set the
    // card object.
    CMASParentFormUI& GetCardUI() override { return *GetOnlinePaymentUI(); }
    bool ValidateProcessPaymentRequest() override;
    void OnPaymentSent(bool byMore) override;
    // The ribbon state is worked out differently for electronic checks, so a new method can change
    // it at once.
    void OnPaymentMethodChosen() override { TellPaymentState(); }
    void Notify(const CNotifyKxmsHunting*) override;

    // Not a plain question: if the answer is to leave without recording, the sale has been
    // reverted by the time this returns.
    FormQueryCloseActionType AskToRecord(int16_t button, bool force);
    void RefuseProcessingIfVetoed();
    void TellPaymentState();
    void ShowPaymentButtons();
    void ShowHideItemsOnNavBar(CKXNavBar* bar);
    void ShowDepositAccount();
    void UpdatePaymentToolbarDisplay();

    // Built before the constructor body runs, when there is no card object yet. The buttons get
    // this window here and must not call back through GetCardUI while they are being constructed.
    PaymentButtons m_buttons{*this, *this, PaymentButtons::kFirstOfSale, PaymentButtons::kNumberOfSale};
    PaymentToolbarSubForm m_toolbar{this};
};
