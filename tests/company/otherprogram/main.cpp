// A second program on a company, for tests. It answers each line of standard input with one line.
//
//   sql STATEMENT          done, failed
//   lock GROUP KIND KEY    granted, or "in use by 0" with the holder's number; kept until the program ends
//   users                  how many programs have the company open
#include <cstdio>
#include <cstring>
#include <string>
#include <vector>

#include "host/storekernel/companyfile.h"
#include "host/storekernel/companyusers.h"

namespace {

std::string RunSql(const char* text) {
    return Sql(text).Run() ? "done" : "failed";
}

std::string TakeLock(const char* text) {
    static std::vector<CompanyLock> locks;
    int group = 0, kind = 0, key = 0;
    std::sscanf(text, "%d %d %d", &group, &kind, &key);
    LockReturnInfoType info;
    locks.push_back(
        CompanyLock::Take({LockGroup(group), uint16_t(kind), uint32_t(key)}, LockMode::kExclusive, &info));
    return locks.back() ? "granted" : "in use by " + std::to_string(info.holder);
}

std::string CountUsers(const char*) {
    return std::to_string(CompanyUsers::Count());
}

struct Command {
    const char* name;
    std::string (*run)(const char* text);
};
constexpr Command kCommands[] = {{"sql ", RunSql}, {"lock ", TakeLock}, {"users", CountUsers}};

void Say(const std::string& text) {
    std::puts(text.c_str());
    std::fflush(stdout);
}

}  // namespace

int main(int, char** arguments) {
    if (CompanyFile::Open(arguments[1]) != CompanyOpenResult::kOpened) return 1;
    Say("open");
    char line[200];
    while (std::fgets(line, sizeof line, stdin)) {
        line[std::strcspn(line, "\n")] = 0;
        for (const Command& command : kCommands) {
            size_t length = std::strlen(command.name);
            if (std::strncmp(line, command.name, length) == 0) Say(command.run(line + length));
        }
    }
    CompanyFile::Close();
}
