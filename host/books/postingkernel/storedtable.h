#pragma once
// Turns a table of stored fields (storedfields.h) into a table of the company file. Used inside this library.

#include <algorithm>
#include <span>
#include <string>
#include <vector>

#include "host/books/postingkernel/storedfields.h"
#include "host/books/recordelements/edlistelement.h"

class MasterType;
class TargType;

// The list record that a field names; null when it names none or is no such field.
template <class Kind>
CAbstractEdListElement* ElementIn(const Kind& field, bool make) {
    if constexpr (requires { field.GetWritable(); }) {
        if (field.GetRecNum()) return make ? field.GetWritable() : field.GetIfMade();
    }
    return nullptr;
}

template <class Kind>
int32_t ElementNumberIn(const Kind& field) {
    if constexpr (requires { field.GetWritable(); }) return field.GetRecNum();
    return 0;
}

template <class Kind>
bool IsNamedIn(const Kind& field, const CAbstractEdListElement& element) {
    if constexpr (requires { field.Names(element); }) return field.Names(element);
    return false;
}

template <class Kind>
bool ReplaceElementIn(Kind& field, const CAbstractEdListElement& old, int32_t recNum) {
    if constexpr (requires { field.Names(old); }) {
        if (!field.Names(old)) return false;
        field.SetRecNum(recNum);
        field.Refresh();
        return true;
    }
    return false;
}

// The list whose records a field names; 0: it names none.
template <class Kind>
int16_t ListOf() {
    using Value = std::remove_cvref_t<typename Kind::Value>;
    if constexpr (std::is_base_of_v<CAbstractEdListElement, Value>) return Value().GetEdListType();
    return 0;
}

template <class Record>
struct StoredColumn {
    const char* name;
    const char* declaration;
    FieldUse use;
    void (*read)(Record& record, const Sql& row, int column);
    void (*write)(const Record& record, Sql& row, int position);
    bool (*isEqual)(const Record& a, const Record& b);
    void (*copy)(Record& to, const Record& from);
    CAbstractEdListElement* (*element)(const Record& record, bool make);
    int32_t (*elementNumber)(const Record& record);
    bool (*isNamed)(const Record& record, const CAbstractEdListElement& element);
    bool (*replaceElement)(Record& record, const CAbstractEdListElement& old, int32_t recNum);
    int16_t (*list)();
};

