/*
 * Decides whether a bill or check between companies may be saved, and passes it on once it is.
 * CompanyGroupAllowsSave lets other transactions through, then asks whether the file has left its
 * group and whether the signed-in user belongs to it. The second answer comes as JSON text from a
 * library that is loaded for this one call. SaveInCompanyGroup applies the same test of kind, so
 * what needed no permission is not passed on either.
 */
#include "src/framework/companygroup.h"

#include <boost/property_tree/ptree.hpp>

#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/outsidetext.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

bool IsOfGroup(CTransaction& transaction) {
    TViewType view = transaction.GetTViewType();
    return (view == TVIEW_BILL || view == TVIEW_CHECK) && transaction.IsMultiEntityTxn() != 0 &&
           MultiEntityDriver::IsFeatureEnabled(1, 0);
}

// The company file was taken out of its group.
bool HasLeftGroup() {
    DBMgr::IDBFileMgr* file = DBMgr::DBManager::GetActiveFileMgr();
    // Without a file or its realm the question cannot be put; false then leaves the decision to
    // the check of the user.
    if (!file) {
        KX_LOG(4, 5)("MULTIENTITY_ERROR:: FileManager is NULL in %s", __func__);
        return false;
    }
    Util::TString realm;
    if (file->GetRealmId(realm).Failed()) {
        KX_LOG(4, 5)("MULTIENTITY_ERROR:: Unable to read CF RealmId in %s", __func__);
        return false;
    }
    return MultiEntityDriver::BlockUserIfRealmReset(realm);
}

// The library owns the text and takes it along when it goes.
bool ReadSignedInProperties(std::string& text) {
    HMODULE library = LoadLibraryA("ManagedExtensions.dll");
    auto properties =
        library ? reinterpret_cast<const char* (*)()>(GetProcAddress(library, "GetLoggedInProperties"))
                : nullptr;
    if (!properties) {
        KX_LOG(4, 5)("MULTIENTITY_ERROR:not able to load ManagedExtension DLL in %s", __func__);
        return false;
    }
    const char* given = properties();
    text = given ? given : "";
    FreeLibrary(library);
    return true;
}

}  // namespace

bool MayUserSaveInCompanyGroup() {
    constexpr int16_t kNoMember = 3004;
    std::string text;
    if (!ReadSignedInProperties(text)) return false;
    bool isMember = false;
    try {
        boost::property_tree::ptree properties;
        ReadJson(text, properties);
        // A missing property throws and ends in the catch below, which logs it and refuses the
        // save without a message to the user.
        auto isManager = properties.get<std::string>("IsUserMMA");
        auto isInRealm = properties.get<std::string>("IsUserPartOfRealm");
        // One of the two is enough, and any text but "0" counts as yes: "1" and "0" make a member,
        // "0" and "0" do not.
        isMember = isManager != "0" || isInRealm != "0";
    } catch (const boost::property_tree::ptree_error& error) {
        KX_LOG(4, 5)("MULTIENTITY_ERROR:: Unable to read the user's properties: %s", error.what());
        return false;
    }
    if (isMember) return true;
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kTextsWarnings,
                        "Intercompany Transactions", kNoMember);
    return false;
}

bool CompanyGroupAllowsSave(CTransaction& transaction) {
    // For a transaction that is not of the group neither the realm nor the library is touched.
    return !IsOfGroup(transaction) || (!HasLeftGroup() && MayUserSaveInCompanyGroup());
}

HRESULT SaveInCompanyGroup(CTransaction& transaction) {
    auto* purchase = IsOfGroup(transaction) ? dynamic_cast<CPurchaseTransaction*>(&transaction) : nullptr;
    // A purchase already marked as saved there is not saved a second time. One that is no
    // CPurchaseTransaction has become null in the cast and gives kOk.
    return purchase && !purchase->GetMultiEntitySaved() ? purchase->SaveMultiEntityTxn() : kOk;
}
