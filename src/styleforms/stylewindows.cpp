/*
 * Opens a transaction form through the show function of its form style, and fills the command maps
 * of such windows. The two command functions build on each other: the one for sent forms first
 * adds all that the other adds, and that one starts from AddWindowCommands. The prefix they get is
 * passed down unchanged.
 */
#include "src/styleforms/stylewindows.h"

#include "host/documents/templatedesigns/formstyle.h"
#include "src/framework/formopening.h"
#include "src/framework/windowcommands.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/sendcommands.h"
#include "src/styleforms/stylecommands.h"

HWND ShowStyleForm(std::unique_ptr<CStyleUI> form, uint32_t recNum) {
    if (!form) return nullptr;
    CTransaction* transaction = form->GetTransaction();
    // m_Show works with a plain pointer while the form is still owned here. Only the next line
    // gives up ownership, so the form must not be moved before the window exists.
    FormWinTag* window = transaction->GetFormStyle()->m_Show(recNum, transaction, form.get());
    return HandToWindow(std::move(form), window);
}

void AddStyleCommands(KXCommandMap* commands, const char* prefix) {
    AddWindowCommands(commands, prefix);
    AddCommand<CTransactionFormPrintCommand>(commands, prefix, "print");
    AddCommand<StylePreviewCommand>(commands, prefix, "preview");
    AddCommand<CTransactionFormMemorizeCommand>(commands, prefix, "memorize");
    AddCommand<CTransactionFormHistoryCommand>(commands, prefix, "txnhistory");
    AddCommand<CSpellingCommand>(commands, prefix, "spelling");
    // The empty prefix keeps this name the same in every map, whatever prefix the caller gives.
    AddCommand<FormCustomizationKXCommand>(commands, "", "FormCustomizationKXCommand");
    commands->Add(new StyleOrderFormsCommand);
}

void AddCommandsOfSentForm(KXCommandMap* commands, const char* prefix) {
    AddStyleCommands(commands, prefix);
    AddCommand<StylePrintShippingLabelCommand>(commands, prefix, "print_shipping_label");
    AddCommand<CTransactionFormFindCommand>(commands, prefix, "find");
    AddSendCommands(commands);
}
