#pragma once
// The value behind a field or a table cell: a variable of the form or a binder. It is read as the text that
// the user sees and written from the text that he typed. How, depends on the kind of the field alone; one
// table in boundvalue.cpp knows every kind.

#include <memory>
#include <variant>

#include "host/ground/base/fobinder.h"
#include "host/screen/screenengine/fieldentry.h"

// A new value on its way into a field: of the type that the field's binder takes.
class FieldValue {
  public:
    FieldValue() = default;
    FieldValue(const Util::TString& text) : m_value(text) {}
    FieldValue(std::shared_ptr<CAbstractEdListElement> element) : m_value(element) {}
    // A number, an amount, a date, a text of fixed size: anything that is its bytes.
    template <class T>
    requires std::is_trivially_copyable_v<T>
    static FieldValue Of(const T& value) { return Bytes(&value, sizeof value); }
    static FieldValue Bytes(const void* value, size_t size);

    const void* Address() const;  // as events 11 and the binders take it
    bool IsEmpty() const { return std::holds_alternative<std::monostate>(m_value); }
    CAbstractEdListElement* GetElement() const;  // null: no list record

  private:
    std::variant<std::monostate, Util::TString, std::vector<unsigned char>,
                 std::shared_ptr<CAbstractEdListElement>>
        m_value;
};

// A binder of texts that keep only so many characters.
struct LimitedText {
    virtual ~LimitedText() = default;
    virtual int32_t GetMostCharacters() const = 0;  // 0: any number
};

bool IsShownKind(int16_t kind);   // a field of this kind is never typed into
bool IsTextKind(int16_t kind);    // any text can stand in it
bool IsFigureKind(int16_t kind);  // an amount or a quantity

class BoundValue {
  public:
    BoundValue(int16_t kind, FieldEntry::Place place) : m_kind(kind), m_place(place) {}

    int16_t GetKind() const { return m_kind; }
    bool IsBound() const { return m_place.binder || m_place.variable; }
    FOBinderVoidStar* GetBinder() const { return m_place.binder; }
    bool IsReadOnly() const;  // only shown: by its kind, or because nobody takes a new value
    bool FitsKind() const;    // a field of its kind can read and write values of its type

    // `field` gives format, choices and list; it is the object or the editor of the column.
    Util::TString GetText(const FormObjTag& field) const;
    // False: no value of this kind is written so.
    bool ReadText(const char* text, const FormObjTag& field, FieldValue& value) const;

    // As many characters as are kept, and no more, can be typed; 0: any number.
    int32_t GetMostCharacters() const;
    Util::TString Keep(const char* typed) const;

    int32_t GetComplaint() const;  // engine text that says how such a value is written

    // Of check boxes, radio buttons and choices; of other kinds 0 and nothing.
    int32_t GetNumber() const;
    FieldValue FromNumber(int32_t number) const;

    void Use(const std::function<void(const void*)>& use) const;  // not called when nothing is bound
    HRESULT Validate(const FieldValue& value) const;
    HRESULT Store(const FieldValue& value, CBFunctor0 except) const;
    void Confirm() const;  // the owner gets the value that he has, to the last digit
    void Advise(CBFunctor0 changed) const;
    void Unadvise(CBFunctor0 changed) const;

  private:
    int32_t GetSize() const;
    BoundType GetType() const;

    int16_t m_kind;
    FieldEntry::Place m_place;
};
