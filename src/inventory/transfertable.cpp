// The lines of the transfer window.

#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactiontabledata.h"
#include "src/inventory/invtransfer.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

// The row buffer: a binder a column, to the line of the row or to a blank one.
class CInventoryTransferForm::CInventoryTransferTableData : public CTransactionTableData {
  public:
    // Binds to the blank line at once, so that the cells have something to read before a row is
    // loaded. That line isn't counted or released here and must outlive the buffer.
    explicit CInventoryTransferTableData(Line* blank) : m_blank(blank) {
        CInventoryTransferTableData::AllocateBinders(nullptr, -1);
    }
    ~CInventoryTransferTableData() override { CInventoryTransferTableData::DeleteCurrentBinders(); }

    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        // The old binders go before the new line is taken, as this runs again on the same buffer
        // for each row loaded.
        DeleteCurrentBinders();
        m_line = transaction ? static_cast<const CInventoryTransfer*>(transaction)->GetLine(int32_t(row))
                             : nullptr;
        // Holds the line while binders point into it, even if the transaction lets go of it
        // meanwhile. DeleteCurrentBinders gives it back.
        if (m_line) m_line->AddRef();
        Line& line = m_line ? *m_line : *m_blank;
        // Field picks a binder by its column number, so this order must be that of the Column
        // values.
        m_binders = {line.ItemBinder(),          line.MemoBinder(),         line.QtyAvailAtSourceSiteBinder(),
                     line.QuantityBinder(),      line.UnitBinder(),         line.FromRSBSiteBinder(),
                     line.RSBSiteBinder(),       line.SerialNumberBinder(), line.ClassBinder(),
                     line.ExpirationDateBinder()};
    }
    void DeleteCurrentBinders() override {
        // Each pointer is cleared as it is deleted, so a second call does nothing. The first call,
        // from the constructor, finds only nulls. The line is released after its binders are gone.
        for (FOBinderVoidStar*& binder : m_binders) delete std::exchange(binder, nullptr);
        if (Line* line = std::exchange(m_line, nullptr)) line->Release();
    }

    template <Column column>
    static TableField Field(int16_t kind, FieldEntry::Extra extra = {}) {
        // The slot takes a plain function, which can't carry a captured column; so the column is a
        // template argument, and each one gets a function of its own.
        const CellSlot slot(+[](void* buffer) {
            return static_cast<CInventoryTransferTableData*>(buffer)->m_binders[column];
        });
        return TableField(kind, slot, extra);
    }

  private:
    Line* const m_blank;
    Line* m_line = nullptr;
    std::array<FOBinderVoidStar*, kColumns> m_binders{};
};

void* CInventoryTransferForm::OnTableAllocStringBuffer(TevraTableTag*) {
    return new CInventoryTransferTableData(m_blankLine);
}
void CInventoryTransferForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<CInventoryTransferTableData*>(buffer);
}

bool CInventoryTransferForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    using Cells = CInventoryTransferTableData;
    // Listed in another order than the binders, with the class behind the expiry date. That does
    // no harm, as each entry names its column. A result of 0 means success.
    return TableSetOffsets(
               table,
               {Cells::Field<kColItem>(kFieldElementAdd), Cells::Field<kColDescription>(kFieldTextShown),
                Cells::Field<kColFromBin>(kFieldElementAdd), Cells::Field<kColOnHand>(kFieldQuantityShown),
                Cells::Field<kColQuantity>(kFieldQuantityUnit, m_unitQuantities.get()),
                Cells::Field<kColUnit>(kFieldTextShown), Cells::Field<kColToBin>(kFieldElementAdd),
                Cells::Field<kColNumbers>(kFieldComboText, m_numbers.get()),
                Cells::Field<kColExpiry>(kFieldDate), Cells::Field<kColClass>(kFieldElement)}) == 0;
}

// --- Rows ---

