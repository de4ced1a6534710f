#pragma once
// Every colour of the program, as 0xAARRGGBB. The desktop view paints with them, and the numbers by which
// forms name colours (colours.h) stand for them.

#include <cstdint>

namespace Look {

constexpr uint32_t kGround = 0xfff4f6f8, kPaper = 0xffffffff, kOddRow = 0xfff7f9fb, kHeader = 0xffeaeff4,
                   kDesk = 0xffdfe5eb;
constexpr uint32_t kFieldLine = 0xffc9d2db, kPanelLine = 0xffd5dce3, kGridLine = 0xffe3e8ed,
                   kButtonLine = 0xffb8c4cf;
constexpr uint32_t kText = 0xff1f2933, kLabel = 0xff5f6c7b, kFaint = 0xff9aa5b1, kTitle = 0xff34495e;
constexpr uint32_t kAccent = 0xff2f6fb3, kAccentLine = 0xff2a62a0, kAccentDown = 0xff285e98,
                   kGlow = 0x402f6fb3, kChosen = 0xffdbe8f5, kSelected = 0xffb9d3ee, kMatch = 0xfffff3c4,
                   kHover = 0xffeef3f8, kShadow = 0x071f2933;
constexpr uint32_t kAlarm = 0xffb4232a, kWarning = 0xffc77d11, kDone = 0xff2e7d4f;

}  // namespace Look
