/*
 * Keeps the default-account switches as bits of one stored number, so changing one leaves the
 * others alone.
 */
#include "host/books/settingsstore/accountprefs.h"

#include "host/books/catalogmodel/accnt.h"

bool AccountPrefs::GetUseDefaultAccnt(uint32_t use) const {
    return (GetDefaultAccntUses() & use) != 0;
}
void AccountPrefs::SetUseDefaultAccnt(uint32_t use, bool on) {
    SetDefaultAccntUses(on ? GetDefaultAccntUses() | use : GetDefaultAccntUses() & ~use);
}
