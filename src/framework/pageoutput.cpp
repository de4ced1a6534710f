#include "src/framework/pageoutput.h"

PageOutput_Functions& GetPageOutputFunctions() {
    static PageOutput_Functions functions(
        {"PageOutput_FunctionsInterface", kPageOutputFactory, "PageOutput.dll"},
        new Util::ArgumentPacket0P<void>);
    return functions;
}

// --- The print module and its kinds of forms ---
void PageOutputInitPrintModule(HINSTANCE host, PrintCallback callback) {
    GetPageOutputFunctions()->InitPrintModule(host, callback);
}
void PageOutputTermPrintModule(HINSTANCE host) {
    GetPageOutputFunctions()->TermPrintModule(host);
}
void PageOutputSetPrintIntlInfo(HINSTANCE host, PR_INTNL_FMT_TYPE* formats) {
    GetPageOutputFunctions()->SetPrintIntlInfo(host, formats);
}
uint8_t PageOutputRegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form) {
    return GetPageOutputFunctions()->RegisterPrintForm(host, form);
}
void PageOutputEnablePrintCommands(HINSTANCE host, uint16_t formKind) {
    GetPageOutputFunctions()->EnablePrintCommands(host, formKind);
}
void PageOutputCustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup) {
    GetPageOutputFunctions()->CustomPrinterSetup(host, printerType, code, setup);
}

// --- Check runs ---
uint16_t PageOutputSetupCheckPrintJob(HINSTANCE host, uint16_t formKind, NAMED_FORM_INFO* header) {
    return GetPageOutputFunctions()->SetupCheckPrintJob(host, formKind, header);
}
int32_t PageOutputPrintCheckJob(HINSTANCE host, uint16_t job, uint8_t printed, JOB_REPORT* report) {
    return GetPageOutputFunctions()->PrintCheckJob(host, job, printed, report);
}

// --- Tables ---
uint8_t PageOutputPrintSlipRow(HINSTANCE host, uint16_t job, void* row) {
    return GetPageOutputFunctions()->PrintSlipRow(host, job, row);
}
void PageOutputSetBillSlipPrintState(HINSTANCE host, uint16_t job, uint32_t state) {
    GetPageOutputFunctions()->SetBillSlipPrintState(host, job, state);
}
void PageOutputNotifyCustomPrintJobEnded(HINSTANCE host, uint16_t one) {
    GetPageOutputFunctions()->NotifyCustomPrintJobEnded(host, one);
}
void PageOutputGetPrintItemText(HINSTANCE host, DateType32 date, char* text, int32_t size) {
    GetPageOutputFunctions()->GetPrintItemText(host, date, text, size);
}
int32_t PageOutputDepositSlipAmountOption(HINSTANCE host) {
    return GetPageOutputFunctions()->DepositSlipAmountOption(host);
}
int32_t PageOutputDepositSlipUseAlternateRows(HINSTANCE host) {
    return GetPageOutputFunctions()->DepositSlipUseAlternateRows(host);
}

// --- PDF files ---
int32_t PageOutputInitPDFDriver(void* null, uint32_t mode) {
    return GetPageOutputFunctions()->InitPDFDriver(null, mode);
}
void PageOutputReleasePDFDriver() {
    GetPageOutputFunctions()->ReleasePDFDriver();
}
void PageOutputSetPDFOutputPath(const char* path) {
    GetPageOutputFunctions()->SetPDFOutputPath(path);
}
int16_t PageOutputGetInvoicePDFFilePath(char* folder, char* file) {
    return GetPageOutputFunctions()->GetInvoicePDFFilePath(folder, file);
}
