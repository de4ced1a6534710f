#pragma once
// What a transaction must ask before it changes, saves, deletes or voids goes through its confirmation
// object, so that the same code runs with a user and without one. The transaction owns it from a successful
// Create on.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

struct FormWinTag;

enum _BOConfirmType : int32_t {
    kConfirmYes = 1,
    kConfirmNo = 2,
    kConfirmCancel = 3
};  // any other counts as yes

// The questions that have no operation of their own.
enum TxnQuestion : int32_t {
    kAskDelete = 1,
    kAskCreditLimit = 11,  // the customer would owe more than he may
    kAskShortStock = 35,   // a site would have less than nothing
    kAskPaidTwice = 71,    // for the same days
};

// Asks nobody and allows, except a document number that is used already, and the filling from an earlier
// transaction.
class TXNConfirm {
  public:
    virtual ~TXNConfirm() = default;

    virtual void SetFormWin(FormWinTag* window) { m_window = window; }  // every form hands its own over
    virtual FormWinTag* GetFormWin() const { return m_window; }

    // Before the changes are kept of a stored transaction, of a new one. Whoever asked sets `handled`, so
    // that the general "save changes?" is not asked as well.
    virtual _BOConfirmType ConfirmOkToEdit(bool, bool, bool*) { return kConfirmYes; }
    virtual _BOConfirmType ConfirmOkToNew(bool, bool, bool*) { return kConfirmYes; }

    // The typed number is on that transaction already, as DescribeTransaction names it: the same one, entered
    // before, or one that merely has the same number.
    virtual _BOConfirmType AllowDuplicateDocNum(const char* /*other*/, bool /*isSame*/) { return kConfirmNo; }
    virtual _BOConfirmType AutoFillName() {
        return kConfirmNo;
    }                                                     // fill a new transaction from the name's last one?
    virtual void DocNumChanged(const char* /*given*/) {}  // for the number was taken meanwhile
    virtual _BOConfirmType Ask(int32_t /*question*/, const Util::TString& /*text*/) { return kConfirmYes; }
    virtual void Tell(const Util::TString& /*text*/) {}  // a refusal, or what follows from a save

  private:
    FormWinTag* m_window = nullptr;
};

// Asks over its window, over the front window while it has none.
class TXNConfirmUI : public TXNConfirm {
  public:
    explicit TXNConfirmUI(FormWinTag* window = nullptr) { TXNConfirm::SetFormWin(window); }

    _BOConfirmType ConfirmOkToEdit(bool alwaysAsk, bool movingOn,
                                   bool* handled) override;  // if it is reconciled
    _BOConfirmType AllowDuplicateDocNum(const char* other, bool isSame) override;
    _BOConfirmType AutoFillName() override { return GetFormWin() ? kConfirmYes : kConfirmNo; }
    void DocNumChanged(const char* given) override;
    _BOConfirmType Ask(int32_t question, const Util::TString& text) override;
    void Tell(const Util::TString& text) override;
};

// While only internal locks are taken: asks nothing but tells refused locks.
class TXNConfirmTransInternalUI : public TXNConfirmUI {
  public:
    using TXNConfirmUI::TXNConfirmUI;
    _BOConfirmType AllowDuplicateDocNum(const char*, bool) override { return kConfirmYes; }
    _BOConfirmType AutoFillName() override { return kConfirmNo; }
    void DocNumChanged(const char*) override {}
    _BOConfirmType Ask(int32_t, const Util::TString&) override { return kConfirmYes; }
};
