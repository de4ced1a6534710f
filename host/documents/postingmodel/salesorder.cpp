/*
 * Works out how far a sales order has been invoiced and guards what invoices have taken over. Each
 * line lays its present quantity, amount and closing mark over the progress read from stored
 * links, and the order's state follows from its lines. Only what was read is cached, in m_stored
 * and m_isPartlyInvoiced, until LinksChanged drops it. Edits of a line reach the order through
 * Stored and StateChanged, which announce the new state.
 */
#include "host/documents/postingmodel/salesorder.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/salesorderstatus.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kSalesOrder = TransactionKind::Of<CSalesOrder>({TVIEW_SALESORDER});

}  // namespace

// --- A line ---

OrderProgress CSalesOrderItemTarget::GetProgress() const {
    if (!m_stored) m_stored = GetRecNum() ? ReadOrderProgress(GetRecNum()) : OrderProgress();
    OrderProgress progress = *m_stored;
    progress.isClosed = GetManuallyClosed();
    progress.isByAmount = IsZero(GetQuantity());
    const BalType none(progress.isByAmount ? 0 : kBalQuantity, 0);
    // If the line has changed between counting units and counting an amount, what was received has
    // no common measure with it and becomes zero. With 4 of 10 units invoiced, clearing the
    // quantity gives a received amount of 0.
    if (progress.isByAmount != m_stored->isByAmount || IsZero(progress.received)) progress.received = none;
    // Taken without its sign, so that a return counts up like a sale; QuantityOfOrder puts the
    // sign back. Lines that follow others have nothing ordered of their own.
    progress.ordered = FollowsOtherLines(Line())
                           ? none
                           : BalAbs(progress.isByAmount ? Line().GetForeignAmount() : GetQuantity());
    return progress;
}

bool CSalesOrderItemTarget::GetInvoiced() const {
    const OrderProgress progress = GetProgress();
    // A line with nothing ordered, such as a remark, does not count as invoiced.
    return IsNonZero(progress.ordered) && progress.IsInFull();
}

bool CSalesOrderItemTarget::GetManuallyClosed() const {
    return Line().GetIsClosed();
}
HRESULT CSalesOrderItemTarget::SetManuallyClosed(bool closed, CBFunctor0 except) {
    return Put("GetManuallyClosed", except, GetManuallyClosed(), closed,
               [&] { m_line->SetIsClosed(closed); });
}

HRESULT CSalesOrderItemTarget::ValidateItem(const CItem& item) const {
    // The same item passes on to the usual checks; only a different one is refused once a part of
    // the line, or the group around it, was taken over.
    const bool isInvoiced =
        IsNonZero(GetProgress().received) || (m_transaction && IsGroupTakenOver(*m_transaction, *this));
    return isInvoiced && item != GetItem() ? kErrLineInvoiced
                                           : CNonPostingSalesItemTarget::ValidateItem(item);
}

BalType CSalesOrderItemTarget::GetOpenQty() const {
    const OrderProgress progress = GetProgress();
    return QuantityOfOrder(Line(), progress, progress.Left());
}
BalType CSalesOrderItemTarget::GetInvoicedQty() const {
    const OrderProgress progress = GetProgress();
    return QuantityOfOrder(Line(), progress, progress.received);
}
BalType CSalesOrderItemTarget::GetBackorderedQty() const {
    const auto* order = static_cast<const CSalesOrder*>(m_transaction);
    // Depends on the whole order: 5 open units show as backordered as soon as some line of it was
    // taken over, and as empty before that.
    return order && order->IsPartlyInvoiced() ? GetOpenQty() : refBalEmptyQty();
}

uint32_t CSalesOrderItemTarget::GetItemPORecNum() const {
    const std::vector<uint32_t> lines = LinesLinkedTo(GetRecNum(), kLinkOrderOrder);
    return lines.empty() ? 0 : TargNumToMasterNum(lines.back(), TVIEW_ANY);
}
Util::TString CSalesOrderItemTarget::GetItemPONumber() const {
    return TargType(GetItemPORecNum(), kFeatureLookOnly).GetDocument();
}

