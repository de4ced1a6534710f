/*
 * Registers one command object for each of eight actions in the given map. Names are prefix plus
 * action, so "transfer_" gives "transfer_save_and_stay"; a new action needs its command class and
 * a line here.
 */
#include "src/framework/windowcommands.h"

void AddWindowCommands(KXCommandMap* commands, const char* prefix) {
    AddCommand<CTransactionFormNewCommand>(commands, prefix, "new");
    AddCommand<CTransactionFormPrevCommand>(commands, prefix, "prev");
    AddCommand<CTransactionFormNextCommand>(commands, prefix, "next");
    AddCommand<CTransactionFormSaveCommand>(commands, prefix, "save");
    AddCommand<CTransactionFormSaveAndStayCommand>(commands, prefix, "save_and_stay");
    AddCommand<CTransactionFormOKCommand>(commands, prefix, "ok");
    AddCommand<CTransactionFormCancelCommand>(commands, prefix, "cancel");
    AddCommand<CTransactionFormAttachmentsCommand>(commands, prefix, "attachments");
}
