#include "host/books/catalogmodel/name.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "host/books/catalogmodel/addressonforms.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/custtype.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"

using namespace KxEnumerations;

namespace {

constexpr size_t kEmailSize = 1024;

struct NameFields : EdListFields {
    Number type{this, "type"};
    Text company{this, "company"};
    Text printAs{this, "print_as"};
    Text accountNumber{this, "account_number"};
    Flag directDeposit{this, "direct_deposit"};
    Text depositAccount{this, "deposit_account"};
    Text address[kAddressLines] = {
        {this, "address1"}, {this, "address2"}, {this, "address3"}, {this, "address4"}, {this, "address5"}};
    Text shipTo[kAddressLines] = {
        {this, "ship_to1"}, {this, "ship_to2"}, {this, "ship_to3"}, {this, "ship_to4"}, {this, "ship_to5"}};
    Text shipToName{this, "ship_to_name"};
    Text otherShipTo{this, "other_ship_to"};  // the addresses after the default one
    Text phone{this, "phone"};
    Text email{this, "email"};
    Text notes{this, "notes", EdListFieldUse::kNoWindow};
    Record currency{this, "currency", kCurrencyList};
    Record classRecord{this, "class", kClassList};
    Record terms{this, "terms", kTermList};
    Record taxCode{this, "tax_code", kSalesTaxCodeList};
    Record salesRep{this, "sales_rep", kSalesRepList};
    Record payMeth{this, "pay_meth", kPayMethList};
    Record priceLevel{this, "price_level", kPriceLevelList};
    Record customerType{this, "customer_type", kCustTypeList};
    Record taxItem{this, "tax_item", kItemList};
    Money creditLimit{this, "credit_limit"};
    Date timePaidUntil{this, "time_paid_until"};
    Flag transmitMemo{this, "transmit_memo"};
    Number sendMethod{this, "send_method"};
    Number onlinePayment{this, "online_payment"};
    Number invoicePayment{this, "invoice_payment"};
    Text custom[kCustomNameFields] = {{this, "custom1"},  {this, "custom2"},  {this, "custom3"},
                                      {this, "custom4"},  {this, "custom5"},  {this, "custom6"},
                                      {this, "custom7"},  {this, "custom8"},  {this, "custom9"},
                                      {this, "custom10"}, {this, "custom11"}, {this, "custom12"}};
};
const NameFields kFields;

const char* TitleOfField(const EdListField& field) {
    static CustItemFieldDfnTag defined[kCustomNameFields];
    for (int32_t i = 0; i < kCustomNameFields; ++i) {
        if (&field != &kFields.custom[i]) continue;
        GetCustomNameFields(defined);
        return defined[i].inUse ? defined[i].name : "";
    }
    return nullptr;
}

EdListTag g_names({
    .number = kNameList,
    .table = "name",
    .title = "Names",
    .single = "name",
    .fields = kFields,
    .make = &MakeEdListElement<CName>,
    .type = &kFields.type,
    .types = kNameOther + 1,
    .currency = &kFields.currency,
    .titleOf = &TitleOfField,
});

bool IsLine(int32_t line) {
    return line >= 0 && line < kAddressLines;
}

// --- Ship-to addresses after the default one stand in one text: each is its number, name and lines ---

constexpr int32_t kDefaultShipTo = 1;
constexpr char kEndOfField = '\x1F', kEndOfAddress = '\x1E';

std::string Encoded(const Address& address) {
    std::string text = std::to_string(address.id) + kEndOfField + address.name + kEndOfField;
    for (const char* line : address.line) text.append(line).push_back(kEndOfField);
    return text + kEndOfAddress;
}

std::string_view TakeUntil(std::string_view& text, char end) {
    const std::string_view part = text.substr(0, text.find(end));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return part;
}

std::vector<Address> Decoded(std::string_view text) {
    std::vector<Address> addresses;
    while (!text.empty()) {
        std::string_view fields = TakeUntil(text, kEndOfAddress);
        Address& address = addresses.emplace_back();
        address.id = std::atoi(std::string(TakeUntil(fields, kEndOfField)).c_str());
        Util::CopyText(address.name, std::string(TakeUntil(fields, kEndOfField)).c_str());
        for (auto& line : address.line)
            Util::CopyText(line, std::string(TakeUntil(fields, kEndOfField)).c_str());
    }
    return addresses;
}

}  // namespace

EdListTag* GetNameListPtr() {
    return &g_names;
}

CName::CName(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_names, recNum) {}

