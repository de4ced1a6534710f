/*
 * Works out how much a purchase line can take of the order, receipt or bill line it is linked to,
 * and keeps link, class, tax code and list cost in step with the item. The quantities shown start
 * from ReadLinkedLine, which reads the linked line from the file, and go through LeftFor or
 * ReadOrderProgress, both of which leave out this transaction's own share. A stored property comes
 * back through Stored, where a new item first breaks the link and then brings its class and tax
 * code. The cost for the list takes two steps: it is noted when typed and written later, if it
 * still stands.
 */
#include "host/documents/postingmodel/purchaselines.h"

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/listcost.h"
#include "host/documents/postingmodel/purchasetransaction.h"

namespace {

// What was neither received nor billed.
BalType Untouched(uint32_t line, uint32_t taker, OrderProgress progress) {
    Sql taken(
        "SELECT coalesce(sum(abs(quantity)), 0), coalesce(sum(abs(foreignAmount)), 0) FROM line "
        "WHERE linkedLine = ? AND linkedLine > 0 AND ? >> linkType & 1 AND master <> ?");
    taken.With(line, LinksThat(kUseOrders | kPurchase), taker).Next();
    // Only this copy of the progress is changed: Left() then counts from what all these links have
    // taken, by amount or by quantity as the line was ordered.
    progress.received = progress.isByAmount ? taken.Balance(1) : taken.Balance(0, kBalQuantity);
    return progress.Left();
}

// The line has got its account or its item.
void TakeUpClassAndTaxCode(CTarget& line) {
    // A line without a purchase around it is left as it is. The class only fills a gap, while the
    // tax code is set anew each time unless tax is suppressed.
    const auto* purchase = dynamic_cast<const CPurchaseTransaction*>(line.GetTransaction());
    if (!purchase) return;
    const bool isEntered = line.GetAccnt().IsValid() || line.GetItem().IsValid();
    if (isEntered && line.GetClass().IsNotValid()) line.SetClass(purchase->GetDefaultClass());
    if (!purchase->SuppressesTax()) line.SetSalesTaxCode(purchase->GetTaxCodeFor(line));
}

}  // namespace

// Without enhanced receiving every purchase receives what it takes. With it a check both receives and pays,
// and what has come, or was billed, is taken from that receipt or bill: only so do their costs meet.
BalType LeftFor(TViewType view, uint32_t line, uint32_t taker) {
    // The smallest limit that applies wins. With enhanced receiving, if 5 are untouched, Left() is
    // 3 and LeftToBill() is 4, then a bill can take 4, an item receipt 3, and a check, which has
    // to meet all three, 3 as well.
    const OrderProgress progress = ReadOrderProgress(line, taker);
    if (!StockPrefs().GetEnhancedInventoryReceiving()) return progress.Left();
    BalType left = Untouched(line, taker, progress);
    if (view != TVIEW_BILL) left = std::min(left, progress.Left());
    return view == TVIEW_ITEMRECEIPT ? left : std::min(left, progress.LeftToBill());
}

// --- Expenses ---

const BalType& CPurchaseAccntTarget::GetAmount() const {
    // The reference points to m_shown, which the next call overwrites; copy the amount to compare
    // it with a later one.
    return m_shown = Line().GetNetAmount();
}

void CPurchaseAccntTarget::Stored(const char* getter) {
    CTarget::Stored(getter);
    if (getter == std::string_view("GetAccnt")) TakeUpClassAndTaxCode(*this);
}

// --- Items ---

LinkTypeType CPurchaseItemTarget::GetAutoLinkType() const {
    // A link of a type that is no purchase, or one without a line number, counts as none.
    // GetIsReceipt and everything that depends on it follow this answer.
    const LinkTypeType type = Line().GetLinkType();
    return DoesLink(type, kPurchase) && Line().GetLinkedLine() ? type : kNoLink;
}

// Without a link this is an empty line, so callers can read its quantity or amount without asking
// first. Each call reads again.
TargType CPurchaseItemTarget::ReadLinkedLine() const {
    return GetIsReceipt() ? TargType(Line().GetLinkedLine(), kFeatureLookOnly) : TargType();
}

BalType CPurchaseItemTarget::GetExpectedQuantity() const {
    return ReadLinkedLine().GetQuantity();
}

OrderProgress CPurchaseItemTarget::ReadLinkedProgress() const {
    return ReadOrderProgress(Line().GetLinkedLine(), m_transaction->GetRecNum());
}

// Needs a transaction and a link; GetOpenQty and GetOpenAmount see to the link before they call
// it.
BalType CPurchaseItemTarget::LeftOfLinkedLine() const {
    return LeftFor(GetView(), Line().GetLinkedLine(), m_transaction->GetRecNum());
}

BalType CPurchaseItemTarget::GetReceivedQuantity() const {
    return IsNonZero(GetExpectedQuantity()) ? ReadLinkedProgress().received : refBalEmptyQty();
}

BalType CPurchaseItemTarget::GetOpenQty() const {
    return IsNonZero(GetExpectedQuantity()) ? LeftOfLinkedLine() : refBalEmptyQty();
}

// LeftFor counts in absolute values, so the sign comes back from the linked line: 40 left of a
// line over -100 shows as -40.
BalType CPurchaseItemTarget::GetOpenAmount() const {
    const bool isByAmount = GetIsReceipt() && IsZero(GetExpectedQuantity());
    const BalType left = isByAmount ? LeftOfLinkedLine() : refBalEmptyDollar();
    return ReadLinkedLine().GetForeignAmount().IsNegative() ? -left : left;
}