// For the field tables, inside a friend of the class that `Record` names there.
#define STORED_COLUMN(Kind, Getter, Setter, column, use)                                 \
    {#column,                                                                            \
     Kind::kDeclaration,                                                                 \
     FieldUse::use,                                                                      \
     [](Record& record, const Sql& row, int i) { record.m_##column.Read(row, i); },      \
     [](const Record& record, Sql& row, int i) { record.m_##column.Write(row, i); },     \
     [](const Record& a, const Record& b) { return a.m_##column == b.m_##column; },      \
     [](Record& to, const Record& from) { to.m_##column = from.m_##column; },            \
     [](const Record& record, bool make) { return ElementIn(record.m_##column, make); }, \
     [](const Record& record) { return ElementNumberIn(record.m_##column); },            \
     [](const Record& record, const CAbstractEdListElement& element) {                   \
         return IsNamedIn(record.m_##column, element);                                   \
     },                                                                                  \
     [](Record& record, const CAbstractEdListElement& old, int32_t recNum) {             \
         return ReplaceElementIn(record.m_##column, old, recNum);                        \
     },                                                                                  \
     &ListOf<Kind>},

template <class Record>
class StoredTable {
  public:
    // `own`: the columns that stand before the fields; the first is the key.
    StoredTable(const char* table, std::vector<const char*> own,
                std::span<const StoredColumn<Record>> columns)
        : m_table(table), m_ownCount(int(own.size())), m_columns(columns) {
        for (const StoredColumn<Record>& column : columns) own.push_back(column.name);
        std::string names, marks, changes;
        for (const char* column : own) {
            std::string name = '"' + std::string(column) + '"';
            if (!changes.empty()) changes += ", ";
            if (!names.empty()) {
                changes += name + " = excluded." + name;
                names += ", ";
                marks += ", ";
            }
            names += name;
            marks += "?";
        }
        m_select = "SELECT " + names + " FROM " + table + " ";
        m_add = std::string("INSERT INTO ") + table + "(" + names + ") VALUES(" + marks + ")";
        m_addSome = m_add;
        for (int32_t row = 1; row < kSome; ++row) m_addSome += ", (" + marks + ")";
        m_store = m_add + " ON CONFLICT(" + own[0] + ") DO UPDATE SET " + changes;
    }

    // The same fields in another table.
    StoredTable In(const char* table, std::vector<const char*> own) const {
        return StoredTable(table, std::move(own), m_columns);
    }

    // The fields for CREATE TABLE, and one by one for companies that an older version made.
    std::string Declarations() const {
        std::string declarations;
        for (const StoredColumn<Record>& column : m_columns) {
            declarations += std::string(", \"") + column.name + "\" " + column.declaration;
        }
        return declarations;
    }
    std::vector<CompanySchema::Column> SchemaColumns() const {
        std::vector<CompanySchema::Column> columns;
        for (const StoredColumn<Record>& column : m_columns) {
            columns.push_back({m_table, column.name, column.declaration});
        }
        return columns;
    }
    std::string Select(const char* condition) const { return m_select + condition; }
    const char* Store() const { return m_store.c_str(); }
    // For a record that can't be there yet: the database need not be ready to take a replacement back.
    const char* Add() const { return m_add.c_str(); }
    // The same for that many records at once, which costs much less than one by one.
    static constexpr int32_t kSome = 8;
    const char* AddSome() const { return m_addSome.c_str(); }

    void Read(Record& record, const Sql& row) const {
        int column = m_ownCount;
        for (const StoredColumn<Record>& field : m_columns) field.read(record, row, column++);
    }
    // `nth`: of some.
    void Write(const Record& record, Sql& row, int32_t nth = 0) const {
        int position = GetFirstPosition(nth) + m_ownCount - 1;
        for (const StoredColumn<Record>& field : m_columns) field.write(record, row, ++position);
    }
    int GetFirstPosition(int32_t nth) const { return nth * (m_ownCount + int(m_columns.size())) + 1; }
    // No difference that a user can make.
    bool IsEqual(const Record& a, const Record& b) const {
        for (const StoredColumn<Record>& field : m_columns) {
            if (field.use != FieldUse::kKept && !field.isEqual(a, b)) return false;
        }
        return true;
    }
    void Copy(Record& to, const Record& from) const {
        for (const StoredColumn<Record>& field : m_columns) field.copy(to, from);
    }
    void CopyContent(Record& to, const Record& from) const {
        for (const StoredColumn<Record>& field : m_columns) {
            if (field.use == FieldUse::kContent) field.copy(to, from);
        }
    }
    // What others have changed since the record was read, except where it was changed here as well.
    void TakeUp(Record& record, Record& asRead, const Record& stored) const {
        for (const StoredColumn<Record>& field : m_columns) {
            if (field.isEqual(asRead, stored)) continue;
            if (field.isEqual(record, asRead)) field.copy(record, stored);
            field.copy(asRead, stored);
        }
    }
    // What only the stored record has becomes that of a new one.
    void MakeNew(Record& record) const {
        const Record fresh;
        for (const StoredColumn<Record>& field : m_columns) {
            if (field.use != FieldUse::kContent) field.copy(record, fresh);
        }
    }

    // The list records that the record names; without `make` only those that somebody has asked for.
    template <class Visit>
    void ForEachElement(const Record& record, bool make, Visit visit) const {
        for (const StoredColumn<Record>& field : m_columns) {
            if (CAbstractEdListElement* element = field.element(record, make)) visit(*element);
        }
    }

    // List and number of a list record that is named here and was deleted before somebody asked for it.
    std::pair<int16_t, int32_t> FindDeleted(const Record& record) const {
        for (const StoredColumn<Record>& field : m_columns) {
            const CAbstractEdListElement* element = field.element(record, true);
            if (element && element->IsNotValid()) return {field.list(), field.elementNumber(record)};
        }
        return {};
    }

    // Some stored record names it.
    bool IsStoredWith(const CAbstractEdListElement& element) const {
        for (const StoredColumn<Record>& field : m_columns) {
            if (field.list() != element.GetEdListType()) continue;
            std::string text =
                std::string("SELECT 1 FROM ") + m_table + " WHERE \"" + field.name + "\" = ? LIMIT 1";
            if (Sql(text.c_str()).With(element.GetRecNum()).Next()) return true;
        }
        return false;
    }

    bool IsNamed(const Record& record, const CAbstractEdListElement& element) const {
        return std::ranges::any_of(m_columns,
                                   [&](const auto& field) { return field.isNamed(record, element); });
    }

    // Puts another record where the old one is named, 0 for none; the same number reads it anew. False: it is
    // not named.
    bool ReplaceElement(Record& record, const CAbstractEdListElement& old, int32_t recNum) const {
        bool isNamed = false;
        for (const StoredColumn<Record>& field : m_columns) {
            isNamed |= field.replaceElement(record, old, recNum);
        }
        return isNamed;
    }

  private:
    const char* m_table;
    int m_ownCount;
    std::span<const StoredColumn<Record>> m_columns;
    std::string m_select, m_add, m_addSome, m_store;
};

const StoredTable<MasterType>& MasterTable();  // id, then the fields
const StoredTable<TargType>& LineTable();      // id, master, place, then the fields
