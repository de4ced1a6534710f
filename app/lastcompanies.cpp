/*
 * Keeps a text file of the companies that were opened and turns it into numbered lines of a menu.
 * Opening a company rewrites the file with that one on top, and MenuLines reads the file again on
 * each call, so no list is held in memory. A chosen line runs open_last with the path as its
 * argument, and that goes through OpenCompanyOnDesktop, which notes the company as the latest
 * again.
 */
#include "app/lastcompanies.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "app/companycommands.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/ownlines.h"

namespace {

constexpr int32_t kExitItem = 20004, kFirstItem = 20061;
// More are kept than offered, so that files which are missing for now do not use up the places: if
// 3 of the first 5 are gone, later ones move up.
constexpr size_t kMostOffered = 5, kMostKept = 20;

using Paths = std::vector<std::filesystem::path>;

std::string ListFile() {
    return UserSettingsFolder() + "companies";  // a path a line, the latest first
}

// Without the one that is open.
Paths OtherCompanies() {
    Paths paths;
    const CompanyFile* open = CompanyFile::Current();
    std::ifstream file(ListFile());
    for (std::string path; std::getline(file, path);) {
        std::error_code none;
        // This compares the files themselves, so another spelling of the open company's path is
        // left out too. On an error, as with a file that is gone, it gives false and the path
        // stays.
        if (!open || !std::filesystem::equivalent(path, open->Path(), none)) paths.push_back(path);
    }
    return paths;
}

// One that is not there may lie on a disk that comes back.
Paths OfferedCompanies() {
    Paths paths = OtherCompanies();
    std::erase_if(paths, [](const std::filesystem::path& path) {
        std::error_code none;
        return !std::filesystem::is_regular_file(path, none);
    });
    if (paths.size() > kMostOffered) paths.resize(kMostOffered);
    return paths;
}

// By its name alone, unless another one is called the same.
std::string TitleOf(const std::filesystem::path& path, const Paths& all) {
    const auto hasName = [&](const std::filesystem::path& other) { return other.stem() == path.stem(); };
    std::string title = std::ranges::count_if(all, hasName) > 1 ? path.string() : path.stem().string();
    // A single & marks the key of a menu line, so each one in a title is doubled: "A&B" becomes
    // "A&&B". The search goes on behind the pair, or it would find the same mark again.
    for (size_t mark = title.find('&'); mark != title.npos; mark = title.find('&', mark + 2))
        title.insert(mark, "&");
    return title;
}

std::vector<MenuLine> MenuLines() {
    const Paths paths = OfferedCompanies();
    std::vector<MenuLine> lines;
    for (size_t n = 0; n < paths.size(); ++n) {
        const std::string number = std::to_string(n + 1);
        CArguments file;
        file.PutString("file", paths[n].c_str());
        // Number and id both follow the place in the list: the third company gets "&3" and 20063.
        lines.push_back({kFirstItem + int32_t(n), ("&" + number + " " + TitleOf(paths[n], paths)).c_str(), "",
                         true, Util::TString("kxw:open_last?") + file.GetText()});
    }
    if (!lines.empty()) lines.emplace_back();
    return lines;
}

int32_t OpenLast(const CArguments& arguments, const KXCommandMap*) {
    Util::TString file;
    if (!arguments.GetString("file", file)) return kErrFailure;
    // The path is copied into the closure, since `file` is gone when the loop runs it.
    MessageLoop::Post([path = std::string(file)] { OpenCompanyOnDesktop(path); });
    return kOk;
}

}  // namespace

void AddLastCompaniesToMenu() {
    KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "open_last", &OpenLast));
    static const OwnMenuLines lines(kExitItem, &MenuLines);
}

void NoteOpenCompany() {
    std::error_code none;
    const std::filesystem::path opened = std::filesystem::absolute(CompanyFile::Current()->Path(), none);
    // This must come before the stream below is opened, which empties the file.
    Paths before = OtherCompanies();
    // One place is for the open company: of 20 others, 19 stay.
    if (before.size() >= kMostKept) before.resize(kMostKept - 1);
    std::ofstream file(ListFile());
    file << opened.string() << '\n';
    for (const std::filesystem::path& path : before) file << path.string() << '\n';
}
