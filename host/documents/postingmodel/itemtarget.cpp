/*
 * Holds one item line of a transaction while it is edited, and keeps its quantity, price, amount,
 * unit and place in step. Setters such as SetItem or SetUnit hand Put the name of a getter, the
 * old and new values, a closure that writes the line and the result of validation; Stored takes
 * such a name and works out what depends on it. Beside the price on the line, m_price remembers
 * the money for a number of units and where it came from, so that amounts aren't built on a
 * rounded price. Derived values go straight to m_line and are announced with Tell, so price and
 * amount don't set each other off in a circle.
 */
#include "host/documents/postingmodel/itemtarget.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/vendorprice.h"

// --- The item ---

const BalType& CItemTarget::GetQuantity() const {
    return Line().GetQuantity();
}
bool CItemTarget::HasOwnPrice() const {
    return Line().GetUserOverideUnitPrice();
}
bool CItemTarget::GetBasedOnTact() const {
    return Line().GetBasedOnTact();
}
const CUnit& CItemTarget::GetUnit() const {
    return Line().GetUnit();
}
const BalType& CItemTarget::GetCostPriceOriginal() const {
    return Line().GetOriginalCostPrice();
}

// The checks for any element come first. Without a transaction, or with no item chosen, their
// result stands. A group can't be put inside another group; what else is allowed is up to the
// transaction.
HRESULT CItemTarget::ValidateItem(const CItem& item) const {
    const HRESULT result = ValidateElement(item);
    if (FAILED(result) || !m_transaction || item.IsNotValid()) return result;
    if (item.GetIsGroup() && m_transaction->IsInGroup(*this)) return kErrItemNotAllowed;
    return m_transaction->ValidateItem(item);
}

// The old state is kept before anything is overwritten: the members before EmptyGroup takes their
// lines away, the item with its price before SetItem. What the new item had on this line earlier
// is looked up in the closure but brought back after Put, so that it lands on top of what was
// proposed for the item meanwhile.
HRESULT CItemTarget::SetItem(const CItem& item, CBFunctor0 except) {
    const LinesEdit edit(m_transaction);
    const TargType* former = nullptr;
    bool isAnother = false;
    auto store = [&] {
        isAnother = true;
        KeepMembers();
        m_transaction->EmptyGroup(*this);
        m_formerItems.Keep(*m_line, GetExactPrice());
        former = m_formerItems.Find(item);
        // The old amount, home worth and agreed price belong to the old item; left in place,
        // FindPrice would take them for the new one. A sum keeps its amount, since that comes from
        // the other lines.
        if (!Line().IsSum()) m_line->SetNetAmount(refBalEmptyDollar());  // that of the old item
        m_line->SetHomeWorth(refBalEmptyDollar());
        m_line->SetAgreedPrice({});
        m_line->SetItem(item);
    };
    const HRESULT result = Put("GetItem", except, GetItem(), item, store, ValidateItem(item));
    if (former) TakeUpFormer(*former);
    if (isAnother) TakeUpFormerMembers();
    return result;
}

// The count of lines to delete includes the heading itself, so with a count of 4 the lines at row
// + 1 to row + 3 are kept. Does nothing unless the item being left is a group.
void CItemTarget::KeepMembers() {
    if (!GetItem().GetIsGroup()) return;
    const int32_t row = m_transaction->GetTargetRow(this);
    std::vector<FormerItems> members;
    for (int32_t n = 1; n < m_transaction->GetNumTargetsToDelete(row); ++n) {
        CItemTarget& line = *m_transaction->GetItemTarget(row + n);
        line.m_formerItems.Keep(*line.m_line, line.GetExactPrice());
        // The whole memory of the member is copied, not just its present item, so that earlier
        // choices on that line can be found again too.
        members.push_back(line.m_formerItems);
    }
    m_formerItems.KeepMembers(GetItem(), std::move(members));
}

// The group is chosen again. Its lines are new, and yet of the order that the former ones were made from.
void CItemTarget::TakeUpFormerMembers() {
    // Kept members are matched to the new lines by item, not by position, as the group may have
    // been filled differently. With none kept, row is -1 and the loop doesn't run.
    std::vector<FormerItems> members = m_formerItems.GetMembers(GetItem());
    const int32_t row = members.empty() ? -1 : m_transaction->GetTargetRow(this);
    for (int32_t n = 1; row >= 0 && n < m_transaction->GetNumTargetsToDelete(row); ++n) {
        CItemTarget& line = *m_transaction->GetItemTarget(row + n);
        const auto member = std::ranges::find_if(
            members, [&](const FormerItems& each) { return each.Find(line.GetItem()) != nullptr; });
        if (member == members.end()) continue;
        line.m_formerItems = *member;
        // A kept member is used once. If the group has the same item on two lines, the second
        // takes the second kept member instead of a copy of the first.
        members.erase(member);
        line.TakeUpFormer(*line.m_formerItems.Find(line.GetItem()));
    }
}

// Without m_price, GetExactPrice has to rely on the order or on what the line itself tells.
void CItemTarget::ForgetFormerItems() {
    m_formerItems.Forget();
    m_price = {};
}

