/*
 * Connects the columns of the line tables of a purchase to the fields of one line at a time.
 * AllocateBinders picks the line of a row and Bind holds on to it, dropping the binders of the
 * line before. When a cell is needed, the slot of its column runs CellOf, which makes the binder
 * from what Describe finds in the column tables and keeps it until the line changes. Billable
 * marks, companies and their accounts go through setters here, which check a change before the
 * line gets it.
 */
#include "src/purchases/purchasetabledata.h"

#include <algorithm>
#include <span>
#include <utility>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/liabilitycheck.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/purchases/multientitycombobox.h"
#include "src/purchases/purchaseobjects.h"
#include "src/purchases/purchasetexts.h"

using Column = CPurchaseTableData::Column;

// --- One line at a time ---

CPurchaseTableData::CPurchaseTableData(CTarget* dummy) : m_dummy(dummy), m_line(dummy) {
    // The reference that came with dummy stays with m_dummy; this second one is for m_line, which
    // starts on the same object. The destructor can therefore release both without asking whether
    // they are the same.
    m_line->AddRef();
}

CPurchaseTableData::~CPurchaseTableData() {
    CPurchaseTableData::DeleteCurrentBinders();
    m_line->Release();
    m_dummy->Release();
}

void CPurchaseTableData::Bind(CTarget* line) {
    // A row without a line shows the dummy. Binding the same line again keeps its binders; for
    // another line they are deleted while the old one is still held, and CellOf makes new ones
    // when asked.
    if (!line) line = m_dummy;
    if (line == m_line) return;
    DeleteCurrentBinders();
    line->AddRef();
    std::exchange(m_line, line)->Release();
}

void CPurchaseTableData::DeleteCurrentBinders() {
    for (FOBinderVoidStar*& cell : m_cells) delete std::exchange(cell, nullptr);
}

// A slot is called with nothing but the buffer, so the column has to be part of the function
// itself. A null cell means that no binder has been made since the last change of line.
template <size_t column>
FOBinderVoidStar* CPurchaseTableData::CellOf(void* buffer) {
    // The way back from void goes through CTransactionTableData, the type the buffer must have
    // been passed as. A direct cast to the derived class would give a wrong address if that base
    // didn't stand at its start.
    auto& row = *static_cast<CPurchaseTableData*>(static_cast<CTransactionTableData*>(buffer));
    FOBinderVoidStar*& cell = row.m_cells[column];
    if (!cell) {
        const Column described = row.Describe(column);
        cell = described.bind ? described.bind(row) : row.Line().CustFldDataAtBinder(described.id);
    }
    return cell;
}

CellSlot CPurchaseTableData::SlotOf(int16_t column) {
    // Made once at compile time: entry 0 is CellOf for column 0, and so on up to kColumnIds - 1.
    static constexpr auto kSlots = []<size_t... id>(std::index_sequence<id...>) {
        return std::array<CellSlot, kColumnIds>{&CellOf<id>...};
    }
    (std::make_index_sequence<kColumnIds>());
    // A column beyond the table makes at() throw std::out_of_range. A negative one becomes a huge
    // size_t and ends the same way.
    return kSlots.at(size_t(column));
}

// --- Billable ---

uint8_t CPurchaseTableData::GetBillable() const {
    return m_line->GetIsReimbursable() == kReimbBillable || m_line->GetIsReimbursable() == kReimbBilled;
}

HRESULT CPurchaseTableData::SetBillable(const uint8_t& on, CBFunctor0 except) {
    constexpr int16_t kBilledAlready = 75, kTitle = 76;
    const bool isBilled = m_line->GetIsReimbursable() == kReimbBilled;
    // On a billed line ticking changes nothing, and unticking needs a yes. A no returns kOk too,
    // so it doesn't count as an error.
    if (isBilled && (on || !AskYesNo(kTextsQuestions, kTitle, kBilledAlready, m_line->GetName().GetName())))
        return kOk;
    const HRESULT result = m_line->SetIsReimbursable(on ? kReimbBillable : kReimbNotBillable, except);
    if (SUCCEEDED(result)) m_line->SetIsReimManual(true);
    return result;
}

// --- The columns ---

