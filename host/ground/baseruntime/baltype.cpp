/*
 * Computes with decimals held as 64-bit counts of 1/100,000, using 128-bit integers in between so
 * that a product or quotient is rounded once, at the end. An operation first settles the tag bits
 * of its result, for two operands mostly through KindOf, then passes the raw figure to Make, which
 * checks the range, or to Rounded, which also brings amounts to the cent. Hundredth supplies the
 * factor 100 wherever a percentage takes part. Failures travel as the error bit in the result, not
 * as exceptions.
 */
#include "host/ground/baseruntime/baltype.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "host/ground/baseruntime/numbertext.h"

namespace {

using Wide = __int128;

constexpr int64_t kOne = 100'000;  // one whole unit
constexpr int64_t kCent = 1'000;   // one hundredth

// Rounded half away from zero, so that a debit and the credit against it round alike.
Wide DivideRounded(Wide value, Wide by) {
    // A negative divisor hands its sign to the value, so `half` is positive. Division cuts towards
    // zero, hence the negative branch works on the magnitude: -2500 by 1000 gives -3, as 2500
    // gives 3. `by` must not be zero.
    if (by < 0) {
        value = -value;
        by = -by;
    }
    Wide half = by / 2;
    return value >= 0 ? (value + half) / by : -((-value + half) / by);
}

BalType Make(Wide raw, uint8_t bits) {
    // The lowest 64-bit value is refused too, which keeps the range symmetric, so negating a
    // result or taking its magnitude cannot overflow.
    if (raw > std::numeric_limits<int64_t>::max() || raw < -std::numeric_limits<int64_t>::max()) {
        return BalType(uint8_t(bits | kBalError), 0);
    }
    return BalType(bits, int64_t(raw));
}

// The kind of a result: a percentage when all operands are; a quantity when every other one with a figure is.
uint8_t KindOf(const BalType& a, const BalType& b) {
    uint8_t error = (a.GetMbits() | b.GetMbits()) & kBalError;
    if (a.IsPercent() && b.IsPercent()) return kBalPercent | error;
    auto counts = [](const BalType& value) { return !value.IsPercent() && value.HasFigure(); };
    // An amount times a percentage stays an amount, and a quantity times a percentage a quantity,
    // since the percentage has no say beside a figure that counts. When neither counts, 5 % with
    // an empty amount gives an amount.
    bool anyCounts = counts(a) || counts(b);
    auto allowsQuantity = [&](const BalType& value) {
        return (anyCounts ? !counts(value) : value.IsPercent()) || value.IsQuantity();
    };
    return uint8_t((allowsQuantity(a) && allowsQuantity(b) ? kBalQuantity : 0) | error);
}

// An amount is kept to the cent; `raw` has `scale` units to one of a BalType.
BalType Rounded(Wide raw, Wide scale, uint8_t bits) {
    if (bits & (kBalQuantity | kBalPercent)) return Make(DivideRounded(raw, scale), bits);
    // One division by both factors avoids rounding twice: 14996 at scale 10 gives 1 cent, whereas
    // rounding to 1500 first would give 2.
    return Make(DivideRounded(raw, scale * kCent) * kCent, bits);
}

BalType Sum(const BalType& a, const BalType& b, int sign) {
    uint8_t bits = KindOf(a, b);
    // Without a figure on either side the result has none, but it is no longer marked empty. One
    // figure is enough to make the result a figure.
    if (!a.HasFigure() && !b.HasFigure()) return BalType(uint8_t(bits | kBalNone), 0);
    return Make(Wide(a.Figure()) + sign * Wide(b.Figure()), bits);
}

// What a percentage divides by where it counts as its hundredth.
Wide Hundredth(const BalType& value) {
    return value.IsPercent() ? 100 : 1;
}

BalType Product(const BalType& a, const BalType& b, uint8_t bits) {
    if (!a.HasFigure() && !b.HasFigure()) return BalType(uint8_t(bits | kBalNone), 0);
    // Both figures carry the factor kOne, so one is divided out. 200.00 times 7.5 % is 20,000,000
    // * 750,000 / 10,000,000 = 1,500,000, which is 15.00.
    Wide scale = kOne * Hundredth(a) * Hundredth(b);
    if (bits & kBalPercent) scale /= 100;  // a percentage again holds its percent figure
    return Rounded(Wide(a.Figure()) * b.Figure(), scale, bits);
}

// A float as the shortest decimal that reads back to it: digits and the power of ten that they are divided
// by.
struct Decimal {
    Wide digits = 0;
    Wide scale = 1;
};
// 1.1f becomes digits 11 and scale 10, without the binary tail that a conversion to double would
// bring in.
Decimal ShortestDecimal(float value) {
    char text[64];
    auto end = std::to_chars(text, text + sizeof text, std::fabs(value), std::chars_format::fixed).ptr;
    Decimal decimal;
    bool behindPoint = false;
    for (const char* c = text; c != end; ++c) {
        if (*c == '.') {
            behindPoint = true;
        } else if (decimal.scale < 1'000'000'000'000) {
            decimal.digits = decimal.digits * 10 + (*c - '0');
            if (behindPoint) decimal.scale *= 10;
        }
    }
    if (value < 0) decimal.digits = -decimal.digits;
    return decimal;
}

}  // namespace

