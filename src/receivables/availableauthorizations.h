#pragma once
// A customer's cards that were authorised and not yet charged, to pick the one that is to be captured.

#include "src/edit/txlistselectdlg.h"

class AvailableAuthorizationsDialog : public TxListSelectDlg {
  public:
    explicit AvailableAuthorizationsDialog(const CName& customer = CName());
    static bool CustomerHasOpenAuthorizations(const CName& customer);

  protected:
    uint32_t GetFOListStyleForForm() override { return 0x41900; }
    uint32_t GetFOListStyleForList() override { return 36; }
    void GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) override;
    void InitCrit(TCritType& criteria) override;
    int16_t GetFeatureLockId() override { return 33; }
    int16_t FormWinCreate() override;
    bool OnValidateField(int16_t field, FormObjTag* object, const void* value, bool, bool) override;
    void OnDataChanged(int16_t field) override;
};
