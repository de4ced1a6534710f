#include "src/billing/stmtsend.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/progress.h"
#include "host/documents/templatedesigns/statementstyle.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/sendfieldsview.h"
#include "src/billing/statement.h"
#include "src/billing/stmtedit.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kTexts = 31301;
enum TextNumber : int16_t { kWorking = 1, kNotSentTo = 2, kBrokenOff = 3 };
constexpr int32_t kNoPDFDriver = 16015, kNoFolder = 19654;

bool Warn(int32_t warning) {
    KXWarnMsgO(0, KX_HERE, warning);
    return false;
}
bool TellFault(int32_t message) {
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), message, nullptr, false);
    return false;
}

CStatementCriteria CriteriaOf(const StmtEditTag& edit, const CName& customer) {
    return {edit, customer, edit.custType, edit.style.GetRecNum()};
}

bool CheckStatementSendFields(const CName& customer) {
    CSendFieldsView fields;
    return fields.GetMissingSender() && fields.GetMissingFields(kSentByMail, CName(customer.GetRecNum()));
}

std::unique_ptr<CMailMessage> MessageWith(const CStatement& statement, const StmtEditTag& edit) {
    const CCurrency currency = edit.account.GetCurrency();
    const Util::TString due =
        Money2StrWithCurrencyFormat(BalType_ZERO_DOLLAR + statement.GetAmountDue(), kMoneyWithCurrency,
                                    currency.GetForeignCurrencyFormat());
    return std::unique_ptr<CMailMessage>(
        CMailMessage::CreateForStatement(CName(statement.GetCustomer().GetRecNum()),
                                         DateToString(edit.statementDate), due, statement.GetPDFFileName()));
}

bool SendOneStatement(const StmtEditTag& edit, CStatementStyle& style, const CName& customer) {
    CStatement statement(CriteriaOf(edit, customer));
    const HRESULT result = statement.GeneratePDF(style);
    if (result == CStatement::kErrSuppressed) return Warn(kWarnNothingToSend);
    if (FAILED(result)) return TellFault(result == CStatement::kErrNoFolder ? kNoFolder : kNoPDFDriver);
    return CheckStatementSendFields(customer) && MessageWith(statement, edit)->EditAndSend() == kOk;
}

bool SendBatchOfStatements(const StmtEditTag& edit, CStatementStyle& style, const std::vector<CName>& names) {
    constexpr int16_t kCancellable = 25;
    int32_t sent = 0;
    bool goesOn = true;
    Util::TString failed, text;
    DoWorking(GetTabrixInstance(), int32_t(names.size()), kTexts, int16_t(kWorking), kCancellable);
    for (auto name = names.begin(); goesOn && name != names.end(); ++name) {
        CStatement statement(CriteriaOf(edit, *name));
        HRESULT result = statement.GeneratePDF(style);
        if (SUCCEEDED(result)) goesOn = CheckStatementSendFields(*name);
        if (!goesOn) break;
        if (SUCCEEDED(result)) result = MessageWith(statement, edit)->Send();
        if (SUCCEEDED(result)) ++sent;
        if (FAILED(result) && result != CStatement::kErrSuppressed)
            failed += Util::TString("\n") + name->GetQualifiedName();
        goesOn = Percent(1) || name + 1 == names.end();
    }
    EndWorking();

    if (!failed.IsEmpty())
        KXWarnMsgO(0, KX_HERE, Util::TString(GetTabrixInstance(), kTexts, kNotSentTo) + failed);
    text.FormatParams(Util::TString(GetTabrixInstance(), kTexts, kBrokenOff), std::to_string(sent).c_str());
    if (!goesOn) KXInfoMsgO(0, KX_HERE, text);
    if (goesOn && sent == 0 && failed.IsEmpty()) Warn(kWarnNothingToSend);
    if (sent > 0) ExecuteCommand("kxw:batch_send_forms?batchSendViewType=1");
    return goesOn && sent > 0;
}

}  // namespace

bool SendStatements(const StmtEditTag& edit) {
    const std::vector<CName> names = edit.GetCoveredNames();
    if (names.empty()) return Warn(kWarnNobodyCovered);
    if (!CStatement::InitPDFDriver()) return TellFault(kNoPDFDriver);
    CCustomStyle record = edit.style;
    CStatementStyle style(&record);
    return names.size() == 1 ? SendOneStatement(edit, style, names[0])
                             : SendBatchOfStatements(edit, style, names);
}
