/*
 * Fills the wizard's review table from the rows of the batch, and afterwards shows how the saving
 * went. The rows belong to the wizard: the page holds a reference and writes the ticks back into
 * them, so the saving sees them without a further step. The summary takes its counts and failures
 * while it is constructed and keeps no reference to the rows, so it can outlive the wizard. It
 * belongs to its window, whose end deletes it.
 */
#include "src/billing/batchreviewpage.h"

#include <ctime>

#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/tablist.h"
#include "src/billing/batchobjects.h"

using namespace BatchObjects;

// --- The review ---

namespace {

constexpr int16_t kTaxColumns[] = {31527, 31528, 31529};

using Row = BatchInvoiceReviewRow;

// The order is that of the table's columns. Each entry ties a kind of field to the member of Row
// that holds its value, so a new column needs a member there and a place here.
std::vector<TableField> Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isSelected>}, {kFieldTextShown, &CellAt<&Row::customer>},
            {kFieldTextShown, &CellAt<&Row::terms>},        {kFieldTextShown, &CellAt<&Row::sendMethod>},
            {kFieldAmountShown, &CellAt<&Row::amount>},     {kFieldTextShown, &CellAt<&Row::taxCode>},
            {kFieldTextShown, &CellAt<&Row::taxRate>},      {kFieldAmountShown, &CellAt<&Row::tax>},
            {kFieldAmountShown, &CellAt<&Row::total>},      {kFieldTextShown, &CellAt<&Row::status>}};
}

void ShowInvoiceDate(FormWinTag* window, DateType32 date) {
    FormWinSetObjTitle(window, kInvoiceDate, Util::TString("Invoice Date: ") + DateToString(date));
}

void HideTaxColumns(FormWinTag* window) {
    for (const int16_t column : kTaxColumns)
        TableHideColumn(FormWinGetObjRefHandle(window, kReviewTable), column, 1);
}

}  // namespace

void BatchInvoiceReviewPage::OnPaneEntered(FormWinTag* window, DateType32 invoiceDate) {
    ShowInvoiceDate(window, invoiceDate);
    if (!PrefGetPrefHandle()->GetSalesTaxEnabled()) HideTaxColumns(window);
}

// What w and l hold depends on the message: w is a row for binding and changing but a buffer for
// freeing, and l is the buffer to fill when binding. So row means something only in the branches
// that use it.
int64_t BatchInvoiceReviewPage::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    const auto row = size_t(w);
    if (message == kTableDescribe) TableSetOffsets(table, Columns());
    // The buffer is made here and deleted under kTableFreeBuffer, so both have to name the same
    // type.
    if (message == kTableNewBuffer) return reinterpret_cast<int64_t>(new Row);
    if (message == kTableFreeBuffer) return delete reinterpret_cast<Row*>(w), 1;
    if (message == kTableBindRow) FillRow(row, *reinterpret_cast<Row*>(l));
    // Only the tick is taken over. The bound matters because with 3 rows a change in row 5 has
    // nowhere to go, and a negative w turns into a huge size_t that fails the test too.
    if (message == kTableCellChanged && row < m_rows.size())
        m_rows[row].figures.isSelected = static_cast<Row*>(table->rowBuffer)->isSelected;
    return message == kTableCount ? int64_t(m_rows.size()) : 0;
}

// The table asks for the empty rows below them too.
void BatchInvoiceReviewPage::FillRow(size_t row, Row& buffer) const {
    // The blank Row also wipes out what the buffer held from the row bound before.
    buffer = row < m_rows.size() ? m_rows[row].figures : Row();
}

// --- The summary ---

namespace {

class BatchInvoiceSummary : CTabList {
  public:
    explicit BatchInvoiceSummary(const std::vector<BatchInvoiceRow>& rows) {
        // A failure is looked at before the tick, and rows that were unticked and did not fail are
        // not counted. The rest go into one counter each, mail before print. Of 10 rows with 2
        // failed and 1 unticked, 7 remain: 3 to be mailed, one of them also to be printed, 2 only
        // to be printed and 2 with neither give 3, 2 and 2.
        for (const auto& [invoice, content, hasFailed] : rows) {
            if (hasFailed) {
                m_failed.push_back({invoice.customer, invoice.status});
            } else if (invoice.isSelected) {
                ++(invoice.isToBeMailed ? m_mailed : invoice.isToBePrinted ? m_printed : m_unmarked);
            }
        }
    }

