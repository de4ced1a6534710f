/*
 * Turns what a sale still has to buy into a purchase order and opens that order for editing. One
 * helper carries the work from start to end: it is prepared first, a dialog then settles whether
 * all lines or some are taken, the helper finishes the transfer, and its order goes to the edit
 * window. The table dialog gives back no selection of its own, because it writes ticks and
 * quantities straight into the helper's lines. These steps depend on each other, so a failure or a
 * cancelled dialog ends the run at once.
 */
#include "src/sales/sales2purchaseorder.h"

#include <numeric>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/sales2purchaseorderhelper.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/edit/edittrans.h"
#include "src/framework/resultreporting.h"
#include "src/framework/usageevents.h"
#include "src/sales/rowsdialog.h"

namespace {

// Which lines are ordered, and how much of each.
class CNPSalesTrans2PurchaseOrderForm : public RowsDialog<CNPSalesTrans2PurchaseOrderForm> {
  public:
    // The helper must outlive the dialog, since sale and lines are held by reference. Members are
    // initialized in the order of their declaration, so m_lines has to stay declared before
    // m_order, whose length is taken from it.
    explicit CNPSalesTrans2PurchaseOrderForm(CNPSalesTrans2PurchaseOrderHelper& helper)
        : m_sale(helper.GetSale()),
          m_currency(helper.GetCurrency()),
          m_lines(helper.GetLines()),
          m_order(m_lines.size()) {
        std::iota(m_order.begin(), m_order.end(), 0);
    }
    // The table entry carries no data; the rows are fetched through RowCount and RowAt. The
    // customer's name is passed by address and has to live until Run returns.
    bool SelectLines(FormWinTag* parent) {
        constexpr int16_t kLayout = 30740;
        Util::TString customer = m_sale.GetName().GetQualifiedName();
        return Run(kLayout,
                   {{kCustomer, kFieldTextShown, &customer}, {kTable, FieldEntry::Table(0, &TableProc)}},
                   parent);
    }

