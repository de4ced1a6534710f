/*
 * Carries out the commands for sending forms by mail: the out box, one message about several
 * transactions, a message without preview, reminders to many customers, and web pages with
 * options. AddCommands registers the functions in kCommands, and each gets its input as named
 * arguments. Opening the out box and sending reminders first go through AskForms, which notifies
 * the open forms; one of them may call Refuse before the notification returns, and the command
 * then ends quietly. Reminders take their wording from a library and leave together in one batch.
 */
#include "src/styleforms/batchsending.h"

#include <charconv>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/services/addonfunctions/messagebatchuploader.h"
#include "host/services/addonfunctions/notepad.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/addonfunctions/outboxview.h"
#include "src/framework/module.h"

namespace {

// --- The out box ---

bool s_isRefused = false;

void TellForms(int32_t phase) {
    CNotifyDataSendBatch data;
    data.phase = phase;
    CNotify<CNotifyDataSendBatch>::NotifyAll(&data);
}

// Who has just written to his vendors must not send the waiting invoices along.
TViewBitset KindsOfBatch(const CArguments& arguments) {
    constexpr int32_t kStatements = 1, kPayStubs = 2, kBillPayments = 3;
    // One batch may stand for several views: bill payments, 3, cover both those by card and those
    // by check.
    constexpr std::pair<int32_t, TViewType> kKinds[] = {{kStatements, TVIEW_STMTCHG},
                                                        {kPayStubs, TVIEW_PAYCHECK},
                                                        {kBillPayments, TVIEW_BILLCCARD},
                                                        {kBillPayments, TVIEW_BILLCHECK}};
    int32_t wanted = 0;
    arguments.GetInt("batchSendViewType", wanted);
    TViewBitset kinds;
    for (const auto& [batch, view] : kKinds) {
        if (batch == wanted) kinds.Add(view);
    }
    // A missing or unknown batch type matches no row, and the out box then shows every kind.
    return kinds.IsEmpty() ? TViewBitset(TVIEW_ANY) : kinds;
}

int32_t OpenOutBox(const CArguments& arguments, const KXCommandMap*) {
    constexpr int32_t kOpened = 1;
    if (!BatchSending::AskForms()) return kOk;
    // The kinds are worked out now and captured by value, because the arguments belong to the
    // command and the posted work runs later. The forms hear that the box is open only after Show.
    MessageLoop::Post([kinds = KindsOfBatch(arguments)] {
        CMessageOutBoxView::Show(kinds);
        TellForms(kOpened);
    });
    return kOk;
}

// --- Several transactions in one message ---

int32_t OccasionOf(const CArguments& arguments) {
    Util::TString type;
    arguments.GetString("type", type);
    if (type == "O") return CMailMessage::kOverdue;
    // Everything but "O" and "A", a missing type included, means no occasion.
    return type == "A" ? CMailMessage::kAlmostDue : CMailMessage::kNoOccasion;
}

std::vector<uint32_t> RecordNumbers(const Util::TString& text, const char* parting) {
    std::vector<Util::TString> parts;
    std::vector<uint32_t> numbers;
    text.Tokenize(parting, parts);
    // With a blank as parting, "1041 1042" gives 1041 and 1042. Reading stops at the first
    // character that is no digit, and a part without digits gives 0.
    for (const Util::TString& part : parts) numbers.push_back(uint32_t(std::strtoul(part, nullptr, 10)));
    return numbers;
}

void AddPaymentLinks(CMailMessage& message, const std::vector<uint32_t>& transactions) {
    // Never used by name: it counts by its lifetime, from before the first link until the function
    // returns.
    const BatchTxnMode mode;
    for (uint32_t transaction : transactions) message.AddStavnetLinkToCoverLetter(transaction);
}

int32_t WriteAboutSeveral(const CArguments& arguments, const KXCommandMap*) {
    Util::TString transactions;
    arguments.GetString("recnum", transactions);
    const std::vector<uint32_t> recNums = RecordNumbers(transactions, " ");
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create(recNums, OccasionOf(arguments)));
    // Without a message there is nothing to edit, and the command still counts as handled.
    if (!message) return kOk;
    AddPaymentLinks(*message, recNums);
    message->EditAndSend();
    return kOk;
}

int32_t SendSilently(const CArguments& arguments, const KXCommandMap*) {
    Util::TString to, from, subject, content;
    arguments.GetString("toaddress", to);
    arguments.GetString("fromaddress", from);
    arguments.GetString("subject", subject);
    arguments.GetString("content", content);
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create());
    const HRESULT result = message->SendWithoutPreview(to, from, subject, content);
    // The user learns of a failure here; the command itself reports kOk either way.
    if (FAILED(result)) TellWhyNotSent(result);
    return kOk;
}

