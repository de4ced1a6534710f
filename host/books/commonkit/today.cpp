/*
 * Keeps how far the program's clock is ahead of the real one and adds that to each reading.
 */
#include "host/books/commonkit/today.h"

#include <ctime>

namespace {

std::time_t g_ahead = 0;  // of the real time, in seconds

}  // namespace

void SetToday(DateType32 day) {
    g_ahead = 0;
    if (day.IsZero()) return;
    std::tm noon{};
    noon.tm_year = day.GetYear() - 1900;
    noon.tm_mon = day.GetMonth() - 1;
    noon.tm_mday = day.GetDay();
    noon.tm_hour = 12;
    // Lets mktime find out whether daylight saving holds on that day.
    noon.tm_isdst = -1;
    g_ahead = std::mktime(&noon) - std::time(nullptr);
}

uint32_t GetKXRealSystemTime() {
    return uint32_t(std::time(nullptr) + g_ahead);
}
