#pragma once
// Who pays a vendor with unpaid bills is shown these, and may go on to Pay Bills, where the payment is
// connected to them.

#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

enum TabrixActionType : int32_t { kGoesOnWriting = 0, kWentToPayBills = 1 };

class CheckOpenBillsForVendorDialog : private SmallWindow<CheckOpenBillsForVendorDialog> {
  public:
    CheckOpenBillsForVendorDialog(const CName& vendor, const CAccnt& bank) : m_vendor(vendor), m_bank(bank) {}
    TabrixActionType DisplayMessage();

  private:
    friend class SmallWindow<CheckOpenBillsForVendorDialog>;
    struct Row {
        Util::TString dueDate;
        BalType amountDue = refBalEmptyDollar();
        Util::TString number, account;
    };
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t) {
        return message == kTableIsEditable;
    }

    void ReadOpenBills();
    void GoToPayBills() const;

    const CName m_vendor;
    const CAccnt m_bank;
    CAccnt m_payables;  // of the first bill
    std::vector<Row> m_rows;
    TabrixActionType m_action = kGoesOnWriting;
};
