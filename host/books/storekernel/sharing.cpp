/*
 * Gives a file or folder the group and the read and write rights of another file, and as root its
 * owner too. It works through one descriptor, so the same file is examined and changed throughout.
 */
#include "host/books/storekernel/sharing.h"

#include <fcntl.h>
#include <unistd.h>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/ops.h"

// Only root can give a file away; a group gets it from each of its members.
void ShareLike(const struct stat& company, const std::string& made) {
    const int descriptor = open(made.c_str(), O_RDONLY | O_NOFOLLOW | O_CLOEXEC);
    if (descriptor < 0) return;
    struct stat file {};
    fstat(descriptor, &file);
    mode_t rights = company.st_mode & 0666;
    // A folder needs the right to enter wherever it may be read: 0660 becomes 0770, and 0664
    // becomes 0775.
    if (S_ISDIR(file.st_mode)) rights |= (rights & 0444) >> 2 | (file.st_mode & S_ISGID);
    const uid_t owner = geteuid() == 0 ? company.st_uid : uid_t(-1);
    const bool isGiven = fchown(descriptor, owner, company.st_gid) == 0;
    if (fchmod(descriptor, rights) != 0 || !isGiven)
        KX_LOG(4, 5)("others who may open the company may not be able to use %s", made.c_str());
    close(descriptor);
}

void ShareWithCompany(const std::string& made) {
    struct stat company {};
    if (stat(CompanyFile::Current()->Path().c_str(), &company) == 0) ShareLike(company, made);
}
