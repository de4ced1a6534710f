// Searching the rows of a transaction for a text. Nothing is kept but the text: whether a line has it is
// asked of the line as it is now, so that edited and sorted lines need no new search.

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/regional.h"
#include "host/ground/baseruntime/text.h"

namespace {

using Texts = std::vector<Util::TString>;

void AddName(const CAbstractEdListElement& element, Texts& texts) {
    if (element.IsValid()) texts.push_back(element.GetQualifiedName());
}
// Lines are stored with the sign that their kind has in the books. Windows show them without, as a rule.
void AddFigure(const BalType& figure, int32_t flags, Texts& texts) {
    if (figure.HasFigure()) texts.push_back(Money2Str(figure, flags | kMoneySignOff));
}

bool Contains(std::string text, const std::string& wanted) {
    if (text.find(wanted) != std::string::npos) return true;
    // "1200" finds 1,200.00 as well.
    return std::erase(text, GetRegionalFormat().groupingSeparator) > 0 &&
           text.find(wanted) != std::string::npos;
}

}  // namespace

// The account behind an item is not on the screen.
Texts CTarget::GetTexts() const {
    Texts texts{GetMemo()};
    GetItem().IsValid() ? AddName(GetItem(), texts) : AddName(GetAccnt(), texts);
    AddName(GetName(), texts);
    AddName(GetClass(), texts);
    AddFigure(GetAmount(), 0, texts);
    const Texts& custom = Line().GetCustomTexts();
    texts.insert(texts.end(), custom.begin(), custom.end());
    return texts;
}

Texts CItemTarget::GetTexts() const {
    Texts texts = CTarget::GetTexts();
    for (const Util::TString& text : {GetUnitString(), GetSerialNumber(), DateToString(GetExpirationDate())})
        texts.push_back(text);
    AddName(GetSite(), texts);
    AddName(GetRSBSite(), texts);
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
        return !text.IsEmpty() && Contains(Util::FoldCase(text), m_searched);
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
