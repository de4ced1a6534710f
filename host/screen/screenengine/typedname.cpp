/*
 * Gathers the letters typed in one list into a prefix; another list or a pause of a second starts
 * it afresh.
 */
#include "host/screen/screenengine/typedname.h"

#include <chrono>
#include <utility>

namespace {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::seconds kPause(1);

const void* g_typedIn = nullptr;
std::string g_typed;
Clock::time_point g_last;

}  // namespace

std::string LastTypedName(const void* list) {
    return g_typedIn == list ? g_typed : std::string();
}
std::string TypedName(const void* list) {
    return Clock::now() - g_last < kPause ? LastTypedName(list) : std::string();
}

const std::string& TypedName(const void* list, char letter) {
    // Must come before the two assignments, which would make this list and moment look current.
    g_typed = TypedName(list);
    g_typedIn = list;
    g_last = Clock::now();
    // "b" twice stays "b", while "b", "a", "b" gives "bab".
    if (g_typed != std::string(1, letter)) g_typed += letter;
    return g_typed;
}

void ForgetTypedName() {
    g_typed.clear();
}
