/*
 * Links the program to the print library. A static initialiser hands over the functions that start
 * and end the module; starting it sets up the library, registers the kinds of forms and then adds
 * the print commands. From then on the library calls back with events, and the answers come from
 * the user's stored records, the settings folder, the help command and the aligning window. One
 * flag keeps starting and ending in step, so that the library is ended only after it was started.
 */
#include "src/printing/printmodule.h"

#include <algorithm>
#include <cstring>

#include "host/books/commonkit/errors.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/listwindows/aligning.h"
#include "src/framework/module.h"
#include "src/framework/pageoutput.h"
#include "src/payables/bpaystub.h"
#include "src/printing/invoicelikeforms.h"
#include "src/printing/kxprint.h"
#include "src/printing/reorderchecks.h"

namespace {

// --- Commands ---

template <TViewType view>
int32_t PrintForms(const CArguments&, const KXCommandMap*) {
    PrintInvoiceLikeForms(nullptr, view);
    return kOk;
}

// Forms may also be printed while a dialog is open.
class KXPrintInvoiceFormsMenuCommand : public KXGenericCommand {
  public:
    using KXGenericCommand::KXGenericCommand;
    bool IsExecutableFromModalState(const CArguments&, const KXCommandMap*) const override { return true; }
};

// The print function is a template argument, not a captured value, because CommandRow holds plain
// function pointers. Each instantiation is a function of its own that fits there.
template <void (*print)(const CAccnt&)>
int32_t PrintFromUsualAccount(const CArguments&, const KXCommandMap*) {
    print(CAccnt());
    return kOk;
}

int32_t SetReminder(const CArguments& arguments, const KXCommandMap*) {
    int32_t account = 0;
    arguments.GetInt("acctRecNum", account);
    Util::TString trigger;
    arguments.GetString("trigger", trigger);
    // The reminder's own offer sends trigger=auto, so the user is asked first. The command behind
    // "Change Reminder" sends no trigger and goes straight to the window.
    SetCheckReorderReminder(CAccnt(account), trigger == "auto");
    return kOk;
}

int32_t Order(const CArguments&, const KXCommandMap*) {
    OrderChecks();
    return kOk;
}

using CommandRow = std::pair<const char*, int32_t (*)(const CArguments&, const KXCommandMap*)>;

constexpr CommandRow kCommandsOfForms[] = {
    {"print_invoices", &PrintForms<TVIEW_INVOICE>},
    {"print_credit_memos", &PrintForms<TVIEW_CREDMEMO>},
    {"print_sales_receipts", &PrintForms<TVIEW_CASHSALE>},
    {"print_purchase_orders", &PrintForms<TVIEW_PURCHORD>},
    {"print_sales_orders", &PrintForms<TVIEW_SALESORDER>},
    {"print_build_assemblies", &PrintForms<TVIEW_BUILDASSEMBLY>},
};

// Handlers are looked up by these names, which other code also runs as text: WarnReorderChecks
// runs SetCheckReorderReminder and WENDAXCheckReorderWarn. Renaming one here means changing it
// there too.
constexpr CommandRow kCommands[] = {
    {"select_checks_toprint", &PrintFromUsualAccount<&PrintChecks>},
    {"bill_payment_stubs", &PrintFromUsualAccount<&OpenPrintBillPmtStubs>},
    {"SetCheckReorderReminder", &SetReminder},
    {"WENDAXOrderChecks", &Order},
    {"WENDAXOrderChecksWriteCheck", &Order},
    {"WENDAXOrderChecksBillPayment", &Order},
    {"WENDAXOrderChecksSalesTax", &Order},
    {"WENDAXOrderChecksPaycheck", &Order},
    {"WENDAXOrderChecksLiability", &Order},
    {"WENDAXCheckReorderWarn", &Order},
};

void StartWithCommands() {
    // The library is started before the commands that print through it are added.
    PrintInitMod();
    for (const auto& [name, handler] : kCommandsOfForms)
        KXCommands.Add(new KXPrintInvoiceFormsMenuCommand(GetTabrixInstance(), name, handler));
    for (const auto& [name, handler] : kCommands)
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), name, handler));
}

