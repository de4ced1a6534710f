#include "host/books/recordelements/edlist.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <map>
#include <set>
#include <unordered_map>

#include "host/books/recordelements/edlistbroadcast.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/recordelements/namelength.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/characters.h"
#include "host/ground/baseruntime/text.h"

namespace {

const char* Declaration(EdListValue kind) {
    switch (kind) {
        case EdListValue::kText:
            return "TEXT NOT NULL DEFAULT ''";
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            return "INTEGER";  // NULL: never entered
        default:
            return "INTEGER NOT NULL DEFAULT 0";
    }
}

// One note is enough for everything that was stored meanwhile.
const ForeignChangeReader kReader(ChangeOf::kListRecord, [](const CompanyChange& change) {
    EdListRefreshList(EdListTypeToList(int16_t(change.group)), 0);
});

// The list's table, its index and every column, also for companies that are older than a column. The texts
// live as long as the program, as CompanySchema expects.
void HandInSchema(const EdListDefinition& list) {
    std::string table = list.table;
    std::string create =
        "CREATE TABLE IF NOT EXISTS " + table + "(id INTEGER PRIMARY KEY, change INTEGER NOT NULL";
    std::vector<CompanySchema::Column> columns;
    for (const EdListField* field : list.fields.All()) {
        create += std::string(", ") + field->column + " " + Declaration(field->kind);
        columns.push_back({list.table, field->column, Declaration(field->kind)});
    }
    auto* statements = new std::string(create + ")");
    auto* index = new std::string("CREATE INDEX IF NOT EXISTS " + table + "_change ON " + table + "(change)");
    CompanySchema(statements->c_str(), columns, index->c_str());
}

// A row from a statement whose columns from `column` on are the fields of the list.
void ReadFields(const Sql& statement, int column, const EdListFields& fields, EdListRow& row) {
    for (const EdListField* field : fields.All()) {
        if (field->kind == EdListValue::kText) {
            row.texts[field->slot] = statement.Text(column);
        } else if (!statement.IsNull(column)) {
            row.numbers[field->slot] = statement.Int(column);
        }
        ++column;
    }
}

std::shared_ptr<const EdListRow> ReadStoredRow(const EdListDefinition& list, int32_t recNum) {
    std::string select = "SELECT change";
    for (const EdListField* field : list.fields.All()) select += std::string(", ") + field->column;
    Sql stored((select + " FROM " + list.table + " WHERE id = ?").c_str());
    if (!stored.With(recNum).Next()) return nullptr;
    auto row = std::make_shared<EdListRow>(list.fields);
    row->recNum = recNum;
    row->change = stored.Int(0);
    row->changedElsewhere = true;
    ReadFields(stored, 1, list.fields, *row);
    return row;
}

void BindFields(Sql& statement, int& position, const EdListFields& fields, const EdListRow& row) {
    for (const EdListField* field : fields.All()) {
        ++position;
        if (field->kind == EdListValue::kText) {
            statement.Bind(position, row.Text(*field));
        } else if (row.Number(*field) == EdListRow::kNoFigure) {
            statement.Bind(position, nullptr);
        } else {
            statement.Bind(position, row.Number(*field));
        }
    }
}

// What differs between the two rows is put into a third.
void ApplyChanges(const EdListRow& before, const EdListRow& after, EdListRow& row) {
    for (size_t i = 0; i < row.texts.size(); ++i) {
        if (before.texts[i].Compare(after.texts[i], Util::kExactCase) != Util::kEqual)
            row.texts[i] = after.texts[i];
    }
    for (size_t i = 0; i < row.numbers.size(); ++i) {
        if (before.numbers[i] != after.numbers[i]) row.numbers[i] = after.numbers[i];
    }
}

// Before all that names are made of: a parent's children stand before "Parent & Sons", also when sorted.
constexpr char kBetweenNames = 0;

std::string NameToFind(const char* qualified) {
    std::string name = Util::FoldCase(qualified);
    std::ranges::replace(name, ':', kBetweenNames);
    return name;
}

}  // namespace

struct EdListTag::Content {
    int64_t generation = -1;  // CompanyFile::Generation when it was read
    int64_t lastChange = 0;
    std::vector<std::shared_ptr<const EdListRow>> rows;  // by record number
    std::multimap<std::string, int32_t> byText;          // names and codes without their case

    std::set<int32_t> readAhead;  // added by others, and needed before we had heard of them

    // In list order; worked out when asked for
    bool isSorted = false;
    std::vector<int32_t> order;
    std::vector<int32_t> position, viewOffset, level;  // by record number
    std::vector<std::string> names;                    // qualified, as NameToFind has them
    std::vector<size_t> ends;  // of the stretches in which they are sorted, as one for each type
};

