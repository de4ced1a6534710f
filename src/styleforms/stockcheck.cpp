/*
 * Checks whether the stock covers a line of a sale and warns if it doesn't. InvoiceCheckInventory,
 * which the host reaches through its forms library, builds a LineCheck for the line; that reads
 * the stock and works out what would remain, in all and at the line's site or bin. Quantities of a
 * sale are negative, so they are added to the stock, and a result below zero means short. A mark
 * on the line remembers that the user was warned, and a shared counter silences the check while
 * many lines are added. A separate function tells that serial or lot numbers can't be entered.
 */
#include "src/styleforms/stockcheck.h"

#include <memory>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/sales/salesorderwarning.h"

namespace {

// Exactly zero doesn't count as below, so a sale that takes the last unit is covered.
bool IsLTZero(const BalType& quantity) {
    return IsGTZero(BalNegate(quantity));
}

// A counter and not a flag, so that WithoutStockWarnings objects can nest: with two alive it is 2,
// and when the inner one ends it is 1 and lines stay silent.
int g_silent = 0;  // above 0: no line warns

struct StockFigures {
    BalType onHand = BalType(kBalQuantity, 0), onOrders = BalType(kBalQuantity, 0),
            reserved = BalType(kBalQuantity, 0);
};

// Nothing entered: one unit is sold.
BalType SoldUnits(const BalType& quantity) {
    // The unit is negated because a sale is negative: an empty quantity counts as -1.
    return quantity.HasFigure() ? quantity : BalNegate(BalType_ONE_QUANTITY);
}

void WarnNotEnoughOnHand(const CItem& item, const BalType& onHand) {
    constexpr int32_t kNotEnough = 318, kTitle = 1;
    const Util::TString text = FilledText(kTextsWarnings, kNotEnough, item.GetName(), Money2Str(onHand));
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kTextsWarnings, kTitle, text);
}

// What is checked for one line, and with which of the company's wishes.
class LineCheck {
  public:
    LineCheck(const TEditTag& edit, const TargType& line, const BalType& quantity)
        : m_edit(edit), m_line(line), m_quantity(SoldUnits(quantity)), m_date(line.GetMasterDate()) {
        // These two come before ReadStock, which asks HasPlace whether there is a site or bin to
        // read. ComputeWhatRemains in turn needs the figures that ReadStock has filled in.
        m_checksSite =
            StockPrefs().GetMultiSite() && StockPrefs().GetWarnPerLocation() && line.GetSite().IsValid();
        m_checksBin = StockPrefs().GetRSB() && StockPrefs().GetQOHWarnPerRSB() && line.GetBin().IsValid();
        ReadStock();
        ComputeWhatRemains();
    }

    bool IsEnoughInAll() const { return !IsLTZero(m_remaining); }
    bool IsShort() const {
        if (!IsEnoughInAll()) return true;
        const bool isShortThere = IsLTZero(m_remainingThere);
        // A shortage at a drop-ship site doesn't count by the site check, but a bin check still
        // applies. Without a site or bin to check, m_remainingThere is zero and so not short.
        return isShortThere && ((m_checksSite && !IsDropShip()) || m_checksBin);
    }

    void Warn() const {
        if (StockPrefs().GetAvailIsOnHandMinusOnSO()) {
            // This warning is given all the figures, with the quantity as a positive number;
            // figures of the site are added just when the site is checked.
            SOWarningTag warning;
            InitializeSOWarningType(&warning, m_line.GetItem().GetRecNum(), m_line.GetUnit().GetRecNum(),
                                    m_date, BalAbs(m_quantity), m_stock.onHand, m_stock.onOrders,
                                    m_stock.reserved);
            if (m_checksSite && !IsDropShip()) {
                SetInventorySiteDataOnSOWarning(&warning, m_line.GetSite().GetRecNum(),
                                                m_line.GetBin().GetRecNum(), m_stockThere.onHand,
                                                m_stockThere.onOrders, m_stockThere.reserved);
            }
            SalesOrderWarnNotEnoughQty(&warning);
        } else if (StockPrefs().GetWarnButNotBlockZeroQOH()) {
            // Shows the figure that explains the shortage. With 10 in all and 2 at the site, a
            // sale of 5 shows 2, while a sale of 12 shows 10.
            WarnNotEnoughOnHand(m_line.GetItem(),
                                HasPlace() && IsEnoughInAll() ? m_stockThere.onHand : m_stock.onHand);
        }
    }

