#pragma once
// What windows and engine do with an edit record and its two transactions: give locks back, ask for rights,
// take a save as the new starting point.

#include "host/books/hostservices/permissions.h"
#include "host/ground/base/editrecord.h"

struct FormWinTag;
class TargType;
class TransTag;

// --- Locks and rights ---

void TEditReleaseAllLocks(TEditTag* edit);
void TEditReleaseInternalLocks(TEditTag* edit);  // those of a save; the edit lock stays
bool TEditIsLocked(const TEditTag* edit);        // for editing

enum TEditAsking : int32_t { kAsksUser = 0, kTellsRefusals = 1, kAsksNobody = 2 };
bool TEditGetInternalLocks(TEditTag* edit, int32_t asking);

// 0 or more: the user may do that with the transaction. A refusal was told, except this one:
constexpr HRESULT kErrRecordClosed = HRESULT(0x80041020);  // by the access rules of its list
HRESULT TEditTransAvailable(TEditTag* edit, UserAction action);

// --- Buffers ---

void TEditResetOldT(TEditTag* edit);  // later changes are measured by what it holds now
void TEditTransCopy(TransTag* to, const TransTag* from);
void TEditResetTargs(TransTag* trans);      // all lines become new ones
void TEditSetTargetCounts(TEditTag* edit);  // expenses come before items
void TEditFlipSign(TransTag* trans);
void TEditStripTargs(TransTag* trans);  // drops the blank lines at the end
void TEditFreeInitValues(TEditTag* edit);
void TEditInitTargAccntWarning(TEditTag* edit);  // nobody is warned again of the accounts of a stored one

// --- Questions ---

bool TEditHasPayrollItems(const TEditTag* edit);
bool TEditTransContainsItems(const TransTag* trans);

enum TEditTypeText : int32_t { kShortTypeName = 0, kTypeName = 1 };
void TEditGetTxTypeString(char* text256, const TargType* line, int32_t which);
