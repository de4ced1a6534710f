/*
 * Converts dates to and from text, day numbers and month numbers, and does the calendar arithmetic
 * on them. Days are counted through chrono's sys_days, months as year times 12 plus month,
 * quarters as a third of that, and FromParts packs such results back into a date. FromParts checks
 * nothing, so day, month and year from outside go through CreateDate. Typed text is split into
 * numbers, put in the order day, month, year, and then completed by CreateDate or, without a year,
 * by NearestDay.
 */
#include "host/books/commonkit/datetype.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <vector>

#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/regional.h"

namespace {

using namespace std::chrono;

// These must agree with SetLow and SetHigh, which DateAdd uses as its limits.
constexpr int32_t kFirstYear = 1901, kFinalYear = 9999;
constexpr int32_t kTwoDigitYearsFrom = 1950;  // "50" to "49" are 1950 to 2049

// Needs a real date: the null date has month 0 and day 0, which is no calendar day, so callers
// test IsZero first.
sys_days ToDays(DateType32 date) {
    return sys_days(year(date.GetYear()) / month(unsigned(date.GetMonth())) / day(unsigned(date.GetDay())));
}

DateType32 FromParts(int32_t dayOfMonth, int32_t monthOfYear, int32_t yearNumber) {
    DateType32 date;
    // 5 March 2026 becomes 20260305.
    date.Set(uint32_t(yearNumber * 10000 + monthOfYear * 100 + dayOfMonth));
    return date;
}

DateType32 FromDays(sys_days days) {
    year_month_day parts(days);
    return FromParts(int32_t(unsigned(parts.day())), int32_t(unsigned(parts.month())), int32_t(parts.year()));
}

// The same day so many months later, or that month's last.
DateType32 AddMonths(DateType32 date, int32_t months) {
    // 31 January 2027 is month 24324; one more is February, where MonthToDate cuts day 31 to 28.
    return date.IsZero() ? date : MonthToDate(DateToMonth(date) + months, date.GetDay());
}

// The numbers of a date as it was typed; empty when there is anything but numbers and separators.
std::vector<int32_t> NumbersOf(const char* text) {
    std::vector<int32_t> numbers;
    const char* end = text + std::strlen(text);
    while (text != end) {
        int32_t number = 0;
        auto [next, error] = std::from_chars(text, end, number);
        // A leading separator, a letter or a number too large for 32 bits makes the whole text
        // unreadable, not just its rest.
        if (error != std::errc() || number < 0) return {};
        numbers.push_back(number);
        text = next;
        while (text != end && std::strchr("/-. ", *text)) ++text;
    }
    return numbers;
}

// Nearest to `worked`, the day that somebody works in, or to today when it has come by then. A 29th of
// February may lie four years away, or eight around 2100.
DateType32 NearestDay(int32_t dayOfMonth, int32_t monthOfYear, DateType32 worked) {
    constexpr int32_t kLongestWait = 8;
    const DateType32 today = GetSystemDate();
    const auto distance = [&](DateType32 date) {
        const int32_t toWorked = std::abs(DateMinusDate(date, worked));
        // A day still to come is measured from the worked day alone; one that has come takes the
        // shorter way to either. With 10 December 2026 as both, 5 January 2026 is 339 days off and
        // 5 January 2027 only 26, so 2027 wins.
        return date > today ? toWorked : std::min(toWorked, DateMinusDate(today, date));
    };
    DateType32 nearest;
    for (int32_t y = worked.GetYear() - kLongestWait; y <= worked.GetYear() + kLongestWait; ++y) {
        const DateType32 day = CreateDate(dayOfMonth, monthOfYear, y);
        // CreateDate gives the null date for 29 February in a common year, and such years are
        // passed over. On a tie the earlier year stays, as only a smaller distance replaces it.
        if (!day.IsZero() && (nearest.IsZero() || distance(day) < distance(nearest))) nearest = day;
    }
    return nearest;
}

}  // namespace

const DateType32 DateType32::TheNullDate;

bool DateType32::ValidDate() const {
    int32_t monthNumber = GetMonth(), dayNumber = GetDay();
    return GetYear() >= kFirstYear && GetYear() <= kFinalYear && monthNumber >= 1 && monthNumber <= 12 &&
           dayNumber >= 1 && dayNumber <= DaysInMonth(monthNumber, GetYear());
}

