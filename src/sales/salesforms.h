#pragma once
// How the windows of sales are opened, and commands that run one of their operations.
//
//   return ShowSalesForm(NewSalesForm<CSalesOrderUI, CSalesOrder>(edit, recNum), recNum);

#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"
#include "src/framework/formcommands.h"
#include "src/sales/salestabrix.h"

// On the record, else on the stored transaction, else on a new one. Null: there is none, and the record is
// gone.
template <class Form, class Sale>
std::unique_ptr<Form> NewSalesForm(TEditTag* edit, uint32_t recNum) {
    auto confirm = std::make_unique<TXNConfirmUI>();
    Sale* sale = nullptr;
    const HRESULT result =
        edit ? Sale::Create(edit, confirm.get(), &sale) : Sale::Create(recNum, confirm.get(), &sale);
    if (FAILED(result)) {
        FreeTEdit(edit);
        return nullptr;
    }
    confirm.release();  // the sale's from now on
    return std::make_unique<Form>(sale);
}

HWND ShowSalesForm(std::unique_ptr<CSalesTxnUI> form, uint32_t recNum);  // null: no window

// It runs after what is being typed in the window was accepted.
template <class Form, void (Form::*run)()>
class SalesFormCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        Form* form = FormWinValidateCurObj(window) ? dynamic_cast<Form*>(FormOfWindow(window)) : nullptr;
        if (form) (form->*run)();
        return kOk;
    }
};
