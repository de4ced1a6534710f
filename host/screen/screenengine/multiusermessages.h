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
    explicit MU_Message(int16_t entry, const char* first, const char* second = "");

  private:
    Util::TString m_text;
};

enum DeletedMsgType : int32_t {
    kDeletedWindowCloses = 0,
    kDeletedWindowMovesOn = 1,
    kDeletedFromList = 2,  // one of several that the window shows
};

struct MU_TransChangedMsg : MU_Message {
    explicit MU_TransChangedMsg(TViewType view);  // 3: the general text
};
struct MU_TransInUseMsg : MU_Message {
    MU_TransInUseMsg(const char* user, TViewType view);
};
struct MU_TransDeletedMsg : MU_Message {
    MU_TransDeletedMsg(TViewType view, DeletedMsgType kind);
};
struct MU_FeatureLockMsg : MU_Message {
    MU_FeatureLockMsg(const LockReturnInfoType& result, int16_t feature);  // names the holder
};
struct MU_EdListInUseMsg : MU_Message {
    MU_EdListInUseMsg(const char* user, int16_t list);
};
