#pragma once
// What a stored transaction and its lines are made of. Each of the two classes has one table of its fields
// (MASTER_FIELDS, TARG_FIELDS), a line a field: how it is kept, getter, setter, column, use. Declarations,
// the company file's columns, reading, writing, copying and comparing all follow from that line.
//
//   FIELD(ElementField<CAccnt>, GetAccnt, SetAccnt, account, kContent)
//
// declares `const CAccnt& GetAccnt() const` and `void SetAccnt(const CAccnt&)` and keeps the record's number
// in the column "account".

#include <cstdint>
#include <cstring>
#include <memory>
#include <type_traits>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/books/recordelements/namelength.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/text.h"

enum class FieldUse : uint8_t {
    kContent,  // what a user enters: a difference is a change, and a copy has it too
    kState,  // what became of this one transaction, like cleared or sent: a change, but a copy starts without
    kKept,   // numbers and times that the program keeps: neither
};

// Booleans, enumerations, whole numbers.
template <class T, T initial = T{}>
struct NumberField {
    static constexpr const char* kDeclaration = "INTEGER";
    using Value = T;

    T Get() const { return m_value; }
    void Set(T value) { m_value = value; }
    void Read(const Sql& row, int column) { m_value = row.IsNull(column) ? initial : T(row.Int(column)); }
    void Write(Sql& row, int position) const { row.Bind(position, m_value); }
    bool operator==(const NumberField&) const = default;

  private:
    T m_value = initial;
};

struct DateField {
    static constexpr const char* kDeclaration = "INTEGER";
    using Value = const DateType32&;

    const DateType32& Get() const { return m_date; }
    void Set(const DateType32& date) { m_date = date; }
    void Read(const Sql& row, int column) { m_date.Set(uint32_t(row.Int(column))); }
    void Write(Sql& row, int position) const { row.Bind(position, m_date.AsULong()); }
    bool operator==(const DateField& other) const { return m_date == other.m_date; }

  private:
    DateType32 m_date;
};

// Money (kind 0) or quantities (kBalQuantity). Nothing entered is another value than zero.
template <uint8_t kind>
struct BalanceField {
    static constexpr const char* kDeclaration = "INTEGER";
    using Value = const BalType&;

    const BalType& Get() const { return m_value; }
    void Set(const BalType& value) { m_value = value; }
    void Read(const Sql& row, int column) { m_value = row.Balance(column, kind | kBalEmpty); }
    void Write(Sql& row, int position) const { row.Bind(position, m_value); }
    bool operator==(const BalanceField& other) const {
        return ((m_value.GetMbits() ^ other.m_value.GetMbits()) & kBalEmpty) == 0 &&
               m_value.Figure() == other.m_value.Figure();
    }

  private:
    BalType m_value{uint8_t(kind | kBalEmpty | kBalNone), 0};
};
using AmountField = BalanceField<0>;
using QuantityField = BalanceField<kBalQuantity>;

// The price of one unit, up to five decimals, or a percentage of the line above ("10%" in the company file).
struct PriceField {
    static constexpr const char* kDeclaration = "INTEGER";
    using Value = const BalType&;

    const BalType& Get() const { return m_price; }
    void Set(const BalType& price) { m_price = price; }
    void Read(const Sql& row, int column);
    void Write(Sql& row, int position) const;
    bool operator==(const PriceField& other) const {
        return ((m_price.GetMbits() ^ other.m_price.GetMbits()) & (kBalEmpty | kBalPercent)) == 0 &&
               m_price.Figure() == other.m_price.Figure();
    }

  private:
    BalType m_price{kBalQuantity | kBalEmpty | kBalNone, 0};
};

// Units of the home currency for one of the transaction's. Kept as the decimal that the float stands for.
struct RateField {
    static constexpr const char* kDeclaration = "TEXT";
    using Value = float;

    float Get() const { return m_rate; }
    void Set(float rate) { m_rate = rate; }
    void Read(const Sql& row, int column);
    void Write(Sql& row, int position) const;
    bool operator==(const RateField&) const = default;  // a NaN differs from everything

  private:
    float m_rate = 1.0f;
};

struct StringField {
    static constexpr const char* kDeclaration = "TEXT";
    using Value = const Util::TString&;

    const Util::TString& Get() const { return m_text; }
    void Set(const Util::TString& text) { m_text = text; }
    void Read(const Sql& row, int column) { m_text = row.Text(column); }
    void Write(Sql& row, int position) const {
        row.Bind(position, m_text.IsEmpty() ? nullptr : m_text.c_str());
    }
    bool operator==(const StringField& other) const {
        return m_text.Compare(other.m_text, Util::kExactCase) == Util::kEqual;
    }

