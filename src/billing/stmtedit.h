#pragma once
// What is chosen in the statements window, and the customers whom that covers.

#include <set>
#include <vector>

#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/custtype.h"
#include "host/books/postingkernel/receivables.h"

struct StmtEditTag : StatementOptions {
    enum Mode : int16_t { kAll, kSeveral, kOne, kOfType, kBySendMethod };

    void SetDefaultPeriod(DateType32 lastStatement, DateType32 today);
    void ReadChoices();  // those of the last run
    void StoreChoices() const;

    bool Covers(const CName& name) const;
    // The next ones begin after them. What one customer gets once more moves nobody else's period.
    bool AreTheLastOnes() const { return mode != kOne; }

    int16_t mode = kAll;
    std::set<int32_t> selection;
    CName custJob;
    CCustType custType;
    int32_t sendMethod = CName::kSendByMail;
    CCustomStyle style;
};

// The names that a run covers, as the list has them or by ZIP code. A copy goes its own way.
class CStatementCustJobIter {
  public:
    explicit CStatementCustJobIter(const StmtEditTag* edit);

    bool First(CName& name);  // false: there is none, and the name stays as it was
    bool Next(CName& name);
    int32_t GetItemCount() const { return int32_t(m_names.size()); }
    const std::vector<CName>& GetNames() const { return m_names; }

  private:
    std::vector<CName> m_names;
    size_t m_position = 0;
};

// The end of the last line of the address, from the first word that has a digit: "10001", "K1A 0B1".
std::string GetZip(const CName& name);
