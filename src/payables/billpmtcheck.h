/*
 * Lets one form class serve two kinds of payment. The constructor takes the payment, and a derived
 * form changes layout, help topic, title or colours through the virtual methods. The table of
 * bills is fed by callbacks that take the row number or line the table asks for. Output by
 * template has two entry points, OnFormPreview and OnEmailFormNow; both go through SaveForOutput
 * before the stored payment is printed or mailed.
 */
#pragma once
// The form of a bill payment by check, a tab of Write Checks: the check, and below it the bills that it pays.

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "src/purchases/purchaseeditform.h"

struct GlueColorTag;

class CBillPmtCheck;
class TransTag;

class CBillPmtCheckForm : public CPurchaseTransactionEditForm {
  public:
    // The payment may be of a derived kind: the card form passes its CBillPmtCreditCard here. Code
    // that depends on the kind therefore asks GetView().
    CBillPmtCheckForm(CTransactionForm* stack, CBillPmtCheck* payment);
    // Static, so the card form's function of the same name hides this one and doesn't run it.
    static HRESULT InitializeModule();

    // --- Its life ---
    int64_t OnGetOffsets(SubFormTag* subForm) override;
    int64_t OnInitSubForm(FormMgrTag* manager) override;
    int64_t OnRefresh() override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    FormSaveReturnType OnSave(int16_t button) override;
    FormCloseActionType OnClose() override;
    // The comma operator fills topic first and then returns 1.
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_BILL_PMT_CHECK", 1; }
    int32_t GetWindowTitleResIndex() override;

    // --- The payee. One who can't be paid online gets an ordinary check. ---
    const CName& GetName() const;
    HRESULT ValidateName(const CName& payee) const;
    HRESULT SetName(const CName& payee, CBFunctor0 except = CBFunctor0());
    void AdviseName(CBFunctor0 changed);
    void UnadviseName(CBFunctor0 changed);

    // --- Its objects ---
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void DisplayBitmaps() override;
    void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT* place) override;
    HRESULT OnClearDistribution();
    HRESULT OnRecalculate();
    HRESULT OnDiscountInfo();
    bool OnDoMenuCommand(int16_t command) override;

    // --- Currencies ---
    void OnCurrencyChanged();
    void SetupMultiCurrencyFields() override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCurrencyInfo(int16_t objId, int32_t& recNum) override;

    // --- The table of bills ---
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    void* OnTableAllocStringBuffer(TevraTableTag*) override;
    void OnTableFreeStringBuffer(TevraTableTag*, void* buffer) override;
    int32_t OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) override;
    int64_t OnTableGetItemCount(TevraTableTag*) override;
    uint32_t OnTableGetLine(TevraTableTag*, int64_t row) override;
    int64_t OnTableFindLine(TevraTableTag*, uint32_t line) override;
    bool OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) override;
    // The mask stays as the caller passed it, so no column is hidden through this hook.
    void OnTableGetHideMask(TevraTableTag*, uint64_t*) override {}
    void OnTableActivateRow(TevraTableTag*, int64_t) override {}
    // Refused, as is deletion below: the table can't change which bills are listed.
    bool OnTableInsertRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableDeleteRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    void OnTableDataChanged(TevraTableTag*, int64_t, int16_t) override {}
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;

    // --- By its template (billpmtprint.cpp) ---
    static void SetCurrentBillPmtTransTemplateId(TViewType view, int32_t recNum);  // 0: none is chosen
    // Edits still on the screen don't reach the paper, so a caller who wants them printed has to
    // save first, as OnFormPreview does.
    static bool PrintBillPayment(CTransaction* payment);                           // as it is stored
    static bool PrintBillPaymentForm(TransTag* trans, TEditTag* edit);
    void OnSetCommandContext(KXCommandMap* commands) override;
    static void AddTemplateCommands(KXCommandMap* commands);
    // Gives kErrFailure if the field being edited is refused. Leaving the preview without
    // printing, or lacking the permission to print, still counts as kOk.
    int32_t OnFormPreview();
    int32_t OnEmailFormNow();

  protected:
    static bool AddStyleUpdateCommand(const char* command, TViewType view);
    FieldEntry BindObject(int16_t id) override;
    void WatchTransaction(bool on) override;
    virtual GlueColorTag GetBkgndBorderColor() const;  // of the band
    // The method is const but the payment it returns isn't, so even a const method such as
    // IsFormSendable could change it.
    CBillPmtCheck& Payment() const;

  private:
    void OnAmountChanged();
    void OnBillPmtChanged(int32_t row);
    void OnBillPmtTxListChanged(int32_t);
    void OnLockError(int32_t code);
    void InitBillPmtStyleTemplateId();
    bool IsFormSendable() const;  // false: the user was told why
    void ShowErrorMsgForSendRequirements(HRESULT code);
    HRESULT EditEmailInfoAndSend();
    bool SaveForOutput();
    // The count is appended as it stands, so the caller supplies its own leading semicolon or an
    // empty string.
    void Track(const char* click, const char* count);

    bool m_confirmsDirectDeposit = false;  // when the window closes
};
