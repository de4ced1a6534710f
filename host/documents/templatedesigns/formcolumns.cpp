/*
 * Says what each column shows of one line of a form: how the window binds its cell, and which
 * text, width and kind it has in print. One table holds both halves, and the columns of custom
 * item fields are stamped out from a template beside it. On first use ById spreads them over an
 * array indexed by column number, from which both lookups at the end read. The printed texts lean
 * on the PrintedLine methods, where the type of the item decides which cells stay empty.
 */
#include "host/documents/templatedesigns/formcolumns.h"

#include <array>
#include <utility>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/subtotalfields.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/templatedesigns/formfields.h"

using namespace KxEnumerations;

bool PrintedLine::IsHeading() const {
    return line.GetItem().GetType() == kItemGroup;
}
// The closing line of a group counts as a sum just as a subtotal does, so whatever asks for sums,
// such as the quantity or the sales tax code, treats the two alike.
bool PrintedLine::IsSum() const {
    return line.GetItem().GetType() == kItemSubtotal || EndsGroup();
}
bool PrintedLine::EndsGroup() const {
    return line.GetItem().GetType() == kItemGroupEnd;
}

bool PrintedLine::IsMarkup() const {
    return IsMarkupOnCosts(line);
}
// A group's heading is not among these, but its closing line is, by way of IsSum.
bool PrintedLine::IsAboutMoney() const {
    const ItemTypeType type = line.GetItem().GetType();
    return IsMarkup() || IsSum() || type == kItemDiscount || type == kItemPayment || type == kItemSalesTax;
}

// Without a description "M" tells nobody of a wetsuit.
QString PrintedLine::ItemName() const {
    // The closing line says what it is in its description, so the cell of the item stays empty.
    if (EndsGroup()) return QString();
    const CItem& item = line.GetItem();
    return Description().isEmpty() ? FormText(item.GetQualifiedName()) : FormText(item);
}
// A memo of its own wins even on the closing line. Only when it is blank after trimming do the
// heading's words step in: the group "Diving set" closes as "Total Diving set".
QString PrintedLine::Description() const {
    const QString text = FormText(line.GetMemo());
    return text.isEmpty() && EndsGroup() ? "Total " + group : text;
}

QString PrintedLine::Quantity() const {
    const CItem& item = line.GetItem();
    // Two rules in one condition: a sum has a quantity only if SumsQuantities says so of its item,
    // and another line has one unless it is a discount.
    if (IsSum() ? !SumsQuantities(item) : item.GetType() == kItemDiscount) return QString();
    // Shown turns the sign of what a sale stores as negative, so a stored -3 is printed as 3.
    return FormText(Money2Str(Shown(quantity)));
}
QString PrintedLine::Price() const {
    const BalType& price = line.GetUOMProperUnitPrice();
    // A markup raises the price in the proportion in which it raises the amount, so that quantity
    // times price still gives what the amount column shows. With a price of 10, an amount of 100
    // and a markup of 20 it is 10 * 120 / 100 = 12.
    const BalType shown = IsZero(markup) ? price : BalScale(price, Worth(), line.GetAmount());
    return FormText(Money2Str(shown, kMoneyRate | kMoneyPercentToo));
}
QString PrintedLine::Amount() const {
    // A line with neither item nor amount is only a remark, and a zero beside it would look like a
    // charge. An item that costs nothing does print its zero, and an amount without an item is
    // printed too.
    const bool isRemark = line.GetItem().IsEmptyItem() && !IsNonZero(line.GetAmount());
    if (isRemark || IsHeading()) return QString();
    return FormText(Money2StrWithCurrencyFormat(Shown(Worth()), 0, money));
}

