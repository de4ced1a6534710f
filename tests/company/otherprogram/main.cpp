// A second program on a company, for tests. It answers each line of standard input with one line.
//
//   sql STATEMENT          done, failed
//   begin, commit          a save that takes its time
//   lock GROUP KIND KEY    granted, or "in use by 0" with the holder's number; share: the same, not exclusive
//   unlock                 gives all of them back
//   account NAME           the new bank account's number; 0: refused
//   rename NUMBER NAME     done, failed: of an account
//   post FROM TO AMOUNT    done, failed: a transfer between two accounts
//   change NUMBER AMOUNT   done, failed: of a transfer
//   memo NUMBER TEXT       done, failed: the memo of any transaction
//   delete NUMBER          done, failed: the same
//   edit NUMBER            done, failed: takes its lock and keeps it
//   numbers ITEM TEXT      done, failed: takes the locks of these serial numbers and keeps them
//   users                  how many programs have the company open
//   name                   of this program's user
//   join COMPANY           done, failed: has a place there, and hasn't looked at it yet
//   classes on             changes a preference
//   save                   saves transactions until the program is killed, and tells the number of each one
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyusers.h"

namespace {

void Say(const std::string& text) {
    std::puts(text.c_str());
    std::fflush(stdout);
}

std::string RunSql(const char* text) {
    return Sql(text).Run() ? "done" : "failed";
}

std::unique_ptr<WriteTransaction> g_save;

std::string BeginSave(const char*) {
    g_save = std::make_unique<WriteTransaction>();
    return g_save->IsOpen() ? "done" : "failed";
}
std::string CommitSave(const char*) {
    return std::exchange(g_save, nullptr)->Commit() ? "done" : "failed";
}

std::vector<CompanyLock> g_locks;

std::string Take(const char* text, LockMode mode) {
    int group = 0, kind = 0, key = 0;
    std::sscanf(text, "%d %d %d", &group, &kind, &key);
    LockReturnInfoType info;
    CompanyLock lock = CompanyLock::Take({LockGroup(group), uint16_t(kind), uint32_t(key)}, mode, &info);
    if (!lock) return "in use by " + std::to_string(info.holder);
    g_locks.push_back(lock);
    return "granted";
}
std::string TakeLock(const char* text) {
    return Take(text, LockMode::kExclusive);
}
std::string ShareLock(const char* text) {
    return Take(text, LockMode::kShared);
}
std::string Unlock(const char*) {
    g_locks.clear();
    return "done";
}

std::string MakeAccount(const char* name) {
    CAccnt account;
    account.SetName(name);
    account.Save();
    return std::to_string(account.IsNew() ? 0 : account.GetRecNum());
}

std::string RenameAccount(const char* text) {
    char* name = nullptr;
    CAccnt account(int32_t(std::strtol(text, &name, 10)));
    account.SetName(name);
    return account.Save() ? "done" : "failed";
}

std::string Post(const char* text) {
    int from = 0, to = 0;
    char amount[30] = "";
    std::sscanf(text, "%d %d %29s", &from, &to, amount);
    TransTag transfer;
    TransTag* lines = &transfer;
    SetTotTargets(&lines, 1);
    transfer.GetMaster()->SetView(TVIEW_TRANSFER);
    transfer.GetTarget(0)->SetAccnt(CAccnt(from));
    transfer.GetTarget(0)->SetAllAmounts(-String2Bal(amount));
    transfer.GetTarget(1)->SetAccnt(CAccnt(to));
    transfer.GetTarget(1)->SetAllAmounts(String2Bal(amount));
    return transfer.Record(nullptr) ? "done" : "failed";
}

// Locked, as its window would have it.
std::unique_ptr<TransTag> OpenTransfer(const char* number) {
    auto transfer = std::make_unique<TransTag>();
    TransTag* read = transfer.get();
    LockReturnInfoType info;
    bool isOpen = TransTag::ReadTrans(uint32_t(std::strtoul(number, nullptr, 10)), &read) &&
                  transfer->AcquireTransLock(&info, false);
    return isOpen ? std::move(transfer) : nullptr;
}

std::string Change(const char* text) {
    std::unique_ptr<TransTag> transfer = OpenTransfer(text);
    if (!transfer) return "failed";
    BalType amount = String2Bal(std::strchr(text, ' ') + 1);
    transfer->GetTarget(0)->SetAllAmounts(-amount);
    transfer->GetTarget(1)->SetAllAmounts(amount);
    return transfer->Record(nullptr) ? "done" : "failed";
}
std::string ChangeMemo(const char* text) {
    std::unique_ptr<TransTag> transaction = OpenTransfer(text);
    if (!transaction) return "failed";
    transaction->GetTarget(0)->SetStrMemo(std::strchr(text, ' ') + 1);
    return transaction->Record(nullptr) ? "done" : "failed";
}
std::string Delete(const char* text) {
    std::unique_ptr<TransTag> transfer = OpenTransfer(text);
    return transfer && transfer->Delete(nullptr) ? "done" : "failed";
}
std::string Edit(const char* text) {
    static std::vector<std::unique_ptr<TransTag>> edited;
    edited.push_back(OpenTransfer(text));
    return edited.back() ? "done" : "failed";
}

std::string TakeNumbers(const char* text) {
    static SerialLockMap taken;
    char* numbers = nullptr;
    const auto item = int32_t(std::strtol(text, &numbers, 10));
    LockReturnInfoType info;
    return SUCCEEDED(TargType::AcquireSNWriteLockForTarg(numbers, info, taken, item, 0)) ? "done" : "failed";
}

std::string CountUsers(const char*) {
    return std::to_string(CompanyUsers::Count());
}

std::string TellName(const char*) {
    return CompanyUsers::Name(CompanyUsers::Self());
}
std::string Join(const char* company) {
    return CompanyUsers::Join(company) ? "done" : "failed";
}
std::string UseClasses(const char*) {
    PrefGetPrefHandle()->SetUseClasses(true);
    return "done";
}

// A transfer with many lines between the company's first accounts; answers its number, 0 when it was refused.
uint32_t SaveOne() {
    constexpr int32_t kLines = 20;
    static const CAccnt accounts[] = {CAccnt(1), CAccnt(2), CAccnt(3)};
    TransTag transfer;
    TransTag* lines = &transfer;
    SetTotTargets(&lines, kLines - 1);
    transfer.GetMaster()->SetView(TVIEW_TRANSFER);
    transfer.GetMaster()->SetDate(GetSystemDate());
    for (int32_t i = 0; i < kLines; ++i) {
        transfer.GetTarget(i)->SetAccnt(accounts[i % 3]);
        transfer.GetTarget(i)->SetAllAmounts(BalCreate(i % 2, 100 + i / 2, 25));
    }
    return transfer.Record(nullptr) ? transfer.GetMaster()->GetRecNum() : 0;
}

std::string SaveUntilKilled(const char*) {
    while (uint32_t number = SaveOne()) Say(std::to_string(number));
    return "refused";
}

struct Command {
    const char* name;
    std::string (*run)(const char* text);
};
constexpr Command kCommands[] = {
    {"sql ", RunSql},           {"lock ", TakeLock},        {"share ", ShareLock}, {"unlock", Unlock},
    {"account ", MakeAccount},  {"rename ", RenameAccount}, {"users", CountUsers}, {"name", TellName},
    {"classes on", UseClasses}, {"save", SaveUntilKilled},  {"post ", Post},       {"change ", Change},
    {"memo ", ChangeMemo},      {"delete ", Delete},        {"edit ", Edit},       {"numbers ", TakeNumbers},
    {"begin", BeginSave},       {"commit", CommitSave},     {"join ", Join},
};

}  // namespace

int main(int, char** arguments) {
    if (OpenCompany(arguments[1]) != CompanyOpenResult::kOpened) return 1;
    Say("open");
    char line[200];
    while (std::fgets(line, sizeof line, stdin)) {
        line[std::strcspn(line, "\n")] = 0;
        for (const Command& command : kCommands) {
            size_t length = std::strlen(command.name);
            if (std::strncmp(line, command.name, length) == 0) Say(command.run(line + length));
        }
    }
    CloseCompany();
}