EdListTag::EdListTag(EdListDefinition definition)
    : m_definition(definition), m_empty(definition.fields), m_content(new Content) {
    std::string names, marks, assignments;
    for (const EdListField* field : m_definition.fields.All()) {
        names += std::string(", ") + field->column;
        marks += ", ?";
        assignments += std::string(", ") + field->column + " = ?";
    }
    std::string table = m_definition.table;
    m_select = "SELECT id, change" + names + " FROM " + table + " WHERE change > ? ORDER BY change";
    m_insert = "INSERT INTO " + table + "(change" + names + ") VALUES(?" + marks + ") RETURNING id";
    m_update = "UPDATE " + table + " SET change = ?" + assignments + " WHERE id = ? RETURNING id";
    HandInSchema(m_definition);
    EnrolEdList(this);
}

EdListTag::~EdListTag() = default;

EdListTag::Content& EdListTag::Loaded() const {
    if (m_content->generation != CompanyFile::Generation()) {
        *m_content = Content();
        m_content->generation = CompanyFile::Generation();
        if (CompanyFile::Current()) ReadNewRows(*m_content, true);
    }
    return *m_content;
}

std::vector<EdListRowChange> EdListTag::ReadNewRows(Content& content, bool isFirstTime) const {
    std::vector<EdListRowChange> changes;
    Sql rows(m_select.c_str());
    for (rows.With(content.lastChange); rows.Next();) {
        auto row = std::make_shared<EdListRow>(m_definition.fields);
        row->recNum = int32_t(rows.Int(0));
        row->change = rows.Int(1);
        row->changedElsewhere = !isFirstTime;
        ReadFields(rows, 2, m_definition.fields, *row);
        auto known = size_t(row->recNum) < content.rows.size() ? content.rows[size_t(row->recNum)] : nullptr;
        if (content.readAhead.erase(row->recNum)) known = nullptr;
        PutRow(content, row->recNum, row);
        if (!isFirstTime) changes.push_back({known, row});
    }
    return changes;
}

// Null: there is none.
void EdListTag::PutRow(Content& content, int32_t recNum, const std::shared_ptr<const EdListRow>& row) const {
    const EdListFields& fields = m_definition.fields;
    size_t place = size_t(recNum);
    if (place >= content.rows.size()) content.rows.resize(place + 1);
    auto forEachText = [&](const EdListRow& of, auto use) {
        use(Util::FoldCase(of.Text(fields.name)));
        if (m_definition.code && *of.Text(*m_definition.code))
            use(Util::FoldCase(of.Text(*m_definition.code)));
    };
    if (content.rows[place]) {
        forEachText(*content.rows[place], [&](const std::string& text) {
            auto [from, to] = content.byText.equal_range(text);
            auto entry = std::find_if(from, to, [&](const auto& known) { return known.second == recNum; });
            if (entry != to) content.byText.erase(entry);
        });
    }
    content.rows[place] = row;
    content.isSorted = false;
    if (!row) return;
    content.lastChange = std::max(content.lastChange, row->change);
    if (row->Number(fields.deleted)) return;
    forEachText(*row, [&](const std::string& text) { content.byText.emplace(text, recNum); });
}

EdListTag::Content& EdListTag::Sorted() const {
    Content& content = Loaded();
    if (content.isSorted) return content;
    const EdListFields& fields = m_definition.fields;

    struct Place {
        int64_t type;
        std::string code, name;
        int32_t recNum;
        auto operator<=>(const Place&) const = default;
    };
    std::unordered_map<int64_t, std::vector<Place>> children;
    for (const auto& row : content.rows) {
        if (!row || row->Number(fields.deleted)) continue;
        children[row->Number(fields.parent)].push_back(
            {m_definition.type ? row->Number(*m_definition.type) : 0,
             m_definition.code ? Util::FoldCase(row->Text(*m_definition.code)) : "",
             Util::FoldCase(row->Text(fields.name)), row->recNum});
    }
    for (auto& [parent, places] : children) std::sort(places.begin(), places.end());

    content.order.clear();
    content.names.clear();
    content.ends.clear();
    content.position.assign(content.rows.size(), -1);
    content.viewOffset.assign(content.rows.size(), -1);
    content.level.assign(content.rows.size(), 0);
    std::unordered_map<int16_t, int32_t> countOfView;
    std::function<void(int64_t, int32_t, const std::string&)> list = [&](int64_t parent, int32_t level,
                                                                         const std::string& above) {
        auto found = children.find(parent);
        if (found == children.end()) return;
        for (const Place& place : found->second) {
            size_t recNum = size_t(place.recNum);
            content.position[recNum] = int32_t(content.order.size());
            content.viewOffset[recNum] = countOfView[ViewOf(*content.rows[recNum])]++;
            content.level[recNum] = level;
            const std::string name = above + place.name;
            if (!content.names.empty() && name < content.names.back())
                content.ends.push_back(content.names.size());
            content.names.push_back(name);
            content.order.push_back(place.recNum);
            list(place.recNum, level + 1, name + kBetweenNames);
        }
    };
    list(0, 0, "");
    content.ends.push_back(content.names.size());
    content.isSorted = true;
    return content;
}

