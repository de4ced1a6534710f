#pragma once
// How the programs that have one company open hear of each other's saves. A save notes what it changes, in
// the same database transaction; the other programs read the notes from their message loops and hand each one
// to the library that registered for its kind, which renews what it keeps in memory and tells the windows.
//
//   WriteTransaction save;
//   …
//   NoteChange({ChangeOf::kTransaction, kTransChanged, view, recNum});
//   save.Commit();
//
//   const ForeignChangeReader kReader(ChangeOf::kTransaction, [](const CompanyChange& change) { … });

#include <cstdint>
#include <string>

enum class ChangeOf : uint8_t { kTransaction, kListRecord, kPreference, kReaders };

struct CompanyChange {
    ChangeOf what;
    int32_t kind = 0;   // as its library means it: stored, changed, deleted …
    int32_t group = 0;  // view or list
    uint32_t recNum = 0;
};

// Inside the WriteTransaction that stores the change. Costs nothing while nobody else has the company open.
void NoteChange(const CompanyChange& change);

// Which of the others was the last to note just that: "Ann Lee". Empty: it was done here, or is forgotten.
std::string WhoElseNoted(const CompanyChange& change);

struct ForeignChangeReader {
    ForeignChangeReader(ChangeOf what, void (*read)(const CompanyChange& change));
};

// Hands over everything that others have stored since the last call, in their order; false when that is
// nothing. The session calls it every second; call it before relying on something that others may have
// changed just now.
bool ReadForeignChanges();
