#pragma once
// One of the two lists of the Reconcile window: the lines on one side of the account that are not cleared. A
// tick is stored with its line at once, and holds the lock of its transaction.

#include <functional>

#include "host/screen/screenengine/transactionlist.h"
#include "src/banking/recondata.h"

class ReconList {
  public:
    // `changed` hears of new totals; true: a line has come or gone.
    ReconList(const ReconDataTag& data, bool isPayments, std::function<void(bool)> changed);
    ReconList(const ReconList&) = delete;
    ~ReconList() { Destroy(); }

    void Create(FormObjTag* object);  // with the columns of the preferences, and empty
    void Destroy() { FOTxlDestroy(std::exchange(m_list, nullptr)); }
    // Up to that day, if it is one. False: somebody has a ticked transaction in use, and `refusal` says who.
    struct Refused {
        LockReturnInfoType why;
        TViewType view = TVIEW_ANY;
        uint32_t master = 0;
    };
    bool Fill(DateType32 lastDay, Refused& refused);
    void SortBy(FOTxDictFieldType column);  // the other way round when it is so already; for the next filling
    bool IsSortedByTick() const { return m_sortColumn == kTxlTick; }
    void ReconSaveSortPrefs(bool isReset) const;

    FOTxlTag* Get() const { return m_list; }
    int32_t GetCount() const { return m_count; }  // of the ticked lines
    const BalType& GetTotal() const { return m_total; }
    void GetPendingTargetIdList(std::set<uint32_t>& lines) const;

    // All that `wanted` picks, in one write. Those that cannot be locked stay as they are, and so do
    // those that are left when the user cancels, which answers false.
    bool MarkAll(bool on, const std::function<bool(const TargType&)>& wanted, TransLockErrorFlags& refusals);
    void OpenChosen() const;

    int32_t chosenRow = -1;

  private:
    static int64_t ReconTxListProc(FOTxlTag* list, TxListTag*, TxListProcMsgTag message, int64_t a, int64_t);
    static int64_t ReconTxListClientProc(FOTxlTag* list, int16_t message, int32_t row);
    void ReconAddToTotals(const TargType* line, int32_t times);
    void Follow(const TxUpdateTag& update);

    const ReconDataTag& m_data;
    const bool m_isPayments;
    const std::function<void(bool)> m_changed;
    FOTxlTag* m_list = nullptr;
    FOTxDictFieldType m_sortColumn;
    bool m_isDescending, m_isMarkingAll = false;
    int32_t m_count = 0;
    BalType m_total = BalType_ZERO_DOLLAR;
};
