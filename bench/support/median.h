#pragma once
// How long a piece of work takes: the median of many runs, in microseconds.

#include <algorithm>
#include <chrono>
#include <vector>

// What has to stand before each run is prepared without the clock.
template <class Prepare, class Work>
double MedianTime(int runs, Prepare prepare, Work work) {
    std::vector<double> times;
    for (int run = 0; run < runs; ++run) {
        prepare(run);
        auto start = std::chrono::steady_clock::now();
        work(run);
        times.push_back(
            std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
    std::nth_element(times.begin(), times.begin() + runs / 2, times.end());
    return times[size_t(runs / 2)];
}

template <class Work>
double MedianTime(int runs, Work work) {
    return MedianTime(
        runs, [](int) {}, work);
}
