#pragma once
// Commands that only invoices have. Those that all forms share stand in src/framework/formcommands.h and
// src/styleforms/stylecommands.h.

#include "host/books/catalogmodel/enums.h"
#include "host/screen/commandshell/command.h"
#include "host/screen/screenengine/formcommand.h"

class CInvoice;
class CInvoiceUI;

// The program's own command for received payments, told which invoice is to be paid.
class ReceivePaymentChainCommand : public KXChainCommand {
  public:
    ReceivePaymentChainCommand(CInvoice* invoice, CInvoiceUI* form)
        : KXChainCommand("kxw:recvpmts"), m_invoice(invoice), m_form(form) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
    virtual bool IsValidNameType(KxEnumerations::NameTypeType type) const;
    // False: the user stays here. `asked`: only the customer is passed on, because there is nothing to pay on
    // the invoice itself.
    virtual bool HandlePaidandMarkedAsPending(bool* asked) const;

  private:
    CInvoice* m_invoice;
    CInvoiceUI* m_form;  // in whose window's map it stands
};

// Null: what is being typed there was refused.
CInvoiceUI* InvoiceFormOfWindow(FormWinTag* window);

// Runs the function for the invoice of the window, after what is being typed there was accepted.
template <HRESULT (*run)(CInvoiceUI& form, const char* arguments), HRESULT whenRefused = kOk>
class InvoiceCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap*, FormWinTag* window) const override {
        CInvoiceUI* form = InvoiceFormOfWindow(window);
        return form ? run(*form, arguments) : whenRefused;
    }
};

namespace InvoiceCommands {
HRESULT ApplyCredits(CInvoiceUI& form, const char*);
HRESULT WriteLetter(CInvoiceUI& form, const char*);
HRESULT SetUpOnlineInvoicing(CInvoiceUI&, const char* arguments);
HRESULT CreateCreditMemo(CInvoiceUI& form, const char*);  // creditmemofrominvoice.cpp
}  // namespace InvoiceCommands

using ApplyCreditsToInvoiceCommand = InvoiceCommand<&InvoiceCommands::ApplyCredits>;
using InvoiceLettersCommand = InvoiceCommand<&InvoiceCommands::WriteLetter>;
using InvoiceCorvaneCommand = InvoiceCommand<&InvoiceCommands::SetUpOnlineInvoicing>;
using CreditMemoCommand = InvoiceCommand<&InvoiceCommands::CreateCreditMemo, kErrFailure>;