bool CInventoryTransferForm::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!OnIsEditable()) return false;
    // Each line goes in at the same row. If one fails, the ones inserted before it stay.
    while (count-- > 0) {
        if (FAILED(Transfer().InsertTargetAt(int32_t(row)))) return false;
    }
    return true;
}

bool CInventoryTransferForm::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t) {
    // A row without a line can go even when the form isn't editable, since nothing in the
    // transaction changes.
    return !Transfer().GetLine(int32_t(row)) ||
           (OnIsEditable() && SUCCEEDED(Transfer().DeleteTargetsAt(int32_t(row), 1)));
}

// Sets up the cells for the line of the row. It also runs after each change of a cell, since a new
// item or bin changes what the others may offer.
void CInventoryTransferForm::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    Line* line = Transfer().GetLine(int32_t(row));
    const CItem item = line ? line->GetItem() : CItem();
    const bool hasFrom = item.IsValid() && Transfer().GetTransferFromSite().IsValid(),
               hasTo = item.IsValid() && Transfer().GetTransferToSite().IsValid();
    // Numbers can be entered only when both sites are known and the item itself is tracked; each
    // bin needs only its own site.
    EnableColumn(table, kColNumbers, hasFrom && hasTo && NumberPrefs().GetSerialNumberTracking(item));
    EnableColumn(table, kColFromBin, hasFrom);
    EnableColumn(table, kColToBin, hasTo);
    // Without a line the item is empty, so the three columns above have just been switched off.
    if (!line) return;
    m_numbers->PopulateDropdown(line);
    FormObjTag* quantity = TableGetObjHandle(table, kColQuantity);
    m_unitQuantities->SetupTxnUnitCombo(quantity, line);
    ItemAvailability::TurnOnOffQtyWAvlBtn(quantity, item, line->GetUnit(), Transfer().GetDate(),
                                          line->GetSite());
    // Renews the bins on offer but leaves those of the line as they are.
    SetRSBDropDown(*line, kFillNone);
}

// --- CInventoryTransferTableData ---

void CInventoryTransferForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CTransactionForm::OnTableDataChanged(table, row, column);
    Line* line = Transfer().GetLine(int32_t(row));
    if (!line) return;
    if (column == kColItem) OnItemChanged(*line);
    // How much is on hand depends on the bin, so a newly chosen one proposes its quantity afresh.
    if (column == kColFromBin && line->GetFromRSBSite().IsValid()) Prefill(*line);
    if (column == kColNumbers && DoAdjustmentsHaveDates()) TakeUpExpiry(*line);
    // The cell is addressed by where the column stands in the table, which needn't be its number.
    TableRefreshCell(table, row, TableGetColumnPosition(table, kColOnHand));
    OnTableActivateRow(table, row);
}

void CInventoryTransferForm::OnItemChanged(Line& line) {
    constexpr int32_t kItemTwice = 2605;
    if (line.GetItem().IsNotValid()) {
        // A quantity without an item would be left over from the one just removed.
        line.SetQuantity(refBalEmptyQty());
        return;
    }
    Propose(line);
    // With lots the same item may well stand on several lines, one for each lot, so there is no
    // warning.
    if (NumberPrefs().GetLotNumberTracking()) return;
    for (int32_t row = 0; const Line* other = Transfer().GetLine(row); ++row) {
        // Lines are told apart by address, so the line doesn't find itself. The first other one
        // ends the search, and there is one warning however often the item occurs.
        if (other != &line && other->GetItem() == line.GetItem())
            return KXWarnMsgO3(0, KX_HERE, kItemTwice, false, line.GetItem().GetName());
    }
}

void CInventoryTransferForm::Propose(Line& line) {
    // With bins in use the quantity waits until the line has a bin to take from;
    // OnTableDataChanged then fills it in.
    if (!StockPrefs().GetRSB() || line.GetFromRSBSite().IsValid()) Prefill(line);
}

