#pragma once
// Makes a purchase order for what is still open on a sale that doesn't post: the items that can be bought, at
// their cost, from their preferred vendor if all have the same.

#include "host/documents/postingmodel/nonpostingsales.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/salesorderstatus.h"

class CPurchaseOrder;

class CNPSalesTrans2PurchaseOrderHelper {
  public:
    explicit CNPSalesTrans2PurchaseOrderHelper(const CNonPostingSalesTransaction& sale) : m_sale(sale) {}

    HRESULT PrepareToTransfer(LockReturnInfoType* info);  // no line is selected yet
    void SetDropShip(bool toCustomer) { m_isDropShip = toCustomer; }
    std::vector<OfferedLine>& GetLines() { return m_lines; }
    const CNonPostingSalesTransaction& GetSale() const { return m_sale; }
    CCurrency GetCurrency() const;  // of a purchase order for all the lines
    void TransferEntire();          // selects them all

    Util::TString NameEarlierOrders() const;  // with the items of selected lines

    HRESULT FinishTransfer();
    CTransaction* GetPurchaseOrder() const { return m_order.get(); }

  private:
    CName GetSharedVendor(bool ofSelected = true) const;
    void ShipToCustomer(CPurchaseOrder& order) const;
    HRESULT AddLine(const OfferedLine& offer);

    const CNonPostingSalesTransaction& m_sale;
    std::vector<OfferedLine> m_lines;
    OwnedTransaction m_order;
    bool m_isDropShip = false;
};
