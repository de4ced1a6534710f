/*
 * Answers for the identity of the open company out of stored settings. Callers first fetch the
 * manager, which is null without a company, and then ask it. The company's own identifier is made
 * at the first question, while the two for the payments network are only read here.
 */
#include "host/books/storebroker/dbmanager.h"

#include <random>

#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/settings.h"

namespace {

constexpr char kIdentity[] = "identity";

Util::TString NewIdentifier() {
    std::random_device random;
    Util::TString id;
    // Four 32-bit numbers of eight hex digits each, padded with zeros: 35 characters with the
    // dashes.
    id.Format("%08x-%08x-%08x-%08x", random(), random(), random(), random());
    return id;
}

}  // namespace

namespace DBMgr {

IDBFileMgr* DBManager::GetActiveFileMgr() {
    static IDBFileMgr manager;
    return CompanyFile::Current() ? &manager : nullptr;
}

bool IDBFileMgr::IsSampleFile() const {
    return PrefGetPrefHandle() && PrefGetPrefHandle()->GetCurrentFileIsSample();
}

Util::Status IDBFileMgr::GetClientCompanyID(Util::TString& id) const {
    if (ReadSetting(kIdentity, "company", id)) return Util::Status::GetSucceeded();
    id = NewIdentifier();
    return StoreSetting(kIdentity, "company", id) ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}

Util::Status IDBFileMgr::GetRealmId(Util::TString& id) const {
    // The result of the read is ignored, so clearing first keeps the caller's old text from
    // passing for an identifier.
    id.Clear();
    ReadSetting(kIdentity, "payments network", id);
    return Util::Status::GetSucceeded();
}

Util::Status IDBFileMgr::GetAuthId(Util::TString& id) const {
    id.Clear();
    ReadSetting(kIdentity, "payments network sign-in", id);
    return Util::Status::GetSucceeded();
}

}  // namespace DBMgr
