/*
 * Ties a list of units to the line whose row is entered, fills it with the units that are not
 * hidden, and hands a choice back to that line. The combo holds a reference to the line until
 * ClearTarget, which the next setup and the destructor both call.
 */
#include "host/documents/postingmodel/unitcombobox.h"

#include <utility>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/screenengine/linetable.h"

UOMTxnComboBox::~UOMTxnComboBox() {
    ClearTarget();
    // The cell may have got another combo since, whose pointer has to stay.
    if (m_cell && m_cell->combo == this) m_cell->combo = nullptr;
}

void UOMTxnComboBox::ClearTarget() {
    if (CItemTarget* line = std::exchange(m_line, nullptr)) line->Release();
    Clear();
}

void UOMTxnComboBox::SetupTxnUnitCombo(FormObjTag* cell, CItemTarget* line) {
    constexpr int32_t kSeveralUnits = 2;
    ClearTarget();
    if (!cell || !line) return;
    m_cell = cell;
    cell->combo = this;
    m_line = line;
    line->AddRef();
    if (StockPrefs().GetUoMFeature() != kSeveralUnits) return;
    for (const CUnit& unit : line->GetItem().GetUnitSet().GetUnits()) {
        if (!unit.GetIsHidden()) AddItem(unit.GetRecNum(), unit.GetAbbv());
    }
}

bool UOMQtyComboBox::OnSelListElementChosen(int32_t index, FormObjTag* cell) {
    constexpr uint64_t kAllColumns = ~uint64_t{0};
    // A refused unit leaves the row undrawn and the visitor untold.
    if (!m_line || FAILED(m_line->SetUnit(CUnit(GetNthItemID(index))))) return true;
    TableRedrawFields(cell->table, kAllColumns, cell->table->currentRow, 1);
    if (ComboBoxVisitor* visitor = GetVisitor()) visitor->OnSelListElementChosen(this);
    return true;
}
