/*
 * Lets the user pick one of a customer's card payments whose authorization is still open. InitCrit
 * collects the record numbers of these payments as the criteria for the base class's list. A
 * change of customer passes OnValidateField first, and OnDataChanged then fills the list anew.
 */
#include "src/receivables/availableauthorizations.h"

#include "host/books/postingkernel/mastertype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kLayout = 5712, kCustomer = 5713, kList = 5714;

}  // namespace

AvailableAuthorizationsDialog::AvailableAuthorizationsDialog(const CName& customer)
    : TxListSelectDlg(GetTabrixInstance(), kLayout, kList, kPickOne, customer) {}

bool AvailableAuthorizationsDialog::CustomerHasOpenAuthorizations(const CName& customer) {
    // The temporary dialog only carries the criteria to the base class's question; FormWinCreate
    // is not called here.
    return AvailableAuthorizationsDialog(customer).HasAnyTxn(customer);
}

int16_t AvailableAuthorizationsDialog::FormWinCreate() {
    constexpr int32_t kCustomers = 1 + KxEnumerations::kNameCustomer;
    // Stands as the answer unless the form writes another button into it.
    int16_t button = kObjCancel;
    auto* dialog = static_cast<TxListSelectDlg*>(this);
    ::FormWinCreate(m_module, m_form, &FormProc, dialog, nullptr, dialog, 1, &button,
                    {{kCustomer, kFieldElement, &m_name, kCustomers},
                     {kList, kFieldList, &m_selectedRow, int32_t(GetFOListStyleForForm())}});
    m_window = nullptr;
    return button;
}

void AvailableAuthorizationsDialog::GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) {
    columns.insert(columns.end(), {{kTxlDate}, {kTxlAmount}, {kTxlName}});
}

void AvailableAuthorizationsDialog::InitCrit(TCritType& criteria) {
    criteria.SetView(TViewBitset(TVIEW_APPPAY));
    criteria.flags |= TCritType::kNonPosting;
    // Created before the query runs, so the criteria hold a record set even when no payment
    // qualifies.
    criteria.records = SetCreate(0, 1);
    // The plus makes view an expression, a common way to keep an index on that column from being
    // chosen; the comparison itself gives the same result.
    Sql payments("SELECT master FROM line WHERE name = ? AND place = 0 AND +view = ?");
    for (payments.With(GetName().GetRecNum(), TVIEW_APPPAY); payments.Next();) {
        const MasterType payment(uint32_t(payments.Int(0)), kFeatureLookOnly, TVIEW_APPPAY);
        if (CARCreditCardPmtData::IsOpenAuthorization(payment))
            SetAddElem(criteria.records, payment.GetRecNum());
    }
}

bool AvailableAuthorizationsDialog::OnValidateField(int16_t field, FormObjTag* object, const void* value,
                                                    bool, bool) {
    const auto* customer = field == kCustomer ? static_cast<const CName*>(value) : nullptr;
    // Only a real change to another valid customer needs ValidateNameChange; other fields, an
    // empty entry and the same name pass at once.
    if (!customer || customer->IsNotValid() || *customer == GetName() || ValidateNameChange(*customer))
        return true;
    object->procedure(object, kObjMsgRevert, 0, 0);
    return false;
}

void AvailableAuthorizationsDialog::OnDataChanged(int16_t field) {
    if (field != kCustomer) return;
    RefreshList(kFormListFill, true);
    // The earlier selection belonged to the former customer's rows, so the choice is set anew
    // after the refill.
    FOTxlChoose(m_list, 0);
}
