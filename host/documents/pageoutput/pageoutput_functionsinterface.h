#pragma once
// What the forms call about printing: the kinds of forms, options, PDF files. Checks and slips come as whole
// pages (slips.h), so no job starts here that takes rows. `host` is always the host's resource instance.

#include "host/documents/pageoutput/printforms.h"
#include "host/ground/base/system.h"

constexpr char kPageOutputFactory[] = "PageOutput_Functions::CTOR()::41d642ea-cdc6-4d77-9adc-b2cc462cf1bf";

class PageOutput_FunctionsInterface {
  public:
    virtual ~PageOutput_FunctionsInterface() = default;

    // Module
    virtual void InitPrintModule(HINSTANCE host, PrintCallback callback) = 0;
    virtual void TermPrintModule(HINSTANCE host) = 0;
    virtual uint8_t RegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form) = 0;  // 0 ends the registration
    virtual void EnablePrintCommands(HINSTANCE host, uint16_t formKind) = 0;  // while a window sets its menu
    virtual void CustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup) = 0;

    // Deposit slips
    virtual int32_t DepositSlipAmountOption(HINSTANCE host) = 0;
    virtual int32_t DepositSlipUseAlternateRows(HINSTANCE host) = 0;

    // PDF
    virtual int16_t GetInvoicePDFFilePath(char* folder,
                                          char* file) = 0;  // 1040 and 260 bytes; 0: none written yet
};