  private:
    bool HasPlace() const { return m_checksSite || m_checksBin; }
    bool IsDropShip() const { return IsSiteDropShipSite(m_line.GetSite().GetRecNum()); }

    void ReadStock() {
        const CItem& item = m_line.GetItem();
        m_stock.onHand = StockOn(item.GetRecNum(), m_date).quantity;
        m_stock.reserved = ReservedForBuilds(item.GetRecNum(), 0, 0, m_date);
        m_stock.onOrders = OnOtherOrders(0);
        if (!HasPlace()) return;
        // The bin is the narrower place, so it wins over the site when both are checked.
        const CSite& place = m_checksBin ? m_line.GetBin() : m_line.GetSite();
        const std::unique_ptr<CItemSite> pItemSite(CreateItemSiteFromElements(item, place, m_date));
        // If no stock can be read for the place, its figures stay at zero.
        if (!KX_VERIFY(pItemSite)) return;
        m_stockThere = {pItemSite->GetQtyOnHand(), OnOtherOrders(m_line.GetSite().GetRecNum()),
                        pItemSite->GetQtyRequiredByPendingBuildTxns()};
    }

    // Without what this transaction has ordered itself, or delivers of an order. Site 0: all.
    BalType OnOtherOrders(int32_t site) const {
        const auto counts = [&](const TargType& line) {
            return line.GetItem() == m_line.GetItem() && IsNonZero(line.GetQuantity()) &&
                   (!site || line.GetSite().GetRecNum() == site);
        };
        // Starts from everything that sales orders still have open, then corrects it for this
        // transaction in two steps.
        BalType quantity = QuantityOnOrder(TVIEW_SALESORDER, m_line.GetItem().GetRecNum(), site);
        // If the transaction is itself a sales order, its stored lines are part of that sum and
        // would otherwise count against themselves.
        for (int32_t n = 1; const TargType* stored = m_edit.oldT->GetTarget(n); ++n) {
            if (stored->GetIsSalesOrder() && counts(*stored))
                quantity = quantity - ReadOrderProgress(stored->GetRecNum()).Left();
        }
        for (int32_t n = 1; const TargType* line = m_edit.t->GetTarget(n); ++n) {
            if (line->GetLinkType() != kLinkOrderInvoice || !counts(*line)) continue;
            // Replaces what is left of the order line by what will be left after this delivery. If
            // 5 are left as stored and 3 will be left with this line, the quantity falls by 2.
            // Those 2 leave the stock by this transaction and must not count twice.
            OrderProgress after = ReadOrderProgress(line->GetLinkedLine(), line->GetMasterRecNum());
            // The line's quantity is negative for a sale, while what was received counts upwards.
            after.received = after.received + BalAbs(line->GetQuantity());
            quantity = quantity - ReadOrderProgress(line->GetLinkedLine()).Left() + after.Left();
        }
        return quantity;
    }

    void ComputeWhatRemains() {
        // With 10 on hand, a stored and posted line of -2, another line of -4 and this one of -5:
        // 10 + 2 - 4 - 5 = 3 remain.
        m_remaining = ItemQtyOnOtherLines(m_stock.onHand, false) + m_quantity;
        if (HasPlace())
            m_remainingThere = ItemQtyOnOtherLines(m_stockThere.onHand, m_checksSite) + m_quantity;
        constexpr int32_t kCountsWhatIsPromised = 1;
        // Unless the company wants promised stock counted, the stock on hand alone decides. If it
        // does, and 4 are on other orders, the 3 of the example above become -1 and the line is
        // short.
        if (StockPrefs().GetWarnSalesQty() != kCountsWhatIsPromised) return;
        if (StockPrefs().GetAvailIsOnHandMinusOnSO()) {
            m_remaining = m_remaining - m_stock.onOrders;
            // What is on orders there was summed for the whole site, so it is left out when just
            // the bin is checked.
            if (m_checksSite) m_remainingThere = m_remainingThere - m_stockThere.onOrders;
        }
        if (StockPrefs().GetIncludeBuildsInQtyAvail()) {
            m_remaining = m_remaining - m_stock.reserved;
            if (HasPlace()) m_remainingThere = m_remainingThere - m_stockThere.reserved;
        }
    }

