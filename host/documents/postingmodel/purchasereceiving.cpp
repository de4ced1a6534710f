// Item lines that come from open purchase orders, and their links.

#include <algorithm>

#include "host/books/postingkernel/postingfunctions.h"
#include "host/documents/postingmodel/purchasetransaction.h"

// --- Links ---

bool CPurchaseLinkHelper::HasPendingLinks() const {
    return m_purchase.HasPurchaseOrderLinks();
}

std::vector<PurchaseLink> CPurchaseLinkHelper::GetLinks() const {
    std::vector<PurchaseLink> links;
    for (int32_t row = 0; const CPurchaseItemTarget* line = m_purchase.GetPurchaseItemTarget(row); ++row) {
        if (line->GetIsReceipt())
            links.push_back({row, TargNumToMasterNum(line->GetTargetToLink(), TVIEW_ANY)});
    }
    return links;
}

OwnedSet CPurchaseLinkHelper::GetLinkedMasters() const {
    OwnedSet masters;
    masters = SetCreate(0, 0);
    m_purchase.GetLinkedMasters(masters);
    return masters;
}

void CPurchaseLinkHelper::PostSave() {
    if (!m_purchase.HasChanged()) m_purchase.Trans().ReleaseTargToLinkLocks();
}

bool CPurchaseTransaction::HasPurchaseOrderLinks() const {
    for (int32_t row = 0; const CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row) {
        if (line->GetIsReceipt()) return true;
    }
    return false;
}

HRESULT CPurchaseTransaction::GetLinkedMasters(SetTag* out) const {
    for (const PurchaseLink& link : m_links.GetLinks()) SetAddElem(out, link.master);
    return kOk;
}

HRESULT CPurchaseTransaction::UpdatePurchaseTargets(SetTag* newMasters, SetTag*) {
    const std::vector<PurchaseLink> links = m_links.GetLinks();
    if (HRESULT refused = links.empty() ? kOk : MayChange(); FAILED(refused)) return refused;
    const LinesEdit edit(this);
    for (auto link = links.rbegin(); link != links.rend(); ++link) {
        if (!newMasters || !SetGetCount(newMasters)) {
            GetPurchaseItemTarget(link->row)->Unlink();
        } else if (!SetContains(newMasters, link->master)) {
            DeleteTargetsAt(link->row, 1);
        }
    }
    return kOk;
}

// The order may have been changed in another window of this program since its lines were taken.
void CPurchaseTransaction::DropStaleLinks() {
    for (int32_t row = 0; CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row) {
        if (!line->GetIsReceipt()) continue;
        const TargType linked(line->GetTargetToLink(), kFeatureLookOnly);
        const bool isSame =
            linked.GetRecNum() && linked.GetItem() == line->GetItem() && linked.GetSiblingName() == GetName();
        if (!isSame) line->Unlink();
    }
}
