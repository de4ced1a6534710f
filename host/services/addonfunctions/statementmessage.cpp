#include "host/services/addonfunctions/statementmessage.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

// The customer is read anew: his address may just have been asked for.
CStatementMessage::CStatementMessage(const StatementOptions& options, const CName& customer,
                                     const BalType& amountDue)
    : m_customer(customer.GetRecNum()), m_date(DateToString(options.statementDate)) {
    m_amountDue = GrandMoney(BalType_ZERO_DOLLAR + amountDue, options.account.GetCurrency());
}

void CStatementMessage::DoTempCleanup(const std::filesystem::path& file) {
    std::error_code none;
    std::filesystem::remove(file, none);
    if (file.parent_path().filename().string().starts_with(kFolderPrefix))
        std::filesystem::remove(file.parent_path(), none);
}

void SendStatementsBatchCancelMsg::ProcessMsg() {
    constexpr int16_t kBrokenOff = 132;
    KXInfoMsgO(0, KX_HERE, HostText(kTextsMail, kBrokenOff), false, std::to_string(m_sent).c_str());
}