    // Layout and field are chosen by the same test and have to agree: the list exists only where
    // something failed.
    bool Open() {
        constexpr int16_t kAllCreated = 31557, kSomeFailed = 31591;
        const FieldEntry field = m_failed.empty() ? FieldEntry(kAboutInvoices, FieldEntry::Html(nullptr))
                                                  : FieldEntry(kList, kFieldList, nullptr);
        return FormWinCreate(GetTabrixInstance(), m_failed.empty() ? kAllCreated : kSomeFailed,
                             &BatchInvoiceSummaryProc, this, nullptr, nullptr, 0, nullptr,
                             {field}) != nullptr;
    }

  private:
    enum : int16_t { kPrint = 31559, kEmail = 31560, kFailed = 31587, kList = 31589, kAboutInvoices = 31600 };
    enum : int16_t { kPrinted = 31603, kMailed = 31604, kUnmarked = 31605 };

    static int64_t BatchInvoiceSummaryProc(FormWinTag* window, FormEventType event, FormObjTag*,
                                           int16_t object, int64_t d1, int64_t d2) {
        auto* self = static_cast<BatchInvoiceSummary*>(FormWinGetRefCon(window));
        if (event == kFormCreate) self->ShowCounts(window);
        // Printing is offered first when there is something to print, otherwise closing.
        if (event == kFormFirstObj) return self->m_printed ? kPrint : kObjClose;
        if (event == kFormObjClick && object == kPrint) ExecuteCommand("kxw:print_invoices");
        if (event == kFormObjClick && object == kEmail) ExecuteCommand("kxw:batch_send_forms");
        // Has to return at once, as the line below would still use the deleted object.
        if (event == kFormDestroy) return delete self, 0;
        return object == kList ? self->FormMsgHandler(event, d1, d2) : 0;
    }

    void ShowCounts(FormWinTag* window) {
        const std::pair<int16_t, size_t> counts[] = {
            {kPrinted, m_printed}, {kMailed, m_mailed}, {kUnmarked, m_unmarked}, {kFailed, m_failed.size()}};
        for (const auto& [object, count] : counts)
            FormWinSetObjTitle(window, object, std::to_string(count).c_str());
        if (m_failed.empty()) return;
        // The number of rows is set before the list is tied to its field, so that it is known when
        // the list asks for texts.
        SetRowCount(int32_t(m_failed.size()));
        SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), kList);
    }

    // Column 0 is the customer and column 1 the status, in the order in which the constructor
    // stored them.
    Util::TString GetColText(int32_t row, int32_t column) const override {
        return m_failed[size_t(row)][size_t(column)];
    }

    size_t m_printed = 0, m_mailed = 0, m_unmarked = 0;
    std::vector<std::array<Util::TString, 2>> m_failed;  // for whom, and why
};

}  // namespace

void ShowBatchInvoiceSummary(const std::vector<BatchInvoiceRow>& rows) {
    // If the window can't be opened, the pointer still owns the summary and deletes it here.
    auto summary = std::make_unique<BatchInvoiceSummary>(rows);
    if (summary->Open()) summary.release();  // it goes with its window
}

void StoreTimeStampOfBatchInvoicesUsed() {
    const std::time_t now = std::time(nullptr);
    std::tm local;
    // sizeof counts the closing null of the literal, so the 14 digits get the 15 bytes that
    // strftime needs.
    char stamp[sizeof "YYYYMMDDhhmmss"];
    // Either call can fail, and strftime says so with 0. A failure is logged and goes no further,
    // since the invoices are already saved.
    if (!localtime_r(&now, &local) || !std::strftime(stamp, sizeof stamp, "%Y%m%d%H%M%S", &local)) {
        KX_LOG(4, 5)
        ("DTMInStrumentation::StoreTimeStampOfBatchInvoicesUsed - Error while updating the date of batch "
         "invoices used in preference DB");
    } else if (DBPreferences::SetCompanyDBPreference("LAST_TIMESTAMP_BATCHINVOICES", stamp).Failed()) {
        KX_LOG(4, 5)
        ("DTMInStrumentation::StoreTimeStampOfBatchInvoicesUsed : Unable to write in preference DB");
    }
}