    static constexpr int16_t kTable = 30743;
    // A copy of what one row shows. Changing it changes no line; an edit reaches the line only
    // through OnCellChanged.
    struct Row {
        uint8_t isSelected = 0;
        Util::TString item, vendor, site, unit;
        BalType onHand = refBalEmptyQty(), quantity = refBalEmptyQty();
    };
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isSelected>}, {kFieldTextShown, &CellAt<&Row::item>},
                {kFieldTextShown, &CellAt<&Row::vendor>},       {kFieldTextShown, &CellAt<&Row::site>},
                {kFieldQuantityShown, &CellAt<&Row::onHand>},   {kFieldQuantity, &CellAt<&Row::quantity>},
                {kFieldTextShown, &CellAt<&Row::unit>}};
    }
    size_t RowCount() const { return m_lines.size(); }
    Row RowAt(size_t row) const { return RowOf(m_lines[m_order[row]]); }

    // Who types a quantity wants it ordered.
    void OnCellChanged(size_t row, int16_t column, const Row& cells) {
        // The line is looked up through m_order and altered in place, so the helper sees the
        // change. m_order itself stays as it is, and the row keeps its place until the next
        // sorting.
        OfferedLine& offer = m_lines[m_order[row]];
        if (column == kQuantity) offer.SetInItsUnit(BalAbs(cells.quantity));
        offer.isSelected = column == kQuantity ? IsGTZero(offer.quantity) : cells.isSelected != 0;
        ShowRows();
    }

  private:
    enum Column : int16_t {
        kTick = 0,
        kItem = 1,
        kVendor = 2,
        kOnHand = 3,
        kQuantity = 4,
        kUnit = 5,
        kSite = 6
    };
    static constexpr int16_t kCustomer = 30742;

    // The values fill Row by position, so they must follow the order in which its fields are
    // declared. A line without a valid unit gets an empty text. The quantity is converted to the
    // line's unit for display, and the stock is that of the default transaction date.
    Row RowOf(const OfferedLine& offer) const {
        const TargType& line = offer.line;
        return {offer.isSelected,
                line.GetItem().GetQualifiedName(),
                line.GetItem().GetPrefVendor().GetName(),
                line.GetSite().GetName(),
                line.GetUnit().IsValid() ? line.GetUnit().GetAbbv() : "",
                QuantityOnHandFor(line, CTransaction::GetDefaultTransactionDate()),
                offer.InItsUnit(offer.quantity)};
    }

    bool OnCreate(FormWinTag*) override {
        ShowColumn(kUnit, std::ranges::any_of(m_lines, &ShowsUnit, &OfferedLine::line));
        ShowColumn(kSite, StockPrefs().GetMultiSite());
        return true;
    }

    // Cancelling is never held up, and a single ticked line is enough to go ahead. The message
    // appears only if the dialog is confirmed with nothing ticked.
    FormQueryCloseActionType OnQueryClose(int16_t, bool isCancelled) override {
        constexpr int16_t kTexts = 5100, kTitle = 1, kNoneTicked = 86;
        if (isCancelled) return kLeaveWithoutRecording;
        if (std::ranges::any_of(m_lines, &OfferedLine::isSelected)) return kGoAhead;
        MessageContextContainer message(__FILE__, __LINE__, __func__);
        return message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconInformation, kButtonsContinueCancel,
                                      kTexts, kTitle, kNoneTicked)
                   ? kStay
                   : kGoAhead;
    }

    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override {
        return id == kCustomer && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
    }
    // The id needs no check, as the customer is the one field for which a text is announced above.
    bool OnGetFieldCustomStaticText(int16_t, Util::TString& text) override {
        text = InBrackets(m_currency);
        return true;
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) override {
        // The cell being edited must be accepted before sorting. Sorting changes which line a row
        // stands for, and a later OnCellChanged would put the value on another line.
        if (event != kFormHeaderClick || !FormWinValidateCurObj(m_hFormWin)) return 0;
        SortRows(GetSortMark(GetTable()));
        return 1;
    }

    // Names that are missing come last.
    static bool IsBefore(const Row& a, const Row& b, int16_t column) {
        if (column == kTick) return a.isSelected < b.isSelected;
        if (column == kOnHand || column == kQuantity)
            return column == kOnHand ? a.onHand < b.onHand : a.quantity < b.quantity;
        const auto text = column == kItem     ? &Row::item
                          : column == kVendor ? &Row::vendor
                          : column == kSite   ? &Row::site
                                              : &Row::unit;
        // If just one of the two is empty, the other goes first: for "Bolt" and "" the result is
        // whether b is empty, so true. Units skip this rule and compare as plain text.
        if (column != kUnit && (a.*text).IsEmpty() != (b.*text).IsEmpty()) return (b.*text).IsEmpty();
        return a.*text < b.*text;
    }
    void SortRows(SortMark by) {
        std::vector<Row> rows;
        // Built once and in the order of m_lines, so rows[i] belongs to line i and the comparisons
        // need not look up stock again.
        for (const OfferedLine& offer : m_lines) rows.push_back(RowOf(offer));
        // Starting from the lines' own order makes equal rows fall back to it, and not to the
        // sorting before.
        std::iota(m_order.begin(), m_order.end(), 0);
        std::ranges::stable_sort(m_order,
                                 [&](size_t a, size_t b) { return IsBefore(rows[a], rows[b], by.column); });
        if (by.isDescending) std::ranges::reverse(m_order);
        ShowRows();
    }

    const CNonPostingSalesTransaction& m_sale;
    const CCurrency m_currency;
    std::vector<OfferedLine>& m_lines;
    std::vector<size_t> m_order;  // of the lines in the rows
};

