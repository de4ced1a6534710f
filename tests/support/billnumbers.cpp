// What the windows of purchases and sales do about the serial and lot numbers of their lines.

#include <string>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "tests/support/billform.h"

namespace {

// Four kinds bring goods in; every other one counts as outgoing, a credit memo included, unlike in
// TakesOut.
bool TakesFromStock(TViewType view) {
    return view != TVIEW_BILL && view != TVIEW_ITEMRECEIPT && view != TVIEW_CHECK && view != TVIEW_CCARD;
}

}  // namespace

// Returns false to hold the user in the row. Expenses, rows not left by the user and items without
// stock pass at once.
bool BillForm::OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) {
    CItemTarget* line = IsItems(table) ? GetBill()->GetItemTarget(int32_t(info->row)) : nullptr;
    if (!info->interactive || !line || !line->GetItem().IsInventoryOrAssembly()) return true;
    if (ShouldDoSerialLotNumberValidationForLineItem(line)) {
        m_chosen = kNothingChosen;
        // Targets are counted one further than rows here: row 0 is target 1.
        TargType* stored = GetBill()->GetTEditHandle()->oldT->GetTarget(int32_t(info->row) + 1);
        // The check by direction runs only if the general one has passed.
        const bool passes =
            GeneralSerialOrLotNumberValidation(line, 1, nullptr, &m_chosen) &&
            (TakesFromStock(GetView()) ? OutgoingSerialOrLotNumberValidation(line, stored, 1, nullptr)
                                       : IncomingSerialOrLotNumberValidation(line, stored, 1, nullptr));
        // Cleared whether or not the number passed.
        line->SetSerialOrLotNumberFieldsDirty(false);
        const bool mustPass = m_chosen || IsSerialLotMandatoryCheckApplicable(line->GetItem(), GetBill());
        if (!passes && mustPass) return false;  // else a warning was enough
    }
    // An unchanged date passes without being checked, and a bad one holds the row only where the
    // check is mandatory.
    return !line->IsExpDateFieldsDirty() || GeneralExpDateValidation(line, 1, nullptr) ||
           !IsExpDateMandatoryCheckApplicable(line->GetItem(), GetBill());
}

void BillForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CTransactionForm::OnTableDataChanged(table, row, column);
    CItemTarget* line = IsItems(table) ? GetBill()->GetItemTarget(int32_t(row)) : nullptr;
    if (!line || line->GetSerialNumber().IsEmpty()) return;
    if (column == kExpirationDate) HandleExpDateUpdateError(line, row);
    if (column != kSerialNumbers) return;
    // With lots, the number brings its known expiration date into the line. Otherwise an outgoing
    // line is handed on to be split by its serial numbers.
    if (PrefGetPrefHandle()->GetLotNumberTracking()) {
        line->SetExpirationDate(SerialNumberQueries::GetExpirationDateGivenItemNumberSerialNumber(
            std::to_string(line->GetItem().GetRecNum()).c_str(), line->GetSerialNumber()));
    } else if (TakesFromStock(GetView())) {
        SplitLineForSnByExp(table, int32_t(row));
    }
}
