#pragma once
// A question to the company file that is put together from numbered columns: are there transactions of a
// kind for which all these conditions hold, and which? A new column is a row of the table in dqewrapper.cpp.
//
//   DQEWrapper query;
//   query.SetTrans(TVIEW_BILL);
//   query.SetStatement(query.SetStatement(kDqeName, kDqeEqual, vendor), kDqeAnd,
//                      query.SetStatement(kDqeIsPaid, kDqeEqual, false));

#include <cstdint>
#include <vector>

#include "host/ground/base/status.h"

enum DQEColumn : int32_t {
    kDqeAny = 132749,
    kDqeRecNum = 67322,
    kDqeDate = 67320,
    kDqeName = 132947,
    kDqeNameType = 132026,   // kDqeVendor
    kDqeIsMatched = 131893,  // all of a receipt is billed, all of a bill has come
    kDqeIsReceived = 66357,  // nothing of an order is still to come
    kDqeIsPaid = 131866,
    kDqeIsPending = 2294561,
    kDqeIsPosted = 131913,
};
enum DQEOperator : int32_t { kDqeAnd = 2, kDqeEqual = 6, kDqeAtLeast = 10 };
constexpr uint32_t kDqeVendor = 101;

struct DQECondition {
    int32_t index = -1;
};

class DQEWrapper {
  public:
    void SetTrans(int32_t view) { m_view = view; }
    void SetSelect(int32_t column) { m_selected.push_back(column); }
    void SetExists(bool onlyWhether) { m_asksOnlyWhether = onlyWhether; }

    // The one that was made last counts.
    DQECondition SetStatement(int32_t column, int32_t op, uint32_t value);
    DQECondition SetStatement(DQECondition first, int32_t op, DQECondition second);

    Util::Status DoQuery();  // fails for a column or an operator that isn't served
    bool ResultExists() const { return !m_rows.empty(); }
    bool First(int32_t& row) const { return row = 0, ResultExists(); }
    bool Next(int32_t& row) const { return size_t(++row) < m_rows.size(); }
    uint32_t GetTransPtrType(int32_t row, int32_t column) const;  // 0: it was not selected

  private:
    struct Comparison {
        int32_t column, op;
        uint32_t value;
    };
    using AllOf = std::vector<Comparison>;

    int32_t m_view = 0;
    bool m_asksOnlyWhether = false;
    std::vector<int32_t> m_selected;
    std::vector<AllOf> m_conditions;
    std::vector<std::vector<uint32_t>> m_rows;
};