namespace {

using Row = CPurchaseTableData&;

// The cast is unchecked, so it may serve only the item table, whose lines must be of this type,
// the dummy included.
CPurchaseItemTarget& Item(Row row) {
    return static_cast<CPurchaseItemTarget&>(row.Line());
}
// Bound to the row object rather than to the line, so that a tick passes through the question in
// SetBillable.
FOBinderVoidStar* BindBillable(Row row) {
    return MakeBinder<uint8_t>(&row, &CPurchaseTableData::GetBillable, &CPurchaseTableData::SetBillable);
}

FOBinderVoidStar* BindPayItem(Row row) {
    return static_cast<CPayrollLiabilityTarget&>(row.Line()).PayItemBinder();
}

using EntityRow = CPurchaseMultiEntityTableData;
// The company is edited through EntityRow, so that typed text meets the check in SetEntity. The
// cast is right only for the table that uses kEntityCells.
FOBinderVoidStar* BindCompany(Row row) {
    return MakeBinder<Util::TString>(static_cast<EntityRow*>(&row), &EntityRow::GetEntity,
                                     &EntityRow::SetEntity);
}
FOBinderVoidStar* BindCompanyAccount(Row row) {
    return MakeBinder<CAccnt>(static_cast<EntityRow*>(&row), &EntityRow::GetAccount, &EntityRow::SetAccount);
}

// clang-format off
constexpr Column kExpenseCells[] = {
    {ExpenseColumn::kAccount,     kFieldElement,       [](Row r) { return r.Line().AccntBinder(); }},
    {ExpenseColumn::kAmount,      kFieldAmount,        [](Row r) { return r.Line().AmountBinder(); }},
    {ExpenseColumn::kTax,         kFieldElement,       [](Row r) { return r.Line().SalesTaxCodeBinder(); }},
    {ExpenseColumn::kMemo,        kFieldLongText,      [](Row r) { return r.Line().MemoBinder(); }},
    {ExpenseColumn::kJob,         kFieldElement,       [](Row r) { return r.Line().NameBinder(); }},
    {ExpenseColumn::kBillable,    kFieldCheckColumn,   &BindBillable},
    {ExpenseColumn::kClass,       kFieldElement,       [](Row r) { return r.Line().ClassBinder(); }},
    {ExpenseColumn::kSalesRep,    kFieldElement,       [](Row r) { return r.Line().SalesRepBinder(); }},
};
// The lambdas capture nothing, so they fit a plain function pointer and get the row when the
// binder is made. The order of the entries is free, but an id without an entry is taken for a
// custom field.
constexpr Column kItemCells[] = {
    {ItemColumn::kItem,           kFieldElement,       [](Row r) { return Item(r).ItemBinder(); }},
    {ItemColumn::kDescription,    kFieldCellText,      [](Row r) { return Item(r).MemoBinder(); }},
    {ItemColumn::kQuantity,       kFieldQuantityUnit,  [](Row r) { return Item(r).QuantityBinder(); }},
    {ItemColumn::kOrdered,        kFieldQuantityShown, [](Row r) { return Item(r).POQuantityBinder(); }},
    {ItemColumn::kReceived,       kFieldQuantityShown, [](Row r) { return Item(r).ReceivedQtyBinder(); }},
    {ItemColumn::kUnit,           kFieldComboText,     [](Row r) { return Item(r).UnitBinder(); }},
    {ItemColumn::kCost,           kFieldUnitPrice,     [](Row r) { return Item(r).UnitPriceBinder(); }},
    {ItemColumn::kAmount,         kFieldAmount,        [](Row r) { return Item(r).AmountBinder(); }},
    {ItemColumn::kSite,           kFieldElement,       [](Row r) { return Item(r).SiteBinder(); }},
    {ItemColumn::kBin,            kFieldElementAdd,    [](Row r) { return Item(r).RSBSiteBinder(); }},
    {ItemColumn::kTax,            kFieldElement,       [](Row r) { return Item(r).SalesTaxCodeBinder(); }},
    {ItemColumn::kJob,            kFieldElement,       [](Row r) { return Item(r).NameBinder(); }},
    {ItemColumn::kBillable,       kFieldCheckColumn,   &BindBillable},
    {ItemColumn::kClass,          kFieldElement,       [](Row r) { return Item(r).ClassBinder(); }},
    {ItemColumn::kOrderNumber,    kFieldDocNumShown,   [](Row r) { return Item(r).LinkedTxDocBinder(); }},
    {ItemColumn::kSerialNumbers,  kFieldComboText,     [](Row r) { return Item(r).SerialNumberBinder(); }},
    {ItemColumn::kSalesRep,       kFieldElement,       [](Row r) { return Item(r).SalesRepBinder(); }},
    {ItemColumn::kLandedCost,     kFieldAmountShown,   [](Row r) { return Item(r).LandedCostExpensesBinder(); }},
    {ItemColumn::kOriginalCost,   kFieldAmountShown,   [](Row r) { return Item(r).TargetOriginalCostBinder(); }},
    {ItemColumn::kOriginalAmount, kFieldAmountShown,   [](Row r) { return Item(r).TargetOriginalAmountBinder(); }},
    {ItemColumn::kExpirationDate, kFieldDate,          [](Row r) { return Item(r).ExpirationDateBinder(); }},
};
constexpr Column kLiabilityCells[] = {
    {LiabilityColumn::kItem,      kFieldElement,       &BindPayItem},
    {LiabilityColumn::kAmount,    kFieldAmount,        [](Row r) { return r.Line().AmountBinder(); }},
    {LiabilityColumn::kMemo,      kFieldLongText,      [](Row r) { return r.Line().MemoBinder(); }},
    {LiabilityColumn::kClass,     kFieldElement,       [](Row r) { return r.Line().ClassBinder(); }},
};
constexpr Column kEntityCells[] = {
    {EntityColumn::kCompany,      kFieldComboText,     &BindCompany},
    {EntityColumn::kAccount,      kFieldElement,       &BindCompanyAccount},
    {EntityColumn::kAmount,       kFieldAmount,        [](Row r) { return r.Line().AmountBinder(); }},
    {EntityColumn::kMemo,         kFieldLongText,      [](Row r) { return r.Line().MemoBinder(); }},
    {EntityColumn::kClass,        kFieldElement,       [](Row r) { return r.Line().ClassBinder(); }},
};
// clang-format on

// All other columns are fields that the company defined: these have their place for an id, and no `bind`.
Column Find(std::span<const Column> columns, int16_t id, int16_t firstCustomField) {
    const auto found = std::ranges::find(columns, id, &Column::id);
    // If the first custom field were 40, column 42 would get the id 2.
    return found != columns.end() ? *found : Column{int16_t(id - firstCustomField), kFieldCustom, nullptr};
}

}  // namespace

