/*
 * Turns a window or a ready list into the content of a printed page. For a window, the objects in
 * sight are taken once in their order, and the first table divides them: what comes before it goes
 * into the terms, what comes after into totals or remarks. A list brings its own values, columns
 * and rows. Both start from ContentOfHouse, which sets company and title.
 */
#include "host/program/desktop/paper.h"

#include <algorithm>
#include <functional>

#include "host/books/commonkit/datetype.h"
#include "host/books/storekernel/companyfile.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"

namespace {

// What stands in a panel at the side is for the screen.
bool IsInPanel(const FormObjTag* object) {
    // Looks only at the sub-form directly around the object, not at those further out.
    const SubFormTag* subForm = object->manager->subForm;
    return subForm && RoleOf(*subForm->object) == Role::kPanel;
}

bool IsPrinted(const FormObjTag* object) {
    if (IsInPanel(object)) return false;
    // A check box is printed only when it is ticked.
    if (object->type == ObjectType::kCheck) return object->isChecked;
    return object->IsField() && !ShownText(*object).isEmpty();
}

// A figure below the table is a total if it stands at the right. Others tell about the chosen row.
bool IsFigureBelow(const FormObjTag* object) {
    const FieldTraits traits = TraitsOf(*object);
    return traits.isShownOnly && traits.isFigure;
}
bool StandsRight(const FormObjTag* object) {
    // The anchor may name several sides, so the word is searched for within it.
    return object->look && QString::fromStdString(object->look->Text("anchor")).contains("right");
}

// Members of a list are set in by spaces.
QString CellText(const QString& text) {
    // Only a blank text is emptied; otherwise the leading spaces stay, since they show the level
    // of a member.
    return text.trimmed().isEmpty() ? QString() : text;
}

FormContent::Value ValueOf(const FormObjTag* object) {
    return {Look::AsLabel(QString::fromStdString(ScreenText::LabelOf(object))),
            QString::fromStdString(ScreenText::ValueOf(object))};
}

FormContent ContentOfHouse(const QString& title) {
    FormContent content;
    if (CompanyFile::Current()) content.company = ContentOfCompany().company;
    content.title = title;
    return content;
}

// Balances and stock hold for the day on which they are printed; a transaction has a date of its own.
void AddDay(FormContent& content) {
    const QString today = TextOf(DateToString(GetSystemDate()));
    content.identity.push_back({"Printed on", today});
    content.number = today;  // overleaf
}

// Two of one name, as the balances of the accounts of a transfer, each go with the field before them.
void JoinNamesakes(std::vector<FormContent::Value>& values) {
    std::vector<FormContent::Value> joined;
    for (const FormContent::Value& value : values) {
        // Counts in the untouched list, so the first of two namesakes is joined as well. From,
        // Balance, To, Balance become two values, From and To, each with its balance on a second
        // line. A namesake at the very start has nothing before it and stays as it is.
        if (!joined.empty() && std::ranges::count(values, value.label, &FormContent::Value::label) > 1) {
            joined.back().text += "\n" + value.label + ": " + value.text;
        } else {
            joined.push_back(value);
        }
    }
    values = std::move(joined);
}

void AddTable(FormContent& content, TevraTableTag* table) {
    std::vector<int16_t> ids;
    for (const TevraTableFieldType& field : table->fields) {
        if (!field.visible) continue;
        const FieldTraits traits = TraitsOf(field.kind);
        // Filled in step with the columns, so that each cell of a row stands under its own title;
        // a hidden field is left out of both.
        ids.push_back(field.id);
        content.columns.push_back({Look::Calm(TextOf(field.title)), FormContent::Column::kFits,
                                   traits.isFigure, traits.dropsCalendar});
    }
    for (int64_t row = 0; row < TableGetTotRows(table); ++row) {
        FormContent::Line& line = content.lines.emplace_back();
        for (const int16_t id : ids)
            line.cells.push_back(CellText(QString::fromStdString(ScreenText::CellOf(table, row, id))));
    }
}

}  // namespace

FormContent ContentOf(FormWinTag* window) {
    const std::vector<FormObjTag*> objects = ScreenText::ObjectsInSight(window);
    FormContent content = ContentOfHouse(TextOf(window->title));
    if (!window->hasTxnView) AddDay(content);
    bool isBelowTable = false;
    for (const FormObjTag* object : objects) {
        // If several objects have this role, the last one gives the title.
        if (RoleOf(*object) == Role::kTitle) content.title = TextOf(object->title);
        if (object->table) {
            AddTable(content, object->table);
            // Depends on the order of the objects. In a window without a table, all that is
            // printed becomes terms.
            isBelowTable = true;
        }
        if (!IsPrinted(object)) continue;
        const auto [label, text] = ValueOf(object);
        if (!isBelowTable) {
            content.terms.push_back({label, text});
        } else if (IsFigureBelow(object)) {
            // A figure that is only shown and does not stand right is left out of the page
            // altogether.
            if (StandsRight(object)) content.totals.push_back({label, text, RoleOf(*object) == Role::kTotal});
        } else {
            content.remarks.push_back({label, text});
        }
    }
    JoinNamesakes(content.terms);
    return content;
}

FormContent ContentOf(const PrintedList& list) {
    FormContent content = ContentOfHouse(TextOf(list.title));
    for (const PrintedList::Value& value : list.values) {
        const QString text = TextOf(value.text).trimmed();
        // The company already stands in the head of the page and is not repeated among the terms.
        if (!text.isEmpty() && text != content.company)
            content.terms.push_back({Look::AsLabel(TextOf(value.label)), text});
    }
    for (const PrintedList::Column& column : list.columns)
        content.columns.push_back({QString(), FormContent::Column::kFits, column.isRight});
    for (const PrintedList::Row& row : list.rows) {
        using Line = FormContent::Line;
        // A row that is both title and strong counts as a title.
        Line line{row.isTitle ? Line::kTitles : row.isStrong ? Line::kSum : Line::kItem, {}, {}};
        for (const Util::TString& cell : row.cells) line.cells.push_back(CellText(TextOf(cell)));
        content.lines.push_back(std::move(line));
    }
    return content;
}
