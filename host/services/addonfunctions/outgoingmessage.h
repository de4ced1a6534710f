#pragma once
// What goes out to a customer or vendor: forms as PDF files, by e-mail (mailmessage.h), fax or on paper
// (formbyhand.h). Whoever creates a message deletes it when it has been sent or given up.
//
//   const std::unique_ptr<CMailMessage> message(CMailMessage::Create(invoice));
//   if (message && message->EditAndSend() == kOk) …

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "host/books/postingkernel/sendforms.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/ground/base/system.h"

class CName;
class CStatementMessage;
class CTransaction;

class COutgoingMessage {
  public:
    struct File {
        std::string name;
        std::filesystem::path path;  // a copy that lives as long as the message
    };
    static constexpr HRESULT kCancelled = 1;

    COutgoingMessage() = default;
    COutgoingMessage(const COutgoingMessage&) = delete;
    COutgoingMessage& operator=(const COutgoingMessage&) = delete;
    virtual ~COutgoingMessage();

    // The user looks it through, changes it and sends it. Negative: it failed, and he was told why.
    virtual HRESULT EditAndSend() = 0;
    virtual HRESULT Send() = 0;  // as it is, into the out box; a failure is for TellWhyNotSent
    const std::vector<File>& GetFiles() const { return m_files; }
    TViewType GetTransactionType() const;  // TVIEW_ANY: it is about none
    // The file stays the caller's, and is there until the message is sent.
    void SetAttachedTxnFile(const std::filesystem::path& file) { m_files.push_back({file.filename(), file}); }

    static bool CanPostGivenCustomerCurrency(const CName& customer);  // it can be paid online
    static bool CanXsellKXBSGivenHomeCurrency() { return false; }     // nothing is advertised

  protected:
    bool AddForm(CTransaction& transaction);  // false: no PDF file, and the user was told
    void AddDocuments();                      // those that are attached to its transactions
    void NoteSent(QUORELMessageType type);    // on its transactions, which then no longer wait to be sent
    void UploadForms() const;                 // those of invoices that are online go there too

  private:
    std::filesystem::path Folder();

    std::vector<File> m_files;
    std::vector<uint32_t> m_transactions;  // their forms are the first files
    std::filesystem::path m_folder;
};

using StoredTransaction = OwnedTransaction;
StoredTransaction LoadTransaction(uint32_t recNum);  // null: it isn't there any more

// "Invoice 1105"
std::string NameOfForm(TViewType view, const char* number);
// "Invoice 1105 from Larkfield Lamps": companies that share an out box tell their messages apart by it.
std::string WithSender(const std::string& form);

// With the program that the desktop has for it. There is none, or no such file: the user is told.
void ShowFile(const std::filesystem::path& file);
