#pragma once
// A business transaction as its window sees it: header, lines, currency, locks, validation and saving. The
// object stands on an edit record and keeps no data of its own: who writes the record and who calls the
// object always see the same. Setters compute and tell every subscriber before they return.
//
// A save goes PreLockValidate, Lock, PostLockValidate, Save, Unlock.
//
// Each kind is a class in its own file, which enrols itself there (kinds.h); nothing here knows the kinds.

#include <memory>

#include "host/base/editrecord.h"
#include "host/base/lockinfo.h"
#include "host/commonkit/locks.h"
#include "host/postingkernel/transtag.h"
#include "host/postingmodel/codes.h"
#include "host/postingmodel/currencyhelper.h"
#include "host/postingmodel/enums.h"
#include "host/postingmodel/target.h"
#include "host/postingmodel/transactionview.h"
#include "host/screenengine/codes.h"

class CServiceHelper;
class SerialLockMap;
class TXNConfirm;
struct CNotifyDataEdListElementForUI;
struct NegativeInventoryTarget;
struct SiteQuantityRecord;

class CTransaction : public PropertyOwner, private TransactionInEdit {
  public:
    // --- Creating and ending ---
    // An edit record has one object: a further Create on it answers the same one, with the new confirmation
    // unless the present one has a window. On success the object owns confirmation and record; else both stay
    // the caller's.
    static HRESULT Create(TEditTag* edit, TXNConfirm* confirm, CTransaction** out);
    // The same of the given kind, whatever view the record has.
    static HRESULT CreateAs(TViewType view, TEditTag* edit, TXNConfirm* confirm, CTransaction** out);
    // A stored transaction, loaded; `out` null: it is not there. 0: a new one of the view.
    static HRESULT Create(uint32_t recNum, TXNConfirm* confirm, CTransaction** out,
                          FeatureType feature = kFeatureOrdinary, TViewType view = TVIEW_ANY,
                          int32_t zero = 0);
    void Destroy(int32_t one = 1);  // gives all locks back and deletes the object with what it owns
    // Line objects let go of the record's lines before these are refilled, cleared, inserted or deleted
    // directly.
    static void DetachAllClasses(TEditTag* edit, bool linesChanged);
    static DateType32 GetDefaultTransactionDate();

    // --- Identity and state ---
    uint32_t GetRecNum() const;  // of the master, 0 while never recorded
    uint32_t GetSourceTargRecNum() const;
    TViewType GetTViewType() const;
    CTransactionView* GetView() const { return GetTransactionView(GetTViewType()); }
    static CTransactionView* GetTransactionView(TViewType view);
    int32_t GetEditState() const;  // TEditTypeType
    void SetEditState(int32_t state);
    // Unsaved changes. `significant` receives whether more than print and send marks changed.
    bool HasChanged(bool* significant = nullptr) const;
    bool GetUserHasModified() const { return m_isModified; }
    void SetUserHasModified(bool modified) { m_isModified = modified; }
    bool GetDataPreloaded() const { return m_isPreloaded; }
    void SetDataPreloaded(bool preloaded) { m_isPreloaded = preloaded; }  // the next Load keeps the content
    TEditInitValueInfo* GetInitValues() const { return m_edit->initValues; }
    void SetInitValues(TEditInitValueInfo* values = nullptr);
    bool IsMemorizedTxn() const { return GetMTrans() != nullptr; }
    CMTrans* GetMTrans() const { return m_edit->memTrans; }
    // Of a transaction never recorded: takes up what other saves changed, but nothing that the user has
    // entered.
    virtual void RefreshNewTransaction();
    TEditTag* GetTEditHandle() const { return m_edit; }
    MasterType* GetMaster() const { return m_edit->t->GetMaster(); }
    bool IsTransactionData(const TEditTag* edit) const { return edit == m_edit; }
    bool RecordingTransaction() const { return m_isRecording; }  // while it is being saved
    bool IsVoid() const;
    bool IsNoPost() const { return !GetMaster()->Posts(); }
    virtual int32_t IsMultiEntityTxn() const { return 0; }
    bool GetHasAttachments() const { return GetMaster()->GetHasAttachments(); }
    TXNConfirm* GetConfirm() const { return m_confirm; }
    void SetConfirm(TXNConfirm* confirm) {
        m_confirm = confirm;
    }  // hands the old one back to who asked for it

    // --- Header ---
    CHECKED_PROPERTY(CAccnt, GetAccount, SetAccount, ValidateAccount, AdviseAccount, UnadviseAccount,
                     AccountBinder);
    CHECKED_PROPERTY(CName, GetName, SetName, ValidateName, AdviseName, UnadviseName, NameBinder);
    CHECKED_PROPERTY(DateType32, GetDate, SetDate, ValidateDate, AdviseDate, UnadviseDate, DateBinder);
    CHECKED_PROPERTY(BalType, GetAmount, SetAmount, ValidateAmount, AdviseAmount, UnadviseAmount,
                     AmountBinder);
    PROPERTY(char[21], GetDocNum, SetDocNum, AdviseDocNum, UnadviseDocNum, DocNumBinder);
    PROPERTY(Util::TString, GetMemo, SetMemo, AdviseMemo, UnadviseMemo, MemoBinder);
    PROPERTY(bool, GetToPrintFlag, SetToPrintFlag, AdviseToPrintFlag, UnadviseToPrintFlag, ToPrintBinder);
    PROPERTY(OnlineStateType, GetOnlineState, SetOnlineState, AdviseOnlineState, UnadviseOnlineState,
             OnlineStateBinder);

    // --- Document numbers ---
    // Automatic until somebody types one.
    virtual bool TakesAutoNumber() const { return false; }  // this kind numbers itself
    void AssignNextDocNum();
    HRESULT ValidateDocNum() const;  // kErrNumberUsed; a number without a digit never is