// Built at compile time, so the public constants copied from them are ready before any static
// initialiser in another file runs.
constexpr BalType kZeroAmount(kBalNone, 0), kOneAmount(0, kOne), kOneQuantity(kBalQuantity, kOne),
    kZeroPercent(kBalPercent | kBalNone, 0), kHundredPercent(kBalPercent, 100 * kOne);
const BalType BalType_ZERO_DOLLAR = kZeroAmount, BalType_ONE_DOLLAR = kOneAmount,
              BalType_ONE_QUANTITY = kOneQuantity, BalType_ZERO_PCT = kZeroPercent,
              BalType_HUNDRED_PCT = kHundredPercent;
const BalType BalType::ONE_QUANTITY = kOneQuantity, BalType::ZERO_PCT = kZeroPercent;

const BalType& refBalEmptyDollar() {
    static constexpr BalType empty(kBalEmpty | kBalNone, 0);
    return empty;
}
const BalType& refBalEmptyQty() {
    static constexpr BalType empty(kBalEmpty | kBalNone | kBalQuantity, 0);
    return empty;
}

uint64_t BalType::GetDollars() const {
    return uint64_t(std::llabs(Figure()) / kOne);
}
// Cuts off what lies below the cent, where AsPennies rounds: 12.34567 has 34 cents here but 1235
// pennies there.
int32_t BalType::GetCents() const {
    return int32_t(std::llabs(Figure()) % kOne / kCent);
}
int64_t BalType::AsPennies() const {
    return int64_t(DivideRounded(Figure(), kCent));
}
void BalType::SetFromPennies(int64_t pennies) {
    *this = Make(Wide(pennies) * kCent, 0);
}
void BalType::GetQty(uint64_t& whole, uint32_t& fraction) const {
    uint64_t size = uint64_t(std::llabs(Figure()));
    whole = size / kOne;
    fraction = uint32_t(size % kOne);
}
BalType BalAdd(const BalType& a, const BalType& b) {
    return Sum(a, b, 1);
}
BalType BalSubtract(const BalType& a, const BalType& b) {
    return Sum(a, b, -1);
}
BalType BalMultiply(const BalType& a, const BalType& b) {
    return Product(a, b, KindOf(a, b));
}
BalType BalMultiplyQnty(const BalType& a, const BalType& b) {
    // Leaves out the percent bit, so 50 % times 50 % comes out as the quantity 0.25, where
    // BalMultiply gives 25 %.
    return Product(a, b, uint8_t((KindOf(a, b) & kBalError) | kBalQuantity));
}

BalType BalDivide(const BalType& a, const BalType& b) {
    uint8_t bits = KindOf(a, b);
    // Tests the figure and not the tags, so an empty divisor is an error as well.
    if (b.Figure() == 0) return BalType(uint8_t(bits | kBalError), 0);
    Wide scale = Hundredth(a);
    Wide raised = Wide(a.Figure()) * kOne * Hundredth(b);
    if (bits & kBalPercent) raised *= 100;
    // Not brought to the cent, even for amounts: 10.00 by 3.00 gives 3.33333. Dividing 15.00 by
    // 7.5 % gives 200.00.
    return Make(DivideRounded(raised, Wide(b.Figure()) * scale), bits);
}

// The result keeps the kind of `value`, whatever the other two are. 10.00 scaled by 2 over 3 gives
// 6.67, rounded only after the division.
BalType BalScale(const BalType& value, const BalType& numerator, const BalType& denominator) {
    uint8_t bits = value.GetMbits() & (kBalQuantity | kBalPercent | kBalError);
    bits |= (numerator.GetMbits() | denominator.GetMbits()) & kBalError;
    Wide product = Wide(value.Figure()) * numerator.Figure();
    // The product of two 64-bit figures fits into 128 bits, but another factor of 100 may not, so
    // that step is checked.
    if (denominator.Figure() == 0 || __builtin_mul_overflow(product, Hundredth(denominator), &product)) {
        return BalType(uint8_t(bits | kBalError), 0);
    }
    return Rounded(product, Wide(denominator.Figure()) * Hundredth(numerator), bits);
}

void BalAddPtr(BalType* sum, const BalType* value) {
    *sum = BalAdd(*sum, *value);
}
void BalSubtractPtr(BalType* sum, const BalType* value) {
    *sum = BalSubtract(*sum, *value);
}
BalType BalNegate(const BalType& value) {
    return BalType(value.GetMbits(), -value.GetKXDecimal().Raw());
}
BalType BalAbs(const BalType& value) {
    return value.IsNegative() ? BalNegate(value) : value;
}

