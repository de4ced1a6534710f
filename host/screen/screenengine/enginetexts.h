#pragma once
// What the form engine itself says to the user, in the host's texts like everything else: list 2080.

#include "host/ground/base/tstring.h"

enum EngineTextNumber : int32_t {
    kTextAddNew = 1,
    kTextUseInactive = 2,    // %1 name
    kTextNotUsableHere = 3,  // %1 what was typed, as in all that follow
    kTextNotInList = 4,
    kTextNoDate = 5,
    kTextNoAmount = 6,
    kTextNoNumber = 7,
    kTextNoHours = 8,
    kTextNoDictionary = 9,
    kTextWhichFile = 10,
    kTextAddSeveral = 11,
    kTextEmptyList = 12,
    kTextOfAnotherType = 13,
    kTextNameOfAnotherType = 14,
    kTextNoQuantity = 20,
    kTextNotAsDefined = 21,
};

Util::TString EngineText(int32_t number, const char* argument = "");
void WarnEngine(int32_t number, const char* argument = "");
bool AskEngine(int32_t number, const char* argument = "");  // yes or no
