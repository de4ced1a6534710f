/*
 * Defines a search for customers and open charges, and the dialog that runs it and keeps the row
 * picked. The criteria go to Query in a Wanted, and the hits stay in the fetcher as record
 * numbers, read back by row index. The dialog's list control owns the fetcher and turns each
 * request for a cell into a GetData call, so list rows and result rows must share one numbering.
 */
#pragma once
// Find a Customer/Invoice: who has paid, or which open charge, when the check only says a number or an
// amount.

#include <memory>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/tablist.h"

// A search and what it has found: customers and open charges, by name.
class ArFetcher {
  public:
    enum SearchBy : int32_t {
        kSearchByName = 0,
        kSearchByAccountNumber = 1,
        kSearchByCompany = 2,
        kSearchByDebitNumber = 3,
        kSearchByDebitAmount = 4,
        kSearchByDebitAmountRange = 5,
        kSearchByDebitDate = 6,
        kSearchByDebitDateRange = 7,
    };
    // The list control casts its column number straight to a Field, so this order is also the
    // column order: column 3 asks for kType.
    enum Field : int32_t { kName, kCompany, kAccountNumber, kType, kNumber, kDate, kAmount, kMemo };
    struct Wanted {
        int32_t searchBy = kSearchByDebitNumber;
        CAccnt account;
        Util::TString text;
        uint8_t withInactive = 0;
        BalType amount = refBalEmptyDollar(), upTo = refBalEmptyDollar();
        DateType32 date, from, until;
    };

    void Query(const Wanted& wanted);
    int32_t GetCount() const { return int32_t(m_found.size()); }
    Util::TString GetData(int32_t index, Field field) const;
    // The index is not checked and must lie between 0 and GetCount() - 1; -1 would turn into a
    // huge size_t.
    int32_t GetCustomerRecNum(int32_t index) const { return m_found[size_t(index)].customer; }
    int32_t GetArAccountRecNum(int32_t index) const;                                        // 0: a customer
    uint32_t GetDebitRecNum(int32_t index) const { return m_found[size_t(index)].master; }  // 0: a customer

  private:
    struct Found {
        int32_t customer;
        uint32_t line, master;
        std::string order;
    };
    void Add(int32_t customer, uint32_t line, uint32_t master);
    void FindCustomers(const Wanted& wanted);

    std::vector<Found> m_found;
    bool m_isMixed = false;
};

// Private inheritance hides the form interface: callers run the dialog and read the getters after
// kObjOk.
class ArFetcherDlg : private CFormIF {
  public:
    explicit ArFetcherDlg(const CAccnt& receivables);

    int16_t RunFetcherDialog(HWND owner);  // kObjOk: a row was chosen
    const CName& GetCustomer() const { return m_customer; }
    const CAccnt& GetAccount() const { return m_searched; }  // of the chosen charge, else the searched one
    uint32_t GetDebitRecNum() const { return m_debit; }

  private:
    struct ArFetcherListCtrl : CTabList {
        ArFetcher fetcher;
        Util::TString GetColText(int32_t row, int32_t column) const override {
            return fetcher.GetData(row, ArFetcher::Field(column));
        }
    };

    bool OnCreate(FormWinTag* window) override;
    // The entries are only search criteria, so the form never counts as having something to save.
    bool OnIsFormDirty() override { return false; }
    void OnDataChanged(int16_t id) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override;
    void ShowCriterion();
    void Search();
    void UseSelected();

    ArFetcher::Wanted m_wanted;
    PickListTag m_choices;
    ArFetcherListCtrl m_list;
    int32_t m_row = kNoListRow;
    CName m_customer;
    CAccnt m_searched;
    // Zero as long as no charge has been chosen.
    uint32_t m_debit = 0;
};
