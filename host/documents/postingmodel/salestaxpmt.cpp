/*
 * Keeps a sales tax payment consistent while it is edited and checks it as a whole before it
 * counts as complete. Setters and their validators refuse a wrong amount, account or payee one at
 * a time, but let an empty account or name through so that a form can be filled in any order.
 * Validate then insists on both and on a balance of zero. The payee is copied onto the lines, both
 * when one is added and when the name changes later.
 */
#include "host/documents/postingmodel/salestaxpmt.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/target.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kSalesTaxPayment = TransactionKind::Of<CSalesTaxPmt>({TVIEW_SALESTAXPMT});

}  // namespace

// The payee stands in for the agency of a tax that has none.
HRESULT CSalesTaxPmtItemTarget::ValidateItem(const CItem& item) const {
    // Turns just this one error into success; every other refusal by ValidateSingleTaxItem still
    // reaches the caller.
    const HRESULT refused = ValidateSingleTaxItem(item);
    return refused == kErrTaxItemNoAgency ? kOk : refused;
}
HRESULT CSalesTaxPmtItemTarget::SetItem(const CItem& item, CBFunctor0 except) {
    return Put(
        "GetItem", except, GetItem(), item, [&] { m_line->SetItem(item); }, ValidateElement(item));
}

void CSalesTaxPmt::SetStatus(ClearedState state) {
    Source().SetCleared(state);
}

CTarget* CSalesTaxPmt::NewTarget(TargType* line, LineGroup) {
    return new CSalesTaxPmtItemTarget(this, line);
}
CSalesTaxPmtItemTarget* CSalesTaxPmt::GetLine(int32_t row) const {
    return static_cast<CSalesTaxPmtItemTarget*>(GetTargetAt(row));
}

// Each step runs only if the one before succeeded, and the first error is returned. The amount
// comes last, so a line that was refused its account, name or item never gets one.
HRESULT CSalesTaxPmt::AddLine(const CItem& tax, const BalType& paid) {
    CTarget* added = nullptr;
    HRESULT result = AddTarget(&added);
    auto* line = static_cast<CSalesTaxPmtItemTarget*>(added);
    if (SUCCEEDED(result))
        result = line->SetAccnt(CAccnt(kSpecialSalesTax, kMakeMissing, 0, kFeatureOrdinary));
    if (SUCCEEDED(result)) result = line->SetName(GetName());
    if (SUCCEEDED(result)) result = line->SetItem(tax);
    if (SUCCEEDED(result)) result = line->SetMemo(GetMemo());
    return FAILED(result) ? result : line->SetAmount(paid);
}

HRESULT CSalesTaxPmt::SetAmount(const BalType& amount, CBFunctor0 except) {
    // Zero passes; only an amount above zero is refused.
    return IsGTZero(amount) ? kErrTaxPaymentIsCredit : KindOf::SetAmount(amount, except);
}
HRESULT CSalesTaxPmt::ValidateAccount(const CAccnt& account) const {
    const bool fits =
        account.IsNotValid() || (account.GetType() == kAccntBank && !account.IsForeignCurrency());
    return fits ? KindOf::ValidateAccount(account) : kErrTaxPaymentBank;
}
HRESULT CSalesTaxPmt::ValidateName(const CName& name) const {
    return name.IsValid() && name.GetType() != kNameVendor ? kErrTaxPaymentAgency
                                                           : KindOf::ValidateName(name);
}

// Who gets the check is owed that much less.
void CSalesTaxPmt::Stored(const char* getter) {
    KindOf::Stored(getter);
    if (getter != std::string_view("GetName")) return;
    for (int32_t row = 0; CTarget* line = GetLine(row); ++row) line->SetName(GetName());
}

void CSalesTaxPmt::TakeUpName() {
    for (int32_t line = 0; line < kAddressLines; ++line) SetAddressLine(line, GetName().GetAddrOnForms(line));
}

HRESULT CSalesTaxPmt::Validate() const {
    if (GetAccount().IsNotValid() || FAILED(ValidateAccount(GetAccount()))) return kErrTaxPaymentBank;
    if (GetName().IsNotValid()) return kErrTaxPaymentAgency;
    if (IsGTZero(GetAmount())) return kErrTaxPaymentIsCredit;
    // The amount is negative and the lines are positive, so they must cancel out: -100 with lines
    // of 60 and 40 gives 0, while 60 and 30 leave -10 and are refused.
    BalType difference = GetAmount();
    for (int32_t row = 0; const CTarget* line = GetLine(row); ++row)
        difference = difference + line->GetAmount();
    return IsZero(difference) ? kOk : kErrTaxPaymentDiffers;
}
