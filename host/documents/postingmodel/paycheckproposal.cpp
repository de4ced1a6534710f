// What the window of a new paycheck begins with.

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/paycheck.h"

PaycheckDetail CPaycheck::ProposeDetail() const {
    PaycheckDetail detail = GetDetail();
    if (GetRecNum() || !detail.lines.empty()) return detail;
    detail.periodBegin = CreateDate(1, GetDate().GetMonth(), GetDate().GetYear());
    detail.periodEnd = GetDate();
    if (GetName().IsNotValid()) return detail;
    Sql paid(
        "SELECT master FROM line WHERE place = 0 AND name = ? AND view = ? ORDER BY date DESC, master DESC");
    TransTag earlier;
    TransTag* read = &earlier;
    for (paid.With(GetName().GetRecNum(), TVIEW_PAYCHECK); paid.Next();) {
        if (!TransTag::ReadTrans(uint32_t(paid.Int(0)), &read) || IsVoid(*earlier.GetTarget(0))) continue;
        const PaycheckDetail last = PaycheckDetail::Of(earlier);
        detail.lines = last.lines;
        detail.hours = last.hours;
        if (last.periodEnd >= detail.periodBegin && last.periodEnd < GetDate())
            detail.periodBegin = DateAdd(last.periodEnd, 1);
        break;
    }
    return detail;
}
