/*
 * Keeps a row for each customer or job and works out what is overdue and what to charge for it.
 * Update and UpdateCharge read the books and hand the open items to TakeUp, which recomputes a row
 * only if something differs; ArrangeRows then picks the rows to show after an Update. The user's
 * choices stay in the row until FinChrgLoadLists empties the sheet. A change of `date` needs
 * Recompute, whereas GetCharge reads the exchange rate afresh.
 */
#include "src/billing/finchrgsheet.h"

#include <algorithm>

#include "host/books/commonkit/criteria.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/receivables.h"
#include "host/books/postingkernel/targtype.h"

BalType CalcFinChrg(const BalType& balance, const BalType& yearlyRate, DateType32 assessed, DateType32 aged,
                    DateType32 lastCharged) {
    constexpr uint64_t kDaysOfYear = 365, kPercent = 100;
    // Clamped at 0 before the cast, as a negative count would wrap round to a huge unsigned one.
    const auto days = uint64_t(std::max(DateMinusDate(assessed, std::max(aged, lastCharged)), 0));
    const BalType percentDays = BalType(kBalQuantity, yearlyRate.Figure()) * QntyCreate(0, days, 0, 0);
    // The divisor is 365 * 100 = 36500, in leap years too. For 1000 at 18 percent and 30 days,
    // percentDays is 540 and the charge 1000 * 540 / 36500 = 14.79; if he was charged 15 days ago,
    // it is 7.40.
    return BalScale(balance, percentDays, QntyCreate(0, kDaysOfYear * kPercent, 0, 0));
}

FinChrgTag::FinChrgTag(const CAccnt& receivables, std::function<void()> changed)
    : account(receivables), m_changed(std::move(changed)) {}

// --- What is open ---

bool FinChrgTag::FinChrgLoadLists() {
    m_rows.clear();
    m_customers.clear();
    Update();
    return account.IsValid();
}

void FinChrgTag::Notify(const CNotifyDataTransChanged* data) {
    if (data->kind == kTransDeleted || data->kind == kTransStored || data->kind == kTransChangedToo)
        m_changed();
}

void FinChrgTag::Update() {
    const ReadSnapshot snapshot;
    std::map<int32_t, std::vector<OpenReceivable>> open;
    // Known customers start with an empty list, so that one who has paid everything is taken up
    // too and loses his overdue items.
    for (const auto& [customer, row] : m_customers) open[customer];
    for (OpenReceivable& line : OpenReceivables(account)) open[line.name].push_back(std::move(line));
    for (auto& [customer, lines] : open) TakeUp(customer, std::move(lines));
    ArrangeRows();
}

BalType FinChrgTag::UpdateCharge(int32_t customer) {
    // The list of shown rows isn't rearranged here; that waits for the next Update.
    TakeUp(customer, OpenReceivables(account, customer));
    const FinChrgRow& row = m_customers[customer];
    return IsMarked(row) ? GetCharge(row) : BalType_ZERO_DOLLAR;
}

void FinChrgTag::TakeUp(int32_t customer, std::vector<OpenReceivable> lines) {
    FinChrgRow& row = m_customers[customer];
    const DateType32 lastCharged = FinChrgFindMostRecentFC(account, customer);
    if (row.open == lines && row.lastCharged == lastCharged) return;
    row.open = std::move(lines);
    row.lastCharged = lastCharged;
    FinChrgRecalcCharge(row);
}

void FinChrgTag::Recompute() {
    for (auto& [customer, row] : m_customers) FinChrgRecalcCharge(row);
    ArrangeRows();
}

void FinChrgTag::FollowPreferences() {
    // Rules() reads the preferences anew. The right side is bound by reference and read only after
    // the exchange, so this compares old with new.
    if (std::exchange(m_rules, Rules()) != m_rules) Recompute();
}

// --- The rows ---

void FinChrgTag::FinChrgRecalcCharge(FinChrgRow& row) const {
    row.overdue.clear();
    row.balance = row.computed = {};
    row.hasCredits = false;
    for (const OpenReceivable& element : row.open) {
        // Credits are only noted; they don't lower the balance.
        row.hasCredits |= element.open.IsNegative();
        const bool counts = IsGTZero(element.open) && (m_rules.chargesCharges || !element.isFinanceCharge);
        // With 10 days of grace and an assessment on June 30 the cut-off is June 19: an item due
        // that day counts, one due June 20 doesn't. Grace only decides whether an item counts;
        // CalcFinChrg doesn't deduct those days.
        if (!counts || AgingDate(element) > GetCutOff()) continue;
        row.overdue.push_back(element);
        FinChrgAddToRow(row, element);
    }
}

DateType32 FinChrgTag::AgingDate(const OpenReceivable& element) const {
    return m_rules.agesFromDate ? element.date : element.dueDate;
}

void FinChrgTag::FinChrgAddToRow(FinChrgRow& row, const OpenReceivable& element) const {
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
        // An existing row keeps the user's choices. Map entries don't move when others are added,
        // so the pointers in m_rows stay good.
        const auto [entry, isNew] = m_customers.try_emplace(customer);
        if (isNew) entry->second.lastCharged = FinChrgFindMostRecentFC(account, customer);
        entry->second.customer = CName(customer);
        m_rows.push_back(&entry->second);
    }
}

FinChrgRow* FinChrgTag::FindRow(int32_t customer) {
    const auto found = m_customers.find(customer);
    return found == m_customers.end() ? nullptr : &found->second;
}

bool FinChrgTag::HasMarked() const {
    return std::ranges::any_of(m_rows, [this](const FinChrgRow* row) { return IsMarked(*row); });
}

BalType FinChrgTag::FinChrgMinChargeForeign() const {
    return BalByRate(BalType_ZERO_DOLLAR + m_rules.minimum, exchangeRate);
}

// Nobody pays for the same days twice, not the minimum either.
BalType FinChrgTag::GetCharge(const FinChrgRow& row) const {
    if (row.overdue.empty()) return BalType_ZERO_DOLLAR;
    if (row.entered.HasFigure()) return row.entered;
    // With a minimum of 5, a computed 3.20 becomes 5. Once the last charge bears the day of
    // assessment or a later one, the result is zero, minimum included.
    return row.lastCharged < date ? std::max(row.computed, FinChrgMinChargeForeign()) : BalType_ZERO_DOLLAR;
}
