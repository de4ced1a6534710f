// In this program it is always the same day, so that a seed does tomorrow what it does today.

#include <ctime>

extern "C" std::time_t time(std::time_t* now) noexcept {
    constexpr std::time_t kNoon = 1781784000;  // June 18, 2026
    if (now) *now = kNoon;
    return kNoon;
}
