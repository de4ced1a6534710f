#pragma once
// What holds for every transaction of a kind. A kind that is not built in answers through its registered
// object (src/edit/viewtable.h).

#include "host/ground/base/ids.h"

class CAccnt;

bool TEditViewIsCheck(TViewType view);
bool TEditViewIsSale(TViewType view);
bool TEditViewIsInvoiceLike(TViewType view);
bool TEditViewUsesStyle(TViewType view);         // is printed in a template
bool TEditViewPropDoc2SalesTax(TViewType view);  // its sales-tax lines carry the document number too
bool TEditViewIsPurchase(TViewType view);
bool TEditIsBillLike(TViewType view);
bool TEditHasPrintDoc(int16_t view);  // numbers itself when it is printed
bool TEditViewCouldBeOnlineBanking(TViewType view);
bool TEditViewHasSalesTaxCharges(TViewType view);

bool TEditIsValidAccntView(const CAccnt& account, TViewType view);  // may be its source account
