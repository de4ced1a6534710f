#pragma once
// What the user may do. Everybody is an administrator here, so the program withholds no right; the closing
// date is real: who changes a transaction of the closed period is asked for its password, or without one
// whether he means to.

#include <cstdint>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class CAbstractEdListElement;
class CAccnt;

enum UserAction : int16_t {
    kActionUse = 0,
    kActionCreate = 1,
    kActionOpen = 2,
    kActionPrint = 3,   // or send
    kActionReport = 4,  // or add to a list
    kActionChange = 5,
    kActionExport = 8,
    kActionDelete = 9,
};

enum ProgramFeature : int16_t {
    kInvoices = 1,
    kSalesReceipts = 2,
    kEstimates = 3,
    kCreditMemos = 4,
    kFinanceCharges = 5,
    kReceivedPayments = 6,
    kStatements = 7,
    kChecks = 16,
    kCardCharges = 17,
    kDeposits = 18,
    kJournal = 19,
    kBills = 20,
    kBillPayments = 21,
    kSalesTaxPayments = 22,
    kTransfers = 23,
    kPurchaseOrders = 24,
    kReconciliation = 25,
    kInventoryAdjustments = 28,
    kItemReceipts = 29,
    kBillsForItems = 30,
    kElectronicPayments = 33,
    kPaychecks = 34,
    kLiabilityChecks = 35,
    kLiabilityAdjustments = 36,
    kBeginningBalances = 37,
    kCompanyPreferences = 59,
    kItemPrices = 63,
    kSalesOrders = 78,
    kAssemblyBuilds = 80,
    kStatementCharges = 129,
    kChartOfAccounts = 145,
    kCardRefunds = 173,
    kCardCharging = 174,
    kInventoryTransfers = 177,
};

// While it lives the user lacks a right; the tests of what windows do then make one.
class WithheldRight {
  public:
    enum Subject { kFeature, kList, kAccountType, kReport, kBalances, kPayroll };
    static constexpr int32_t kAny = -1;

    WithheldRight(Subject subject, int32_t number = kAny, int32_t action = kAny);
    WithheldRight(ProgramFeature feature, int32_t action = kAny) : WithheldRight(kFeature, feature, action) {}
    WithheldRight(const WithheldRight&) = delete;
    ~WithheldRight();

    static bool IsGranted(Subject subject, int32_t number, int32_t action, bool tellUser);

  private:
    const Subject m_subject;
    const int32_t m_number, m_action;
};

// With tellUser a refusal is shown here, not by the caller.
bool FeaturePermissionAvailable(int16_t feature, int16_t action, bool tellUser);
// What may be done with a record of a list, by the number of the list (recordelements/edlist.h).
bool ListPermissionAvailable(int16_t list, int16_t view, int16_t action, const CAbstractEdListElement& record,
                             int32_t tellUser, int32_t zero);
bool PasswordShowBalances(const CAccnt& account);
bool PasswordShowPayrollTrans(TViewType view);
bool AccountPermissionAvailable(int16_t accountType, const CAccnt& account, int16_t action, bool tellUser);
bool ReportsPermissionAvailable(int32_t report, int16_t action, bool tellUser);

// 0 or more: go on; negative: refused, and told. Loaded and edited are the transaction's date as it was and
// as it will be; an empty one does not count. Orders are free of the closing date.
constexpr HRESULT kErrClosedPeriod = HRESULT(0x80041F01);
HRESULT PasswordAvailable(int16_t feature, int16_t action, uint32_t masterRecNum, DateType32 loaded,
                          DateType32 edited, bool tellUser = true, void* none = nullptr, int32_t zero = 0,
                          int32_t one = 1, bool isOrder = false);
HRESULT PasswordDateTransAvailable(uint32_t masterRecNum, DateType32 loaded, DateType32 edited,
                                   bool tellUser = true, bool isOrder = false);
bool TxnAffectClosedPeriod(bool one, DateType32 loaded, DateType32 edited);  // asks nothing

// The period up to that day is closed from now on; the null date opens it again.
void SetClosingDate(DateType32 date, const char* password);

// Between them no password is asked; they may stand inside each other.
void PasswordDisable();
void PasswordEnable();

// One action may change the closed period in several places. As long as this lives, who was let into it is
// not asked again. Where one stands inside another, that holds until the outer one ends.
class ClosedPeriodVisit {
  public:
    explicit ClosedPeriodVisit(bool isLetIn = false);  // true: he was asked before it began
    ClosedPeriodVisit(const ClosedPeriodVisit&) = delete;
    ~ClosedPeriodVisit();
};