  private:
    Util::TString m_text;
};

// Short texts of a fixed size, the ending NUL counted.
template <size_t size>
struct TextField {
    static constexpr const char* kDeclaration = "TEXT";
    using Value = const char*;

    const char* Get() const { return m_text; }
    void Set(const char* text) { Util::CopyText(m_text, text ? text : ""); }
    void Read(const Sql& row, int column) { Set(row.Text(column)); }
    void Write(Sql& row, int position) const { row.Bind(position, *m_text ? m_text : nullptr); }
    bool operator==(const TextField& other) const { return std::strcmp(m_text, other.m_text) == 0; }

  private:
    char m_text[size] = {};
};

// Address lines, 0 to 4, as a name has them; a line is cut to its 41 characters.
struct AddressLines {
    static constexpr int32_t kCount = 5;
    char line[kCount][kTextOfName] = {};

    const char* Get(int32_t n) const { return n >= 0 && n < kCount ? line[n] : ""; }
    void Set(int32_t n, const char* text);
    bool operator==(const AddressLines& other) const;
};
struct AddressField {
    static constexpr const char* kDeclaration = "TEXT";
    using Value = const AddressLines&;

    const AddressLines& Get() const { return m_lines; }
    void Set(const AddressLines& lines) { m_lines = lines; }
    void Read(const Sql& row, int column);
    void Write(Sql& row, int position) const;
    bool operator==(const AddressField&) const = default;

  private:
    AddressLines m_lines;
};

// Short texts by their number; most lines have none.
struct TextsField {
    static constexpr const char* kDeclaration = "TEXT";
    using Value = const std::vector<Util::TString>&;

    Value Get() const { return m_texts; }
    void Set(Value texts) { m_texts = texts; }
    void Read(const Sql& row, int column);
    void Write(Sql& row, int position) const;
    bool operator==(const TextsField& other) const;

  private:
    std::vector<Util::TString> m_texts;
};

// Texts of fields that the company defined: one line of up to 30 characters each, by the field's place.
const char* CustomTextAt(const std::vector<Util::TString>& texts, int32_t place);
std::vector<Util::TString> WithCustomText(std::vector<Util::TString> texts, int32_t place, const char* text);

// A record of a list. Its number is what counts; the object is made when someone asks for it, and a copy of
// the field makes its own, because locks belong to one object.
template <class T>
class ElementField {
  public:
    static constexpr const char* kDeclaration = "INTEGER";
    using Value = const T&;

    ElementField() = default;
    ElementField(const ElementField& other) : m_recNum(other.m_recNum) {}
    ElementField& operator=(const ElementField& other) {
        m_recNum = other.m_recNum;
        return *this;
    }

    int32_t GetRecNum() const { return m_recNum; }
    // An object with its locks lives on until another record is asked for: a field that is cleared and then
    // gets the same record again has lost nothing.
    void SetRecNum(int32_t recNum) { m_recNum = recNum; }
    const T& Get() const { return *GetWritable(); }
    T* GetWritable() const {
        if (!m_element || m_madeFor != m_recNum) {
            m_element = std::make_shared<T>(m_recNum);
            m_madeFor = m_recNum;
        }
        return m_element.get();
    }
    void Set(const T& element) {
        m_recNum = element.GetRecNum();
        if (!element.IsNew()) return;
        m_element = std::make_shared<T>(element);
        m_madeFor = m_recNum;
    }
    bool Names(const CAbstractEdListElement& element) const {
        return m_recNum && m_recNum == element.GetRecNum() && T().GetEdListType() == element.GetEdListType();
    }
    T* GetIfMade() const { return m_element.get(); }
    // The record was changed: it is read anew. What is locked is up to date and keeps its lock.
    void Refresh() const {
        if (m_element && !m_element->IsWriteLocked() && !m_element->IsInternalLocked()) m_element.reset();
    }

    void Read(const Sql& row, int column) { m_recNum = int32_t(row.Int(column)); }
    void Write(Sql& row, int position) const {
        if (m_recNum) {
            row.Bind(position, m_recNum);
        } else {
            row.Bind(position, nullptr);
        }
    }
    bool operator==(const ElementField& other) const { return m_recNum == other.m_recNum; }

  private:
    int32_t m_recNum = 0;
    mutable int32_t m_madeFor = 0;
    mutable std::shared_ptr<T> m_element;
};

#define DECLARE_STORED_FIELD(Kind, Getter, Setter, column, use) \
  public:                                                       \
    Kind::Value Getter() const;                                 \
    void Setter(Kind::Value value);                             \
                                                                \
  private:                                                      \
    Kind m_##column;
