#pragma once
// Commands of the program that mean more in a transaction window: they work for the form in front, or run the
// program's own command with what the form's transaction says. A window puts those that it wants into its
// command map:
//
//   commands->Add(new CTransactionFormEditAccount("kxw:edit_account"));

#include "host/screen/commandshell/command.h"

class CTransactionForm;

// --- The form does it itself ---

class FormActionCommand : public KXChainCommand {
  public:
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  protected:
    using Action = int32_t (CTransactionForm::*)();
    FormActionCommand(const char* command, Action action) : KXChainCommand(command), m_action(action) {}

  private:
    Action m_action;
};

struct CTransactionFormPaymentStatusCommand : FormActionCommand {
    CTransactionFormPaymentStatusCommand();
};
struct CTransactionFormSchedulePaymentsCommand : FormActionCommand {
    CTransactionFormSchedulePaymentsCommand();
};
struct CTransactionPaymentCommand : FormActionCommand {
    CTransactionPaymentCommand();
};

// --- The program does it, for the transaction's account or name ---

class FormAccountCommand : public KXChainCommand {
  public:
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  protected:
    FormAccountCommand(const char* command, const char* argument)
        : KXChainCommand(command), m_argument(argument) {}

  private:
    const char* m_argument;  // under which the program's command expects the account
};

struct CTransactionFormEditAccount : FormAccountCommand {
    explicit CTransactionFormEditAccount(const char* command) : FormAccountCommand(command, "RecordNumber") {}
};
struct CTransactionFormOpenCurAccntReg : FormAccountCommand {
    explicit CTransactionFormOpenCurAccntReg(const char* command) : FormAccountCommand(command, "Account") {}
};

// Opens a new bill or item receipt of the same vendor.
class DoCommandForContextName : public KXChainCommand {
  public:
    DoCommandForContextName(const char* command, CTransactionForm* form)
        : KXChainCommand(command), m_form(form) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  private:
    CTransactionForm* m_form;  // in whose window's map it stands
};
