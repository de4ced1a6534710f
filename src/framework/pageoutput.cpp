/*
 * Passes print calls on to the interface in PageOutput.dll. The functions hold no state and check
 * nothing: arguments and results go through unchanged, and they all share the proxy from
 * GetPageOutputFunctions.
 */
#include "src/framework/pageoutput.h"

PageOutput_Functions& GetPageOutputFunctions() {
    // Made at the first call, not when the program loads, and initialized once even if two threads
    // come here together.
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
uint8_t PageOutputRegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form) {
    return GetPageOutputFunctions()->RegisterPrintForm(host, form);
}
void PageOutputEnablePrintCommands(HINSTANCE host, uint16_t formKind) {
    GetPageOutputFunctions()->EnablePrintCommands(host, formKind);
}
void PageOutputCustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup) {
    GetPageOutputFunctions()->CustomPrinterSetup(host, printerType, code, setup);
}

// --- Deposit slips ---
int32_t PageOutputDepositSlipAmountOption(HINSTANCE host) {
    return GetPageOutputFunctions()->DepositSlipAmountOption(host);
}
int32_t PageOutputDepositSlipUseAlternateRows(HINSTANCE host) {
    return GetPageOutputFunctions()->DepositSlipUseAlternateRows(host);
}

// --- PDF files ---
int16_t PageOutputGetInvoicePDFFilePath(char* folder, char* file) {
    // No buffer sizes are passed on, so the caller must bring enough room for whatever the library
    // puts there.
    return GetPageOutputFunctions()->GetInvoicePDFFilePath(folder, file);
}
