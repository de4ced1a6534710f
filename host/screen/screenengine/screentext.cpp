#include "host/screen/screenengine/screentext.h"

#include <algorithm>
#include <cctype>
#include <regex>

#include "host/ground/baseruntime/englishletters.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/view.h"

namespace ScreenText {

namespace {

std::string Comparable(const std::string& text) {
    std::string plain = text;
    std::erase(plain, '&');
    plain = Trimmed(plain);
    const std::string kEllipsis = "…";
    if (plain.size() >= kEllipsis.size() && plain.ends_with(kEllipsis))
        plain.resize(plain.size() - kEllipsis.size());
    while (!plain.empty() && (plain.back() == ':' || plain.back() == '.')) plain.pop_back();
    std::string comparable;
    for (unsigned char c : Trimmed(plain)) {
        if (std::isspace(c) && (comparable.empty() || comparable.back() == ' ')) continue;
        comparable += std::isspace(c) ? ' ' : Util::LowerLetter(char(c));
    }
    return comparable;
}

// How far a field is from its label: to the right of it on the same line, or below it. -1: neither.
int32_t Distance(const RECT& label, const RECT& field) {
    constexpr int32_t kSlack = 4;  // frames may touch
    bool isBeside =
        field.top < label.bottom && label.top < field.bottom && field.left + kSlack >= label.right;
    bool isBelow = field.left < label.right && label.left < field.right && field.top + kSlack >= label.bottom;
    if (isBeside) return std::max(field.left - label.right, 0);
    return isBelow ? std::max(field.top - label.bottom, 0) : -1;
}

constexpr int32_t kFarthestLabel = 60;

// Layouts name a field's label right before it.
const FormObjTag* LabelBefore(const FormObjTag* field) {
    const auto& objects = field->manager->objects;
    auto place = std::ranges::find(objects, field, &std::unique_ptr<FormObjTag>::get);
    if (place == objects.begin() || place == objects.end()) return nullptr;
    const FormObjTag* before = std::prev(place)->get();
    const bool isText = before->type == ObjectType::kLabel || before->type == ObjectType::kLink;
    const int32_t distance = Distance(before->rect, field->rect);
    const bool isNear = distance >= 0 && distance <= kFarthestLabel;
    return isText && isNear && !before->title.IsEmpty() && IsOnScreen(before) ? before : nullptr;
}

const FormObjTag* LabelFor(const FormObjTag* field) {
    if (const FormObjTag* own = LabelBefore(field)) return own;
    const FormObjTag* nearest = nullptr;
    int32_t least = kFarthestLabel + 1;
    for (const auto& label : field->manager->objects) {
        if (label->type != ObjectType::kLabel || label->title.IsEmpty() || !IsOnScreen(label.get())) continue;
        int32_t distance = Distance(label->rect, field->rect);
        if (distance < 0 || distance >= least) continue;
        least = distance;
        nearest = label.get();
    }
    return nearest;
}

bool HasOwnLine(const FormObjTag* object) {
    return object->IsField() || object->IsSwitch();
}

std::string TableText(TevraTableTag* table) {
    std::string text = "  ";
    for (const TevraTableFieldType& field : table->fields) {
        if (field.visible) text += Plain(field.title.c_str()) + " | ";
    }
    for (int64_t row = 0; row < TableGetTotRows(table); ++row) {
        text += "\n  " + std::to_string(row + 1) + ": ";
        for (const TevraTableFieldType& field : table->fields) {
            if (field.visible) text += CellOf(table, row, field.id) + " | ";
        }
    }
    return text + "\n";
}

std::string RowText(const std::vector<std::string>& texts) {
    std::string text;
    for (const std::string& cell : texts) text += cell + " | ";
    return text;
}

std::string ListText(FormObjTag* list) {
    std::string text = "  " + RowText(ListTexts(list, kListTitles));
    for (int32_t row = 0; row < ListRowCount(list); ++row) {
        const char* mark = row == ListChosenRow(list) ? "\n> " : "\n  ";
        text += mark + std::to_string(row + 1) + ": " + RowText(ListTexts(list, kListRow, row));
    }
    return text + "\n";
}

// As one reads it; a space stands before what is set to the right.
std::string WithoutTags(const std::string& html) {
    constexpr std::pair<const char*, const char*> kSpellings[] = {
        {" ?<RightAlign>", " "}, {"<BR>", " / "},  {"<[^>]*>", ""}, {"&nbsp;", " "}, {"&lt;", "<"},
        {"&gt;", ">"},           {"&quot;", "\""}, {"&apos;", "'"}, {"&amp;", "&"}};
    std::string text = html;
    for (const auto& [written, read] : kSpellings) text = std::regex_replace(text, std::regex(written), read);
    return text;
}

}  // namespace

std::string Trimmed(const std::string& text) {
    auto isSpace = [](unsigned char c) { return std::isspace(c) != 0; };
    auto first = std::find_if_not(text.begin(), text.end(), isSpace);
    auto last = std::find_if_not(text.rbegin(), text.rend(), isSpace).base();
    return first < last ? std::string(first, last) : std::string();
}

std::string Plain(const std::string& caption) {
    std::string plain;
    for (size_t i = 0; i < caption.size(); ++i) {
        bool marksKey = caption[i] == '&' && i + 1 < caption.size() && caption[i + 1] != ' ';
        if (marksKey) ++i;
        plain += caption[i];
    }
    return plain;
}

std::string Quoted(const std::string& text) {
    return "\"" + Trimmed(Plain(text)) + "\"";
}

bool IsSame(const std::string& a, const std::string& b) {
    return Comparable(a) == Comparable(b);
}

std::vector<FormObjTag*> ObjectsInSight(FormWinTag* window) {
    std::vector<FormObjTag*> objects;
    for (FormMgrTag* manager : ActiveAreas(window->manager)) {
        for (const auto& object : manager->objects) {
            if (IsOnScreen(object.get())) objects.push_back(object.get());
        }
    }
    return objects;
}

std::string LabelOf(const FormObjTag* object) {
    if (!object->title.IsEmpty()) return Trimmed(Plain(object->title.c_str()));
    const FormObjTag* label = LabelFor(object);
    return label ? Trimmed(Plain(label->title.c_str())) : "";
}

std::string ValueOf(const FormObjTag* object) {
    if (object->IsSwitch()) {
        return object->isChecked ? "Yes" : "No";
    }
    if (LiesOnSidePane(object)) return Trimmed(WithoutTags(object->title.c_str()));
    if (!object->IsField()) return Trimmed(Plain(object->title.c_str()));
    return (object->isTyping ? object->typed : object->shown).c_str();
}

std::string CellOf(TevraTableTag* table, int64_t row, int16_t column) {
    int16_t position = TableGetColumnPosition(table, column);
    ShownRow shown = GetShownRow(table, row);
    if (position < 0 || size_t(position) >= shown.cells.size()) return "";
    const ShownCell& cell = shown.cells[size_t(position)];
    return cell.check < 0 ? cell.text.c_str() : cell.check ? "Yes" : "No";
}

std::vector<std::pair<int16_t, std::string>> TabsOf(const FormObjTag* object) {
    std::vector<std::pair<int16_t, std::string>> tabs;
    if (const SubTabTag* subTabs = object->subTabs; subTabs && subTabs->hasStrip) {
        for (size_t i = 0; i < subTabs->tabs.size(); ++i)
            tabs.emplace_back(subTabs->tabs[i], subTabs->titles[i]);
    } else if (object->tabs) {
        for (const TabTag::Page& page : object->tabs->pages) {
            if (!page.isRemoved) tabs.emplace_back(page.id, page.title.c_str());
        }
    }
    return tabs;
}

std::string Of(FormWinTag* window) {
    std::string text = Plain(window->title.c_str()) + "\n", buttons;
    for (FormObjTag* object : ObjectsInSight(window)) {
        if (HasOwnLine(object)) {
            std::string label = LabelOf(object);
            text +=
                "  " + (label.empty() ? std::to_string(object->id) : label) + ": " + ValueOf(object) + "\n";
        } else if (object->table) {
            text += TableText(object->table);
        } else if (object->list) {
            text += ListText(object);
        } else if (object->type == ObjectType::kButton) {
            buttons += "[" + Plain(object->title.c_str()) + "] ";
        }
    }
    return buttons.empty() ? text : text + "  " + Trimmed(buttons) + "\n";
}

std::string Of(const OpenMessageBox& box) {
    std::string title = box.title.c_str();
    return title.empty() ? box.text.c_str() : title + ": " + box.text.c_str();
}

}  // namespace ScreenText
