#pragma once
// Stock that moves from one site to another. Each line is stored positive and takes its quantity, with its
// serial or lot numbers, from the source site and a bin there to the other site and a bin there. Nothing is
// worth more or less for it.

#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/kinds.h"

class CInventoryTransferItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    CHECKED_PROPERTY(CSite, GetFromRSBSite, SetFromRSBSite, ValidateFromRSBSite, AdviseFromRSBSite,
                     UnadviseFromRSBSite, FromRSBSiteBinder);

  protected:
    void Stored(const char* getter) override;

  private:
    friend class CInventoryTransfer;
    void TakeUpSites();
};

class CInventoryTransfer : public KindOf<CInventoryTransfer, CTransaction, TVIEW_INVENTORYTRANSFER> {
  public:
    explicit CInventoryTransfer(TEditTag* edit) : KindOf(edit) {}

    // Of all lines: another site empties their bins.
    CHECKED_PROPERTY(CSite, GetTransferFromSite, SetTransferFromSite, ValidateTransferFromSite,
                     AdviseTransferFromSite, UnadviseTransferFromSite, TransferFromSiteBinder);
    CHECKED_PROPERTY(CSite, GetTransferToSite, SetTransferToSite, ValidateTransferToSite,
                     AdviseTransferToSite, UnadviseTransferToSite, TransferToSiteBinder);

  protected:
    bool HasItemTable() const override { return true; }
    bool OnlyMovesItems() const override { return true; }
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    void TakeUpSites();
};
