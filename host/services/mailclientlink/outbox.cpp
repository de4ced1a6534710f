/*
 * Keeps outgoing messages as files in a folder. Put writes a draft whose name begins with a dot,
 * brings it to the disk, moves it to the first free name and then syncs the folder; List passes
 * over such names and so shows no drafts. NoteOf ties a .pdf to the .txt beside it by name alone,
 * and Remove relies on that to take both away.
 */
#include "host/services/mailclientlink/outbox.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <fstream>

#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/sharing.h"
#include "host/ground/baseruntime/files.h"

namespace fs = std::filesystem;

namespace {

// Opened for reading, because a folder can't be opened for writing, and Put syncs its folder
// through here too.
bool Sync(const fs::path& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool isDone = fsync(handle) == 0;
    close(handle);
    return isDone;
}

// Also on the disk when it answers true: what counts as sent must not go with the power.
bool WriteWhole(const fs::path& path, std::string_view content) {
    std::FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) return false;
    const bool isWritten = std::fwrite(content.data(), 1, content.size(), file) == content.size();
    // fclose stands first so that the file is closed even after a failed write, and so that its
    // buffer is written out before Sync.
    return std::fclose(file) == 0 && isWritten && Sync(path);
}

// Not every file system can refuse a name that is taken; there a look before has to do.
bool MoveToFreeName(const fs::path& from, const fs::path& to) {
    // Test and move are one step here, so two programs can't both take the same name. EINVAL tells
    // that the file system doesn't know the flag.
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return true;
    if (errno != EINVAL) return false;
    std::error_code error;
    const bool isTaken = fs::exists(to, error);
    // Put reads errno to decide whether another number is worth trying, so the look has to set it
    // as the system call would.
    errno = isTaken ? EEXIST : 0;
    return !isTaken && std::rename(from.c_str(), to.c_str()) == 0;
}

bool IsForm(const fs::path& file) {
    return file.extension() == ".pdf";
}

}  // namespace

fs::path OutBox::Folder() {
    const CompanyFile* company = CompanyFile::Current();
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (!company || !prefs) return {};
    const std::string chosen = PlainPath(SalesPrefs().GetOutBoxFolder());
    // A full path in the preferences replaces the company's folder altogether; a relative one is
    // added to it.
    return fs::path(company->Path()).parent_path() / (chosen.empty() ? "Out Box" : chosen);
}

fs::path OutBox::Put(const std::string& name, const std::string& ending, std::string_view content) {
    const fs::path folder = Folder();
    if (folder.empty()) return {};
    std::error_code error;
    // True just for a folder made now, so one that was there keeps its rights.
    if (fs::create_directories(folder, error)) ShareWithCompany(folder);
    const std::string clean = FileSystem::SanitizePDFFileName(name.c_str()).c_str();
    const fs::path draft = folder / ("." + clean + "-new" + std::to_string(getpid()));
    bool isThere = false;
    fs::path file;
    if (WriteWhole(draft, content)) {
        ShareWithCompany(draft);
        // Lets the loop begin; from then on MoveToFreeName sets it, and an error other than a
        // taken name ends the search. If "Bill.eml" is taken, "Bill (2).eml" comes next.
        errno = EEXIST;
        for (int number = 1; !isThere && errno == EEXIST; ++number) {
            file = folder / (clean + (number == 1 ? "" : " (" + std::to_string(number) + ")") + ending);
            isThere = MoveToFreeName(draft, file);
        }
    }
    if (isThere && Sync(folder)) return file;
    // When the folder can't be synced, the finished file goes too: a failure that left it there
    // would make a second message of the next try.
    fs::remove(isThere ? file : draft, error);
    return {};
}

std::vector<fs::path> OutBox::List() {
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::directory_iterator entry(Folder(), error), end; !error && entry != end; entry.increment(error)) {
        const bool isDraft = entry->path().filename().string().front() == '.';
        if (!isDraft && entry->is_regular_file(error)) files.push_back(entry->path());
    }
    std::ranges::sort(files);
    return files;
}

fs::path OutBox::NoteOf(fs::path form) {
    return IsForm(form) ? form.replace_extension(".txt") : fs::path();
}

bool OutBox::Remove(const fs::path& message) {
    std::error_code error, none;
    fs::remove(message, error);
    // The note goes after its message, and failing to remove it doesn't count. A message that is
    // already gone is no error either.
    if (!error && IsForm(message)) fs::remove(NoteOf(message), none);
    return !error;
}
