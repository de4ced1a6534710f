#pragma once
// The templates of invoices that are made from sales orders: the one that the company has chosen for them,
// else one that also shows what was ordered and what is still to come. That is made when it is first needed.

class CCustomStyle;

void CreateSOInvoiceStyle(CCustomStyle& out);
void CreateSOsInvoiceStyle(CCustomStyle& out);  // from several: each line names its order