void CInventoryTransferForm::TakeUpExpiry(Line& line) {
    const int32_t item = line.GetItem().GetRecNum();
    // A lot gives the line one number and so one date. Serial numbers can be several on a line,
    // each with its own date, which is kept by item and number in the transaction instead.
    if (NumberPrefs().GetLotNumberTracking()) {
        line.SetExpirationDate(GetExpirationDateOf(item, line.GetSerialNumber()));
        return;
    }
    for (const Util::TString& number : SplitNumbers(line.GetSerialNumber()))
        (*Transfer().GetSNExpDateMap(item))[number] = GetExpirationDateOf(item, number);
}

void CInventoryTransferForm::Prefill(Line& line) const {
    if (m_prefills) line.SetUOMQuantity(line.GetQtyAvailAtSourceSite());
}

void CInventoryTransferForm::SetRSBDropDown(Line& line, AutoPopulateType fills) {
    if (!StockPrefs().GetRSB()) return;
    // Narrows the cell to the bins of the site, then to those that hold the item, and answers the
    // bin that would be chosen automatically. What leaves is chosen as for a sale and what arrives
    // as for a purchase.
    auto offer = [&](Column column, const CSite& site) {
        FormObjTag* cell = TableGetObjHandle(Table(), column);
        OfferBinsOf(cell, site);
        BinMap bins = OfferBinsHolding(cell, line.GetItem(), site, line.GetSerialNumber());
        const auto choose = column == kColFromBin ? &SerialNumberQueries::GetAutoFillRecNumForSales
                                                  : &SerialNumberQueries::GetAutoFillRecNumForPurchase;
        return CSite(choose(line.GetItem().GetRecNum(), site.GetRecNum(), bins));
    };
    // Both cells are renewed whatever is to be filled; the argument decides only whether a choice
    // is also written to the line.
    const CSite from = offer(kColFromBin, Transfer().GetTransferFromSite());
    const CSite to = offer(kColToBin, Transfer().GetTransferToSite());
    if (fills == kFillFrom) line.SetFromRSBSite(from);
    // Comes after the bin is set, as the quantity proposed is what lies there.
    if (fills == kFillFrom && from.IsValid()) Prefill(line);
    if (fills == kFillTo) line.SetRSBSite(to);
}

void CInventoryTransferForm::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    if (FAILED(code)) TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
}

bool CInventoryTransferForm::OnTableValidateRow(TevraTableTag*, PopValidateRowInfo* info, int32_t) {
    Line* line = Transfer().GetLine(int32_t(info->row));
    // A row without a line, or one whose numbers need no check, passes at once.
    if (!line || !ShouldDoSerialLotNumberValidationForLineItem(line) ||
        !NumberPrefs().GetSerialNumberInvAdjust() ||
        !NumberPrefs().GetSerialNumberTracking(line->GetItem()) || !line->GetItem().IsInventoryOrAssembly())
        return true;
    // Passes without a check and without clearing the mark below, so the numbers still count as
    // changed.
    if (!info->interactive) return true;
    const bool passes = PassesUnlessTold([&] {
        // Kept in a variable so that the second check runs even if this one fails.
        const bool areCounted = GeneralSerialOrLotNumberValidation(line, 1, nullptr, nullptr);
        // The stored line lets the check compare with what was saved before; for a new transfer it
        // is null.
        return OutgoingSerialOrLotNumberValidation(line, StoredLineOfRow(Transfer(), info->row), 1,
                                                   nullptr) &&
               areCounted;
    });
    // Cleared whether the row passes or not.
    line->SetSerialOrLotNumberFieldsDirty(false);
    return passes;
}

int16_t CInventoryTransferForm::OnTableGetSelectionListWidth(TevraTableTag*, int64_t, int16_t column) {
    // Other columns answer 0 and get no width from here.
    return column == kColNumbers ? WidthOfNumberList(DoAdjustmentsHaveDates()) : 0;
}
void CInventoryTransferForm::OnTableGetSelectionListTabStops(TevraTableTag*, int64_t, int16_t column,
                                                             int16_t* stops) {
    if (column == kColNumbers) PutTabStopsOfNumberList(stops);
}
