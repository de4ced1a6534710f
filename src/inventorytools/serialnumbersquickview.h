#pragma once
// The serial numbers of one line as a table, a number a row, where they can be typed, scanned and pasted;
// with their expiry dates where the caller keeps such. Or, only to look at, what is on hand of an item and
// where. The window: serialnumbersquickview.cpp; how numbers and dates get into it: serialnumbersentry.cpp.

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/datetype.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

class MenuInfo;

enum IsTableEditable : int32_t { kReadOnlyTable = 0, kEditableTable = 1 };

struct AddQuickViewSerialTableData {
    Util::TString number;
    DateType32 expiry;
    Util::TString site{}, bin{};  // of what is on hand, like the quantity
    BalType quantity = refBalEmptyQty();
};

class SerialNumbersQuickViewDlg : SmallWindow<SerialNumbersQuickViewDlg> {
    friend class SmallWindow<SerialNumbersQuickViewDlg>;

  public:
    static constexpr int16_t kAccepted = kObjOk, kCancelled = kObjCancel;
    enum ColumnFormat : int32_t { eTwoColumns, eFiveColumns };  // five: with site, bin and quantity
    using Dates = std::map<Util::TString, DateType32>;
    using Marks = std::map<Util::TString, bool>;  // false: the user knows that the number has no date

    SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                              const Util::TString& numbers, IsTableEditable editable);
    // `areDatesEntered` is set when a number without a date gets one.
    SerialNumbersQuickViewDlg(const Util::TString& site, const Util::TString& item,
                              const Util::TString& numbers, IsTableEditable editable, int32_t itemRecNum,
                              Dates& dates, Marks& marks, bool* areDatesEntered);
    void SetColumnFormat(ColumnFormat format) { m_format = format; }
    // The numbers that are on hand, in place of those that were given; site 0: at all sites.
    void PleasePopulateTableFromDatabase(bool fromDatabase, int32_t item, int32_t site);
    int16_t DoModal();

    Util::TString BuildString() const;  // the numbers as the line keeps them
    Dates GetSNExpDateMap() const;

  private:
    using Row = AddQuickViewSerialTableData;
    static constexpr int16_t kTable = 106, kNumberColumn = 101, kSiteColumn = 109, kQuantityColumn = 110,
                             kBinColumn = 111, kExpiryColumn = 112;

    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    void PopulateTable();
    void PopulateTableFromDatabase();
    void AddSNsToTable(const CSite& site);
    void OnCreate();
    void HideUnusedColumns();
    void OnKeyUp();
    MenuInfo* OnGetContextMenu(int16_t objId) const;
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
    static bool ValidateSerialNumberOptionalPopup(const Util::TString& number, bool tells);
    static bool MultiSerialNumbersStringLengthVerification(const std::vector<Util::TString>& numbers,
                                                           bool tells);
    bool MayEnterNumber(size_t row, const Util::TString& number, bool tells) const;
    bool UpdateExpDate(const Row& row, DateType32 date);
    void OnTableDataChanged(size_t row, int16_t column);
    void RefreshExpDateColumn(const Util::TString& number, DateType32 date);
    void OnBarcodeReceived(const char* text);
    bool OnTableFieldOverridePaste(size_t row);
    void SettleConflicts(const std::vector<Row>& pasted);

    Util::TString m_siteName, m_itemName, m_text, m_count;
    bool m_isEditable, m_isFromDatabase = false;
    ColumnFormat m_format = eTwoColumns;
    CSite m_site;
    CItem m_item;
    Dates* m_dates = nullptr;
    Dates m_datesBefore;  // that stay when the user cancels
    Marks* m_marks = nullptr;
    bool* m_areDatesEntered = nullptr;
    std::vector<Row> m_rows;
    FormWinTag* m_window = nullptr;
};
