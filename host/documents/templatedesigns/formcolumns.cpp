#include "host/documents/templatedesigns/formcolumns.h"

#include <algorithm>

#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/templatedesigns/formfields.h"

using namespace KxEnumerations;

bool PrintedLine::IsHeading() const {
    return line.GetItem().GetType() == kItemGroup;
}
bool PrintedLine::IsSum() const {
    return line.GetItem().GetType() == kItemSubtotal || EndsGroup();
}
bool PrintedLine::EndsGroup() const {
    return line.GetItem().GetType() == kItemGroupEnd;
}

bool PrintedLine::IsAboutMoney() const {
    const ItemTypeType type = line.GetItem().GetType();
    return IsSum() || type == kItemDiscount || type == kItemPayment || type == kItemSalesTax;
}

QString PrintedLine::Description() const {
    const QString text = FormText(line.GetMemo());
    return text.isEmpty() && EndsGroup() ? "Total " + group : text;
}

QString PrintedLine::Quantity() const {
    return FormText(Money2Str(Shown(quantity)));
}
QString PrintedLine::Price() const {
    return FormText(Money2Str(line.GetUOMProperUnitPrice(), kMoneyRate | kMoneyPercentToo));
}
QString PrintedLine::Amount() const {
    const bool isRemark = line.GetItem().IsEmptyItem() && !IsNonZero(line.GetAmount());
    if (isRemark || IsHeading()) return QString();
    return FormText(Money2StrWithCurrencyFormat(Shown(line.GetAmount()), 0, money));
}

namespace {

// What a line of an invoice tells of its sales order.
const CInvoiceItemTarget* FromOrder(const PrintedLine& printed) {
    auto* line = dynamic_cast<const CInvoiceItemTarget*>(&printed.line);
    return line && line->GetItemFromSalesOrder() ? line : nullptr;
}
template <BalType (CInvoiceItemTarget::*quantity)() const>
QString OfOrder(const PrintedLine& printed) {
    const CInvoiceItemTarget* line = FromOrder(printed);
    return line ? FormText(Money2Str(printed.Shown((line->*quantity)()))) : QString();
}

// clang-format off
constexpr PrintedColumn kColumns[] = {
    {9,  58, false, false, [](const PrintedLine& l) { return FormText(l.line.GetServiceDate()); }, true},
    {1,  92, false, false, [](const PrintedLine& l) { return l.EndsGroup() ? QString() : FormText(l.line.GetItem()); }},
    {31, 64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetManPartNum()); }},
    {2,  0,  false, false, [](const PrintedLine& l) { return l.Description(); }},
    {45, 84, false, false, [](const PrintedLine& l) { return FormText(l.line.GetSerialNumber()); }},
    {51, 58, false, false, [](const PrintedLine& l) { return FormText(l.line.GetExpirationDate()); }, true},
    {8,  64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetClass()); }},
    {44, 64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetSite()); }},
    {47, 56, false, false, [](const PrintedLine& l) { return FormText(l.line.GetRSBSite()); }},
    {25, 84, false, false, [](const PrintedLine& l) { return FormText(l.line.GetName()); }},
    {11, 64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetOther2()); }},
    {46, 64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetOther3()); }},
    {29, 48, false, false, [](const PrintedLine& l) { return FromOrder(l) && !l.IsSum() ? FormText(FromOrder(l)->GetLinkedTxDoc()) : QString(); }},
    {27, 48, true,  false, &OfOrder<&CInvoiceItemTarget::GetSalesOrderQuantity>},
    {28, 52, true,  false, &OfOrder<&CInvoiceItemTarget::GetPrevInvoicedQuantity>},
    {30, 66, true,  false, &OfOrder<&CInvoiceItemTarget::GetBackorderedQty>},
    {10, 48, true,  false, [](const PrintedLine& l) { return l.Quantity(); }},
    {33, 36, false, false, [](const PrintedLine& l) { return FormText(l.line.GetUnitString()); }},
    {13, 56, true,  true,  [](const PrintedLine& l) { return l.Price(); }},
    {14, 66, true,  true,  [](const PrintedLine& l) { return l.Amount(); }},
    {26, 32, false, true,  [](const PrintedLine& l) { return l.IsSum() || l.IsHeading() ? QString() : FormText(l.line.GetSalesTaxCode()); }},
};
// clang-format on

// Those that the company defined for its items.
template <int32_t field>
constexpr PrintedColumn kCustom = {
    0, 64, false, false, [](const PrintedLine& l) { return FormText(l.line.GetCustFldDataAt(field)); }};
constexpr const PrintedColumn* kCustomColumns[] = {&kCustom<0>,  &kCustom<1>,  &kCustom<2>,  &kCustom<3>,
                                                   &kCustom<4>,  &kCustom<5>,  &kCustom<6>,  &kCustom<7>,
                                                   &kCustom<8>,  &kCustom<9>,  &kCustom<10>, &kCustom<11>,
                                                   &kCustom<12>, &kCustom<13>, &kCustom<14>};

}  // namespace

const PrintedColumn* FindPrintedColumn(int16_t column) {
    for (int32_t i = 0; const PrintedColumn* custom : kCustomColumns) {
        if (ItemCustomColumn(i++) == column) return custom;
    }
    auto found = std::ranges::find(kColumns, column, &PrintedColumn::column);
    return found == std::end(kColumns) ? nullptr : &*found;
}
