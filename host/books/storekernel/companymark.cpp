#include "host/books/storekernel/companymark.h"

#include <cstdint>
#include <filesystem>
#include <random>

#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/settings.h"

namespace {

std::string NewMark() {
    std::random_device random;
    return std::to_string(uint64_t(random()) << 32 | random());
}

// The same file can have other paths on other machines.
bool IsCopyOf(const char* original, const std::string& path) {
    std::error_code error;
    return std::filesystem::exists(original, error) && !std::filesystem::equivalent(original, path, error);
}

}  // namespace

// A copy is another company as long as its original exists.
std::string CompanyMark() {
    constexpr char kArea[] = "company mark", kMark[] = "mark", kPath[] = "path";
    if (!CompanyFile::Current()) return "";
    const std::string& path = CompanyFile::Current()->Path();
    Util::TString stored, before;
    ReadSetting(kArea, kMark, stored);
    ReadSetting(kArea, kPath, before);
    if (before == path.c_str()) return stored.c_str();
    const bool isAnother = stored.IsEmpty() || IsCopyOf(before, path);
    const std::string mark = isAnother ? NewMark() : stored.c_str();
    WriteTransaction write;
    StoreSetting(kArea, kMark, mark.c_str());
    StoreSetting(kArea, kPath, path.c_str());
    write.Commit();
    return mark;
}