// All allowed items or some, and whether they go straight to the customer. False: cancelled.
bool ChooseLines(CNPSalesTrans2PurchaseOrderHelper& helper, FormWinTag* parent) {
    constexpr int16_t kLayout = 30730, kAllItems = 30732, kSomeItems = 30733, kDropShip = 30734;
    // Both radio buttons share this variable, and it starts with all items chosen.
    int32_t isForAll = 1;
    uint8_t isDropShip = GetPDynPrefs()->GetCopyShipToAddressToPO();
    CFormIF dialog;
    // Stays at cancel unless the dialog writes another button here.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, FormWinGetWindow(parent), &dialog, 1,
                  &button,
                  {{kAllItems, kFieldRadio, &isForAll},
                   {kSomeItems, kFieldRadio, &isForAll},
                   {kDropShip, kFieldCheck, &isDropShip}});
    if (button != kObjOk) return false;
    // Remembered as the next proposal, but only after OK; a cancelled dialog leaves the preference
    // alone.
    GetPDynPrefs()->SetCopyShipToAddressToPO(isDropShip);
    helper.SetDropShip(isDropShip);
    TrackLinking(isForAll ? "CREATE_PURCHASE_ORDER_FOR_ALL_ITEMS"
                          : "CREATE_PURCHASE_ORDER_FOR_SELECTED_ITEMS");
    if (isForAll) helper.TransferEntire();
    // With all items chosen the right side is not evaluated, so no table opens.
    return isForAll || CNPSalesTrans2PurchaseOrderForm(helper).SelectLines(parent);
}

// A line knows only one purchase order: the new one, once it is recorded.
bool AgreesToOrderAgain(const CNPSalesTrans2PurchaseOrderHelper& helper) {
    constexpr int16_t kTitle = 393, kQuestion = 395;
    const bool isLinked =
        helper.GetSale().GetTViewType() == TVIEW_SALESORDER && SalesPrefs().IsSOPOLinkFeatureEnabled();
    // An empty text means there is nothing to ask about, be it that linking is off, the sale is no
    // sales order or no earlier order was found.
    const Util::TString ordered = isLinked ? helper.NameEarlierOrders() : Util::TString();
    if (ordered.IsEmpty()) return true;
    if (!MessageContextContainer(__FILE__, __LINE__, __func__)
             .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle,
                        FilledText(kTextsQuestions, kQuestion, ordered)))
        return false;
    TrackLinking("CREATE_PURCHASE_ORDER_FOR_SELECTED_ITEMS_AGAIN");
    return true;
}

}  // namespace

void TrackLinking(const char* action) {
    if (SalesPrefs().IsSOPOLinkFeatureEnabled())
        TrackUsageEvent(kUsageOfWindows, "SOPOLINK", action, "SALES_ORDER", "");
}

// The sale must not be null, as it is dereferenced at once. Backing out in a dialog, at the
// question or in the edit window gives kErrPurchaseCancelled; failures of the helper are reported
// here and returned with their own code.
HRESULT NPSalesTrans2PurchaseOrderCreate(CNonPostingSalesTransaction* sale, FormWinTag* parent) {
    constexpr int32_t kNothingToBuy = 1468;
    CNPSalesTrans2PurchaseOrderHelper helper(*sale);
    LockReturnInfoType lock;
    HRESULT result = helper.PrepareToTransfer(&lock);
    if (FAILED(result)) return TxnHandleLockReturn(result, sale, parent, 0, &lock, true), result;
    if (!ChooseLines(helper, parent)) return kErrPurchaseCancelled;
    result = helper.FinishTransfer();
    if (FAILED(result)) return TxnHandleReturn(result, sale, parent, 0), result;
    if (helper.GetLines().empty()) KXWarnMsgO(0, KX_HERE, kNothingToBuy);
    if (!AgreesToOrderAgain(helper)) return kErrPurchaseCancelled;
    return EditTrans(0, 0, TVIEW_PURCHORD, helper.GetPurchaseOrder()->GetTEditHandle())
               ? kOk
               : kErrPurchaseCancelled;
}
