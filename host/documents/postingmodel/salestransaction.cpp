#include "host/documents/postingmodel/salestransaction.h"

#include "host/books/catalogmodel/customfields.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

CSalesTransaction::CSalesTransaction(TEditTag* edit) : CTransaction(edit) {
    AdviseAmount(CBFunctor0(this, &CSalesTransaction::BalanceChanged));
}

const Util::TString& CSalesTransaction::GetCustomerMsg() const {
    return GetMaster()->GetCustomerMsg();
}
HRESULT CSalesTransaction::SetCustomerMsg(const Util::TString& message, CBFunctor0 except) {
    return Put("GetCustomerMsg", except, GetCustomerMsg(), message,
               [&] { GetMaster()->SetCustomerMsg(message); });
}
bool CSalesTransaction::GetIsOpeningBalance() const {
    return GetMaster()->GetIsOpeningBalTxn();
}

// --- What is still to be paid ---

BalType CSalesTransaction::GetBalanceDue() const {
    return OpenTargetBalance(&Source(), 1);
}
BalType CSalesTransaction::GetHomeBalanceDue() const {
    return OpenTargetBalance(&Source(), 0);
}
BalType CSalesTransaction::GetAppliedPayments() const {
    return GetAmount() - GetBalanceDue();
}

// What doesn't post can't have been paid, nor pay anything.
HRESULT CSalesTransaction::SetPending(bool pending, CBFunctor0 except) {
    return pending && IsNonZero(GetAppliedPayments()) ? kErrPending
                                                      : CTransaction::SetPending(pending, except);
}

void CSalesTransaction::BalanceChanged() {
    for (const char* getter : {"GetAppliedPayments", "GetBalanceDue", "GetHomeBalanceDue"}) Tell(getter);
}

void CSalesTransaction::Loaded() {
    BalanceChanged();
}

// Another transaction has paid something of this one, or takes its payment back.
void CSalesTransaction::Notify(const CNotifyDataTransChanged* data) {
    const bool isLinkedAnew = data->kind == kTransChanged && !data->edit;
    if (isLinkedAnew && data->recNum && data->recNum == GetRecNum()) BalanceChanged();
}

// --- The customer ---

void CSalesTransaction::SetDefaults() {
    if (GetAccount().GetType() != kAccntReceivable) {  // the company has not chosen one for new sales
        CAccnt receivables;
        receivables.FindSpecial(kSpecialReceivables, kMakeMissing);
        Source().SetAccnt(receivables);
    }
    CCustomStyle style;
    ELStyleGetDefaultForView(&style, GetTViewType(), 0);
    GetMaster()->SetCustomStyle(style);
    TakeUpSalesTax();
}

void CSalesTransaction::Stored(const char* getter) {
    CTransaction::Stored(getter);
    const std::string_view stored = getter;
    if (stored == "GetName") TakeUpCustomer();
    if (stored == "GetSalesTaxCode") TakeUpTaxCode();
    if (stored == "GetExchangeRate") BalanceChanged();  // in the home currency
    if (stored == "GetTerms" || stored == "GetDate") SetDueDate(GetTerms().CalculateDueDate(GetDate()));
}

void CSalesTransaction::TakeUpCustomer() {
    const CName customer = GetName();
    for (int32_t line = 0; line < AddressLines::kCount; ++line) {
        SetAddressLine(line, customer.GetAddrOnForms(line));
        SetShipToLine(line, customer.GetShipAddr(line));
    }
    TakeUpCurrency(customer.GetCurrency());
    if (!GetRecNum()) TakeUpPrices();  // he may have a price level; what is stored was agreed on
    SetTerms(customer.GetTerms());
    if (GetDueDate().IsZero()) SetDueDate(GetDate());  // he has no terms
    SetSalesRep(customer.GetSalesRep());
    if (customer.GetClassField().IsValid()) SetClass(customer.GetClassField());
    SetSalesTaxCode(customer.GetSalesTaxCode());
    for (int32_t i = 0; i < kCustomNameFields; ++i) SetNameCustFldDataAt(i, customer.GetCustFieldData(i));
    TakeUpSalesTax();
}

// What he owes stands on the receivables account of his currency.
void CSalesTransaction::TakeUpCurrency(const CCurrency& currency) {
    if (currency.IsNotValid() || currency == GetCurrencyHelper()->GetCurrency()) return;
    GetCurrencyHelper()->ChooseCurrency(currency);
    if (GetAccount().GetType() != kAccntReceivable) return;
    CAccnt receivables;
    if (receivables.FindSpecial(kSpecialReceivables, kMakeMissing, 0, &currency)) SetAccount(receivables);
}

CSalesTaxCode CSalesTransaction::GetTaxCodeFor(const CItem& item) const {
    const CSalesTaxCode& own = GetSalesTaxCode();
    return own.IsValid() && !own.GetIsTaxable() && item.GetSalesTaxCode().GetIsTaxable()
               ? own
               : item.GetSalesTaxCode();
}

void CSalesTransaction::TakeUpTaxCode() {
    const LinesEdit edit(this);
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        CItemTarget* line = GetItemTarget(row);
        line->SetSalesTaxCode(GetTaxCodeFor(line->GetItem()));
    }
}

// Below zero an invoice would be a credit memo, and that an invoice: whoever reads them tells them by the
// sign.
HRESULT CSalesTransaction::Validate() const {
    if (GetName().IsNotValid()) return kErrNoName;
    if (!GetItemTargetCount()) return kErrNoLines;
    const bool isBelowZero = IsNonZero(GetAmount()) && GetAmount().IsNegative() != (GetLineSign() > 0);
    return isBelowZero ? kErrBelowZero : ValidateRequiredNameFields();
}

// --- Lines ---

void CSalesTransaction::CheckLineQuantity(CTarget* line, bool) {
    const bool isSeen = GetConfirm() && GetConfirm()->GetFormWin();  // else there is nobody to warn
    if (!isSeen || !ReducesStock() || !GetFormsLibrary().InvoiceCheckInventory) return;
    for (int32_t index = 1; index < GetTargetCount(); ++index) {
        const TargType* stored = Trans().GetTarget(index);
        if (stored->GetTarget() != line) continue;
        GetFormsLibrary().InvoiceCheckInventory(m_edit, index, stored->GetQuantity());
        return;
    }
}

CTarget* CSalesTransaction::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CSalesItemTarget(this, line)
                                      : CTransaction::NewTarget(line, group);
}
