// The window in which the user looks an e-mail through before it goes out.

#include <algorithm>

#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/addonfunctions/mailmessage.h"

namespace {

// The numbers of the fields have to agree with the layout, as Run binds each field by its number.
constexpr int16_t kLayout = 5214, kTo = 1, kCc = 2, kBcc = 3, kFrom = 4, kSubject = 5, kBody = 6;
enum ObjectId : int16_t { kAttachments = 7, kOpen = 101 };
constexpr int32_t kAboutOutBox = 9100;  // message that is told once

// Works on copies of the letter's texts and writes them back when the user sends, so Cancel leaves
// the message as it was. The attachments are not copied: the table reads them from the message,
// which has to outlive the window.
class MailWindow : SmallWindow<MailWindow> {
    friend class SmallWindow<MailWindow>;

  public:
    explicit MailWindow(CMailMessage& message) : m_message(message) {
        const MailFile& mail = message.GetMail();
        m_to = mail.to.c_str();
        m_cc = mail.cc.c_str();
        m_bcc = mail.bcc.c_str();
        m_from = mail.from.c_str();
        m_subject = mail.subject.c_str();
        m_body = mail.body.c_str();
    }

    // The fields are bound to the addresses of the members, so this object must not move or go
    // away while the window is open.
    void Run() {
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kTo, kFieldString, &m_to},
                       {kCc, kFieldString, &m_cc},
                       {kBcc, kFieldString, &m_bcc},
                       {kFrom, kFieldString, &m_from},
                       {kSubject, kFieldString, &m_subject},
                       {kBody, kFieldString, &m_body},
                       {kAttachments, FieldEntry::Table(0, &RowsProcedure)}});
    }

  private:
    struct Row {
        Util::TString name, size;
    };

    // A field that doesn't validate stops it before anything reaches the message. After a failed
    // send the message keeps the edited texts and the window stays open, so the user can correct
    // an address and try again.
    bool Send(FormWinTag* window) {
        if (!FormWinValidateCurObj(window)) return false;
        m_message.SetTOAddress(m_to);
        m_message.SetCCAddresses(m_cc);
        m_message.SetBccAddresses(m_bcc);
        m_message.SetFromAddress(m_from);
        m_message.SetSubjectLine(m_subject);
        m_message.SetCoverLetter(m_body);
        const HRESULT result = m_message.Send();
        if (FAILED(result)) TellWhyNotSent(result);
        return SUCCEEDED(result);
    }

    // Only Cancel says that the letter may go; Escape and the close box are soon hit by mistake.
    bool MayClose(FormWinTag* window) const {
        constexpr int16_t kTitle = 60, kText = 61;
        // Unchanged text closes without a question. The check of the current field comes first, so
        // the question isn't asked over a field that is refused.
        return FormWinValidateCurObj(window) &&
               (!m_isChanged || MessageContextContainer(__FILE__, __LINE__, __func__)
                                    .YesNoMsgO(GetKXWinInstance(), kTextsMail, kTitle, kText, false));
    }

    void OpenAttachment(FormWinTag* window) const {
        const std::vector<COutgoingMessage::File>& files = m_message.GetFiles();
        // The chosen row may lie past the end, so it is held to the last file: of three files, row
        // 5 opens the one at index 2. The test for an empty list has to come first, or size() - 1
        // would wrap round.
        if (!files.empty()) ShowFile(files[std::min(ChosenRow(window, kAttachments), files.size() - 1)].path);
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event == kFormDataChanged) m_isChanged = true;
        // The event wants the reverse of MayClose: nonzero keeps the window open.
        if (event == kFormCloseBox) return !MayClose(window);
        if (event != kFormObjClick) return 0;
        if (object == kOpen) OpenAttachment(window);
        // Open, and an OK whose send failed, count as handled and keep the window. A successful OK
        // and Cancel take the default course, Cancel without the question in MayClose.
        const bool staysOpen = object == kOpen || (object == kObjOk && !Send(window));
        return staysOpen ? kClickHandled : kClickDefault;
    }

    static std::vector<TableField> Columns() {
        return {{kFieldString, &CellAt<&Row::name>}, {kFieldString, &CellAt<&Row::size>}};
    }
    size_t RowCount() const { return m_message.GetFiles().size(); }
    Row RowAt(size_t index) const {
        constexpr uintmax_t kKilo = 1000;
        const COutgoingMessage::File& file = m_message.GetFiles()[index];
        std::error_code error;
        Row row{file.name.c_str(), {}};
        // Rounds up, so a file of 1 byte shows 1 KB and one of 2500 bytes 3 KB. With the error
        // code file_size doesn't throw: it returns the largest value, which wraps to 998 here and
        // shows as 0 KB.
        row.size.Format("%d KB", int((std::filesystem::file_size(file.path, error) + kKilo - 1) / kKilo));
        return row;
    }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t, int64_t) {
        switch (message) {
            case kTableIsEditable:
                return 1;
            case kTableOpenRow:
                // Opening a row takes the same way as the Open button, so the window has to be
                // found from the table.
                OpenAttachment(FormWinGetHandleFromTable(table));
                return 1;
            default:
                return 0;
        }
    }

    CMailMessage& m_message;
    Util::TString m_to, m_cc, m_bcc, m_from, m_subject, m_body;
    bool m_isChanged = false;
};

}  // namespace

// WasSent is read right after Run, which therefore has to return when the window is gone. Giving
// up after failed tries also counts as cancelled; the window has told of those failures already.
HRESULT CMailMessage::EditAndSend() {
    MailWindow(*this).Run();
    if (!WasSent()) return kCancelled;
    OneTimeMessage(GetKXWinInstance(), kAboutOutBox, nullptr, nullptr, nullptr);
    return kOk;
}
