#pragma once
// Live lists of what is open on payables: the bills, or the credits. Item receipts are in neither.

#include "host/documents/postingmodel/openbills.h"
#include "src/framework/objtxlist.h"

template <class Row>
class OpenBillsTxList : public CObjTxList<Row> {
  public:
    // The criteria tell what else is wanted: the account, the vendors, the last date.
    HRESULT OpenBills(TCritType criteria) { return OpenSide(criteria, TCritType::kCredits); }
    HRESULT OpenCredits(TCritType criteria) { return OpenSide(criteria, TCritType::kDebits); }

  private:
    HRESULT OpenSide(TCritType& criteria, uint8_t side) {
        for (int32_t view = TVIEW_CCARD; view < TVIEW_TOTVIEWS; ++view) {
            if (view != TVIEW_ITEMRECEIPT) criteria.views.Add(TViewType(view));
        }
        criteria.SetPaid(TCritType::kUnpaid);
        criteria.side = side;
        return this->Open(criteria);
    }
};