DateType32 GetSystemDate() {
    return DateAndTimeToDate(GetKXRealSystemTime());
}
DateType32 NullDate() {
    return DateType32();
}
DateType32 LowDate() {
    DateType32 date;
    date.SetLow();
    return date;
}
DateType32 HighDate() {
    DateType32 date;
    date.SetHigh();
    return date;
}
DateType32 CreateDate(int32_t dayOfMonth, int32_t monthOfYear, int32_t yearNumber) {
    // The ranges are checked before packing, since a number too large would spill into its
    // neighbour: day 105 of January 2026 would pack to 20260205, a real day in February. What
    // passes here but does not exist, such as 30 February, is refused by ValidDate.
    bool fits = dayOfMonth >= 1 && dayOfMonth <= 31 && monthOfYear >= 1 && monthOfYear <= 12 &&
                yearNumber >= kFirstYear && yearNumber <= kFinalYear;
    DateType32 date = fits ? FromParts(dayOfMonth, monthOfYear, yearNumber) : DateType32();
    return date.ValidDate() ? date : DateType32();
}
bool LegalDate(DateType32 date, int32_t emptyToo, int32_t) {
    return date.IsZero() ? emptyToo == 1 : date.ValidDate();
}

int32_t DateMinusDate(DateType32 a, DateType32 b) {
    return Date2JDate(a) - Date2JDate(b);
}
int32_t Date2JDate(DateType32 date) {
    // Days from 1 January 1970, negative before it. The null date gives 0 as well, so a difference
    // with a null date counts from that day.
    return date.IsZero() ? 0 : int32_t(ToDays(date).time_since_epoch().count());
}

DateType32 DateAdd(DateType32 date, int32_t count) {
    // A step past the end stays at the end: 31 December 9999 plus one day is unchanged.
    return date.IsZero() ? date : std::clamp(FromDays(ToDays(date) + days(count)), LowDate(), HighDate());
}
DateType32 DateSub(DateType32 date, int32_t count) {
    return DateAdd(date, -count);
}

DateType32 SameDayLastMonth(DateType32 date) {
    return AddMonths(date, -1);
}
DateType32 SameDayNextMonth(DateType32 date) {
    return AddMonths(date, 1);
}
DateType32 SameDayLastYear(DateType32 date) {
    return AddMonths(date, -12);
}
DateType32 MonthAfter(DateType32 date) {
    // 28 February 2027 goes to 31 March, while 27 February goes to 27 March. The null date equals
    // its own month's end here and comes back null.
    return date == LastDateOfMonth(date) ? LastDateOfMonth(SameDayNextMonth(date)) : SameDayNextMonth(date);
}

DateType32 LastDateOfMonth(DateType32 date) {
    return date.IsZero() ? date : MonthToDate(DateToMonth(date), 31);
}
int32_t DaysInMonth(int32_t monthNumber, int32_t yearNumber) {
    return int32_t(unsigned((year(yearNumber) / month(unsigned(monthNumber)) / last).day()));
}
int32_t DateToMonth(DateType32 date) {
    // January has remainder 0, so December 2026 is 2026 * 12 + 11 = 24323, and the next month is
    // 24324 without any care for the year's end.
    return date.GetYear() * 12 + date.GetMonth() - 1;
}
DateType32 MonthToDate(int32_t monthCount, int32_t dayOfMonth) {
    int32_t yearNumber = monthCount / 12, monthNumber = monthCount % 12 + 1;
    // The day is cut to the month's length, so callers pass 31 to get the last day of any month.
    return FromParts(std::min(dayOfMonth, DaysInMonth(monthNumber, yearNumber)), monthNumber, yearNumber);
}
int32_t DateToQuarter(DateType32 date) {
    // October to December 2026 are months 24321 to 24323, all quarter 8107; QuarterToDate goes
    // back with 8107 * 3 = 24321.
    return DateToMonth(date) / 3;
}
DateType32 QuarterToDate(int32_t quarter, bool isLast) {
    return isLast ? MonthToDate(quarter * 3 + 2, 31) : MonthToDate(quarter * 3, 1);
}
DateType32 FirstDateOfFisYear() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    int32_t firstMonth = prefs ? prefs->GetFirstFiscalMonth() : 1;
    DateType32 today = GetSystemDate();
    // Goes back by the months since the fiscal year began. In February 2026 with April as first
    // month that is (2 - 4 + 12) % 12 = 10, which leads to April 2025. The added 12 keeps the
    // remainder from being negative.
    return MonthToDate(DateToMonth(today) - (today.GetMonth() - firstMonth + 12) % 12, 1);
}

