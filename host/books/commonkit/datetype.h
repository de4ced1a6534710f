#pragma once
// Dates. A date is four bytes and goes by value; it is stored as its number, which reads 20261231, so that
// later dates are greater in the company file too. All counting is done on the calendar, never on time
// stamps.

#include <compare>
#include <cstdint>

#include "host/ground/base/tstring.h"

class DateType32 {
  public:
    constexpr DateType32() = default;  // the null date
    static const DateType32 TheNullDate;

    bool IsZero() const { return m_number == 0; }
    void SetZero() { m_number = 0; }
    bool ValidDate() const;  // a day of the calendar, from 1901 on

    uint32_t AsULong() const { return m_number; }
    void Set(uint32_t number) { m_number = number; }
    int32_t GetYear() const { return int32_t(m_number / 10000); }
    int32_t GetMonth() const { return int32_t(m_number / 100 % 100); }
    int32_t GetDay() const { return int32_t(m_number % 100); }

    // Open ends of a range.
    void SetLow() { m_number = 19010101; }
    void SetHigh() { m_number = 99991231; }

    friend constexpr auto operator<=>(DateType32, DateType32) = default;

  private:
    uint32_t m_number = 0;
};
static_assert(sizeof(DateType32) == 4);

DateType32 GetSystemDate();  // today
DateType32 NullDate();
DateType32 LowDate();
DateType32 HighDate();
DateType32 CreateDate(int32_t day, int32_t month, int32_t year);  // null date when there is no such day
bool LegalDate(DateType32 date, int32_t emptyToo, int32_t last);  // the null date only with emptyToo 1

int32_t DateMinusDate(DateType32 a, DateType32 b);  // days
int32_t Date2JDate(DateType32 date);                // number of the day
DateType32 DateAdd(DateType32 date, int32_t days);
DateType32 DateSub(DateType32 date, int32_t days);

// The last day of the month where the day does not exist.
DateType32 SameDayLastMonth(DateType32 date);
DateType32 SameDayNextMonth(DateType32 date);
DateType32 SameDayLastYear(DateType32 date);
DateType32 MonthAfter(DateType32 date);  // of a month's last day the last day of the next

DateType32 LastDateOfMonth(DateType32 date);
int32_t DaysInMonth(int32_t month, int32_t year);
int32_t DateToMonth(DateType32 date);  // counted on without end, so 12 may be subtracted
DateType32 MonthToDate(int32_t month, int32_t day);
int32_t DateToQuarter(DateType32 date);
DateType32 QuarterToDate(int32_t quarter, bool last);  // its first or last day
DateType32 FirstDateOfFisYear();                       // of the running fiscal year

// In the system's order, two digits for day and month; 0 two digits for the year, else four. Null date: no
// text.
Util::TString DateToString(DateType32 date, int32_t yearFormat = 2);
// Reads any of these. Without a year it is the day nearest to today: "1/5", typed in December, is that of
// next month. Who works in older days says in which: then "1/5" is that of the last January. Unreadable: null
// date, false.
bool StringToDate(const char* text, DateType32* date, DateType32 worked = {});
int32_t FullYear(int32_t year);         // 26 is 2026, 95 is 1995
constexpr int32_t kDateFormatIso = 10;  // YYYY-MM-DD
void FormatDate(char* text, DateType32 date, int32_t format, char separator);
Util::TString DateRangeToString(DateType32 from, DateType32 to);

// Time stamps: seconds since 1970.
uint32_t GetKXRealSystemTime();
DateType32 DateAndTimeToDate(uint32_t time);  // the local date

// A range of dates by its name. ExpandDateCrit fills the two dates.
enum DateMacro : uint8_t {
    kAllDates = 0,
    kThisFiscalYearToDate = 6,
    kLastMonth = 9,
    kLastQuarter = 10,
    kLastYear = 11,
    kDatesGiven = 13,
    kAllDatesToo = 20,
};
struct DateCritTag {
    uint8_t macro = kAllDates;
    DateType32 from, to;
    uint16_t given = 0;
};
void ExpandDateCrit(DateCritTag* dates);

// Hours worked, shown as "8:30".
#pragma pack(push, 1)
struct TimeType {
    int32_t minutes = 0;
    int16_t zero = 0;
};
#pragma pack(pop)
static_assert(sizeof(TimeType) == 6);
