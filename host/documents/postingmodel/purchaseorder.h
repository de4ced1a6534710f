#pragma once
// What was ordered from a vendor. It posts nothing, has its own numbers, and is in the vendor's currency.
// What has come of it follows from the receipts, bills and checks that are linked to its lines
// (host/books/postingkernel/orderprogress.h); a line that will get no more is closed by hand.
//
// Once something was received or billed, its line stays with its item, and the order with its vendor.

#include <unordered_map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/documents/templatedesigns/formstyle.h"

class CPOItemTarget : public CPurchaseItemTarget {
  public:
    using CPurchaseItemTarget::CPurchaseItemTarget;

    // What has come, against what the line orders as it stands now.
    OrderProgress GetProgress() const;
    BalType GetReceivedQuantity() const override;
    PROPERTY(bool, GetManuallyClosed, SetManuallyClosed, AdviseManuallyClosed, UnadviseManuallyClosed,
             ManuallyClosedBinder);

    // In the unit of the line; empty where it has no quantity.
    SHOWN_PROPERTY(BalType, GetBilledQty, AdviseBilledQty, UnadviseBilledQty, BilledQtyBinder);
    SHOWN_PROPERTY(BalType, GetBackorderedQty, AdviseBackorderedQty, UnadviseBackorderedQty,
                   BackorderedQtyBinder);
    SHOWN_PROPERTY(Util::TString, GetReceivedStatus, AdviseReceivedStatus, UnadviseReceivedStatus,
                   ReceivedStatusBinder);

    HRESULT ValidateItem(const CItem& item) const override;

  protected:
    void Stored(const char* getter) override;

  private:
    BalType Shown(const OrderProgress& progress, const BalType& quantity) const;
};

class CPurchaseOrder : public KindOf<CPurchaseOrder, CPurchaseTransaction, TVIEW_PURCHORD>,
                       private CNotify<CNotifyDataTransChanged> {
  public:
    explicit CPurchaseOrder(TEditTag* edit) : KindOf(edit) {}

    CPOItemTarget* GetOrderLine(int32_t row) const { return static_cast<CPOItemTarget*>(GetItemTarget(row)); }

    // --- How far it has come, with the lines as they stand now ---
    OrderState GetClosingState() const;
    // Nothing of it is open. Setting it closes, or opens again, every line that has not come in full.
    PROPERTY(bool, GetClosed, SetClosed, AdviseStatus, UnadviseStatus, ClosedBinder);

    // --- Who gets the goods in the company's place; none: the company ---
    CHECKED_PROPERTY(CName, GetDropShipName, SetDropShipName, ValidateDropShipName, AdviseDropShipName,
                     UnadviseDropShipName, ShipToNameBinder);
    const CName* GetShipToName() const override { return &GetDropShipName(); }
    CName* GetWritableShipToName() { return const_cast<CName*>(GetShipToName()); }

    PROPERTY(Util::TString, GetVendorMsg, SetVendorMsg, AdviseVendorMsg, UnadviseVendorMsg, VendorMsgBinder);

    CFormStyle* GetFormStyle() const override { return m_formStyle.For(*this); }

    HRESULT ValidateName(const CName& name) const override;
    bool TakesAutoNumber() const override { return true; }
    bool PurchaseOrdersApply(int32_t) const override { return false; }

  protected:
    bool AlwaysFollowsLines() const override { return true; }
    bool NumbersByKind() const override { return true; }
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void SetDefaults() override;
    void Begun() override;
    void Stored(const char* getter) override;
    void TakeUpName() override;
    void TakeUpDate() override;
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    HRESULT MayDelete(const TargType& line) const override;

  private:
    friend class CPOItemTarget;
    void Notify(const CNotifyDataTransChanged* data) override;
    const OrderProgress& StoredProgress(uint32_t line) const;
    bool IsTakenOver() const { return GetRecNum() && IsOrderTakenOver(GetRecNum()); }
    void TakeUpShipTo();
    void TakeUpSite();

    FormStyleKeeper m_formStyle;
    mutable std::unordered_map<uint32_t, OrderProgress> m_progress;  // by line; as far as it was asked for
};

// For companies whose warehouse receives the goods. No warehouse reports here: its stamps follow the
// receipts.
struct CPurchaseOrderStatus {
    enum Status : int32_t {
        kSentForReceiving = 20,
        kNoStamp = 21,
        kInProgress = 22,
        kReceivedPartially = 24,
        kReceivedInFull = 25,
        kNotReceived = 28,
    };
    static int32_t GetOrderFulfillmentStatus(const CPurchaseOrder* order);
};
