#pragma once
// What the forms call about printing: the kinds of forms, options, PDF files. Checks and slips come as whole
// pages (slips.h), so no job starts here that takes rows. `host` is always the host's resource instance.

#include "host/books/commonkit/datetype.h"
#include "host/documents/pageoutput/printforms.h"
#include "host/ground/base/system.h"

struct JOB_REPORT {
    int32_t unused;
    char firstUnprinted[21];  // number of the first check to print again
    uint8_t showMessage;      // 1: the caller shows its one-time message after a good run
};
struct NAMED_FORM_INFO;    // header of a job
struct PR_INTNL_FMT_TYPE;  // number, money and date formats

// Answers of SetupCheckPrintJob that are no job numbers.
constexpr uint16_t kJobBackToSelection = 0xFFFD, kJobCancelled = 0xFFFE, kNoJob = 0xFFFF;

constexpr char kPageOutputFactory[] = "PageOutput_Functions::CTOR()::41d642ea-cdc6-4d77-9adc-b2cc462cf1bf";

class PageOutput_FunctionsInterface {
  public:
    virtual ~PageOutput_FunctionsInterface() = default;

    // Module
    virtual void InitPrintModule(HINSTANCE host, PrintCallback callback) = 0;
    virtual void TermPrintModule(HINSTANCE host) = 0;
    virtual void SetPrintIntlInfo(HINSTANCE host, PR_INTNL_FMT_TYPE* formats) = 0;
    virtual uint8_t RegisterPrintForm(HINSTANCE host, PR_FORM_REG_INFO* form) = 0;  // 0 ends the registration
    virtual void EnablePrintCommands(HINSTANCE host, uint16_t formKind) = 0;  // while a window sets its menu
    virtual void CustomPrinterSetup(HINSTANCE host, uint16_t printerType, uint32_t code, HGLOBAL setup) = 0;

    // Check jobs
    virtual uint16_t SetupCheckPrintJob(HINSTANCE host, uint16_t formKind, NAMED_FORM_INFO* header) = 0;
    virtual int32_t PrintCheckJob(HINSTANCE host, uint16_t job, uint8_t printed,
                                  JOB_REPORT* report) = 0;  // 1 printed

    // Rows of any job
    virtual uint8_t PrintSlipRow(HINSTANCE host, uint16_t job, void* row) = 0;  // 0: nothing more fits
    virtual void SetBillSlipPrintState(HINSTANCE host, uint16_t job, uint32_t state) = 0;
    virtual void NotifyCustomPrintJobEnded(HINSTANCE host, uint16_t one) = 0;
    virtual void GetPrintItemText(HINSTANCE host, DateType32 date, char* text, int32_t size) = 0;

    // Deposit slips
    virtual int32_t DepositSlipAmountOption(HINSTANCE host) = 0;
    virtual int32_t DepositSlipUseAlternateRows(HINSTANCE host) = 0;

    // PDF
    virtual int32_t InitPDFDriver(void* null, uint32_t mode) = 0;  // 0: did not start
    virtual void ReleasePDFDriver() = 0;
    virtual void SetPDFOutputPath(const char* path) = 0;
    virtual int16_t GetInvoicePDFFilePath(char* folder,
                                          char* file) = 0;  // 1040 and 260 bytes; 0: none written yet
};
