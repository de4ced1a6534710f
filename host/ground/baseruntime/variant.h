#pragma once
// A value whose type only its reader knows: empty, a number or a text.

#include <cstdint>
#include <variant>

#include "host/ground/base/tstring.h"

namespace Util {

class Variant {
  public:
    Variant() = default;
    Variant(uint8_t number) : m_value(int32_t(number)) {}
    Variant(int32_t number) : m_value(number) {}
    Variant(const char* text) : m_value(TString(text)) {}
    Variant(const TString& text) : m_value(text) {}

    bool IsEmpty() const { return std::holds_alternative<std::monostate>(m_value); }
    TString GetString() const;  // a number in decimal

  private:
    std::variant<std::monostate, int32_t, TString> m_value;
};

}  // namespace Util
