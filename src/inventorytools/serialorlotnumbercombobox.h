#pragma once
// What drops from a cell for serial or lot numbers: the numbers that the company knows for the item, site and
// bin of the line, and above them commands that enter many at once. A form fills it whenever a row is
// entered. A chosen serial number is added to those in the cell, a lot takes their place.

#include <map>
#include <vector>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/screenengine/combobox.h"

class CItemTarget;
class CTransaction;

class SerialOrLotNumberComboBox : public ComboBox {
  public:
    enum EComboBoxType : int32_t {
        eForPurchase = 0,    // they come in
        eForSale = 1,        // they go out
        eForAdjustment = 2,  // they are taken away by a count
        eForRecall = 3,      // they come back
        eForReport = 4,
    };
    explicit SerialOrLotNumberComboBox(EComboBoxType kind) : ComboBox(0), m_kind(kind) {}
    ~SerialOrLotNumberComboBox() override;

    void SetComboBoxType(EComboBoxType kind, FormObjTag* cell);
    void PopulateDropdown(CItemTarget* line);  // which is about to be edited
    // For a row that is no line of its transaction yet; `bin` is the row's.
    void PopulateDropdown(const Util::TString& text, const CItem& item, CTransaction* transaction,
                          uint64_t wanted, const CSite* bin);
    void PopulateDropdownForPurchase(CTransaction* transaction);
    void PopulateDropdownForReport(const CItem& item);
    void CopyTextToFormObj(FormObjTag* cell);

    // What the quick view answered last, and what it keeps from one time to the next.
    Util::TString GetComboString() const { return m_confirmedText; }
    std::map<Util::TString, bool>& GetExpDateMarks() { return m_dateMarks; }
    bool AreDatesEntered() const { return m_areDatesEntered; }

    bool OnSelListElementChosen(int32_t index, FormObjTag* cell) override;
    void OnGetNthItemDisplayText(int32_t index, Util::TString& text) override;
    Util::TString OnHandleText(Util::TString text, int32_t flag) override;
    bool OnWantsButton() override { return IsButtonEnabled() && GetItemCount() > 0; }
    bool IsButtonEnabled() override;

  private:
    enum RowId : int32_t {
        kAddMultiple,
        kAutoFill,
        kQuickView,
        kLotHeader,
        kSerialHeader,
        kSeparator,
        kFirstNumber
    };
    void HoldLine(CItemTarget* line);
    bool FindPlace(const CSite* bin);
    std::vector<SNForSale> GetSNList() const;  // on hand there, what expires first on top
    std::vector<SNForSale> GetSNListForRecall() const;
    std::vector<SNForSale> GetLotListForAdjustment() const;
    void ListSerialNumbers();
    void ListLots();
    void AddRows(std::initializer_list<RowId> rows);
    void AddNumber(const SNForSale& number);
    bool HasDates() const;

    void AddMultiple();
    void PutPlace(const CSite& site, const CSite& bin);
    void PutBin(const CSite& bin);
    void AutoFill();
    void ShowQuickView();
    bool RecordsDates() const;
    int64_t CountOffered(const Util::TString& number) const;
    void DropTyped(const Util::TString& number);
    bool TakeNumber(const Util::TString& number);

    EComboBoxType m_kind;
    Util::TString m_text, m_confirmedText;
    std::map<Util::TString, bool> m_dateMarks;
    bool m_areDatesEntered = false;

    CTransaction* m_transaction = nullptr;
    CItemTarget* m_line = nullptr;  // holds a reference
    CItem m_item;
    CSite m_site, m_bin;
    uint64_t m_wanted = 0;
    std::vector<SNForSale> m_numbers;  // of the rows from kFirstNumber on
};
