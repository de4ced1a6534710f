#pragma once
// The file behind a connection, by whatever name people have given it since. Asked before each save: what
// went on to a file that has moved would be missing there. For this folder alone.

#include <sys/stat.h>

#include <string>

struct sqlite3;

enum class FilePlace {
    kHere,
    kRenamed,      // or in another folder
    kGone,         // deleted, or on another disk
    kOverwritten,  // with another file's content
};

class OpenedFile {
  public:
    OpenedFile() = default;
    explicit OpenedFile(const std::string& path);

    FilePlace Find(sqlite3* database);
    std::string WhyNotHere(FilePlace place) const;  // for the user
    // Under its own name there is the same company again, copied back.
    bool IsBack(sqlite3* database) const;
    // False: the disk or the mounted folder that held it has gone, and another lies at its place.
    bool IsFolderThere() const;
    void ShareAlike(const std::string& copy) const;  // gets its group and rights
    // A renamed file gets all that was saved, before another program opens it there.
    void BringTogether(sqlite3* database, bool isLast) const;

  private:
    bool HasMoved(sqlite3* database) const;
    std::string NameNow() const;  // empty: it has none
    bool IsOverwritten(sqlite3* database) const;

    std::string m_path;
    struct stat m_file {};  // as it was when it was last looked at
    dev_t m_disk = 0;       // of its folder
};
