#pragma once
// The open company file as the database manager shows it: its kind and its identifiers.

#include "host/ground/base/status.h"

namespace DBMgr {

class IDBFileMgr {
  public:
    int32_t GetKind() const { return 2; }  // 1 would be the classic database
    bool IsSampleFile() const;
    // Made once and then kept.
    Util::Status GetClientCompanyID(Util::TString& id) const;
    // On the payments network; succeeds with an empty text while the company is not signed up.
    Util::Status GetRealmId(Util::TString& id) const;
    Util::Status GetAuthId(Util::TString& id) const;  // with which it signs in there
};

class DBManager {
  public:
    static IDBFileMgr* GetActiveFileMgr();  // null without an open company
};

}  // namespace DBMgr
