#pragma once
// The windows in which the user ticks what is to be printed. All is ticked at first, except what somebody
// else is changing; what is ticked stays locked for as long as the selection lives. A kind derives its own
// and says which transactions are listed.

#include "host/books/catalogmodel/accnt.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/transactionlist.h"

class DocumentSelection : public CFormIF {
  public:
    ~DocumentSelection() override { FOTxlDestroy(m_list); }

    bool Run();                               // true: OK, with something ticked; else the user knows
    std::vector<uint32_t> GetTicked() const;  // the transactions, from the top
    const CAccnt& GetAccount() const { return m_account; }

  protected:
    enum Object : int16_t {
        kAccount = 4501,
        kList = 4503,
        kSelectAll = 4504,
        kSelectNone = 4505,
        kCount = 4513
    };

    enum ColumnTitle : int16_t {
        kNumberTitle = 1,
        kCustomer = 2,
        kVendor = 3,
        kCheckNumber = 4,
        kEmployee = 5,
        kPayee = 6
    };

    DocumentSelection(int16_t layout, TViewType view, const CAccnt& account)
        : m_view(view), m_account(account), m_layout(layout) {}

    virtual std::vector<FieldEntry> Fields() = 0;  // those above the list
    virtual std::vector<FOTxListColumn> Columns() const = 0;
    virtual void Narrow(TCritType& criteria) = 0;
    virtual bool Accept() { return true; }             // at OK; false: the user was told why not
    virtual bool LocksTicked() const { return true; }  // false: printing changes nothing in them
    static void TellNothingIsTicked();
    void Fill();
    void TitleColumn(FOTxDictFieldType column, ColumnTitle title);

    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t id) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;

    TViewType m_view;
    CAccnt m_account;
    FOTxlTag* m_list = nullptr;
    Util::TString m_holder;  // who else is working with what waits

  private:
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                    int64_t d2) override;
    void TickAll(bool tell);
    void TickNone();
    void ShowNumOfChkTobePrinted();
    bool IsAtBank() const { return m_view == TVIEW_CHECK || m_view == TVIEW_PAYCHECK; }

    const int16_t m_layout;
    int32_t m_row = -1;
};
