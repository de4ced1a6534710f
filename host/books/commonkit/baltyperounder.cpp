/*
 * Rounds a value down to a number of the series, then adds one step where the method asks for it.
 */
#include "host/books/commonkit/baltyperounder.h"

HRESULT BalTypeRounder::SetMethod(int32_t method) {
    if (method < kNone || method > kDown) return kErrBadArgument;
    m_method = method;
    return kOk;
}
HRESULT BalTypeRounder::SetRoundToAmount(const BalType& amount) {
    // A step above zero keeps the % in Round from dividing by zero.
    if (!IsGTZero(amount) || amount.IsError()) return kErrBadArgument;
    m_step = amount.Figure();
    return kOk;
}
HRESULT BalTypeRounder::SetOffset(const BalType& offset) {
    if (offset.IsError()) return kErrBadArgument;
    m_offset = offset.Figure();
    return kOk;
}

BalType BalTypeRounder::Round(const BalType& value) const {
    if (m_method == kNone || !value.HasFigure()) return value;
    // % keeps the sign of a negative figure, so m_step is added to bring the rest back to 0 or
    // more. 5.30 is 530000; with offset -1000 and step 100000 the rest is 31000, and rounding up
    // gives 599000.
    const int64_t above = ((value.Figure() - m_offset) % m_step + m_step) % m_step;  // the number below it
    const bool goesUp = m_method == kUp ? above > 0 : m_method == kNearest && 2 * above >= m_step;
    return {value.GetMbits(), value.Figure() - above + (goesUp ? m_step : 0)};
}