// Other units, at another place, may need other numbers, and other numbers another date.
void CItemTarget::MarkUnchecked(std::string_view stored) {
    constexpr std::string_view kOfNumbers[] = {"GetSerialNumber", "GetItem", "GetUOMQuantity", "GetSite",
                                               "GetRSBSite"};
    constexpr std::string_view kOfDates[] = {"GetExpirationDate", "GetSerialNumber", "GetItem"};
    // The names are those that Stored is called with. A new quantity makes the numbers dirty but
    // not the date; a new item or new numbers make both dirty.
    if (std::ranges::find(kOfNumbers, stored) != std::end(kOfNumbers)) SetSerialOrLotNumberFieldsDirty(true);
    if (std::ranges::find(kOfDates, stored) != std::end(kOfDates)) SetExpDateFieldsDirty(true);
}

namespace {

bool IsTax(const CItem& item) {
    return item.GetType() == KxEnumerations::kItemSalesTax;
}

// Taxes and payments among the lines are posted where the transaction's own are.
CAccnt AccntOfSale(const CItem& item) {
    // An account set on the item wins. Failing that, taxes and payments get a special account,
    // which is made if it is missing; other kinds get an empty one.
    if (item.GetPostAccnt().IsValid()) return item.GetPostAccnt();
    if (!IsTax(item) && item.GetType() != KxEnumerations::kItemPayment) return CAccnt();
    return CAccnt(IsTax(item) ? KxEnumerations::kSpecialSalesTax : KxEnumerations::kSpecialUndepositedFunds,
                  kMakeMissing, 0, kFeatureOrdinary);
}

// Payments and discounts are entered without a sign, and taken off all the same.
bool IsTakenOff(const CItemTarget& line, const BalType& entered) {
    // An empty entry isn't given a sign, so that clearing the field stays possible.
    const KxEnumerations::ItemTypeType type = line.GetItem().GetType();
    return (type == KxEnumerations::kItemPayment || type == KxEnumerations::kItemDiscount) &&
           entered.HasFigure();
}

}  // namespace

// What is known of the item goes to its line; without one nothing of the old one stays but the quantity.
void CItemTarget::TakeUpItem() {
    // The order matters: unit and quantity first, then the numbers, the place and at last the
    // price, as each reads what was set before it. The amount isn't worked out here; Stored does
    // that right afterwards.
    const CItem& item = GetItem();
    const bool sells = m_transaction->SellsItems(), buys = !sells && !m_transaction->OnlyMovesItems();
    TakeUpAccount();
    m_line->SetIsSale(sells && item.IsValid());
    m_line->SetIsPurchase(buys && item.IsValid());
    m_line->SetIsDiscount(item.GetType() == KxEnumerations::kItemDiscount);
    m_line->SetStrMemo(item.GetLongDesc());
    m_line->SetSalesTaxCode(item.GetSalesTaxCode());
    // Read while the old unit still holds, and converted back once the new one is set, so the
    // figure entered stays the same. A 2 remains a 2, and is stored as 24 if the default unit of
    // the new item holds 12.
    const BalType units = GetUOMQuantity();
    m_line->SetUnit(CUnit(item.GetUnitSet().GetDefaultRecNum()));
    m_line->SetQuantity(ConvertQtyFromRelatedUnitToBaseUnit(units, GetUnit()));
    // Must go before ProposePlace, which would otherwise look for the place of the old item's
    // numbers.
    m_line->SetSerialNumbers("");
    m_line->SetExpirationDate({});
    // A site that somebody chose is kept. It is proposed anew if there is none, if it was itself a
    // proposal, or if it was right for the item that the stored line had.
    if (!item.IsInventoryOrAssembly()) {
        SetSite(CSite());  // it lies nowhere
    } else if (GetSite().IsNotValid() || GetSite() == m_proposedSite || IsSiteOfFormerItem()) {
        ProposePlace();
    }
    // Has to be cleared before FindPrice, which would keep the old item's price as one that was
    // typed.
    m_line->SetUserOverideUnitPrice(false);
    for (int32_t i = 0; i < kCustomItemFields; ++i) SetCustFldDataAt(i, item.GetCustFieldData(i));
    PutPrice(FindPrice());
    for (const char* getter : {"GetAccnt", "GetMemo", "GetAmount", "GetSalesTaxCode", "GetUnitString",
                               "GetSerialNumber", "GetExpirationDate"})
        Tell(getter);
    m_transaction->FillGroup(*this);
}

// Everything comes back as it was on this line except the quantity, which stays as it is entered
// now and is converted again with the unit brought back.
void CItemTarget::TakeUpFormer(const TargType& former) {
    const BalType units = GetUOMQuantity();
    FormerItems::BringBack(former, *m_line);
    m_line->SetQuantity(ConvertQtyFromRelatedUnitToBaseUnit(units, GetUnit()));
    // The home worth was that of the former quantity. With another one it must go before FindPrice
    // is asked, or the cost of the former quantity would be spread over the new one.
    if (GetQuantity() != former.GetQuantity()) m_line->SetHomeWorth(refBalEmptyDollar());
    m_price = m_formerItems.GetPrice(GetItem());
    PutPrice(FindPrice());
    ComputeAmount();
    // If quantity and price are both as before, the former amount is put back as it was, rather
    // than the one just computed, which may differ by rounding or because somebody had typed it.
    const bool isAsBefore = IsSameValue(GetQuantity(), former.GetQuantity()) &&
                            IsSameValue(GetUOMProperUnitPrice(), former.GetEnteredPrice());
    if (isAsBefore && !Line().IsSum()) SetCalculatedAmount(former.GetNetAmount());
    for (const char* getter : {"GetAccnt", "GetMemo", "GetSalesTaxCode", "GetUnitString", "GetUOMQuantity",
                               "GetUOMProperUnitPrice", "GetSite", "GetRSBSite", "GetSerialNumber",
                               "GetExpirationDate", "GetCustFldDataAt"})
        Tell(getter);
}

