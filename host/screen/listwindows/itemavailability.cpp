/*
 * Shows how much of an item is on hand at a date, in all and by site, and ties that window to a
 * button in a quantity cell. TurnOnOffQtyWAvlBtn keeps a question for the cell in a shared map; a
 * click looks it up there and opens the window. The window gathers its rows once, while it is
 * built, and then only shows them.
 */
#include "host/screen/listwindows/itemavailability.h"

#include <map>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

// Record numbers and not records: the window reads the item, unit and site anew when it opens.
struct Question {
    int32_t item = 0, unit = 0, site = 0;
    DateType32 date;
};

class AvailabilityWindow : SmallWindow<AvailabilityWindow> {
    friend class SmallWindow<AvailabilityWindow>;

  public:
    explicit AvailabilityWindow(const Question& asked) {
        const CItem item(asked.item);
        const CUnit unit(asked.unit);
        m_title = item.GetQualifiedName();
        if (unit.IsValid()) m_title = m_title + " (" + unit.GetAbbv() + ")";
        // This row stands even if the quantity is zero or only one site is in use.
        Add("All sites", StockOn(asked.item, asked.date).quantity, unit);
        if (!StockPrefs().GetMultiSite()) return;
        for (int32_t site : GetSiteListPtr()->Order()) {
            const BalType quantity = CItemSite(asked.item, CSite(site), asked.date).GetQtyOnHand();
            // Sites with nothing on hand are left out, except the one that was asked about: there
            // the zero is the answer.
            if (site == asked.site || !IsZero(quantity)) Add(CSite(site).GetQualifiedName(), quantity, unit);
        }
    }
    void Show() {
        constexpr int16_t kLayout = 5210, kItem = 1, kTable = 2;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kItem, kFieldTextShown, &m_title}, {kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }

  private:
    struct Row {
        Util::TString site;
        BalType quantity = refBalEmptyQty();
    };

    void Add(const Util::TString& site, const BalType& quantity, const CUnit& unit) {
        // Quantities come in the base unit: 24 pieces are shown as 2 if the unit is a dozen.
        m_rows.push_back({site, ConvertQtyFromBaseUnitToRelatedUnit(quantity, unit)});
    }

    int64_t Answer(FormWinTag*, FormEventType, int16_t) { return 0; }

    static std::vector<TableField> Columns() {
        return {{kFieldTextShown, &CellAt<&Row::site>}, {kFieldQuantityShown, &CellAt<&Row::quantity>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    // True locks the cells, against what the name of the message suggests; AnswerRows likewise
    // answers it with the negated FormWinIsEditable.
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t) {
        return message == kTableIsEditable;  // nothing is typed here
    }

    Util::TString m_title;
    std::vector<Row> m_rows;
};

// What the button of a cell asks about, as its current row is.
std::map<FormObjTag*, Question>& Questions() {
    // Allocated and never deleted, so the order in which statics are destroyed at the end of the
    // program can't take it from a late caller.
    static auto* questions = new std::map<FormObjTag*, Question>;
    return *questions;
}
void Ask(FormObjTag* cell) {
    // The question is entered before the button is made, so it is found here; for an unknown cell
    // the brackets would add an empty one.
    const Question& asked = Questions()[cell];
    ItemAvailability::ExecuteAvailabilityCommand(asked.item, asked.unit, asked.site, asked.date);
}

}  // namespace

void ItemAvailability::TurnOnOffQtyWAvlBtn(FormObjTag* cell, const CItem& item, const CUnit& unit,
                                           DateType32 date, const CSite& site) {
    if (!cell) return;
    if (!item.IsInventoryOrAssembly()) {
        // The question goes with the button, or the map would keep one for a cell that can't ask.
        Questions().erase(cell);
        DestroyFieldButton(cell, 1);
        return;
    }
    Questions()[cell] = {item.GetRecNum(), unit.GetRecNum(), site.GetRecNum(), date};
    CreateFieldButton(cell, &Ask, 0, nullptr);
}

void ItemAvailability::ExecuteAvailabilityCommand(int32_t item, int32_t unit, int32_t site, DateType32 date) {
    // The object lives only until this statement ends, and the form holds pointers to it and to
    // its title, so Show mustn't return before the form is closed.
    AvailabilityWindow({item, unit, site, date}).Show();
}
