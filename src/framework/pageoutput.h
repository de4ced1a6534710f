#pragma once
// The print library. `host` is always GetKXWinInstance().

#include "host/documents/pageoutput/pageoutput_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using PageOutput_Functions = Util::BasicProxyWithDeferredFactory<PageOutput_FunctionsInterface>;
PageOutput_Functions& GetPageOutputFunctions();

// --- The print module and its kinds of forms ---
void PageOutputInitPrintModule(HINSTANCE host, PrintCallback callback);
void PageOutputTermPrintModule(HINSTANCE host);
void PageOutputSetPrintIntlInfo(HINSTANCE host, PR_INTNL_FMT_TYPE* formats);
uint8_t PageOutputRegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form);  // 0 ends the registration
void PageOutputEnablePrintCommands(HINSTANCE host, uint16_t formKind);
void PageOutputCustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup);

// --- Check runs ---
uint16_t PageOutputSetupCheckPrintJob(HINSTANCE host, uint16_t formKind, NAMED_FORM_INFO* header);
int32_t PageOutputPrintCheckJob(HINSTANCE host, uint16_t job, uint8_t printed, JOB_REPORT* report);

// --- Tables ---
uint8_t PageOutputPrintSlipRow(HINSTANCE host, uint16_t job, void* row);  // 0: nothing more fits
void PageOutputSetBillSlipPrintState(HINSTANCE host, uint16_t job, uint32_t state);
void PageOutputNotifyCustomPrintJobEnded(HINSTANCE host, uint16_t one);
void PageOutputGetPrintItemText(HINSTANCE host, DateType32 date, char* text, int32_t size);
int32_t PageOutputDepositSlipAmountOption(HINSTANCE host);
int32_t PageOutputDepositSlipUseAlternateRows(HINSTANCE host);

// --- PDF files ---
int32_t PageOutputInitPDFDriver(void* null, uint32_t mode);  // 0: no file can be made
void PageOutputReleasePDFDriver();
void PageOutputSetPDFOutputPath(const char* path);
int16_t PageOutputGetInvoicePDFFilePath(char* folder, char* file);  // 0: none written yet