NameTypeType CName::GetType() const {
    return NameTypeType(Get(kFields.type));
}
HRESULT CName::SetType(NameTypeType type, CBFunctor0) {
    return Set(kFields.type, type);
}

CName CName::GetParent() const {
    return CName(GetParentRecNum());
}
CName CName::GetParentRoot() const {
    CName root = *this;
    while (root.HasAParent()) root = root.GetParent();
    return root;
}

const char* CName::GetCompanyName() const {
    return Get(kFields.company);
}
HRESULT CName::SetCompanyName(const char* text, CBFunctor0) {
    return Set(kFields.company, text);
}
const char* CName::GetPayToTheOrderOfName() const {
    const char* printAs = Get(kFields.printAs);
    if (*printAs) return printAs;
    return HasAParent() ? GetParent().GetPayToTheOrderOfName() : GetName();  // the list keeps the texts
}
const char* CName::GetDirectDepositAccntNum() const {
    return Get(kFields.depositAccount);
}
HRESULT CName::SetDirectDepositAccntNum(const char* number) {
    const HRESULT result = Set(kFields.depositAccount, number);
    return FAILED(result) ? result : Set(kFields.directDeposit, *number != 0);
}
bool CName::IsVendorSetupforDirectDeposit() const {
    return IsValid() && GetType() == kNameVendor && Get(kFields.directDeposit);
}
const char* CName::GetNoteOrAccNum() const {
    return Get(kFields.accountNumber);
}
const char* CName::GetCustFieldData(int32_t field) const {
    return field >= 0 && field < kCustomNameFields ? Get(kFields.custom[field]) : "";
}
const char* CName::GetAddr(int32_t line) const {
    return IsLine(line) ? Get(kFields.address[line]) : "";
}
// A street that is called like him has a number.
static bool Names(const std::string& line, const std::string& whom) {
    const size_t at = whom.empty() ? line.npos : line.find(whom);
    if (at == line.npos) return false;
    const std::string before = line.substr(0, at), after = line.substr(at + whom.size());
    return after.starts_with(',') || (before + after).find_first_of("0123456789") == line.npos;
}
Address OnForms(const CName& whose, Address address) {
    const CName addressee = whose.GetParentRoot();
    const std::string company = addressee.GetCompanyName(), name = addressee.GetName();
    // "Doe, Jane" may stand in his address as "Jane Doe".
    const std::string word = name.substr(0, name.find_first_of(",:"));
    std::vector<std::string> lines(std::begin(address.line), std::end(address.line));
    const bool isNamed = std::ranges::any_of(
        lines, [&](const std::string& line) { return Names(line, word) || Names(line, company); });
    std::erase(lines, "");
    if (isNamed || lines.empty() || lines.size() == kAddressLines) return address;
    lines.insert(lines.begin(), company.empty() ? name : company);
    lines.resize(kAddressLines);
    for (size_t n = 0; n < lines.size(); ++n) Util::CopyText(address.line[n], lines[n].c_str());
    return address;
}
Address ShipToOnForms(const CName& name) {
    Address address;
    for (int32_t n = 0; n < kAddressLines; ++n) Util::CopyText(address.line[n], name.GetShipAddr(n));
    return OnForms(name, address);
}
Util::TString CName::GetAddrOnForms(int32_t line) const {
    Address address;
    for (int32_t n = 0; n < kAddressLines; ++n) Util::CopyText(address.line[n], GetAddr(n));
    const bool isEmpty = std::ranges::all_of(address.line, [](const char* text) { return !*text; });
    if (isEmpty && IsJob()) return GetParent().GetAddrOnForms(line);
    return IsLine(line) ? OnForms(*this, address).line[line] : "";
}
const char* CName::GetShipAddr(int32_t line) const {
    return IsLine(line) ? Get(kFields.shipTo[line]) : "";
}
HRESULT CName::SetAddr(int32_t line, const char* text) {
    return IsLine(line) ? Set(kFields.address[line], text) : kErrBadArgument;
}
HRESULT CName::SetShipAddr(int32_t line, const char* text) {
    return IsLine(line) ? Set(kFields.shipTo[line], text) : kErrBadArgument;
}
std::vector<Address> CName::GetShipToAddresses() const {
    std::vector<Address> addresses = Decoded(Get(kFields.otherShipTo));
    Address first{.id = kDefaultShipTo};
    bool isGiven = *Get(kFields.shipToName) != 0;
    for (int32_t line = 0; line < kAddressLines; ++line) {
        Util::CopyText(first.line[line], GetShipAddr(line));
        isGiven |= *first.line[line] != 0;
    }
    if (!isGiven) return addresses;
    const char* name = Get(kFields.shipToName);
    Util::CopyText(first.name, *name ? name : "Ship To 1");
    addresses.insert(addresses.begin(), first);
    return addresses;
}
int32_t CName::GetDefaultShipToAddress() const {
    return GetShipToAddress(kDefaultShipTo) ? kDefaultShipTo : 0;
}
std::optional<Address> CName::GetShipToAddress(int32_t id) const {
    for (const Address& address : GetShipToAddresses()) {
        if (address.id == id) return address;
    }
    return std::nullopt;
}
void CName::SetShipToAddress(Address& address) {
    std::vector<Address> others = Decoded(Get(kFields.otherShipTo));
    if (address.id == 0) {
        address.id = kDefaultShipTo;
        for (const Address& other : GetShipToAddresses()) address.id = std::max(address.id, other.id + 1);
    }
    if (address.id == kDefaultShipTo) {
        Set(kFields.shipToName, address.name);
        for (int32_t line = 0; line < kAddressLines; ++line) SetShipAddr(line, address.line[line]);
        return;
    }
    auto known = std::ranges::find(others, address.id, &Address::id);
    (known == others.end() ? others.emplace_back() : *known) = address;
    std::string text;
    for (const Address& other : others) text += Encoded(other);
    Set(kFields.otherShipTo, text.c_str());
}
void CName::ReInitShipToData() {
    SetRecNum(GetRecNum());
}

