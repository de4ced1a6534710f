#pragma once
// The card reader on a USB port, which the bridge library drives. Where it finds none, cards are read as
// keystrokes (cardreader.h).

#include <optional>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

namespace ChipReader {

struct Card {
    Util::TString maskedNumber, expiry, iccData, ksn, track, swipeMode;
};

bool IsConnected();                                           // waits some seconds for one that is slow
std::optional<Card> Read(const BalType& amount, HWND owner);  // none: nothing was read, or not all of it

}  // namespace ChipReader
