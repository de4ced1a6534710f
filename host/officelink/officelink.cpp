/*
 * Writes the letter for an invoice as a text file into the out box, and passes a transaction's
 * address on to envelope printing. The object registers itself under kOfficeLinkFactory when the
 * program starts. Both methods return nothing, so a message on the screen is the only word of a
 * failure.
 */
#include "host/addonfunctions/mailmessage.h"
#include "host/apphost/companions.h"
#include "host/commonkit/datetype.h"
#include "host/mailclientlink/outbox.h"
#include "host/officelink/officelink_functionsinterface.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/messages.h"
#include "host/settingsstore/prefs.h"
#include "host/templatedesigns/formprinting.h"

namespace {

// The words of the e-mail that would carry the invoice, below the two addresses and today's date.
std::string LetterWith(const CTransaction& invoice, const CMailMessage& message) {
    const PrefsTag& company = *PrefGetPrefHandle();
    const Util::TString head = company.GetCompanyName() + "\n" + company.GetCompanyAddress() + "\n\n" +
                               DateToString(GetSystemDate()) + "\n\n" + invoice.GetAddress() + "\n\n";
    return head.c_str() + message.GetMail().body;
}

struct OfficeLink : OfficeLink_FunctionsInterface {
    void PrintInvoiceLetters(CTransaction* invoice) override {
        constexpr int32_t kWritten = 9027, kNotWritten = 9028;
        // Create may give no message; the path then stays empty, just as when Put writes no file,
        // and both cases end in the same warning.
        const std::unique_ptr<CMailMessage> message(CMailMessage::Create(invoice));
        std::filesystem::path file;
        if (message) {
            file = OutBox::Put(std::string("Letter for Invoice ") + invoice->GetDocNum(), ".txt",
                               LetterWith(*invoice, *message));
        }
        if (file.empty()) {
            KXWarnMsgO(0, KX_HERE, kNotWritten, false, OutBox::Folder().c_str());
        } else {
            KXInfoMsgO(0, KX_HERE, kWritten, false, file.c_str());
        }
    }

    void PrintEnvelope(CTransaction* transaction) override {
        constexpr int32_t kNoAddress = 9029;
        const Util::TString address = transaction->GetAddress();
        // An address of nothing but blanks and line breaks counts as none, and so does an empty
        // one: find_first_not_of answers npos for both.
        if (std::string_view(address.c_str()).find_first_not_of(" \n") == std::string_view::npos) {
            KXWarnMsgO(0, KX_HERE, kNoAddress);
        } else {
            ::PrintEnvelope(address.c_str());
        }
    }
};

const Companion<OfficeLink_FunctionsInterface, OfficeLink> kRegistered(kOfficeLinkFactory);

}  // namespace
