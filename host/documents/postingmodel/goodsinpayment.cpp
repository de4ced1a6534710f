/*
 * Goes through a sale's lines after the source line and flags, through SetIsValAdj, goods coming
 * in from a customer who has had fewer of them than he now gives. What he had is summed from
 * posted sales, unless the line stands as it was stored for the same customer.
 */
#include "host/documents/postingmodel/goodsinpayment.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/companyfile.h"

namespace {

// What he and his jobs have had of it until then, less what they gave back.
BalType QuantityHadBy(const CName& customer, int32_t item, const MasterType& sale) {
    BalType had(kBalQuantity, 0);
    // Goods sold are negative on their lines, hence the minus: 3 sold and 1 given back, -3 + 1,
    // make 2 had. This sale is left out, or its own recorded lines would count against it.
    Sql sold(
        "SELECT coalesce(-sum(coalesce(sold.quantity, sold.impliedQuantity)), 0) FROM line source JOIN line "
        "sold ON "
        "sold.master = source.master WHERE source.place = 0 AND source.name = ? AND source.date <= ? AND "
        "source.master <> ? AND sold.item = ? AND sold.isSale AND sold.posted AND sold.lineKind = 0");
    // From the topmost parent down, so one job may give back what another had.
    for (const int32_t each : customer.GetList()->WithDescendants(customer.GetParentRoot().GetRecNum())) {
        sold.With(each, sale.GetDate().AsULong(), sale.GetRecNum(), item).Next();
        had = had + sold.Balance(0, kBalQuantity);
    }
    return had;
}

}  // namespace

void MarkGoodsInPayment(TransTag& sale, const TransTag* stored) {
    const CName& customer = sale.GetTarget(0)->GetName();
    const bool isSameCustomer = stored && stored->GetTarget(0)->GetName() == customer;
    for (int32_t n = 1; TargType* line = sale.GetTarget(n); ++n) {
        const bool comesIn = customer.IsValid() && line->GetIsSale() &&
                             line->GetItem().IsInventoryOrAssembly() && IsGTZero(MovedQuantity(*line)) &&
                             !line->GetAmount().IsNegative();
        const TargType* before = isSameCustomer ? FindLine(stored, line->GetRecNum()) : nullptr;
        const bool isAsBefore =
            before && before->GetItem() == line->GetItem() && MovedQuantity(*before) == MovedQuantity(*line);
        // An unchanged line keeps its flag, whatever other sales did since; one that no longer
        // comes in goes on and loses it.
        if (comesIn && isAsBefore) continue;
        // With 2 had, 2 coming in stay unflagged, but 3 flag the whole line.
        line->SetIsValAdj(comesIn && QuantityHadBy(customer, line->GetItem().GetRecNum(), *sale.GetMaster()) <
                                         MovedQuantity(*line));
    }
}
