#pragma once
// Amounts, quantities, rates and percentages: an exact decimal with five places and a tag that says what kind
// of number it is. Zero and empty are different values. A percentage holds its percent figure (7.5 % is 7.5)
// and counts as its hundredth where it multiplies, divides or is compared.

#include <compare>
#include <cstdint>

#pragma pack(push, 1)

// A signed count of 1/100,000.
class KXDecimal64 {
  public:
    constexpr KXDecimal64(int64_t raw = 0) : m_raw(raw) {}
    constexpr int64_t Raw() const { return m_raw; }
    constexpr bool IsZero() const { return m_raw == 0; }

  private:
    int64_t m_raw;
};

enum BalSign : int32_t { kBalPositive = 0, kBalNegative = 1 };

// Tag bits.
constexpr uint8_t kBalQuantity = 0x01;  // quantity or rate, five decimals; clear: amount, two
constexpr uint8_t kBalError = 0x04;     // not computable; every result made from it has the bit too
constexpr uint8_t kBalPercent = 0x08;
constexpr uint8_t kBalEmpty = 0x10;  // nothing entered, shown as no text
constexpr uint8_t kBalNone = 0x20;   // no figure of its own; counts as zero

class BalType {
  public:
    constexpr BalType() = default;  // the zero amount 0x20
    constexpr BalType(uint8_t bits, int64_t raw) : m_bits(bits), m_value(raw) {}

    uint8_t GetMbits() const { return m_bits; }
    void _SetMbits(uint8_t bits) { m_bits = bits; }
    void _SetKXDecimal(uint64_t raw) { m_value = KXDecimal64(int64_t(raw)); }
    KXDecimal64 GetKXDecimal() const { return m_value; }

    bool HasFigure() const { return (m_bits & (kBalEmpty | kBalNone)) == 0; }
    bool IsPercent() const { return (m_bits & kBalPercent) != 0; }
    bool IsQuantity() const { return (m_bits & kBalQuantity) != 0; }
    bool IsError() const { return (m_bits & kBalError) != 0; }
    int64_t Figure() const { return HasFigure() ? m_value.Raw() : 0; }  // in 1/100,000

    int32_t GetSign() const { return IsNegative() ? kBalNegative : kBalPositive; }
    bool IsNegative() const { return Figure() < 0; }

    uint64_t GetDollars() const;  // of the magnitude
    int32_t GetCents() const;
    int64_t AsPennies() const;
    void SetFromPennies(int64_t pennies);
    void GetQty(uint64_t& whole, uint32_t& fraction) const;  // of the magnitude, fraction in 1/100,000

    static const BalType ONE_QUANTITY, ZERO_PCT;

  private:
    uint8_t m_bits = kBalNone;
    KXDecimal64 m_value;
};
#pragma pack(pop)
static_assert(sizeof(BalType) == 9);

extern const BalType BalType_ZERO_DOLLAR, BalType_ONE_DOLLAR, BalType_ONE_QUANTITY, BalType_ZERO_PCT,
    BalType_HUNDRED_PCT;
const BalType& refBalEmptyDollar();
const BalType& refBalEmptyQty();

BalType BalAdd(const BalType& a, const BalType& b);
BalType BalSubtract(const BalType& a, const BalType& b);
BalType BalMultiply(const BalType& a, const BalType& b);      // an amount is rounded to the cent
BalType BalMultiplyQnty(const BalType& a, const BalType& b);  // as a quantity
BalType BalDivide(const BalType& a, const BalType& b);        // by zero: the error mark
BalType BalScale(const BalType& value, const BalType& numerator, const BalType& denominator);  // rounded once
void BalAddPtr(BalType* sum, const BalType* value);
void BalSubtractPtr(BalType* sum, const BalType* value);
BalType BalNegate(const BalType& value);
BalType BalAbs(const BalType& value);
BalType BalRound(const BalType& value, int32_t zero, int32_t decimals);

int32_t BalPickyCompare(const BalType& a, const BalType& b, int32_t picky = 1);  // -1, 0, 1; exact
int32_t BalAbsCompare(const BalType& a, const BalType& b);
bool IsGTZero(const BalType& value);
bool IsNonZero(const BalType& value);
bool IsZero(const BalType& value);

BalType BalCreate(int32_t sign, uint64_t dollars, uint32_t cents);
BalType QntyCreate(int32_t sign, uint64_t whole, uint32_t fraction, int32_t zero);
BalType Bal2Qnty(const BalType& value);     // marked a quantity; 18 % becomes 0.18
BalType Qnty2Bal(const BalType& value);     // amount, rounded to the cent
BalType Bal2Percent(const BalType& value);  // 18 becomes 18 %
double Bal2Double(const BalType& value);
BalType Double2Bal(double value);
void SetBalTypeTypeBasedOnZerosAfterDecimal(BalType& value);

inline BalType operator+(const BalType& a, const BalType& b) {
    return BalAdd(a, b);
}
inline BalType operator-(const BalType& a, const BalType& b) {
    return BalSubtract(a, b);
}
inline BalType operator*(const BalType& a, const BalType& b) {
    return BalMultiply(a, b);
}
inline BalType operator/(const BalType& a, const BalType& b) {
    return BalDivide(a, b);
}
inline BalType operator-(const BalType& value) {
    return BalNegate(value);
}
inline bool operator==(const BalType& a, const BalType& b) {
    return BalPickyCompare(a, b) == 0;
}
inline std::strong_ordering operator<=>(const BalType& a, const BalType& b) {
    return BalPickyCompare(a, b) <=> 0;
}

BalType String2Qnty(const char* text);  // no text: the empty quantity; unreadable: zero

// Units of the home currency for one unit of another, exact: a rate that arrives as a float counts as the
// shortest decimal that reads back to it. Both answer amounts, rounded to the cent.
BalType BalTimesRate(const BalType& amount, float rate);
BalType BalByRate(const BalType& amount, float rate);
BalType QntyByRate(const BalType& price, float rate);  // keeps five decimals
