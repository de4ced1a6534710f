#pragma once
// Values of list records that stay as they are once the record is used, because the books were kept by them.
// For all lists they stand in one table: host/books/catalogmodel/fixedvalues.cpp.

#include <cstdint>
#include <span>

class CAbstractEdListElement;

struct FixedValue {
    int16_t list;
    const char* column;
    // Has the record been used so that the value can't change from the stored to the changed one?
    bool (*isFixed)(const CAbstractEdListElement& stored, const CAbstractEdListElement& changed);
};
void SetFixedValues(std::span<const FixedValue> values);

bool ChangesFixedValue(const CAbstractEdListElement& changed);  // of a stored record
