#pragma once
// The first pane of the batch invoicing wizard. It collects the batch: the customers who get an invoice each,
// picked by hand or as the members of a billing group.

#include "src/billing/groupmanager.h"
#include "src/billing/namerows.h"

class BatchInvoiceCustomerPage {
  public:
    std::vector<FieldEntry> Fields();
    int64_t Answer(FormMgrTag* pane, FormEventType event, int16_t object, int64_t d1, int64_t d2);
    bool ValidatePage();

    const std::vector<CName>& GetBatch() const { return m_batch.GetNames(); }
    GroupManager& GetGroups() { return m_groups; }

  private:
    void Begin(FormMgrTag* pane);
    void Click(int16_t button);
    bool PressKey(int16_t object, int16_t key);
    void RunMenuItem(int64_t item);
    void CustomizeCustomerColumns();
    void RestoreListLayout();
    void SaveListColumnsSizes();  // their order and what is hidden too, for this user
    void ShowCustomers(std::vector<CName> names, bool areResults);
    void OnSearchFind();
    void OnSearchReset();
    void SelectAllCustomers() { m_customers.TickAll(true); }
    void ClearCustomerSelection() { m_customers.TickAll(false); }
    void AddCustomersToBatch();
    void RemoveCustomersFromBatch();
    void ShowState();
    void UpdateGroupNameFields();

    FormWinTag* m_window = nullptr;
    NameRows m_customers{NameRows::kWithTicks}, m_batch{NameRows::kWithTicks};
    GroupManager m_groups{m_batch};
    Util::TString m_searchText;
    int32_t m_searchedField = 0;
    uint8_t m_searchesResults = 0;
    std::string m_savedColumns;
    bool m_addedClasses = false;  // somebody who was added last has a class of his own
};
