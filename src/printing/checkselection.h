#pragma once
// Before checks are printed: which of those that wait, and the number of the first blank one.

#include <set>

#include "host/books/commonkit/locks.h"
#include "src/printing/documentselection.h"

constexpr int64_t kHighestCheckNumber = 99'999'999'999;
constexpr int64_t CheckNumberAfter(int64_t number) {
    return number % kHighestCheckNumber + 1;
}

// Holds the account for printing from when it is chosen.
class CheckSelection : public DocumentSelection {
  public:
    CheckSelection(TViewType view, const CAccnt& account);
    int64_t GetFirstNumber() const { return std::atoll(m_firstNumber); }
    bool MayUseTwice(int64_t number) const {
        return m_numbersUsedTwice.contains(number);
    }                                                             // the user said so
    const char* GetStubMessage() const { return m_stubMessage; }  // for all paychecks

  private:
    enum Shown : uint8_t { kBoth = 1, kChecks = 2, kDirectDeposits = 3 };

    void TakeAccount(bool tell);
    std::vector<FieldEntry> Fields() override;
    std::vector<FOTxListColumn> Columns() const override {
        return {kTxlTick, kTxlDate, kTxlName, kTxlAmount};
    }
    void Narrow(TCritType& criteria) override;
    bool Accept() override;
    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t id) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) override;

    CFeatureLock m_printing;
    char m_firstNumber[21] = "";
    std::set<int64_t> m_numbersUsedTwice;
    char m_stubMessage[256] = "";
    int32_t m_shown = kBoth;
};

// Of a single one; 0: the user has cancelled.
int64_t AskForCheckNumber(const CAccnt& account, TViewType view, uint32_t check);

// Of digits alone, and at least 1; else the user is told.
bool IsCheckNumber(const char* text);