// Taxes and discounts have one price for sales and purchases.
BalType CItemTarget::GetProposedPrice() const {
    // What merely moves has no price. On purchases a price charged for the item goes first, and is
    // converted to the unit alone; the item's own cost or sales price is converted to the unit and
    // then from home currency. A cost of 2 for one piece is proposed as 24 for a unit of 12,
    // before the exchange rate.
    if (m_transaction->OnlyMovesItems()) return refBalEmptyQty();
    const CItem& item = GetItem();
    const bool hasOnePrice = IsTax(item) || item.GetType() == KxEnumerations::kItemDiscount;
    const bool buys = !m_transaction->SellsItems() && !hasOnePrice;
    const BalType charged = buys ? ChargedPriceFor(item, *m_transaction) : refBalEmptyQty();
    if (charged.HasFigure()) return ConvertRateFromBaseUnitToRelatedUnit(charged, GetUnit());
    const BalType price = buys ? item.GetUnitCost() : item.GetSalesPrice();
    return m_transaction->GetCurrencyHelper()->PriceFromHome(
        ConvertRateFromBaseUnitToRelatedUnit(price, GetUnit()));
}

void CItemTarget::TakeUpAccount() {
    const CItem& item = GetItem();
    // Taxes go by the account of sales even on a purchase.
    const bool isLikeSold = m_transaction->SellsItems() || IsTax(item);
    m_line->SetAccnt(isLikeSold ? AccntOfSale(item) : item.GetAccntForPurchases());
}

namespace {

// The sum at the end says whose it is, until somebody gives it words of his own.
void NameSumOfGroup(const CItemTarget& heading, const CTransaction& transaction) {
    constexpr std::string_view kTotal = "Total ";
    if (heading.GetItem().GetType() != KxEnumerations::kItemGroup) return;
    // Goes down from the heading to the nearest group end, and gives up when there are no more
    // lines.
    int32_t row = transaction.GetTargetRow(&heading) + 1;
    CItemTarget* line = transaction.GetItemTarget(row);
    while (line && line->GetItem().GetType() != KxEnumerations::kItemGroupEnd)
        line = transaction.GetItemTarget(++row);
    const std::string_view words = line ? line->GetMemo().c_str() : "";
    // Words that are empty or begin with "Total " count as not his own and are replaced. "Total
    // Kitchen" follows a new heading, while "Sum of the kitchen" stays. The text comes from the
    // heading's memo, or from the name of its item if that is empty.
    if (!line || !(words.empty() || words.starts_with(kTotal))) return;
    const char* const whose =
        heading.GetMemo().IsEmpty() ? heading.GetItem().GetName() : heading.GetMemo().c_str();
    line->SetMemo((std::string(kTotal) + whose).c_str());
}

}  // namespace

// Runs after a value was written, and passes it on to the base class at the end, when all that
// depends on it is in place. The item is taken up before the amount is computed, since the amount
// needs its unit, quantity and price.
void CItemTarget::Stored(const char* getter) {
    const LinesEdit edit(m_transaction);
    const std::string_view stored = getter;
    MarkUnchecked(stored);
    if (stored == "GetAmount" || stored == "GetUOMProperUnitPrice")
        m_line->SetHomeWorth(refBalEmptyDollar());  // somebody typed what it comes to
    if (stored == "GetItem") TakeUpItem();
    if (stored == "GetItem" || stored == "GetMemo") NameSumOfGroup(*this, *m_transaction);
    // Numbers can tell where the goods lie, so a proposed site is looked up again. One that
    // differs from the proposal is left alone.
    if (stored == "GetSerialNumber" && !GetSerialNumber().IsEmpty() && GetSite() == m_proposedSite)
        ProposePlace();
    if (stored == "GetUOMQuantity") m_transaction->ScaleGroup(*this);
    // A typed amount gives the price, while a typed price or quantity gives the amount. A change
    // of unit isn't listed, because SetUnit computes the amount itself.
    if (stored == "GetAmount") {
        ComputePrice();
    } else if (stored == "GetItem" || stored == "GetUOMQuantity" || stored == "GetUOMProperUnitPrice") {
        ComputeAmount();
    }
    const bool isOtherQuantity = stored == "GetUOMQuantity" || stored == "GetUnitString";
    // A line passed on with a home worth keeps having one after its quantity or unit changes. It
    // is taken from the new amount, so this must come after the amount was computed.
    if (isOtherQuantity && Line().GetHomeWorth().HasFigure())
        m_line->SetHomeWorth(m_transaction->GetCurrencyHelper()->ToHome(Line().GetNetAmount()));
    CTarget::Stored(getter);
}

