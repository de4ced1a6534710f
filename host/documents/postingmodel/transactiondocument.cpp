/*
 * Reads and writes what a transaction has once for its printed form. The values live in the master
 * record, except for the class, which is on the source line. Getters read straight through, so
 * nothing is cached here. Most setters hand Put the getter's name, the old and new values and a
 * function that does the writing; watchers subscribe under that same name, so the two must match.
 * Addresses are kept as separate lines and are joined or split on the way.
 */
#include "host/documents/postingmodel/transactiondocument.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/addresstext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/screen/commandshell/arguments.h"

MasterType& TransactionDocument::Master() const {
    return *Trans().GetMaster();
}
TransactionSendForms* TransactionDocument::GetSendForms() const {
    return Trans().GetSendForms();
}

const CTerm& TransactionDocument::GetTerms() const {
    return Master().GetTerms();
}
HRESULT TransactionDocument::SetTerms(const CTerm& terms, CBFunctor0 except) {
    return Put("GetTerms", except, GetTerms(), terms, [&] { Master().SetTerms(terms); });
}
const CSalesRep& TransactionDocument::GetSalesRep() const {
    return Master().GetRepName();
}
HRESULT TransactionDocument::SetSalesRep(const CSalesRep& rep, CBFunctor0 except) {
    return Put("GetSalesRep", except, GetSalesRep(), rep, [&] { Master().SetRepName(rep); });
}
// Taken from the source line, unlike the terms or the sales rep, which come from the master.
const CClass& TransactionDocument::GetClass() const {
    return Source().GetClass();
}
HRESULT TransactionDocument::SetClass(const CClass& value, CBFunctor0 except) {
    return Put("GetClass", except, GetClass(), value, [&] { Source().SetClass(value); });
}
const char* TransactionDocument::GetRefDoc() const {
    return Master().GetRefDoc();
}
HRESULT TransactionDocument::SetRefDoc(const char* number, CBFunctor0 except) {
    return Put("GetRefDoc", except, GetRefDoc(), number, [&] { Master().SetRefDoc(number); });
}
const DateType32& TransactionDocument::GetShipDate() const {
    return Master().GetShipDate();
}
HRESULT TransactionDocument::SetShipDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetShipDate", except, GetShipDate(), date, [&] { Master().SetShipDate(date); });
}
const Util::TString& TransactionDocument::GetShipVia() const {
    return Master().GetShipVia();
}
HRESULT TransactionDocument::SetShipVia(const Util::TString& carrier, CBFunctor0 except) {
    return Put("GetShipVia", except, GetShipVia(), carrier, [&] { Master().SetShipVia(carrier); });
}
const Util::TString& TransactionDocument::GetFOB() const {
    return Master().GetFOB();
}
HRESULT TransactionDocument::SetFOB(const Util::TString& place, CBFunctor0 except) {
    return Put("GetFOB", except, GetFOB(), place, [&] { Master().SetFOB(place); });
}

// --- Addresses ---

Util::TString TransactionDocument::GetAddress() const {
    return JoinAddress(Master().GetAddress());
}
// Checks a typed text with ValidateTypedAddress, while SetAddress passes Put the result of
// ValidateAddressLines. The two can therefore judge the same text differently.
HRESULT TransactionDocument::ValidateAddress(const Util::TString& text) const {
    return ValidateTypedAddress(text);
}
// Compares whole texts: the stored lines are joined for the old value, and the new text is split
// only when it is written. The check runs before Put is entered, which receives just its result.
HRESULT TransactionDocument::SetAddress(const Util::TString& text, CBFunctor0 except) {
    return Put(
        "GetAddress", except, GetAddress(), text, [&] { Master().SetAddress(SplitAddress(text)); },
        ValidateAddressLines(text));
}
Util::TString TransactionDocument::GetShipTo() const {
    return JoinAddress(Master().GetShipAddress());
}
HRESULT TransactionDocument::ValidateShipTo(const Util::TString& text) const {
    return ValidateTypedAddress(text);
}
HRESULT TransactionDocument::SetShipTo(const Util::TString& text, CBFunctor0 except) {
    return Put(
        "GetShipTo", except, GetShipTo(), text, [&] { Master().SetShipAddress(SplitAddress(text)); },
        ValidateAddressLines(text));
}

const char* TransactionDocument::GetAddressLine(int32_t i) const {
    return Master().GetAddr(i);
}
// Reported under the name of the whole address, so whoever watches the address hears of a change
// to a single line. The old value handed over is that line alone.
HRESULT TransactionDocument::SetAddressLine(int32_t i, const char* text, CBFunctor0 except) {
    return Put("GetAddress", except, GetAddressLine(i), text, [&] { Master().SetAddr(i, text); });
}
const char* TransactionDocument::GetShipToLine(int32_t i) const {
    return Master().GetShipAddr(i);
}
HRESULT TransactionDocument::SetShipToLine(int32_t i, const char* text, CBFunctor0 except) {
    return Put("GetShipTo", except, GetShipToLine(i), text, [&] { Master().SetShipAddr(i, text); });
}
int32_t TransactionDocument::GetShipToAddressId() const {
    return Master().GetShipToAddressId();
}
// Writes directly, without Put, so nobody is told of it from here.
void TransactionDocument::SetShipToAddressId(int32_t id) {
    Master().SetShipToAddressId(id);
}

