#include "host/services/addonfunctions/formbyhand.h"

#include <cstring>
#include <fstream>
#include <iterator>
#include <memory>

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/statementmessage.h"
#include "host/services/mailclientlink/extendedmapimsg.h"
#include "host/services/mailclientlink/outbox.h"

namespace {

constexpr int16_t kTo = 1;
enum TextNumber : int16_t { kFax = 30, kMail = 31, kFaxTo = 32, kMailTo = 33, kNowhere = 34 };

}  // namespace

class CFormByHand::Window {
  public:
    explicit Window(CFormByHand& message) : m_message(message) {}

    void Run() {
        constexpr int16_t kLayout = 5215, kNote = 2;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kTo, kFieldString, &m_message.m_to}, {kNote, kFieldString, &m_message.m_note}});
    }

  private:
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        constexpr int16_t kOpen = 101;
        if (event == kFormCreate)
            FormWinSetTitle(window, HostText(kTextsMail, m_message.IsFax() ? kFax : kMail));
        if (event != kFormObjClick) return 0;
        if (object == kOpen) ShowFile(m_message.GetFiles().front().path);
        const bool staysOpen = object == kOpen || (object == kObjOk && !Send(window));
        return staysOpen ? kClickHandled : kClickDefault;
    }

    bool Send(FormWinTag* window) {
        if (!FormWinValidateCurObj(window)) return false;
        if (m_message.m_to.IsEmpty()) {
            FormWinWarnMsg(GetKXWinInstance(), window, kTo, kTextsMail, int32_t(kNowhere));
            return false;
        }
        const HRESULT result = m_message.Send();
        if (FAILED(result)) TellWhyNotSent(result);
        return SUCCEEDED(result);
    }

    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        return static_cast<Window*>(FormWinGetRefCon(window))->Answer(window, event, object);
    }

    CFormByHand& m_message;
};

HRESULT CFormByHand::EditAndSend() {
    Window(*this).Run();
    if (!m_wasSent) return kCancelled;
    constexpr int32_t kAboutNote = 9101;
    OneTimeMessage(GetKXWinInstance(), kAboutNote, nullptr, nullptr, nullptr);
    return kOk;
}

// Without its note nobody knows what to do with the form.
HRESULT CFormByHand::Send() {
    const File& form = GetFiles().front();
    std::ifstream stream(form.path, std::ios::binary);
    const std::string content{std::istreambuf_iterator<char>(stream), {}};
    const std::string way = HostText(kTextsMail, IsFax() ? kFax : kMail).c_str();
    const std::string name = std::filesystem::path(form.name).stem();
    if (!stream) return kErrFailure;
    const std::filesystem::path file = OutBox::Put(way + " " + WithSender(name), ".pdf", content);
    if (file.empty()) return kErrFailure;

    const std::string note = std::string(HostText(kTextsMail, IsFax() ? kFaxTo : kMailTo).c_str()) + "\n" +
                             m_to.c_str() + "\n\n" + m_note.c_str() + "\n";
    std::error_code none;
    // A note that has lost its own form would send this one elsewhere.
    std::filesystem::remove(OutBox::NoteOf(file), none);
    if (OutBox::Put(file.stem(), ".txt", note).empty()) {
        std::filesystem::remove(file, none);
        return kErrFailure;
    }
    m_wasSent = true;
    NoteSent(m_type);
    return kOk;
}

CFaxMessage* CFaxMessage::Create(CTransaction* transaction) {
    std::unique_ptr<CFaxMessage> message(new CFaxMessage(kSentByFax, transaction->GetName().GetPhone()));
    return message->AddForm(*transaction) ? message.release() : nullptr;
}

CFaxMessage* CFaxMessage::Create(const CStatementMessage& statement) {
    return new CFaxMessage(kSentByFax, statement.GetCustomer().GetParentRoot().GetPhone());
}

HRESULT CFaxMessage::ValidateToFaxNumber(const Util::TString& number) {
    return std::strpbrk(number.c_str(), "0123456789") ? kOk : kErrFailure;
}

CPaperMailMessage* CPaperMailMessage::Create(CTransaction* transaction, bool) {
    std::unique_ptr<CPaperMailMessage> message(
        new CPaperMailMessage(kSentOnPaper, transaction->GetAddress()));
    return message->AddForm(*transaction) ? message.release() : nullptr;
}
