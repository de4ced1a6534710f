#pragma once
// Carries what is left of sales orders into an invoice, at the orders' own rates. The orders stay locked
// until that invoice is saved or given up, so that nobody else bills the same.
//
//   CSalesOrder2InvHelper helper(invoice);
//   helper.PrepareToTransfer(order, &info);    for each; what is left of it is selected
//   helper.GetLines()                          the user may choose otherwise
//   helper.FinishTransferInvoice();

#include <set>

#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/salesorder.h"

constexpr HRESULT kErrNothingToInvoice = HRESULT(0x80041FA3), kErrOrderDoesNotFit = HRESULT(0x80041FA4);

// A recorded one that has another customer since. Its lines have left the orders that they came from.
bool WasOfOtherCustomer(const CInvoice& invoice);

class CSalesOrder2InvHelper {
  public:
    explicit CSalesOrder2InvHelper(CInvoice& invoice) : m_invoice(invoice) {}

    // What the invoice has of this order already, or had until it went to another customer, is offered as it
    // stands there.
    HRESULT PrepareToTransfer(const CSalesOrder& order, LockReturnInfoType* info);
    HRESULT FinishTransferInvoice();

    CInvoice& GetInvoice() const { return m_invoice; }
    std::vector<OfferedLine>& GetLines() { return m_lines; }
    bool HasSomethingToInvoice() const;
    bool HasSeveralOrders() const { return m_orders.size() > 1; }

    struct Order {
        uint32_t recNum;
        size_t firstLine;
        DateType32 date;
        Util::TString number;
    };
    const Order& GetOrderOf(size_t line) const;

    // From its first line to its last; of a line in no group only itself.
    std::pair<size_t, size_t> GetGroupOf(size_t line) const;

  private:
    bool Fits(const CSalesOrder& order) const;
    void FindWhatIsThere();
    void SelectWhatIsLeft(size_t first);
    void FindWhatReturns();
    void OfferAsItStands();
    std::vector<bool> FindTakenLines() const;
    void TakeOverHeader(const CSalesOrder& order);
    void DeleteLinesOf(const std::set<uint32_t>& orderedLines);
    void LinkWhatIsThere(const std::vector<bool>& isTaken);
    void PutQuantity(size_t line);
    TargType NewLine(size_t line) const;
    std::vector<std::vector<TargType>> TakeOut(size_t first, size_t end);
    HRESULT AddLines(const std::vector<bool>& isTaken, size_t first, size_t end);
    HRESULT CloseOffLinesAbove(const TargType& subtotal);

    CInvoice& m_invoice;
    std::vector<Order> m_orders;
    std::vector<OfferedLine> m_lines;
    std::vector<std::vector<TargType*>> m_there;  // what the invoice has of each
};
