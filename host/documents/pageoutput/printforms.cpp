/*
 * Keeps the registered kinds of forms and the one callback through which printer records are read
 * and written. Start has to come before Register; Stop drops the callback and the kinds together,
 * so a registered kind implies a callback.
 */
#include "host/documents/pageoutput/printforms.h"

#include <algorithm>
#include <map>

#include "host/books/storesettings/printalignment.h"
#include "host/screen/listwindows/aligning.h"

namespace {

PrintCallback g_ask = nullptr;

std::map<uint16_t, PR_FORM_REG_INFO>& Forms() {
    static std::map<uint16_t, PR_FORM_REG_INFO> forms;
    return forms;
}

void AskAboutRecord(PrintQuestion question, PrintFormKind kind, const PrinterSetup* buffer) {
    // The size goes above the kind's 16 bits: a record of 134 bytes for checks gives 134 * 65536 +
    // 1 = 8781825.
    if (Forms().contains(kind)) g_ask(0, question, kind | int64_t(sizeof *buffer) << 16, int64_t(buffer));
}

}  // namespace

void PrintedForms::Start(PrintCallback callback) {
    g_ask = callback;
}

void PrintedForms::Stop() {
    g_ask = nullptr;
    Forms().clear();
}

bool PrintedForms::Register(const PR_FORM_REG_INFO& form) {
    if (g_ask) Forms()[form.kind] = form;
    return g_ask != nullptr;
}

Util::TString PrintedForms::NameOf(PrintFormKind kind) {
    // Looking up with [] alone would add the kind, and it would then count as registered.
    return Forms().contains(kind) ? Forms()[kind].name : Util::TString();
}

PrinterSetup PrintedForms::SetupOf(PrintFormKind kind) {
    PrinterSetup setup;
    AskAboutRecord(kPrintReadRecord, kind, &setup);
    setup.printer[sizeof setup.printer - 1] = setup.port[sizeof setup.port - 1] = 0;
    return setup;
}

void PrintedForms::Keep(PrintFormKind kind, const PrinterSetup& setup) {
    AskAboutRecord(kPrintWriteRecord, kind, &setup);
}

void PrintedForms::Align(PrintFormKind kind) {
    const bool hasTemplates = std::ranges::count(kPrintKindsOfTemplates, kind) > 0;
    if (hasTemplates && g_ask) {
        g_ask(0, kPrintAlign, kind, 0);
    } else {
        AlignPrintedForms(kind, nullptr);
    }
}
