/*
 * Decides whether the bill-pay partner is offered and to whom, tells which bills and payments are
 * his, and calls his plug-in. Remote switches, company preferences and experiments settle the
 * offer; UserHasPermissions then adds the user's rights and warns if they fall short. LaunchPlugin
 * describes the workflow and the selected transactions as JSON and runs the plug-in between
 * opening and closing the SDK connection. GetPaymentSummary fetches the outcome of a run from the
 * same library.
 */
#include "src/paybills/tilvoutil.h"

#include <algorithm>
#include <boost/property_tree/json_parser.hpp>
#include <sstream>

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/attributes.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/user.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"

// --- Is he offered? ---

namespace {

constexpr char kSwitches[] = "TILVOBILLPAY";

bool IsOn(const char* key) {
    return KillSwitchHelper::IsFeatureEnabled(kSwitches, key);
}

}  // namespace

// He knows one currency, and no made-up companies.
bool CTilvoUtil::IsFeatureEnabled() {
    // Without preferences the feature counts as off, which also spares WarningAboutUser a null
    // handle, since UserHasPermissions asks here first.
    const PrefsTag* prefs = PrefGetPrefHandle();
    return IsOn("ENABLED") && IsFeatureEnabledInAMBREL() && prefs && !prefs->GetUseMultiCurrency() &&
           !prefs->GetCurrentFileIsSample();
}

// New installations are let in by experiments, and all when those have ended.
bool CTilvoUtil::IsFeatureEnabledInAMBREL() {
    Util::TString haveEnded, experiments;
    FileSystem::SORVEL::GetValue2(kSwitches, "AMBRELDISABLED", haveEnded);
    if (haveEnded.Compare("true", Util::kExactCase) == Util::kEqual) return true;
    FileSystem::SORVEL::GetValue2(kSwitches, "AMBRELEXPERIMENTIDS", experiments);
    auto* evaluator = dynamic_cast<IConditionEvaluator*>(
        Util::SystemObjectRegistrar::instance().GetObject("AppFW::IConditionEvaluator"));
    std::istringstream numbers(experiments.c_str());
    char comma = ',';
    // Reads a list such as "12,57": it asks for experiment 12, then for 57, and the first that
    // holds lets the installation in. An empty list, a missing evaluator or another separator ends
    // the loop.
    for (int32_t number = 0; evaluator && comma == ',' && numbers >> number; numbers >> comma) {
        if (evaluator->Evaluate(("experiment " + std::to_string(number) + " = true").c_str())) return true;
    }
    KX_LOG(1, 5)("TilvoBillPay Experimentation is disabled for this install");
    return false;
}

// Bill sync and vendor bill pay need their own switch besides the general one; the other points
// need only the general one.
bool CTilvoUtil::IsAccessPointEnabled(TILVOACCESSPOINT point) {
    return IsFeatureEnabled() && (point != kTilvoBillSync || IsOn("BILLSYNCENABLED")) &&
           (point != kTilvoVendorBillPay || IsOn("VENDORBILLPAYENABLED"));
}
bool CTilvoUtil::IsSubFeatureEnabled(TILVOSUBFEATURE feature) {
    // The keys are picked by the enum's value, so their order must match TILVOSUBFEATURE. A value
    // outside the table counts as off.
    constexpr const char* kKeys[] = {"MULTIUSERLOCKENABLED", "PENDINGSYNCSTATUS", "PERMISSIONS"};
    return size_t(feature) < std::size(kKeys) && IsOn(kKeys[feature]) && IsFeatureEnabled();
}
// Unlike its neighbours, this asks only its own switch, so it can be on while the feature itself
// is off.
bool CTilvoUtil::IsCustomDeleteMessageEnabled() {
    return IsOn("CUSTOMDELETEMESSAGE");
}
bool CTilvoUtil::IsTrackingEnabled() {
    return IsFeatureEnabled() && IsOn("TRACKINGENABLED");
}

