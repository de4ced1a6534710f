// Searching the rows of a transaction for a text. Nothing is kept but the text: whether a line has it is
// asked of the line as it is now, so that edited and sorted lines need no new search.

#include <algorithm>

#include "host/baseruntime/regional.h"
#include "host/baseruntime/text.h"
#include "host/commonkit/datetype.h"
#include "host/commonkit/moneytext.h"
#include "host/postingmodel/itemtarget.h"
#include "host/postingmodel/transaction.h"

namespace {

// Lines are stored with the sign that their kind has in the books. Windows show them without, as a rule.
void AddFigure(const BalType& figure, int32_t flags, std::vector<Util::TString>& texts) {
    if (figure.HasFigure()) texts.push_back(Money2Str(figure, flags | kMoneySignOff));
}

// "1200" finds 1,200.00 as well.
std::string WithoutGrouping(std::string text) {
    std::erase(text, GetRegionalFormat().groupingSeparator);
    return text;
}

}  // namespace

std::vector<Util::TString> CTarget::GetTexts() const {
    std::vector<Util::TString> texts{GetAccnt().GetQualifiedName(), GetName().GetQualifiedName(),
                                     GetClass().GetQualifiedName(), GetMemo()};
    AddFigure(GetAmount(), 0, texts);
    const std::vector<Util::TString>& custom = Line().GetCustomTexts();
    texts.insert(texts.end(), custom.begin(), custom.end());
    return texts;
}

// The account of an item is not on the screen.
std::vector<Util::TString> CItemTarget::GetTexts() const {
    std::vector<Util::TString> texts = CTarget::GetTexts();
    texts.front() = GetItem().GetQualifiedName();
    for (const Util::TString& text : {GetUnitString(), GetSerialNumber(), GetSite().GetQualifiedName(),
                                      GetRSBSite().GetQualifiedName(), DateToString(GetExpirationDate())}) {
        texts.push_back(text);
    }
    AddFigure(GetUOMQuantity(), 0, texts);
    AddFigure(GetUOMProperUnitPrice(), kMoneyRate, texts);
    return texts;
}

bool CTargetTextSearchResult::HasMatch() const {
    return m_line.GetTransaction() && m_line.GetTransaction()->IsFound(m_line);
}

bool TransactionLines::SearchTargets(const char* text) {
    Util::TString wanted(text);
    wanted.Trim();
    m_searched = Util::FoldCase(wanted);
    return GetCurrentMatch() >= 0;
}

bool TransactionLines::IsFound(const CTarget& line) const {
    if (m_searched.empty()) return false;
    return std::ranges::any_of(line.GetTexts(), [this](const Util::TString& text) {
        const std::string folded = Util::FoldCase(text);
        return folded.find(m_searched) != std::string::npos ||
               WithoutGrouping(folded).find(m_searched) != std::string::npos;
    });
}

int32_t TransactionLines::GetSearchMatchCount() const {
    int32_t found = 0;
    for (int32_t row = 0; row < CountSearchedRows(); ++row) found += IsFound(*GetTargetAt(row));
    return found;
}

// Sales tax stands below the table.
int32_t TransactionLines::CountSearchedRows() const {
    return HasItemTable() ? GetItemTargetCount() : GetRowCount();
}

// Once round, from the row beside `from` to that row itself; from outside the table begins at its edge.
int32_t TransactionLines::GetMatch(int32_t from, int32_t step) const {
    const int32_t rows = CountSearchedRows();
    const int32_t start = from >= 0 && from < rows ? from : step > 0 ? -1 : rows;
    for (int32_t n = 1; n <= rows; ++n) {
        const int32_t row = (start + step * n + rows) % rows;
        if (IsFound(*GetTargetAt(row))) return row;
    }
    return from;
}
int32_t TransactionLines::GetNextMatch(int32_t after) const {
    return GetMatch(after, 1);
}
int32_t TransactionLines::GetPrevMatch(int32_t before) const {
    return GetMatch(before, -1);
}
