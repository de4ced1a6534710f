#pragma once
// Journal entries as reports: one of them, or those of a period.

#include <cstdint>

class CArguments;
class KXCommandMap;

void ShowJournalEntryReport(uint32_t entry);
void PrintJournalEntry(uint32_t entry);

// "ReportNum": 2 last month, 3 last quarter, 4 this fiscal year, 5 or none all dates; else the adjusting
// entries.
int32_t GeneralJournalReportsKXCommand(const CArguments& arguments, const KXCommandMap* map);
