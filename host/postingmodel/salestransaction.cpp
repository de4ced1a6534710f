/*
 * Fills in a sale from its customer and keeps dependent values in step. SetDefaults gives it the
 * receivables account and the default template. Later Stored hears the getter's name of each
 * stored property: a new name brings the customer's data along, new terms or a new date move the
 * due date. Validate asks for a name and at least one item line.
 */
#include "host/postingmodel/salestransaction.h"

using namespace KxEnumerations;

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

CFormStyle* CSalesTransaction::GetFormStyle() const {
    // The style is made at the first question and again once the template differs. The reset
    // deletes the old one, so don't keep the pointer across a change of template.
    if (!m_formStyle || !(m_formStyle->m_GetCustomStyle() == GetCustomStyle())) {
        CCustomStyle record = GetCustomStyle();
        m_formStyle.reset(StyleNew(TemplateTypeOfView(GetTViewType()), &record, 1));
    }
    return m_formStyle.get();
}

void CSalesTransaction::SetDefaults() {
    CAccnt receivables;
    receivables.FindSpecial(kSpecialReceivables, kMakeMissing);
    Source().SetAccnt(receivables);
    CCustomStyle style;
    ELStyleGetDefaultForView(&style, GetTViewType(), 0);
    GetMaster()->SetCustomStyle(style);
}

void CSalesTransaction::Stored(const char* getter) {
    CTransaction::Stored(getter);
    // As a string_view the name is compared by its text; comparing the bare pointers would compare
    // addresses.
    const std::string_view stored = getter;
    if (stored == "GetName") TakeUpCustomer();
    if (stored == "GetTerms" || stored == "GetDate") SetDueDate(GetTerms().CalculateDueDate(GetDate()));
}

void CSalesTransaction::TakeUpCustomer() {
    const CName& customer = GetName();
    // Replaces all lines of both addresses, also those filled in before, so nothing of the
    // previous customer remains.
    for (int32_t line = 0; line < AddressLines::kCount; ++line) {
        SetAddressLine(line, customer.GetAddr(line));
        SetShipToLine(line, customer.GetShipAddr(line));
    }
    SetTerms(customer.GetTerms());
    SetSalesRep(customer.GetSalesRep());
    SetSalesTaxCode(customer.GetSalesTaxCode());
}

HRESULT CSalesTransaction::Validate() const {
    if (GetName().IsNotValid()) return kErrNoName;
    return GetItemTargetCount() ? kOk : kErrNoLines;
}

CTarget* CSalesTransaction::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CSalesItemTarget(this, line)
                                      : CTransaction::NewTarget(line, group);
}
