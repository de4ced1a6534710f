/*
 * Composes an e-mail, attaches its files and sends it. The factories that take transactions add
 * the forms first and give up with null if one fails; the rest of the letter is joined from the
 * texts of the list kTextsMail. Address has to run before the body is joined, because it leaves
 * the salutation in m_salutation. The letter stays in m_mail, where the setters may still replace
 * parts of it, until Send copies it into a message of its own and reads the files. A send that
 * succeeded sets m_wasSent and goes on to note and upload the forms.
 */
#include "host/services/addonfunctions/mailmessage.h"

#include <fstream>
#include <iterator>

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/statementmessage.h"
#include "host/services/managedextensions/onlinetexts.h"

namespace {

// Positions in the list kTextsMail, so a changed value fetches another text. The parameters given
// to Text have to suit the text behind the number.
enum TextNumber : int16_t {
    kSalutation = 2,
    kInvoiceAttached = 3,
    kFormAttached = 4,
    kRegards = 5,
    kSubjectOpen = 6,
    kSubjectOverdue = 7,
    kSubjectAlmostDue = 8,
    kTheseAttached = 9,
    kOneOfThese = 10,
    kUndatedAttached = 11,
    kUndatedOfThese = 12,
    kOneIsGone = 29,
    kSubjectStatement = 130,
    kStatementAttached = 131,
};

template <class... Texts>
Util::TString Text(TextNumber number, const Texts&... texts) {
    Util::TString text;
    text.FormatParams(HostText(kTextsMail, number), texts...);
    return text;
}

// What the customer still has to pay on an invoice, of another form its total.
Util::TString AmountOf(const CTransaction& transaction) {
    // The cast gives null for whatever is no invoice. The total then loses its sign: a form over
    // -50 is described as 50.
    auto* invoice = dynamic_cast<const CInvoice*>(&transaction);
    const BalType amount = invoice ? invoice->GetBalanceDue() : BalAbs(transaction.GetAmount());
    return GrandMoney(amount, transaction.GetCurrencyHelper()->GetCurrency());
}

Util::TString NameOf(const CTransaction& transaction) {
    return NameOfForm(transaction.GetTViewType(), transaction.GetDocNum()).c_str();
}

// A form without a due date gets the undated wording, so that no empty date stands in the
// sentence. kFormAttached has no such twin and stays as it is. The date is passed in each case.
Util::TString Describe(TextNumber number, const CTransaction& transaction) {
    if (transaction.GetDueDate().IsZero()) {
        if (number == kInvoiceAttached) number = kUndatedAttached;
        if (number == kOneOfThese) number = kUndatedOfThese;
    }
    return Text(number, NameOf(transaction), AmountOf(transaction), DateToString(transaction.GetDueDate()));
}

// Empty: it can't be paid online.
Util::TString PaymentLink(const CTransaction& transaction) {
    Util::TString text;
    if (!transaction.GetMaster()->GetIsPayableOnline()) return text;
    text.FormatParams(HostText(OnlineTexts::kList, OnlineTexts::kPayOnline), NameOf(transaction),
                      *transaction.GetOnlineInvoiceId());
    return text;
}

Util::TString CompanyName() {
    return PrefGetPrefHandle()->GetCompanyName();
}

}  // namespace

// --- Writing it ---

void CMailMessage::SetSender() {
    m_mail.fromName = CompanyName();
    m_mail.from = PrefGetPrefHandle()->GetCompanyEmail();
}

// The mail address is the recipient's own, while the greeting goes to its parent root: by company
// name, or by the root's name if the company name is empty.
void CMailMessage::Address(const CName& recipient) {
    const char* company = recipient.GetParentRoot().GetCompanyName();
    m_mail.to = recipient.GetMailAddress();
    m_salutation = Text(kSalutation, *company ? company : recipient.GetParentRoot().GetName());
}

CMailMessage* CMailMessage::Create(CTransaction* transaction) {
    auto message = std::make_unique<CMailMessage>();
    // Comes first, so that a form that can't be made ends it before any text is written; the
    // unique_ptr then frees the message.
    if (!message->AddForm(*transaction)) return nullptr;
    const TextNumber attached =
        transaction->GetTViewType() == TVIEW_INVOICE ? kInvoiceAttached : kFormAttached;
    message->SetSender();
    message->Address(transaction->GetName());
    message->m_mail.subject = WithSender(NameOf(*transaction).c_str());
    // PaymentLink is empty for a form that can't be paid online, so it adds nothing to the letter.
    message->m_mail.body = message->m_salutation + Describe(attached, *transaction) +
                           PaymentLink(*transaction) + Text(kRegards, CompanyName());
    return message.release();
}