int32_t EdListTag::GetFileCount() const {
    return std::max<int32_t>(int32_t(Loaded().rows.size()) - 1, 0);
}

std::shared_ptr<const EdListRow> EdListTag::Row(int32_t recNum) const {
    if (recNum <= 0 || recNum == kNewRecNum) return nullptr;
    Content& content = Loaded();
    const auto& rows = content.rows;
    if (size_t(recNum) >= rows.size() || !rows[size_t(recNum)]) {
        // A transaction of another program may name it. The windows hear of it with the next refresh.
        const auto added = CompanyFile::Current() ? ReadStoredRow(m_definition, recNum) : nullptr;
        if (!added) return nullptr;
        const int64_t lastChange = content.lastChange;
        PutRow(content, recNum, added);
        content.lastChange = lastChange;
        content.readAhead.insert(recNum);
    }
    return rows[size_t(recNum)]->Number(m_definition.fields.deleted) ? nullptr : rows[size_t(recNum)];
}

bool EdListTag::IsDeletedNow(int32_t recNum) const {
    std::string text = std::string("SELECT deleted FROM ") + m_definition.table + " WHERE id = ?";
    Sql row(text.c_str());
    return !row.With(recNum).Next() || row.Int(0) != 0;
}

int16_t EdListTag::ViewOf(const EdListRow& row) const {
    return int16_t((m_definition.type ? row.Number(*m_definition.type) : 0) + 1);
}

bool EdListTag::IsInView(const EdListRow& row, int16_t view) const {
    return view == 0 || !m_definition.type || IsTypeIn(int32_t(row.Number(*m_definition.type)), view);
}

bool EdListTag::IsTypeIn(int32_t type, int16_t view) const {
    return m_definition.isTypeIn ? m_definition.isTypeIn(type, view - 1) : type + 1 == view;
}

const std::vector<int32_t>& EdListTag::Order() const {
    return Sorted().order;
}

int32_t EdListTag::Position(int32_t recNum) const {
    return Row(recNum) ? Sorted().position[size_t(recNum)] : -1;
}

int32_t EdListTag::ViewOffset(int32_t recNum) const {
    return Row(recNum) ? Sorted().viewOffset[size_t(recNum)] : -1;
}

std::vector<int32_t> EdListTag::WithDescendants(int32_t recNum) const {
    std::vector<int32_t> records;
    if (!Row(recNum)) return records;
    const Content& content = Sorted();
    size_t at = size_t(content.position[size_t(recNum)]);
    int32_t level = content.level[size_t(recNum)];
    do {
        records.push_back(content.order[at++]);
    } while (at < content.order.size() && content.level[size_t(content.order[at])] > level);
    return records;
}

std::string EdListTag::QualifiedText(const EdListRow& row) const {
    auto parent = Row(int32_t(row.Number(m_definition.fields.parent)));
    std::string name = row.Text(m_definition.fields.name);
    return parent ? QualifiedText(*parent) + ":" + name : name;
}

int32_t EdListTag::FindByBarcode(const char* code) const {
    Util::TString wanted(code);
    wanted.Trim();
    if (!m_definition.barcode || wanted.IsEmpty()) return 0;
    for (int32_t recNum : Order()) {
        if (wanted.Compare(Row(recNum)->Text(*m_definition.barcode), Util::kExactCase) == Util::kEqual)
            return recNum;
    }
    return 0;
}

namespace {

// As records keep what was typed: each name has so many characters, and the rest is gone.
std::string CutNames(const std::string& qualified) {
    std::string cut;
    for (size_t from = 0; from <= qualified.size();) {
        const size_t to = std::min(qualified.find(':', from), qualified.size());
        cut +=
            (from ? ":" : "") + FirstCharacters(qualified.substr(from, to - from).c_str(), kNameCharacters);
        from = to + 1;
    }
    return cut;
}

}  // namespace

