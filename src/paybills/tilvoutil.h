#pragma once
// The bill-pay partner, who pays bills for the company: whether he is offered, who may use him, which bills
// he holds or has paid, and the connection to him. He is off unless his switches are on (group TILVOBILLPAY).

#include <cstdint>
#include <list>
#include <string>
#include <vector>

#include "host/ground/baseruntime/registries.h"

class CTransaction;
struct LockReturnInfoType;

enum TILVOACCESSPOINT : int32_t { kTilvoPayBills = 0, kTilvoBillSync = 2, kTilvoVendorBillPay = 3 };
enum TILVOSUBFEATURE : int32_t {
    kTilvoMultiUserLock = 0,
    kTilvoPendingSyncStatus = 1,
    kTilvoPermissions = 2
};

constexpr int16_t kTilvoBillLock = 54;  // feature, by the bill's record number

// Says whether this installation takes part in an experiment. None is registered here.
struct IConditionEvaluator : Util::ISystemObject {
    virtual bool Evaluate(const char* condition) = 0;
};

class CTilvoUtil {
  public:
    // --- Is he offered? ---
    static bool IsFeatureEnabled();
    static bool IsFeatureEnabledInAMBREL();  // this installation is let in
    static bool IsAccessPointEnabled(TILVOACCESSPOINT point);
    static bool IsSubFeatureEnabled(TILVOSUBFEATURE feature);
    static bool IsCustomDeleteMessageEnabled();
    static bool IsTrackingEnabled();
    static bool CanOverridePaymentTypeToTilvoForFirstTime();  // true once for each user

    static bool UserHasPermissions();  // a refusal is told, unless he is off

    // --- Bills and payments ---
    static bool IsBillLockedByTilvo(uint32_t recNum, LockReturnInfoType* info);
    static bool TellsOfLockedBill(uint32_t recNum);  // true: another user is handing it to him
    static bool IsBillPaidByTilvo(CTransaction* payment);

    // --- His plug-in ---
    struct Selected {
        uint32_t recNum;
        int32_t created;
        const char* type;
    };
    // Inside a connection of its own. Negative: he has not taken the request.
    static int32_t LaunchPlugin(const char* workflow, const std::vector<Selected>& selected = {},
                                const char* entry = nullptr);
    // Of his last run. Transactions and the account go by their record numbers, in hexadecimal.
    struct PaymentSummary {
        std::list<std::string> successBills, failedBills;
        std::string account;
        std::list<std::string> billPaymentIDs, billPaymentTypes;
    };
    static PaymentSummary GetPaymentSummary();

    static void OpenSDKConnection();
    static void CloseSDKConnection();
};
