#include "src/billing/namerows.h"

#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/text.h"

void NameRows::SetNames(std::vector<CName> names) {
    m_names = std::move(names);
    m_ticked.clear();
    SetRowCount(int32_t(m_names.size()));
    Invalidate();
}

void NameRows::SetHierarchical(bool isOn) {
    m_isHierarchical = isOn;
    Invalidate();
}

bool NameRows::ChooseByLetter(int16_t key) {
    if (key <= ' ' || key > '~') return false;
    for (int32_t step = 1; step <= GetRowCount(); ++step) {
        const int32_t row = (GetSelRow() + step) % GetRowCount();
        if (Util::UpperCase(m_names[size_t(row)].GetQualifiedName())[0] != Util::UpperLetter(char(key)))
            continue;
        SelectRow(row);
        break;
    }
    return true;
}

void NameRows::TickAll(bool isTicked) {
    m_ticked.clear();
    for (int32_t row = 0; isTicked && row < GetRowCount(); ++row) m_ticked.insert(row);
    Invalidate();
}

void NameRows::TickOnly(const std::set<int32_t>& names) {
    m_ticked.clear();
    for (int32_t row = 0; row < GetRowCount(); ++row) {
        if (names.contains(m_names[size_t(row)].GetRecNum())) m_ticked.insert(row);
    }
    Invalidate();
}

void NameRows::TickChosen() {
    if (GetSelRow() != kNoListRow) m_ticked.insert(GetSelRow());
}

std::vector<CName> NameRows::GetTicked() const {
    std::vector<CName> names;
    for (const int32_t row : m_ticked) names.push_back(m_names[size_t(row)]);
    return names;
}

bool NameRows::Click(int32_t row) {
    if (m_kind == kWithTicks && !m_ticked.erase(row)) m_ticked.insert(row);
    return m_kind == kWithTicks;
}

Util::TString NameRows::GetColText(int32_t row, int32_t column) const {
    enum { kBalance = 2, kTerms = 3 };
    const CName& name = m_names[size_t(row)];
    if (column == kBalance) return Money2Str(BalType_ZERO_DOLLAR + name.GetTotalEndingBal());
    if (column == kTerms) return name.GetTerms().GetName();
    return m_isHierarchical ? IndentedName(name) : name.GetQualifiedName();
}

Util::TString IndentedName(const CName& name, const char* mark) {
    constexpr size_t kIndent = 4;
    return (std::string(kIndent * size_t(name.GetSubLevel()), ' ') + mark + name.GetName()).c_str();
}
