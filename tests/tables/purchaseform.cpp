/*
 * Gives tests a form with a table and a footer whose talk with the table they can watch and steer.
 * The table's messages go to HearTable, which logs them and takes the answer from the test's own
 * answers or else from Answer. Answer works on lines, the form's data. Rows reach the table either
 * as a Line copied into the buffer and back, or through binders that read and write the line
 * itself. Tests act as the user through Do, then compare lines, shown texts and the log.
 */
#include "tests/tables/purchaseform.h"

#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/tablefields.h"
#include "tests/support/places.h"

HINSTANCE TestModule() {
    static HINSTANCE module = NewModule("tables", SourcePath("tests/tables/res"));
    return module;
}

namespace {

// owned keeps the binders alive, and binders is the plain view that Binder reads. Bind has to set
// both together.
struct BinderRow {
    std::unique_ptr<FOBinderVoidStar> owned[8];
    FOBinderVoidStar* binders[8] = {};
};
// N is the column's index in Bind's array and in Describe's list, so the two orders must agree.
template <int N>
FOBinderVoidStar* Binder(void* buffer) {
    return static_cast<BinderRow*>(buffer)->binders[N];
}

template <auto Member>
FOBinderVoidStar* BindTo(Line* line) {
    using Value = std::remove_reference_t<decltype(line->*Member)>;
    return MakeBinder<Value>(line, &Line::Get<Member>, &Line::Set<Member>);
}

// Written down with the second word too, where that is a column or a count.
const std::set<PopMsgTag> kWithSecondWord{kTableAddRow,     kTableCellChanged, kTableDeleteRows,
                                          kTableInsertRows, kTableCellRefused, kTableIsEditable,
                                          kTableOpenRow};
// The first word is an address here and changes from run to run, so the log shows empty
// parentheses instead.
const std::set<PopMsgTag> kWithPointerFirst{kTableValidateRow, kTableValidateCell, kTableClearBuffer};
// Asked at every painting, or whenever a row is read.
const std::set<PopMsgTag> kNotWritten{kTableLineOfRow,   kTableCount,         kTableCellFormat,
                                      kTableHiddenCells, kTableHasRowColours, kTableRowColours,
                                      kTableIsMatch,     kTableHasStaticText};

}  // namespace

// The lists and m_buffers must be ready before the window is created, since Describe and the
// requests for a buffer use them. What the table sends by then is dropped from the log.
PurchaseForm::PurchaseForm(Buffers buffers) : statuses(PickListNew()), m_buffers(buffers) {
    units.AddItem(1, "each");
    units.AddItem(2, "box");
    PickListAddItem(statuses, 0, "Open");
    PickListAddItem(statuses, 1, "Received");
    Do([this] {
        window = FormWinCreate(TestModule(), 100, &Procedure, nullptr, nullptr, this, 0, nullptr,
                               {{10, kFieldString, &m_memo},
                                {20, FieldEntry::Table(0, &HearTable, &HearFooter)},
                                {11, kFieldString, &m_number}});
        table = FormWinGetObjRefHandle(window, 20);
    });
    Heard();
}

PurchaseForm::~PurchaseForm() {
    // Closing comes first, while the pick list its columns use still exists and this object can
    // still take back the buffers.
    Do([this] { FormWinAbort(window); });
    PickListDelete(statuses);
}

// Puts the line straight into the form, so the table has to be told to read anew. Quantity 2 and
// price 10 give an amount of 20. The log is emptied, so a test starts with its own steps.
void PurchaseForm::AddLine(const char* item, const char* quantity, const char* price) {
    auto line = std::make_unique<Line>();
    line->item = item;
    line->quantity = String2Qnty(quantity);
    line->price = Qnty2Bal(String2Qnty(price));
    line->amount = BalMultiply(line->quantity, line->price);
    lines.push_back(std::move(line));
    Do([this] { TableReinit(table, 1); });
    Heard();
}

std::string PurchaseForm::Items() const {
    std::string items;
    for (const auto& line : lines) items += (items.empty() ? "" : " ") + std::string(line->item.c_str());
    return items;
}

// --- What a person does ---