// All or nothing: one transaction that can't be loaded or attached drops the whole message, with
// the forms added before it.
CMailMessage* CMailMessage::Create(const std::vector<uint32_t>& transactions, int32_t occasion) {
    if (transactions.empty()) return nullptr;
    auto message = std::make_unique<CMailMessage>();
    Util::TString lines;
    for (uint32_t recNum : transactions) {
        const StoredTransaction transaction = LoadTransaction(recNum);
        // This warning is for a record that didn't load; when AddForm fails, none is given from
        // here.
        if (!transaction) KXWarnMsgO(0, KX_HERE, Text(kOneIsGone));
        if (!transaction || !message->AddForm(*transaction)) return nullptr;
        // The recipient is taken once, from the first transaction, as the salutation is filled
        // from then on. Later names aren't compared, so the list should belong to one customer.
        if (message->m_salutation.IsEmpty()) message->Address(transaction->GetName());
        lines += Describe(kOneOfThese, *transaction);
    }
    // 10 gives the overdue subject, 11 the almost due one; 0 and any other number fall back to the
    // subject for open invoices.
    const TextNumber subject = occasion == kOverdue     ? kSubjectOverdue
                               : occasion == kAlmostDue ? kSubjectAlmostDue
                                                        : kSubjectOpen;
    message->SetSender();
    message->m_mail.subject = Text(subject, CompanyName());
    message->m_mail.body =
        message->m_salutation + Text(kTheseAttached) + lines + Text(kRegards, CompanyName());
    return message.release();
}

// Takes date and amount as texts that the statement has ready. The caller has to add the file.
CMailMessage* CMailMessage::Create(const CStatementMessage& statement) {
    auto* message = new CMailMessage;
    message->SetSender();
    message->Address(statement.GetCustomer());
    message->m_mail.subject = Text(kSubjectStatement, CompanyName());
    message->m_mail.body = message->m_salutation +
                           Text(kStatementAttached, statement.GetDateText(), statement.GetAmountDueText()) +
                           Text(kRegards, CompanyName());
    return message;
}

// Turning it off doesn't take away documents that were added before.
void CMailMessage::SetEmailFormsWithAttachment(bool on) {
    if (on) AddDocuments();
}

bool CMailMessage::IsEmailTextFormatHTML() const {
    constexpr int32_t kMakersService = 1;  // which takes plain text only
    return !SalesPrefs().GetPlainTextEMailFormat() && SalesPrefs().GeteMailPref() != kMakersService;
}

// --- Paying online ---

// Without an address nothing will go out.
void CMailMessage::BringOnline(CTransaction& transaction) {
    // The forms library may lack this function; the invoice then stays as it is.
    const auto refresh = GetFormsLibrary().RefreshOnlineInvoice;
    if (refresh && AreMailAddresses(transaction.GetName().GetMailAddress().c_str())) refresh(&transaction);
}

// The invoice goes online before PaymentLink looks at it, since the link needs its online id.
// Without a link the letter isn't touched. Each call appends again, so one call for each invoice
// is enough.
void CMailMessage::AddStavnetLinkToCoverLetter(uint32_t recNum) {
    const StoredTransaction transaction = LoadTransaction(recNum);
    if (!transaction) return;
    BringOnline(*transaction);
    const Util::TString link = PaymentLink(*transaction);
    if (link.IsEmpty()) return;
    // Keeps the link off the last line of the letter: "Regards" becomes "Regards", a line break
    // and the link, while a letter that ends in a break gets no second one.
    if (!m_mail.body.ends_with('\n')) m_mail.body += '\n';
    m_mail.body += link.c_str();
}

// --- Sending it ---

HRESULT CMailMessage::FillMapiMessage(CExtendedMapiMsg& message) const {
    message.mail = m_mail;
    for (const File& file : GetFiles()) {
        // Binary, or Windows would change line ends and stop at a Ctrl-Z within a PDF file.
        std::ifstream stream(file.path, std::ios::binary);
        std::string content{std::istreambuf_iterator<char>(stream), {}};
        // The buffer iterator leaves the stream's state as opening set it, so this catches a file
        // that didn't open, while an empty file passes and is attached with no content.
        if (!stream) return kErrFailure;
        message.mail.attachments.push_back({file.name, std::move(content)});
    }
    return kOk;
}

// The attachments go into the local message and not into m_mail, so a send that failed can be
// tried again without doubling them.
HRESULT CMailMessage::Send() {
    CExtendedMapiMsg message;
    HRESULT result = FillMapiMessage(message);
    if (SUCCEEDED(result)) result = message.Send();
    if (FAILED(result)) return result;
    m_wasSent = true;
    NoteSent(kSentByMail);
    UploadForms();
    return kOk;
}

// Replaces these four parts whatever they held; copies set earlier with SetCCAddresses and
// SetBccAddresses still go out.
HRESULT CMailMessage::SendWithoutPreview(const Util::TString& to, const Util::TString& from,
                                         const Util::TString& subject, const Util::TString& content) {
    SetTOAddress(to);
    SetFromAddress(from);
    SetSubjectLine(subject);
    SetCoverLetter(content);
    return Send();
}