// Leaves the figures as they are but marks them as if they had been typed: the line no longer
// follows a cost passed on, and FindPrice keeps its price from now on.
void CItemTarget::Confirmed(std::string_view getter) {
    if (!m_line || (getter != "GetAmount" && getter != "GetUOMProperUnitPrice")) return;
    m_line->SetHomeWorth(refBalEmptyDollar());
    m_line->SetUserOverideUnitPrice(true);
}

// --- Quantity, price, amount ---

BalType CItemTarget::GetUOMQuantity() const {
    return GetUOMTargQty(&Line());
}
// Tests the quantity in base units, since a figure that fits by itself may overflow once it is
// multiplied by the size of the unit.
HRESULT CItemTarget::ValidateUOMQuantity(const BalType& quantity) const {
    return ConvertQtyFromRelatedUnitToBaseUnit(quantity, GetUnit()).IsError() ? kErrAmountTooLarge : kOk;
}
HRESULT CItemTarget::SetUOMQuantity(const BalType& quantity, CBFunctor0 except) {
    auto store = [&] { PutQuantity(ConvertQtyFromRelatedUnitToBaseUnit(quantity, GetUnit())); };
    return Put("GetUOMQuantity", except, GetUOMQuantity(), quantity, store, ValidateUOMQuantity(quantity));
}
HRESULT CItemTarget::SetQuantity(const BalType& quantity, CBFunctor0 except) {
    // As it is: by way of the line's unit, one piece of a dozen would be a little less than one.
    return Put(
        "GetUOMQuantity", except, GetQuantity(), quantity, [&] { PutQuantity(quantity); },
        quantity.IsError() ? kErrAmountTooLarge : kOk);
}
// Its price may be told by the amount that it has with the old one.
void CItemTarget::PutQuantity(const BalType& quantity) {
    m_price = GetExactPrice();
    m_line->SetQuantity(quantity);
}

// No quantity counts as one in the unit of the line, or minus one where the transaction's lines
// are negative. The caller's value is changed in place; one that has a figure is left as it is.
void CItemTarget::ConvertEmptyQuantity(BalType& quantity) const {
    if (quantity.HasFigure()) return;
    bool isNegative = m_transaction && m_transaction->GetLineSign() < 0;
    quantity = isNegative ? BalNegate(BalType_ONE_QUANTITY) : BalType_ONE_QUANTITY;
}

// That of a void is left to its copy.
const BalType& CItemTarget::GetUOMProperUnitPrice() const {
    return m_transaction && m_transaction->IsVoid() ? refBalEmptyQty() : Line().GetEnteredPrice();
}
HRESULT CItemTarget::ValidateUOMProperUnitPrice(const BalType& price) const {
    return price.IsError() ? kErrAmountTooLarge : kOk;
}
HRESULT CItemTarget::SetUOMProperUnitPrice(const BalType& value, CBFunctor0 except) {
    // Negative whatever the sign of the lines, unlike in SetAmount, because the sign of the
    // quantity is still to come. A discount typed as 10 has a price of -10; with the counted
    // quantity of -1 its amount is 10, the same that SetAmount stores where lines are negative.
    const BalType price = IsTakenOff(*this, value) ? BalNegate(BalAbs(value)) : value;
    return Put(
        "GetUOMProperUnitPrice", except, GetUOMProperUnitPrice(), price,
        [&] {
            // Remembered together with the unit that it was typed for, so that SetUnit can carry
            // it over to another one.
            m_price = PriceOfUnit(price, GetUnit());
            m_line->SetEnteredPrice(price);
            m_line->SetUserOverideUnitPrice(true);
        },
        ValidateUOMProperUnitPrice(price));
}
BalType CItemTarget::GetUnitPrice() const {
    return ConvertRateFromRelatedUnitToBaseUnit(GetUOMProperUnitPrice(), GetUnit());
}
HRESULT CItemTarget::SetUnitPrice(const BalType& price, CBFunctor0 except) {
    return SetUOMProperUnitPrice(ConvertRateFromBaseUnitToRelatedUnit(price, GetUnit()), except);
}

// --- Where its price comes from ---

LinePrice CItemTarget::GetPriceOfItem() const {
    return PriceOfUnit(GetProposedPrice(), GetUnit());
}

// Empty unless the line has a home worth, which marks it as passing on a cost. The cost that the
// line itself tells goes before the worth converted at the rate of the transaction. The result is
// for the whole line, not for one unit.
BalType CItemTarget::GetCostPassedOn() const {
    const BalType& worth = Line().GetHomeWorth();
    if (!worth.HasFigure()) return worth;
    const BalType cost = CostOnLine(Line());
    return cost.HasFigure() ? cost : m_transaction->GetCurrencyHelper()->FromHome(worth);
}

// A recorded price is agreed on with whoever stands there now.
LinePrice CItemTarget::GetAgreedPrice() const {
    // Currency must match in any case; the name must match as long as the transaction isn't
    // recorded. If it doesn't hold, the price comes back without money but still with the source
    // kAgreed, so look at the money and not at the source.
    const AgreedPrice& agreed = Line().GetAgreedPrice();
    const bool holds = agreed.currency == m_transaction->GetCurrencyHelper()->GetCurrency().GetRecNum() &&
                       (m_transaction->GetRecNum() || agreed.name == m_transaction->GetName().GetRecNum());
    LinePrice price = holds ? PriceOfUnit(agreed.price, CUnit(agreed.unit)) : LinePrice();
    price.source = PriceSource::kAgreed;
    return price;
}

