#pragma once
// The line table that all windows of sales have: prices drop from its cells, and a line has a tax code.

#include "host/screen/screenengine/records.h"
#include "src/styleforms/styletabledata.h"

// Serves what a sale answers itself and hands the rest to StyleUITableProc.
int64_t SalesUITableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

class SalesTableData : public StyleTableData {
  public:
    using StyleTableData::StyleTableData;
    void AllocateBinders(const CTransaction* transaction, int64_t row) override;
};