int32_t EdListTag::FindByName(const char* text) const {
    std::string wanted = Util::FoldCase(text);
    Util::TrimRight(wanted.data());
    wanted.resize(std::strlen(wanted.c_str()));
    wanted.erase(0, wanted.find_first_not_of(' '));
    if (wanted.empty()) return 0;

    auto findWhole = [&](const std::string& name) {
        size_t colon = name.rfind(':');
        auto [from, to] =
            Loaded().byText.equal_range(colon == std::string::npos ? name : name.substr(colon + 1));
        int32_t best = 0;
        for (auto entry = from; entry != to; ++entry) {
            auto row = Row(entry->second);
            bool isWhole = Util::FoldCase(QualifiedText(*row).c_str()) == name;
            if (isWhole) return entry->second;
            if (colon == std::string::npos && (best == 0 || entry->second < best)) best = entry->second;
        }
        return best;
    };
    auto find = [&](const std::string& name) {
        const int32_t whole = findWhole(name);
        return whole || name.size() <= size_t(kNameCharacters) ? whole : findWhole(CutNames(name));
    };
    int32_t found = find(wanted);
    if (found || !m_definition.code) return found;

    // "1000 Checking", or "64 10 Insurance": the code before the name.
    for (size_t blank = wanted.find(' '); blank != wanted.npos; blank = wanted.find(' ', blank + 1)) {
        found = find(wanted.substr(blank + 1));
        if (found && Util::FoldCase(Row(found)->Text(*m_definition.code)) == wanted.substr(0, blank))
            return found;
    }
    return 0;
}

int32_t EdListTag::FindBeginningWith(const char* text,
                                     const std::function<bool(int32_t recNum)>& suits) const {
    const Content& content = Sorted();
    const std::string wanted = NameToFind(text);
    int32_t found = 0;
    size_t place = 0;
    for (size_t end : content.ends) {
        const auto names = content.names.begin();
        place = size_t(std::lower_bound(names + ptrdiff_t(place), names + ptrdiff_t(end), wanted) - names);
        for (; place < end && content.names[place].starts_with(wanted); ++place) {
            const bool isWhole = content.names[place].size() == wanted.size();  // the first ones
            if (found && !isWhole) break;
            if (!suits(content.order[place])) continue;
            found = content.order[place];
            if (isWhole) return found;
        }
        place = end;
    }
    return found;
}

int32_t EdListTag::FindOnlyOneNamed(const char* text,
                                    const std::function<bool(int32_t recNum)>& suits) const {
    const std::string wanted = Util::FoldCase(text);
    const auto& byText = Loaded().byText;
    int32_t found = 0;
    for (auto entry = byText.lower_bound(wanted); entry != byText.end() && entry->first.starts_with(wanted);
         ++entry) {
        const bool isName =
            Util::FoldCase(Row(entry->second)->Text(m_definition.fields.name)) == entry->first;
        if (!isName || !suits(entry->second)) continue;
        if (found) return 0;
        found = entry->second;
    }
    return found;
}

int32_t EdListTag::FindChild(int32_t parent, const char* name) const {
    std::string wanted = Util::FoldCase(name);
    auto [from, to] = Loaded().byText.equal_range(wanted);
    for (auto entry = from; entry != to; ++entry) {
        auto row = Row(entry->second);
        bool isNamedSo = Util::FoldCase(row->Text(m_definition.fields.name)) == wanted;
        if (isNamedSo && row->Number(m_definition.fields.parent) == parent) return entry->second;
    }
    return 0;
}

void EdListTag::Refresh() {
    if (m_content->generation != CompanyFile::Generation() || !CompanyFile::Current()) return;
    for (const EdListRowChange& change : ReadNewRows(*m_content, false))
        TellForeignEdListChange(this, change);
}

std::shared_ptr<const EdListRow> EdListTag::Write(int32_t recNum, const EdListRow* before,
                                                  const EdListRow& changed) {
    const EdListFields& fields = m_definition.fields;
    bool isNew = recNum == kNewRecNum;
    auto known = Row(recNum);
    if (!isNew && !known) return nullptr;
    const int64_t lastChange = Loaded().lastChange;

    WriteTransaction save;
    auto row = std::make_shared<EdListRow>(known ? *known : EdListRow(fields));
    ApplyChanges(before ? *before : EdListRow(fields), changed, *row);
    row->change = NextCompanyNumber("list change");
    row->changedElsewhere = false;
    Sql write((isNew ? m_insert : m_update).c_str());
    int position = 1;
    write.Bind(position, row->change);
    BindFields(write, position, fields, *row);
    if (!isNew) write.Bind(++position, recNum);
    if (!write.Next()) return nullptr;
    row->recNum = int32_t(write.Int(0));
    write.Restart();

    NoteChange({ChangeOf::kListRecord, kEdListChanged, m_definition.number, uint32_t(row->recNum)});
    PutRow(*m_content, row->recNum, row);
    CompanyFile::AfterRefusal([this, recNum = row->recNum, known, lastChange] {
        PutRow(*m_content, recNum, known);
        m_content->lastChange = lastChange;
    });
    TellEdListChange(this, {known, row});
    return save.Commit() ? row : nullptr;
}
