/*
 * Shows customers as rows of a list, with ticks if wanted, and finds a row by what is typed. Row
 * numbers index m_names directly, so the names and the row count have to change together. Ticks
 * are kept apart from the rows, by record number, and so outlast another set of names. The
 * searches by typing compare the collected text with the start of the qualified names.
 */
#include "src/billing/namerows.h"

#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/moneytext.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/typedname.h"

void NameRows::SetNames(std::vector<CName> names) {
    m_ticked.clear();
    ShowNames(std::move(names));
}

void NameRows::ShowNames(std::vector<CName> names) {
    m_names = std::move(names);
    SetRowCount(int32_t(m_names.size()));
    Invalidate();
}

void NameRows::SetHierarchical(bool isOn) {
    m_isHierarchical = isOn;
    Invalidate();
}

bool NameRows::BeginsWith(int32_t row, const std::string& text) const {
    const Util::TString name = m_names[size_t(row)].GetQualifiedName();
    // Only a match at the very start counts: "ann" fits "Ann Lee", while in "Joann" it is found
    // further on and refused.
    return Util::FindString(name, text.c_str(), 0, Util::kIgnoreCase) == name.c_str();
}

void NameRows::ChooseNext(const std::string& text, int32_t firstStep) {
    // A first step of 0 tries the chosen row first, 1 tries it last. With five rows, row 3 chosen
    // and step 1 the order is 4, 0, 1, 2, 3. Without rows the loop never runs, so nothing is
    // divided by zero.
    for (int32_t step = firstStep; step < firstStep + GetRowCount(); ++step) {
        const int32_t row = (GetSelRow() + step) % GetRowCount();
        if (BeginsWith(row, text)) return SelectRow(row);
    }
}

bool NameRows::ChooseByLetter(int16_t key) {
    if (key <= ' ' || key > '~') return false;
    ChooseNext(std::string(1, char(key)), 1);
    return true;
}

int32_t NameRows::CountWith(const std::string& text) const {
    int32_t count = 0;
    for (int32_t row = 0; row < GetRowCount(); ++row) count += BeginsWith(row, text);
    return count;
}

// A blank ticks him whose name was typed, as soon as it can't be in the middle of several names. What follows
// of his name then changes nothing, another one may follow, and a name that isn't there ticks nobody.
bool NameRows::ChooseByName(int16_t key) {
    // Of "Ann Le" first is "Ann"; without a blank it is the whole text, which is how hasBlank is
    // found.
    const std::string before = TypedName(this), first = before.substr(0, before.rfind(' '));
    if (key == ' ' && before.empty()) ForgetTypedName();
    if (key < ' ' || key > '~' || (key == ' ' && before.empty())) return false;
    const auto isChosen = [this](const std::string& text) {
        return GetSelRow() != kNoListRow && BeginsWith(GetSelRow(), text);
    };
    const bool hasBlank = first != before;
    if (key == ' ') {
        const bool isTicked = hasBlank && before.back() != ' ' && CountWith(first + " ") == 1;
        // False hands the blank back as a tick. With "Ann Lee" and "Ann Moss" listed, a blank
        // after "Ann" fits both and is only text; with "Ann Lee" alone it ticks.
        return CountWith(TypedName(this, ' ')) > 1 || isTicked || !isChosen(before);
    }
    // After "Ann " a "B" that continues no name starts a new search with "B".
    if (hasBlank && isChosen(first) && !CountWith(before + char(key))) ForgetTypedName();
    const std::string& typed = TypedName(this, char(key));
    ChooseNext(typed, typed.size() > 1 && GetSelRow() != kNoListRow ? 0 : 1);
    return true;
}

bool NameRows::IsNameTyped() const {
    const std::string typed = LastTypedName(this);
    return !typed.empty() && typed.back() != ' ' && GetSelRow() != kNoListRow &&
           BeginsWith(GetSelRow(), typed);
}

void NameRows::TickAll(bool isTicked) {
    if (isTicked) {
        for (const CName& name : m_names) m_ticked.insert(name.GetRecNum());
    } else {
        m_ticked.clear();
    }
    Invalidate();
}

void NameRows::Tick(const std::set<int32_t>& names, bool isTicked) {
    for (const int32_t name : names) isTicked ? void(m_ticked.insert(name)) : void(m_ticked.erase(name));
    Invalidate();
}

void NameRows::TickChosen() {
    if (GetSelRow() != kNoListRow) m_ticked.insert(m_names[size_t(GetSelRow())].GetRecNum());
}

std::vector<CName> NameRows::GetTicked() const {
    std::vector<CName> names = m_names;
    std::erase_if(names, [this](const CName& name) { return !IsTicked(name); });
    return names;
}

bool NameRows::Click(int32_t row) {
    const int32_t name = m_names[size_t(row)].GetRecNum();
    // erase answers 0 when he had no tick, and only then is one set.
    if (m_kind == kWithTicks && !m_ticked.erase(name)) m_ticked.insert(name);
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
