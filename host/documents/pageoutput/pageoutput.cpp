/*
 * Passes the forms library's calls about printing on to PrintedForms, PdfOutput and the feature
 * switches, and registers itself as a companion under the factory's name. It keeps no state of its
 * own.
 */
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
    uint8_t RegisterPrintForm(HINSTANCE, PR_FORM_REG_INFO* form) override {
        return PrintedForms::Register(*form);
    }
    void EnablePrintCommands(HINSTANCE, uint16_t) override {}
    void CustomPrinterSetup(HINSTANCE, uint16_t kind, uint32_t, HGLOBAL setup) override {
        // The pointer holds only while the handle is locked, so Keep hands the record to the
        // callback before the unlock.
        Util::IMemoryManager& memory = *Util::GetMemoryManager();
        PrintedForms::Keep(PrintFormKind(kind), *static_cast<const PrinterSetup*>(memory.LockHandle(setup)));
        memory.UnlockHandle(setup);
    }

    int32_t DepositSlipAmountOption(HINSTANCE) override {
        return KillSwitchHelper::IsFeatureEnabled("DEPOSIT_SLIP", "CountCash");
    }
    int32_t DepositSlipUseAlternateRows(HINSTANCE) override {
        return KillSwitchHelper::IsFeatureEnabled("DEPOSIT_SLIP", "MergeChecks");
    }

    int16_t GetInvoicePDFFilePath(char* folder, char* file) override {
        constexpr size_t kFolderSize = 1040, kFileSize = 260;
        const std::string& path = PdfOutput::GetLastFile();
        // For "/a/b.pdf" the slash is at 2, so the folder is "/a/" and the file "b.pdf". Without a
        // slash npos + 1 wraps to 0: the folder is empty and everything is the file.
        const size_t name = path.rfind('/') + 1;
        Util::CopyText(folder, kFolderSize, path.substr(0, name).c_str());
        Util::CopyText(file, kFileSize, path.c_str() + name);
        return !path.empty();
    }
};

const Companion<PageOutput_FunctionsInterface, PageOutput> kRegistered(kPageOutputFactory);

}  // namespace
