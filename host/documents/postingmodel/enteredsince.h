#pragma once
// When somebody chooses a name, its window tells or offers what is open there: a customer's orders, what a
// vendor was ordered, has sent or is owed. Others go on entering such things while he types, so the save
// looks again, and asks about those that nobody could tell him of before.

#include <cstdint>
#include <set>

class CTransaction;

class EnteredSince {
  public:
    void NameChosen(const CTransaction& transaction);
    void Forget() { m_isWatching = false; }  // read or recorded: nobody has chosen a name yet
    // False: he doesn't want to save. He has heard of them, and isn't asked again.
    bool IsAccepted(const CTransaction& transaction);

  private:
    bool m_isWatching = false;
    std::set<uint32_t> m_known;
};
