/*
 * Adds to a sale what is particular to an invoice: the credit limit question before saving,
 * settings for paying online and for past due copies, links to credits, and taking over the header
 * of an order. The settings live on the master, and their setters go through Put. New invoices get
 * some settings from here, stored ones keep their own. Credits can be linked only after the
 * invoice has been saved, since the link needs the record number of its charge line.
 */
#include "host/documents/postingmodel/invoice.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/ground/base/choices.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

const TransactionKind kInvoice = TransactionKind::Of<CInvoice>({TVIEW_INVOICE});

}  // namespace

CTarget* CInvoice::NewTarget(TargType* line, LineGroup group) {
    // Only item lines are special here; the base makes the other groups.
    return group == LineGroup::kItems ? new CInvoiceItemTarget(this, line) : KindOf::NewTarget(line, group);
}

// Once it is late, its copies say so, whoever saves it first: a window, its printing or a batch.
void CInvoice::CompleteEntries() {
    KindOf::CompleteEntries();
    // Only for an invoice without a record number. A stored one keeps its setting, also if
    // somebody has changed it since.
    if (!GetRecNum()) GetMaster()->SetPastDueSetting(1);
}

// What the customer owes with all his jobs may go beyond what he was given credit for, if the user says so.
// Both are in his own currency.
HRESULT CInvoice::AskBeforeSave() {
    // Jobs count towards the customer at the top, so the limit and the balance are both read
    // there.
    const CName customer = GetName().GetParentRoot();
    const BalType limit = customer.GetCreditLimit();
    // No limit set, or an invoice that does not post: nothing to ask.
    if (!limit.HasFigure() || IsNoPost()) return kOk;
    const TargType& stored = *m_edit->oldT->GetTarget(0);
    // The stored version is part of the open balance only if it was posted to the same customer.
    // If the invoice came from another customer, its full amount is new to this one.
    const bool isCounted = stored.GetIsPosted() && stored.GetName().GetParentRoot() == customer;
    const BalType before = isCounted ? stored.GetForeignAmount() : BalType_ZERO_DOLLAR;
    const BalType added = GetAmount() - before;
    const BalType owed = ReadNameBalance(customer).open + added;
    // With a limit of 1000 and 900 open, of which this invoice is 200, raising it to 350 adds 150
    // and makes 1050: the user is asked. Raising it to 300 makes exactly 1000 and passes. A lower
    // or unchanged amount passes even if the limit is exceeded already.
    if (added <= BalType_ZERO_DOLLAR || owed <= limit) return kOk;
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskCreditLimit + 1), customer.GetName(),
                          Money2Str(owed).c_str(), Money2Str(limit).c_str());
    // Any answer but yes stops the save. kErrTold is returned because the user has already seen
    // the question.
    return GetConfirm()->Ask(kAskCreditLimit, question) == kConfirmYes ? kOk : kErrTold;
}

// --- Paying online ---

// A new one can be paid as its customer can, with or without a window.
void CInvoice::TakeUpName() {
    KindOf::TakeUpName();
    // Another customer on a stored invoice leaves its payment methods as they are.
    if (!GetRecNum()) SetPaymentMethodsOption(GetName().GetOnlinePaymentMethods());
}

int32_t CInvoice::GetPaymentNetworkOption() const {
    return GetMaster()->GetPaymentNetworkOption();
}
HRESULT CInvoice::SetPaymentNetworkOption(int32_t option, CBFunctor0 except) {
    // The setters here follow one pattern: the name of the getter, the old and the new value, and
    // a function that writes to the master. The name must match the getter.
    return Put("GetPaymentNetworkOption", except, GetPaymentNetworkOption(), option,
               [&] { GetMaster()->SetPaymentNetworkOption(option); });
}
bool CInvoice::GetPaymentNetworkAllowed() const {
    return GetMaster()->GetPaymentNetworkAllowed();
}
HRESULT CInvoice::SetPaymentNetworkAllowed(bool allowed, CBFunctor0 except) {
    return Put("GetPaymentNetworkAllowed", except, GetPaymentNetworkAllowed(), allowed,
               [&] { GetMaster()->SetPaymentNetworkAllowed(allowed); });
}
bool CInvoice::GetAllowOnlinePayment() const {
    return GetMaster()->GetAllowOnlinePayment();
}
HRESULT CInvoice::SetAllowOnlinePayment(bool allowed, CBFunctor0 except) {
    return Put("GetAllowOnlinePayment", except, GetAllowOnlinePayment(), allowed,
               [&] { GetMaster()->SetAllowOnlinePayment(allowed); });
}
int32_t CInvoice::GetPaymentMethodsOption() const {
    return GetMaster()->GetPaymentMethodsOption();
}
HRESULT CInvoice::SetPaymentMethodsOption(int32_t option, CBFunctor0 except) {
    return Put("GetPaymentMethodsOption", except, GetPaymentMethodsOption(), option,
               [&] { GetMaster()->SetPaymentMethodsOption(option); });
}
bool CInvoice::GetOnlineInvoiceFlag() const {
    return GetMaster()->GetOnlineInvoiceFlag();
}
HRESULT CInvoice::SetOnlineInvoiceFlag(bool isCurrent, CBFunctor0 except) {
    return Put("GetOnlineInvoiceFlag", except, GetOnlineInvoiceFlag(), isCurrent,
               [&] { GetMaster()->SetOnlineInvoiceFlag(isCurrent); });
}
HRESULT CInvoice::SetOnlineInvoiceId(const Util::TString& id, CBFunctor0 except) {
    // The getter returns a pointer, hence the dereference. The id is written to the e-invoice link
    // of the master.
    return Put("GetOnlineInvoiceId", except, *GetOnlineInvoiceId(), id,
               [&] { GetMaster()->SetEInvoiceLink(id); });
}

