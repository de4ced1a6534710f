#pragma once
// Commands of the forms that are printed through templates. Each form puts those that it wants into its own
// command map, most of them under a name with its prefix:
//
//   commands->Add(new StylePreviewCommand(GetTabrixInstance(), "inv_preview"));
//
// InvoiceInitMod adds the global ones, which open the windows and take what shipping programs answer.

#include "host/screen/screenengine/formcommand.h"

class CStyleUI;

void InvoiceInitMod();

CStyleUI* StyleFormOfWindow(FormWinTag* window);

// Runs the function for the form of the window in which the command is used.
template <void (*run)(CStyleUI& form, const char* arguments), bool isForModalState = false>
class StyleFormCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap*, FormWinTag* window) const override {
        if (CStyleUI* form = StyleFormOfWindow(window)) run(*form, arguments);
        return kOk;
    }
    bool IsExecutableFromModalState(const CArguments&, const KXCommandMap*) const override {
        return isForModalState;
    }
};

namespace StyleCommands {
void Preview(CStyleUI& form, const char*);
void PrintShippingLabel(CStyleUI& form, const char*);
void PrintPackingSlip(CStyleUI& form, const char*);
void PrintEnvelope(CStyleUI& form, const char*);
void PrintBatch(CStyleUI& form, const char*);
void Void(CStyleUI& form, const char*);
void AddBillableCosts(CStyleUI& form, const char*);
void InvoiceProgress(CStyleUI& form, const char*);
void LaunchShipping(CStyleUI& form, const char* arguments);
void LaunchShippingManager(CStyleUI& form, const char* arguments);
void PasteShipping(CStyleUI& form, const char* arguments);
void TellNotYetImplemented(CStyleUI&, const char*);
}  // namespace StyleCommands

using StylePreviewCommand = StyleFormCommand<&StyleCommands::Preview>;
using StylePrintShippingLabelCommand = StyleFormCommand<&StyleCommands::PrintShippingLabel>;
using StylePrintPackingSlipCommand = StyleFormCommand<&StyleCommands::PrintPackingSlip>;
using StylePrintEnvelopeCommand = StyleFormCommand<&StyleCommands::PrintEnvelope>;
using StylePrintBatchCommand = StyleFormCommand<&StyleCommands::PrintBatch>;
using StyleVoidCommand = StyleFormCommand<&StyleCommands::Void>;
using ProgressInvCommand = StyleFormCommand<&StyleCommands::InvoiceProgress>;
using RExpensesCommand = StyleFormCommand<&StyleCommands::AddBillableCosts>;
using LaunchShippingCommand = StyleFormCommand<&StyleCommands::LaunchShipping>;
using LaunchShippingMgrOrlentaCommand = StyleFormCommand<&StyleCommands::LaunchShippingManager>;
// The shipping manager, whose window is modal, is still open when it answers.
using PasteShippingCommand = StyleFormCommand<&StyleCommands::PasteShipping, true>;
using NotYetImplementedCommand = StyleFormCommand<&StyleCommands::TellNotYetImplemented>;

struct StyleOrderFormsCommand : KXChainCommand {
    StyleOrderFormsCommand() : KXChainCommand("kxw:order_forms") {}
};

// The program's own command, for the item of the form's current line.
class SalesTabrixEditItemCommand : public KXChainCommand {
  public:
    explicit SalesTabrixEditItemCommand(CStyleUI* form) : KXChainCommand("kxw:edit_item"), m_form(form) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  private:
    CStyleUI* m_form;  // in whose window's map it stands
};
