/*
 * Provides the commands that send the form of a window, and tells which command resumes what the
 * user was doing after a form was sent again. A command is a plain function on the form, wrapped
 * by StyleFormCommand and registered under its name in AddSendCommands. Except for paper mail, the
 * functions check the spelling first and then call the form's own method for the way of sending.
 * The plain e-mail command may stop before that, so that the user can change the template of an
 * order.
 */
#include "src/styleforms/sendcommands.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "src/framework/module.h"
#include "src/framework/usageevents.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/stylecommands.h"

namespace {

// An order that may be paid in advance should say how much was. True: the user changes its template now.
bool CompletesTemplate(CStyleUI& form) {
    constexpr int32_t kAboutPrepayments = 2673;
    const bool isOrder = form.GetTransaction()->GetTViewType() == TVIEW_SALESORDER;
    if (!isOrder || !SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL")) return false;
    uint8_t prepayments = 0, balanceDue = 0;
    form.SetPrepaymentsPrintData(prepayments, balanceDue);
    // Both fields must be printed for the question to be dropped: with prepayments 1 and
    // balanceDue 0 the user is still asked, unless he was asked before.
    if (OneTimeMessageAsked(kAboutPrepayments) || (prepayments && balanceDue)) return false;
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "CUSTOMIZE_PRINT_OTM", "SO_EMAIL", "");
    if (OneTimeMessage(nullptr, kAboutPrepayments, nullptr, nullptr, nullptr) != kOneTimeYes) return false;
    ExecuteCommandInCurrentContext("kxw:form_customize?flow=AdvancedFooter");
    // EmailNow then returns without sending, so the user has to give the command again when the
    // template is done.
    return true;
}

void EmailNow(CStyleUI& form, const char*) {
    if (CompletesTemplate(form)) return;
    form.AutoSpellCheck();
    form.OnEmailFormNow();
}
void EmailWithFiles(CStyleUI& form, const char*) {
    form.AutoSpellCheck();
    // The form keeps this setting, so it is taken back after sending. Otherwise a later plain
    // e-mail from the same window would carry the attachments too.
    form.SetEmailWithAttachments(true);
    form.OnEmailFormNow();
    form.SetEmailWithAttachments(false);
}
void FaxNow(CStyleUI& form, const char*) {
    form.AutoSpellCheck();
    form.OnFaxFormNow();
}
void PaperMailNow(CStyleUI& form, const char*) {
    form.OnPaperMailFormNow();
}
void SendNow(CStyleUI& form, const char*) {
    const CTransaction& transaction = *form.GetTransaction();
    form.AutoSpellCheck();
    // The customer's preference counts for invoices alone; any other kind of transaction goes by
    // e-mail.
    const bool isOnPaper = transaction.GetTViewType() == TVIEW_INVOICE &&
                           transaction.GetName().GetPreferredSendMethod() == CName::kSendOnPaper;
    isOnPaper ? form.OnPaperMailFormNow() : form.OnEmailFormNow();
}

using EmailFormNowCommand = StyleFormCommand<&EmailNow>;
using EmailFormWithFilesNowCommand = StyleFormCommand<&EmailWithFiles>;
using FaxFormNowCommand = StyleFormCommand<&FaxNow>;
using PaperMailFormNowCommand = StyleFormCommand<&PaperMailNow>;
using SendFormNowCommand = StyleFormCommand<&SendNow>;

}  // namespace

void AddSendCommands(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    commands->Add(new EmailFormNowCommand(module, "email_form_now"));
    commands->Add(new EmailFormWithFilesNowCommand(module, "email_form_with_files"));
    commands->Add(new FaxFormNowCommand(module, "fax_form_now"));
    commands->Add(new PaperMailFormNowCommand(module, "paper_mail_form_now"));
    commands->Add(new SendFormNowCommand(module, "send_form_now"));
}

const char* CommandToGoOn(int32_t navigation, int16_t button) {
    constexpr std::pair<int16_t, const char*> kCommands[] = {
        {kButtonPrevious, "kxw:prev"}, {kButtonNext, "kxw:next"}, {kButtonNew, "kxw:new"}};
    // Tested first, so the button doesn't matter when the window closes. Otherwise kButtonNext,
    // for example, gives "kxw:next", and a button without a row gives an empty text, not null.
    if (navigation == kCloseDestroy) return "kxw:ok";
    auto next = std::ranges::find(kCommands, button, [](const auto& row) { return row.first; });
    return next == std::end(kCommands) ? "" : next->second;
}
