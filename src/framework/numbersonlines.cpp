/*
 * Finds serial and lot numbers that occur on several lines of a transaction. Of gathers the lines
 * into one shared object and gathers again when the version of the lines differs; UsedTwice and
 * IsLotOnAnotherLine then only look up. Serial numbers are compared within the same item and site,
 * lots by the longer key from KeyOfLot.
 */
#include "src/framework/numbersonlines.h"

#include <algorithm>
#include <vector>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/text.h"

std::string KeyOfLot(const CItemTarget& line, const Util::TString& lot) {
    std::string key;
    for (int32_t recNum :
         {line.GetItem().GetRecNum(), line.GetSite().GetRecNum(), line.GetRSBSite().GetRecNum(),
          line.GetUnit().GetRecNum(), line.GetName().GetRecNum(), line.GetClass().GetRecNum()})
        key += std::to_string(recNum) + " ";
    // The spaces keep neighbouring numbers apart, as 1 and 23 would otherwise read like 12 and 3.
    // Item 5, site 2, no second site, unit 1, name 9, no class, no link, price figure 1250 and lot
    // 77 give "5 2 0 1 9 0 0 1250 77".
    for (int64_t figure : {int64_t(line.GetTargetToLink()), line.GetUOMProperUnitPrice().Figure()})
        key += std::to_string(figure) + " ";
    return key + Util::FoldCase(lot);
}

const NumbersOnLines& NumbersOnLines::Of(const CTransaction& transaction) {
    // One object serves all callers, so a reference from an earlier call shows other contents once
    // a call with another version has refilled it.
    static NumbersOnLines last;
    if (last.m_version != transaction.GetLinesVersion()) {
        last = NumbersOnLines();
        last.Gather(transaction);
        last.m_version = transaction.GetLinesVersion();
    }
    return last;
}

void NumbersOnLines::Gather(const CTransaction& transaction) {
    std::map<std::pair<int32_t, int32_t>, std::vector<Util::TString>> all;
    for (int32_t n = 0; const TargType* line = transaction.GetTEditHandle()->t->GetTarget(n); ++n) {
        if (line->GetSerialNumbers().IsEmpty()) continue;
        auto& numbers = all[{line->GetItem().GetRecNum(), line->GetSite().GetRecNum()}];
        for (const Util::TString& number : SplitNumbers(line->GetSerialNumbers())) numbers.push_back(number);
    }
    // Numbers are pooled over all lines of an item and site first, because a repeat can only be
    // seen with the lines together.
    for (auto& [place, numbers] : all) m_usedTwice[place] = FindUsedTwice(numbers);
    for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row) {
        if (!line->GetSerialNumber().IsEmpty()) ++m_lots[KeyOfLot(*line, line->GetSerialNumber())];
    }
}

const NumberSet& NumbersOnLines::UsedTwice(const CItem& item, const CSite& site) const {
    static const NumberSet none;
    auto found = m_usedTwice.find({item.GetRecNum(), site.GetRecNum()});
    return found == m_usedTwice.end() ? none : found->second;
}

bool NumbersOnLines::IsLotOnAnotherLine(const CItemTarget& line) const {
    const auto found = m_lots.find(KeyOfLot(line, line.GetSerialNumber()));
    // The line counts itself, so 1 means it stands alone and 2 that another one matches. A line
    // without a lot is not gathered and gives false.
    return found != m_lots.end() && found->second > 1;
}