void PurchaseForm::Do(const std::function<void()>& action) {
    ScriptThread::Step(action);
}

bool PurchaseForm::Enter(int64_t row, int16_t column) {
    bool isEntered = false;
    // The step is over when Do returns, so the result can be passed out by reference.
    Do([&] { isEntered = Input::EnterCell(table, row, column); });
    return isEntered;
}

bool PurchaseForm::Type(const char* text) {
    bool isTyped = false;
    Do([&] { isTyped = Input::TypeCell(table, text); });
    return isTyped;
}

void PurchaseForm::Tab(bool backward) {
    Do([&] { Input::MoveFocus(window, backward); });
}

std::string PurchaseForm::CellText(int64_t row, int16_t column) {
    std::string text;
    // The table wants a position, which changes when columns move, while tests name a column by
    // its id.
    Do([&] { text = TableGetFieldText(table, row, TableGetColumnPosition(table, column)).c_str(); });
    return text;
}

std::string PurchaseForm::FooterText(int16_t field) {
    for (const auto& object : table->footer->objects) {
        // This is the text on display, so a total that was not refreshed would come back old.
        if (object->id == field) return object->shown.c_str();
    }
    return "";
}

std::string PurchaseForm::Heard() {
    std::string heard = m_heard;
    m_heard.clear();
    return heard;
}

// --- What the form answers ---

int64_t PurchaseForm::Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                                int64_t) {
    auto* form = static_cast<PurchaseForm*>(FormWinGetRefCon(window));
    if (event != kFormHeaderClick) return 0;
    form->headersClicked.push_back(d1);
    return form->sorts;
}

int64_t PurchaseForm::HearTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = static_cast<PurchaseForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    if (!kNotWritten.count(message)) {
        std::string words = kWithPointerFirst.count(message) ? "" : std::to_string(w);
        if (kWithSecondWord.count(message)) words += "," + std::to_string(l);
        form->m_heard += (form->m_heard.empty() ? "" : " ") + std::to_string(message) + "(" + words + ")";
    }
    // Done before the answers are looked up, so a test that answers this message itself still gets
    // a fresh total.
    if (message == kTableCellChanged && table->footer) FormMgrRefreshObj(table->footer, kTotal);
    const auto answer = form->answers.find(message);
    // A test's answer replaces the form's entirely: one for kTableDeleteRows has to erase the line
    // itself if it is to go.
    return answer == form->answers.end() ? form->Answer(table, message, w, l) : answer->second(w, l);
}

int64_t PurchaseForm::Answer(TevraTableTag* asking, PopMsgTag message, int64_t w, int64_t l) {
    switch (message) {
        case kTableNewBuffer:
            return reinterpret_cast<int64_t>(m_buffers == kValues ? static_cast<void*>(new Line)
                                                                  : new BinderRow);
        // The address doesn't tell what it points to, so the buffer is deleted as the type that
        // m_buffers chose when it was made. The choice must stay the same as long as the window
        // lives.
        case kTableFreeBuffer:
            if (m_buffers == kValues) {
                delete reinterpret_cast<Line*>(w);
            } else {
                delete reinterpret_cast<BinderRow*>(w);
            }
            return 1;
        case kTableClearBuffer:
            *reinterpret_cast<Line*>(w) = Line();
            return 1;
        case kTableDescribe:
            Describe(asking);
            return 0;
        case kTableCount:
            return int64_t(lines.size());
        case kTableBindRow:
            Bind(w, reinterpret_cast<void*>(l));
            return 0;
        case kTableStoreRow:
            // Binders have already written into the line, so only a copied row has to be stored.
            if (m_buffers == kValues) *lines[size_t(w)] = *reinterpret_cast<Line*>(l);
            return 0;
        case kTableAddRow:
        case kTableInsertRows:
            // The new lines go in at w, and the old line w ends up at w + l. Two rows inserted at
            // 0 move row 2 to 4.
            for (int64_t n = 0; n < l; ++n) lines.insert(lines.begin() + w, std::make_unique<Line>());
            return 1;
        case kTableDeleteRows:
            lines.erase(lines.begin() + w, lines.begin() + w + l);
            return 1;
        // Zero lets a validation pass and asks for no format, colour or static text.
        default:
            return 0;
    }
}

