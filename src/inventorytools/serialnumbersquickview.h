#pragma once
// Lets a user enter the serial numbers of a line as a table, each with its expiry date. The window is not
// built yet: it answers at once as if it had been cancelled.

#include <map>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"

enum IsTableEditable : int32_t { kReadOnlyTable = 0, kEditableTable = 1 };

class SerialNumbersQuickViewDlg {
  public:
    static constexpr int16_t kAccepted = 51, kCancelled = 52;  // its buttons

    SerialNumbersQuickViewDlg(const Util::TString& /*site*/, const Util::TString& /*item*/,
                              const Util::TString& numbers, IsTableEditable, int /*itemRecNum*/,
                              std::map<Util::TString, DateType32>& dates,
                              std::map<Util::TString, bool>& /*marks*/, bool* /*areDatesEntered*/)
        : m_numbers(numbers), m_dates(dates) {}
    int16_t DoModal() { return kCancelled; }
    Util::TString BuildString() const { return m_numbers; }  // the numbers as the line keeps them
    std::map<Util::TString, DateType32> GetSNExpDateMap() const { return m_dates; }

  private:
    Util::TString m_numbers;
    std::map<Util::TString, DateType32>& m_dates;
};
