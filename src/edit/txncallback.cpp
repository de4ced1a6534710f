#include "src/edit/txncallback.h"

bool CTxnCallback::Transform(void* bytes, int32_t length) {
    constexpr uint8_t kStep = 0x5B;  // odd, so that 256 places in a row have different masks
    auto* byte = static_cast<uint8_t*>(bytes);
    for (int32_t place = 0; place < length; ++place) byte[place] ^= uint8_t(place * kStep + kStep);
    return true;
}
