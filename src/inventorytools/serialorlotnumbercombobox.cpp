#include "src/inventorytools/serialorlotnumbercombobox.h"

#include <algorithm>
#include <string>

#include "host/books/catalogmodel/item.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/records.h"

namespace {

// A piece is sold once; of a lot there may be more.
std::vector<Util::TString> NumbersTaken(const CItemTarget& line) {
    std::vector<Util::TString> taken;
    const CTransaction* transaction = line.GetTransaction();
    if (!transaction || PrefGetPrefHandle()->GetLotNumberTracking()) return taken;
    for (int32_t row = 0; const CItemTarget* other = transaction->GetItemTarget(row); ++row) {
        if (!(other->GetItem() == line.GetItem())) continue;
        for (const Util::TString& number : SplitNumbers(other->GetSerialNumber())) taken.push_back(number);
    }
    return taken;
}

std::vector<SNForSale> NumbersInStock(const CItemTarget& line) {
    constexpr const char* kAll = "%";
    std::vector<SNForSale> found;
    const std::string item = std::to_string(line.GetItem().GetRecNum()),
                      site = std::to_string(line.GetSite().GetRecNum());
    if (line.GetSite().IsValid()) {
        SerialNumberQueries::GetAvailableSNList(item.c_str(), site.c_str(), kAll, found);
    } else {
        SerialNumberQueries::GetAvailableSNList(item.c_str(), kAll, found);
    }
    return found;
}

}  // namespace

void SerialOrLotNumberComboBox::PopulateDropdown(CItemTarget* pItemTarget) {
    if (!KX_VERIFY(pItemTarget)) return;
    Clear();
    m_dates.clear();
    const CItem& item = pItemTarget->GetItem();
    if (item.IsNotValid() || !PrefGetPrefHandle()->GetSerialNumberTracking(item)) return;
    uint32_t fraction = 0;
    pItemTarget->GetQuantity().GetQty(m_pieces, fraction);
    const std::vector<Util::TString> taken = NumbersTaken(*pItemTarget);
    for (const SNForSale& each : NumbersInStock(*pItemTarget)) {
        if (!IsGTZero(each.quantity) || std::ranges::find(taken, each.number) != taken.end()) continue;
        AddItem(int32_t(m_dates.size()), each.number);
        m_dates.push_back(each.expiry);
    }
}

void SerialOrLotNumberComboBox::OnGetNthItemDisplayText(int32_t n, Util::TString& text) {
    OnGetNthItemText(n, text);
    if (!m_dates[size_t(n)].IsZero()) text += Util::TString("\t") + DateToString(m_dates[size_t(n)]);
}

bool SerialOrLotNumberComboBox::OnSelListElementChosen(int32_t index, FormObjTag* cell) {
    const Util::TString before = cell->shown;
    if (before.IsEmpty() || SplitNumbers(before).size() >= m_pieces) return false;  // takes its place
    Util::TString number;
    OnGetNthItemText(index, number);
    cell->typed = before + ", " + number;
    cell->isTyping = true;
    return true;
}
