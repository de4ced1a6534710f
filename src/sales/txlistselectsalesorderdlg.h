/*
 * The dialog builds on TxListSelectDlg, which calls the overrides below to learn its columns,
 * criteria and styles; m_kind, one or several, decides about the tick column and the form's list
 * style.
 */
#pragma once
// Lets the user pick among the open sales orders of a customer or job.

#include "src/edit/txlistselectdlg.h"

class TxListSelectSalesOrderDlg : public TxListSelectDlg {
  public:
    TxListSelectSalesOrderDlg(EAllowMultipleSelectionType kind, const CName& name);
    static bool HasAnySalesOrders(const CName& name);

  protected:
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t field) override;
    uint32_t GetFOListStyleForForm() override { return m_kind == kPickSeveral ? 0xA05900 : 0xA45900; }
    uint32_t GetFOListStyleForList() override { return kTxlAlways | kTxlLocksTicked; }
    void GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) override;
    void InitCrit(TCritType& criteria) override;
    int16_t GetFeatureLockId() override { return 23; }
    int16_t FormWinCreate() override;
    bool InitFoList(FormWinTag* window) override;
    bool OnValidateField(int16_t field, FormObjTag* object, const void* value, bool, bool) override;
    void OnDataChanged(int16_t field) override;
    void OnFoListItemToggle(int32_t row) override;
    void OnFirstTimeSetup() override;

  private:
    void SetSelectAll(bool isTicked);
    void ShowWhetherAllAreTicked();

    // Bound to the box by its address, so it is a byte and not a bool; ShowWhetherAllAreTicked
    // rewrites it from the rows.
    uint8_t m_selectsAll = 0;
};
