#pragma once
// The proposals of "Create Auto PO's": a row for each selected line of an inventory report that has something
// to order, with the report's own figures. Those that are ticked become one purchase order for each vendor,
// or for each vendor and site.

#include <map>
#include <vector>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"
#include "host/services/tabulate/reportdef.h"

class CPurchaseOrder;
class Proposal;

class CAutoPOReportData {
  public:
    struct TableDataTag {
        uint8_t isChecked = 0;
        CItem item;
        Util::TString itemName, description;
        CSite site;
        CClass itemClass;
        CName vendor;
        BalType reorderPoint = refBalEmptyQty(), quantityUsed = refBalEmptyQty(), onOrder = refBalEmptyQty(),
                toOrder = refBalEmptyQty();
        int32_t proposedSite = 0;
        BalType lacking = refBalEmptyQty();  // there, when it was proposed

        bool IsComplete() const { return vendor.IsValid() && IsNonZero(toOrder); }
    };
    using Rows = std::vector<TableDataTag>;

    CAutoPOReportData(const ReportDefTag* report, const std::vector<uint32_t>& nodes);
    void RefreshData(const ReportDefTag* report, const std::vector<uint32_t>& nodes);

    bool IsReportUsingQOH() const { return !m_showsAvailable; }
    bool IsBySite() const;
    DateType32& GetDate() { return m_date; }  // of the orders

    // --- The rows ---
    Rows& GetRows() { return m_rows; }
    const Rows& GetRows() const { return m_rows; }
    size_t GetItemsCount() const { return m_rows.size(); }
    bool IsThereAnyData() const { return !m_rows.empty(); }
    static HRESULT ValidateSite(const CSite& site);  // tells the user
    static void FollowVendor(TableDataTag& row);     // with its class, where names give one

    HRESULT DealWithClassInactiveElements();  // asks about each that its row would get

    // --- What is ticked ---
    bool IsAllSelected() const;
    bool IsAnySelected() const;
    bool ToggleChecks();  // true: none is now
    bool IsAllRequiredDataFilled() const;
    bool IsClassFilled() const;
    size_t GetCountOfUniqueVendors(bool bySite) const { return GetReadyToBeSaved(bySite).size(); }

    // --- What others have ordered since ---
    Proposal ProposalOfSelected() const;
    void TakeUpWhatIsLeft();  // rows of which nothing is lacking any more are no longer ticked

    // --- The orders, each stored whole or not at all. The first that fails ends it. ---
    HRESULT SavePOs(bool bySite);  // the rows of those that were saved are no longer ticked
    int32_t GetNumOfPOsSaved() const { return m_savedOrders; }
    const Util::TString& GetFailure() const { return m_failure; }  // for the user

  private:
    using Orders =
        std::map<std::pair<int32_t, size_t>, std::vector<size_t>>;  // rows, by vendor and first row

    void GenerateReportDataList(const ReportDefTag& report, const std::vector<uint32_t>& nodes);
    void FillClassField();
    Orders GetReadyToBeSaved(bool bySite) const;
    Proposal ProposalOf(const std::vector<size_t>& places) const;
    HRESULT SaveOrder(const std::vector<size_t>& rows, bool bySite);
    HRESULT SetPOData(CPurchaseOrder& order, const CName& vendor) const;
    static HRESULT AddItemTargetToPO(CPurchaseOrder& order, const TableDataTag& row);

    KxEnumerations::StandardReportType m_type{};
    bool m_showsAvailable = false;
    Rows m_rows;
    DateType32 m_date;
    int32_t m_savedOrders = 0;
    Util::TString m_failure;
};

// Entries of list 14980.
constexpr int16_t kAutoPOTexts = 14980;
enum AutoPOText : int16_t {
    kTextOrdersToCreate = 14981,
    kTextVendorAndQuantity = 14982,
    kTextNegativeQuantity = 14984,
    kTextItemsChanged = 14985,
    kTextOnHand = 14986,
    kTextAvailable = 14987,
    kTextSavingOrders = 14989,
    kTextOrderFailed = 31200,
};
Util::TString AutoPOString(AutoPOText text);