bool CTilvoUtil::CanOverridePaymentTypeToTilvoForFirstTime() {
    constexpr char kWasShown[] = "TilvoPaymentTypeOverrideForFirstTime";
    Util::TString wasShown;
    DBPreferences::GetUserDBPreference(kWasShown, wasShown);
    // Asking uses up the chance: the first call stores the mark and returns true, later ones
    // return false. If the mark can't be stored the answer is false, and the next call tries
    // again.
    return !(wasShown == "TRUE") && DBPreferences::SetUserDBPreference(kWasShown, "TRUE").Succeeded();
}

// --- Who may use him? ---

namespace {

// Every feature in a group is wanted with every action in it, so a right needed for one feature
// alone takes a group of its own, as the export of 164 does.
struct Permissions {
    std::vector<int16_t> features, actions;
};

// All that he may do in the user's name.
std::vector<Permissions> GetAccountsPayablePermissionsList() {
    return {
        {{kChartOfAccounts, 148, 149, 150, 152, 154, 161, 162, 165, 181}, {kActionOpen}},
        {{12}, {kActionOpen, kActionPrint}},
        {{kCardCharges, kItemReceipts, 72, 116}, {kActionOpen, kActionCreate, kActionChange, kActionDelete}},
        {{kBills, kBillPayments, kSalesTaxPayments, 125, 153, 155, 157, 158, 159, 163, 164},
         {kActionOpen, kActionCreate, kActionChange, kActionDelete, kActionPrint}},
        {{164}, {kActionExport}},
    };
}

// Stops at the first right that is missing, so the log names just that one.
bool CheckPermissions(const Permissions& wanted) {
    for (int16_t feature : wanted.features) {
        for (int16_t action : wanted.actions) {
            if (FeaturePermissionAvailable(feature, action, false)) continue;
            KX_LOG(4, 5)
            ("Tilvo: User is not having permissions for Feature : %d, Action : %d", feature, action);
            return false;
        }
    }
    return true;
}

// 0: there is none.
int32_t WarningAboutUser() {
    constexpr int32_t kNotInAccountantsCopy = 2980, kNoChartOfAccounts = 2981, kNoPayables = 2982;
    // Comes first because an accountant's copy rules out even the administrator. Administrators
    // and accountants then skip the detailed rights, while for others a switched-off PERMISSIONS
    // key has the same result as a missing right.
    if (PrefGetPrefHandle()->GetIsAccntntCopy()) return kNotInAccountantsCopy;
    if (CurrentUserIsAdminUser() || GetCurrentUser()->IsAccountant()) return 0;
    if (!IsOn("PERMISSIONS") || !std::ranges::all_of(GetAccountsPayablePermissionsList(), &CheckPermissions))
        return kNoPayables;
    // The list above asks only for opening the chart of accounts; here the user must also be able
    // to create, change and delete, and gets a warning of its own if not.
    const Permissions chart{{kChartOfAccounts}, {kActionOpen, kActionCreate, kActionChange, kActionDelete}};
    return CheckPermissions(chart) ? 0 : kNoChartOfAccounts;
}

}  // namespace

bool CTilvoUtil::UserHasPermissions() {
    if (!IsFeatureEnabled()) return false;
    const int32_t warning = WarningAboutUser();
    if (warning) KXWarnMsgO(0, KX_HERE, warning);
    return !warning;
}

// --- Bills and payments ---

bool CTilvoUtil::IsBillLockedByTilvo(uint32_t recNum, LockReturnInfoType* info) {
    // Finds out by trying to take the lock: failure means that it is held, and info can then
    // describe the holder. The temporary lock object lasts only for this expression. Record number
    // 0 counts as not locked.
    return recNum && !CFeatureLock().AcquireLock(info, GetKXWinInstance(), kTilvoBillLock, recNum);
}

bool CTilvoUtil::TellsOfLockedBill(uint32_t recNum) {
    LockReturnInfoType lock;
    // The lock is tried only in multi-user mode with the subfeature on; otherwise the bill passes
    // as free without a message.
    if (!IsSubFeatureEnabled(kTilvoMultiUserLock) || !MultiUserMode() || !IsBillLockedByTilvo(recNum, &lock))
        return false;
    KX_LOG(4, 5)("Tilvo: Bill is locked for bill payment already. BillNum=%d", recNum);
    MU_FeatureLockMsg(lock, kTilvoBillLock).ShowMessage();
    return true;
}

