/*
 * Carries the parts that every outgoing message shares, whether it goes by mail or on paper.
 * AddForm() writes a transaction's PDF into a temporary folder of the message, AddDocuments() adds
 * copies of what is attached to those transactions, and NoteSent() and UploadForms() do the
 * follow-up work. The files and transactions are parallel lists as far as the forms go, so all
 * forms must be added before any other file. The folder goes when the message is destroyed. Free
 * functions beside the class load transactions, name forms and show files.
 */
#include "host/services/addonfunctions/outgoingmessage.h"

#include "host/books/commonkit/usercontact.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/docvault/documents.h"

namespace {

enum TextNumber : int16_t {
    kTextSubject = 1,
    kTextPaymentReceipt = 13,
    kTextNoPdf = 22,
    kTextNotNoted = 23,
    kTextNoProgram = 24,
    kTextGone = 27,
    kTextNotAttached = 28
};

}  // namespace

// The record number alone doesn't tell what sort of transaction it is, so the view is looked up
// first and then used to open it.
StoredTransaction LoadTransaction(uint32_t recNum) {
    const TViewType view = MasterType::GetViewByMasterId(recNum);
    return StoredTransaction(CSalesOrderStatus::OpenTransaction(recNum, view));
}

// A customer who gets a "Payment from" us would think that he is being paid.
std::string NameOfForm(TViewType view, const char* number) {
    const std::string kind =
        (view == TVIEW_APPPAY ? HostText(kTextsMail, kTextPaymentReceipt) : HostText(kTextsViewNames, view))
            .c_str();
    // Without a number only the kind is returned, with no space at its end. The number may be
    // empty but not null, as its first character is read.
    return *number ? kind + " " + number : kind;
}

std::string WithSender(const std::string& form) {
    Util::TString text;
    text.FormatParams(HostText(kTextsMail, kTextSubject), form.c_str(),
                      PrefGetPrefHandle()->GetCompanyName());
    return text.c_str();
}

void ShowFile(const std::filesystem::path& file) {
    auto* open = GetUserContact().openFile;
    std::error_code none;
    // Looked up beforehand so that the warning can tell a missing file from a missing program. The
    // opener isn't called for a file that isn't there.
    const bool isThere = std::filesystem::exists(file, none);
    if (!isThere || !open || !open(file.c_str()))
        KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, isThere ? kTextNoProgram : kTextGone), false,
                   file.c_str());
}

COutgoingMessage::~COutgoingMessage() {
    std::error_code none;
    // The folder is empty if no file was ever written for this message. The error code matters
    // here, as an exception must not leave a destructor.
    if (!m_folder.empty()) std::filesystem::remove_all(m_folder, none);
}

TViewType COutgoingMessage::GetTransactionType() const {
    return m_transactions.empty() ? TVIEW_ANY : MasterType::GetViewByMasterId(m_transactions.front());
}

std::filesystem::path COutgoingMessage::Folder() {
    static int count = 0;
    // The name is chosen at the first call and kept, so all files of a message lie together. The
    // counter is shared by all messages: the first gets "message1", the next "message2".
    if (m_folder.empty()) m_folder = UserTemporaryFolder() + "message" + std::to_string(++count);
    std::error_code none;
    std::filesystem::create_directory(m_folder, none);
    return m_folder;
}

bool COutgoingMessage::AddForm(CTransaction& transaction) {
    const std::string name =
        FileSystem::SanitizePDFFileName(
            (NameOfForm(transaction.GetTViewType(), transaction.GetDocNum()) + ".pdf").c_str())
            .c_str();
    // Two invoices may have the same number.
    const std::filesystem::path path = Folder() / (std::to_string(m_files.size()) + " " + name);
    // On failure neither list has been touched yet, so they stay in step and the caller may go on
    // without this form.
    if (!WriteFormPDF(transaction, path.c_str())) {
        KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNoPdf));
        return false;
    }
    m_files.push_back({name, path});
    // Each form adds one entry to both lists. UploadForms() depends on this when it takes the file
    // at index i for the transaction at index i.
    m_transactions.push_back(transaction.GetRecNum());
    return true;
}

void COutgoingMessage::AddDocuments() {
    for (uint32_t transaction : m_transactions) {
        for (const Document& document : Documents::Of(transaction)) {
            const std::string name = FileSystem::SanitizePDFFileName(document.name).c_str();
            // The number of files so far makes the path unique, even for documents of the same
            // name. After two forms, a document "Plan.pdf" is stored as "2 Plan.pdf", while the
            // recipient sees the plain name.
            const std::filesystem::path path = Folder() / (std::to_string(m_files.size()) + " " + name);
            if (Documents::Copy(document, path) == DocumentResult::kDone) {
                m_files.push_back({name, path});
            } else {
                // A document that can't be copied is left out with a warning, and the others are
                // still attached.
                KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNotAttached), false, document.name);
            }
        }
    }
}

void COutgoingMessage::NoteSent(QUORELMessageType type) {
    for (uint32_t transaction : m_transactions) {
        const MasterType master(transaction, kFeatureLookOnly, TVIEW_ANY);
        // A mark that can't be stored is only reported. The message has gone out by then, so the
        // loop goes on to the other transactions.
        if (TransactionSendForms(master).NoteSent(type)) continue;
        Util::TString text;
        text.FormatParams(HostText(kTextsMail, kTextNotNoted),
                          NameOfForm(master.GetView(), master.GetSourceDoc()).c_str(),
                          CompanyFile::WhyNotStored());
        KXWarnMsgO(0, KX_HERE, text);
    }
}

// The upload outlives the message and deletes its file, so it gets one of its own.
void COutgoingMessage::UploadForms() const {
    static int count = 0;
    const auto upload = GetFormsLibrary().UploadInvoicePDF;
    // Without an upload function the loop doesn't begin. It runs over the transactions and not the
    // files, so attached documents are never uploaded.
    for (size_t i = 0; upload && i < m_transactions.size(); ++i) {
        if (!MasterType(m_transactions[i], kFeatureLookOnly, TVIEW_ANY).HasCurrentLink()) continue;
        const StoredTransaction invoice = LoadTransaction(m_transactions[i]);
        const std::string copy = UserTemporaryFolder() + "upload" + std::to_string(++count) + ".pdf";
        std::error_code none;
        // The copy is made only if the invoice could be loaded, and the upload starts only if the
        // copy succeeded. Either failure skips this invoice silently.
        if (invoice && std::filesystem::copy_file(m_files[i].path, copy, none))
            upload(invoice.get(), copy.c_str());
    }
}

bool COutgoingMessage::CanPostGivenCustomerCurrency(const CName& customer) {
    // The service is optional: where it isn't set up, the answer is no for every customer.
    const auto& ask = GetOnlineServices().paysInCurrency;
    return ask && ask(customer);
}