int32_t CInvoice::GetPastDueSetting() const {
    return GetMaster()->GetPastDueSetting();
}
HRESULT CInvoice::SetPastDueSetting(int32_t setting, CBFunctor0 except) {
    return Put("GetPastDueSetting", except, GetPastDueSetting(), setting,
               [&] { GetMaster()->SetPastDueSetting(setting); });
}

// --- Credits ---

bool CInvoice::HasAvailableCredits(bool prepayments) const {
    // Asks for a sum that is not zero, so the sign of the credits does not matter.
    return IsNonZero(SumOfOpenCredits(GetName(), GetAccount(), prepayments));
}

HRESULT CInvoice::LoadCredits(ARCreditsList& credits) {
    // Credits are looked up by customer, so without a name the list is left untouched.
    if (GetName().IsNotValid()) return kErrNoName;
    credits.Load(GetName(), GetAccount(), GetSourceTargRecNum());
    return kOk;
}

HRESULT CInvoice::SaveCreditToInvoiceLink(CInvoice* invoice, ARCreditsList& credits) {
    const uint32_t charge = invoice->GetSourceTargRecNum();
    // The charge line has no record number until the invoice is saved, and there is nothing to
    // link to before that.
    if (!charge) return kErrElementNotSaved;
    return credits.StoreLinksTo(charge) ? kOk : kErrLinkRefused;
}

// --- Estimate or sales order ---

uint32_t CInvoice::EstimateToLink() const {
    return FindLinkedTransaction(Trans(), kLinkEstimateInvoice);
}
uint32_t CInvoice::SalesOrderToLink(uint32_t order) const {
    return FindLinkedTransaction(Trans(), kLinkOrderInvoice, order);
}

static bool IsSaid(const char* text) {
    // Expects a pointer to text, not null; an empty text counts as not said.
    return *text != 0;
}
static bool IsSaid(const CAbstractEdListElement& element) {
    return element.IsValid();
}

void CInvoice::TakeOverHeader(const CSalesTransaction& order) {
    // Stays in force to the end of the function, so that what is set below counts as proposals and
    // not as the user's own choices.
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    // What the order leaves empty does not overwrite the invoice. The same holds for each field
    // below.
    if (IsSaid(order.GetAddress())) SetAddress(order.GetAddress());
    // Unlike the other fields, this one is checked against the choices made on the invoice. Text
    // and address id are taken together, so that they belong to the same address.
    if (IsSaid(order.GetShipTo()) && !GetChoices().Has("GetShipTo")) {
        SetShipTo(order.GetShipTo());
        SetShipToAddressId(order.GetShipToAddressId());
    }
    if (IsSaid(order.GetRefDoc())) SetRefDoc(order.GetRefDoc());
    if (IsSaid(order.GetTerms())) SetTerms(order.GetTerms());
    if (IsSaid(order.GetSalesRep())) SetSalesRep(order.GetSalesRep());
    if (IsSaid(order.GetClass())) SetClass(order.GetClass());
    if (IsSaid(order.GetShipVia())) SetShipVia(order.GetShipVia());
    if (IsSaid(order.GetFOB())) SetFOB(order.GetFOB());
    if (IsSaid(order.GetMemo())) SetMemo(order.GetMemo());
    if (IsSaid(order.GetCustomerMsg())) SetCustomerMsg(order.GetCustomerMsg());
    if (IsSaid(order.GetSalesTaxCode())) SetSalesTaxCode(order.GetSalesTaxCode());
    for (int32_t i = 0; i < kCustomNameFields; ++i) {
        if (IsSaid(order.GetNameCustFldDataAt(i))) SetNameCustFldDataAt(i, order.GetNameCustFldDataAt(i));
    }
    // A tax item nobody chose on the order is not carried over. Steps added below this line are
    // skipped for such orders.
    if (!order.GetMaster()->GetIsTaxChosen()) return;
    SetTxnSalesTaxItem(order.GetTxnSalesTaxItem());
    // Set explicitly, because the item above went in as a proposal, while on the order it was a
    // choice.
    GetMaster()->SetIsTaxChosen(true);  // by whoever wrote the order
}

// --- Lines ---