bool CTilvoUtil::IsBillPaidByTilvo(CTransaction* payment) {
    Util::TString id;
    // The partner's payments are known by their "TilvoId" attribute; a null payment is not his.
    return payment && GetTransactionAttribute(payment->GetRecNum(), "{1905a91c-a96f-462a-92de-cd38f51f7691}",
                                              "TilvoId", id);
}

// --- His plug-in ---

namespace {

// Without his library, or that entry of it, nothing happens.
template <class... Arguments>
void CallPartner(const char* entry, Arguments&... arguments) {
    HMODULE library = LoadLibraryA("ManagedExtensions.DLL");
    if (!library) return;
    try {
        // The cast can't check the signature, so the argument types at each call must match the
        // library's entry exactly. They go by reference, which lets the entry fill in the caller's
        // variables.
        if (auto* call = reinterpret_cast<void (*)(Arguments & ...)>(GetProcAddress(library, entry)))
            call(arguments...);
    } catch (...) {
        // Swallowing the exception here makes sure that the library is released below.
        KX_LOG(4, 5)("Error in %s", entry);
    }
    FreeLibrary(library);
}

// Every value goes as a text.
std::string PluginContext(const char* workflow, const std::vector<CTilvoUtil::Selected>& selected,
                          const char* entry) {
    boost::property_tree::ptree context, all;
    context.put("workflow", workflow);
    for (const CTilvoUtil::Selected& transaction : selected) {
        Util::TString id;
        // Record numbers go out in hexadecimal capitals: 255 becomes "FF".
        id.Format("%lX", transaction.recNum);
        boost::property_tree::ptree one;
        one.put("TxnId", id.c_str());
        one.put("TxnTime", transaction.created);
        one.put("TxnType", transaction.type);
        // Children with empty keys are written as a JSON array by Boost.
        all.push_back({"", one});
    }
    if (!selected.empty()) context.add_child("selectIDs", all);
    if (entry) context.put("entry", entry);
    std::ostringstream json;
    // write_json ends its output with a newline, and that is the one character pop_back removes
    // below.
    boost::property_tree::write_json(json, context, false);
    std::string text = json.str();
    if (selected.empty()) text.pop_back();  // the short form has no line end
    return text;
}

}  // namespace

void CTilvoUtil::OpenSDKConnection() {
    CallPartner("OpenSDKConnection");
}
void CTilvoUtil::CloseSDKConnection() {
    CallPartner("CloseSDKConnection");
}

int32_t CTilvoUtil::LaunchPlugin(const char* workflow, const std::vector<Selected>& selected,
                                 const char* entry) {
    CArguments arguments;
    arguments.PutString("pluginid", "TilvoPlugin");
    // Stays the answer if building the context or running the command throws. The catch also lets
    // CloseSDKConnection run, so each opening is followed by a closing.
    int32_t result = kErrFailure;
    OpenSDKConnection();
    try {
        arguments.PutString("plugincontext", PluginContext(workflow, selected, entry).c_str());
        result = ExecuteCommand(CCommandAndArgs("kxw:launch_appshell_plugin", arguments));
    } catch (...) {
        KX_LOG(4, 5)("Tilvo: Exception in the workflow %s", workflow);
    }
    CloseSDKConnection();
    return result;
}

CTilvoUtil::PaymentSummary CTilvoUtil::GetPaymentSummary() {
    // Starts out empty and comes back so if the library or its entry is missing.
    PaymentSummary run;
    CallPartner("GetPaymentSummary", run.successBills, run.failedBills, run.account, run.billPaymentIDs,
                run.billPaymentTypes);
    KX_LOG(0, 6)("GetPaymentSummary successBills: %d", int(run.successBills.size()));
    KX_LOG(0, 6)("GetPaymentSummary failedBills: %d", int(run.failedBills.size()));
    return run;
}
