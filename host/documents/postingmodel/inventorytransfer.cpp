/*
 * Moves stock between sites and bins. The transfer's two sites sit on its source line and are
 * handed down to the item lines whenever one of them changes or a line gets its item. Bins belong
 * to the single line: they are proposed when the item is set, and the source bin is emptied when
 * the source site changes. The quantity available at the source is worked out as if this transfer
 * had not been stored yet.
 */
#include "host/documents/postingmodel/inventorytransfer.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/documents/postingmodel/transactionstock.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

const TransactionKind kInventoryTransfer = TransactionKind::Of<CInventoryTransfer>({TVIEW_INVENTORYTRANSFER});

}  // namespace

// --- The sites ---

const CSite& CInventoryTransfer::GetTransferFromSite() const {
    return Source().GetFromSite();
}
HRESULT CInventoryTransfer::ValidateTransferFromSite(const CSite& site) const {
    return ValidateSite(site);
}
HRESULT CInventoryTransfer::SetTransferFromSite(const CSite& site, CBFunctor0 except) {
    auto store = [&] {
        Source().SetFromSite(site);
        // The site must be stored before this, because the lines read it back from the transfer.
        TakeUpSites();
    };
    return Put("GetTransferFromSite", except, GetTransferFromSite(), site, store, ValidateSite(site));
}

const CSite& CInventoryTransfer::GetTransferToSite() const {
    return Source().GetSite();
}
HRESULT CInventoryTransfer::ValidateTransferToSite(const CSite& site) const {
    return ValidateSite(site);
}
HRESULT CInventoryTransfer::SetTransferToSite(const CSite& site, CBFunctor0 except) {
    auto store = [&] {
        Source().SetSite(site);
        TakeUpSites();
    };
    return Put("GetTransferToSite", except, GetTransferToSite(), site, store, ValidateSite(site));
}

void CInventoryTransfer::TakeUpSites() {
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        auto* line = static_cast<CInventoryTransferItemTarget*>(GetItemTarget(row));
        // Lines without an item are passed over; they take up the sites in Stored, once they get
        // one.
        if (line->GetItem().IsValid()) line->TakeUpSites();
    }
}

// --- Lines ---

CTarget* CInventoryTransfer::NewTarget(TargType* line, LineGroup group) {
    // GetLine and TakeUpSites cast item lines to this class without a check.
    return group == LineGroup::kItems ? new CInventoryTransferItemTarget(this, line)
                                      : KindOf::NewTarget(line, group);
}
HRESULT CInventoryTransfer::ValidateItem(const CItem& item) const {
    return item.IsInventoryOrAssembly() ? kOk : kErrItemNotAllowed;
}
HRESULT CInventoryTransfer::Validate() const {
    if (GetTransferFromSite().IsNotValid() || GetTransferToSite().IsNotValid()) return kErrNoTransferSites;
    const bool isWithinSite = GetTransferFromSite() == GetTransferToSite();
    for (int32_t row = 0; const CInventoryTransferItemTarget* line = GetLine(row); ++row) {
        if (line->GetItem().IsNotValid()) continue;
        // Within one site only the bins can differ, so a line from a bin to the same bin would
        // move nothing. Between two sites the bins are not compared.
        if (isWithinSite && line->GetFromRSBSite() == line->GetRSBSite()) return kErrSameTransferSite;
        // The direction lies in the two sites, so a negative quantity is refused just like zero.
        if (!IsGTZero(line->GetQuantity())) return kErrNothingToTransfer;
    }
    return GetItemTargetCount() ? kOk : kErrNoLines;
}

