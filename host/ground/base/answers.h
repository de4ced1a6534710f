#pragma once
// What a user answers to a question.

#include <cstdint>

enum YNC_Tag : int32_t { kAnswerNo = 0, kAnswerYes = 1, kAnswerCancel = 2 };
