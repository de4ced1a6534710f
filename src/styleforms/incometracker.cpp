// E-mails to customers who were picked in the income tracker. The tracker keeps them in the bridge library:
// for each customer a document with addresses and texts, and the messages with his forms.

#include <boost/property_tree/xml_parser.hpp>
#include <sstream>

#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/arguments.h"
#include "host/services/addonfunctions/messagebatchuploader.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "src/styleforms/batchsending.h"

namespace {

struct TrackedMessages {
    std::vector<CMailMessage*> messages;  // handed over to whoever moves them out
};

// Entry points of the bridge library while it is loaded.
class Tracker {
  public:
    // All three pointers start as null, and the library is searched only if it was loaded, so a
    // missing library and a missing entry point both end in IsComplete being false.
    Tracker() : m_library(LoadLibraryA("ManagedExtensions.dll")) {
        if (!m_library) return;
        Find("GetMoneyBarEmailCSelectedTransactionDetails", getDetails);
        Find("GetMailMessage", getMessages);
        Find("RemoveMailMessage", removeMessages);
    }
    // A copy would free the same library handle a second time.
    Tracker(const Tracker&) = delete;
    Tracker& operator=(const Tracker&) = delete;
    ~Tracker() {
        if (m_library) FreeLibrary(m_library);
    }

    // To be asked before one of the pointers is called, as the calls below don't test them for
    // null.
    bool IsComplete() const { return getDetails && getMessages && removeMessages; }

    const char* (*getDetails)(int32_t customer) = nullptr;
    TrackedMessages* (*getMessages)(int32_t customer) = nullptr;
    void (*removeMessages)(int32_t customer) = nullptr;

  private:
    // The signature comes from the member that is passed in, so the declarations above must agree
    // with what the library exports under these names.
    template <class Function>
    void Find(const char* entry, Function& function) {
        function = reinterpret_cast<Function>(GetProcAddress(m_library, entry));
    }

    HMODULE m_library;
};

struct EmailInfo {
    Util::TString to, from, cc, bcc, salutation, subject, body;
};

// Of the first message that the document describes.
bool ReadInfo(const char* document, EmailInfo& info) {
    // Pairs an XML element with the member that takes its text. A further text needs a member in
    // EmailInfo and a row here, and Fill has to pass it on.
    constexpr struct {
        const char* element;
        Util::TString EmailInfo::*text;
    } kElements[] = {{"KXEmailToAddress", &EmailInfo::to},
                     {"KXEmailFromAddress", &EmailInfo::from},
                     {"KXEmailCCAddresses", &EmailInfo::cc},
                     {"KXEmailBCCAddresses", &EmailInfo::bcc},
                     {"KXEmailSalutation", &EmailInfo::salutation},
                     {"KXEmailSubject", &EmailInfo::subject},
                     {"KXEmailBody", &EmailInfo::body}};
    try {
        // A null document is read as an empty text. It holds no message, so it ends in the catch
        // below like a malformed one.
        std::istringstream stream(document ? document : "");
        boost::property_tree::ptree tree;
        read_xml(stream, tree);
        const auto& message = tree.get_child("KXEmailInfoCollection.KXEmailInfo");
        // With a default value get doesn't throw, so a missing element just gives an empty text. A
        // document without KXEmailInfo throws in the line above instead.
        for (const auto& row : kElements) info.*row.text = message.get(row.element, "").c_str();
        return true;
    } catch (const boost::property_tree::ptree_error& error) {
        KX_LOG(6, 5)("Load failed because %s", error.what());
        return false;
    }
}

void Fill(CMailMessage& message, const EmailInfo& info) {
    message.SetTOAddress(info.to);
    message.SetFromAddress(info.from);
    message.SetCCAddresses(info.cc);
    message.SetBccAddresses(info.bcc);
    message.SetSubjectLine(info.subject);
    message.SetCoverLetter(info.salutation + info.body);
}

// With technique 2 all messages of the customer go out, else the first, which has all his forms.
HRESULT PrepareEmail(const Tracker& tracker, int32_t customer, const EmailInfo& info,
                     CMessageBatchUploader& batch) {
    constexpr int32_t kTechniqueOneEach = 2;
    const bool sendsAll = GetEMailingTechnique(false) == kTechniqueOneEach;
    // Owns the messages from here on, so those that are not handed to the batch are deleted on
    // every way out.
    std::vector<std::unique_ptr<CMailMessage>> messages;
    if (TrackedMessages* tracked = tracker.getMessages(customer)) {
        // The list in the library is emptied while its pointers are taken over. The removal below
        // must come after this, and then finds none of the messages that belong to us now.
        for (CMailMessage* message : std::exchange(tracked->messages, {})) messages.emplace_back(message);
    }
    tracker.removeMessages(customer);
    // Without this test resize(1) would add a null pointer to an empty list, and Fill would be
    // called on it.
    if (messages.empty()) return kErrFailure;
    if (!sendsAll) messages.resize(1);
    for (size_t i = 0; i < messages.size(); ++i) {
        KX_LOG(0, 6)
        ("Preparing %s %d for customer with RecNum %d", sendsAll ? "KXEMAIL" : "NON-KXEMAIL",
         int(sendsAll ? i : 1), customer);
        // To be filled before the move, which leaves a null pointer behind in the list. All
        // messages of a customer get the same addresses and texts.
        Fill(*messages[i], info);
        batch.AddToSendMessage(std::move(messages[i]));
    }
    return kOk;
}

}  // namespace

// All or none: a step that fails leaves the whole batch unsent.
int32_t BatchSending::SendFromIncomeTracker(const CArguments& arguments, const KXCommandMap*) {
    if (!AskForms()) return kOk;
    const Tracker tracker;
    if (!tracker.IsComplete()) {
        KX_LOG(6, 5)("ManagedExtensions DLL does not expose the necessary entry points");
        return kErrFailure;
    }
    // Declared after the tracker and so destroyed before it: messages that the batch still holds
    // go while the library they came from is loaded.
    CMessageBatchUploader batch;
    Util::TString name, value;
    for (int32_t i = 0; arguments.GetArgument(i, name, value); ++i) {
        // Apart from the type, the name of an argument stands for the customer, and its value
        // isn't looked at.
        if (name == "type") continue;
        int32_t customer = 0;
        if (!IsCustomer(name, customer)) return kErrBadArgument;
        EmailInfo info;
        if (!ReadInfo(tracker.getDetails(customer), info)) return kErrFailure;
        if (HRESULT failed = PrepareEmail(tracker, customer, info, batch); FAILED(failed)) return failed;
    }
    // Reached only when all customers are prepared; the returns in the loop leave before anything
    // is sent.
    return batch.BatchSend();
}