// --- Reminders to many customers ---

struct ReminderTexts {
    Util::TString from, cc, bcc, overdueSubject, overdueText, almostDueSubject, almostDueText;
};

// The window for reminders has them, in the bridge library. False: not all of them can be had.
bool FetchTexts(ReminderTexts& texts) {
    // Each row pairs an entry of the library with the member that takes its text, so a further
    // text needs a member and a row.
    constexpr struct {
        const char* entry;
        Util::TString ReminderTexts::*text;
    } kEntries[] = {{"GetFromEmail", &ReminderTexts::from},
                    {"GetCCEmail", &ReminderTexts::cc},
                    {"GetBCCEmail", &ReminderTexts::bcc},
                    {"GetOverdueSub", &ReminderTexts::overdueSubject},
                    {"GetOverdueText", &ReminderTexts::overdueText},
                    {"GetAlmostDueSub", &ReminderTexts::almostDueSubject},
                    {"GetAlmostDueText", &ReminderTexts::almostDueText}};
    HMODULE library = LoadLibraryA("ManagedExtensions.dll");
    if (!library) return false;
    bool hasAll = true;
    for (const auto& row : kEntries) {
        auto fetch = reinterpret_cast<char* (*)()>(GetProcAddress(library, row.entry));
        char* text = fetch ? fetch() : nullptr;
        // The text is copied before it is freed; the library allocates it and leaves it to the
        // caller. An entry that returns null gives an empty text, which is no failure.
        texts.*row.text = text ? text : "";
        std::free(text);
        // Only an entry that does not exist makes the result false. The loop still goes on to the
        // other texts.
        hasAll = hasAll && fetch;
    }
    FreeLibrary(library);
    return hasAll;
}

struct Reminder {
    // 0 if the reminder was asked for without naming a customer.
    int32_t customer;
    std::vector<uint32_t> transactions;
};

// Each argument names a customer and lists his transactions; one that is called "recnum" replaces all lists.
// False: one of them names nobody.
bool ReadReminders(const CArguments& arguments, std::vector<Reminder>& reminders) {
    Util::TString name, value, forAll;
    const bool isForAll = arguments.GetString("recnum", forAll);
    for (int32_t i = 0; arguments.GetArgument(i, name, value); ++i) {
        // These two are not customers and would fail the test below.
        if (name == "type" || name == "recnum") continue;
        int32_t customer = 0;
        if (!BatchSending::IsCustomer(name, customer)) return false;
        // An argument "17" with "1041;1042" gives customer 17 two transactions. If "recnum" is
        // there with "1050", he gets 1050 alone, whatever his own list says.
        reminders.push_back({customer, RecordNumbers(isForAll ? forAll : value, ";")});
    }
    // Transactions without any customer still make one reminder, under customer 0.
    if (reminders.empty() && isForAll) reminders.push_back({0, RecordNumbers(forAll, ";")});
    return true;
}

// Only a reminder about one invoice has its link for paying online.
std::unique_ptr<CMailMessage> Write(const std::vector<uint32_t>& transactions, int32_t occasion,
                                    const ReminderTexts& texts) {
    std::unique_ptr<CMailMessage> message(CMailMessage::Create(transactions, occasion));
    if (!message) return nullptr;
    const bool isOverdue = occasion == CMailMessage::kOverdue;
    message->SetFromAddress(texts.from);
    message->SetCCAddresses(texts.cc);
    message->SetBccAddresses(texts.bcc);
    message->SetSubjectLine(isOverdue ? texts.overdueSubject : texts.almostDueSubject);
    message->SetCoverLetter(message->GetSalutation() + (isOverdue ? texts.overdueText : texts.almostDueText));
    // The link is added to the cover letter, so it has to follow SetCoverLetter.
    if (transactions.size() == 1) message->AddStavnetLinkToCoverLetter(transactions[0]);
    return message;
}

