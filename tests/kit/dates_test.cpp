/*
 * Checks how dates are read, written and counted: text to date and back in three regional orders,
 * refusal of impossible days, and steps across months, years and quarters. Two helpers turn text
 * into dates and dates into ISO text, so that expectations can be written as plain strings. The
 * regional format is shared by the whole program, so the test that changes it keeps a copy and
 * puts it back before the later checks, which use month/day text.
 */
#include <gtest/gtest.h>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/regional.h"

namespace {

// An ISO date takes ten characters and the terminator, so sixteen are enough.
std::string Iso(DateType32 date) {
    char text[16];
    FormatDate(text, date, kDateFormatIso, '-');
    return text;
}
DateType32 Date(const char* text) {
    DateType32 date;
    EXPECT_TRUE(StringToDate(text, &date)) << text;
    return date;
}

TEST(Dates, ReadsWhatItWritesInEveryOrder) {
    RegionalFormat& format = GetRegionalFormat();
    const RegionalFormat usual = format;
    struct {
        DateOrder order;
        char separator;
        const char *text, *shortText;
    } orders[] = {{DateOrder::kMonthDayYear, '/', "12/05/2026", "12/05/26"},
                  {DateOrder::kDayMonthYear, '.', "05.12.2026", "05.12.26"},
                  {DateOrder::kYearMonthDay, '-', "2026-12-05", "26-12-05"}};
    // Day 5 and month 12 could both be a month, so a reader that swaps them gets 12 May and fails.
    const DateType32 date = CreateDate(5, 12, 2026);
    for (const auto& order : orders) {
        format.dateOrder = order.order;
        format.dateSeparator = order.separator;
        EXPECT_STREQ(DateToString(date), order.text);
        EXPECT_STREQ(DateToString(date, 0), order.shortText);
        for (const char* text : {order.text, order.shortText, "2026-12-05"})
            EXPECT_EQ(Date(text), date) << text;
    }
    format = usual;
    EXPECT_STREQ(DateToString(NullDate()), "");
    // Without a year, 29 February must land in a year that has one.
    EXPECT_EQ(Date("2/29").GetYear() % 4, 0);
    const DateType32 today = GetSystemDate();
    // A text without a year means the nearest such day, not the current year. On 1 January 2027,
    // 170 days back is 15 July 2026, and "7/15" must give 2026 again.
    for (int32_t days : {-170, 0, 170}) {
        const DateType32 day = DateAdd(today, days);
        if (day.GetMonth() == 2 && day.GetDay() == 29) continue;
        const std::string text = std::to_string(day.GetMonth()) + "/" + std::to_string(day.GetDay());
        EXPECT_EQ(Date(text.c_str()), day);
    }
}

TEST(Dates, RefusesWhatIsNoDay) {
    for (const char* text : {"", "02/30/2026", "13/01/2026", "1/1/1900", "12/15/2026x", "soon", "1/2/3/4",
                             "-5/1/2026", "02/29/2100", "99999999999/1/1"}) {
        // The date starts as today, so the check for zero shows that a refused text clears it.
        // 2100 is no leap year, because a century must be divisible by 400.
        DateType32 date = GetSystemDate();
        EXPECT_FALSE(StringToDate(text, &date)) << text;
        EXPECT_TRUE(date.IsZero()) << text;
    }
    // The second argument decides here whether a null date is legal.
    EXPECT_TRUE(LegalDate(NullDate(), 1, 1));
    EXPECT_FALSE(LegalDate(NullDate(), 0, 1));
}

TEST(Dates, CountsOnTheCalendar) {
    EXPECT_EQ(Iso(DateAdd(Date("02/28/2028"), 1)), "2028-02-29");
    EXPECT_EQ(Iso(DateSub(Date("01/01/2027"), 1)), "2026-12-31");
    EXPECT_EQ(DateMinusDate(Date("03/01/2028"), Date("03/01/2027")), 366);
    // A day the target month lacks becomes its last day: 31 March goes back to 28 February.
    EXPECT_EQ(Iso(SameDayLastMonth(Date("03/31/2027"))), "2027-02-28");
    EXPECT_EQ(Iso(SameDayNextMonth(Date("12/31/2026"))), "2027-01-31");
    EXPECT_EQ(Iso(SameDayLastYear(Date("02/29/2028"))), "2027-02-28");
    EXPECT_EQ(Iso(LastDateOfMonth(Date("02/01/2028"))), "2028-02-29");
    // The quarter number carries its year, for both the first and the last day come back from it
    // alone.
    int32_t quarter = DateToQuarter(Date("11/15/2026"));
    EXPECT_EQ(Iso(QuarterToDate(quarter, false)) + Iso(QuarterToDate(quarter, true)), "2026-10-012026-12-31");
    // Null stays null and the highest date stays the highest, so neither end turns into an
    // ordinary day.
    EXPECT_TRUE(DateAdd(NullDate(), 5).IsZero());
    EXPECT_EQ(DateAdd(HighDate(), 5), HighDate());
    EXPECT_LT(Date("12/31/2026"), Date("01/01/2027"));
    // The plain number must sort like the date, which this pair shows: day and month fall from 31
    // and 12 to 1 and 1 while the year rises.
    EXPECT_LT(Date("12/31/2026").AsULong(), Date("01/01/2027").AsULong());
}

}  // namespace
