#pragma once
// The transactions next to the one of an edit record, for the windows' Previous and Next: within its account,
// or by date. The views are those that the window shows; none means the record's own. What the user may not
// see is left out.

#include "host/ground/base/editrecord.h"

// Found? The record keeps its place while its date or number is being changed.
bool TEditFirstTxnRecordID(TxnRecordIDType* out, TEditTag* edit);
bool TEditNextTxnRecordID(TxnRecordIDType* out, TEditTag* edit,
                          const TViewBitset& views);  // in sub-accounts too
bool TEditPrevTxnRecordID(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views);
// `byDocument`: those of one day by their numbers.
bool TEditNextTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument);
bool TEditPrevTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument);

// The same as master numbers. Without a next one 0, and the window shows a new transaction; without a
// previous one that of the record, and the window stays.
uint32_t TEditFirst(TEditTag* edit);
uint32_t TEditNext(TEditTag* edit, const TViewBitset& views);
uint32_t TEditPrev(TEditTag* edit, const TViewBitset& views);
uint32_t TEditNextByDate(TEditTag* edit, const TViewBitset& views, int32_t byDocument);
uint32_t TEditPrevByDate(TEditTag* edit, const TViewBitset& views, int32_t byDocument);
