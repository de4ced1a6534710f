/*
 * Remembers a file's inode, device, size and time, and compares them with what its path shows now.
 * Find asks first whether the file has moved, then whether it was overwritten in place, and renews
 * the remembered state when neither is so. WhyNotHere makes a sentence of the answer. For a
 * renamed file, BringTogether empties the log that still lies under the old name.
 */
#include "host/books/storekernel/openedfile.h"

#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>

#include "host/books/storekernel/companylog.h"
#include "host/books/storekernel/connection.h"
#include "host/books/storekernel/sharing.h"

namespace {

bool IsSameFile(const struct stat& one, const struct stat& other) {
    return one.st_ino == other.st_ino && one.st_dev == other.st_dev;
}
// A change of time within the same second counts too, so the nanoseconds are compared as well.
bool IsUnwritten(const struct stat& one, const struct stat& other) {
    return one.st_size == other.st_size && one.st_mtim.tv_sec == other.st_mtim.tv_sec &&
           one.st_mtim.tv_nsec == other.st_mtim.tv_nsec;
}

// A file may tell another one than its folder.
dev_t DiskOfFolder(const std::string& path) {
    // 0 stands for a folder that can't be looked at.
    struct stat folder {};
    return stat(std::filesystem::path(path).parent_path().c_str(), &folder) == 0 ? folder.st_dev : 0;
}

}  // namespace

OpenedFile::OpenedFile(const std::string& path) : m_path(path), m_disk(DiskOfFolder(path)) {
    stat(path.c_str(), &m_file);
}

// SQLite compares the numbers of the files alone, and the copy of a whole disk has the same ones.
bool OpenedFile::HasMoved(sqlite3* database) const {
    int hasMoved = 0;
    sqlite3_file_control(database, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    struct stat named {};
    return hasMoved != 0 || stat(m_path.c_str(), &named) != 0 || !IsSameFile(named, m_file);
}

// The system knows the present name of each open file.
std::string OpenedFile::NameNow() const {
    std::error_code error;
    for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd", error)) {
        struct stat opened {};
        struct stat named {};
        if (stat(open.path().c_str(), &opened) != 0 || !IsSameFile(opened, m_file)) continue;
        const std::string name = std::filesystem::read_symlink(open.path(), error);
        // The link of a deleted file ends in " (deleted)", a name that leads nowhere, so such a
        // file is passed over and the answer stays empty.
        if (stat(name.c_str(), &named) == 0 && IsSameFile(named, m_file)) return name;
    }
    return "";
}

bool OpenedFile::IsOverwritten(sqlite3* database) const {
    struct stat now {};
    if (stat(m_path.c_str(), &now) != 0 || IsUnwritten(now, m_file)) return false;
    // A new size or time may come from an ordinary save, so the log has to decide. Its verdict
    // counts when the mark is the same before and after.
    for (;;) {
        const std::string mark = CurrentMark(database);
        if (!IsForeignLog(m_path, m_path + "-wal", mark)) return false;
        if (mark == CurrentMark(database)) return true;  // else another program has saved meanwhile
    }
}

// The order matters: IsOverwritten looks at whatever has the name m_path, which tells something
// about our file only while it hasn't moved.
FilePlace OpenedFile::Find(sqlite3* database) {
    if (HasMoved(database)) return NameNow().empty() ? FilePlace::kGone : FilePlace::kRenamed;
    if (IsOverwritten(database)) return FilePlace::kOverwritten;
    stat(m_path.c_str(), &m_file);
    return FilePlace::kHere;
}

std::string OpenedFile::WhyNotHere(FilePlace place) const {
    switch (place) {
        case FilePlace::kHere:
            return "";
        case FilePlace::kRenamed:
            // If the old name is free, the file can simply get it back. If it is taken, that
            // advice would cost the other file its name.
            return "The company file was renamed or moved while it was open. It is now " + NameNow() +
                   (access(m_path.c_str(), F_OK) != 0
                        ? ". Please give it back its name, " + m_path + ", and save again."
                        : ", and another file has its name, as when a program keeps the folder on two "
                          "computers. All that was saved here is in the renamed one. Please keep both, note "
                          "what is not saved yet, close the company everywhere, and open it again.");
        case FilePlace::kGone:
            return "The company file " + m_path +
                   " was replaced, deleted or moved to another disk while it was open. Please put it back "
                   "there, "
                   "and save again.";
        case FilePlace::kOverwritten:
            return "Another file was copied over the company file " + m_path +
                   " while it was open. Please note what is not saved yet, and open the company again.";
    }
    return "";
}

bool OpenedFile::IsBack(sqlite3* database) const {
    // The inode is not compared here, for a file that was copied back has a new one.
    return access(m_path.c_str(), F_OK) == 0 && !IsForeignLog(m_path, m_path + "-wal", CurrentMark(database));
}

bool OpenedFile::IsFolderThere() const {
    return DiskOfFolder(m_path) == m_disk;
}

void OpenedFile::ShareAlike(const std::string& copy) const {
    ShareLike(m_file, copy);
}

void OpenedFile::BringTogether(sqlite3* database, bool isLast) const {
    if (!HasMoved(database)) return;
    const std::string name = NameNow(), log = m_path + "-wal";
    // There another program may have it open already, or have saved.
    if (name.empty() || access((name + "-wal").c_str(), F_OK) == 0) return;
    // The renamed file is compared with the log under the old name, since that is where this
    // connection goes on writing it.
    if (IsForeignLog(name, log, CurrentMark(database))) return;
    EmptyLog(database);
    std::error_code error;
    // A log that isn't empty may still hold saves, so it stays. If its size can't be read, nothing
    // is deleted either.
    if (!isLast || std::filesystem::file_size(log, error) != 0 || error) return;
    for (const char* part : {"-wal", "-shm"}) unlink((m_path + part).c_str());
}
