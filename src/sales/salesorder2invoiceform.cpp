/*
 * Runs the window in which order lines are ticked and given quantities. SelectLines fills the
 * members to which the fields are bound and starts the window; RowAt then builds each table row
 * afresh from the helper's lines, and OnCellChanged writes ticks and quantities back into them.
 * There is no separate result to fetch: what the user sets is in the helper at once. Unless the
 * window is cancelled, closing it asks the helper whether there is something to invoice.
 */
#include "src/sales/salesorder2invoiceform.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/resultreporting.h"

namespace {

constexpr int16_t kLayout = 30210, kCustomer = 30212, kShowAvailable = 30214, kSelectAll = 30215;
// These are the ids of the columns, not their places in Columns(): the tick box has 11 here and
// stands first there.
constexpr int16_t kAvailable = 1, kOnHand = 2, kToInvoice = 5, kUnit = 8, kSite = 9, kLocation = 10,
                  kTick = 11;

}  // namespace

bool CSalesOrder2InvoiceForm::SelectLines(FormWinTag* parent) {
    m_customer = GetCustomerName().GetQualifiedName();
    m_selectsAll = AreAllSelected();
    return Run(kLayout,
               {{kCustomer, kFieldTextShown, &m_customer},
                {kShowAvailable, kFieldCheck, &m_showsAvailable},
                {kTable, FieldEntry::Table(0, &TableProc)},
                {kSelectAll, kFieldCheck, &m_selectsAll}},
               parent);
}

// An invoice that has none yet gets that of the order.
CName CSalesOrder2InvoiceForm::GetCustomerName() const {
    const CName& own = m_helper.GetInvoice().GetName();
    // Needs at least one line, which Transfer::Finish makes sure of before it opens the window.
    return own.IsValid() ? own : m_lines.front().line.GetSiblingName();
}

// --- The window ---

bool CSalesOrder2InvoiceForm::OnCreate(FormWinTag*) {
    SetupColumns();
    return true;
}

void CSalesOrder2InvoiceForm::SetupColumns() {
    UpdateQtyColumns();
    ShowColumn(kUnit, std::ranges::any_of(m_lines, &ShowsUnit, &OfferedLine::line));
    ShowColumn(kSite, StockPrefs().GetMultiSite());
    ShowColumn(kLocation, StockPrefs().GetRSB());
}

void CSalesOrder2InvoiceForm::UpdateQtyColumns() {
    // One of the two stands in the table at a time, and RowAt works out just that one.
    ShowColumn(kAvailable, m_showsAvailable);
    ShowColumn(kOnHand, !m_showsAvailable);
}

void CSalesOrder2InvoiceForm::OnDataChanged(int16_t id) {
    if (id == kShowAvailable) UpdateQtyColumns();
    if (id == kSelectAll) {
        // Quantities stay as they are; the box changes nothing but the ticks.
        for (OfferedLine& offer : m_lines) offer.isSelected = m_selectsAll;
    }
    if (id == kShowAvailable || id == kSelectAll) ShowRows();
}

FormQueryCloseActionType CSalesOrder2InvoiceForm::OnQueryClose(int16_t, bool isCancelled) {
    if (isCancelled) return kLeaveWithoutRecording;
    if (m_helper.HasSomethingToInvoice()) return kGoAhead;
    // With nothing to invoice the window stays open, so the user can still tick a line or enter a
    // quantity.
    TxnHandleReturn(kErrNothingToInvoice, &m_helper.GetInvoice(), m_hFormWin, 0);
    return kStay;
}

FOEditCustomStaticTextStyleTag CSalesOrder2InvoiceForm::OnFieldHasCustomStaticText(int16_t id) {
    return id == kCustomer && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
}
bool CSalesOrder2InvoiceForm::OnGetFieldCustomStaticText(int16_t, Util::TString& text) {
    text = InBrackets(m_lines.front().line.GetCurrency());
    return true;
}

// --- Its table ---

