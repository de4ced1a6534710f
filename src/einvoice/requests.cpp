// The life of one invoice online: its first link, the updates, its void or deletion.

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/changedlines.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/takeup.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/messagebatchuploader.h"
#include "host/services/addonfunctions/sendfieldsview.h"
#include "host/services/addonfunctions/sendforms.h"
#include "host/services/managedextensions/onlinetexts.h"
#include "src/billing/batchinvoices.h"
#include "src/einvoice/einvoicemgr.h"

using Util::TString;

namespace {

using Manager = CEInvoiceManager;

const bool kIsHandedIn = (GetFormsLibrary().RefreshOnlineInvoice = &Manager::RefreshOnlineInvoice);

bool IsSupported(const CInvoice* invoice, bool fromSDK = false) {
    return invoice && Manager::IsEInvoiceSupported(invoice, fromSDK) == kEInvoiceDone;
}
bool IsOnline(const CTransaction* invoice) {
    return invoice && !invoice->GetOnlineInvoiceId()->IsEmpty();
}

OwnedInvoice Load(uint32_t recNum) {
    auto confirm = std::make_unique<TXNConfirm>();
    CInvoice* invoice = nullptr;
    if (!recNum || FAILED(CInvoice::Create(recNum, confirm.get(), &invoice)) || !invoice) return nullptr;
    confirm.release();  // the invoice's from now on
    return OwnedInvoice(invoice);
}

// What goes with a request.
struct Request {
    TString domainId, payload;

    // False: it can't be sent.
    bool SignIn(const CInvoice* invoice, bool fromSDK = false) {
        return Manager::GetDomainID(invoice, domainId) == kEInvoiceDone &&
               Manager::ValidatePaymentLogin(invoice, fromSDK) == kEInvoiceDone;
    }
    bool Prepare(const CInvoice* invoice, const BalType& paidOnline = {}, bool fromSDK = false) {
        return SignIn(invoice, fromSDK) &&
               Manager::GetJasonStringForInvoice(invoice, payload, paidOnline, fromSDK) == kEInvoiceDone;
    }
};

EINVOICE_RET_VALUE KeepLink(const CInvoice& invoice, const TString& link) {
    Manager::AddPortalLinkToMap(invoice.GetRecNum(), link);
    return link.IsEmpty() ? kEInvoiceFailed : kEInvoiceDone;
}

// A batch has it once, after its invoices were made.
void AnnounceSecondFactor() {
    constexpr int32_t kForOne = 2, kAfterBatch = 3;
    if (!IsBatchTxnMode()) return Manager::m_funcPtrShowPreMFAScreenForPayments(kForOne);
    if (!IsBatchInvoiceCreationDone()) return;
    SetBatchInvoiceCreationDone(false);
    Manager::m_funcPtrShowPreMFAScreenForPayments(kAfterBatch);
}

bool AskZELNETFailureRetryMessageBox(const CInvoice& invoice) {
    constexpr int16_t kTexts = 14419;
    constexpr int32_t kTitle = 207, kText = 208, kTryAgain = 209, kGoOn = 210;
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kTexts, kTitle,
                               FilledText(kTexts, kText, DescribeTransaction(*invoice.GetTEditHandle()->t)),
                               {kTryAgain, kGoOn}) == 0;
}

bool ShouldRetry(const CInvoice& invoice, int32_t status) {
    constexpr int32_t kNotAuthorised = 401;
    return !IsBatchTxnMode() && !invoice.IsMemorizedTxn() && status != kNotAuthorised && !IsSDKClient() &&
           AskZELNETFailureRetryMessageBox(invoice);
}

EINVOICE_RET_VALUE WarnStillPayable(const CInvoice& invoice, OnlineTexts::Entry warning) {
    TString text;
    text.FormatParams(HostText(OnlineTexts::kList, warning),
                      NameOfForm(TVIEW_INVOICE, invoice.GetDocNum()).c_str(),
                      invoice.GetName().GetQualifiedName());
    KXWarnMsgO(0, KX_HERE, text);
    return kEInvoiceFailed;
}

}  // namespace

// --- When it is e-mailed ---