HRESULT TransactionDocument::SetShipToAddress(const Address& address) {
    // Each line ends with a line break, the last one too, and an empty line keeps its place: A,
    // nothing, B becomes A, two breaks, B and a break.
    std::string lines;
    for (const char* line : address.line) lines.append(line).push_back('\n');
    const HRESULT result = SetShipTo(lines.c_str());
    // The id follows only when the text was accepted; otherwise it would name an address that the
    // transaction doesn't show.
    if (SUCCEEDED(result)) SetShipToAddressId(address.id);
    return result;
}

void TransactionDocument::SetShippingDetails(CArguments& arguments, bool) const {
    const CName& customer = Source().GetName();
    arguments.PutString("Customer", customer.GetQualifiedName().c_str());
    arguments.PutString("Company", customer.GetCompanyName());
    arguments.PutString("Phone", customer.GetPhone());
    arguments.PutString("Email", customer.GetEmail());
    for (int32_t n = 0; n < AddressLines::kCount; ++n)
        arguments.PutString(("Address" + std::to_string(n + 1)).c_str(), GetShipToLine(n));
    arguments.PutString("TxnNumber", Source().GetDocument());
    arguments.PutLong("RecNum", int32_t(Master().GetRecNum()));
    Util::TString carrier;
    // A carrier that the caller already put in wins. The transaction's own fills the gap only if
    // it isn't empty.
    if (!arguments.GetString("Carrier", carrier) && !GetShipVia().IsEmpty())
        arguments.PutString("Carrier", GetShipVia().c_str());
}

// --- Fields that the company defined ---

const char* TransactionDocument::GetNameCustFldDataAt(int32_t i) const {
    return Master().GetCustFieldDataAt(i);
}
HRESULT TransactionDocument::SetNameCustFldDataAt(int32_t i, const char* text, CBFunctor0 except) {
    // Has to come before Put, because the old value is read with this index while the arguments
    // are being prepared. With twelve fields, 11 is accepted and 12 refused.
    if (i < 0 || i >= kCustomNameFields) return kErrBadArgument;
    return Put("GetNameCustFldDataAt", except, GetNameCustFldDataAt(i), text ? text : "",
               [&] { Master().SetCustFieldDataAt(i, text); });
}
FOBinderVoidStar* TransactionDocument::NameCustFieldBinder(int32_t i) {
    using Self = TransactionDocument;
    // The binder keeps a pointer to this document, so the document has to outlive it. The text
    // type has room for 30 characters and the closing zero. Subscriptions carry no index: all the
    // fields share one name, so a binder for field 3 is also told when field 7 changes.
    return new FOIndexedBinder<char[31]>(
        i, {this, &Self::SetNameCustFldDataAt}, {this, &Self::GetNameCustFldDataAt},
        {this, &Self::AdviseNameCustFldData}, {this, &Self::UnadviseNameCustFldData});
}
HRESULT TransactionDocument::ValidateRequiredNameFields() const {
    CustItemFieldDfnTag fields[kCustomNameFields];
    GetCustomNameFields(fields);
    for (const CustItemFieldDfnTag& field : fields) {
        // Stops at the first required field that is empty. The returned code carries the field's
        // id, from which CTransaction::GetErrorText finds the name to show.
        if (field.isRequired && !*GetNameCustFldDataAt(field.id))
            return CustomFieldsDataType::NameFieldEmpty(field.id);
    }
    return kOk;
}

// --- Template, sending, tax code ---

const CCustomStyle& TransactionDocument::GetCustomStyle() const {
    return Master().GetCustomStyle();
}
HRESULT TransactionDocument::SetCustomStyle(const CCustomStyle& style, CBFunctor0 except) {
    return Put("GetCustomStyle", except, GetCustomStyle(), style, [&] { Master().SetCustomStyle(style); });
}
bool TransactionDocument::GetPending() const {
    return Master().GetIsPending();
}
HRESULT TransactionDocument::SetPending(bool pending, CBFunctor0 except) {
    return Put("GetPending", except, GetPending(), pending, [&] { Master().SetIsPending(pending); });
}
int32_t TransactionDocument::GetToBeSent() const {
    return Master().GetToBeSent();
}
// A number, not a yes or no: 1 is by mail, and voiding sets it to 0.
HRESULT TransactionDocument::SetToBeSent(int32_t how, CBFunctor0 except) {
    return Put("GetToBeSent", except, GetToBeSent(), how, [&] { Master().SetToBeSent(how); });
}
bool TransactionDocument::GetToBeMailed() const {
    return Master().GetToBeMailed();
}
// Kept apart from GetToBeSent, so neither setter touches the other's value; voiding has to clear
// both.
HRESULT TransactionDocument::SetToBeMailed(bool onPaper, CBFunctor0 except) {
    return Put("GetToBeMailed", except, GetToBeMailed(), onPaper, [&] { Master().SetToBeMailed(onPaper); });
}
const CSalesTaxCode& TransactionDocument::GetSalesTaxCode() const {
    return Master().GetSalesTaxCode();
}
HRESULT TransactionDocument::SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0 except) {
    return Put("GetSalesTaxCode", except, GetSalesTaxCode(), code, [&] { Master().SetSalesTaxCode(code); });
}
