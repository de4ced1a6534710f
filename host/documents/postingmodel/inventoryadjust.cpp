/*
 * Holds the rules of a stock adjustment and gives its lines access to their adjustment data. The
 * lines keep nothing themselves: they read and write the stored line below them. Validate goes
 * through all lines before the adjustment passes, checking for each the account it stands against
 * and the site.
 */
#include "host/documents/postingmodel/inventoryadjust.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kInventoryAdjust = TransactionKind::Of<CInventoryAdjust>({TVIEW_ITEMADJ});

}  // namespace

bool CItemUpdateItemTarget::GetIsQntyAndValue() const {
    return Line().GetIsValAdj();
}
const BalType& CItemUpdateItemTarget::GetQntySnLotDelta() const {
    return Line().GetQntySnLotDelta();
}

HRESULT CItemUpdateItemTarget::SetIsValueAdjustment(bool isIt) {
    return Put("GetIsQntyAndValue", {}, GetIsQntyAndValue(), isIt, [&] { m_line->SetIsValAdj(isIt); });
}
void CItemUpdateItemTarget::NoteValued(const BalType& quantity, const BalType& value) {
    // Written straight to the stored line, without going through Put as the setters here do.
    m_line->SetValuedQuantity(quantity);
    m_line->SetValuedAmount(value);
}
HRESULT CItemUpdateItemTarget::SetQntySnLotDelta(const BalType& change) {
    return Put("GetQntySnLotDelta", {}, GetQntySnLotDelta(), change,
               [&] { m_line->SetQntySnLotDelta(change); });
}

CTarget* CInventoryAdjust::NewTarget(TargType* line, LineGroup group) {
    // GetLine casts item lines to this class without a check, so no other class may be made for
    // them.
    return group == LineGroup::kItems ? new CItemUpdateItemTarget(this, line)
                                      : KindOf::NewTarget(line, group);
}

bool CInventoryAdjust::GetIsValueAdjustment() const {
    for (int32_t row = 0; const CItemUpdateItemTarget* line = GetLine(row); ++row) {
        // A single line that keeps its amount makes the whole adjustment one of value.
        if (line->GetIsQntyAndValue()) return true;
    }
    return false;
}

HRESULT CInventoryAdjust::ValidateItem(const CItem& item) const {
    return item.IsInventoryOrAssembly() ? kOk : kErrItemNotAllowed;
}

// The value has to arrive in the books, in the home currency, outside the stock, and where nothing pays or
// deposits it: it is worked out anew whenever earlier stock changes.
bool CInventoryAdjust::MayStandAgainst(const CItemUpdateItemTarget& line) const {
    const CAccnt& account = GetAccount();
    // A line with neither quantity nor value, such as one that changes only serial numbers, brings
    // nothing to the account, so any account will do, even none.
    if (IsZero(line.GetQuantity()) && IsZero(line.GetAmount())) return true;
    return account.IsValid() && account.GetType() != kAccntNonPosting && !account.IsForeignCurrency() &&
           !KeepsOpenLines(account) && !(account == line.GetAccnt());
}

HRESULT CInventoryAdjust::Validate() const {
    const bool hasSites = StockPrefs().GetMultiSite();
    for (int32_t row = 0; const CItemUpdateItemTarget* line = GetLine(row); ++row) {
        if (!MayStandAgainst(*line)) return kErrAdjustmentAccount;
        // A change of serial or lot numbers alone also needs a site: a quantity of 0 with a number
        // delta of 1 counts as moving.
        const bool moves = IsNonZero(line->GetQuantity()) || IsNonZero(line->GetQntySnLotDelta());
        if (hasSites && moves && line->GetSite().IsNotValid()) return kErrStockNeedsSite;
    }
    // Reached only when each line has passed, so a wrong account or a missing site is reported
    // first.
    return GetItemTargetCount() ? kOk : kErrNoLines;
}