namespace {

// What a line of an invoice tells of its sales order.
const CInvoiceItemTarget* FromOrder(const PrintedLine& printed) {
    // The cast gives null for a line that is no invoice line, and an invoice line that didn't come
    // from a sales order is turned into null as well. To the columns both mean an empty cell.
    auto* line = dynamic_cast<const CInvoiceItemTarget*>(&printed.line);
    return line && line->GetItemFromSalesOrder() ? line : nullptr;
}
// The getter is a template argument because `text` is a plain function pointer and can carry no
// state: each getter makes a function of its own that the table can point to.
template <BalType (CInvoiceItemTarget::*quantity)() const>
QString OfOrder(const PrintedLine& printed) {
    const CInvoiceItemTarget* line = FromOrder(printed);
    return line ? FormText(Money2Str(printed.Shown((line->*quantity)()))) : QString();
}

// What a column shows that this kind of form hasn't got.
template <class T>
FOBinderVoidStar* Nothing(CItemTarget&) {
    struct Empty {
        const T& Get() const { return value; }
        T value{};
    };
    // The binder is given the address of this object, so it has to outlive the call. There is one
    // for each T, shared by all lines, and the binder gets no way to write to it.
    static Empty empty;
    return MakeBinder<T>(&empty, &Empty::Get);
}

using Line = CItemTarget&;
using Printed = const PrintedLine&;
// Names for the flags at the end of a row, which are bare booleans. Flags that a row leaves off
// are false, and a row that leaves off its text too is one for the window alone.
constexpr bool kFigure = true, kPrice = true, kDate = true;

// clang-format off
constexpr PrintedColumn kColumns[] = {
    {{kColServiceDate,      kFieldDate,          [](Line l) { return l.ServiceDateBinder(); }},
        [](Printed l) { return FormText(l.line.GetServiceDate()); }, 58, !kFigure, !kPrice, kDate},
    {{kColItem,             kFieldElement,       [](Line l) { return l.ItemBinder(); }},
        [](Printed l) { return l.ItemName(); }, 92},
    {{kColManPartNum,       kFieldLongText,      [](Line l) { return l.ManPartNumBinder(); }},
        [](Printed l) { return FormText(l.line.GetManPartNum()); }, 64},
    {{kColDescription,      kFieldCellText,      [](Line l) { return l.MemoBinder(); }},
        [](Printed l) { return l.Description(); }},
    {{kColNumbers,          kFieldComboText,     [](Line l) { return l.SerialNumberBinder(); }},
        [](Printed l) { return FormText(l.line.GetSerialNumber()); }, 84},
    {{kColExpirationDate,   kFieldDate,          [](Line l) { return l.ExpirationDateBinder(); }},
        [](Printed l) { return FormText(l.line.GetExpirationDate()); }, 58, !kFigure, !kPrice, kDate},
    {{kColClass,            kFieldElement,       [](Line l) { return l.ClassBinder(); }},
        [](Printed l) { return FormText(l.line.GetClass()); }, 64},
    {{kColSite,             kFieldElement,       [](Line l) { return l.SiteBinder(); }},
        [](Printed l) { return FormText(l.line.GetSite()); }, 64},
    {{kColBin,              kFieldElementAdd,    [](Line l) { return l.RSBSiteBinder(); }},
        [](Printed l) { return FormText(l.line.GetRSBSite()); }, 56},
    {{kColName,             kFieldElement,       &Nothing<CName>},
        [](Printed l) { return FormText(l.line.GetName()); }, 84},
    {{kColOther1,           kFieldString,        [](Line l) { return l.Other2Binder(); }},
        [](Printed l) { return FormText(l.line.GetOther2()); }, 64},
    {{kColOther2,           kFieldString,        [](Line l) { return l.Other3Binder(); }},
        [](Printed l) { return FormText(l.line.GetOther3()); }, 64},
    {{kColOrderNumber,      kFieldLink,          nullptr},  // the row itself has the link
        [](Printed l) { return FromOrder(l) && !l.IsSum() ? FormText(FromOrder(l)->GetLinkedTxDoc()) : QString(); }, 48},
    {{kColOrdered,          kFieldQuantityShown, &Nothing<BalType>},
        &OfOrder<&CInvoiceItemTarget::GetSalesOrderQuantity>, 48, kFigure},
    {{kColInvoiced,         kFieldQuantityShown, &Nothing<BalType>},
        &OfOrder<&CInvoiceItemTarget::GetPrevInvoicedQuantity>, 52, kFigure},
    {{kColBackordered,      kFieldQuantityShown, &Nothing<BalType>},
        &OfOrder<&CInvoiceItemTarget::GetBackorderedQty>, 66, kFigure},
    {{kColQuantity,         kFieldQuantityUnit,  [](Line l) { return l.QuantityBinder(); }},
        [](Printed l) { return l.Quantity(); }, 48, kFigure},
    {{kColUnit,             kFieldComboText,     [](Line l) { return l.UnitBinder(); }},
        [](Printed l) { return FormText(l.unit); }, 36},
    {{kColRate,             kFieldUnitPrice,     [](Line l) { return l.UnitPriceBinder(); }},
        [](Printed l) { return l.Price(); }, 56, kFigure, kPrice},
    {{kColAmount,           kFieldAmount,        [](Line l) { return l.AmountBinder(); }},
        [](Printed l) { return l.Amount(); }, 66, kFigure, kPrice},
    {{kColSalesTaxCode,     kFieldElement,       &Nothing<CSalesTaxCode>},
        [](Printed l) { return l.IsSum() || l.IsHeading() ? QString() : FormText(l.line.GetSalesTaxCode()); }, 32, !kFigure, kPrice},

    {{kColBarcode,          kFieldLongText,      &Nothing<Util::TString>}},
    {{kColVendor,           kFieldTextShown,     [](Line l) { return l.TxnItemVendorNameBinder(); }}},
    {{kColCost,             kFieldUnitPrice,     [](Line l) { return l.CostPriceBinder(); }}},
    {{kColBasePrice,        kFieldUnitPrice,     [](Line l) { return l.BaseUnitPriceBinder(); }}},
    {{kColReceived,         kFieldAmountShown,   &Nothing<BalType>}},
    {{kColStatus,           kFieldString,        &Nothing<Util::TString>}},
    {{kColBilled,           kFieldAmountShown,   &Nothing<BalType>}},
    {{kColClosed,           kFieldCheckColumn,   &Nothing<uint8_t>}},
    {{kColCurrentPercent,   kFieldQuantityUnit,  &Nothing<BalType>}},
    {{kColEstimateQuantity, kFieldQuantityShown, &Nothing<BalType>}},
    {{kColEstimateRate,     kFieldAmountShown,   &Nothing<BalType>}},
    {{kColEstimateAmount,   kFieldAmountShown,   &Nothing<BalType>}},
    {{kColPriorQuantity,    kFieldQuantityShown, &Nothing<BalType>}},
    {{kColPriorRate,        kFieldAmountShown,   &Nothing<BalType>}},
    {{kColPriorAmount,      kFieldAmountShown,   &Nothing<BalType>}},
    {{kColPriorPercent,     kFieldQuantityShown, &Nothing<BalType>}},
    {{kColTotalPercent,     kFieldQuantity,      &Nothing<BalType>}},
};
// clang-format on

// Those that the company defined for its items.
template <int32_t field>
constexpr PrintedColumn kCustom = {
    {0, kFieldCustom, [](Line l) -> FOBinderVoidStar* { return l.CustFldDataAtBinder(field); }},
    [](Printed l) { return FormText(l.line.GetCustFldDataAt(field)); },
    64};

using Columns = std::array<const PrintedColumn*, kLineColumnIds>;

Columns ById() {
    // The braces make every entry null, so a number that no row mentions is later found as null.
    Columns columns{};
    // Only addresses are kept, which is fine as the table lives as long as the program. Nothing
    // checks the number here: a new row needs an id from 0 to below kLineColumnIds.
    for (const PrintedColumn& column : kColumns) columns[size_t(column.id)] = &column;
    // The field number is built into the functions of kCustom, so it must be known at compile time
    // and an ordinary loop can't supply it. The sequence runs through 0 to kCustomItemFields - 1
    // and enters each under its own column number. The id inside these columns stays 0, so go by
    // the number that was asked for, not by the one in the column.
    [&]<int32_t... field>(std::integer_sequence<int32_t, field...>) {
        ((columns[size_t(ItemCustomColumn(field))] = &kCustom<field>), ...);
    }
    (std::make_integer_sequence<int32_t, kCustomItemFields>());
    return columns;
}

const PrintedColumn* Find(int16_t id) {
    static const Columns kById = ById();
    // Numbers may come from anywhere, so negative ones and those past the end give null instead of
    // reading outside the array.
    return id >= 0 && id < kLineColumnIds ? kById[size_t(id)] : nullptr;
}

}  // namespace

// This is the same object that FindPrintedColumn would give, seen as its base, but here the
// columns without a printed text are found too.
const LineColumn* FindLineColumn(int16_t id) {
    return Find(id);
}
const PrintedColumn* FindPrintedColumn(int16_t id) {
    const PrintedColumn* column = Find(id);
    // kColVendor and kColCost, for instance, have a binder but no text, and so count as missing in
    // print.
    return column && column->text ? column : nullptr;
}
