/*
 * Declares a payroll check form that differs from its base class in its tabs, tables, fields and
 * buttons. The base class drives it: it asks the small getters which controls to use and calls the
 * overrides as the form opens, changes and validates. The form keeps no data members of its own,
 * so its state is the check's.
 */
#pragma once
// The tab of Write Checks that shows a check for payroll liabilities: a table of payroll items beside that of
// expenses, the period that it pays for, and what has become of it if it was an e-payment.

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "src/purchases/payrollform.h"

namespace LiabilityObject {
// These numbers are shared with other forms through the header; those that only this form needs
// stand in the source file. They have to agree with the controls of the layout.
constexpr int16_t kLineTabs = 375, kLiabilityTab = 376, kFeeTab = 378, kFees = 379;
constexpr int16_t kPeriodText = 387, kEPaymentBanner = 458, kWithdrawLabel = 460, kReasonLabel = 462;
}  // namespace LiabilityObject

class CLiabilityCheckForm : public CPayrollCheckForm {
  public:
    CLiabilityCheckForm(CTransactionForm* stack, CLiabilityCheck* check)
        : CPayrollCheckForm(stack, check, PayrollObject::kAgency) {}

    // --- Its life ---
    int64_t OnGetOffsets(SubFormTag* subForm) override;
    void InitForm() override;
    int32_t OnUndo() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    bool HandlePromptForClasses() override;
    // Fills in the topic and returns 1 in the same statement, by way of the comma operator.
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_PAYROLL_TAX_LIABILITY_CHK", 1; }
    int32_t GetWindowTitleResIndex() override;

    // --- Its objects ---
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    bool OnDoMenuCommand(int16_t command) override;
    void DisplayBitmaps() override;

    // --- Its lines ---
    int16_t GetTabSetObjID() override { return LiabilityObject::kLineTabs; }
    int16_t GetExpenseTabID() override { return LiabilityObject::kFeeTab; }
    int16_t GetExpenseTableObjID() override { return LiabilityObject::kFees; }
    void DisplayTotals() override;
    void SetTableColumns(const PrefsTag* after = nullptr, const PrefsTag* before = nullptr,
                         bool redraw = true) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;

  protected:
    // The cast is not checked at run time. It holds because the constructor takes a
    // CLiabilityCheck and nothing else, which a derived class must keep to.
    CLiabilityCheck& Check() const { return static_cast<CLiabilityCheck&>(*GetTransaction()); }
    FieldEntry BindObject(int16_t id) override;
    void WatchTransaction(bool on) override;
    const char* GetOrderChecksCommand() const override { return "kxw:WENDAXOrderChecksLiability"; }
    // This and the next are virtual so that a derived form can show something else in the same
    // places; InitForm calls both.
    virtual void ShowEPaymentStatus();
    virtual void ShowPeriodFields();

  private:
    void ShowLiabilitiesOfStored();
    void OnRecalculate();
    void OnClearDistribution();
};
