#pragma once
// Templates speak of objects, columns and footer fields by their usual numbers, which are those of the
// invoice. A window may number them its own way, and then says in its resources what each one is:
//
//   object { id 30008  as 610  type field ... }     the date; without `as` an object is what its id says
//   own-numbers 1                                   in columns and footers: only what has `as` is a usual one
//   column { id 9  as 10  title "Ordered" ... }     the quantity

#include <cstdint>

class FormNumbers {
  public:
    static constexpr int16_t kNone = -1;

    static FormNumbers OfLayout(int32_t layout);
    static FormNumbers OfTemplate(int32_t templateType);  // a kind without a window has the usual ones
    FormNumbers Columns() const;                          // of the table in this layout
    FormNumbers Footer() const;

    int16_t Own(int16_t usual) const;  // kNone: this window has nothing of the kind
    int16_t Usual(int16_t own) const;  // kNone: no template knows it
    bool AreOwn() const;
    const char* TitleOf(int16_t usual) const;  // as the resource has it

  private:
    struct Index;
    explicit FormNumbers(const Index* index) : m_index(index) {}
    static const Index* Read(int16_t type, int32_t id);
    const Index* ReadTable(int16_t type, const char* key) const;

    const Index* m_index;
};

constexpr int16_t kUsualLineTable = 641;
