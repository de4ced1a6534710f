#pragma once
// The serial numbers of one line as a table, a number a row, where they can be typed, scanned and pasted;
// with their expiry dates where the caller keeps such. The window: serialnumbersquickview.cpp; how numbers
// and dates get into it: serialnumbersentry.cpp.

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/datetype.h"
#include "host/screen/screenengine/smallwindow.h"

enum IsTableEditable : int32_t { kReadOnlyTable = 0, kEditableTable = 1 };

struct AddQuickViewSerialTableData {
    Util::TString number;
    DateType32 expiry;
};

class SerialNumbersQuickViewDlg : SmallWindow<SerialNumbersQuickViewDlg> {
    friend class SmallWindow<SerialNumbersQuickViewDlg>;

  public:
    static constexpr int16_t kAccepted = kObjOk, kCancelled = kObjCancel;
    using Dates = std::map<Util::TString, DateType32>;
    using Marks = std::map<Util::TString, bool>;  // false: the user knows that the number has no date

    SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                              const Util::TString& numbers, IsTableEditable editable);
    // `areDatesEntered` is set when a number without a date gets one.
    SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                              const Util::TString& numbers, IsTableEditable editable, int32_t itemRecNum,
                              Dates& dates, Marks& marks, bool* areDatesEntered);
    int16_t DoModal();

    Util::TString BuildString() const;  // the numbers as the line keeps them
    Dates GetSNExpDateMap() const;

  private:
    using Row = AddQuickViewSerialTableData;
    static constexpr int16_t kTable = 106, kNumberColumn = 101, kExpiryColumn = 112;

    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    void OnCreate();
    void OnHeaderClick();
    bool MayAccept();
    bool ValidateForm();
    bool CheckExpDates(const std::vector<Row>& rows);
    bool CheckExpDate(const Row& row);
    bool IsExpDirty(const Util::TString& number);
    bool IsDated() const { return m_dates != nullptr; }
    Row RowOf(const Util::TString& number);
    std::vector<Util::TString> GetNumbers() const;
    void ShowRows();
    void ShowCount();
    TevraTableTag* Table() const { return FormWinGetObjRefHandle(m_window, kTable); }

    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    void EnableExpiry(size_t row);

    static char FindSeparator(Util::TString number);  // 0: none
    static bool ValidateSerialNumber(const Util::TString& number, bool tells);
    bool MayEnterNumber(size_t row, const Util::TString& number, bool tells) const;
    bool UpdateExpDate(const Row& row, DateType32 date);
    void OnTableDataChanged(size_t row, int16_t column);
    void RefreshExpDateColumn(const Util::TString& number, DateType32 date);
    void OnBarcodeReceived(const char* text);
    bool OnTableFieldOverridePaste(size_t row);
    void SettleConflicts(const std::vector<Row>& pasted);

    Util::TString m_siteName, m_itemName, m_text, m_count;
    bool m_isEditable;
    CItem m_item;
    Dates* m_dates = nullptr;
    Marks* m_marks = nullptr;
    bool* m_areDatesEntered = nullptr;
    std::vector<Row> m_rows;
    FormWinTag* m_window = nullptr;
};
