#pragma once
// The credit memo window: what a customer brings back or is let off, and what becomes of his credit.

#include "host/documents/postingmodel/creditmemo.h"
#include "src/sales/cardsale.h"

HWND EditCreditMemo(TEditTag* edit, uint32_t recNum);  // null: no window, and the record is gone

class CCreditMemoUI : public CCardSaleUI {
  public:
    explicit CCreditMemoUI(CCreditMemo* memo);

    CCreditMemo& Memo() const { return static_cast<CCreditMemo&>(Sale()); }
    int32_t GetRectResID(bool) override { return 800; }
    int16_t GetRibbonWPFContainerID() override { return 727; }
    int32_t GetFormTitleID() override { return 19; }

    // --- Its life, and what happens in it (credmemo.cpp) ---
    FormCloseActionType OnClose() override { return CTransactionForm::OnClose(); }
    void OnRestarted() override;
    void OnDataChanged(int16_t objId) override;
    void OnEdlistChanged(const CNotifyDataEdListElementForUI* data) override;
    using CCardSaleUI::OnBeforeKey;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;

    // --- What it shows ---
    using CCardSaleUI::UpdateDisplay;
    void UpdateDisplay(bool templateChanged) override;
    void UpdateStatusBitmap() override;
    void Getpreferenceforforms(char* text) override;
    int32_t OnInitFooterTable(TevraTableTag* table, int16_t footer) override;
    void SetupTableFooterFields() override;

    // --- Its lines: goods come in ---
    SerialOrLotNumberComboBox* GetSerialOrLotNumberComboBox() override;
    int32_t GetAutoFillRSB(int32_t item, int32_t site, std::unordered_map<int32_t, BalType>& bins) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;

    // --- Commands ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t, int64_t, int16_t* button) override;

    // --- Saving, and what becomes of the credit (credmemocredit.cpp) ---
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer, bool checkSpelling,
                                       bool recheckEditable, bool evenUnchanged) override;
    using CCardSaleUI::OnPreviewPrint;
    void OnPreviewPrint(bool preview, TemplatePrintout printout) override;
    void OnCreateRefundCheck();
    void ApplyCreditToInvoice();
    int32_t SaveAndAskAction(bool first);  // as SaveChangesAndContinueEdit
    void OnOnlineCredit() { GetOnlinePaymentUI()->SetIsOnlinePayment(1); }
    void OnOnlineCreditReceipt();
    bool MayUseCredit();  // a refusal is told
    void SetFlagReturnZero(bool isHandled) { m_availableCreditHandled = isHandled; }

  private:
    void ChooseInvoices();
    bool ConfirmChangedInvoice();
    bool ConfirmSecondMemo();  // of the same invoice
    void AskAboutCredit();     // once it is recorded

    bool m_availableCreditHandled = false;  // the user has said what becomes of it
};
