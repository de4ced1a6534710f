/*
 * Gives the held value as text, where an empty variant and an empty text look the same.
 */
#include "host/ground/baseruntime/variant.h"

#include <string>

namespace Util {

TString Variant::GetString() const {
    if (auto* number = std::get_if<int32_t>(&m_value)) return std::to_string(*number).c_str();
    if (auto* text = std::get_if<TString>(&m_value)) return *text;
    return TString();
}

}  // namespace Util