std::vector<TableField> CSalesOrder2InvoiceForm::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isSelected>},  {kFieldTextShown, &CellAt<&Row::item>},
            {kFieldDateShown, &CellAt<&Row::date>},          {kFieldTextShown, &CellAt<&Row::number>},
            {kFieldTextShown, &CellAt<&Row::site>},          {kFieldTextShown, &CellAt<&Row::location>},
            {kFieldQuantityShown, &CellAt<&Row::available>}, {kFieldQuantityShown, &CellAt<&Row::onHand>},
            {kFieldQuantityShown, &CellAt<&Row::ordered>},   {kFieldQuantityShown, &CellAt<&Row::invoiced>},
            {kFieldQuantity, &CellAt<&Row::toInvoice>},      {kFieldTextShown, &CellAt<&Row::unit>}};
}

CSalesOrder2InvoiceForm::Row CSalesOrder2InvoiceForm::RowAt(size_t row) const {
    constexpr int16_t kTexts = 30221, kGroupTotal = 0;
    const OfferedLine& offer = m_lines[row];
    const TargType& line = offer.line;
    Row cells;
    cells.isSelected = offer.isSelected;
    if (line.GetItem().GetType() == KxEnumerations::kItemGroupEnd) {
        cells.item = Util::TString(GetTabrixInstance(), kTexts, kGroupTotal);
        return cells;
    }
    cells.item = line.GetItem().IsValid() ? line.GetItem().GetQualifiedName() : line.GetStrMemo();
    cells.date = m_helper.GetOrderOf(row).date;
    cells.number = m_helper.GetOrderOf(row).number;
    cells.site = line.GetSite().GetName();
    cells.location = line.GetBin().GetName();
    cells.unit = line.GetUnit().IsValid() ? line.GetUnit().GetAbbv() : "";
    const DateType32 date = m_helper.GetInvoice().GetDate();
    // The quantity whose column is hidden stays empty. Either one is taken as of the invoice date.
    m_showsAvailable ? cells.available = QuantityAvailableFor(line, date)
                     : cells.onHand = QuantityOnHandFor(line, date);
    // Lines that are not counted show no quantities, and OnRowEntered locks their cell.
    if (!offer.IsCounted()) return cells;
    cells.ordered = offer.InItsUnit(offer.progress.ordered);
    cells.invoiced = offer.InItsUnit(offer.progress.received);
    cells.toInvoice = offer.InItsUnit(offer.quantity);
    return cells;
}

void CSalesOrder2InvoiceForm::OnRowEntered(size_t row) {
    if (!m_lines[row].IsCounted()) TableDisableColumn(GetTable(), kToInvoice, 0);
}

void CSalesOrder2InvoiceForm::OnCellChanged(size_t row, int16_t column, const Row& cells) {
    if (column == kToInvoice) SetToInvoiceQty(row, cells.toInvoice);
    if (column == kTick) {
        Select(row, cells.isSelected);
        // Select comes first, because it can tick a whole group and so complete the set. One
        // unticked row settles the box without a look at the rest.
        m_selectsAll = cells.isSelected && AreAllSelected();
        FormWinRefreshObj(m_hFormWin, kSelectAll);
    }
    // The whole table is redrawn, since a tick may have changed other rows of its group.
    ShowRows();
}

void CSalesOrder2InvoiceForm::SetToInvoiceQty(size_t row, const BalType& units) {
    constexpr int32_t kIsNegative = 1304;
    OfferedLine& offer = m_lines[row];
    offer.SetInItsUnit(units);
    // The entry is stored before it is judged, so a failed conversion shows as an error in the
    // quantity. For example, 5 ticks the row with its group, 0 is kept and leaves the tick alone,
    // and -2 is emptied with a warning; an error without a minus sign is told as too large.
    if (IsGTZero(offer.quantity)) return Select(row, true);
    if (!units.IsNegative() && !offer.quantity.IsError()) return;
    offer.quantity = refBalEmptyQty();
    units.IsNegative() ? KXWarnMsgO(0, KX_HERE, kIsNegative)
                       : void(TxnHandleReturn(kErrAmountTooLarge, &m_helper.GetInvoice(), m_hFormWin, 0));
}

void CSalesOrder2InvoiceForm::Select(size_t row, bool isSelected) {
    const auto [first, last] = m_helper.GetGroupOf(row);
    // The range includes its last row: for a group in rows 3 to 6, a tick on row 4 sets 3, 4, 5
    // and 6.
    for (size_t n = first; n <= last; ++n) m_lines[n].isSelected = isSelected;
}

bool CSalesOrder2InvoiceForm::AreAllSelected() const {
    return std::ranges::all_of(m_lines, &OfferedLine::isSelected);
}
