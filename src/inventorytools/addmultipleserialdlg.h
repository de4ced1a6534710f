#pragma once
// Searches the serial numbers of an item that are on hand, and lets the user tick those that a line is to
// take. They have to lie in one bin, and to fit behind what the line has already.

#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

// At the site and in the bin, as far as the company has such and they are given.
std::vector<SNForSale> FindNumbersOnHand(const CItem& item, const CSite& site, const CSite& bin,
                                         const char* pattern);

struct AddMultipleSerialTableData {
    uint8_t isUsed = 0;
    Util::TString number;
    CSite bin;
    DateType32 expiry;
};

class AddMultipleSerialDlg : SmallWindow<AddMultipleSerialDlg> {
    friend class SmallWindow<AddMultipleSerialDlg>;

  public:
    explicit AddMultipleSerialDlg(size_t currentLength) : m_currentLength(currentLength) {}
    int16_t DoModal(int32_t item, int32_t site, int32_t bin);  // the button

    Util::TString BuildString() const;
    // Where the ticked numbers lie.
    CSite GetSite() const { return m_place.HasAParent() ? m_place.GetParent() : m_place; }
    CSite GetBin() const;

  private:
    using Row = AddMultipleSerialTableData;
    enum MatchMode : int32_t { kStartWith = 0, kEndWith = 1, kContain = 2 };

    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    void OnCreate();
    bool OnObjClick(int16_t objId);
    void EnableSearch(bool hasText);
    void Search();
    void Sort();
    void TickAll(bool isTicked);
    bool MayTake(const std::vector<const Row*>& rows) const;
    static bool ValidateSameRSB(const std::vector<const Row*>& rows);
    bool ValidateStringLength(const std::vector<const Row*>& rows) const;
    std::vector<const Row*> GetTicked() const;
    void ShowRows();
    void EnableButtons();

    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_rows.size(); }
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    size_t m_currentLength;
    CItem m_item;
    CSite m_place;  // that is searched: a site or a bin
    int32_t m_matchMode = kContain;
    Util::TString m_searched;
    std::vector<Row> m_rows;
    FormWinTag* m_window = nullptr;
};