void PurchaseForm::Bind(int64_t row, void* buffer) {
    const bool hasLine = size_t(row) < lines.size();
    if (m_buffers == kValues) {
        // A row without a line leaves the buffer as it is, so the table has to clear it for the
        // blank row.
        if (hasLine) *static_cast<Line*>(buffer) = *lines[size_t(row)];
        return;
    }
    // The blank row is bound to dummy, emptied each time so that earlier values don't show up in
    // it again.
    if (!hasLine) dummy = Line();
    // lines holds pointers, so a line keeps its address while others come and go, and its binders
    // stay valid until it is destroyed itself.
    Line* line = hasLine ? lines[size_t(row)].get() : &dummy;
    FOBinderVoidStar* binders[] = {BindTo<&Line::item>(line),
                                   BindTo<&Line::text>(line),
                                   MakeBinder<BalType>(line, &Line::Get<&Line::quantity>,
                                                       &Line::Set<&Line::quantity>, &Line::ValidateQuantity),
                                   BindTo<&Line::price>(line),
                                   MakeBinder<BalType>(line, &Line::Get<&Line::amount>),
                                   BindTo<&Line::billable>(line),
                                   BindTo<&Line::status>(line),
                                   BindTo<&Line::unit>(line)};
    auto* bound = static_cast<BinderRow*>(buffer);
    for (size_t n = 0; n < std::size(binders); ++n) {
        // reset destroys the former binder, so the plain pointer has to be replaced in the same
        // turn.
        bound->owned[n].reset(binders[n]);
        bound->binders[n] = binders[n];
    }
}

void PurchaseForm::Describe(TevraTableTag* described) {
    if (m_buffers == kValues) {
        // These functions reach into the buffer itself, so what is typed stays there until
        // kTableStoreRow copies it to the line.
        TableSetOffsets(described, {{kFieldString, &CellAt<&Line::item>},
                                    {kFieldString, &CellAt<&Line::text>},
                                    {kFieldQuantity, &CellAt<&Line::quantity>},
                                    {kFieldUnitPrice, &CellAt<&Line::price>},
                                    {kFieldAmountShown, &CellAt<&Line::amount>},
                                    {kFieldCheckColumn, &CellAt<&Line::billable>},
                                    {kFieldPickList, &CellAt<&Line::status>, statuses},
                                    {kFieldComboText, &CellAt<&Line::unit>, &units}});
    } else {
        TableSetOffsets(described, {{kFieldString, &Binder<0>},
                                    {kFieldString, &Binder<1>},
                                    {kFieldQuantity, &Binder<2>},
                                    {kFieldUnitPrice, &Binder<3>},
                                    {kFieldAmount, &Binder<4>},
                                    {kFieldCheckColumn, &Binder<5>},
                                    {kFieldPickList, &Binder<6>, statuses},
                                    {kFieldComboText, &Binder<7>, &units}});
    }
}

// --- The footer ---

BalType PurchaseForm::GetTotal() const {
    // Summed anew at each call: a line of 20.00 with a discount of 5 gives 15.00. Without lines
    // only the discount is subtracted.
    BalType total;
    for (const auto& line : lines) total = BalAdd(total, line->amount);
    return BalSubtract(total, discount);
}

int64_t PurchaseForm::HearFooter(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    auto* form = static_cast<PurchaseForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    if (message == kTableDescribe) {
        // The discount is written straight into the form through its address. The total has only a
        // getter, so it needs a refresh whenever a line or the discount changes.
        TableInitFooter(table, form, 300,
                        {{31, kFieldAmount, &form->discount},
                         {32, kFieldAmountShown, MakeBinder<BalType>(form, &PurchaseForm::GetTotal)}});
        return 0;
    }
    if (message == kTableHasStaticText) return 0;
    if (message == kTableCellChanged) FormMgrRefreshObj(table->footer, kTotal);
    // The test's answers are not asked for the footer, and both words are written whatever the
    // message.
    form->m_heard +=
        " footer " + std::to_string(message) + "(" + std::to_string(w) + "," + std::to_string(l) + ")";
    return 0;
}
