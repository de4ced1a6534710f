#pragma once
// The transactions next to the one of an edit record, for the windows' Previous and Next: within its account,
// or by date. The views are those that the window shows; none means the record's own. What the user may not
// see is left out.

#include "host/ground/base/editrecord.h"

// Found? The record keeps its place while its date or number is being changed.
bool TEditNextTxnRecordID(TxnRecordIDType* out, TEditTag* edit,
                          const TViewBitset& views);  // in sub-accounts too
bool TEditPrevTxnRecordID(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views);
// `byDocument`: those of one day by their numbers.
bool TEditNextTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument);
bool TEditPrevTxnRecordIDByDate(TxnRecordIDType* out, TEditTag* edit, const TViewBitset& views,
                                int32_t byDocument);
