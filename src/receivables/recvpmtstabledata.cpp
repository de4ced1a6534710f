/*
 * Supplies the table of open charges with binders, field descriptions and sort orders, one of each
 * for every column. AllocateBinders points the shared m_row at one row of the list, and the
 * binders made once in the constructor then read that row through Get. The paid mark and the
 * payment can also be written, and the row itself validates and stores them. The constructor's
 * slots and the tables in Describe and OrderBy are all indexed by Column, so they must keep the
 * order of that enum.
 */
#include "src/receivables/recvpmtstabledata.h"

#include "host/books/postingkernel/documentorder.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

using Row = CInvoiceTxItem;

// A row for which IsOfAnother holds shows the qualified name. Otherwise a name appears just where
// it is a job, so a plain customer leaves the cell empty.
Util::TString JobOf(const Row& row) {
    if (row.IsOfAnother()) return row.job.GetQualifiedName();
    return row.job.IsValid() && row.job.IsJob() ? row.job.GetName() : "";
}
Util::TString NumberOf(const Row& row) {
    return row.docNum;
}
Util::TString TypeOf(const Row& row) {
    return row.recNum ? HostText(kTextsViewNames, row.txnType) : Util::TString();
}
// Rows without a record number show the empty amount here and a blank type in TypeOf.
BalType DueOf(const Row& row) {
    return row.recNum ? row.GetDueBeforeDiscount() : refBalEmptyDollar();
}

template <auto key>
bool IsBefore(const Row& a, const Row& b) {
    return std::invoke(key, a) < std::invoke(key, b);
}
// Both sides are folded, so "smith" and "Smith" sort as equal.
template <auto text>
bool ReadsBefore(const Row& a, const Row& b) {
    return Util::FoldCase(std::invoke(text, a).c_str()) < Util::FoldCase(std::invoke(text, b).c_str());
}
// Sorting by number uses this derived key, while the cell shows docNum as it is.
std::string NumberOrder(const Row& row) {
    return DocumentOrder(row.docNum);
}

}  // namespace

CReceivePaymentsTableData::CReceivePaymentsTableData(CInvoiceTxList& list)
    : m_list(list),
      m_slots{MakeBinder<uint8_t>(this, &CReceivePaymentsTableData::Get<&Row::applied>,
                                  &CReceivePaymentsTableData::SetSelected,
                                  &CReceivePaymentsTableData::ValidateSelected),
              Shown<DateType32, &Row::date>(),
              Shown<Util::TString, &JobOf>(),
              Shown<Util::TString, &NumberOf>(),
              Shown<BalType, &Row::originalAmount>(),
              Shown<DateType32, &Row::GetDiscountDate>(),
              Shown<BalType, &DueOf>(),
              Shown<BalType, &Row::discount>(),
              Shown<BalType, &Row::creditsApplied>(),
              MakeBinder<BalType>(this, &CReceivePaymentsTableData::Get<&Row::payment>,
                                  &CReceivePaymentsTableData::SetPayment,
                                  &CReceivePaymentsTableData::ValidatePayment),
              Shown<Util::TString, &TypeOf>(),
              Shown<Util::TString, &Row::memo>()},
      m_binders(std::begin(m_slots), std::end(m_slots)) {}

void CReceivePaymentsTableData::AllocateBinders(const CTransaction*, int64_t row) {
    m_row = m_list.HoldRow(int32_t(row));
    // The binders dereference m_row unchecked, so a row number that yields nothing gets a blank
    // row instead of null.
    if (!m_row) m_row = std::make_shared<Row>();
}

std::vector<TableField> CReceivePaymentsTableData::Describe(const std::vector<Column>& columns) {
    static const TableField kAll[kColumns] = {
        {kFieldCheckColumn, &SlotOf<kPaid>},     {kFieldDateShown, &SlotOf<kDate>},
        {kFieldTextShown, &SlotOf<kJob>},        {kFieldTextShown, &SlotOf<kNumber>},
        {kFieldAmountShown, &SlotOf<kOriginal>}, {kFieldDateShown, &SlotOf<kDiscountDate>},
        {kFieldAmountShown, &SlotOf<kDue>},      {kFieldAmountShown, &SlotOf<kDiscount>},
        {kFieldAmountShown, &SlotOf<kCredits>},  {kFieldAmount, &SlotOf<kPayment>},
        {kFieldTextShown, &SlotOf<kType>},       {kFieldTextShown, &SlotOf<kMemo>}};
    std::vector<TableField> fields;
    for (Column column : columns) fields.push_back(kAll[column]);
    return fields;
}

CInvoiceTxList::Order CReceivePaymentsTableData::OrderBy(Column column, bool isAscending) {
    constexpr bool (*kOrders[kColumns])(const Row&, const Row&) = {
        &IsBefore<&Row::applied>, &IsBefore<&Row::date>,           &ReadsBefore<&JobOf>,
        &IsBefore<&NumberOrder>,  &IsBefore<&Row::originalAmount>, &IsBefore<&Row::GetDiscountDate>,
        &IsBefore<&DueOf>,        &IsBefore<&Row::discount>,       &IsBefore<&Row::creditsApplied>,
        &IsBefore<&Row::payment>, &ReadsBefore<&TypeOf>,           &ReadsBefore<&Row::memo>};
    // Descending swaps the arguments instead of negating the result: of two equal rows neither may
    // come before the other, as a sort requires.
    return [isBefore = kOrders[column], isAscending](const Row& a, const Row& b) {
        return isAscending ? isBefore(a, b) : isBefore(b, a);
    };
}
