#pragma once
// What the tabs of paychecks and of liability checks add alike to the purchase base: a header that looks like
// a check, and one table of the changes to it that the payroll service or an e-payment forbids.

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/payrollcheck.h"
#include "host/screen/commandshell/command.h"
#include "src/purchases/purchaseeditform.h"

namespace PayrollObject {
constexpr int16_t kAddress = 312, kStamp = 338, kOnService = 449;
constexpr int16_t kAgency = 388, kEmployee = 389;
constexpr int16_t kPeriodBegin = 1002, kPeriodThrough = 386, kSettlementDate = 461;
}  // namespace PayrollObject

// A command of the program that is offered where the company has payroll.
class PayrollCommand : public KXGenericCommand {
  public:
    static bool Add(const char* name, Handler handler);
    bool IsOffered() const override;
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  private:
    using KXGenericCommand::KXGenericCommand;
};

class CPayrollCheckForm : public CPurchaseTransactionEditForm {
  public:
    CPayrollCheckForm(CTransactionForm* stack, CPayrollCheck* check, int16_t payeeObject)
        : CPurchaseTransactionEditForm(stack, check), m_payee(payeeObject) {}

    int64_t OnInitSubForm(FormMgrTag* manager) override;
    int64_t OnRefresh() override;
    void OnRestarted() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    int16_t OnGetFirstObj() override;
    void OnDataChanged(int16_t objId) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    using CPurchaseTransactionEditForm::OnEnhanceBkgnd;
    void OnEnhanceBkgnd(int16_t, GDrawDeviceType*, RECT*) override {}  // its header has no room for a picture
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;

  protected:
    FieldEntry BindObject(int16_t id) override;
    void WatchTransaction(bool on) override;
    // The binder, which it takes over, behind the rules for that object.
    FOBinderVoidStar* Guard(int16_t id, FOBinderVoidStar* binder) const;
    virtual const char* GetOrderChecksCommand() const = 0;

    CPayrollCheck& PayrollCheck() const { return static_cast<CPayrollCheck&>(*GetTransaction()); }
    bool IsReconciled() const {
        return PayrollCheck().GetClearedState() == kCleared && !PayrollCheck().IsVoid();
    }

  private:
    const int16_t m_payee;
};