void CSalesOrderItemTarget::Stored(const char* getter) {
    CNonPostingSalesItemTarget::Stored(getter);
    constexpr std::string_view kDecideWhatIsOpen[] = {"GetManuallyClosed", "GetItem", "GetUOMQuantity",
                                                      "GetUOMProperUnitPrice", "GetAmount"};
    if (std::ranges::find(kDecideWhatIsOpen, getter) == std::end(kDecideWhatIsOpen)) return;
    Tell("GetBackorderedQty");
    static_cast<CSalesOrder*>(m_transaction)->StateChanged();
}

// --- The order ---

CTarget* CSalesOrder::NewTarget(TargType* line, LineGroup group) {
    // GetOrderLine and LinksChanged cast to this class without a check, so item lines must not be
    // made as anything else.
    return group == LineGroup::kItems ? new CSalesOrderItemTarget(this, line)
                                      : KindOf::NewTarget(line, group);
}
CSalesOrderItemTarget* CSalesOrder::GetOrderLine(int32_t row) const {
    return static_cast<CSalesOrderItemTarget*>(GetItemTarget(row));
}

CAccnt CSalesOrder::GetUsualAccount() const {
    return CAccnt(kSpecialSalesOrders, kMakeMissing, 0, kFeatureOrdinary);
}

// What is paid in advance is a payment of its own.
HRESULT CSalesOrder::ValidateItem(const CItem& item) const {
    return item.GetType() == kItemPayment ? kErrItemNotAllowed : kOk;
}
HRESULT CSalesOrder::ValidateName(const CName& name) const {
    return !(name == GetName()) && IsPartlyInvoiced() ? kErrOrderInvoiced : KindOf::ValidateName(name);
}
HRESULT CSalesOrder::MayDelete(const TargType& line) const {
    // Reads the stored links afresh instead of asking GetProgress, whose received figure can turn
    // to zero when the line's quantity is cleared.
    return line.GetRecNum() && IsNonZero(ReadOrderProgress(line.GetRecNum()).received) ? kErrLineInvoiced
                                                                                       : kOk;
}

// --- How far it has come ---

OrderState CSalesOrder::GetClosingState() const {
    if (!GetRecNum()) return OrderState::kOpen;
    return StateOfOrderLines([this](int32_t row) { return GetOrderLine(row); });
}

bool CSalesOrder::IsPartlyInvoiced() const {
    if (!m_isPartlyInvoiced) m_isPartlyInvoiced = GetRecNum() && IsOrderTakenOver(GetRecNum());
    return *m_isPartlyInvoiced;
}

bool CSalesOrder::GetClosed() const {
    return GetClosingState() == OrderState::kClosed;
}
HRESULT CSalesOrder::SetClosed(bool closed, CBFunctor0 except) {
    return Put("GetClosed", except, GetClosed(), closed, [&] {
        // Writes the marks directly, so that the order's state is told once and not for each line.
        // Closing passes over blank and fully invoiced lines; opening clears the marks of all
        // lines, also one that was set by hand.
        for (int32_t row = 0; CSalesOrderItemTarget* line = GetOrderLine(row); ++row)
            line->m_line->SetIsClosed(closed && !line->IsBlank() && !line->GetInvoiced());
        Tell("GetClosingState");
    });
}

void CSalesOrder::LinksChanged() {
    KindOf::LinksChanged();
    // The cached progress has to be gone before StateChanged tells of it, or the figures would
    // still come from the old links.
    m_isPartlyInvoiced.reset();
    for (int32_t index = 1; index <= GetItemTargetCount(); ++index) {
        if (CTarget* line = Trans().GetTarget(index)->GetTarget())
            static_cast<CSalesOrderItemTarget*>(line)->m_stored.reset();
    }
    StateChanged();
}

void CSalesOrder::StateChanged() {
    Tell("GetClosed");
    Tell("GetClosingState");
}

OrderFulFilmentStatus CSalesOrderStatus::GetOrderFulfillmentStatus(const CSalesOrder* order) {
    if (!order->GetRecNum()) return kFulfilmentNone;
    return order->IsPartlyInvoiced() ? kFulfilmentInvoiced : kFulfilmentNotPicked;
}