BalType BalRound(const BalType& value, int32_t, int32_t decimals) {
    Wide step = kOne;
    // Two decimals leave a step of 1,000, so 2.345 becomes 2.35. From five decimals on the step is
    // 1 and nothing changes.
    for (int32_t i = 0; i < decimals && step > 1; ++i) step /= 10;
    return Make(DivideRounded(value.GetKXDecimal().Raw(), step) * step, value.GetMbits());
}

int32_t BalPickyCompare(const BalType& a, const BalType& b, int32_t) {
    // Cross-multiplied instead of divided, so nothing is lost: 50 % and 0.5 both give 5,000,000.
    // Kinds are ignored, and empty equals zero.
    Wide left = Wide(a.Figure()) * Hundredth(b), right = Wide(b.Figure()) * Hundredth(a);
    return left < right ? -1 : left > right ? 1 : 0;
}
int32_t BalAbsCompare(const BalType& a, const BalType& b) {
    return BalPickyCompare(BalAbs(a), BalAbs(b));
}
bool IsGTZero(const BalType& value) {
    return value.Figure() > 0;
}
bool IsNonZero(const BalType& value) {
    return value.Figure() != 0;
}
bool IsZero(const BalType& value) {
    return value.Figure() == 0;
}

BalType BalCreate(int32_t sign, uint64_t dollars, uint32_t cents) {
    // Cents above 99 carry over: 1 and 250 make 3.50. A sum beyond 64 bits gets the error mark in
    // Make.
    Wide raw = Wide(dollars) * kOne + Wide(cents) * kCent;
    return Make(sign == kBalNegative ? -raw : raw, 0);
}
BalType QntyCreate(int32_t sign, uint64_t whole, uint32_t fraction, int32_t) {
    Wide raw = Wide(whole) * kOne + fraction;
    return Make(sign == kBalNegative ? -raw : raw, kBalQuantity);
}

BalType Bal2Qnty(const BalType& value) {
    // The percent tag goes because the figure is divided by 100 below; 7.12345 % becomes 0.07123.
    uint8_t bits = uint8_t((value.GetMbits() & ~kBalPercent) | kBalQuantity);
    return Make(DivideRounded(value.GetKXDecimal().Raw(), Hundredth(value)), bits);
}
BalType Qnty2Bal(const BalType& value) {
    uint8_t bits = uint8_t(value.GetMbits() & ~(kBalPercent | kBalQuantity));
    return Rounded(value.GetKXDecimal().Raw(), Hundredth(value), bits);
}
BalType Bal2Percent(const BalType& value) {
    // Changes only the tag and not the figure, so 0.18 becomes 0.18 %.
    return BalType(uint8_t((value.GetMbits() & ~kBalQuantity) | kBalPercent), value.GetKXDecimal().Raw());
}
double Bal2Double(const BalType& value) {
    return double(value.Figure()) / double(kOne) / double(int64_t(Hundredth(value)));
}
BalType Double2Bal(double value) {
    // 9e13 times 100,000 is 9e18, just inside the 64-bit range, so llround below cannot overflow.
    if (!std::isfinite(value) || std::fabs(value) > 9e13) return BalType(kBalError, 0);
    return Make(Wide(std::llround(value * double(kOne))), 0);
}
void SetBalTypeTypeBasedOnZerosAfterDecimal(BalType& value) {
    // 12.34 has no digits below the cent and becomes an amount; 12.345 becomes a quantity. The
    // figure itself and the other tags stay.
    bool wholeCents = value.GetKXDecimal().Raw() % kCent == 0;
    value._SetMbits(uint8_t(wholeCents ? value.GetMbits() & ~kBalQuantity : value.GetMbits() | kBalQuantity));
}

BalType String2Qnty(const char* text) {
    NumberText number = ReadNumberText(text);
    return number.kind == NumberText::kNothing ? refBalEmptyQty() : BalType(kBalQuantity, number.raw);
}

BalType BalTimesRate(const BalType& amount, float rate) {
    // An amount without a figure comes back with its tags, so empty stays empty.
    if (!amount.HasFigure()) return amount;
    Decimal by = ShortestDecimal(rate);
    return Rounded(Wide(amount.Figure()) * by.digits, by.scale, amount.GetMbits() & kBalError);
}

namespace {

BalType ByRate(const BalType& value, float rate, uint8_t kind) {
    if (!value.HasFigure()) return value;
    Decimal by = ShortestDecimal(rate);
    // Also met by a rate so small that its first twelve decimals are zeros.
    if (by.digits == 0) return BalType(kBalError, 0);
    // Dividing by digits/scale is multiplying by scale/digits: 110.00 at 1.1 is 11,000,000 * 10 /
    // 11, which is 100.00.
    return Rounded(Wide(value.Figure()) * by.scale, by.digits, kind | (value.GetMbits() & kBalError));
}

}  // namespace

BalType BalByRate(const BalType& amount, float rate) {
    return ByRate(amount, rate, 0);
}
BalType QntyByRate(const BalType& price, float rate) {
    // The quantity tag makes Rounded keep five places: 1.00 at a rate of 3 gives 0.33333, where
    // BalByRate gives 0.33.
    return ByRate(price, rate, kBalQuantity);
}
