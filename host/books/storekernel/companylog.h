#pragma once
// Does the log beside a company file belong to it? SQLite keeps the latest saves there ("…-wal"), and applies
// it to whatever file has the name. But people copy a backup over a company, or a company without its log. So
// every save leaves a mark, which the log holds together with the mark before: a file whose mark the log
// doesn't know is another one. For this folder alone.

#include <string>

struct sqlite3;

// Never true for a file and a log that a program has left, in whatever way it ended.
bool IsForeignLog(const std::string& company);
// The same for a file that may have another name now. `current` is the mark that an open connection sees: it
// decides when the log has none.
bool IsForeignLog(const std::string& company, const std::string& log, const std::string& current);
// Keeps it under a name that SQLite doesn't look for.
bool PutLogAside(const std::string& company);

std::string CurrentMark(sqlite3* database);
bool MarkSave(sqlite3* database);  // inside the save

// From the first save of a program until the last one closes it, the file itself says that it may have a log.
void EmptyLog(sqlite3* database);  // into the file, unless others are reading it
bool SaysItHasLog(sqlite3* database);
void SayItHasNone(sqlite3* database);
