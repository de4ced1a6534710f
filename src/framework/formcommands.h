#pragma once
// Commands of transaction windows: what the buttons above a window and the keys run by name. Each form puts
// its own ones into its command map, under names of its kind, in OnSetCommandContext:
//
//   commands->Add(new CTransactionFormNextCommand(GetTabrixInstance(), "transfer_next"));

#include "host/screen/screenengine/formcommand.h"

class CTransactionForm;
CTransactionForm* FormOfWindow(FormWinTag* window);

// Runs the function for the form of the window in which the command is used.
template <int32_t (*run)(CTransactionForm& form), int32_t withoutForm = kOk>
class TransactionFormCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        CTransactionForm* form = FormOfWindow(window);
        return form ? run(*form) : withoutForm;
    }
};

namespace FormCommands {
// Moving on and saving
int32_t New(CTransactionForm& form);
int32_t Next(CTransactionForm& form);
int32_t Previous(CTransactionForm& form);
int32_t SaveAndClose(CTransactionForm& form);
int32_t Save(CTransactionForm& form);
int32_t SaveAndStay(CTransactionForm& form);
int32_t Cancel(CTransactionForm& form);
int32_t Clear(CTransactionForm& form);
// What is done with the transaction
int32_t Print(CTransactionForm& form);
int32_t PrintLater(CTransactionForm& form);
int32_t Memorize(CTransactionForm& form);
int32_t ShowHistory(CTransactionForm& form);
int32_t Attach(CTransactionForm& form);
int32_t ShowNotes(CTransactionForm& form);
int32_t CheckSpelling(CTransactionForm& form);
int32_t Find(CTransactionForm& form);
int32_t ImportJournal(CTransactionForm& form);
int32_t SendJournal(CTransactionForm& form);
int32_t PayOnline(CTransactionForm& form);
int32_t ShowProfitability(CTransactionForm& form);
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
using CTransactionFormPrintLaterCommand = TransactionFormCommand<&FormCommands::PrintLater>;
using CTransactionFormMemorizeCommand = TransactionFormCommand<&FormCommands::Memorize>;
using CTransactionFormHistoryCommand = TransactionFormCommand<&FormCommands::ShowHistory>;
using CTransactionFormAttachmentsCommand = TransactionFormCommand<&FormCommands::Attach>;
using CTransactionFormNotesCommand = TransactionFormCommand<&FormCommands::ShowNotes>;
using CSpellingCommand = TransactionFormCommand<&FormCommands::CheckSpelling>;
using CTransactionFormFindCommand = TransactionFormCommand<&FormCommands::Find>;
using CTransactionFormImportGJECommand = TransactionFormCommand<&FormCommands::ImportJournal>;
using CTransactionFormSendGJECommand = TransactionFormCommand<&FormCommands::SendJournal>;
using CTransactionFormOnlinePayCommand = TransactionFormCommand<&FormCommands::PayOnline, kErrFailure>;
using CInvoiceProfitabilityCommand = TransactionFormCommand<&FormCommands::ShowProfitability>;

// A text box of the strip has the keyboard now ("GotFocus=1") or has given it back.
class CTransactionFormEditingTxnRibbonTextBoxCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};

// "=BasicCustomization" and the like: changes the template that the window's form is printed with.
class FormCustomizationKXCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
