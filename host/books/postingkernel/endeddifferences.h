#pragma once
// A check may bounce in the next month or year. The links and discounts of its payment end then, but what
// these had gained or lost stays in the books of the days before, and is taken back on the day of the bounce.
// Hidden lines of the entry that takes the money out of the bank say both, two for each that there was.

#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/postingkernel/targtype.h"

class EndedDifferences {
  public:
    explicit EndedDifferences(uint32_t payment);  // before its links end
    void Post(uint32_t entry) const;              // after that, inside the same WriteTransaction

  private:
    uint32_t m_payment;
    std::vector<TargType> m_lines;
};

// The first day whose books depend on the entry; the null date: none before its own.
DateType32 FirstEndedDifference(uint32_t entry);
void MoveEndedDifferences(uint32_t entry);    // it has another date now
void ForgetEndedDifferences(uint32_t entry);  // it is void, and the payment is an ordinary one again
