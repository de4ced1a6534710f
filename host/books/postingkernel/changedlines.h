#pragma once
// What becomes of stored lines through other transactions, without a save of their own. Whoever holds one of
// them as it was can't save it before he has taken that up (takeup.h), as windows do when they hear of it.
//
//   WriteTransaction write;
//   changed.SetIsReimb(line, kReimbBilled);
//   if (write.Commit()) changed.Tell();

#include <set>

#include "host/books/postingkernel/linestates.h"
#include "host/ground/base/tstring.h"

class CName;

class ChangedLines {
  public:
    void SetIsReimb(uint32_t line, ReimbType state);
    void SetName(uint32_t line, const CName& name);  // on an account that nobody owes or is owed
    void Unlink(uint32_t line);                      // of a link that no balance or open quantity counts
    void SetOnlineLink(uint32_t master, const Util::TString& link, bool isCurrent);  // of an invoice
    void Tell() const;                                                               // every window

  private:
    void Count(uint32_t line);

    std::set<uint32_t> m_masters;
};
