/*
 * Returns the stored identifier or, when reading it fails, makes one of 16 random hexadecimal
 * digits and stores it, so that later calls find it.
 */
#include "host/program/apphost/installation.h"

#include <random>

#include "host/books/settingsstore/uservalues.h"

Util::TString GetInstallationID() {
    constexpr char kName[] = "InstallationID";
    constexpr size_t kLength = 16;
    UserValues values;
    Util::TString id;
    if (SUCCEEDED(values.GetValue(kName, id))) return id;
    std::random_device random;
    std::string made;
    while (made.size() < kLength) made += "0123456789ABCDEF"[random() % 16];
    id = made.c_str();
    values.SetValue(kName, id);
    return id;
}
