#pragma once
// The window in which one picks several items at once: it searches, tells what there is of each, and lets one
// tick those that are wanted.
//
//   CFindItemsDlg finder;
//   finder.SetDate(invoice->GetDate());
//   if (finder.DoModal(TVIEW_INVOICE) == kObjOk) use(finder.GetSelectedItemsList());

#include <set>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

class CFindItemsDlg : SmallWindow<CFindItemsDlg> {
    friend class SmallWindow<CFindItemsDlg>;

  public:
    void SetDate(DateType32 date) { m_date = date; }  // of the stock that is shown
    void SetSite(int32_t site) { m_site = site; }     // where that lies; 0: anywhere
    int16_t DoModal(TViewType view);                  // the button; the view limits the kinds of item

    std::vector<int32_t> GetSelectedItemsList() const;  // in the order of the list
    bool IsPaymentItem() const;                         // one of them is a payment
    Util::TString SearchQOHInSelectedItems() const;     // the names of those that are out of stock

  private:
    struct Row;

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    void Search();
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_found.size(); }
    Row RowAt(size_t index) const;
    void Tick(const Row& row);

    TViewType m_view = TVIEW_ANY;
    DateType32 m_date;
    int32_t m_site = 0;
    Util::TString m_searched;
    std::vector<int32_t> m_found;
    std::set<int32_t> m_ticked;  // also those that another search no longer finds
    FormWinTag* m_window = nullptr;
};
