// GoogleTest, compiled once for all tests (cmake/QuickBuild.cmake).
#define GTEST_HAS_PTHREAD 1
#include <gmock/gmock.h>
#include <gtest/gtest.h>
