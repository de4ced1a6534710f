// The four values with which this user signs in to payments: a file that only he can read. A library that
// is loaded by name.

#include <filesystem>
#include <fstream>
#include <string>

#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/libraries.h"

namespace {

namespace fs = std::filesystem;

std::string Store() {
    return UserSettingsFolder() + "payments.keys";
}

// All four or none.
bool PutPaymentAuthDetails(const char* accessKey, const char* accessSecret, const char* consumerKey,
                           const char* consumerSecret) {
    if (!*accessKey || !*accessSecret || !*consumerKey || !*consumerSecret) return false;
    const std::string next = Store() + ".new";
    std::ofstream file(next, std::ios::binary);
    std::error_code error;
    fs::permissions(next, fs::perms::owner_read | fs::perms::owner_write, error);
    if (error) return false;
    for (const char* value : {accessKey, accessSecret, consumerKey, consumerSecret}) file << value << '\0';
    file.close();
    if (file) fs::rename(next, Store(), error);
    return file && !error;
}

bool GetPaymentAuthDetails(std::string* accessKey, std::string* accessSecret, std::string* consumerKey,
                           std::string* consumerSecret) {
    std::ifstream file(Store(), std::ios::binary);
    for (std::string* value : {accessKey, accessSecret, consumerKey, consumerSecret})
        std::getline(file, *value, '\0');
    return bool(file);
}

void ForgetPaymentAuthDetails() {
    std::error_code none;
    fs::remove(Store(), none);
}

const LibraryEntry kEntries[] = {{"AuthProbe.dll", "PutPaymentAuthDetails", &PutPaymentAuthDetails},
                                 {"AuthProbe.dll", "GetPaymentAuthDetails", &GetPaymentAuthDetails},
                                 {"AuthProbe.dll", "ForgetPaymentAuthDetails", &ForgetPaymentAuthDetails}};

}  // namespace
