#pragma once
// What a user is told when another one holds, changed or deleted what he works with. A message is made where
// the conflict is found and shown at once.

#include "host/ground/base/ids.h"
#include "host/ground/base/lockinfo.h"
#include "host/ground/base/tstring.h"

class MU_Message {
  public:
    virtual ~MU_Message() = default;
    void ShowMessage() const;
    const Util::TString& GetText() const { return m_text; }

  protected:
    // An entry of the host's list of these messages, with its arguments in place of %1 and %2.
    explicit MU_Message(int16_t entry, const char* first, const char* second = "", const char* third = "");

  private:
    Util::TString m_text;
};

enum DeletedMsgType : int32_t {
    kDeletedWindowCloses = 0,
    kDeletedWindowMovesOn = 1,
    kDeletedFromList = 2,  // one of several that the window shows
};

// `what` names the transaction as DescribeTransaction does; without it the message says "this invoice".
struct MU_TransChangedMsg : MU_Message {
    // View 3: the general text.
    explicit MU_TransChangedMsg(TViewType view, const Util::TString& what = "",
                                const Util::TString& who = "");
};
// Of a record of a list, in whose window stays what was typed. `others`: what that replaces, a line a field,
// each after a line break.
struct MU_RecordChangedMsg : MU_Message {
    MU_RecordChangedMsg(const char* what, const char* who, const char* others = "");
};
struct MU_TransInUseMsg : MU_Message {
    MU_TransInUseMsg(const char* user, TViewType view, const Util::TString& what = "");
};
struct MU_TransDeletedMsg : MU_Message {
    MU_TransDeletedMsg(TViewType view, DeletedMsgType kind, const Util::TString& what = "",
                       const Util::TString& who = "");
};
struct MU_FeatureLockMsg : MU_Message {
    MU_FeatureLockMsg(const LockReturnInfoType& result, int16_t feature);  // names the holder
};
struct MU_EdListInUseMsg : MU_Message {
    MU_EdListInUseMsg(const char* user, int16_t list);
};
struct MU_EdListLockFailMsg : MU_Message {
    explicit MU_EdListLockFailMsg(int16_t list);
};
struct MU_TransLockFailMsg : MU_Message {
    explicit MU_TransLockFailMsg(TViewType view, const Util::TString& what = "");
};

// --- About the rows of a table, by what they are: 4 invoices, 8 credits, 9 bills ---

constexpr int16_t kTableOfInvoices = 4, kTableOfCredits = 8, kTableOfBills = 9;

struct MU_TxInTblMultipleMsg : MU_Message {
    MU_TxInTblMultipleMsg(int16_t kind, bool deleted, bool changed, bool inUse);
};
struct MU_TxInTblDeletedMsg : MU_TxInTblMultipleMsg {
    MU_TxInTblDeletedMsg(int16_t kind, bool /*several*/) : MU_TxInTblMultipleMsg(kind, true, false, false) {}
};
struct MU_TxInTblChangedMsg : MU_TxInTblMultipleMsg {
    MU_TxInTblChangedMsg(int16_t kind, bool /*several*/) : MU_TxInTblMultipleMsg(kind, false, true, false) {}
};
struct MU_TxInTblInUseMsg : MU_TxInTblMultipleMsg {
    explicit MU_TxInTblInUseMsg(int16_t kind) : MU_TxInTblMultipleMsg(kind, false, false, true) {}
};