Util::TString DateToString(DateType32 date, int32_t yearFormat) {
    if (date.IsZero()) return Util::TString();
    const RegionalFormat& format = GetRegionalFormat();
    char yearText[8], text[16], s = format.dateSeparator;
    int32_t d = date.GetDay(), m = date.GetMonth();
    std::snprintf(yearText, sizeof yearText, yearFormat == 0 ? "%02d" : "%04d",
                  yearFormat == 0 ? date.GetYear() % 100 : date.GetYear());
    switch (format.dateOrder) {
        case DateOrder::kMonthDayYear:
            std::snprintf(text, sizeof text, "%02d%c%02d%c%s", m, s, d, s, yearText);
            break;
        case DateOrder::kDayMonthYear:
            std::snprintf(text, sizeof text, "%02d%c%02d%c%s", d, s, m, s, yearText);
            break;
        case DateOrder::kYearMonthDay:
            std::snprintf(text, sizeof text, "%s%c%02d%c%02d", yearText, s, m, s, d);
            break;
    }
    return text;
}

bool StringToDate(const char* text, DateType32* date, DateType32 worked) {
    *date = DateType32();
    std::vector<int32_t> numbers = NumbersOf(text ? text : "");
    DateOrder order = GetRegionalFormat().dateOrder;
    // A first number above 99 can't be a day or month, so 2026-12-31 is read year first whatever
    // the system's order.
    if (numbers.size() == 3 && numbers[0] > 99) order = DateOrder::kYearMonthDay;
    if (numbers.size() != 2 && numbers.size() != 3) return false;

    // Both steps lead to day, month, year: 2026-12-31 is turned round, and 12/31/26 has its first
    // two swapped. Without a year the same steps leave day and month, so the count must have been
    // checked before.
    if (order == DateOrder::kYearMonthDay) std::reverse(numbers.begin(), numbers.end());
    if (order == DateOrder::kMonthDayYear) std::swap(numbers[0], numbers[1]);
    *date = numbers.size() == 2
                ? NearestDay(numbers[0], numbers[1], worked.IsZero() ? GetSystemDate() : worked)
                : CreateDate(numbers[0], numbers[1], FullYear(numbers[2]));
    return !date->IsZero();
}

int32_t FullYear(int32_t yearNumber) {
    // Anything else counts as a full year and passes unchanged; CreateDate then decides whether it
    // is in range.
    if (yearNumber < 0 || yearNumber > 99) return yearNumber;
    return yearNumber + (yearNumber < kTwoDigitYearsFrom % 100 ? 2000 : 1900);
}

// The caller's buffer needs 11 bytes for a date with a four-digit year. The separator counts only
// for the ISO format; any other format uses the system's order and separator, and a null date
// leaves an empty text.
void FormatDate(char* text, DateType32 date, int32_t format, char separator) {
    if (format == kDateFormatIso && !date.IsZero()) {
        std::sprintf(text, "%04d%c%02d%c%02d", date.GetYear(), separator, date.GetMonth(), separator,
                     date.GetDay());
    } else {
        std::strcpy(text, DateToString(date));
    }
}

Util::TString DateRangeToString(DateType32 from, DateType32 to) {
    return DateToString(from) + " - " + DateToString(to);
}

DateType32 DateAndTimeToDate(uint32_t time) {
    std::time_t seconds = time;
    std::tm local{};
    localtime_r(&seconds, &local);
    // The C library counts months from 0 and years from 1900.
    return FromParts(local.tm_mday, local.tm_mon + 1, local.tm_year + 1900);
}

void ExpandDateCrit(DateCritTag* dates) {
    DateType32 today = GetSystemDate();
    switch (dates->macro) {
        case kThisFiscalYearToDate:
            dates->from = FirstDateOfFisYear();
            dates->to = today;
            break;
        case kLastMonth:
            // In January this reaches December of the year before, because months are counted
            // through.
            dates->from = MonthToDate(DateToMonth(today) - 1, 1);
            dates->to = LastDateOfMonth(dates->from);
            break;
        case kLastQuarter:
            dates->from = QuarterToDate(DateToQuarter(today) - 1, false);
            dates->to = QuarterToDate(DateToQuarter(today) - 1, true);
            break;
        case kLastYear:
            dates->from = CreateDate(1, 1, today.GetYear() - 1);
            dates->to = CreateDate(31, 12, today.GetYear() - 1);
            break;
        // The caller's own dates stay as they are.
        case kDatesGiven:
            break;
        // Both names for all dates end here, and so does any number without a case: the range is
        // then fully open.
        default:
            dates->from = LowDate();
            dates->to = HighDate();
    }
}
