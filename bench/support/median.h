#pragma once
// How long a piece of work takes: the median of many runs, in microseconds.

#include <algorithm>
#include <chrono>
#include <vector>

template <class Work>
double MedianTime(int runs, Work work) {
    std::vector<double> times;
    for (int run = 0; run < runs; ++run) {
        auto start = std::chrono::steady_clock::now();
        work(run);
        times.push_back(
            std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
    std::nth_element(times.begin(), times.begin() + runs / 2, times.end());
    return times[size_t(runs / 2)];
}
