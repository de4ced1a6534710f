#pragma once
// Time that somebody has worked, to be paid for. There is no window to enter it: the activities stand in a
// file that remote.ini names (section TIME, key ACTIVITIES), one a line:
//
//   name;date;item;hours;customer:job;note
//
// Without that file the company tracks no time.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

struct TimeActivity {
    DateType32 date;
    int32_t item = 0, customer = 0;  // 0: none, or not in the list
    BalType hours;
    Util::TString note;
};

struct TActCriteria {
    static constexpr uint32_t kByName = 1, kByPeriod = 4;
    int32_t nameRecNum = 0;
    uint32_t flags = 0;
    DateType32 from, to;  // the null date leaves that end open
};

class TActList {
  public:
    int32_t GetCount() const { return int32_t(activities.size()); }
    std::vector<TimeActivity> activities;  // by date
};

constexpr uint32_t kTimeTracking = 2;
const uint32_t* PrefGetZorrinPrefHandle();  // never null
inline bool IsTimeTracked() {
    return (*PrefGetZorrinPrefHandle() & kTimeTracking) != 0;
}

bool TActListCreate(TActList* list, const TActCriteria& criteria);  // false: the file can't be read
