#pragma once
// The kinds of forms that the forms library has registered, the printer that each went to last (checks
// usually have one of their own), and where it lies on its paper. The forms library is asked for that through
// its callback.

#include <string>

#include "host/ground/base/tstring.h"

enum PrintFormKind : uint16_t {
    kFormOfChecks = 1,
    kFormOfLabels = 5,
    kFormOfDepositSummaries = 15,
    kFormOfDepositSlips = 18,
    kFormOfStubs = 20,
    kFormOfEnvelopes = 23,
    kFormOfBills = 27,
    kFormOfItemReceipts = 28,
    kFormOfNoKind = 0xFFFF,
};

struct PR_FORM_REG_INFO {
    static constexpr uint16_t kNoTemplate = 777;
    uint16_t kind = 0, templateNumber = kNoTemplate;
    Util::TString name;
};

struct PrinterSetup {
    char printer[64] = "", port[64] = "";
    uint16_t tray = 0;
    uint8_t options[3] = {};
};

// Of a record, the first value has its number in the low 16 bits and the size of the buffer in the next; the
// second value is the buffer. Of a folder, the first is the buffer and the second its size.
enum PrintQuestion : uint16_t {
    kPrintReadRecord = 2,  // answers the size read
    kPrintWriteRecord = 3,
    kPrintHasRecord = 4,
    kPrintShowHelp = 6,  // the first value is its topic
    kPrintBaseFolder = 8,
    kPrintAlign =
        15,  // the first value is the kind of a form that has templates, the second the parent window
    kPrintSettingsFolder = 18,
};
using PrintCallback = int64_t (*)(uint64_t context, uint16_t event, int64_t v1, int64_t v2);

class PrintedForms {
  public:
    static void Start(PrintCallback callback);
    static void Stop();
    static bool Register(const PR_FORM_REG_INFO& form);  // false: not started

    // Nothing is known or kept of a kind that is not registered.
    static Util::TString NameOf(PrintFormKind kind);
    static PrinterSetup SetupOf(PrintFormKind kind);
    static void Keep(PrintFormKind kind, const PrinterSetup& setup);
    static void Align(PrintFormKind kind);  // the user says how far it is moved on its paper
};
