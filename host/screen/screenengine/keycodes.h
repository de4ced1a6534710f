#pragma once
// Keys, as the engine hands them to a form before it serves them itself.

#include <cstdint>

// --- Keys as KeyEvenInfoTag carries them. ---
constexpr int16_t kKeyEscape = 27, kKeyEnter = 258, kKeyUp = 261, kKeyLeft = 262,
                  kKeyRight = 263, kKeyDown = 264, kKeyPageUp = 265, kKeyPageDown = 266, kKeyTab = 267,
                  kKeyBackTab = 268, kKeyHelp = 269, kKeyHome = 270, kKeyEnd = 271, kKeyAltA = 323,
                  kKeyAltN = 336, kKeyAltZ = 348;
// An Enter that goes up, which forms know and no key gives.
constexpr int16_t kKeyEnterUp = 259;
// What a form puts in place of another key.
constexpr int16_t kKeyToFooter = 335, kKeyRowBelow = 336, kKeyRowAbove = 344;
