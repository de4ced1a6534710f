/*
 * Chooses, sizes and draws the columns of the history list. THistSetupColumns picks a column
 * resource by the kind of transaction, adjusts the titles and ends in THistFitColumns, which can
 * run again alone after a resize. Both store their results in the THistInfo, and drawing only
 * reads the positions and widths from there, so setup has to come first. THistDraw paints one part
 * per call, either the titles or a row.
 */
#include "src/edit/thistlist.h"

#include <algorithm>
#include <utility>

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/frame.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/edit/thisttexts.h"

namespace {

constexpr int32_t kGap = 3;  // between two columns

bool HasBalance(const THistInfo& info) {
    constexpr TViewType kWithout[] = {TVIEW_DEPOSIT, TVIEW_CASHSALE, TVIEW_GENJRNL, TVIEW_PURCHORD,
                                      TVIEW_ITEMRECEIPT};
    return !info.isDiscount && std::ranges::find(kWithout, info.view) == std::end(kWithout);
}

// Item receipts are tested first: HasBalance is false for them as well, so they would otherwise
// get the plain set without a balance.
int16_t ColumnsOf(const THistInfo& info) {
    constexpr int16_t kWithoutBalance = 7890, kWithBalance = 7891, kQuantities = 7892;
    if (info.view == TVIEW_ITEMRECEIPT && !info.isDiscount) return kQuantities;
    return HasBalance(info) ? kWithBalance : kWithoutBalance;
}

struct BalanceTitle {
    TViewType view;
    int16_t text;
};
// A view without a row here keeps the balance title that its column resource gives.
constexpr BalanceTitle kBalanceTitles[] = {
    {TVIEW_INVOICE, 2},   {TVIEW_CREDMEMO, 5},  {TVIEW_BILLREFUND, 5},  {TVIEW_APPPAY, 3},
    {TVIEW_BILLCHECK, 3}, {TVIEW_BILLCCARD, 3}, {TVIEW_BILL, 4},        {TVIEW_AR_CCREFUND, 41},
    {TVIEW_ESTIMATE, 34}, {TVIEW_STMTCHG, 32},  {TVIEW_SALESORDER, 35},
};

void NameColumns(THistInfo& info) {
    constexpr size_t kAmountColumn = 3, kBalanceColumn = 4;
    // The titles are changed by position, not by column id, so the order of columns in the
    // resources matters. This also stops at the empty list of a missing resource.
    if (info.columns.size() <= kAmountColumn) return;
    Util::TString& amount = info.columns[kAmountColumn].title;
    const bool showsQuantities = StockPrefs().GetEnhancedInventoryReceiving();
    if (info.view == TVIEW_PURCHORD && showsQuantities) amount = HistoryText(kHistoryReceived);
    if (info.view == TVIEW_BILL) amount = "Amount/Qty";
    if (info.view == TVIEW_ITEMRECEIPT && !showsQuantities) amount = "Amount";
    auto balance = std::ranges::find(kBalanceTitles, info.view, &BalanceTitle::view);
    if (info.hasBalanceColumn && balance != std::end(kBalanceTitles)) {
        info.columns[kBalanceColumn].title = HistoryText(balance->text);
    }
}

// From left to right, each with its gap; answers the width of all.
int32_t PlaceColumns(std::vector<THistColumn>& columns) {
    // The gap after the last column is taken off again: widths of 50, 60 and 70 get the positions
    // 0, 53 and 116, and the total is 186.
    int32_t x = 0;
    for (THistColumn& column : columns) {
        column.position = int16_t(x);
        x += column.pixelWidth + kGap;
    }
    return x - kGap;
}

}  // namespace

// The order counts: NameColumns needs the loaded columns and the balance flag, and fitting needs
// the columns.
void THistSetupColumns(THistInfo& info, const FormObjTag& list) {
    info.columns = THistLoadColumnDefs(ColumnsOf(info));
    info.hasBalanceColumn = HasBalance(info);
    NameColumns(info);
    THistFitColumns(info, list);
}

