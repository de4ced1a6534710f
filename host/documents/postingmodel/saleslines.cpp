/*
 * Prices the lines of sales and works out what invoice lines leave open on a sales order. A new
 * item runs through Stored, which first clears what came with the old one and looks for price
 * rules, then hands over to the base class, and last tells the stock figures and has the sale
 * check the quantity. Rules are kept as a note on the line and go before a price level. Figures
 * about the order are worked out on each call, from stored links and the lines of the open
 * invoice.
 */
#include "host/documents/postingmodel/saleslines.h"

#include <algorithm>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/pricelevel.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/salestransaction.h"
#include "host/documents/postingmodel/skippricerules.h"

bool CSalesItemTarget::GetWarnedQtyLT0() const {
    return Line().GetWarnedQtyLT0();
}
bool CSalesItemTarget::IsPrintedTogether() const {
    return Line().GetDontPrintTarg();
}

// Known by its text alone: a line without an item whose memo equals TextOfMarkup(). Once the memo
// is edited, it no longer counts as markup.
bool IsMarkupOnCosts(const CItemTarget& line) {
    return line.GetItem().IsEmptyItem() && TextOfMarkup() == line.GetMemo();
}

// The item's own price is in the home currency, that of a level in the currency of the sale.
BalType CSalesItemTarget::GetProperItemUnitPrice() const {
    if (!m_transaction) return GetItem().GetSalesPrice();
    if (const PriceRules rules = GetPriceRules(); !rules.empty()) return GetPriceByRules(rules);
    // The qualified name matters: this class overrides GetProposedPrice to call
    // GetProperItemUnitPrice, so a plain call would recurse without end.
    BalType price = CItemTarget::GetProposedPrice();
    const CPriceLevel level = m_transaction->GetName().GetPriceLevel();
    if (SalesPrefs().GetPriceLevelActive() &&
        level.IsUsableIn(m_transaction->GetCurrencyHelper()->GetCurrency()))
        TakePriceOfLevel(level, price);
    return price;
}

bool CSalesItemTarget::TakePriceOfLevel(const CPriceLevel& level, BalType& price) const {
    if (!level.CalcPriceLevel(GetItem(), price)) return false;
    // A level of this type states its price per base unit, so it is converted to the line's unit:
    // 2 for a piece becomes 24 for a box of 12.
    if (level.GetType() == KxEnumerations::kPriceLevelPerItem)
        price = ConvertRateFromBaseUnitToRelatedUnit(price, GetUnit());
    return true;
}

// --- Price rules ---

static const CTransaction* g_withoutRules = nullptr;

// Works as a scope: while it lives, FindPriceRules finds no rules for this one transaction. There
// is a single pointer, and the destructor clears it whatever it holds, so two of them must not
// overlap.
SkipOnlyPriceRules::SkipOnlyPriceRules(const CTransaction& transaction) {
    g_withoutRules = &transaction;
}
SkipOnlyPriceRules::~SkipOnlyPriceRules() {
    g_withoutRules = nullptr;
}

PriceRules CSalesItemTarget::GetPriceRules() const {
    return PriceRuleExecuterBase::ReadNote(Line().GetPriceRuleNote());
}
void CSalesItemTarget::SetPriceRules(const PriceRules& rules) {
    const Util::TString note = PriceRuleExecuterBase::WriteNote(rules);
    Put("GetPriceRules", {}, Line().GetPriceRuleNote(), note, [&] { m_line->SetPriceRuleNote(note); });
}

