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
    for (Util::TString& entry : entries) entry.Trim();
    return entries;
}

}  // namespace

bool IsActiveEFileAndPay() {
    return !Setting(kService, "Agencies").IsEmpty() &&
           !KillSwitchHelper::IsFeatureEnabled(kService, "Suspended");
}

std::optional<EPaySubmitMethod> EPaySubmitMethod::Of(const CName& agency) {
    const Util::TString name = agency.GetName();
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
    if (date > GetSystemDate()) return true;
    message = PayrollText(kTextWithdrawsAfterToday);
    return false;
}

// --- What is owed ---

UpcomingPayment::UpcomingPayment(const CName& agency, DateType32 through)
    : m_agency(agency), m_begin(through), m_through(through) {
    for (const CCPayItem& item : GetLiabilityItems()) {
        const BalType owed = item.GetAgency() == agency ? GetPayrollDue(item, through) : BalType_ZERO_DOLLAR;
        if (IsZero(owed)) continue;
        m_lines.push_back({item, owed});
        if (const DateType32 since = GetPayrollDueSince(item); !since.IsZero())
            m_begin = std::min(m_begin, since);
    }
}

std::vector<CName> UpcomingPayment::GetAgenciesOwed(DateType32 through) {
    std::vector<CName> agencies;
    for (const CCPayItem& item : GetLiabilityItems()) {
        if (!std::ranges::count(agencies, item.GetAgency())) agencies.push_back(item.GetAgency());
    }
    std::erase_if(agencies, [&](const CName& agency) { return !UpcomingPayment(agency, through).IsDue(); });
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
    const UpcomingPayment now(m_agency, m_through);
    return now.IsDue() && now.GetAmount() != GetAmount();
}

Proposal UpcomingPayment::GetProposal() const {
    return {{{GetName().c_str(), GetAmount(), GetAmount()}}, [agency = m_agency, through = m_through] {
                return std::vector{UpcomingPayment(agency, through).GetAmount()};
            }};
}

bool UpcomingPayment::CanBePrinted() const {
    const auto method = GetEPayMethod();
    return !method || !method->IsSet("NoChecks");
}

bool UpcomingPayment::IsEPayment() const {
    const auto method = GetEPayMethod();
    return method && !method->IsSet("NotSetUp");
}

void UpcomingPayment::ProposeWithdrawal(CLiabilityCheck& check) const {
    const bool isAsked = check.GetIsEfePayment() && GetEPayMethod()->GetChecksSettlementDate();
    if (isAsked && check.GetSettlementDate().IsZero()) check.SetSettlementDate(DateAdd(m_through, 1));
}

// The date of the last transaction that was entered, which a new one begins with, may be long ago.
HRESULT UpcomingPayment::FillCheck(CLiabilityCheck& check) const {
    check.SetDate(m_through);
    check.SetPeriodBegin(m_begin);
    check.SetPeriodEnd(m_through);
    check.SetIsEfePayment(IsEPayment() && IsActiveEFileAndPay());
    ProposeWithdrawal(check);
    for (const Line& line : m_lines) {
        if (HRESULT refused = check.AddLiability(line.item, line.amount); FAILED(refused)) return refused;
    }
    return check.SetName(m_agency);
}
