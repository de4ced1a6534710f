/*
 * Translates between the lines of a paycheck, with their debits and credits, and the figures that
 * people read and enter. Reading turns held-back amounts positive and merges the two lines of a
 * company item; writing checks the figures first, then arranges the existing lines in the entered
 * order and cuts off the rest. The same check of the figures runs again before a save, together
 * with those for the employee and a changed amount.
 */
#include "host/documents/postingmodel/paycheck.h"

#include <utility>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/payrolldue.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"

namespace {

const TransactionKind kPaycheck = TransactionKind::Of<CPaycheck>({TVIEW_PAYCHECK});

}  // namespace

// --- Its figures ---

// An item of the company has two lines, which say the same.
PaycheckDetail PaycheckDetail::Of(const TransTag& paycheck) {
    const MasterType& master = *paycheck.GetMaster();
    PaycheckDetail detail{master.GetPeriodBegin(), master.GetPeriodEnd(), {master.GetMinutesWorked()}, {}};
    for (int32_t n = 1; const TargType* line = paycheck.GetTarget(n); ++n) {
        const CCPayItem& item = line->GetPayItem();
        // Of a company item of 50, the expense line of 50 is read and the liability line of -50
        // skipped, or it would count twice. A tax held back stands as -200 and is read as 200.
        if (item.IsNotValid() || (item.IsExpense() && IsPayrollLiabilityLine(*line))) continue;
        detail.lines.push_back({item, item.IsExpense() ? line->GetAmount() : -line->GetAmount()});
    }
    return detail;
}

BalType PaycheckDetail::Sum(PayItemKind kind) const {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const Line& line : lines) {
        if (line.item.IsValid() && line.item.GetKind() == kind) sum = sum + line.amount;
    }
    return sum;
}

BalType PaycheckDetail::Net() const {
    // Other kinds don't touch the employee's pay. Earnings of 3000 and an addition of 100, less
    // 500 of tax and a deduction of 200, leave 2400.
    return Sum(PayItemKind::kEarnings) + Sum(PayItemKind::kAddition) - Sum(PayItemKind::kEmployeeTax) -
           Sum(PayItemKind::kDeduction);
}

Util::TString PaycheckDetail::HoursText() const {
    constexpr int32_t kHour = 60;
    const int32_t minutes = std::abs(hours.minutes);
    Util::TString text;
    // The sign is written apart, since -30 / 60 is 0 and would lose it: -30 minutes become
    // "-0:30".
    if (minutes) text.Format("%s%d:%02d", hours.minutes < 0 ? "-" : "", minutes / kHour, minutes % kHour);
    return text;
}

HRESULT PaycheckDetail::Validate() const {
    for (const Line& line : lines) {
        // An empty row without an amount passes, and SetDetail skips it.
        if (line.item.IsNotValid() && IsNonZero(line.amount)) return kErrNoPayItem;
    }
    if (!periodEnd.IsZero() && periodEnd < periodBegin) return kErrPeriodReversed;
    // Has to come before the test for a negative sum, which means nothing once the sum has failed.
    // A net of zero is accepted.
    if (Net().IsError()) return kErrAmountTooLarge;
    return Net().IsNegative() ? kErrNetBelowZero : kOk;
}

// --- The transaction ---

HRESULT CPaycheck::SetDetail(const PaycheckDetail& detail) {
    // Both refusals come before the first change, so a refused call leaves the paycheck as it was.
    if (HRESULT refused = MayChange(); FAILED(refused)) return refused;
    if (HRESULT refused = detail.Validate(); FAILED(refused)) return refused;
    SetPeriodBegin(detail.periodBegin);
    SetPeriodEnd(detail.periodEnd);
    GetMaster()->SetMinutesWorked(detail.hours.minutes);

    DetachAllClasses(m_edit, true);
    int32_t last = 0;
    for (const auto& [item, entered] : detail.lines) {
        if (item.IsNotValid()) continue;
        const BalType amount = BalType_ZERO_DOLLAR + Qnty2Bal(entered);
        if (item.IsExpense()) PutLine(++last, item, false, amount);
        if (item.IsLiability()) PutLine(++last, item, true, -amount);
    }
    // PutLine has brought the wanted lines to the front, so what stands behind `last` belongs to
    // items that were taken out. Of five lines with `last` at 3, the fourth and fifth go.
    if (Trans().GetNumTargets() > last) Trans().DeleteTargs(last + 1, Trans().GetNumTargets() - last);
    LinesHaveChanged();
    SetModified();
    AmountsChanged();
    return kOk;
}

// An item's line is where it was posted, and as far reconciled, wherever it stands by now.
void CPaycheck::PutLine(int32_t index, const CCPayItem& item, bool isOwed, const BalType& amount) {
    const auto isOfItem = [&](const TargType& line) {
        return line.GetPayItem() == item && IsPayrollLiabilityLine(line) == isOwed;
    };
    // The search starts at `index`, because the lines before it are already placed. An item that
    // is entered twice thus gets a second line.
    int32_t present = index;
    while (present <= Trans().GetNumTargets() && !isOfItem(*Trans().GetTarget(present))) ++present;
    if (present > Trans().GetNumTargets()) {
        Trans().InsertTargs(index, 1);
        TargType& line = *Trans().GetTarget(index);
        line.SetPayItem(item);
        // Only a new line takes the item's present account.
        line.SetAccnt(isOwed ? item.GetLiabilityAccount() : item.GetExpenseAccount());
    } else if (present > index) {
        // The displaced line moves back, where a later call still finds it. From A, B, C with C
        // and A wanted, the order becomes C, B, A, then C, A, B, and B is cut off.
        std::swap(*Trans().GetTarget(present), *Trans().GetTarget(index));
    }
    Trans().GetTarget(index)->SetAllAmounts(amount);
}

HRESULT CPaycheck::ValidateName(const CName& employee) const {
    // No name is passed on to the base class here; Validate refuses it at the save.
    const bool fits = employee.IsNotValid() || employee.GetType() == KxEnumerations::kNameEmployee;
    return fits ? KindOf::ValidateName(employee) : kErrNoEmployee;
}

void CPaycheck::SetDefaults() {
    KindOf::SetDefaults();
    GetMaster()->SetPeriodBegin(CreateDate(1, GetDate().GetMonth(), GetDate().GetYear()));
    Source().SetToBePrinted(true);
}

HRESULT CPaycheck::Validate() const {
    if (GetName().IsNotValid()) return kErrNoEmployee;
    const PaycheckDetail detail = GetDetail();
    if (detail.lines.empty()) return kErrNoPay;
    if (HRESULT refused = detail.Validate(); FAILED(refused)) return refused;
    return IsOnService() && HasOtherAmountThanStored() ? kErrAmountHeld : KindOf::Validate();
}
