/*
 * Reads worked time from the text file that the settings name and gives back the activities that
 * meet the criteria, sorted by date. Without a file name, time tracking counts as off and the list
 * is empty but valid; a named file that can't be opened is a failure. The file is read anew for
 * each list.
 */
#include "host/books/catalogmodel/timeactivities.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <sstream>

#include "host/books/catalogmodel/lists.h"
#include "host/ground/baseruntime/remotevalues.h"

namespace {

enum Field { kName, kDate, kItem, kHours, kCustomer, kNote, kFields };
using Fields = std::array<std::string, kFields>;

bool GetFileName(Util::TString& path) {
    return FileSystem::SORVEL::GetValue2("TIME", "ACTIVITIES", path) && !path.IsEmpty();
}

// The note may have semicolons of its own.
Fields Split(std::string line) {
    // The CR of a CR LF line end would otherwise stay in the last field.
    if (line.ends_with('\r')) line.pop_back();
    Fields fields;
    std::istringstream rest(line);
    // The line holds no '\n', so the note takes all that remains: "cut; sanded" stays whole.
    // Fields that a short line lacks stay empty.
    for (int n = 0; n < kFields; ++n) std::getline(rest, fields[n], n == kNote ? '\n' : ';');
    return fields;
}

bool IsWanted(int32_t name, DateType32 date, const TActCriteria& criteria) {
    if ((criteria.flags & TActCriteria::kByName) && name != criteria.nameRecNum) return false;
    const bool isInPeriod = date >= criteria.from && (criteria.to.IsZero() || date <= criteria.to);
    return isInPeriod || !(criteria.flags & TActCriteria::kByPeriod);
}

}  // namespace

const uint32_t* PrefGetZorrinPrefHandle() {
    static constexpr uint32_t kOff = 0;
    Util::TString path;
    return GetFileName(path) ? &kTimeTracking : &kOff;
}

bool TActListCreate(TActList* list, const TActCriteria& criteria) {
    list->activities.clear();
    Util::TString path;
    if (!GetFileName(path)) return true;
    std::ifstream file(path.c_str());
    if (!file) return false;
    for (std::string line; std::getline(file, line);) {
        const Fields fields = Split(line);
        DateType32 date;
        // A line whose date can't be read is passed over, and the rest of the file still counts.
        if (!StringToDate(fields[kDate].c_str(), &date)) continue;
        if (!IsWanted(GetNameListPtr()->FindByName(fields[kName].c_str()), date, criteria)) continue;
        list->activities.push_back({date, GetItemListPtr()->FindByName(fields[kItem].c_str()),
                                    GetNameListPtr()->FindByName(fields[kCustomer].c_str()),
                                    String2Qnty(fields[kHours].c_str()), fields[kNote].c_str()});
    }
    // Stable, so activities of one day keep their order in the file.
    std::ranges::stable_sort(list->activities, {}, &TimeActivity::date);
    return true;
}