BalType CPurchaseItemTarget::GetPOQuantity() const {
    return ConvertQtyFromBaseUnitToRelatedUnit(GetOpenQty(), GetUnit());
}

BalType CPurchaseItemTarget::GetUOMReceivedQty() const {
    return ConvertQtyFromBaseUnitToRelatedUnit(GetReceivedQuantity(), GetUnit());
}

// Against a linked quantity an empty entry becomes 0 before the base sees it.
void CPurchaseItemTarget::ConvertEmptyQuantity(BalType& quantity) const {
    if (!quantity.HasFigure() && IsNonZero(GetExpectedQuantity())) quantity = BalType(kBalQuantity, 0);
    CItemTarget::ConvertEmptyQuantity(quantity);
}

Util::TString CPurchaseItemTarget::GetLinkedTxDoc() const {
    return GetIsReceipt() ? TargType(ReadLinkedLine().GetMasterRecNum(), kFeatureLookOnly).GetDocument() : "";
}

Util::TString CPurchaseItemTarget::GetBarcode() const {
    return GetItem().GetBarcode();
}

// The record number is asked first, so that a line without a link does not match just because both
// items are empty.
bool CPurchaseItemTarget::IsOfItsOrder() const {
    const TargType linked = ReadLinkedLine();
    return linked.GetRecNum() && linked.GetItem() == GetItem() &&
           linked.GetSiblingName() == m_transaction->GetName();
}

// The former link has to be on the line before IsOfItsOrder can judge it, since that reads through
// the line. If it does not fit, an empty link takes it off again, and m_formerLink stays for
// another try.
void CPurchaseItemTarget::LinkAgain() {
    if (!m_line || m_line->GetLinkedLine() || !m_formerLink.line) return;
    m_formerLink.PutOn(*m_line);
    if (!IsOfItsOrder()) return LineLink().PutOn(*m_line);
    Tell("GetLinkedTxDoc");
    CTarget::Stored("GetLinkedTxDoc");
}

// The link is kept in m_formerLink before it is cleared. A second call returns at once and so
// cannot overwrite it with an empty one.
void CPurchaseItemTarget::Unlink() {
    if (!GetIsReceipt()) return;
    m_formerLink = LineLink(*m_line);
    m_line->SetTargToLink(0, nullptr, TVIEW_ANY);
    Tell("GetLinkedTxDoc");
    CTarget::Stored("GetLinkedTxDoc");
}

void CPurchaseItemTarget::NoteCostForList() {
    m_itemOfCost = GetItem().GetRecNum();
    m_costForList = GetUnitPrice();
}

void CPurchaseItemTarget::TakeNoteOfCost(const CPurchaseItemTarget& from) {
    m_itemOfCost = from.m_itemOfCost;
    m_costForList = from.m_costForList;
}

// Freight that was spread over the line since is no part of what was typed.
void CPurchaseItemTarget::StoreCostInList() {
    using namespace MarkupHelper;
    const CItem& item = GetItem();
    // The exchange uses up the note whatever comes of it, so one typed cost reaches the list at
    // most once. IsValid keeps "no note" (0) from matching a line without an item.
    const bool isNoted = std::exchange(m_itemOfCost, 0) == item.GetRecNum() && item.IsValid();
    const BalType cost = IsZero(GetLandedCostExpenses())
                             ? GetUnitPrice()
                             : ConvertRateFromRelatedUnitToBaseUnit(GetTargetOriginalCost(), GetUnit());
    // A price changed since the note leaves the list alone. The sales price follows only where the
    // markup action is kChangeAlways.
    if (!isNoted || !(cost == m_costForList)) return;
    const MarkupAction action = MarkupAction::FromNumber(item.GetMarkupAction()).WithPreferences();
    PutCostInList(item.GetRecNum(), m_costForList, action.price == kChangeAlways);
}

void CPurchaseItemTarget::TakeUpFormer(const TargType& former) {
    CItemTarget::TakeUpFormer(former);
    if (GetIsReceipt() && !IsOfItsOrder()) Unlink();  // there is another vendor by now
    Tell("GetLinkedTxDoc");
}

// Another item is not what was ordered.
void CPurchaseItemTarget::Stored(const char* getter) {
    const bool isItem = getter == std::string_view("GetItem");
    // The link goes before the base works out what follows from the new item; class and tax code
    // come last, when that is done.
    if (isItem) Unlink();
    CItemTarget::Stored(getter);
    if (isItem) TakeUpClassAndTaxCode(*this);
}

// --- Other companies ---

const Util::TString& CPurchaseMETarget::GetEntityId() const {
    return Line().GetEntityId();
}

const Util::TString& CPurchaseMETarget::GetEntity() const {
    return Line().GetEntity();
}
// Whoever hears of the new text finds out which company that is.
HRESULT CPurchaseMETarget::SetEntity(const Util::TString& text, CBFunctor0 except) {
    // The id is emptied in the same step as the text is stored, before Put tells anyone, so no
    // subscriber finds the new text with the old id.
    return Put("GetEntity", except, GetEntity(), text, [&] {
        m_line->SetEntity(text);
        m_line->SetEntityId("");
    });
}
// Call it after SetEntity, which would empty the id again.
HRESULT CPurchaseMETarget::SetEntityId(const Util::TString& id) {
    return Put("GetEntityId", CBFunctor0(), GetEntityId(), id, [&] { m_line->SetEntityId(id); });
}