const FormsInitialiser kInitialiser(FormsInitialiser::kPrint, &StartWithCommands, &PrintTermMod);

// --- The kinds of forms ---

constexpr uint16_t kNoTemplate = PR_FORM_REG_INFO::kNoTemplate;
// In the row {2, 1, 6}, form kind 2 has template number 1 and takes its name from string 6 of the
// list. kNoTemplate stands where a kind has no template number.
struct FormRow {
    uint16_t kind, templateNumber;
    int16_t name;  // in list 14410
};
constexpr FormRow kForms[] = {
    {1, kNoTemplate, 1},
    {4, kNoTemplate, 2},
    {15, kNoTemplate, 3},
    {2, 1, 6},
    {14, 6, 7},
    {13, 8, 10},
    {3, kNoTemplate, 8},
    {30, kNoTemplate, 24},
    {31, kNoTemplate, 25},
    {18, 13, 11},
    {23, kNoTemplate, 15},
    {17, 11, 9},
    {16, kNoTemplate, 4},
    {5, kNoTemplate, 5},
    {22, 19, 14},
    {20, 15, 12},
    {25, 21, 17},
    {27, 23, 19},
    {28, 24, 20},
};

bool Register(const FormRow& row) {
    constexpr int16_t kNames = 14410;
    PR_FORM_REG_INFO form{row.kind, row.templateNumber, Util::TString(GetTabrixInstance(), kNames, row.name)};
    return PageOutputRegisterPrintForm(GetKXWinInstance(), &form);
}

// True from the library's start until its end. PrintTermMod relies on it to do nothing when there
// is nothing to end.
bool g_isStarted = false;

// --- The library's stored records: each user's own, in the company file, two letters a byte ---

std::string NameOfRecord(int64_t request) {
    // A request packs two numbers: the low 16 bits name the record, the next 16 give the size of
    // the buffer. So 0x00200005 means "PrintRecord.5" and 32 bytes.
    return "PrintRecord." + std::to_string(uint16_t(request));
}

std::string StoredRecord(int64_t request) {
    Util::TString letters;
    DBPreferences::GetUserDBPreference(NameOfRecord(request).c_str(), letters);
    std::string bytes;
    // Each pair of letters from 'a' to 'p' gives one byte, high half first: "db" is 3 and 1, thus
    // 0x31. A single letter left at the end is ignored. With no letters the result is empty, which
    // the callback reports as no record.
    for (const char* at = letters.c_str(); at[0] && at[1]; at += 2)
        bytes += char((at[0] - 'a') << 4 | (at[1] - 'a'));
    return bytes;
}

size_t SizeOfBuffer(int64_t request) {
    return uint16_t(request >> 16);
}

size_t ReadRecord(int64_t request, char* buffer) {
    // Copies no more than the buffer holds and returns the number of bytes copied. No terminator
    // is added, and the rest of the buffer stays as it was.
    return StoredRecord(request).copy(buffer, SizeOfBuffer(request));
}

bool WriteRecord(int64_t request, const char* buffer) {
    std::string letters;
    // The view has an explicit length, so zero bytes inside the record are kept; each becomes
    // "aa", which doesn't end the stored text early. Reading as uint8_t keeps bytes above 127
    // positive, as the division needs: 0x31 gives 3 and 1, thus "db".
    for (const uint8_t byte : std::string_view(buffer, SizeOfBuffer(request)))
        letters += {char('a' + byte / 16), char('a' + byte % 16)};
    return DBPreferences::SetUserDBPreference(NameOfRecord(request).c_str(), letters.c_str()).Succeeded();
}

void ShowHelp(const Util::TString& topic) {
    Util::TString command;
    command.Format("kxw:kxhelp?action=show&hapid=%s&scope=topic&mode=default", topic.c_str());
    ExecuteCommand(command.c_str());
}