const char* CName::GetPhone() const {
    return Get(kFields.phone);
}
HRESULT CName::SetPhone(const char* text, CBFunctor0) {
    return Set(kFields.phone, text);
}
const char* CName::GetEmail(char* buffer1024) const {
    const char* email = Get(kFields.email);
    if (!buffer1024) return email;
    Util::CopyText(buffer1024, kEmailSize, email);
    return buffer1024;
}
const char* CName::GetNotes() const {
    return Get(kFields.notes);
}
HRESULT CName::SetNotes(const char* text) {
    return Set(kFields.notes, text);
}
Util::TString CName::GetMailAddress() const {
    CName recipient = *this;
    while (!*recipient.GetEmail() && recipient.HasAParent()) recipient = recipient.GetParent();
    return recipient.GetEmail();
}
HRESULT CName::SetEmail(const char* text, CBFunctor0) {
    return Set(kFields.email, text);
}

CCurrency CName::GetCurrency() const {
    return CCurrency(Get(kFields.currency));
}
HRESULT CName::SetCurrency(const CCurrency& currency, CBFunctor0) {
    return Set(kFields.currency, currency.GetRecNum());
}
CClass CName::GetClassField() const {
    return CClass(Get(kFields.classRecord));
}
CPriceLevel CName::GetPriceLevel() const {
    CName payer = *this;
    while (!payer.Get(kFields.priceLevel) && payer.HasAParent()) payer = payer.GetParent();
    return CPriceLevel(payer.Get(kFields.priceLevel));
}
HRESULT CName::SetPriceLevel(const CPriceLevel& level, CBFunctor0) {
    return Set(kFields.priceLevel, level.GetRecNum());
}
HRESULT CName::SetClassField(const CClass& record, CBFunctor0) {
    return Set(kFields.classRecord, record.GetRecNum());
}
CTerm CName::GetTerms() const {
    return CTerm(GetParentRoot().Get(kFields.terms));
}
HRESULT CName::SetTerms(const CTerm& terms, CBFunctor0) {
    return Set(kFields.terms, terms.GetRecNum());
}
CSalesTaxCode CName::GetSalesTaxCode() const {
    return CSalesTaxCode(GetParentRoot().Get(kFields.taxCode));
}
HRESULT CName::SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0) {
    return Set(kFields.taxCode, code.GetRecNum());
}
CItem CName::GetSalesTaxItem() const {
    return CItem(GetParentRoot().Get(kFields.taxItem));
}
HRESULT CName::SetSalesTaxItem(const CItem& tax, CBFunctor0) {
    return Set(kFields.taxItem, tax.GetRecNum());
}
CSalesRep CName::GetSalesRep() const {
    return CSalesRep(GetParentRoot().Get(kFields.salesRep));
}
HRESULT CName::SetSalesRep(const CSalesRep& rep, CBFunctor0) {
    return Set(kFields.salesRep, rep.GetRecNum());
}
bool CName::IsNonEmployee() const {
    return IsValid() && (GetType() == kNameVendor || GetType() == kNameOther);
}
DateType32 CName::GetNonEmployeePayPeriodEndDate() const {
    return Get(kFields.timePaidUntil);
}
HRESULT CName::SetNonEmployeePayPeriodEndDate(DateType32 date) {
    return Set(kFields.timePaidUntil, date);
}
bool CName::GetTransmitMemo() const {
    return Get(kFields.transmitMemo);
}
bool CName::IsUsedInTaxItem() const {
    return Sql("SELECT 1 FROM item WHERE vendor = ? AND type = ?").With(GetRecNum(), kItemSalesTax).Next();
}
BalType CName::GetCreditLimit() const {
    return GetParentRoot().Get(kFields.creditLimit);
}
HRESULT CName::SetCreditLimit(const BalType& limit, CBFunctor0) {
    return Set(kFields.creditLimit, limit);
}
CPayMeth CName::GetPayMeth() const {
    return CPayMeth(Get(kFields.payMeth));
}
HRESULT CName::SetPayMeth(const CPayMeth& method, CBFunctor0) {
    return Set(kFields.payMeth, method.GetRecNum());
}