// The price on the line decides. A finer one, of the order or remembered in m_price, is used if it
// comes to the same for one unit; an m_price left over from another price fails that test, and the
// price is then told by the line itself.
LinePrice CItemTarget::GetExactPrice() const {
    for (const LinePrice& exact : {PriceOfOrder(Line()), m_price}) {
        if (IsSameValue(exact.ForOne(GetUnit()), Line().GetEnteredPrice())) return exact;
    }
    return PriceOn(Line());
}

// What was typed or ordered stays. What is passed on is worth the same at any exchange rate, and what was
// agreed on holds in its currency, unless it's the item's price of today: that follows the item.
LinePrice CItemTarget::FindPrice() const {
    // The first case that fits wins: a cost passed on, then an ordered or typed price, then an
    // agreed one, and at last the item's. The cost is that of the whole line, so it is returned
    // for the whole counted quantity.
    const BalType cost = GetCostPassedOn();
    if (cost.HasFigure()) return {PriceSource::kCost, Bal2Qnty(cost), GetCountedQuantity()};
    if (IsPartOfOrder(Line()) || HasOwnPrice()) {
        LinePrice price = GetExactPrice();
        // FollowPrice leaves prices with the sources kChosen and kOrder alone, so whatever else
        // was kept here has to be marked as chosen.
        if (price.source != PriceSource::kOrder) price.source = PriceSource::kChosen;
        return price;
    }
    const LinePrice agreed = GetAgreedPrice(), today = GetPriceOfItem();
    // Agreed at 20 while the item costs 20 today, the item's price is returned; agreed at 18, the
    // 18 stands.
    const bool isOfItem =
        !agreed.money.HasFigure() || IsSameValue(agreed.ForOne(GetUnit()), today.ForOne(GetUnit()));
    return isOfItem ? today : agreed;
}

void CItemTarget::PutPrice(const LinePrice& price) {
    if (IsZero(price.units)) return;  // none of it cost that much
    // Remembered even if the price on the line stays the same, for the same price of one unit may
    // stand for another exact one.
    m_price = price;
    const BalType ofUnit = price.ForOne(GetUnit());
    if (IsSameValue(GetUOMProperUnitPrice(), ofUnit)) return;
    m_line->SetEnteredPrice(ofUnit);
    Tell("GetUOMProperUnitPrice");
}

// Nobody gave it a price of his own, before it was recorded or since.
static bool IsCostAsRecorded(const TargType& line, const TargType* stored) {
    return stored && line.GetBilledCost() && line.GetBilledCost() == stored->GetBilledCost() &&
           IsSameValue(line.GetEnteredPrice(), stored->GetEnteredPrice()) &&
           IsSameValue(CostOnLine(*stored), stored->GetNetAmount());
}

// Brings the price up to date after something around the line has changed. A line that still shows
// its recorded cost gets its home worth back first, so that FindPrice treats it as a cost passed
// on. Typed and ordered prices and percentages stay.
void CItemTarget::FollowPrice() {
    if (IsCostAsRecorded(Line(), m_transaction->FindStored(*this))) m_line->SetHomeWorth(Line().GetAmount());
    if (GetItem().IsNotValid() && !Line().GetHomeWorth().HasFigure()) return;
    const LinePrice price = FindPrice();
    const bool stays = price.source == PriceSource::kChosen || price.source == PriceSource::kOrder;
    if (stays || GetUOMProperUnitPrice().IsPercent()) return;
    PutPrice(price);
    // A cost is put as the amount itself; computing it from a price for one unit could lose a
    // cent.
    price.source == PriceSource::kCost ? SetCalculatedAmount(Qnty2Bal(price.money)) : ComputeAmount();
}

// What a group comes to stands at its end.
bool CItemTarget::HasNoAmount() const {
    return Line().IsSum() || GetItem().GetType() == KxEnumerations::kItemGroup;
}

// Percentages, and what else depends on the lines above, are worked out with all of them.
void CItemTarget::ComputeAmount() {
    // The transaction is told before any of the early returns, because sums and percentages depend
    // on this line even when its own amount isn't computed here.
    m_transaction->AmountsChanged();
    const BalType& price = GetUOMProperUnitPrice();
    if (price.IsPercent() || HasNoAmount()) return;
    // Without item and price the amount is cleared. With an item but no price it is left standing.
    if (GetItem().IsNotValid() && !price.HasFigure()) return SetCalculatedAmount(refBalEmptyDollar());
    if (!price.HasFigure()) return;
    // What is left of an amount goes before price times quantity, if RestOfAmount has a figure for
    // this line.
    const BalType rest = RestOfAmount(Line(), *m_transaction->GetTEditHandle()->t);
    SetCalculatedAmount(rest.HasFigure() ? rest : GetExactPrice().For(GetCountedQuantity(), GetUnit()));
}

BalType CItemTarget::GetCountedQuantity() const {
    if (GetQuantity().HasFigure()) return GetQuantity();
    BalType units = GetUOMQuantity();
    ConvertEmptyQuantity(units);
    return ConvertQtyFromRelatedUnitToBaseUnit(units, GetUnit());
}

