/*
 * Converts amounts and quantities between BalType and the flat record that the print library uses,
 * and fills in how the system writes numbers. On the way out, the magnitude, the sign and the
 * marks are stored apart, with a currency format if one is given. On the way back the same parts
 * are put together again, and the format is restored for a caller that asks for it. The overloads
 * lead to one function for each direction.
 */
#include "src/printing/printvalues.h"

#include <cstddef>

#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/frame.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/text.h"

// Both sides must agree on these layouts byte for byte. In PR_VAL, 20 bytes of numbers and four
// texts of 4 bytes put groupingPosition at 36.
static_assert(offsetof(PR_VAL, groupingPosition) == 36 && offsetof(PR_VAL, decimalDigits) == 48);
// moneyFormat ends at 7 + 40 = 47, and one byte of padding brings the 64-bit `one` to 48.
static_assert(offsetof(PR_INTNL_FMT_TYPE, moneyFormat) == 7 && offsetof(PR_INTNL_FMT_TYPE, one) == 48);

namespace {

// These marks of a BalType stand one bit lower in the flags.
constexpr uint32_t kMarks = kPrintError | kPrintPercent | kPrintEmpty;

void Write(const CurrencyFormat& format, PR_VAL& value) {
    value.isMultiCurrency = format.GetIsMultiCurrencyEnabled();
    Util::CopyText(value.currencyCode, format.GetCurrencyCode());
    Util::CopyText(value.currencySymbol, format.GetCurrencySymbol());
    Util::CopyText(value.decimalSeparator, format.GetDecimalSeparator());
    Util::CopyText(value.groupingSeparator, format.GetGroupingSeparator());
    Util::CopyText(value.groupingPosition, format.GetGroupingPosition());
    value.decimalDigits = format.GetDecimalDigits();
    value.positiveSymbolPosition = format.GetPositiveCurrencySymbolPosition();
    value.negativeSymbolPosition = format.GetNegativeCurrencySymbolPosition();
}

void Read(const PR_VAL& value, CurrencyFormat& format) {
    const PR_VAL nothing;
    // A record without currency details is read as an empty one, so the format is cleared and
    // keeps nothing from earlier use.
    const PR_VAL& from = value.isMultiCurrency ? value : nothing;
    // The record carries currency details, but the company doesn't use several currencies: the
    // symbol then comes from the system, the rest from the record.
    const bool isHome = value.isMultiCurrency && !PrefGetPrefHandle()->GetUseMultiCurrency();
    format.SetCurrencyCode(from.currencyCode);
    format.SetCurrencySymbol(isHome ? KXGetSystemMetrics()->currencySymbol : from.currencySymbol);
    format.SetDecimalSeparator(from.decimalSeparator);
    format.SetGroupingSeparator(from.groupingSeparator);
    format.SetGroupingPosition(from.groupingPosition);
    format.SetDecimalDigits(from.decimalDigits);
    format.SetPositiveCurrencySymbolPosition(from.positiveSymbolPosition);
    format.SetNegativeCurrencySymbolPosition(from.negativeSymbolPosition);
}

}  // namespace

PR_VAL TevraBalToPrintBal(BalType value, uint8_t keep) {
    return TevraBalToPrintBalWithCurrencyFormatting(value, static_cast<const CurrencyFormat*>(nullptr), keep);
}

PR_VAL TevraBalToPrintBalWithCurrencyFormatting(const BalType& value, const CCurrency* currency,
                                                uint8_t keep) {
    const CurrencyFormat* format = currency ? currency->GetForeignCurrencyFormat() : nullptr;
    // With several currencies in use, a format without a code gives way to that of the home
    // currency. Without a currency, `format` stays null and no format is written.
    if (format && !*format->GetCurrencyCode() && PrefGetPrefHandle()->GetUseMultiCurrency())
        format = GetHomeCurrency().GetForeignCurrencyFormat();
    return TevraBalToPrintBalWithCurrencyFormatting(value, format, keep);
}

PR_VAL TevraBalToPrintBalWithCurrencyFormatting(const BalType& value, const CurrencyFormat* format,
                                                uint8_t keep) {
    PR_VAL printed;
    value.GetQty(printed.whole, printed.fraction);
    // Shifting brings the marks to the record's bits: percent goes from 0x08 to 0x04. The mask
    // drops all other bits and, with `keep`, the empty mark too. An amount of -12.5 becomes whole
    // 12, fraction 50000 and flags 0x21, negative and amount.
    printed.flags = (uint32_t(value.GetMbits()) >> 1) & (keep ? kMarks & ~kPrintEmpty : kMarks);
    if (value.IsNegative()) printed.flags |= kPrintNegative;
    if (!value.IsQuantity()) printed.flags |= kPrintAmount;
    if (format) Write(*format, printed);
    return printed;
}

BalType PrintBalToTevraBal(PR_VAL value) {
    return PrintBalToTevraBalWithCurrencyFormatting(value, nullptr);
}

BalType PrintBalToTevraBalWithCurrencyFormatting(PR_VAL value, CurrencyFormat* format) {
    if (format) Read(value, *format);
    const bool isAmount = (value.flags & kPrintAmount) != 0;
    // Empty values return early, as amounts and quantities each have an empty value of their own;
    // whole, fraction and sign are then ignored.
    if (value.flags & kPrintEmpty) return isAmount ? refBalEmptyDollar() : refBalEmptyQty();
    const int32_t sign = value.flags & kPrintNegative ? kBalNegative : kBalPositive;
    const BalType figure = QntyCreate(sign, value.whole, value.fraction, 0);
    // The marks move back up by one bit. An error that arose while the figure was built is added
    // to those from the record, so it isn't lost.
    const uint32_t marks = (value.flags & kMarks) << 1 | (figure.GetMbits() & kBalError);
    return BalType(uint8_t(marks | (isAmount ? 0 : kBalQuantity)), figure.Figure());
}

void PrintFillIntlInfo(PR_INTNL_FMT_TYPE* info) {
    const KXSystemMetricsTag& system = *KXGetSystemMetrics();
    // Only this bit is set and the others are kept, so the caller must have given `flags` a value
    // before.
    info->flags |= 1;
    info->thousandsSeparator = system.thousandsSeparator;
    info->decimalSeparator = system.decimalSeparator;
    info->decimalDigits = 2;
    Util::CopyText(info->moneyFormat, system.moneyFormat);
    info->one = 1;
    Util::CopyText(info->currencySymbol, system.currencySymbol);
    info->zero = 0;
}
