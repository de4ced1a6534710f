// GoogleTest, compiled once for all tests (cmake/QuickBuild.cmake).
#define GTEST_HAS_PTHREAD 1
#include <gmock/gmock.h>
#include <gtest/gtest.h>

// In a failed test amounts and dates stand as one writes them (printto.cpp).
class BalType;
class DateType32;
void PrintTo(const BalType& value, std::ostream* out);
void PrintTo(const DateType32& date, std::ostream* out);