// The price is marked as typed, since it follows from an amount that was. It is kept as the amount
// for the counted quantity: 10 for 3 is remembered as such, and 6 then come to 20, however the
// price of one was rounded. Without a quantity, the amount is the price of one.
void CItemTarget::ComputePrice() {
    const BalType amount = Line().GetNetAmount(), quantity = GetCountedQuantity();
    m_line->SetUserOverideUnitPrice(true);
    PutPrice({PriceSource::kChosen, Bal2Qnty(amount), quantity});
}

// A sum is brought up to date before it is read. The reference is to m_shown, which the next call
// overwrites, so copy the value if you need it longer.
const BalType& CItemTarget::GetAmount() const {
    if (m_transaction && Line().IsSum()) m_transaction->ShowSums();
    m_shown = Line().GetNetAmount();
    return m_shown;
}
// Does nothing for sums and group headings, and reports success. Payments and discounts get the
// sign opposite to that of the lines: 10 is stored as -10, or as 10 where lines are negative.
HRESULT CItemTarget::SetAmount(const BalType& value, CBFunctor0 except) {
    BalType amount = value;
    if (IsTakenOff(*this, value))
        amount = m_transaction->GetLineSign() < 0 ? BalAbs(value) : BalNegate(BalAbs(value));
    return HasNoAmount() ? kOk : CTarget::SetAmount(amount, except);
}

// The worth has to be set last, as Stored clears it whenever an amount is entered. If the amount
// is refused, the old worth stays.
HRESULT CItemTarget::SetAmountByWorth(const BalType& amount, const BalType& homeWorth) {
    const HRESULT result = SetAmount(amount);
    if (SUCCEEDED(result)) m_line->SetHomeWorth(homeWorth);
    return result;
}

// For computed amounts: no price is derived from it and nothing is marked as typed. An amount that
// hasn't changed is neither written nor announced, which keeps repeated computing quiet.
void CItemTarget::SetCalculatedAmount(const BalType& amount) {
    if (!m_line || !m_transaction || IsSameValue(m_line->GetNetAmount(), amount)) return;
    m_line->SetNetAmount(amount);
    m_transaction->LineChanged(*this, "GetAmount");
    Tell("GetAmount");
}
void CItemTarget::SetCalculatedGrossAmount(const BalType& amount) {
    if (m_line) m_line->SetGrossAmount(amount);
}

// In base units, read from the linked line. Empty unless the link is one to an order on the
// purchase side.
BalType CItemTarget::GetPOQuantity() const {
    const bool isFromOrder = DoesLink(Line().GetLinkType(), kUseOrders | kPurchase);
    return isFromOrder ? TargType(Line().GetLinkedLine(), kFeatureLookOnly).GetQuantity() : refBalEmptyQty();
}

// --- Unit ---

CUnit CItemTarget::FindUnit(const char* name) const {
    // Either the name or the abbreviation will do, among the units of the item's own set. An
    // invalid unit means that none fits.
    for (const CUnit& unit : GetItem().GetUnitSet().GetUnits()) {
        if (Util::TString(name) == unit.GetName() || Util::TString(name) == unit.GetAbbv()) return unit;
    }
    return CUnit();
}

Util::TString CItemTarget::GetUnitString() const {
    return GetUnit().IsValid() ? GetUnit().GetAbbv() : "";
}
HRESULT CItemTarget::ValidateUnitString(const Util::TString& name) const {
    return name.IsEmpty() || FindUnit(name).IsValid() ? kOk : kErrNoSuchUnit;
}
HRESULT CItemTarget::SetUnitString(const Util::TString& name, CBFunctor0 except) {
    HRESULT result = ValidateUnitString(name);
    return FAILED(result) ? result : SetUnit(FindUnit(name), except);
}

// Two rolls in place of two metres are more, and cost more.
HRESULT CItemTarget::SetUnit(const CUnit& unit, CBFunctor0 except) {
    // Price and quantity are read before the unit changes. A quantity of 2 stays 2, and is stored
    // as 24 for a unit of 12. A typed price of 24 for that unit becomes 2 for a single piece,
    // while the item's own price is asked for again in the new unit.
    auto store = [&] {
        const LinePrice price = FindPrice();
        const BalType units = GetUOMQuantity();
        m_line->SetUnit(unit);
        m_line->SetQuantity(ConvertQtyFromRelatedUnitToBaseUnit(units, unit));
        PutPrice(price.source == PriceSource::kItem ? GetPriceOfItem() : price);
        ComputeAmount();
    };
    return Put("GetUnitString", except, GetUnit(), unit, store, ValidateElement(unit));
}

// --- Site and bin ---

const CSite& CItemTarget::GetSite() const {
    return Line().GetSite();
}
HRESULT CItemTarget::ValidateSite(const CSite& site) const {
    return site.GetIsSubSite() ? kErrSiteNotUsable : ValidateElement(site);
}
HRESULT CItemTarget::SetSite(const CSite& site, CBFunctor0 except) {
    auto store = [&] {
        m_line->SetSite(site);
        // A bin lies in one site, so it is dropped when the line moves to another.
        if (GetRSBSite().IsNotValid() || GetRSBSite().GetParent() == site) return;
        m_line->SetBin(CSite());
        Tell("GetRSBSite");
    };
    return Put("GetSite", except, GetSite(), site, store, ValidateSite(site));
}

