#pragma once
// Commands of transaction windows: what the buttons above a window and the keys run by name. Each form puts
// its own ones into its command map, under names of its kind, in OnSetCommandContext:
//
//   commands->Add(new CTransactionFormNextCommand(GetTabrixInstance(), "transfer_next"));

#include "host/screenengine/formcommand.h"

class CTransactionForm;
CTransactionForm* FormOfWindow(FormWinTag* window);

// Runs the function for the form of the window in which the command is used; 0 without one.
template <int32_t (*run)(CTransactionForm& form)>
class TransactionFormCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        CTransactionForm* form = FormOfWindow(window);
        return form ? run(*form) : kOk;
    }
};

namespace FormCommands {
int32_t New(CTransactionForm& form);
int32_t Next(CTransactionForm& form);
int32_t Previous(CTransactionForm& form);
int32_t SaveAndClose(CTransactionForm& form);
int32_t Save(CTransactionForm& form);
int32_t SaveAndStay(CTransactionForm& form);
int32_t Cancel(CTransactionForm& form);
int32_t Clear(CTransactionForm& form);
int32_t Print(CTransactionForm& form);
int32_t Memorize(CTransactionForm& form);
int32_t Attach(CTransactionForm& form);
}  // namespace FormCommands

using CTransactionFormNewCommand = TransactionFormCommand<&FormCommands::New>;
using CTransactionFormNextCommand = TransactionFormCommand<&FormCommands::Next>;
using CTransactionFormPrevCommand = TransactionFormCommand<&FormCommands::Previous>;
using CTransactionFormOKCommand = TransactionFormCommand<&FormCommands::SaveAndClose>;
using CTransactionFormSaveCommand = TransactionFormCommand<&FormCommands::Save>;
using CTransactionFormSaveAndStayCommand = TransactionFormCommand<&FormCommands::SaveAndStay>;
using CTransactionFormCancelCommand = TransactionFormCommand<&FormCommands::Cancel>;
using CTransactionFormClearCommand = TransactionFormCommand<&FormCommands::Clear>;
using CTransactionFormPrintCommand = TransactionFormCommand<&FormCommands::Print>;
using CTransactionFormMemorizeCommand = TransactionFormCommand<&FormCommands::Memorize>;
using CTransactionFormAttachmentsCommand = TransactionFormCommand<&FormCommands::Attach>;