void CInventoryTransferItemTarget::Stored(const char* getter) {
    CItemTarget::Stored(getter);
    // Compared as text: two plain pointers would compare addresses, not names.
    if (getter != std::string_view("GetItem")) return;
    // Has to precede ProposeBins, which looks for bins in the sites the line has by then.
    TakeUpSites();
    if (GetItem().IsValid() && StockPrefs().GetRSB()) ProposeBins();
}
// Where most of it lies, and where it usually goes.
void CInventoryTransferItemTarget::ProposeBins() {
    const int32_t item = GetItem().GetRecNum();
    BinMap from, to;
    SetFromRSBSite(
        CSite(SerialNumberQueries::GetAutoFillRecNumForSales(item, m_line->GetFromSite().GetRecNum(), from)));
    SetRSBSite(CSite(SerialNumberQueries::GetAutoFillRecNumForPurchase(item, GetSite().GetRecNum(), to)));
}
void CInventoryTransferItemTarget::TakeUpSites() {
    const auto& transfer = *static_cast<const CInventoryTransfer*>(GetTransaction());
    SetSite(transfer.GetTransferToSite());
    // With the source site unchanged, the chosen source bin stays. Without this return, another
    // destination site would empty it too.
    if (m_line->GetFromSite() == transfer.GetTransferFromSite()) return;
    m_line->SetFromSite(transfer.GetTransferFromSite());
    // The old bin lies in the site just left, and ValidateFromRSBSite would refuse it there.
    SetFromRSBSite(CSite());
}

const CSite& CInventoryTransferItemTarget::GetFromRSBSite() const {
    return Line().GetFromBin();
}
HRESULT CInventoryTransferItemTarget::ValidateFromRSBSite(const CSite& bin) const {
    // No bin is a valid choice. A bin must be a subsite whose parent is the source site of this
    // line, not merely of the transfer.
    if (bin.IsNotValid()) return kOk;
    if (!bin.GetIsSubSite()) return kErrSiteNoBin;
    return bin.GetParent() == Line().GetFromSite() ? ValidateElement(bin) : kErrBinOfOtherSite;
}
HRESULT CInventoryTransferItemTarget::SetFromRSBSite(const CSite& bin, CBFunctor0 except) {
    return Put(
        "GetFromRSBSite", except, GetFromRSBSite(), bin, [&] { m_line->SetFromBin(bin); },
        ValidateFromRSBSite(bin));
}

BalType CInventoryTransferItemTarget::GetQtyAvailAtSourceSite() const {
    const CSite &site = Line().GetFromSite(), &bin = GetFromRSBSite();
    if (!m_transaction || GetItem().IsNotValid() || site.IsNotValid()) return refBalEmptyQty();
    auto isHere = [&](const CSite& atSite, const CSite& inBin) {
        // Without a bin on the line, the whole site counts.
        return atSite == site && (bin.IsNotValid() || inBin == bin);
    };
    const DateType32 date = m_transaction->GetDate();
    BalType there = QuantityAt(GetItem().GetRecNum(), site.GetRecNum(), bin.GetRecNum(), date);
    // Only a transfer that was stored before has something to take back out; for a new one the
    // loop below does not run.
    const TransTag* before = m_transaction->GetRecNum() ? m_transaction->GetTEditHandle()->oldT : nullptr;
    for (int32_t n = 0; const TargType* stored = before ? before->GetTarget(n) : nullptr; ++n) {
        // Lines of other items, or dated after the day asked for, have no part in the figure and
        // are left alone.
        if (!(stored->GetItem() == GetItem()) || stored->GetDate() > date) continue;
        // Of 10 pieces a stored transfer took 4 away, so 6 are found; adding the 4 gives 10 again.
        // What it brought here is subtracted. If it moved 4 between two bins of this site and the
        // line names no bin, both steps apply and cancel out.
        if (isHere(stored->GetFromSite(), stored->GetFromBin())) there = there + stored->GetQuantity();
        if (isHere(stored->GetSite(), stored->GetBin())) there = there - stored->GetQuantity();
    }
    // Everything above is in the base unit; only the result is converted, so that 24 pieces show
    // as 2 on a line in dozens.
    return ConvertQtyFromBaseUnitToRelatedUnit(there, GetUnit());
}
