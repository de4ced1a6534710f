/*
 * Works out what an agency is owed up to a date and carries it into a liability check. The
 * constructor gathers lines and period once; FillCheck writes them into a check, and TakePlaceOf
 * moves a check from an earlier proposal to this one. The agency's rules are read from the
 * settings at each question and decide whether it is paid electronically and what withdrawal date
 * is proposed.
 */
#include "host/services/wagetools/upcomingpayment.h"

#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/payrolldue.h"
#include "host/books/postingkernel/proposals.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/services/wagestrings/wagestrings.h"

// --- The rules of the agencies ---

namespace {

constexpr const char* kService = "EFileAndPay";

Util::TString Setting(const char* section, const char* name) {
    Util::TString value;
    FileSystem::SORVEL::GetValue2(section, name, value);
    return value;
}

std::vector<Util::TString> Listed(const Util::TString& text) {
    std::vector<Util::TString> entries;
    text.Tokenize(",", entries);
    // Trimming allows blanks around the commas: "North, South" gives "North" and "South".
    for (Util::TString& entry : entries) entry.Trim();
    return entries;
}

}  // namespace

bool IsActiveEFileAndPay() {
    // Active means that at least one agency is listed and the service is not suspended.
    return !Setting(kService, "Agencies").IsEmpty() &&
           !KillSwitchHelper::IsFeatureEnabled(kService, "Suspended");
}

std::optional<EPaySubmitMethod> EPaySubmitMethod::Of(const CName& agency) {
    const Util::TString name = agency.GetName();
    // The name must match a listed entry exactly. The rules of an agency named North are then read
    // from the section "EPay North".
    if (!std::ranges::count(Listed(Setting(kService, "Agencies")), name)) return std::nullopt;
    return EPaySubmitMethod(Util::TString("EPay ") + name);
}

Util::TString EPaySubmitMethod::GetRule(const char* name) const {
    return Setting(m_section, name);
}

std::vector<Util::TString> EPaySubmitMethod::GetPaymentReasons() const {
    return Listed(GetRule("Reasons"));
}

bool EPaySubmitMethod::ValidateSettlementDate(DateType32 date, Util::TString& message) const {
    // Today itself is refused, too; the message is written only on refusal.
    if (date > GetSystemDate()) return true;
    message = PayrollText(kTextWithdrawsAfterToday);
    return false;
}

// --- What is owed ---

// Paid ahead, it ends with the last paycheck that it pays for.
UpcomingPayment::UpcomingPayment(const CName& agency, DateType32 date)
    : m_agency(agency), m_date(date), m_begin(date), m_through(std::min(date, GetSystemDate())) {
    // m_through starts at today or the payment date, whichever is earlier, and only moves later.
    // Dated day 31 on day 10, with a last payday on day 15, it goes from 10 to 15. An item with a
    // zero balance gets no line and leaves the period alone.
    for (const CCPayItem& item : GetLiabilityItems()) {
        const BalType owed = item.GetAgency() == agency ? GetPayrollDue(item, date) : BalType_ZERO_DOLLAR;
        if (IsZero(owed)) continue;
        m_lines.push_back({item, owed});
        m_through = std::max(m_through, GetLastPayday(item, date));
        // A zero date gives no start and must not enter the minimum.
        if (const DateType32 since = GetPayrollDueSince(item); !since.IsZero())
            m_begin = std::min(m_begin, since);
    }
    // Keeps the period from beginning after its end. With no earlier start found, m_begin is still
    // the payment date: 31 becomes 15 in the example above.
    m_begin = std::min(m_begin, m_through);
}

std::vector<CName> UpcomingPayment::GetAgenciesOwed(DateType32 date) {
    std::vector<CName> agencies;
    for (const CCPayItem& item : GetLiabilityItems()) {
        // Several items may share an agency. It is listed once, which also spares repeated
        // calculation, as each UpcomingPayment below goes through the liability items again.
        if (!std::ranges::count(agencies, item.GetAgency())) agencies.push_back(item.GetAgency());
    }
    std::erase_if(agencies, [&](const CName& agency) { return !UpcomingPayment(agency, date).IsDue(); });
    std::ranges::sort(agencies, {}, [](const CName& agency) { return agency.GetQualifiedName(); });
    return agencies;
}

Util::TString UpcomingPayment::GetDescription() const {
    Util::TString names;
    for (const Line& line : m_lines) {
        if (!names.IsEmpty()) names += ", ";
        names += line.item.GetName();
    }
    return names;
}

BalType UpcomingPayment::GetAmount() const {
    BalType sum = BalType_ZERO_DOLLAR;
    for (const Line& line : m_lines) sum = sum + line.amount;
    return sum;
}

