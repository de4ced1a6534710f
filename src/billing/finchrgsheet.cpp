#include "src/billing/finchrgsheet.h"

#include <algorithm>

#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/postingkernel/targtype.h"

BalType CalcFinChrg(const BalType& balance, const BalType& yearlyRate, DateType32 assessed, DateType32 aged,
                    DateType32 lastCharged) {
    constexpr uint64_t kDaysOfYear = 365, kPercent = 100;
    const auto days = uint64_t(std::abs(DateMinusDate(assessed, std::max(aged, lastCharged))));
    const BalType percentDays = BalType(kBalQuantity, yearlyRate.Figure()) * QntyCreate(0, days, 0, 0);
    return BalScale(balance, percentDays, QntyCreate(0, kDaysOfYear * kPercent, 0, 0));
}

FinChrgTag::FinChrgTag(const CAccnt& receivables, std::function<void()> changed)
    : account(receivables), m_changed(std::move(changed)) {}

// --- What is open ---

void FinChrgTag::Close() {
    for (TxListTag** list : {&m_list, &m_charges}) {
        if (*list) CloseTxList(std::exchange(*list, nullptr));
    }
}

bool FinChrgTag::FinChrgLoadLists() {
    Close();
    m_open.clear();
    m_rows.clear();
    m_customers.clear();
    m_outdated.clear();
    if (account.IsNotValid()) return false;
    TCritType criteria;
    criteria.account = account.GetRecNum();
    TCritType charges;
    charges.account = criteria.account;
    charges.flags |= TCritType::kOnlyFinanceCharges;
    if (FAILED(CreateTxList(&charges, &FinChrgFcListProc, nullptr, nullptr, this, 0, 0, &m_charges, nullptr)))
        return false;
    criteria.SetPaid(TCritType::kUnpaid);
    if (FAILED(
            CreateTxList(&criteria, &FinChrgOverdueListProc, nullptr, nullptr, this, 0, 0, &m_list, nullptr)))
        return false;
    Update();
    return true;
}

int64_t FinChrgTag::FinChrgOverdueListProc(TxListTag* list, TxListProcMsgTag message, int64_t update,
                                           int64_t) {
    const bool isChange = message == kTxListAdded || message == kTxListChanged || message == kTxListRemoved;
    if (!isChange && message != kTxListFilled) return 0;
    auto& sheet = *static_cast<FinChrgTag*>(TxListGetRefCon(list));
    const auto& lines = *reinterpret_cast<TxUpdateTag*>(update);
    sheet.TakeUp(lines.oldLine, message == kTxListRemoved ? nullptr : lines.newLine);
    if (isChange) sheet.m_changed();
    return 0;
}

// A charge that is paid still says from when the next one is counted.
int64_t FinChrgTag::FinChrgFcListProc(TxListTag* list, TxListProcMsgTag message, int64_t update, int64_t) {
    if (message != kTxListAdded && message != kTxListChanged && message != kTxListRemoved) return 0;
    auto& sheet = *static_cast<FinChrgTag*>(TxListGetRefCon(list));
    const auto& lines = *reinterpret_cast<TxUpdateTag*>(update);
    if (lines.oldLine) sheet.m_outdated.insert(lines.oldLine->GetName().GetRecNum());
    if (message != kTxListRemoved && lines.newLine)
        sheet.m_outdated.insert(lines.newLine->GetName().GetRecNum());
    sheet.m_changed();
    return 0;
}

void FinChrgTag::TakeUp(const TargType* before, const TargType* now) {
    if (before) {
        m_open[before->GetName().GetRecNum()].erase(before->GetRecNum());
        m_outdated.insert(before->GetName().GetRecNum());
    }
    if (!now || now->GetName().IsNotValid()) return;
    m_open[now->GetName().GetRecNum()][now->GetRecNum()] = {
        now->GetRecNum(),   now->GetView(),  now->GetNonEmptyDocument(),
        now->GetDate(),     DueDateOf(*now), OpenTargetBalance(now, 1),
        now->GetIsFinChrg()};
    m_outdated.insert(now->GetName().GetRecNum());
}

// --- The rows ---

void FinChrgTag::Update() {
    for (const int32_t customer : std::exchange(m_outdated, {})) FinChrgRecalcCharge(customer);
    ArrangeRows();
}

void FinChrgTag::Recompute() {
    for (const auto& [customer, lines] : m_open) m_outdated.insert(customer);
    Update();
}

void FinChrgTag::FollowPreferences() {
    if (std::exchange(m_rules, Rules()) != m_rules) Recompute();
}

void FinChrgTag::FinChrgRecalcCharge(int32_t customer) {
    FinChrgRow& row = m_customers[customer] = {};
    row.customer.SetRecNum(customer);
    for (const auto& [line, element] : m_open[customer]) {
        row.hasCredits |= element.open.IsNegative();
        const bool counts = IsGTZero(element.open) && (m_rules.chargesCharges || !element.isFinanceCharge);
        if (counts && AgingDate(element) <= GetCutOff()) row.overdue.push_back(element);
    }
    std::ranges::stable_sort(row.overdue, {}, &OverdueListElement::date);
    row.lastCharged = FinChrgFindMostRecentFC(account, customer);
    for (const OverdueListElement& element : row.overdue) FinChrgAddToRow(row, element);
    row.isMarked = !row.overdue.empty() && IsNonZero(GetCharge(row));
}

DateType32 FinChrgTag::AgingDate(const OverdueListElement& element) const {
    return m_rules.agesFromDate ? element.date : element.dueDate;
}

void FinChrgTag::FinChrgAddToRow(FinChrgRow& row, const OverdueListElement& element) const {
    row.balance = row.balance + element.open;
    row.computed =
        row.computed + CalcFinChrg(element.open, m_rules.rate, date, AgingDate(element), row.lastCharged);
}

// Whoever is late has a row, and so has each name above him.
void FinChrgTag::ArrangeRows() {
    std::map<int32_t, int32_t> byPlace;
    for (const auto& [customer, row] : m_customers) {
        if (row.overdue.empty()) continue;
        for (CName name(customer); name.IsValid(); name = name.GetParent())
            byPlace[name.GetIndexPosition()] = name.GetRecNum();
    }
    m_rows.clear();
    for (const auto& [place, customer] : byPlace) {
        if (!m_customers.contains(customer)) FinChrgRecalcCharge(customer);
        m_rows.push_back(&m_customers[customer]);
        m_rows.back()->customer = CName(customer);
    }
}

FinChrgRow* FinChrgTag::FindRow(int32_t customer) {
    const auto found = m_customers.find(customer);
    return found == m_customers.end() ? nullptr : &found->second;
}

bool FinChrgTag::HasMarked() const {
    return std::ranges::any_of(m_rows, &FinChrgRow::isMarked);
}

BalType FinChrgTag::FinChrgMinChargeForeign() const {
    return BalByRate(BalType_ZERO_DOLLAR + m_rules.minimum, exchangeRate);
}

BalType FinChrgTag::GetCharge(const FinChrgRow& row) const {
    return row.entered.HasFigure() ? row.entered : std::max(row.computed, FinChrgMinChargeForeign());
}