    // The stock as it would be with this transaction, but without this line: what was stored goes back, what
    // stands on the others is taken.
    BalType ItemQtyOnOtherLines(BalType quantity, bool onlyFromSite) const {
        const auto counts = [&](const TargType& other) {
            return other.GetItem() == m_line.GetItem() && other.GetLineKind() == kLineOrdinary &&
                   (!onlyFromSite || other.GetSite() == m_line.GetSite());
        };
        for (int32_t n = 1; const TargType* stored = m_edit.oldT->GetTarget(n); ++n) {
            // The stored quantity of a sale is negative, so subtracting it adds to the stock: -2
            // gives 2 back. Lines that were not posted are passed over.
            if (stored->GetIsPosted() && counts(*stored))
                quantity = quantity - SoldUnits(stored->GetQuantity());
        }
        for (int32_t n = 1; const TargType* other = m_edit.t->GetTarget(n); ++n) {
            // This line is told apart by its address, not its item, as the same item may stand on
            // several lines. Its own part is m_quantity, which the caller passes in and which may
            // differ from what the line holds.
            if (other != &m_line && counts(*other)) quantity = quantity + SoldUnits(other->GetQuantity());
        }
        return quantity;
    }

    // References, so a LineCheck must not outlive the edit record or the line; it is made for a
    // single call of InvoiceCheckInventory.
    const TEditTag& m_edit;
    const TargType& m_line;
    BalType m_quantity;
    DateType32 m_date;
    bool m_checksSite, m_checksBin;
    StockFigures m_stock, m_stockThere;  // in all; at the site or in the bin
    BalType m_remaining = BalType(kBalQuantity, 0), m_remainingThere = BalType(kBalQuantity, 0);
};

// Sets the pointer through which the host calls the check. Nothing in this file refers to the
// constant; its constructor does the work.
const FormsInitialiser kEntry(FormsInitialiser::kInvoice,
                              [] { GetFormsLibrary().InvoiceCheckInventory = &InvoiceCheckInventory; });

}  // namespace

WithoutStockWarnings::WithoutStockWarnings() {
    ++g_silent;
}
WithoutStockWarnings::~WithoutStockWarnings() {
    --g_silent;
}

unsigned char InvoiceCheckInventory(TEditTag* edit, int line, BalType quantity) {
    TargType* stored = edit->t->GetTarget(line);
    if (!stored) return 0;
    // These tests come before the LineCheck because building one reads stock and orders. A
    // silenced line passes without being marked, so a later check can still warn.
    if (!stored->GetItem().IsInventoryOrAssembly() || !StockPrefs().GetWarnZeroQOH() || g_silent > 0)
        return 1;
    const LineCheck check(*edit, *stored, quantity);
    // A line that is marked doesn't warn again. It is judged by the stock in all, and once that is
    // enough the mark goes, so that a new shortage warns anew.
    if (stored->GetWarnedQtyLT0()) {
        if (!check.IsEnoughInAll()) return 0;
        stored->SetWarnedQtyLT0(false);
        return 1;
    }
    if (!check.IsShort()) return 1;
    // Marked first: the user may go on in the line while he reads.
    stored->SetWarnedQtyLT0(true);
    check.Warn();
    return 0;
}

void WarnAboutSerialOrlotNumbers(TEditTag* edit, int line) {
    constexpr int16_t kTexts = 14595, kNotInRegister = 2, kNumberTexts = 14539, kSerials = 5, kLots = 6;
    constexpr int32_t kTellSerials = 2424, kTellLots = 2425;
    // Null when the number is past the last line, which the test below covers.
    const TargType* stored = edit->t->GetTarget(line);
    const bool hasSerials = NumberPrefs().GetSerialNumberTracking();
    if (!stored || !stored->GetItem().IsInventoryOrAssembly() ||
        !(hasSerials || NumberPrefs().GetLotNumberTracking()))
        return;
    HINSTANCE module = GetTabrixInstance();
    Util::TString text;
    // One sentence serves both cases, with the word for serials or for lots put into it. Serials
    // win if both preferences are on, and the message numbers below follow the same choice.
    text.FormatParams(Util::TString(module, kTexts, kNotInRegister),
                      Util::TString(module, kNumberTexts, hasSerials ? kSerials : kLots));
    OneTimeMessage(nullptr, hasSerials ? kTellSerials : kTellLots, nullptr, text, nullptr);
}
