/*
 * Manages the liability rows of a check and the fields of its electronic payment, which are kept
 * on the master. Callers count liability rows from zero; they are turned into indices of the
 * transaction's lines by adding the first liability index, so both follow the number of expense
 * lines. An item or amount of a line is first validated, and refused if the payment was sent or
 * the check is on service. Validate compares the totals with the stored ones once more before the
 * rules of the base class are asked.
 */
#include "host/documents/postingmodel/liabilitycheck.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/target.h"

namespace {

const TransactionKind kLiabilityCheck = TransactionKind::Of<CLiabilityCheck>({TVIEW_LIABCHECK});

// Takes the bare transaction, so that the stored state can be added up just like the edited one.
// With two expense lines the sum begins at index 3, and it ends where GetTarget has no more lines.
BalType LiabilityTotalOf(const TransTag& check) {
    BalType total = BalType_ZERO_DOLLAR;
    for (int32_t n = 1 + check.GetNumExpenseTargs(); const TargType* line = check.GetTarget(n); ++n)
        total = total + line->GetForeignAmount();
    return total;
}

}  // namespace

// --- A liability line ---

HRESULT CPayrollLiabilityTarget::RefusalOfChange(HRESULT onService, HRESULT whenSent) const {
    // A sent payment is looked at first, so its reason wins when both hold. A line without a
    // transaction refuses nothing.
    const auto* check = static_cast<const CLiabilityCheck*>(m_transaction);
    if (check && check->IsSentEfePayment()) return whenSent;
    return check && check->IsOnService() ? onService : kOk;
}

const CCPayItem& CPayrollLiabilityTarget::GetPayItem() const {
    return Line().GetPayItem();
}
// An item that isn't valid passes the test for liabilities, so a line can be emptied. The item
// that the line already has is accepted even when changes are refused.
HRESULT CPayrollLiabilityTarget::ValidatePayItem(const CCPayItem& item) const {
    if (HRESULT refused = ValidateElement(item); FAILED(refused)) return refused;
    if (item.IsValid() && !item.IsLiability()) return kErrItemNotOwed;
    return item == GetPayItem() ? kOk : RefusalOfChange(kErrLineItemHeld, kErrLineItemSent);
}
HRESULT CPayrollLiabilityTarget::SetPayItem(const CCPayItem& item, CBFunctor0 except) {
    auto store = [&] {
        m_line->SetPayItem(item);
        m_line->SetAccnt(item.GetLiabilityAccount());
    };
    // The item is validated before Put is called, which is handed the result. Item and account are
    // stored in one step, so that the line doesn't debit the account of its former item.
    return Put("GetPayItem", except, GetPayItem(), item, store, ValidatePayItem(item));
}

HRESULT CPayrollLiabilityTarget::ValidateAmount(const BalType& amount) const {
    if (HRESULT refused = CTarget::ValidateAmount(amount); FAILED(refused)) return refused;
    // Entering the same amount again is no change, and is accepted for a sent or held check, too.
    return amount == GetAmount() ? kOk : RefusalOfChange(kErrLineAmountHeld, kErrLineAmountSent);
}

// --- The liability lines ---

const Util::TString& CLiabilityCheck::GetEfeReason() const {
    return GetMaster()->GetEfeReason();
}
const Util::TString& CLiabilityCheck::GetEfeStatus() const {
    return GetMaster()->GetEfeStatus();
}

// GetPayrollLiabilityTarget casts without asking for the type, and relies on these lines being
// made here as CPayrollLiabilityTarget.
CTarget* CLiabilityCheck::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kOthers ? new CPayrollLiabilityTarget(this, line)
                                       : KindOf::NewTarget(line, group);
}

CPayrollLiabilityTarget* CLiabilityCheck::GetPayrollLiabilityTarget(int32_t row) const {
    // A negative row has to be caught here: added to the first index, -1 would lead to the last
    // expense line, which is of another type.
    return row < 0 ? nullptr : static_cast<CPayrollLiabilityTarget*>(GetTarget(FirstLiabilityIndex() + row));
}

int32_t CLiabilityCheck::GetPayrollLiabilityIndex(const CTarget* line) const {
    // With two expense lines, row 2 of all lines is liability 0. An expense line comes out below
    // zero, at -2 or -1, and is answered with -1 like a line that isn't found.
    return std::max(GetTargetRow(line) - GetNumAccntOnlyTargets(), -1);
}

BalType CLiabilityCheck::GetPayrollLiabilityTotal() const {
    return LiabilityTotalOf(Trans());
}

