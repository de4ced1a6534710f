#pragma once
// What the program dates by itself, as a bounced check's entries, is not the date of the next window.
//
//   const KeptNewTransDate date;
//   entry.SaveKeepEditing(true);

#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/session.h"

class KeptNewTransDate {
  public:
    KeptNewTransDate() = default;
    KeptNewTransDate(const KeptNewTransDate&) = delete;
    ~KeptNewTransDate() { KXSetNewTransDate(m_date); }

  private:
    const DateType32 m_date = KXGetNewTransDate();
};