// One that waits to be sent keeps a current link, whatever the network says now.
void CEInvoiceManager::RefreshOnlineInvoice(CTransaction* transaction) {
    auto* invoice = dynamic_cast<CInvoice*>(transaction);
    if (!invoice) return;
    const uint32_t recNum = invoice->GetRecNum();
    const bool keepsLink = invoice->GetMaster()->HasCurrentLink() &&
                           SendFormsMessageHelper::IsMessagePending(recNum, TVIEW_INVOICE, kSentByMail);
    if (keepsLink && IsEInvoiceUpdateFromSDKFeatureEnabled()) return;
    const bool isCurrent = ProcessZELNETCall(invoice, false);
    if (!keepsLink) SetUpdatedZELNETLink(isCurrent ? GetPortalLinkFromMap(recNum) : TString(), invoice);
}

// Where the service is off, trying again would not help.
bool CEInvoiceManager::ProcessZELNETCall(CInvoice* invoice, bool fromSDK) {
    if (!IsSupported(invoice, fromSDK)) return false;
    if (!IsOnline(invoice) && GetPortalLinkFromMap(invoice->GetRecNum()).IsEmpty())
        return ProcessEInvoiceTokenRequest(invoice) == kEInvoiceDone;
    if (!IsOnline(invoice)) return true;  // its link has only not been stored yet
    int32_t status = 0;
    while (ProcessUpdateInvoiceRequest(invoice, status, fromSDK) != kEInvoiceDone) {
        if (!ShouldRetry(*invoice, status)) return false;
    }
    return true;
}

EINVOICE_RET_VALUE CEInvoiceManager::ProcessEInvoiceTokenRequest(CInvoice* invoice) {
    Request request;
    CSendFieldsView addresses;  // the network takes no invoice without both
    const bool isDue = IsSupported(invoice) && GetPortalLink(invoice, false).IsEmpty() &&
                       invoice->GetPaymentMethodsOption() != KxEnumerations::EINVOICE_PAYMENT_TURNED_OFF &&
                       addresses.GetMissingFields(kSentByMail, invoice->GetName()) &&
                       (IsBatchTxnMode() || addresses.GetMissingSender());
    if (!isDue || !request.Prepare(invoice)) return kEInvoiceFailed;
    AnnounceSecondFactor();
    return KeepLink(*invoice, m_funptrGetInvoiceURI(request.payload, request.domainId));
}

// Whoever is changing the invoice keeps it so, and his window takes the link up.
static void StoreLinkBesideEdit(const CInvoice& invoice, const TString& link, bool isCurrent) {
    ChangedLines changed;
    WriteTransaction write;
    changed.SetOnlineLink(invoice.GetRecNum(), link, isCurrent);
    if (!write.Commit()) return;
    changed.Tell();
    TransTag stored;
    TransTag* read = &stored;
    const TEditTag& edit = *invoice.GetTEditHandle();
    if (TransTag::ReadTrans(invoice.GetRecNum(), &read)) TakeUpStored(*edit.t, *edit.oldT, stored);
}

// The link changes nothing in the books, so a batch asks for no password of closed ones. A window must: it
// would remember that its invoice may be changed.
void CEInvoiceManager::SetUpdatedZELNETLink(TString link, CInvoice* invoice) {
    const TString stored = *invoice->GetOnlineInvoiceId();
    const bool wasCurrent = invoice->GetOnlineInvoiceFlag(), isCurrent = !link.IsEmpty();
    if (!isCurrent) link = stored;
    if (isCurrent == wasCurrent && link.Compare(stored, Util::kExactCase) == Util::kEqual) return;
    LockReturnInfoType info;
    if (IsBatchTxnMode()) PasswordDisable();
    const HRESULT locked = invoice->Lock(&info);
    if (IsBatchTxnMode()) PasswordEnable();
    if (FAILED(locked)) return StoreLinkBesideEdit(*invoice, link, isCurrent);
    invoice->SetOnlineInvoiceId(link);
    invoice->SetOnlineInvoiceFlag(isCurrent);
    if (FAILED(invoice->Save(false))) invoice->Undo();
    invoice->Unlock();
}