HRESULT CLiabilityCheck::InsertPayrollLiabilityTarget(int32_t row) {
    // A row equal to their number is allowed, and appends.
    if (row < 0 || row > GetNumPayrollLiabilityTargets()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    Trans().InsertTargs(FirstLiabilityIndex() + row, 1);
    LinesHaveChanged();
    // Told last, when the line is there and the change of lines has been made known to the check
    // itself.
    m_inserted.AdviseAll(row, 1);
    return kOk;
}

HRESULT CLiabilityCheck::DeletePayrollLiabilityTarget(int32_t first, int32_t count) {
    if (first < 0 || count < 1 || first + count > GetNumPayrollLiabilityTargets()) return kErrBadArgument;
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    bool hadContent = false;
    // All lines are asked before the first one goes, so a refusal leaves every one in place.
    // Removing a line counts as emptying its item; one that has none is let go even from a held
    // check.
    for (int32_t row = first; row < first + count; ++row) {
        const CPayrollLiabilityTarget* line = GetPayrollLiabilityTarget(row);
        if (HRESULT refused = line->ValidatePayItem(CCPayItem()); FAILED(refused)) return refused;
        hadContent |= line->IsNotBlank();
    }
    // The objects are let go while their rows still lead to them; after DeleteTargs the same rows
    // would mean the lines that moved up.
    for (int32_t row = first; row < first + count; ++row) GetPayrollLiabilityTarget(row)->LetGo();
    Trans().DeleteTargs(FirstLiabilityIndex() + first, count);
    LinesHaveChanged();
    m_deleted.AdviseAll(first, count);
    // Taking out blank lines alone neither marks the check as modified nor has its amounts worked
    // out again.
    if (hadContent) SetModified();
    if (hadContent) AmountsChanged();
    return kOk;
}

HRESULT CLiabilityCheck::AddLiability(const CCPayItem& item, const BalType& paid) {
    // Taken before the insertion, which raises the number by one: this is then the row of the new
    // line.
    const int32_t row = GetNumPayrollLiabilityTargets();
    HRESULT result = InsertPayrollLiabilityTarget(row);
    if (SUCCEEDED(result)) result = GetPayrollLiabilityTarget(row)->SetPayItem(item);
    return FAILED(result) ? result : GetPayrollLiabilityTarget(row)->SetAmount(paid);
}

void CLiabilityCheck::DropBlankLines() {
    KindOf::DropBlankLines();
    // From the last to the first, for each deletion moves the later rows up by one, and going
    // forward would skip the line after a deleted one.
    for (int32_t row = GetNumPayrollLiabilityTargets() - 1; row >= 0; --row) {
        if (GetPayrollLiabilityTarget(row)->IsBlank()) DeletePayrollLiabilityTarget(row, 1);
    }
}

// --- Paid electronically ---

bool CLiabilityCheck::GetIsEfePayment() const {
    return GetMaster()->GetIsEfePayment();
}
HRESULT CLiabilityCheck::SetIsEfePayment(bool isOn, CBFunctor0 except) {
    return Put("GetIsEfePayment", except, GetIsEfePayment(), isOn,
               [&] { GetMaster()->SetIsEfePayment(isOn); });
}

const DateType32& CLiabilityCheck::GetSettlementDate() const {
    return GetMaster()->GetSettlementDate();
}
HRESULT CLiabilityCheck::SetSettlementDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetSettlementDate", except, GetSettlementDate(), date,
               [&] { GetMaster()->SetSettlementDate(date); });
}

HRESULT CLiabilityCheck::SetEfeReason(const Util::TString& reason) {
    return Put("GetEfeReason", {}, GetEfeReason(), reason, [&] { GetMaster()->SetEfeReason(reason); });
}

HRESULT CLiabilityCheck::SetEfeStatus(const Util::TString& status, uint32_t submitted) {
    return Put("GetEfeStatus", {}, GetEfeStatus(), status, [&] {
        GetMaster()->SetEfeStatus(status);
        GetMaster()->SetEfeSubmitted(submitted);
    });
}

// --- Loading and saving ---

// Dated ahead, it pays what is owed by now.
void CLiabilityCheck::SetDefaults() {
    KindOf::SetDefaults();
    SetPeriodEnd(std::min(GetDate(), GetSystemDate()));
}

void CLiabilityCheck::Begun() {
    KindOf::Begun();
    // Only a new check that begins without a figure works out its amount. A recorded one, or one
    // that starts with an amount, keeps what it has.
    SetIsAutoCalculateAmount(!GetRecNum() && !GetAmount().HasFigure());
}

// What was chosen for an e-payment that has become a check.
void CLiabilityCheck::CompleteEntries() {
    KindOf::CompleteEntries();
    if (GetIsEfePayment()) return;
    GetMaster()->SetSettlementDate({});
    GetMaster()->SetEfeReason("");
}

// The amount of the check isn't enough to go by. If 450 of liabilities and 50 of expenses become
// 400 and 100, it is still 500, but the agency is paid something else. Only a recorded check has a
// stored state to compare with.
bool CLiabilityCheck::PaysOtherThanStored() const {
    return HasOtherAmountThanStored() ||
           (GetRecNum() && GetPayrollLiabilityTotal() != LiabilityTotalOf(*m_edit->oldT));
}

HRESULT CLiabilityCheck::MayBeRemoved(bool byVoiding) const {
    // A payment that wasn't transmitted or was rejected can be removed as far as the base class
    // allows it; any other status of a sent one forbids it.
    const bool isPaid =
        IsSentEfePayment() && GetEfeStatus() != kEfeNotTransmitted && GetEfeStatus() != kEfeRejected;
    return isPaid ? kErrEfePaymentSent : KindOf::MayBeRemoved(byVoiding);
}

HRESULT CLiabilityCheck::Validate() const {
    if (GetName().IsNotValid()) return kErrNoName;
    for (int32_t row = 0; const CPayrollLiabilityTarget* line = GetPayrollLiabilityTarget(row); ++row) {
        if (line->LacksItsItem()) return kErrNoPayItem;
    }
    // As with the single lines, a sent payment is reported before a check on service. Changes that
    // leave both totals as stored go on to the base class.
    if (IsSentEfePayment() && PaysOtherThanStored()) return kErrAmountSent;
    return IsOnService() && PaysOtherThanStored() ? kErrAmountHeld : KindOf::Validate();
}
