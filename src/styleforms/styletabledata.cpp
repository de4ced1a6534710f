#include "src/styleforms/styletabledata.h"

#include <utility>

#include "host/documents/postingmodel/transaction.h"
#include "src/styleforms/cstyleform.h"

namespace {

// What a column without a value in this kind of form shows.
template <class T>
FOBinderVoidStar* BindNothing() {
    struct Nothing {
        const T& Get() const { return value; }
        T value{};
    };
    static Nothing nothing;
    return MakeBinder<T>(&nothing, &Nothing::Get);
}

using Bind = FOBinderVoidStar* (*)(CItemTarget& line);

constexpr std::pair<StyleColumn, Bind> kOfLines[] = {
    {kColServiceDate, [](CItemTarget& line) { return line.ServiceDateBinder(); }},
    {kColItem, [](CItemTarget& line) { return line.ItemBinder(); }},
    {kColDescription, [](CItemTarget& line) { return line.MemoBinder(); }},
    {kColNumbers, [](CItemTarget& line) { return line.SerialNumberBinder(); }},
    {kColExpirationDate, [](CItemTarget& line) { return line.ExpirationDateBinder(); }},
    {kColClass, [](CItemTarget& line) { return line.ClassBinder(); }},
    {kColOther2, [](CItemTarget& line) { return line.Other2Binder(); }},
    {kColQuantity, [](CItemTarget& line) { return line.QuantityBinder(); }},
    {kColCostPrice, [](CItemTarget& line) { return line.CostPriceBinder(); }},
    {kColOther3, [](CItemTarget& line) { return line.Other3Binder(); }},
    {kColBasePrice, [](CItemTarget& line) { return line.BaseUnitPriceBinder(); }},
    {kColUnitPrice, [](CItemTarget& line) { return line.UnitPriceBinder(); }},
    {kColAmount, [](CItemTarget& line) { return line.AmountBinder(); }},
    {kColManPartNum, [](CItemTarget& line) { return line.ManPartNumBinder(); }},
    {kColVendor, [](CItemTarget& line) { return line.TxnItemVendorNameBinder(); }},
    {kColUnit, [](CItemTarget& line) { return line.UnitBinder(); }},
    {kColSite, [](CItemTarget& line) { return line.SiteBinder(); }},
    {kColBin, [](CItemTarget& line) { return line.RSBSiteBinder(); }},
};

FOBinderVoidStar* BindPlaceholder(StyleColumn column) {
    switch (column) {
        case kColFixedText:
        case kColText:
            return BindNothing<Util::TString>();
        case kColFlag:
            return BindNothing<uint8_t>();
        case kColName:
            return BindNothing<CName>();
        case kColSalesTaxCode:
            return BindNothing<CSalesTaxCode>();
        default:
            return BindNothing<BalType>();
    }
}

}  // namespace

StyleTableData::~StyleTableData() {
    StyleTableData::DeleteCurrentBinders();
}

CItemTarget& StyleTableData::GetLine() const {
    return m_line ? *m_line : *m_form->GetDummyTarget();
}

void StyleTableData::Bind(StyleColumn column, FOBinderVoidStar* binder) {
    delete std::exchange(m_cells[column], binder);
}

void StyleTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    DeleteCurrentBinders();
    m_line = transaction ? transaction->GetItemTarget(int32_t(row)) : nullptr;
    if (m_line) m_line->AddRef();
    CItemTarget& line = GetLine();
    for (const auto& [column, bind] : kOfLines) m_cells[column] = bind(line);
    for (int32_t field = 0; field < kColClass - kColFirstCustomField; ++field) {
        m_cells[kColFirstCustomField + field] = line.CustFldDataAtBinder(field);
    }
    for (int32_t column = 0; column < kStyleColumns; ++column) {
        if (!m_cells[column]) m_cells[column] = BindPlaceholder(StyleColumn(column));
    }
}

void StyleTableData::DeleteCurrentBinders() {
    for (FOBinderVoidStar*& cell : m_cells) delete std::exchange(cell, nullptr);
    if (CItemTarget* line = std::exchange(m_line, nullptr)) line->Release();
}
