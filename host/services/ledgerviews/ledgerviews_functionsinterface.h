#pragma once
// Account registers: all lines of one account in a window where they can be edited. The product has none.
// That of an account is a report, whose rows open their transactions; the user hears that the others aren't
// available, and their windows are null.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class CAccnt;
class CName;
class CTransaction;
class TargType;
struct FormWinTag;
struct TEditTag;

// By these layouts other code knows a register window.
constexpr int16_t kRegisterLayout = 11960, kOtherRegisterLayout = 11970;

constexpr char kLedgerViewsFactory[] = "LedgerViews_Functions::CTOR()::72c9eb03-d172-46a6-a5bf-52353cd4bdf4";

class LedgerViews_FunctionsInterface {
  public:
    virtual ~LedgerViews_FunctionsInterface() = default;

    // Opening
    virtual HWND GoToRegister(const CAccnt& account, const TargType& line, uint8_t fromForm, uint8_t one,
                              uint16_t zero, int64_t data) = 0;
    virtual int32_t GetRegisterProc(uint32_t zero, uint8_t one, uint32_t last) = 0;  // for FindRegisterWindow
    virtual HWND EditTransCustomerRegister(TViewType view, const CName& customer) = 0;
    virtual HWND EditStatementCharge(const CAccnt& account, int64_t zero, const TargType& line, int64_t data,
                                     uint32_t one) = 0;
    virtual HWND OpenStatementCharges(
        TEditTag* record) = 0;  // the record is the caller's and goes right after

    // On an open register; `data` is the owner data of its form manager
    virtual TEditTag* GetExpenseTableState(void* data, int64_t zero) = 0;
    virtual FormWinTag* GetExpenseTableOwner(void* data) = 0;
    virtual bool TakesSignOfFirstLine(void* /*data*/) {
        return false;
    }  // its account says how amounts are meant
    virtual uint8_t CheckExpenseRow(TEditTag* record, int64_t zero) = 0;  // non-zero: the row may be edited
    virtual int64_t AddExpensesRegister(FormWinTag* window) = 0;
};