// The columns that stretch share the room that is left, in proportion. A list that is too narrow for that
// keeps the widths that its columns have.
void THistFitColumns(THistInfo& info, const FormObjTag& list) {
    std::vector<THistColumn>& columns = info.columns;
    if (columns.empty()) return;
    int32_t stretching = columns.back().stretches ? -kGap : 0;
    for (THistColumn& column : columns) {
        // Starts from the resource width on each call, so repeated resizing doesn't build on
        // widths that were already stretched.
        column.pixelWidth = FormPosition2PixelH(int16_t(column.width));
        if (column.stretches) stretching += column.pixelWidth;
    }
    const int32_t total = PlaceColumns(columns);
    const int32_t room = list.rect.right - KXGetSystemMetrics()->scrollBarWidth - list.rect.left + 1;
    // Besides the case where all fits exactly, this keeps a list without stretching columns from
    // dividing by zero below.
    if (room == total || stretching <= 0) return;
    // Works on a copy, so that giving up halfway leaves the widths and positions from above
    // untouched.
    std::vector<THistColumn> stretched = columns;
    for (THistColumn& column : stretched) {
        if (!column.stretches) continue;
        column.pixelWidth = int16_t(column.pixelWidth * (room + stretching - total) / stretching - kGap);
        if (column.pixelWidth <= 0) return;
    }
    PlaceColumns(stretched);
    columns = stretched;
}

// An unknown column id gives an empty text, for which THistDrawRow draws nothing.
Util::TString THistCellText(const THistInfo&, const THistLink& link, int32_t column) {
    switch (column) {
        case kHistDate:
            return DateToString(link.date);
        case kHistNumber:
            return link.number;
        case kHistAmount:
            return Money2Str(link.amount);
        case kHistBalance:
            return Money2Str(link.runningBalance);
        case kHistType:
            return HistoryText(link.typeName);
        default:
            return {};
    }
}

// --- Drawing ---

namespace {

constexpr int32_t kInset = 6;

// Insets the text on both sides: in a row that starts at 10, a column at 53 with a width of 60
// gets its text between 69 and 117.
RECT CellOf(const THistColumn& column, const RECT& row) {
    const int32_t left = row.left + column.position;
    return {left + kInset, row.top, left + column.pixelWidth - kInset, row.bottom};
}

void DrawSeparators(const THistInfo& info, const ListObjDrawTag& part) {
    part.device->SetFG(kColourLines);
    for (const THistColumn& column : info.columns) {
        // Compares addresses, which works only because the loop takes references. The last column
        // has no line to its right.
        if (&column == &info.columns.back()) break;
        const int32_t x = part.rect.left + column.position + column.pixelWidth;
        part.device->MoveTo(x, part.rect.top);
        part.device->LineTo(x, part.rect.bottom - 1);
    }
}

void DrawTitles(const THistInfo& info, FormObjTag* list, const ListObjDrawTag& part) {
    FormObjFillBackground(list, part.device, part.rect);
    part.device->SetFG(kColourSeparators);
    part.device->MoveTo(part.rect.left, part.rect.bottom - 1);
    part.device->LineTo(part.rect.right, part.rect.bottom - 1);
    part.device->SetFG(kColourText);
    for (const THistColumn& column : info.columns) {
        part.device->TextInBox(CellOf(column, part.rect), column.title, int16_t(column.alignment));
    }
}

void THistDrawRow(const THistInfo& info, const ListObjDrawTag& part) {
    const THistLink& link = info.links[size_t(part.row)];
    part.device->SetFG(kColourText);
    for (const THistColumn& column : info.columns) {
        const Util::TString text = THistCellText(info, link, column.id);
        if (!text.IsEmpty())
            part.device->TextInBox(CellOf(column, part.rect), text, int16_t(column.alignment));
    }
}

}  // namespace

void THistDraw(const THistInfo& info, FormObjTag* list, ListObjDrawTag& part) {
    if (part.part == kListTitles) return DrawTitles(info, list, part);
    // Clears the flag in the caller's part while reading it, so the background is erased once.
    if (std::exchange(part.erase, false)) part.device->Erase(part.rect);
    DrawSeparators(info, part);
    // Rows past the last link get only the separators. The cast turns a negative row into a huge
    // number, so that fails the test too and THistDrawRow can index freely.
    if (part.content && size_t(part.row) < info.links.size()) THistDrawRow(info, part);
}