// --- When it changes ---

bool CEInvoiceManager::ProcessReconBalanceForZELNETCall(const CInvoice* invoice, BalType& balance) {
    balance = BalType_ZERO_DOLLAR;
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(invoice->GetRecNum(), &links, 0, SetLinkTypeCritBits(1, kLinkPayment, 0), 0);
    for (int32_t i = 0; links && i < links->count; ++i) {
        const LTransEntry& link = links->entries[i];
        const TargType payment(link.transRecNum, kFeatureLookOnly);
        if (std::string_view(payment.GetDocument()) == "RECON_EINVOICE") balance = balance - link.amount;
    }
    Util::GetMemoryManager()->Free(links);
    return IsGTZero(balance);
}

EINVOICE_RET_VALUE CEInvoiceManager::ProcessUpdateInvoiceRequest(CInvoice* invoice, int32_t& status,
                                                                 bool fromSDK) {
    status = 0;
    if (!IsSupported(invoice, fromSDK)) return kEInvoiceFailed;
    BalType paidOnline;
    if (!ReadPartialPaymentFeatureValueFromOCD() || !ProcessReconBalanceForZELNETCall(invoice, paidOnline))
        paidOnline = {};
    Request request;
    if (!request.Prepare(invoice, paidOnline, fromSDK)) return kEInvoiceFailed;
    return KeepLink(*invoice, m_funptrGetUpdateInvoiceURI(request.payload, request.domainId, &status));
}

EINVOICE_RET_VALUE CEInvoiceManager::ProcessUpdateInvoiceRequest(uint32_t recNum) {
    const OwnedInvoice invoice = Load(recNum);
    if (!IsSupported(invoice.get())) return kEInvoiceNotLoaded;
    int32_t status = 0;
    if (ProcessUpdateInvoiceRequest(invoice.get(), status, false) == kEInvoiceDone)
        RemovePortalLinkToMap(recNum);
    return kEInvoiceDone;
}

// --- When it ends ---

EINVOICE_RET_VALUE CEInvoiceManager::ProcessVoidInvoiceRequest(CInvoice* invoice) {
    if (!IsOnline(invoice)) return kEInvoiceFailed;
    Request request;
    const bool isVoid =
        request.Prepare(invoice) && m_funptrSendVoidInvoiceStatus(request.payload, request.domainId);
    return isVoid ? kEInvoiceDone : WarnStillPayable(*invoice, OnlineTexts::kNotVoided);
}

EINVOICE_RET_VALUE CEInvoiceManager::ProcessDeleteInvoiceRequest(CInvoice* invoice) {
    if (!IsOnline(invoice)) return kEInvoiceFailed;
    Request request;
    const bool isDeleted = request.SignIn(invoice) && m_funptrSendDeleteInvoiceStatus(request.domainId);
    return isDeleted ? kEInvoiceDone : WarnStillPayable(*invoice, OnlineTexts::kNotDeleted);
}

OwnedInvoice CEInvoiceManager::LoadIfOnline(const CTransaction& transaction) {
    return IsOnline(&transaction) ? Load(transaction.GetRecNum()) : nullptr;
}

// --- Links ---

void CEInvoiceManager::AddPortalLinkToMap(uint32_t recNum, TString link) {
    if (recNum && !link.IsEmpty()) m_EInvoicePortalLinkMap[recNum] = link;
}

void CEInvoiceManager::RemovePortalLinkToMap(uint32_t recNum) {
    m_EInvoicePortalLinkMap.erase(recNum);
}

TString CEInvoiceManager::GetPortalLinkFromMap(uint32_t recNum) {
    const auto found = m_EInvoicePortalLinkMap.find(recNum);
    return found == m_EInvoicePortalLinkMap.end() ? TString() : found->second;
}

TString CEInvoiceManager::GetPortalLink(CInvoice* invoice, bool create) {
    if (!invoice) return {};
    if (IsOnline(invoice)) return *invoice->GetOnlineInvoiceId();
    if (create) ProcessEInvoiceTokenRequest(invoice);  // which asks only for one that isn't known
    return GetPortalLinkFromMap(invoice->GetRecNum());
}