int32_t CName::GetPreferredSendMethod() const {
    return GetParentRoot().Get(kFields.sendMethod);
}
HRESULT CName::SetPreferredSendMethod(int32_t method, CBFunctor0) {
    return Set(kFields.sendMethod, method);
}
ECustomerStavnet CName::GetStavnetSettingsInfo() const {
    return ECustomerStavnet(Get(kFields.onlinePayment));
}
HRESULT CName::SetStavnetSettingsInfo(ECustomerStavnet setting, CBFunctor0) {
    return Set(kFields.onlinePayment, setting);
}
EInvoicePaymentPrefOption CName::GetEInvoicePaymentOptions() const {
    return EInvoicePaymentPrefOption(Get(kFields.invoicePayment));
}
HRESULT CName::SetEInvoicePaymentOptions(EInvoicePaymentPrefOption option, CBFunctor0) {
    return Set(kFields.invoicePayment, option);
}

// A job without a setting of its own pays as its customer does, and he as the company lets all others.
int32_t CName::GetOnlinePaymentMethods() const {
    switch (GetEInvoicePaymentOptions()) {
        case EINVOICE_PAYMENT_PREF_OFF:
            return EINVOICE_PAYMENT_TURNED_OFF;
        case EINVOICE_PAYMENT_PREF_BANK_ON:
            return EINVOICE_PAYMENT_BANK_ON;
        case EINVOICE_PAYMENT_PREF_CARD_ON:
            return EINVOICE_PAYMENT_CARD_ON;
        case EINVOICE_PAYMENT_PREF_BANK_CARD_ON:
            return EINVOICE_PAYMENT_BANK_CARD_ON;
        default:
            return HasAParent() ? GetParent().GetOnlinePaymentMethods()
                                : SalesPrefs().GetEInvoiceCompanyPaymentOption();
    }
}
bool CName::GetEInvoicePaymentCCardBinder() const {
    return (GetOnlinePaymentMethods() & EINVOICE_PAYMENT_CARD_ON) != 0;
}
bool CName::GetEInvoicePaymentBankBinder() const {
    return (GetOnlinePaymentMethods() & EINVOICE_PAYMENT_BANK_ON) != 0;
}

BalType CName::GetEndingBal() const {
    return BalanceAlone(BalanceOf::kName, *this);
}
BalType CName::GetTotalEndingBal() const {
    return BalanceWithDescendants(BalanceOf::kName, *this);
}

// What a vendor is owed is shown as what it is, like the debts among the accounts.
BalType CName::GetListBalance() const {
    return GetType() == kNameVendor ? BalNegate(GetTotalEndingBal()) : GetTotalEndingBal();
}

// A new job pays in its customer's currency.
HRESULT CName::SetDataBeforeValidate() {
    CName parent = GetParent();
    if (IsNew() && parent.IsValid()) {
        SetType(parent.GetType());
        SetCurrency(parent.GetCurrency());
    }
    return GetCurrency().IsValid() ? kOk : SetCurrency(GetHomeCurrency());
}

HRESULT CName::CheckData() const {
    HRESULT result = CAbstractEdListElement::CheckData();
    if (FAILED(result)) return result;
    CCurrency currency = GetCurrency();
    CName parent = GetParent();
    if (parent.IsValid() && (GetType() != kNameCustomer || !(parent.GetCurrency() == currency))) {
        return kErrElementParentIllegal;
    }
    bool mayBeForeign = GetType() == kNameCustomer || GetType() == kNameVendor;
    return mayBeForeign || currency == GetHomeCurrency() ? kOk : kErrElementFixed;
}
