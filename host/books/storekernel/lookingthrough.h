#pragma once
// Looks for damage in an open company that was too large to be read before it was opened. It does so beside
// the work, on a thread and a connection of its own, one table after the other. For this folder alone.

#include <atomic>
#include <mutex>
#include <string>
#include <thread>

struct sqlite3;

class LookingThrough {
  public:
    explicit LookingThrough(const std::string& company);
    ~LookingThrough();  // it ends at once, and lets go of the file

    bool HasFoundDamage() const { return m_hasFoundDamage; }

  private:
    void Look(const std::string& company);
    bool IsSound(const std::string& table);

    std::mutex m_closing;
    sqlite3* m_database = nullptr;
    std::atomic<bool> m_isStopped = false, m_isDone = false, m_hasFoundDamage = false;
    std::thread m_thread;  // the last one, for it uses the others
};