    // --- Locks, validation, saving ---
    HRESULT CheckEditable(
        LockReturnInfoType* info);  // takes the edit lock, which Revert and the next Load give back
    bool IsLocked() const;          // the edit lock is held
    bool IsEditable() const;        // setters are accepted now
    HRESULT PreLockValidate();
    HRESULT Lock(LockReturnInfoType* info);  // the record and all that the save touches
    HRESULT PostLockValidate();              // positive: reported and accepted
    HRESULT Save(bool significant, int32_t zero = 0);
    HRESULT Unlock();
    HRESULT SaveKeepEditing(bool significant);          // the whole road in one call; the edit lock stays
    HRESULT Record(int32_t mode = 0, int32_t one = 1);  // mode 0 does nothing: checks and the one save follow
    HRESULT Undo();                                     // back to the loaded state, the edit lock stays
    void Revert();                                      // drops unsaved changes and gives all locks back
    // Shows another record; 0: a new transaction with the defaults of its kind.
    HRESULT Load(uint32_t recNum, int32_t one = 1);
    void Reset();  // before a restart: drops the initial values that a window has used
    HRESULT PrepareEdit(int32_t zero = 0);
    HRESULT CanPerform(int32_t action, bool tell);
    const LockReturnInfoType* GetLastLockReturnInfo() const { return &m_lastLock; }
    void ReleaseLocks();                                       // those that Lock took
    virtual bool GetErrorText(HRESULT code, char* out) const;  // into 2,048 characters; false: none

    bool IsConfirmSuppressed() const { return false; }
    YNC_Tag ConfirmSave(bool* /*handled*/) { return kAnswerYes; }
    void EnterModal() {}
    void LeaveModal() {}
    int32_t SendDraft() { return 0; }

    // --- Deleting, moving on ---
    HRESULT Delete(LockReturnInfoType* info, bool = true, bool = true);  // asks first
    bool GetVoidedPaycheck() const { return m_voidedPaycheck; }
    void SetVoidedPaycheck(bool voided) { m_voidedPaycheck = voided; }
    HRESULT PrepareMemorize() { return kOk; }
    bool NeedsPricingWarning() const { return false; }
    uint8_t* GetLaunchApprovedFlag() { return &m_launchApproved; }
    bool GetNextTxnRecID(TxnRecordIDType* out) const;  // neighbours of the same kind
    bool GetPrevTxnRecID(TxnRecordIDType* out) const;

    // --- Lines: 0 is the source line, the first row of a table is line 1 ---
    int32_t GetTargetCount() const;
    CTarget* GetTarget(int32_t index) const;  // null past the end
    CTarget* GetSourceTarget() const { return GetTarget(0); }

    // --- Currency ---
    CCurrencyHelper* GetCurrencyHelper() const { return m_currencyHelper.get(); }  // never null
    CCurrency GetCurrency() const { return GetMaster()->GetCurrency(); }

    // --- Stock, services: kinds that have them answer more ---
    SerialLockMap* GetSNLockMap() const { return m_serialLocks; }
    void SetSNLockMap(SerialLockMap* locks) { m_serialLocks = locks; }
    const std::vector<NegativeInventoryTarget>& GetNegativeInventoryTargets() const;
    const std::vector<SiteQuantityRecord>& GetSiteQuantityRecords() const;
    CServiceHelper* GetServiceHelper() const { return nullptr; }
    const Util::TString* GetOnlineInvoiceId() const { return &GetMaster()->GetEInvoiceLink(); }
    int32_t GetSearchMatchCount() const { return 0; }

    // --- What the host reports; true: redraw the lines ---
    virtual bool OnListElementChanged(const CNotifyDataEdListElementForUI* data);
    virtual bool OnListElementDeleted(const CNotifyDataEdListElementForUI* data);
    virtual bool OnListElementUpdated(const CNotifyDataEdListElementForUI* data);  // merged
    virtual void OnItemAccountChanged(int32_t income, int32_t expense, int64_t item, int64_t account);

    void AdviseTransactionChanged(CBFunctor0 changed) { m_changed.Advise(changed); }  // anything
    void UnadviseTransactionChanged(CBFunctor0 changed) { m_changed.Unadvise(changed); }

  protected:
    explicit CTransaction(TEditTag* edit);
    ~CTransaction() override;

    // --- What a kind adds ---
    virtual void SetDefaults() {}  // of a new transaction, after date and account are there
    virtual HRESULT Validate() const { return kOk; }  // is it complete?
    virtual CTarget* NewTarget(TargType* line) { return new CTarget(this, line); }
    virtual std::unique_ptr<CCurrencyHelper> NewCurrencyHelper();
    virtual void Recompute(const char* /*getter*/) {}  // what follows from a property that was just stored

    TargType* Line(int32_t index) const { return m_edit->t->GetTarget(index); }

  private:
    friend class CTarget;
    friend class CCurrencyHelper;

    const TEditTag* EditRecord() const override { return m_edit; }
    uint32_t UnsavedTransaction() const override;

    TEditTag* m_edit;
    TXNConfirm* m_confirm = nullptr;
    std::unique_ptr<CCurrencyHelper> m_currencyHelper;
    CSimpleAdvisorSite m_changed;
    LockReturnInfoType m_lastLock;
    SerialLockMap* m_serialLocks = nullptr;
    DateType32 m_checkedDate;  // for which the rights were asked last
    bool m_isModified = false, m_isPreloaded = false, m_isRecording = false, m_isSaveLocked = false;
    bool m_voidedPaycheck = false;
    uint8_t m_launchApproved = 0;
};