Column CPurchaseExpenseTableData::Describe(int16_t column) const {
    return Find(kExpenseCells, column, ExpenseColumn::kFirstCustomField);
}
void CPurchaseExpenseTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    // A null, from here or from the look-up, makes Bind fall back on the dummy.
    Bind(transaction ? transaction->GetAccntOnlyTarget(int32_t(row)) : nullptr);
}

Column CPurchaseItemTableData::Describe(int16_t column) const {
    return Find(kItemCells, column, ItemColumn::kFirstCustomField);
}
void CPurchaseItemTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    Bind(transaction ? transaction->GetItemTarget(int32_t(row)) : nullptr);
}

// The base class takes over the reference of the new target and releases it in its destructor. It
// has to be a CPayrollLiabilityTarget, because BindPayItem casts whatever line is bound to that
// type.
CPayrollLiabilityTableData::CPayrollLiabilityTableData()
    : CPurchaseTableData(new CPayrollLiabilityTarget(nullptr, nullptr)) {}
Column CPayrollLiabilityTableData::Describe(int16_t column) const {
    return Find(kLiabilityCells, column, 0);
}
void CPayrollLiabilityTableData::AllocateBinders(const CTransaction* check, int64_t row) {
    // The cast is unchecked, so this table may only be given a liability check.
    Bind(check ? static_cast<const CLiabilityCheck*>(check)->GetPayrollLiabilityTarget(int32_t(row))
               : nullptr);
}

// --- Intercompany lines ---

const CAccnt& CPurchaseMultiEntityTableData::GetAccount() const {
    return Line().GetAccnt();
}
const Util::TString& CPurchaseMultiEntityTableData::GetEntity() const {
    return EntityLine().GetEntity();
}

Column CPurchaseMultiEntityTableData::Describe(int16_t column) const {
    return Find(kEntityCells, column, 0);
}
void CPurchaseMultiEntityTableData::AllocateBinders(const CTransaction* transaction, int64_t row) {
    Bind(transaction ? transaction->GetMETarget(int32_t(row)) : nullptr);
}

HRESULT CPurchaseMultiEntityTableData::SetAccount(const CAccnt& account, CBFunctor0 except) {
    constexpr int32_t kAccountNotAllowed = 3000;
    // Clearing the account is always allowed, and a line without a company takes any account. With
    // a company the type must be enabled, and undeposited funds are refused whatever their type.
    const bool isAllowed = account.IsNotValid() || GetEntity().IsEmpty() ||
                           (MultiEntityDriver::IsAccountTypeEnabledForME(account.GetType()) &&
                            !account.IsSpecial(KxEnumerations::kSpecialUndepositedFunds));
    if (isAllowed) return Line().SetAccnt(account, except);
    TellAboutIntercompany(kAccountNotAllowed);
    return kErrTold;
}

HRESULT CPurchaseMultiEntityTableData::SetEntity(const Util::TString& text, CBFunctor0 except) {
    const auto relation = MultiEntityComboBox::FindRelation(text);
    // Text that fits no relation is refused before the line changes. Empty text is let through to
    // clear the company, and returns below before the id and the account are reached.
    if (!relation && !text.IsEmpty()) return kErrLineNeedsCompany;
    CPurchaseMETarget& line = EntityLine();
    const HRESULT result = line.SetEntity(text, except);
    if (FAILED(result) || !relation) return result;
    line.SetEntityId(relation->entityId);
    // The account of the relation goes straight to the line, past the check in SetAccount. If the
    // line refuses it, the company and its id are already set and the error is returned.
    return line.SetAccnt(CAccnt(relation->accountRecNum));
}
