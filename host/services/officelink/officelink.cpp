/*
 * Writes a letter for an invoice as a rich text file, and prints an envelope for a transaction's
 * address. The letter borrows its subject and body from the e-mail made for the same invoice, puts
 * company, date and customer address above them, and is escaped as a whole before it goes to the
 * out box. The user is told where the file is, or that it wasn't written. The class is reached
 * through its interface, under the registered factory name.
 */
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/ground/baseruntime/companions.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/mailclientlink/outbox.h"
#include "host/services/officelink/officelink_functionsinterface.h"

namespace {

// The words of the e-mail that would carry the invoice, below the two addresses and today's date.
std::string LetterWith(const CTransaction& invoice, const CMailMessage& message) {
    const PrefsTag& company = *PrefGetPrefHandle();
    const Util::TString head = company.GetCompanyName() + "\n" + company.GetCompanyAddress() + "\n\n" +
                               DateToString(GetSystemDate()) + "\n\n" + invoice.GetAddress() + "\n\n";
    return head.c_str() + message.GetMail().body;
}

// Word processors know letters beyond ASCII by number; those of rare scripts become a question mark.
std::string RichTextOf(const std::string& text) {
    std::string rich;
    for (size_t at = 0; at < text.size();) {
        const unsigned char first = text[at++];
        if (first < 0x80) {
            // These three are signs of the format itself; unescaped, a brace in an address would
            // open or close a group.
            if (first == '\\' || first == '{' || first == '}') rich += '\\';
            // A carriage return yields a string of length 0, so "\r\n" gives one paragraph end and
            // not two.
            rich += first == '\n' ? "\\par\n" : std::string(first != '\r', char(first));
            continue;
        }
        char32_t code = first & (first < 0xE0 ? 0x1F : 0x0F);
        for (; at < text.size() && (text[at] & 0xC0) == 0x80; ++at) code = code << 6 | (text[at] & 0x3F);
        rich += first < 0xF0 ? "\\u" + std::to_string(int16_t(code)) + "?" : "?";
    }
    return rich;
}

struct OfficeLink : OfficeLink_FunctionsInterface {
    void PrintInvoiceLetters(CTransaction* invoice) override {
        constexpr int32_t kWritten = 9027, kNotWritten = 9028, kNobody = 40;
        if (invoice->GetName().IsNotValid()) return KXWarnMsgO(0, KX_HERE, kNobody);
        const std::unique_ptr<CMailMessage> message(CMailMessage::Create(invoice));
        std::filesystem::path file;
        if (message) {
            const std::string letter = "{\\rtf1\\ansi{\\fonttbl{\\f0\\fswiss Arial;}}\n\\f0\\fs22 " +
                                       RichTextOf(LetterWith(*invoice, *message)) + "}\n";
            file = OutBox::Put("Letter for " + message->GetMail().subject, ".rtf", letter);
        }
        // Still empty when no message could be made, so that case ends in the same warning as a
        // file that wasn't put.
        if (file.empty()) {
            KXWarnMsgO(0, KX_HERE, kNotWritten, false, OutBox::Folder().c_str());
        } else {
            KXInfoMsgO(0, KX_HERE, kWritten, false, file.c_str());
        }
    }

    void PrintEnvelope(CTransaction* transaction) override {
        constexpr int32_t kNoAddress = 9029;
        const Util::TString address = transaction->GetAddress();
        // An address of nothing but blanks and line breaks counts as none.
        if (std::string_view(address.c_str()).find_first_not_of(" \n") == std::string_view::npos) {
            KXWarnMsgO(0, KX_HERE, kNoAddress);
        } else {
            ::PrintEnvelope(address.c_str());
        }
    }
};

const Companion<OfficeLink_FunctionsInterface, OfficeLink> kRegistered(kOfficeLinkFactory);

}  // namespace
