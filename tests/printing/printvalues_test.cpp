// What a print library gets of an amount, and gives back.

#include "src/printing/printvalues.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/settingsstore/prefs.h"
#include "tests/billing/newbooks.h"

namespace {

using PrintValues = BillingTest;

TEST_F(PrintValues, ComeBackAsTheyWent) {
    // A figure counts hundred-thousandths: 1,234,000 is 12 whole and a fraction of 34,000. The
    // sign goes into the flags, so the two parts are never negative.
    struct {
        BalType value;
        uint64_t whole;
        uint32_t fraction, flags;
    } const cases[] = {
        {BalType(0, -1'234'000), 12, 34'000, kPrintAmount | kPrintNegative},
        {BalType(kBalQuantity, 250'000), 2, 50'000, 0},
        {BalType(kBalPercent, 712'500), 7, 12'500, kPrintAmount | kPrintPercent},
        {BalType(kBalError, 0), 0, 0, kPrintAmount | kPrintError},
        {refBalEmptyDollar(), 0, 0, kPrintAmount | kPrintEmpty},
        {refBalEmptyQty(), 0, 0, kPrintEmpty},
    };
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    const CCurrency none;  // so it is the home currency's format
    for (const auto& [value, whole, fraction, flags] : cases) {
        const PR_VAL printed = TevraBalToPrintBalWithCurrencyFormatting(value, &none, 0);
        EXPECT_EQ(printed.whole, whole);
        EXPECT_EQ(printed.fraction, fraction);
        EXPECT_EQ(printed.flags, flags);
        CurrencyFormat format;
        // Emptied first, so that the code found below can only come from the conversion.
        format.SetCurrencyCode("");
        const BalType back = PrintBalToTevraBalWithCurrencyFormatting(printed, &format);
        // The kind has to come back as well as the figure, or a quantity could return as an
        // amount.
        EXPECT_EQ(back.GetMbits(), value.GetMbits());
        EXPECT_EQ(back.Figure(), value.Figure());
        EXPECT_STREQ(format.GetCurrencyCode(), "USD");
        // This value was made without a currency, so the "USD" left from the conversion before has
        // to be gone afterwards.
        PrintBalToTevraBalWithCurrencyFormatting(TevraBalToPrintBal(value, 0), &format);
        EXPECT_STREQ(format.GetCurrencyCode(), "");
    }
}

}  // namespace
