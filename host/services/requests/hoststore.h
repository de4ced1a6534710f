#pragma once
// Texts that a feature keeps in the company file, by table and key. All stand in one table of the file, so a
// key may be anything that came from outside. Letter case counts.

#include <cstdint>
#include <optional>
#include <string>

class HostStore {
  public:
    explicit HostStore(const char* table) : m_table(table) {}

    std::optional<std::string> Find(const std::string& key) const;
    int32_t Count() const;
    bool Put(const std::string& key, const char* value);
    bool Clear();

  private:
    const char* m_table;
};

// Stands for a secret, such as a card number, where only sameness matters. Its key is this user's own and
// lies outside the company file, which therefore gives nothing away.
std::string KeyedHash(const std::string& secret);
