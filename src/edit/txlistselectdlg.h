#pragma once
// Lets the user pick one or several open transactions of a customer or vendor: orders to turn into an
// invoice, estimates, card authorisations. A derived class says which transactions the list shows, in which
// columns, and which feature is locked for the name meanwhile.

#include <optional>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/locks.h"
#include "host/screen/screenengine/transactionlist.h"

enum EAllowMultipleSelectionType : int32_t { kPickOne = 0, kPickSeveral = 1 };

class TxListSelectDlg {
  public:
    TxListSelectDlg(HINSTANCE module, int16_t form, int16_t list, EAllowMultipleSelectionType kind,
                    const CName& name);
    TxListSelectDlg(const TxListSelectDlg& other);  // begins without a list
    TxListSelectDlg& operator=(const TxListSelectDlg&) = delete;
    virtual ~TxListSelectDlg();

    // Runs the dialog; answers the id of the button that closed it, Cancel for every other end.
    int16_t Execute();

    // Numbers of the picked transactions; 0: no more.
    virtual uint32_t GetFirstSelectedTxn();
    virtual uint32_t GetNextSelectedTxn();
    int16_t GetSelectedCount() const;

    const CName& GetName() const { return m_name; }
    bool HasAnyTxn(const CName& name);
    bool ValidateNameChange(const CName& name);  // false: another user works with that name's transactions

  protected:
    TxListSelectDlg() = default;

    virtual FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t /*field*/) {
        return kNoStaticText;
    }
    virtual uint32_t GetFOListStyleForForm() = 0;  // of the list object
    virtual uint32_t GetFOListStyleForList() = 0;  // options of the transaction list
    virtual void GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) = 0;
    virtual void InitCrit(TCritType& criteria) = 0;
    virtual int16_t GetFeatureLockId() = 0;
    virtual int16_t FormWinCreate();
    virtual bool InitFoList(FormWinTag* window);
    virtual bool OnGetHapId(Util::TString& /*topic*/) { return false; }
    virtual bool OnValidateField(int16_t /*field*/, FormObjTag*, const void* /*value*/, bool /*showMessages*/,
                                 bool /*byUser*/) {
        return false;
    }
    virtual void OnDataChanged(int16_t /*field*/) {}
    virtual void OnFoListItemToggle(int32_t /*row*/) {}
    virtual void OnFirstTimeSetup() {}
    virtual bool MayChooseNone() { return false; }  // for an earlier choice is taken back

    bool AcquireFeatureLock(const CName& name, bool show);
    std::unique_ptr<TCritType> CreateCrit(const CName& name);
    void RefreshList(FormEventType event, bool redraw);
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t field,
                            int64_t d1, int64_t d2);
    static int64_t TxListProc(FOTxlTag* list, TxListTag* lines, TxListProcMsgTag message, int64_t a,
                              int64_t b);

    HINSTANCE m_module = nullptr;
    FormWinTag* m_window = nullptr;
    int16_t m_form = 0, m_listObject = 0;
    CName m_name;
    CFeatureLock m_lock;
    int32_t m_lockedName = 0;  // for which it is held: a new name is locked before the dialog takes it over
    FOTxlTag* m_list = nullptr;
    int32_t m_selectedRow = 0;
    EAllowMultipleSelectionType m_kind = kPickOne;

  private:
    uint32_t TransactionIn(int32_t row) const;
    std::vector<uint32_t> PickedTransactions() const;
    bool IsAnyChosen();
    int64_t TellList(FormEventType event, FormObjTag* object, int64_t d1, int64_t d2);
    int64_t Serve(FormEventType event, FormObjTag* object, int16_t field, int64_t d1, int64_t d2);

    std::optional<std::vector<uint32_t>> m_picked;  // since GetFirstSelectedTxn
    size_t m_nextPicked = 0;
};
