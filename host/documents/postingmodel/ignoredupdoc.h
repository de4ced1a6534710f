#pragma once
// Asks nobody, and lets a document number pass that is used already.

#include "host/screen/confirmprompts/txnconfirm.h"

class CIgnoreDupDocConfirm : public TXNConfirm {
  public:
    _BOConfirmType AllowDuplicateDocNum() override { return kConfirmYes; }
};