// Purchase orders are registered as 17, but may be asked about as 6.
int32_t TemplateTypeOf(uint16_t formKind) {
    constexpr std::pair<uint16_t, int32_t> kTypes[] = {{2, 0},  {14, 1}, {13, 2}, {6, 3},  {17, 3}, {3, 4},
                                                       {11, 5}, {22, 6}, {25, 7}, {30, 8}, {31, 9}};
    constexpr int32_t kNoSuchKind = 1881;
    const auto* found = std::ranges::find(kTypes, formKind, &std::pair<uint16_t, int32_t>::first);
    if (found != std::end(kTypes)) return found->second;
    // An unknown kind is reported and then treated as type 0, the same as form kind 2.
    ErrorHandler(kNoSuchKind, KX_HERE, 10000, 0, 1, 1);
    return 0;
}

}  // namespace

void PrintInitMod() {
    // Ends a running module first, so calling this again restarts the library instead of starting
    // it twice.
    PrintTermMod();
    PageOutputInitPrintModule(GetKXWinInstance(), &PageOutputCallbackProc);
    // Set before the forms are registered: if one is refused, the rest are left out, but the
    // library still counts as started and will be ended.
    g_isStarted = true;
    for (const FormRow& row : kForms) {
        if (!Register(row)) break;
    }
}

bool PrintInitModIfNeeded() {
    if (g_isStarted) return false;
    PrintInitMod();
    return true;
}

void PrintTermMod() {
    // The flag is cleared before the library is ended, so a second call does nothing.
    if (std::exchange(g_isStarted, false)) PageOutputTermPrintModule(GetKXWinInstance());
}

void CustomPrinterSetup(PrintFormKind kind, const char* printer, const char* port, uint16_t tray,
                        uint8_t first, uint8_t second, uint8_t third) {
    constexpr uint32_t kCustomSetup = 13;
    Util::IMemoryManager& memory = *Util::GetMemoryManager();
    const HGLOBAL block = memory.AllocateHandle(sizeof(PrinterSetup));
    if (!block) return;
    // The setup lives in a block of global memory, since the library takes a handle. The pointer
    // is valid only until the block is unlocked, so all the fields are filled before that.
    auto* setup = new (memory.LockHandle(block)) PrinterSetup{"", "", tray, {first, second, third}};
    Util::CopyText(setup->printer, sizeof setup->printer, printer);
    Util::CopyText(setup->port, sizeof setup->port, port);
    memory.UnlockHandle(block);
    PageOutputCustomPrinterSetup(GetKXWinInstance(), kind, kCustomSetup, block);
    // The block is freed here, after the library's call has returned.
    memory.FreeHandle(block);
}

// Pages come to the library ready to be drawn, so it never asks for a form's layout.
int64_t PageOutputCallbackProc(uint64_t, uint16_t event, int64_t first, int64_t second) {
    // What `first` and `second` mean depends on the event. For records they are the packed request
    // and the buffer; for folders, the buffer and its size; for aligning, the form kind and a
    // window. Events that aren't known get 0.
    switch (event) {
        case kPrintReadRecord:
            return int64_t(ReadRecord(first, reinterpret_cast<char*>(second)));
        case kPrintWriteRecord:
            return WriteRecord(first, reinterpret_cast<const char*>(second));
        case kPrintHasRecord:
            return !StoredRecord(first).empty();
        case kPrintShowHelp:
            ShowHelp(*reinterpret_cast<const Util::TString*>(first));
            return 0;
        case kPrintBaseFolder:
        case kPrintSettingsFolder:
            Util::CopyText(reinterpret_cast<char*>(first), uint16_t(second), UserSettingsFolder().c_str());
            return 0;
        case kPrintAlign:
            ELStyleAlign(TemplateTypeOf(uint16_t(first)), reinterpret_cast<HWND>(second));
            return 0;
        default:
            return 0;
    }
}