int32_t RemindAll(const CArguments& arguments, const KXCommandMap*) {
    constexpr int32_t kTechniqueOneEach = 2;
    if (!BatchSending::AskForms()) return kOk;
    const int32_t occasion = OccasionOf(arguments);
    if (occasion == CMailMessage::kNoOccasion) KX_LOG(4, 5)("wrong type: $s");
    ReminderTexts texts;
    // Texts and arguments are complete before the first message is written, so a bad argument ends
    // the command with nothing in the batch.
    if (!FetchTexts(texts)) return kErrFailure;

    std::vector<Reminder> reminders;
    if (!ReadReminders(arguments, reminders)) return kErrBadArgument;

    // Must live until BatchSend has returned, as it spans both writing and sending.
    const BatchTxnMode mode;
    CMessageBatchUploader batch;
    for (const Reminder& reminder : reminders) {
        if (reminder.transactions.empty()) continue;
        std::vector<std::vector<uint32_t>> messages{reminder.transactions};
        // By default one message covers all of a customer's transactions. With this technique
        // three invoices become three messages, and only the first carries the note.
        if (GetEMailingTechnique(false) == kTechniqueOneEach) {
            messages.clear();
            for (uint32_t transaction : reminder.transactions) messages.push_back({transaction});
        }
        for (size_t i = 0; i < messages.size(); ++i) {
            std::unique_ptr<CMailMessage> message = Write(messages[i], occasion, texts);
            // One message that cannot be written ends the command before BatchSend is reached.
            if (!message) return kErrFailure;
            // One note for each customer.
            auto note = [customer = reminder.customer] { NoteReminder(customer); };
            batch.AddToSendMessage(std::move(message), i == 0 ? note : std::function<void()>());
        }
    }
    return batch.BatchSend();
}

// --- The maker's pages about sending ---

int32_t ShowPage(const Util::TString& address) {
    constexpr int16_t kFeature = 114, kActionOpen = 0;
    // Without the permission no page opens, and the command still counts as handled.
    if (!FeaturePermissionAvailable(kFeature, kActionOpen, true)) return kOk;
    CArguments page;
    page.PutString("url", address);
    ExecuteCommand(CCommandAndArgs("kxw:kxbrowser", page));
    return kOk;
}

// Empty: none is set up.
Util::TString OptionsPage(const CArguments& arguments, const Util::TString& part) {
    Util::TString source;
    arguments.GetString("src", source);
    const Util::TString address = ACE::ACEAccess::GetURLAddress("KXBS.QUORELOptionsURL");
    // An empty address is returned bare, without the part and the source, so that HasOptionsPages
    // can tell from it that no page is set up.
    return address.IsEmpty() ? address : address + part + "?src=" + source;
}

int32_t ShowOptions(const CArguments& arguments, const KXCommandMap*) {
    return ShowPage(OptionsPage(arguments, ""));
}
int32_t ShowAccountActivity(const CArguments& arguments, const KXCommandMap*) {
    constexpr int16_t kTexts = 14419, kActivityPage = 115;
    return ShowPage(OptionsPage(arguments, HostText(kTexts, kActivityPage)));
}
int32_t ShowFaxOptions(const CArguments&, const KXCommandMap*) {
    constexpr int16_t kFeature = 1012;
    // The fax page needs this approval in addition to the permission that ShowPage asks for.
    if (!ApproveLaunchFeature(kFeature).ApproveAll().Succeeded()) return kErrFailure;
    return ShowPage(ACE::ACEAccess::GetURLAddress("KXBS.FaxOptionsURL"));
}

// The only list of commands: AddCommands walks through it, so a new command needs just its
// function and a row here.
constexpr struct {
    const char* name;
    int32_t (*run)(const CArguments& arguments, const KXCommandMap* map);
} kCommands[] = {
    {"batch_send_forms", &OpenOutBox},
    {"batch_send_forms_payme", &WriteAboutSeveral},
    {"batch_send_forms_silent", &SendSilently},
    {"sendemail_toall_payme", &RemindAll},
    {"moneybar_sendconsolidatedemail", &BatchSending::SendFromIncomeTracker},
    {"send_forms_options", &ShowOptions},
    {"send_forms_account_activity", &ShowAccountActivity},
    {"fax_options", &ShowFaxOptions},
};

}  // namespace

bool BatchSending::AskForms() {
    constexpr int32_t kAboutToOpen = 0;
    // Cleared before asking, or a refusal from last time would still hold. There is one flag for
    // the program, and the answer is read as soon as the forms have been told.
    s_isRefused = false;
    TellForms(kAboutToOpen);
    return !s_isRefused;
}
void BatchSending::Refuse() {
    s_isRefused = true;
}

bool BatchSending::IsCustomer(const Util::TString& name, int32_t& customer) {
    const char* end = name.c_str() + std::strlen(name);
    const auto [stopped, error] = std::from_chars(name.c_str(), end, customer);
    // The whole text must be a number: "17" gives 17, while "17a", an empty text and a number too
    // large for 32 bits are refused. After false, customer may have been changed all the same, as
    // "17a" leaves 17 in it.
    return error == std::errc() && stopped == end;
}

bool BatchSending::HasOptionsPages() {
    return !OptionsPage(CArguments(), "").IsEmpty();
}

void BatchSending::AddCommands() {
    for (const auto& command : kCommands)
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), command.name, command.run));
}
