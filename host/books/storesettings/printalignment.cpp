#include "host/books/storesettings/printalignment.h"

#include <cstdio>

#include "host/books/storesettings/dbpreferences.h"

static Util::TString NameOf(uint16_t formKind) {
    return ("PrintAlignment." + std::to_string(formKind)).c_str();
}

PrintAlignment PrintAlignment::Of(uint16_t formKind) {
    Util::TString stored;
    DBPreferences::GetUserDBPreference(NameOf(formKind), stored);
    PrintAlignment alignment;
    std::sscanf(stored.c_str(), "%d %d", &alignment.right, &alignment.down);
    return alignment;
}

void PrintAlignment::Keep(uint16_t formKind) const {
    DBPreferences::SetUserDBPreference(NameOf(formKind),
                                       (std::to_string(right) + " " + std::to_string(down)).c_str());
}
