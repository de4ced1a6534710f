#pragma once
// Reconciling an account with the bank's statement, and what can be done about those that are finished.

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/system.h"

class CAccnt;
struct ReportDefTag;
struct SetMenuStateTag;

// Asks for the statement's figures, then opens the window. An account that is not valid: the last one.
void Reconcile(const CAccnt& account, bool unused = false);
void ReconSetReconMenuItemState(HMENU menu, const CAccnt& account, const SetMenuStateTag* state);  // names it

void PrevReconcile(const CAccnt& account);  // the reports of its statements
void DoPdfViewerMissing();                  // says that the stored ones need a viewer
void UndoReconcile(const CAccnt& account);
void DoFixPreviousReconcile(const CAccnt& account);  // Locate Discrepancies

// Which reports of a statement to display or print.
struct CReconReportUI {
    // Of the statement that was just finished with that date; `fromForm`: of one that the user chooses.
    static void RunFromReconcileForm(const CAccnt& account, DateType32 statementDate, bool fromForm);
    // The user chooses the statement too. True: it is to be displayed, and stands in the criteria.
    static bool RunFromReport(ReportDefTag* definition);
};
