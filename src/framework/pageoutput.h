#pragma once
// The print library. `host` is always GetKXWinInstance().

#include "host/documents/pageoutput/pageoutput_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using PageOutput_Functions = Util::BasicProxyWithDeferredFactory<PageOutput_FunctionsInterface>;
PageOutput_Functions& GetPageOutputFunctions();

// --- The print module and its kinds of forms ---
void PageOutputInitPrintModule(HINSTANCE host, PrintCallback callback);
void PageOutputTermPrintModule(HINSTANCE host);
uint8_t PageOutputRegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form);  // 0 ends the registration
void PageOutputEnablePrintCommands(HINSTANCE host, uint16_t formKind);
void PageOutputCustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup);

// --- Deposit slips ---
int32_t PageOutputDepositSlipAmountOption(HINSTANCE host);
int32_t PageOutputDepositSlipUseAlternateRows(HINSTANCE host);

// --- PDF files ---
int16_t PageOutputGetInvoicePDFFilePath(char* folder, char* file);  // 0: none written yet
