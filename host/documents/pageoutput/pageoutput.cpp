#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/switches.h"
#include "host/documents/pageoutput/pageoutput_functionsinterface.h"
#include "host/documents/pageoutput/printjob.h"
#include "host/ground/baseruntime/companions.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/text.h"

namespace {

struct PageOutput : PageOutput_FunctionsInterface {
    void InitPrintModule(HINSTANCE, PrintCallback callback) override { PrintedForms::Start(callback); }
    void TermPrintModule(HINSTANCE) override { PrintedForms::Stop(); }
    void SetPrintIntlInfo(HINSTANCE, PR_INTNL_FMT_TYPE*) override {}
    uint8_t RegisterPrintForm(HINSTANCE, PR_FORM_REG_INFO* form) override {
        return PrintedForms::Register(*form);
    }
    void EnablePrintCommands(HINSTANCE, uint16_t) override {}
    void CustomPrinterSetup(HINSTANCE, uint16_t kind, uint32_t, HGLOBAL setup) override {
        Util::IMemoryManager& memory = *Util::GetMemoryManager();
        PrintedForms::Keep(PrintFormKind(kind), *static_cast<const PrinterSetup*>(memory.LockHandle(setup)));
        memory.UnlockHandle(setup);
    }

    uint16_t SetupCheckPrintJob(HINSTANCE, uint16_t, NAMED_FORM_INFO*) override { return kNoJob; }
    int32_t PrintCheckJob(HINSTANCE, uint16_t, uint8_t, JOB_REPORT*) override { return 0; }

    uint8_t PrintSlipRow(HINSTANCE, uint16_t, void*) override { return 0; }
    void SetBillSlipPrintState(HINSTANCE, uint16_t, uint32_t) override {}
    void NotifyCustomPrintJobEnded(HINSTANCE, uint16_t) override {}
    void GetPrintItemText(HINSTANCE, DateType32 date, char* text, int32_t size) override {
        Util::CopyText(text, size_t(size), DateToString(date));
    }

    int32_t DepositSlipAmountOption(HINSTANCE) override {
        return KillSwitchHelper::IsFeatureEnabled("DEPOSIT_SLIP", "CountCash");
    }
    int32_t DepositSlipUseAlternateRows(HINSTANCE) override {
        return KillSwitchHelper::IsFeatureEnabled("DEPOSIT_SLIP", "MergeChecks");
    }

    int32_t InitPDFDriver(void*, uint32_t) override {
        PdfOutput::Begin();
        return 1;
    }
    void ReleasePDFDriver() override { PdfOutput::End(); }
    void SetPDFOutputPath(const char* path) override { PdfOutput::SetPath(path); }
    int16_t GetInvoicePDFFilePath(char* folder, char* file) override {
        constexpr size_t kFolderSize = 1040, kFileSize = 260;
        const std::string& path = PdfOutput::GetLastFile();
        const size_t name = path.rfind('/') + 1;
        Util::CopyText(folder, kFolderSize, path.substr(0, name).c_str());
        Util::CopyText(file, kFileSize, path.c_str() + name);
        return !path.empty();
    }
};

const Companion<PageOutput_FunctionsInterface, PageOutput> kRegistered(kPageOutputFactory);

}  // namespace
