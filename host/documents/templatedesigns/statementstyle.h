#pragma once
// The template of statements: it lays them out, each on pages of its own, for a printer, the screen or a
// file.

#include "host/books/postingkernel/receivables.h"
#include "host/documents/templatedesigns/formstyle.h"

struct FormContent;

// What a statement that was written reports back.
class StmtPrintInfoTag {
  public:
    const CName& GetName() const { return m_name; }
    void SetName(const CName& name) { m_name = name; }

    bool isCustomForm = false, isPreview = false;
    DateType32 lastDay;
    AgeBalsTag ageing{BalType()};

  private:
    CName m_name;
};

class CStatementStyle : public FormStyleOf<4> {
  public:
    enum EPrintStmtsResult { kPrinted = 0, kNoCustomers = 1, kAllSuppressed = 2, kNotPrinted = 3 };

    using FormStyleOf::FormStyleOf;

    // False: its template or the account is gone, and nothing is to be printed.
    bool PreparePrintStatements(const StatementOptions& options);
    // In one job. Not printed: only looked at, cancelled, or the user was told why.
    EPrintStmtsResult PrintAllStatements(const StatementOptions& options, const std::vector<CName>& names,
                                         bool preview);
    EPrintStmtsResult WritePDF(const StatementOptions& options, const CName& customer, const char* path,
                               StmtPrintInfoTag& info);
    // It has gone out: the next statements go on from its last day.
    static void UpdateTxDates(const StmtPrintInfoTag& info);

  private:
    FormContent ContentOf(const StatementOptions& options, const CustomerStatement& statement);
};
