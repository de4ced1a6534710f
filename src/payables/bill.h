/*
 * Extends the base bill form through its virtual hooks, most of which do their own part and leave
 * the rest to the base. IsEnhanced(TVIEW_BILL), which tells whether receipts and bills are kept
 * apart, changes several answers. Two members carry state between hooks: the approval status and
 * whether a save is under way.
 */
#pragma once
// The form of a bill: terms and dates, whether it is paid and approved, its landed cost, and the document
// that it was read from.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/services/signoff/approvals.h"
#include "src/payables/billbase.h"

class CBill;

bool IsPdfFile(const Util::TString& path);  // by its name

class CBillForm : public CBillBaseForm {
  public:
    static HRESULT InitializeModule();
    // The bill must be the transaction of the form, as Bill() casts to it without a check.
    CBillForm(CTransactionForm* stack, CBill* bill);

    int64_t OnGetOffsets(SubFormTag* subForm) override;
    void InitForm() override;
    void FormSaved() override;
    bool OnIsEditable(uint8_t* unused) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    YNC_Tag ShowOkToRecordMessage(bool* asked) override;
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t object) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    bool EdListElementChanged(const CNotifyDataEdListElementForUI* data) override;

    HRESULT OnSelectPO() override;
    // Where receipts are apart this is false without asking the base.
    bool CheckTime() override { return !IsEnhanced(TVIEW_BILL) && CBillBaseForm::CheckTime(); }
    // A new bill has no such column, even where receipts are apart.
    bool IsReceivedColumnAvailable() override { return IsEnhanced(TVIEW_BILL) && IsNotNew(); }
    bool OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;

    void UpdateBillImage(const Util::TString& document);

  protected:
    FieldEntry BindObject(int16_t id) override;
    void WatchTransaction(bool on) override;
    void OnAmountChanged() override;
    bool MayBecome(TViewType view) override;
    void UpdateKindChoice() override;
    void OfferWhatIsOpen() override;

  private:
    CBill& Bill() const;
    void PlaceReceivingButtons();
    void UpdatePaidStamp();
    void ShowOrHideDiscountDate();
    void ShowOrHideLandedCostLabels();
    void ShowOrHideApprovalsInfo();
    void ShowApprovalsPanel();

    // True only while OnQueryClose is running.
    bool m_isBeingSaved = false;                  // by a button that says so
    // Written by ShowOrHideApprovalsInfo alone; UpdateKindChoice compares it with
    // kApprovalPending.
    ApprovalsStatus m_approval = kApprovalDraft;  // also where approvals don't apply
};
