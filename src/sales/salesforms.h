#pragma once
// How the windows of sales are opened, and commands that run one of their operations.
//
//   return ShowStyleForm(NewSalesForm<CSalesOrderUI, CSalesOrder>(edit, recNum), recNum);

#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/sales/salestabrix.h"
#include "src/styleforms/stylewindows.h"

// On the record, else on the stored transaction, else on a new one. Null: there is none, and the record is
// gone.
template <class Form, class Sale>
std::unique_ptr<Form> NewSalesForm(TEditTag* edit, uint32_t recNum) {
    Sale* sale = TransactionForWindow<Sale>(edit, recNum);
    return sale ? std::make_unique<Form>(sale) : nullptr;
}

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