const CSite& CItemTarget::GetRSBSite() const {
    return Line().GetBin();
}
HRESULT CItemTarget::ValidateRSBSite(const CSite& bin) const {
    // The bin must belong to the site that the line has now, so set the site first. No bin is fine
    // too.
    if (bin.IsNotValid()) return kOk;
    if (!bin.GetIsSubSite()) return kErrSiteNoBin;
    return bin.GetParent() == GetSite() ? ValidateElement(bin) : kErrBinOfOtherSite;
}
HRESULT CItemTarget::SetRSBSite(const CSite& bin, CBFunctor0 except) {
    return Put(
        "GetRSBSite", except, GetRSBSite(), bin, [&] { m_line->SetBin(bin); }, ValidateRSBSite(bin));
}

namespace {

struct Place {
    CSite site, bin;
};

// Of the first of them that is in stock; at the given site if any is there. Not valid: none is.
Place PlaceOfNumbers(int32_t item, const Util::TString& numbers, const CSite& site) {
    // The comparison in ORDER BY puts the given site first, so a single row per number is enough
    // to learn whether it lies there.
    Sql row(
        "SELECT site, bin FROM number_stock WHERE item = ? AND number = ? AND quantity > 0 AND site > 0 "
        "ORDER BY site = ? DESC LIMIT 1");
    Place first;
    for (const Util::TString& number : SplitNumbers(numbers)) {
        if (!row.With(item, number.c_str(), site.GetRecNum()).Next()) continue;
        const Place place{CSite(int32_t(row.Int(0))), CSite(int32_t(row.Int(1)))};
        // With the first number at site 4 and the second at the given site 2, the answer is the
        // place of the second. Site 4 is returned if none lies at 2.
        if (place.site == site) return place;
        if (first.site.IsNotValid()) first = place;
    }
    return first;
}

}  // namespace

// Counts and builds ask for their site themselves, and what is received apart from its bill lies where its
// receipt says.
bool CItemTarget::HasPlace() const {
    const bool isReceivedApart = m_transaction->GetTViewType() == TVIEW_BILL && EnhancedReceiving::IsOn();
    return StockPrefs().GetMultiSite() && !m_transaction->OnlyMovesItems() && !isReceivedApart &&
           m_transaction->GetMaster()->Posts();
}

// A stored line has the site that the item before it was taken from, and this one lies elsewhere.
bool CItemTarget::IsSiteOfFormerItem() const {
    // Holds for goods going out whose site is still the stored one, when none of the new item is
    // there on the transaction's date but another site has some. Otherwise the site is left as a
    // choice.
    const TargType* stored = m_transaction->FindStored(*this);
    const bool isAsStored = stored && stored->GetSite() == GetSite();
    if (!isAsStored || m_transaction->GetLineSign() > 0) return false;
    const int32_t item = GetItem().GetRecNum();
    const DateType32 date = m_transaction->GetDate();
    return !IsGTZero(QuantityAt(item, GetSite().GetRecNum(), 0, date)) && SiteHolding(item, date);
}

// Goods are bought and sold where they lie, unless somebody says otherwise. What goes out tells it by its
// numbers. The forms propose the bin.
void CItemTarget::ProposePlace() {
    if (!HasPlace()) return;
    const int32_t item = GetItem().GetRecNum();
    const bool comesIn = m_transaction->GetLineSign() > 0;
    Place place = comesIn ? Place() : PlaceOfNumbers(item, GetSerialNumber(), GetSite());
    // Numbers that are found nowhere, or right at the present site, give no reason to move the
    // line.
    const bool isKept = !GetSerialNumber().IsEmpty() && (place.site.IsNotValid() || place.site == GetSite());
    if (isKept && GetSite().IsValid()) return;
    if (place.site.IsNotValid()) place.site = CSite(SiteHolding(item, m_transaction->GetDate()));
    // Remembered so that TakeUpItem and Stored can later tell a proposal, which they may replace,
    // from a site that somebody chose.
    m_proposedSite = place.site;
    m_line->SetSite(place.site);
    m_line->SetBin(place.bin);
    for (const char* getter : {"GetSite", "GetRSBSite"}) Tell(getter);
}

// Needs a site and never replaces a bin that is there. Which bin is chosen depends on whether the
// goods come in or go out.
void CItemTarget::ProposeBin() {
    if (!StockPrefs().GetRSB() || GetSite().IsNotValid() || GetRSBSite().IsValid()) return;
    const auto choose = m_transaction->GetLineSign() > 0 ? &SerialNumberQueries::GetAutoFillRecNumForPurchase
                                                         : &SerialNumberQueries::GetAutoFillRecNumForSales;
    BinMap bins;
    m_line->SetBin(CSite(choose(GetItem().GetRecNum(), GetSite().GetRecNum(), bins)));
    Tell("GetRSBSite");
}

// The site comes before the bin, since ProposeBin gives up without one. With numbers, the place is
// looked up even if there is a site, and ProposePlace keeps it if they lie there.
void CItemTarget::CompletePlace() {
    if (!HasPlace() || !GetItem().IsInventoryOrAssembly()) return;
    if (GetSite().IsNotValid() || !GetSerialNumber().IsEmpty()) ProposePlace();
    ProposeBin();
}

