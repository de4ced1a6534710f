#pragma once
// The one place where a purchase form learns whether its transaction is paid online, and where the objects of
// online payment are shown, hidden and guarded. Every form owns one helper: the full one, or one of the two
// below for windows that never pay online.

#include "host/screen/screenengine/formanswers.h"

class CPurchaseTransactionEditForm;
class CTransaction;
struct FormWinTag;

class CPurchaseTransactionEditFormOLB {
  public:
    explicit CPurchaseTransactionEditFormOLB(CPurchaseTransactionEditForm* form) : m_form(form) {}
    virtual ~CPurchaseTransactionEditFormOLB();

    virtual void Initialize();  // from now until Destroy it follows the transaction
    virtual void Destroy();

    // --- What the window shows ---
    virtual void EnableOnline();
    virtual void SetOnlineFields();
    virtual void SetOnlineDateFields();
    virtual void SetOnlineBitmap();
    virtual bool ValidateOnlinePayee();  // false: a waiting payment is an ordinary check again
    virtual void RefreshOnlinePayeeInfo();
    virtual bool SetDocField();      // true: it shows something in place of the number
    virtual bool SetPrintAsField();  // true: the form leaves the name as printed alone
    virtual int16_t GetFirstObj(int16_t usual);

    // --- What the window may do; a refusal was told ---
    virtual bool LockTransaction();
    virtual void UnlockTransaction();
    virtual bool CloseTransaction(int16_t button, bool force);
    virtual bool Recalculate();
    virtual FormSaveReturnType OnSave(int16_t button);

    // --- What the transaction tells ---
    virtual void OnDocNumChanged();
    virtual void OnOnlineStateChanged();
    virtual void OnAccountChanged();
    virtual void OnNameChanged();
    virtual void CheckOnlineExtendedPayment();

    FormWinTag* GetHFormWin() const;
    bool IsOnlineObjChecked() const;  // the stamp of a cancelled payment is shown

  protected:
    CTransaction* GetTransaction() const;
    bool IsOnline() const;
    bool IsWayToPayApproved() const;  // nobody has a veto on changing it

    CPurchaseTransactionEditForm* const m_form;

  private:
    void ShowOnlineObjects(bool online);
    void EnableUntilSent(bool enable);
    void ShowSentPayment();
};

// For bills and cards, whose layouts have nothing of online payment.
class CPurchaseTransactionEditFormOLB_NULL : public CPurchaseTransactionEditFormOLB {
  public:
    using CPurchaseTransactionEditFormOLB::CPurchaseTransactionEditFormOLB;

    void Initialize() override {}
    void Destroy() override {}
    void EnableOnline() override {}
    void SetOnlineFields() override {}
    void SetOnlineBitmap() override {}
    void RefreshOnlinePayeeInfo() override {}
    bool SetDocField() override { return false; }
    bool SetPrintAsField() override { return true; }
    bool LockTransaction() override { return true; }
    void UnlockTransaction() override {}
    bool CloseTransaction(int16_t, bool) override { return true; }
    FormSaveReturnType OnSave(int16_t) override { return 0; }
};

// For checks that are never sent online: the form shows its own number and name as printed.
class CPurchaseTransactionEditFormOLB_NotEnabled : public CPurchaseTransactionEditFormOLB_NULL {
  public:
    using CPurchaseTransactionEditFormOLB_NULL::CPurchaseTransactionEditFormOLB_NULL;

    void EnableOnline() override;
    void SetOnlineFields() override;
    bool SetPrintAsField() override { return false; }
};
