/*
 * Turns figures and currencies into payload text, using whole numbers so that no floating-point
 * error creeps in.
 */
#include "src/einvoice/payloadvalues.h"

#include <cstdlib>
#include <string>

Util::TString FormatSigned(const BalType& value, int32_t decimals) {
    int64_t step = 100'000;  // of the last decimal, in the units of the figure
    for (int32_t i = 0; i < decimals; ++i) step /= 10;
    // Rounds halves away from zero: figure 1234500 at two decimals gives 1235 steps, "12.35". More
    // than five decimals would make the step zero.
    const int64_t steps = (std::abs(value.Figure()) + step / 2) / step;
    std::string text = std::to_string(steps);
    // Pads small numbers, so 5 steps become "0.05".
    if (text.size() <= size_t(decimals)) text.insert(0, size_t(decimals) + 1 - text.size(), '0');
    text.insert(text.size() - size_t(decimals), ".");
    return ((value.IsNegative() && steps ? "-" : "") + text).c_str();
}

Util::TString CodeOf(const CCurrency& currency) {
    const Util::TString code = currency.GetCode();
    return code.IsEmpty() ? Util::TString("USD") : code;
}
