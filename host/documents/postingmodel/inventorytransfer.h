#pragma once
// Stock that moves from one site or bin to another. Each line is stored positive and takes its quantity, with
// its serial or lot numbers, from the source site and a bin there to the other site and a bin there. Nothing
// is worth more or less for it.

#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/kinds.h"

constexpr HRESULT kErrNothingToTransfer = HRESULT(0x80043113);  // on a line

class CInventoryTransferItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    CHECKED_PROPERTY(CSite, GetFromRSBSite, SetFromRSBSite, ValidateFromRSBSite, AdviseFromRSBSite,
                     UnadviseFromRSBSite, FromRSBSiteBinder);
    // On the day of the transfer and before it, in the unit of the line.
    SHOWN_PROPERTY(BalType, GetQtyAvailAtSourceSite, AdviseQtyAvailAtSourceSite, UnadviseQtyAvailAtSourceSite,
                   QtyAvailAtSourceSiteBinder);

  protected:
    void Stored(const char* getter) override;

  private:
    friend class CInventoryTransfer;
    void TakeUpSites();
    void ProposeBins();
};

class CInventoryTransfer : public KindOf<CInventoryTransfer, CTransaction, TVIEW_INVENTORYTRANSFER> {
  public:
    explicit CInventoryTransfer(TEditTag* edit) : KindOf(edit) {}

    // Of all lines: another site empties their bins.
    CHECKED_PROPERTY(CSite, GetTransferFromSite, SetTransferFromSite, ValidateTransferFromSite,
                     AdviseTransferFromSite, UnadviseTransferFromSite, TransferFromSiteBinder);
    CHECKED_PROPERTY(CSite, GetTransferToSite, SetTransferToSite, ValidateTransferToSite,
                     AdviseTransferToSite, UnadviseTransferToSite, TransferToSiteBinder);

    CInventoryTransferItemTarget* GetLine(int32_t row) const {
        return static_cast<CInventoryTransferItemTarget*>(row < 0 ? nullptr : GetItemTarget(row));
    }
    bool TakesAutoNumber() const override { return true; }

  protected:
    bool NumbersByKind() const override { return true; }
    bool HasItemTable() const override { return true; }
    bool OnlyMovesItems() const override { return true; }
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    void TakeUpSites();
};