bool UpcomingPayment::IsAnotherDue() const {
    // The same payment is calculated anew and the totals are compared. If nothing is due any
    // longer, the answer is false despite the difference.
    const UpcomingPayment now(m_agency, m_date);
    return now.IsDue() && now.GetAmount() != GetAmount();
}

Proposal UpcomingPayment::GetProposal() const {
    // The function captures copies of agency and date, not this object, so it can be called after
    // the object is gone.
    return {{{GetName().c_str(), GetAmount(), GetAmount()}}, [agency = m_agency, date = m_date] {
                return std::vector{UpcomingPayment(agency, date).GetAmount()};
            }};
}

bool UpcomingPayment::CanBePrinted() const {
    const auto method = GetEPayMethod();
    // An agency without a method can always be paid by printed check.
    return !method || !method->IsSet("NoChecks");
}

bool UpcomingPayment::IsEPayment() const {
    const auto method = GetEPayMethod();
    return method && !method->IsSet("NotSetUp");
}

void UpcomingPayment::ProposeWithdrawal(CLiabilityCheck& check) const {
    // The method is used without a test, so a check marked as an e-payment must belong to an
    // agency that has one.
    const bool isAsked = check.GetIsEfePayment() && GetEPayMethod()->GetChecksSettlementDate();
    // A date already set stays. Otherwise it is the day after the later of payment date and today,
    // which ValidateSettlementDate accepts: payment on day 10, today 12, gives 13.
    if (isAsked && check.GetSettlementDate().IsZero())
        check.SetSettlementDate(DateAdd(std::max(m_date, GetSystemDate()), 1));
}

void UpcomingPayment::PutPeriod(CLiabilityCheck& check) const {
    check.SetPeriodBegin(m_begin);
    check.SetPeriodEnd(m_through);
}

HRESULT UpcomingPayment::FillCheck(CLiabilityCheck& check) const {
    check.SetDate(m_date);
    PutPeriod(check);
    // This has to precede ProposeWithdrawal, which does nothing for a check not marked as an
    // e-payment.
    check.SetIsEfePayment(IsEPayment() && IsActiveEFileAndPay());
    ProposeWithdrawal(check);
    for (const Line& line : m_lines) {
        // The first refusal ends the filling; lines added before it remain in the check, and the
        // name is not set.
        if (HRESULT refused = check.AddLiability(line.item, line.amount); FAILED(refused)) return refused;
    }
    return check.SetName(m_agency);
}

BalType UpcomingPayment::GetAmountOf(const CCPayItem& item) const {
    const auto line = std::ranges::find(m_lines, item, &Line::item);
    // Zero can stand for "no line" because the constructor keeps no line with a zero amount.
    return line == m_lines.end() ? BalType_ZERO_DOLLAR : line->amount;
}

static bool HasLineOf(const CLiabilityCheck& check, const CCPayItem& item) {
    int32_t row = 0;
    // The walk ends at the matching line or at the null that follows the last row.
    const CPayrollLiabilityTarget* line = check.GetPayrollLiabilityTarget(row);
    while (line && !(line->GetPayItem() == item)) line = check.GetPayrollLiabilityTarget(++row);
    return line != nullptr;
}

// A line that somebody has added, changed or removed stays so.
void UpcomingPayment::TakePlaceOf(const UpcomingPayment& before, CLiabilityCheck& check) const {
    // Runs from the last row to the first, so that a deletion does not shift the rows still to be
    // visited.
    for (int32_t row = check.GetNumPayrollLiabilityTargets() - 1; row >= 0; --row) {
        CPayrollLiabilityTarget& line = *check.GetPayrollLiabilityTarget(row);
        const BalType proposed = before.GetAmountOf(line.GetPayItem()), owed = GetAmountOf(line.GetPayItem());
        // A row still belongs to the old proposal only if its amount is unchanged. Proposed 100
        // and now owed 120, a row of 100 becomes 120, while one edited to 90 stays; with nothing
        // owed now, the row of 100 is deleted.
        if (IsZero(proposed) || line.GetAmount() != proposed) continue;
        IsZero(owed) ? check.DeletePayrollLiabilityTarget(row, 1) : line.SetAmount(owed);
    }
    for (const Line& line : m_lines) {
        // An item that the old proposal had but the check lacks was removed on purpose and is not
        // brought back. Only an item new to the proposal and without a line in the check is added.
        const bool isNew = IsZero(before.GetAmountOf(line.item)) && !HasLineOf(check, line.item);
        if (isNew) check.AddLiability(line.item, line.amount);
    }
    PutPeriod(check);
}
