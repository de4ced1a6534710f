/*
 * Finds the fields and columns of a template, and turns what was changed in them into text and
 * back. Write compares each one with a fresh manager of the same template type and puts down only
 * those that differ. Read lays such lines over what the manager holds, so it expects one that
 * still has the usual values: a field without a line keeps what it has.
 */
#include "host/documents/templatedesigns/formfields.h"

#include <algorithm>
#include <sstream>

#include "host/ground/baseruntime/text.h"

namespace {

// The pointer leads into the vector itself, so it is good only until the vector is sorted or
// grows.
FormField* Find(std::vector<FormField>& fields, int32_t id) {
    auto found = std::ranges::find(fields, id, &FormField::GetID);
    return found == fields.end() ? nullptr : &*found;
}

// --- The template record keeps a line a field: "c 13 1 0 12 Price", a column that shows on the
// screen only, the twelfth after the first ---

constexpr char kField = 'f', kColumn = 'c';

void WriteChanges(std::ostringstream& design, char kind, const std::vector<FormField>& fields,
                  std::vector<FormField> usual) {
    for (const FormField& field : fields) {
        const FormField* before = Find(usual, field.GetID());
        // A field that the usual set doesn't have is written as well.
        if (before && *before == field) continue;
        design << kind << ' ' << field.GetID() << ' ' << field.IsOnScreen() << ' ' << field.IsOnPrint() << ' '
               << field.GetOrder() << ' ' << field.GetTitle() << '\n';
    }
}

}  // namespace

// The place is not compared, as it isn't written either. Case counts in the title, so that
// renaming "Price" to "PRICE" is kept as a change.
bool FormField::operator==(const FormField& other) const {
    return m_id == other.m_id && m_isOnScreen == other.m_isOnScreen && m_isOnPrint == other.m_isOnPrint &&
           m_order == other.m_order && m_title.Compare(other.m_title, Util::kExactCase) == Util::kEqual;
}

FormField* FormFieldManager::GetFieldByID(int32_t field) {
    return Find(fields, field);
}
FormField* FormFieldManager::GetColumnFieldByID(int32_t column) {
    return Find(columns, column);
}

void FormFieldManager::Read(const char* design) {
    std::istringstream lines(design);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        char kind = 0;
        int32_t id = 0, order = 0;
        bool isOnScreen = false, isOnPrint = false;
        words >> kind >> id >> isOnScreen >> isOnPrint >> order;
        // A line whose numbers can't be read is skipped like one with an unknown id. Any kind but
        // 'c' is looked up among the fields.
        FormField* field = words ? Find(kind == kColumn ? columns : fields, id) : nullptr;
        if (!field) continue;
        std::string title;
        // The one space after the order is dropped, and the title is the rest of the line with the
        // blanks inside it.
        std::getline(words.ignore(1), title);
        field->SetScreenOn(isOnScreen);
        field->SetPrintOn(isOnPrint);
        field->SetOrder(order);
        field->SetTitle(title.c_str());
    }
    // Fields with equal order keep the sequence they had.
    std::ranges::stable_sort(fields, {}, &FormField::GetOrder);
    std::ranges::stable_sort(columns, {}, &FormField::GetOrder);
}

Util::TString FormFieldManager::Write() const {
    const FormFieldManager usual(m_templateType);
    std::ostringstream design;
    WriteChanges(design, kField, fields, usual.fields);
    WriteChanges(design, kColumn, columns, usual.columns);
    return design.str().c_str();
}
