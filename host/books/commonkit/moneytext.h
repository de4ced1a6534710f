#pragma once
// Amounts, quantities, rates and percentages as people write them, and back. An empty value gives an empty
// text, zero does not. What Money2Str writes, String2Bal reads.

#include <cstddef>
#include <cstdint>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

// What counts in the flags; they are also the formats of fields and columns (screenengine/codes.h), whose
// other bits have no effect here.
constexpr int32_t kMoneySignTurned = 0x4;  // credits, payments
constexpr int32_t kMoneySignOff = 0x8;
constexpr int32_t kMoneyPercentToo = 0x10;  // the field takes an amount or a percentage
constexpr int32_t kMoneyPercentOnly = 0x100;
constexpr int32_t kMoneyRate = 0x400;  // a price or rate: two to five decimals
constexpr int32_t kMoneyWithCurrency = 0x2000;
constexpr int32_t kMoneyPlain = 0x10000;  // "." and no grouping; read back on any system
constexpr int32_t kMoneyWithoutCurrency = 0x80000 | 0x2000000;

constexpr size_t kMoneyTextSize = 34;  // the longest text and its NUL

Util::TString Money2Str(const BalType& value, int32_t flags = 0);
bool IsShownNegative(const BalType& value, int32_t flags);
void Money2Str_s(char* text, size_t size, const BalType& value, int32_t flags);

BalType String2Bal(const char* text);  // no text, or none that is an amount: the empty amount
// Negative: the text is not an amount.
int32_t LegalAmount(const char* text, int32_t flags, int32_t last = 1);

// How a currency is written. A new one is the home currency's.
class CurrencyFormat {
  public:
    CurrencyFormat();

    bool GetIsMultiCurrencyEnabled() const { return m_isMultiCurrency; }
    const char* GetCurrencyCode() const { return m_code; }
    const char* GetCurrencySymbol() const { return m_symbol; }
    const char* GetDecimalSeparator() const { return m_decimalSeparator; }
    const char* GetGroupingSeparator() const { return m_groupingSeparator; }
    const char* GetGroupingPosition() const {  // null: groups of three digits
        return m_groupingPosition.IsEmpty() ? nullptr : m_groupingPosition.c_str();
    }
    int32_t GetDecimalDigits() const { return m_decimalDigits; }
    int32_t GetPositiveCurrencySymbolPosition() const { return m_positivePosition; }  // 0: before the amount
    int32_t GetNegativeCurrencySymbolPosition() const { return m_negativePosition; }

    void SetIsMultiCurrencyEnabled(bool on) { m_isMultiCurrency = on; }
    void SetCurrencyCode(const char* code) { m_code = code; }
    void SetCurrencySymbol(const char* symbol) { m_symbol = symbol; }
    void SetDecimalSeparator(const char* separator) { m_decimalSeparator = separator; }
    void SetGroupingSeparator(const char* separator) { m_groupingSeparator = separator; }
    void SetGroupingPosition(const char* position) { m_groupingPosition = position; }
    void SetDecimalDigits(int32_t digits) { m_decimalDigits = digits; }
    void SetPositiveCurrencySymbolPosition(int32_t position) { m_positivePosition = position; }
    void SetNegativeCurrencySymbolPosition(int32_t position) { m_negativePosition = position; }

  private:
    bool m_isMultiCurrency = false;
    Util::TString m_code, m_symbol, m_decimalSeparator, m_groupingSeparator, m_groupingPosition;
    int32_t m_decimalDigits = 2, m_positivePosition = 0, m_negativePosition = 0;
};

Util::TString Money2StrWithCurrencyFormat(const BalType& value, int32_t flags, const CurrencyFormat* format);
