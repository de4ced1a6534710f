/*
 * Turns the open lines of a sale into a new purchase order. PrepareToTransfer has to come first,
 * as it fills the offered lines; then lines are selected, one by one or with TransferEntire, and
 * FinishTransfer builds the order from the selected ones. It leaves the order in m_order and
 * doesn't save it. Once a purchase order is recorded, the follow-up at the top unlinks earlier
 * purchase orders from the same sales lines.
 */
#include "host/documents/postingmodel/sales2purchaseorderhelper.h"

#include <optional>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/changedlines.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/purchaseorder.h"
#include "host/documents/postingmodel/salesorderstatus.h"
#include "host/screen/hostresources/filledtext.h"

namespace {

bool CanBeBought(const OfferedLine& offer) {
    const CItem& item = offer.line.GetItem();
    const bool hasCost = item.IsInventoryOrAssembly() || item.GetPurchAccnt().IsValid();
    // Quantities on these sales lines are negative, so one above zero is a return and needs no
    // purchase.
    const bool isReturn = IsGTZero(offer.line.GetQuantity());
    return item.IsValid() && hasCost && !item.GetUnitCost().IsPercent() && !isReturn &&
           IsNonZero(offer.progress.Left());
}

// A line that is ordered again knows only its new purchase order, from when that is recorded.
bool ForgetEarlierOrders(const TransTag* previous, const TransTag* saved) {
    // Only a purchase order that is recorded for the first time replaces earlier ones; a later
    // edit leaves the links alone.
    if (previous || saved->GetMaster()->GetView() != TVIEW_PURCHORD) return true;
    ChangedLines changed;
    for (int32_t index = 1; const TargType* line = saved->GetTarget(index); ++index) {
        if (line->GetLinkType() != kLinkOrderOrder) continue;
        for (uint32_t other : LinesLinkedTo(line->GetLinkedLine(), kLinkOrderOrder)) {
            // The new order's own line is linked to the same sales line and must keep its link.
            if (TargNumToMasterNum(other, TVIEW_PURCHORD) != saved->GetMaster()->GetRecNum())
                changed.Unlink(other);
        }
    }
    // Captured by copy, since the local is gone when the commit comes.
    CompanyFile::AfterCommit([changed] { changed.Tell(); });
    return true;
}
const FollowUpOfRecording kFollowUp(&ForgetEarlierOrders);

}  // namespace

HRESULT CNPSalesTrans2PurchaseOrderHelper::PrepareToTransfer(LockReturnInfoType* info) {
    const HRESULT result = m_sale.OfferLines(m_lines, kLinkOrderOrder, 0, info);
    std::erase_if(m_lines, std::not_fn(&CanBeBought));
    for (OfferedLine& offer : m_lines) {
        // A line without a counted quantity is offered as one piece.
        if (!offer.IsCounted()) offer.quantity = BalType_ONE_QUANTITY;
    }
    return result;
}

void CNPSalesTrans2PurchaseOrderHelper::TransferEntire() {
    for (OfferedLine& offer : m_lines) offer.isSelected = true;
}

Util::TString CNPSalesTrans2PurchaseOrderHelper::NameEarlierOrders() const {
    Util::TString names;
    for (const OfferedLine& offer : m_lines) {
        const std::vector<uint32_t> earlier = LinesLinkedTo(offer.line.GetLinkedLine(), kLinkOrderOrder);
        if (!offer.isSelected || earlier.empty()) continue;
        // Several earlier orders may exist; the first stands for them.
        const uint32_t order = TargNumToMasterNum(earlier.front(), TVIEW_PURCHORD);
        AddName(names,
                Util::TString(offer.line.GetItem().GetName()) + " (" + TitleOfTransaction(order) + ")");
    }
    return names;
}

// --- The new one ---

CName CNPSalesTrans2PurchaseOrderHelper::GetSharedVendor(bool ofSelected) const {
    // Empty until the first line is seen, which tells that apart from an item without a vendor.
    // One such item beside another that has a vendor therefore means no shared vendor.
    std::optional<CName> shared;
    for (const OfferedLine& offer : m_lines) {
        if (ofSelected && !offer.isSelected) continue;
        const CName vendor = offer.line.GetItem().GetPrefVendor();
        if (shared && !(*shared == vendor)) return CName();
        shared = vendor;
    }
    return shared.value_or(CName());
}

CCurrency CNPSalesTrans2PurchaseOrderHelper::GetCurrency() const {
    // Looks at all offered lines, selected or not.
    const CCurrency ofVendor = GetSharedVendor(false).GetCurrency();
    return ofVendor.IsValid() ? ofVendor : GetHomeCurrency();
}

HRESULT CNPSalesTrans2PurchaseOrderHelper::FinishTransfer() {
    m_order.reset(CSalesOrderStatus::OpenTransaction(0, TVIEW_PURCHORD));
    if (!m_order) return kErrNoSuchKind;
    HRESULT result = m_order->SetName(GetSharedVendor());
    if (m_sale.GetClass().IsValid()) m_order->SetClass(m_sale.GetClass());
    if (m_isDropShip) ShipToCustomer(static_cast<CPurchaseOrder&>(*m_order));
    const LinesEdit edit(m_order.get());
    for (const OfferedLine& offer : m_lines) {
        // After the first failure no further line is added, and that result is returned.
        if (offer.isSelected && SUCCEEDED(result)) result = AddLine(offer);
    }
    return result;
}

// Where the sale says, else where he gets his deliveries.
void CNPSalesTrans2PurchaseOrderHelper::ShipToCustomer(CPurchaseOrder& order) const {
    order.SetDropShipName(m_sale.GetName());
    // Without an address on the sale, the one that comes with the customer's name stays.
    if (m_sale.GetShipTo().IsEmpty()) return;
    order.SetShipTo(m_sale.GetShipTo());
    order.SetShipToAddressId(m_sale.GetShipToAddressId());
}

HRESULT CNPSalesTrans2PurchaseOrderHelper::AddLine(const OfferedLine& offer) {
    CTarget* added = nullptr;
    if (const HRESULT refused = m_order->AddTarget(&added); FAILED(refused)) return refused;
    auto& line = static_cast<CItemTarget&>(*added);
    if (const HRESULT refused = line.SetItem(offer.line.GetItem()); FAILED(refused)) return refused;
    line.SetUnit(offer.line.GetUnit());
    line.SetSite(offer.line.GetSite());
    line.SetClass(offer.line.GetClass());
    CopyLink(offer.line, *m_order->GetTEditHandle()->t->GetTarget(m_order->GetItemTargetCount()));
    return line.SetQuantity(offer.quantity);
}
