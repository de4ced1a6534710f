#pragma once
// The template of statements: it lays them out, each on pages of its own, for a printer, the screen or a
// file.

#include "host/books/postingkernel/receivables.h"
#include "host/documents/templatedesigns/formstyle.h"

struct FormContent;

class CStatementStyle : public FormStyleOf<4> {
  public:
    enum EPrintStmtsResult { kPrinted = 0, kNoCustomers = 1, kAllSuppressed = 2, kNotPrinted = 3 };

    using FormStyleOf::FormStyleOf;

    // In one job. Not printed: only looked at, cancelled, or the user was told why.
    EPrintStmtsResult PrintAllStatements(const StatementOptions& options, const std::vector<CName>& names,
                                         bool preview);
    bool WritePDF(const StatementOptions& options, const CustomerStatement& statement, const char* path);

  private:
    FormContent ContentOf(const StatementOptions& options, const CustomerStatement& statement);
};
