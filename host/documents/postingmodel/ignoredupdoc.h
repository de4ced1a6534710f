#pragma once
// Confirmations that let a document number pass that is used already.

#include "host/screen/confirmprompts/txnconfirm.h"

// Asks nobody.
class CIgnoreDupDocConfirm : public TXNConfirm {
  public:
    _BOConfirmType AllowDuplicateDocNum(const char*, bool) override { return kConfirmYes; }
};

// Asks and tells the user all else: that a number was taken meanwhile, for one.
class CIgnoreDupDocConfirmUI : public TXNConfirmUI {
  public:
    _BOConfirmType AllowDuplicateDocNum(const char*, bool) override { return kConfirmYes; }
};