void CSalesItemTarget::FindPriceRules() {
    if (!m_line || m_line->GetLinkedLine()) return;
    const CItem& item = GetItem();
    m_line->SetBaseUnitPrice(item.GetSalesPrice());
    // Rules need an amount to work on, so items priced in percent get none. The comparison relies
    // on the order of the item types in their enumeration.
    const bool hasPrice =
        item.GetType() <= KxEnumerations::kItemOtherCharge && !item.GetSalesPrice().IsPercent();
    PriceRules fitting;
    if (SalesPrefs().GetEnhancedPricing() && item.IsValid() && hasPrice && m_transaction != g_withoutRules)
        PriceRuleExecuterBase::GetPriceRuleResultsForItemAndCustomer(fitting, item, m_transaction->GetName(),
                                                                     m_transaction->GetDate());
    // Set before the comparison, so that a stored line may choose among its rules again even if
    // the same ones were found.
    m_isPricedAnew = true;
    const auto id = &PriceRuleItem::GetPriceRuleId;
    // Only the ids are compared, in their order. If they are equal the note is not rewritten,
    // because it also holds which of the rules were chosen.
    if (std::ranges::equal(fitting, GetPriceRules(), {}, id, id)) return;
    m_line->SetPriceRuleNote(PriceRuleExecuterBase::WriteNote(fitting));
    // Two rules that fit with none applied are a conflict; one applied, or none that fit, is not.
    m_isConflictUntold = !fitting.empty() && PriceRuleExecuterBase::HowManyAppliedPriceRules(fitting) == 0;
}

// The rules work on the home currency and the line's unit, so the unit is converted first and the
// currency last. Needs a transaction.
BalType CSalesItemTarget::GetPriceByRules(const PriceRules& rules) const {
    return m_transaction->GetCurrencyHelper()->PriceFromHome(PriceRuleExecuterBase::ApplyDiscountRules(
        ConvertRateFromBaseUnitToRelatedUnit(GetHomeBasePrice(), GetUnit()), rules));
}

void CSalesItemTarget::ReApplyPriceRulesToTarget() {
    if (m_line && SUCCEEDED(SetUOMProperUnitPrice(GetProperItemUnitPrice())))
        m_line->SetUserOverideUnitPrice(false);
}

// --- From another transaction ---

void CSalesItemTarget::TakeOver(const TargType& line) {
    m_line->CopyContent(line);
    m_line->SetView(GetView());
    LinkLike(line);
    // The qualified call passes by the overrides of Stored, which could work on what was just
    // copied.
    CTarget::Stored("GetAmount");  // price and all else came with it
}
void CSalesItemTarget::LinkLike(const TargType& line) {
    CopyLink(line, *m_line);
}
void CSalesItemTarget::PassOn(const TargType& cost) {
    LinkLike(cost);
    m_line->SetBilledCost(cost.GetLinkedLine());
}
void CSalesItemTarget::SetAtCost(bool isAtCost) {
    m_line->SetIsAtCost(isAtCost);
}
void CSalesItemTarget::SetPrintedTogether(bool together) {
    m_line->SetDontPrintTarg(together);
}

// --- Stock ---

void CSalesItemTarget::SetWarnedQtyLT0(bool warned) {
    if (m_line) m_line->SetWarnedQtyLT0(warned);
}

BalType CSalesItemTarget::GetQtyOnHand() const {
    return m_transaction ? QuantityOnHandFor(Line(), m_transaction->GetDate()) : refBalEmptyQty();
}
BalType CSalesItemTarget::GetQtyAvailable() const {
    return m_transaction ? QuantityAvailableFor(Line(), m_transaction->GetDate()) : refBalEmptyQty();
}

void CSalesItemTarget::Stored(const char* getter) {
    if (getter == std::string_view("GetItem")) {
        m_line->SetPriceRuleNote("");
        m_line->SetBilledCost(0);
        m_line->SetIsCopyOfCost(false);
        m_line->SetIsAtCost(false);
        m_line->SetDontPrintTarg(false);
        m_line->SetTargToLink(0, nullptr, TVIEW_ANY);  // it is no longer what was ordered or bought
        // Has to follow the cut of the link, since FindPriceRules leaves linked lines as they are.
        FindPriceRules();
    }
    CItemTarget::Stored(getter);
    auto* sale = static_cast<CSalesTransaction*>(m_transaction);
    if (getter == std::string_view("GetItem")) {
        Tell("GetBaseUnitPrice");
        SetSalesTaxCode(sale->GetTaxCodeFor(GetItem()));
        if (GetClass().IsNotValid()) SetClass(sale->GetDefaultClass());
        sale->TellRuleConflicts();
    }
    constexpr std::string_view kTakesStock[] = {"GetItem", "GetUOMQuantity", "GetUnitString", "GetSite",
                                                "GetRSBSite"};
    if (std::ranges::find(kTakesStock, getter) == std::end(kTakesStock)) return;
    Tell("GetQtyOnHand");
    Tell("GetQtyAvailable");
    sale->CheckLineQuantity(this);
}

