/*
 * Reads the tables of a company file on a thread of lowest priority and notes damage in
 * m_hasFoundDamage. The constructor starts Look, which lists the tables and hands them to IsSound
 * until the list ends or m_isStopped is set. The destructor sets that flag, interrupts the running
 * statement again and again until m_isDone, then joins. Both threads touch m_database, so
 * m_closing guards its opening, interruption and closing.
 */
#include "host/books/storekernel/lookingthrough.h"

#include <sqlite3.h>
#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <vector>

#include "host/books/storekernel/connection.h"

LookingThrough::LookingThrough(const std::string& company) : m_thread([this, company] { Look(company); }) {}

LookingThrough::~LookingThrough() {
    m_isStopped = true;
    while (!m_isDone) {  // an interruption between two statements has no effect
        {
            // Under this lock Look can't close the connection between the test and the
            // interruption.
            const std::lock_guard isOpen(m_closing);
            if (m_database) sqlite3_interrupt(m_database);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    m_thread.join();
}

void LookingThrough::Look(const std::string& company) {
    constexpr int kAfterAllOthers = 19;
    setpriority(PRIO_PROCESS, id_t(gettid()), kAfterAllOthers);
    sqlite3* database = nullptr;
    const int result = sqlite3_open_v2(company.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
    {
        const std::lock_guard isOpening(m_closing);
        m_database = database;
    }
    std::vector<std::string> tables;
    sqlite3_stmt* names = nullptr;
    if (result == SQLITE_OK &&
        sqlite3_prepare_v2(database, "SELECT name FROM sqlite_master WHERE type = 'table'", -1, &names,
                           nullptr) == SQLITE_OK) {
        while (sqlite3_step(names) == SQLITE_ROW)
            tables.emplace_back(reinterpret_cast<const char*>(sqlite3_column_text(names, 0)));
    }
    sqlite3_finalize(names);
    for (const std::string& table : tables) {
        if (m_isStopped) break;
        if (!IsSound(table)) m_hasFoundDamage = true;
    }
    const std::lock_guard isClosing(m_closing);
    sqlite3_close(database);
    m_database = nullptr;
    m_isDone = true;
}

// What keeps us from looking is no damage.
bool LookingThrough::IsSound(const std::string& table) {
    sqlite3_stmt* check = nullptr;
    // As a table-valued function the check takes the table's name as a bound value, which needs no
    // quoting.
    int result =
        sqlite3_prepare_v2(m_database, "SELECT quick_check FROM pragma_quick_check(?)", -1, &check, nullptr);
    if (result == SQLITE_OK) {
        sqlite3_bind_text(check, 1, table.c_str(), -1, SQLITE_STATIC);
        result = sqlite3_step(check);
    }
    // SQLITE_BUSY, for one, counts as sound; SQLITE_CORRUPT or a row other than "ok" does not.
    const bool isSound =
        result == SQLITE_ROW
            ? std::strcmp(reinterpret_cast<const char*>(sqlite3_column_text(check, 0)), "ok") == 0
            : result != SQLITE_CORRUPT;
    sqlite3_finalize(check);
    return isSound || m_isStopped || HasDiskFailed(m_database);
}
