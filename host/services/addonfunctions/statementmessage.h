#pragma once
// What a mail or a fax says of the statement that goes with it.

#include <filesystem>

#include "host/books/hostservices/appmsg.h"
#include "host/books/postingkernel/receivables.h"

class CStatementMessage {
  public:
    static constexpr char kFolderPrefix[] = "KXDT_Email_";  // of a statement's own temporary folder

    CStatementMessage(const StatementOptions& options, const CName& customer, const BalType& amountDue);

    const CName& GetCustomer() const { return m_customer; }
    const Util::TString& GetDateText() const { return m_date; }
    const Util::TString& GetAmountDueText() const { return m_amountDue; }  // with its currency

    // Removes a statement's file, and its folder if that is its own. The out box has a copy of what was sent.
    static void DoTempCleanup(const std::filesystem::path& file);

  private:
    CName m_customer;
    Util::TString m_date, m_amountDue;
};

// Tells that a run of statements was broken off, and how many are in the out box all the same.
class SendStatementsBatchCancelMsg : public AppMsg {
  public:
    explicit SendStatementsBatchCancelMsg(size_t sent) : m_sent(sent) {}
    void ProcessMsg() override;

  private:
    size_t m_sent;
};