// --- A line of an invoice ---

bool CInvoiceItemTarget::GetItemFromEst() const {
    return Line().GetLinkType() == kLinkEstimateInvoice;
}
bool CInvoiceItemTarget::GetItemFromSalesOrder() const {
    return Line().GetLinkType() == kLinkOrderInvoice;
}
uint32_t CInvoiceItemTarget::GetLinkedTargRecNum() const {
    return Line().GetLinkedLine();
}

FOBinderVoidStar* CInvoiceItemTarget::NoFigureBinder() {
    return MakeBinder<BalType>(this, &CInvoiceItemTarget::NoFigure);
}
Util::TString CInvoiceItemTarget::GetLinkedTxDoc() const {
    return TargType(GetLinkedTargRecNum(), kFeatureLookOnly).GetNonEmptyDocument();
}

// As it was when the invoice was written: later ones take nothing from what it says.
OrderProgress CInvoiceItemTarget::GetOrderProgress() const {
    if (!GetItemFromSalesOrder()) return {};
    const uint32_t ordered = GetLinkedTargRecNum(), recNum = m_transaction->GetRecNum();
    // This invoice's number is passed along, and the query below leaves it out too, because
    // GetBackorderedQty adds its lines as they stand in the edit. With 3 units on an earlier
    // invoice and 2 on a later one, 5 are read and 2 taken back, which leaves 3.
    OrderProgress progress = ReadOrderProgress(ordered, recNum);
    // Later means a later date, or a higher number on the same date: of invoices 5 and 9 of one
    // day, 9 is later than 5.
    Sql later(
        "SELECT id FROM line WHERE linkedLine = ?1 AND linkedLine > 0 AND linkType = ?2 AND master <> ?4 AND "
        "(date, master) > (?3, ?4)");
    const uint32_t place = recNum ? recNum : UINT32_MAX;  // a new one is the last of its day
    later.With(ordered, kLinkOrderInvoice, m_transaction->GetDate().AsULong(), place);
    while (later.Next()) {
        const TargType other(uint32_t(later.Int(0)), kFeatureLookOnly);
        progress.received = progress.received - QuantityTakenBy(other);
    }
    return progress;
}
BalType CInvoiceItemTarget::GetSalesOrderQuantity() const {
    const OrderProgress progress = GetOrderProgress();
    return QuantityOfOrder(Line(), progress, progress.ordered);
}
BalType CInvoiceItemTarget::GetPrevInvoicedQuantity() const {
    const OrderProgress progress = GetOrderProgress();
    return QuantityOfOrder(Line(), progress, progress.received);
}
// Several lines of the invoice may be of one that was ordered, some of them from the save on.
BalType CInvoiceItemTarget::GetBackorderedQty() const {
    if (!GetItemFromSalesOrder()) return refBalEmptyQty();
    OrderProgress progress = GetOrderProgress();
    const TransTag& lines = *m_transaction->GetTEditHandle()->t;
    for (int32_t n = 1; const TargType* line = lines.GetTarget(n); ++n) {
        // A line that is to be joined to another counts under the other's link, even if it has
        // none itself. With 10 ordered, 3 billed earlier and lines of 4 and 1 here, 2 are left.
        const TargType* joined = line->GetItem() == GetItem() ? FindPartToJoin(*line, lines) : nullptr;
        if ((joined ? joined : line)->GetLinkedLine() == Line().GetLinkedLine())
            progress.received = progress.received + QuantityTakenBy(*line);
    }
    return QuantityOfOrder(Line(), progress, progress.Left());
}

void CInvoiceItemTarget::Stored(const char* getter) {
    CSalesItemTarget::Stored(getter);
    constexpr std::string_view kOfParts[] = {"GetItem", "GetUOMQuantity", "GetUOMProperUnitPrice"};
    if (std::ranges::find(kOfParts, getter) == std::end(kOfParts)) return;
    // Lines of one item can share an ordered line, so a change in one moves the backordered figure
    // of the others.
    for (int32_t row = 0; CItemTarget* line = m_transaction->GetItemTarget(row); ++row) {
        if (line->GetItem() == GetItem()) static_cast<CInvoiceItemTarget*>(line)->Tell("GetBackorderedQty");
    }
}
