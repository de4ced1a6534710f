/*
 * Turns the ordinary invoice form into the pane where the pattern of a batch is filled in. The
 * controls are bound to the pattern itself, and the chosen template decides which columns the line
 * table shows. Items that bring tax along in a group are refused as they are entered, and lines
 * that need a serial or lot number are found by a separate check.
 */
#include "src/billing/batchinvoiceui.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "src/billing/batchobjects.h"

using namespace KxEnumerations;
namespace Batch = BatchObjects;

namespace {

constexpr int16_t kItemColumn = 1;

// An item that is not a group ends the loop at once with false. Only direct members are examined,
// so a group inside a group is taken to hold tax without being opened.
bool HoldsTax(const CItem& item) {
    for (int32_t n = 0; item.GetType() == kItemGroup && n < item.GetSubCount(); ++n) {
        const ItemTypeType type = item.GetSubItem(n).GetType();
        if (type == kItemSalesTax || type == kItemSalesTaxGroup || type == kItemGroup) return true;
    }
    return false;
}

int64_t BatchInvoiceItemTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    const auto* typed = message == kTableValidateCell ? reinterpret_cast<const PopValidateInfo*>(w) : nullptr;
    // Only for this message and column is l read as an item, so the conditions must keep their
    // order. Returning 1 keeps the message from StyleUITableProc; when messages are not allowed,
    // the item is refused without a word.
    if (typed && typed->column == kItemColumn && HoldsTax(*reinterpret_cast<const CItem*>(l))) {
        if (typed->mayShowMessages) new DelayedWarnMsg(Batch::Text(Batch::kTaxInGroup));
        return 1;
    }
    return StyleUITableProc(table, message, w, l);
}

}  // namespace

// The caller's pattern is changed here: it loses any sales tax item it had.
CBatchInvoiceUI::CBatchInvoiceUI(CInvoice* pattern) : CInvoiceUI(pattern) {
    pattern->SetTxnSalesTaxItem(CItem());
    pattern->AdviseTargetFieldChange(
        LineFunctor(static_cast<CStyleUI*>(this), &CStyleUI::TargetFieldChanged));
}

std::vector<FieldEntry> CBatchInvoiceUI::Fields() {
    constexpr int32_t kInvoiceTemplates = 1;
    return {{Batch::kItemStep, FieldEntry::Html(nullptr)},
            {Batch::kDate, kFieldDate, Invoice().DateBinder()},
            {Batch::kTemplate, kFieldElement, Invoice().CustomStyleBinder(), kInvoiceTemplates},
            {Batch::kAccount, kFieldElement, Invoice().AccountBinder(), kAccntReceivable + 1},
            {Batch::kLines, FieldEntry::Table(0, &BatchInvoiceItemTableProc, &StyleUITblFooterProc)},
            {Batch::kAboutTerms, FieldEntry::Html(nullptr)}};
}

int32_t CBatchInvoiceUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    constexpr int16_t kMessage = 1, kTotal = 15;
    return TableInitFooter(table, this, footer,
                           {{kMessage, kFieldMessage, Invoice().CustomerMsgBinder()},
                            {kTotal, kFieldAmountShown, Invoice().AmountBinder()}});
}

void CBatchInvoiceUI::OnPaneEntered() {
    constexpr int32_t kNoSerialNumbers = 2424, kNoLots = 2425;
    // The exchange yields the old value, so the table is laid out on the first entry only. The
    // account field and the notices below are looked at on each entry.
    if (!std::exchange(m_isLaidOut, true)) {
        AddObjectFormats();
        TableChangeColumnView(GetLineTable(), kItemColumn, kItemsOfBatchInvoices + 1);
        ShowTemplate(kFormCreate);
    }
    FormWinSetObjShown(GetHFormWin(), Batch::kAccount,
                       AccntTypeHasMult(kAccntReceivable, kSpecialReceivables));
    if (NumberPrefs().GetSerialNumberTracking())
        OneTimeMessage(nullptr, kNoSerialNumbers, nullptr,
                       "You can't enter serial numbers on batch invoices.", nullptr);
    if (NumberPrefs().GetLotNumberTracking())
        OneTimeMessage(nullptr, kNoLots, nullptr, "You can't enter lot numbers on batch invoices.", nullptr);
}

void CBatchInvoiceUI::OnDataChanged(int16_t objId) {
    if (objId == Batch::kTemplate) ShowTemplate(kFormRepositioned);
}

// The template chooses the columns; the date is wanted whatever it says.
void CBatchInvoiceUI::ShowTemplate(FormEventType event) {
    // The order matters: all columns are hidden, the template's procedure brings in its own, and
    // the serial or lot column is hidden after that, or a template containing it would show it
    // again. The date is shown late for the same reason.
    TableHideAllColumns(GetLineTable(), 0);
    GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), event, nullptr, 0, 0, 0);
    FormWinShowObj(GetHFormWin(), Batch::kDate);
    HideUnusedColumns();
    TableHideColumn(GetLineTable(), GetSerialOrLotColumnObjID(), 0);
    SetupTaxFields(true);
}

int32_t CBatchInvoiceUI::CountItemLines() const {
    int32_t count = 0;
    // A valid item adds 1, a line without one adds 0: item, plain text, item gives 2.
    for (int32_t row = 0; const CItemTarget* line = Invoice().GetItemTarget(row); ++row)
        count += line->GetItem().IsValid();
    return count;
}

// Stops at the first item that needs a number and names it in a warning, so with several such
// items the user hears of one at a time.
bool CBatchInvoiceUI::DoesWithoutNumbers() const {
    for (int32_t row = 0; const CItemTarget* line = Invoice().GetItemTarget(row); ++row) {
        const CItem& item = line->GetItem();
        if (!IsSerialLotMandatoryCheckApplicable(item, &Invoice())) continue;
        Util::TString text;
        text.FormatParams(Batch::Text(Batch::kNeedsNumber), item.GetName());
        KXWarnMsgO(0, KX_HERE, text);
        return false;
    }
    return true;
}