// What was stored before the company had several sites may stay without one.
HRESULT CItemTarget::PlaceGoods() {
    // A site is demanded of lines that really move stock; a moved quantity of zero needs none. If
    // CompletePlace finds no site either, the caller gets kErrLineNeedsSite.
    const bool moves =
        !m_transaction->OnlyMovesItems() && MovesStock(Line()) && IsNonZero(MovedQuantity(Line()));
    if (!StockPrefs().GetMultiSite() || GetSite().IsValid() || !moves) return kOk;
    const TargType* stored = m_transaction->FindStored(*this);
    if (stored && stored->GetSite().IsNotValid() && stored->GetItem() == GetItem()) return kOk;
    CompletePlace();
    return GetSite().IsValid() ? kOk : kErrLineNeedsSite;
}

// --- Serial and lot numbers ---

const Util::TString& CItemTarget::GetSerialNumber() const {
    return Line().GetSerialNumbers();
}
HRESULT CItemTarget::ValidateSerialNumber(const Util::TString& numbers) const {
    // The length is limited for both kinds of numbers. Where lots are tracked a line takes a
    // single lot, whereas several serial numbers may stand on one line.
    if (numbers.GetLength() > kLongestNumbers) return kErrNumbersTooLong;
    const bool hasLots = NumberPrefs().GetLotNumberTracking();
    return hasLots && SplitNumbers(numbers).size() > 1 ? kErrSeveralLots : kOk;
}
HRESULT CItemTarget::SetSerialNumber(const Util::TString& numbers, CBFunctor0 except) {
    auto store = [&] { m_line->SetSerialNumbers(numbers); };
    HRESULT result =
        Put("GetSerialNumber", except, GetSerialNumber(), numbers, store, ValidateSerialNumber(numbers));
    // Numbers that were refused don't reach the line, so they are kept here; the next ones
    // accepted clear them.
    m_refusedNumbers = FAILED(result) ? numbers : Util::TString();
    return result;
}
// The numbers as last stored, whatever has been typed since. Empty for a line that hasn't been
// stored yet.
Util::TString CItemTarget::GetOldSerialNumber() const {
    const TargType* stored = m_transaction ? m_transaction->FindStored(*this) : nullptr;
    return stored ? stored->GetSerialNumbers() : Util::TString();
}

const DateType32& CItemTarget::GetExpirationDate() const {
    return Line().GetExpirationDate();
}
HRESULT CItemTarget::SetExpirationDate(const DateType32& date, CBFunctor0 except) {
    auto store = [&] {
        // Must be read before the new date is written over it.
        m_previousExpirationDate = GetExpirationDate();
        m_line->SetExpirationDate(date);
    };
    return Put("GetExpirationDate", except, GetExpirationDate(), date, store);
}

// --- What a sale tells besides ---

const DateType32& CItemTarget::GetServiceDate() const {
    return Line().GetServiceDate();
}
HRESULT CItemTarget::SetServiceDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetServiceDate", except, GetServiceDate(), date, [&] { m_line->SetServiceDate(date); });
}
const Util::TString& CItemTarget::GetManPartNum() const {
    return Line().GetManPartNum();
}
HRESULT CItemTarget::SetManPartNum(const Util::TString& number, CBFunctor0 except) {
    return Put("GetManPartNum", except, GetManPartNum(), number, [&] { m_line->SetManPartNum(number); });
}
const Util::TString& CItemTarget::GetOther2() const {
    return Line().GetOther2();
}
HRESULT CItemTarget::SetOther2(const Util::TString& text, CBFunctor0 except) {
    return Put("GetOther2", except, GetOther2(), text, [&] { m_line->SetOther2(text); });
}
const Util::TString& CItemTarget::GetOther3() const {
    return Line().GetOther3();
}
HRESULT CItemTarget::SetOther3(const Util::TString& text, CBFunctor0 except) {
    return Put("GetOther3", except, GetOther3(), text, [&] { m_line->SetOther3(text); });
}
const BalType& CItemTarget::GetCostPrice() const {
    return Line().GetCostPrice();
}
HRESULT CItemTarget::SetCostPrice(const BalType& cost, CBFunctor0 except) {
    auto store = [&] {
        m_line->SetCostPrice(cost);
        // The original cost follows what is entered, but not internal updates, so it still tells
        // the entered cost after those have changed the other.
        if (!GetInternalUpdate()) m_line->SetOriginalCostPrice(cost);
    };
    return Put("GetCostPrice", except, GetCostPrice(), cost, store);
}
// Lines of earlier versions have none of their own.
BalType CItemTarget::GetHomeBasePrice() const {
    return Line().GetBaseUnitPrice().HasFigure() ? Line().GetBaseUnitPrice() : GetItem().GetSalesPrice();
}
// A percentage has neither unit nor currency, so it is returned as it is. Without a transaction
// there is no rate to convert with, and the price stays in home currency for one base unit.
BalType CItemTarget::GetBaseUnitPrice() const {
    const BalType price = GetHomeBasePrice();
    if (!m_transaction || price.IsPercent()) return price;
    return m_transaction->GetCurrencyHelper()->PriceFromHome(
        ConvertRateFromBaseUnitToRelatedUnit(price, GetUnit()));
}
Util::TString CItemTarget::GetTxnItemVendorName() const {
    return GetItem().GetPrefVendor().GetName();
}
