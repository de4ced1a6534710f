#pragma once
// A business transaction as its window sees it: header, lines (transactionlines.h), currency, locks,
// validation and saving. The object stands on an edit record and keeps no data of its own: who writes the
// record and who calls the object always see the same. Setters compute and tell every subscriber before they
// return.
//
// A save goes PreLockValidate, Lock, PostLockValidate, Save, Unlock.
//
// Each kind is a class in its own file, which enrols itself there (kinds.h); nothing here knows the kinds.
// What a kind has not, it answers with 0, null, false or an empty value.

#include <functional>
#include <memory>

#include "host/books/commonkit/locks.h"
#include "host/documents/postingmodel/enums.h"
#include "host/documents/postingmodel/transactiondocument.h"
#include "host/ground/base/answers.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/base/lockinfo.h"

class CARCreditCardPmtData;
class CAccnt;
class CCurrencyHelper;
class CItem;
class CItemTarget;
class CMTrans;
class CName;
class CPayMeth;
class CServiceHelper;
class CSite;
class CTransactionView;
class Choices;
class MasterType;
class SerialLockMap;
class TXNConfirm;
struct CNotifyDataEdListElementForUI;
struct CNotifyDataItemAccntChanged;

class CTransaction : public TransactionDocument, private TransactionInEdit {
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
    // Line objects let go of the record's lines before these are refilled, cleared, inserted or deleted.
    static void DetachAllClasses(TEditTag* edit, bool linesChanged);
    static DateType32 GetDefaultTransactionDate();

    // --- Identity and state ---
    uint32_t GetRecNum() const;            // 0 while never recorded
    uint32_t GetSourceTargRecNum() const;  // 0 while never recorded
    TViewType GetTViewType() const { return m_edit->view; }
    CTransactionView* GetView() const { return GetTransactionView(GetTViewType()); }
    static CTransactionView* GetTransactionView(TViewType view);
    static constexpr int32_t kTypeNameSize = 64;
    void GetTypeName(char (&out)[kTypeNameSize]) const;
    int32_t GetEditState() const { return m_edit->type; }  // TEditTypeType
    // There is something to record: the record shows it, whoever has put it there. `significant` receives
    // whether more than print and send marks changed.
    bool HasChanged(bool* significant = nullptr) const;
    bool GetUserHasModified() const { return m_isModified; }
    void SetUserHasModified(bool modified) { m_isModified = modified; }  // adds what the record doesn't show
    // A window has begun it by itself. Save records it; who leaves it is asked nothing, until he changes it.
    void MarkAsProposed();
    bool IsProposed() const;
    TEditInitValueInfo* GetInitValues() const { return m_edit->initValues; }
    void SetInitValues(TEditInitValueInfo* values = nullptr);
    // Somebody has filled it in advance: the next Load keeps that, and the forms preset nothing until the one
    // after it.
    bool GetDataPreloaded() const { return m_isPreloaded; }
    void SetDataPreloaded(bool preloaded) { m_isPreloaded = m_keepsPreloaded = preloaded; }
    bool IsMemorizedTxn() const { return GetMTrans() != nullptr; }
    CMTrans* GetMTrans() const { return m_edit->memTrans; }
    // Of a transaction never recorded: takes up what other saves changed, but nothing that the user has
    // entered.
    void RefreshNewTransaction();
    TEditTag* GetTEditHandle() const { return m_edit; }
    MasterType* GetMaster() const;
    bool IsTransactionData(const TEditTag* edit) const { return edit == m_edit; }
    bool RecordingTransaction() const { return m_isRecording; }  // it is being saved
    bool IsVoid() const { return IsVoid(Source()); }
    static bool IsVoid(const TargType& source);
    bool IsPaid() const;              // in full
    int32_t GetClearedState() const;  // ClearedState
    // Above 0: of a company group. A new one is marked before it has such lines.
    int32_t IsMultiEntityTxn() const { return GetNumMETargets() ? GetNumMETargets() : m_isMultiEntity; }
    void SetMultiEntityTxn(bool on) { m_isMultiEntity = on; }
    int32_t GetTimeStamp() const;  // when it was first stored
    bool GetHasAttachments() const;
    TXNConfirm* GetConfirm() const { return m_confirm; }
    void SetConfirm(TXNConfirm* confirm) { m_confirm = confirm; }  // the old one is the caller's again

    // --- Header ---
    CHECKED_PROPERTY(CAccnt, GetAccount, SetAccount, ValidateAccount, AdviseAccount, UnadviseAccount,
                     AccountBinder);
    CHECKED_PROPERTY(CName, GetName, SetName, ValidateName, AdviseName, UnadviseName, NameBinder);
    CHECKED_PROPERTY(DateType32, GetDate, SetDate, ValidateDate, AdviseDate, UnadviseDate, DateBinder);
    CHECKED_PROPERTY(BalType, GetAmount, SetAmount, ValidateAmount, AdviseAmount, UnadviseAmount,
                     AmountBinder);
    BalType GetHomeAmount() const;  // follows amount and exchange rate
    void AdviseHomeAmount(CBFunctor0 changed);
    void UnadviseHomeAmount(CBFunctor0 changed);
    FOBinderVoidStar* HomeAmountBinder();
    PROPERTY(char[21], GetDocNum, SetDocNum, AdviseDocNum, UnadviseDocNum, DocNumBinder);
    PROPERTY(Util::TString, GetMemo, SetMemo, AdviseMemo, UnadviseMemo, MemoBinder);
    PROPERTY(bool, GetToPrintFlag, SetToPrintFlag, AdviseToPrintFlag, UnadviseToPrintFlag, ToPrintBinder);
    PROPERTY(OnlineStateType, GetOnlineState, SetOnlineState, AdviseOnlineState, UnadviseOnlineState,
             OnlineStateBinder);
    PROPERTY(bool, GetTransmitMemo, SetTransmitMemo, AdviseTransmitMemo, UnadviseTransmitMemo,
             TransmitMemoBinder);
    PROPERTY(DateType32, GetDeliveryDate, SetDeliveryDate, AdviseDeliveryDate, UnadviseDeliveryDate,
             DeliveryDateBinder);       // of an online payment; the date until it is set
    bool IsSentPaymentChanged() const;  // in what the bank has been told already
    // Shown beside the account. The window hands it in; it is not stored, and no change.
    PROPERTY(BalType, GetSourceAccountBalance, SetSourceAccountBalance, AdviseSourceAccountBalance,
             UnadviseSourceAccountBalance, SourceAccountBalanceBinder);
    CHECKED_PROPERTY(CSite, GetSite, SetSite, ValidateSite, AdviseSite, UnadviseSite, SiteBinder);
    virtual const CName* GetShipToName() const { return &GetName(); }  // whose ship-to addresses apply
    PROPERTY(DateType32, GetDueDate, SetDueDate, AdviseDueDate, UnadviseDueDate, DueDateBinder);
    PROPERTY(bool, GetAmountsIncludeTax, SetAmountsIncludeTax, AdviseAmountsIncludeTax,
             UnadviseAmountsIncludeTax, AmntInclTaxBinder);
    bool IsNoPost() const;  // an order or estimate, or pending
    PROPERTY(CPayMeth, GetPaymentMethod, SetPaymentMethod, AdvisePaymentMethod, UnadvisePaymentMethod,
             PaymentMethodBinder);
    CARCreditCardPmtData* GetCardData() const;  // never null (cardpaymentdata.h)
    const char* GetECheckText() const;          // not empty: an e-check was processed
    void SetPaymentEntryType(int32_t type);
    void GetRibbonState(Util::TString& out) const;  // "key=value;" pairs for the strip of commands

    // --- Document numbers: automatic until somebody types one ---
    virtual bool TakesAutoNumber() const { return false; }  // this kind numbers itself
    void AssignNextDocNum();
    void NumberAgain();  // as it was before a word took the number's place, to be printed or sent; else the
                         // next one
    HRESULT GetDefaultDocNum(char (&out)[21]) const;  // the next free one
    void ResetDocNum() { SetDocNum(""); }
    HRESULT ValidateDocNum() const;  // kErrNumberUsed; a number without a digit never is

    // --- Locks, validation, saving ---
    HRESULT CheckEditable(LockReturnInfoType* info);  // takes the edit lock; Revert and the next Load end it
    bool IsLocked() const;                            // the edit lock is held
    HRESULT PreLockValidate();
    HRESULT Lock(LockReturnInfoType* info);  // the record and all that the save touches
    HRESULT PostLockValidate();              // positive: reported and accepted
    HRESULT Save(bool significant, int32_t zero = 0);
    HRESULT Unlock();
    // Links that belong to the next save, stored with it once its lines have their numbers; false refuses it.
    void SetLinksOfSave(std::function<bool()> store);
    HRESULT SaveKeepEditing(bool significant);          // the whole road in one call; the edit lock stays
    HRESULT Record(int32_t mode = 0, int32_t one = 1);  // mode 0 does nothing: checks and the one save follow
    HRESULT Undo();                                     // back to the loaded state, the edit lock stays
    void Revert();                                      // drops unsaved changes and gives all locks back
    HRESULT Load(uint32_t recNum, int32_t one = 1);     // 0: a new one with the defaults of its kind
    void Reset();                                       // before a restart: drops initial values already used
    void ReleaseLocks();                                // those that Lock took
    const LockReturnInfoType* GetLastLockReturnInfo() const { return &m_lastLock; }
    static constexpr size_t kErrorTextSize = 2048;
    bool GetErrorText(HRESULT code, char* out) const;  // into that many characters; false: it has none

    bool IsConfirmSuppressed() const { return false; }
    YNC_Tag ConfirmSave(bool* /*handled*/) { return kAnswerYes; }
    void EnterModal() {}
    void LeaveModal() {}
    void SetBeingPrinted(bool) {}
    bool CanPrintUnsaved() const { return false; }  // what is on paper need not be what is stored

    // --- Voiding, deleting, memorising, moving on (transactionactions.cpp) ---
    // May it be changed (kActionChange, also asked for a void) or deleted? With `tell` a refusal is told, and
    // the user may be asked.
    HRESULT CanPerform(int16_t action, bool tell);
    HRESULT IsVoidBlocked() const;  // 0: it may be voided
    // Takes all amounts out and marks it; unsaved until recorded. kNothingVoided: it was void already.
    HRESULT Void();
    HRESULT Delete(LockReturnInfoType* info, bool = true, bool = true);  // asks first
    HRESULT AutoFill(int16_t selector, void* request);  // of a new one: the content of its name's last one
    // Of a new one with the content of an older: the rate, the taxes and the accounts of its day. The prices
    // were agreed on.
    void TakeUpToday();
    bool GetNextTxnRecID(TxnRecordIDType* out) const;  // neighbours of the same kind
    bool GetPrevTxnRecID(TxnRecordIDType* out) const;
    HRESULT PrepareMemorize() { return kOk; }
    int32_t GetMemorizeMode() const;
    virtual bool NeedsPricingWarning() const { return false; }  // it has prices that were set by price rules
    uint8_t* GetLaunchApprovedFlag() { return &m_isLaunchApproved; }
    bool GetVoidedPaycheck() const { return m_isVoidedPaycheck; }
    void SetVoidedPaycheck(bool voided) { m_isVoidedPaycheck = voided; }
    bool CanShowHistory() const;
    bool HasCommand197Info() const;
    // May a line with that item be copied over `to`? Takes the edit lock. kErrTold: no, and there is no text.
    HRESULT CheckLineCopy(CItemTarget* to, const CSite& site, const CItem& item, const BalType& quantity);
    void DumpTransaction() const;  // into the log

    CCurrencyHelper* GetCurrencyHelper() const { return m_currencyHelper.get(); }  // never null

    // --- Paid straight into the payee's bank account (directdeposit.cpp) ---
    PROPERTY(bool, GetDirectDeposit, SetDirectDeposit, AdviseDirectDeposit, UnadviseDirectDeposit,
             DirectDepositBinder);
    int32_t GetDirectDepositStatus() const;
    bool ShouldOverrideOLB() const;        // that is offered in place of an online payment
    HRESULT AdjustDateForDirectDeposit();  // a new one moves to the first day on which it can arrive

    // --- Sending ---
    HRESULT ValidateSend() const;                // is it a document that can go out?
    HRESULT ValidateElectronicSendData() const;  // what is missing for the mail that it is marked for

    // --- Stock and services ---
    SerialLockMap* GetSNLockMap() const { return m_serialLocks; }
    void SetSNLockMap(SerialLockMap* locks) { m_serialLocks = locks; }
    CServiceHelper* GetServiceHelper() const { return nullptr; }
    const Util::TString* GetOnlineInvoiceId() const;

    // --- What the host reports; true: redraw the lines ---
    bool OnListElementChanged(const CNotifyDataEdListElementForUI* data);
    bool OnListElementDeleted(const CNotifyDataEdListElementForUI* data);
    bool OnListElementUpdated(const CNotifyDataEdListElementForUI* data);  // merged
    // New lines on the account that the item had follow it to its new one; no change by the user. What was
    // posted stays where it is.
    void OnItemAccountChanged(const CNotifyDataItemAccntChanged& data);

  protected:
    explicit CTransaction(TEditTag* edit);
    ~CTransaction() override;

    // --- What a kind adds; what only some have is asked for as rowsbeside.h does ---
    virtual void SetDefaults() {}                         // of a new transaction; date and account are there
    virtual HRESULT AskBeforeSave() { return kOk; }       // kErrTold: the user doesn't want it this way
    virtual bool NumbersByKind() const { return false; }  // else each account has its own document numbers
    virtual bool HasNumberOfPayee() const { return false; }   // he gives it: only his own ones must differ
    virtual uint32_t FindHolderOf(const char* number) const;  // another transaction; 0: it is free
    virtual void Begun() {}  // read, saved or taken back, the record stands here as the next changes find it
    virtual HRESULT Validate() const { return kOk; }  // is it complete, and does it fit together?
    virtual void CompleteEntries() {}                 // before that: what goes without saying is put in
    virtual void PutOwnLines() {}  // just before it is stored: lines that only the company file sees
    virtual bool StoreWithSave() { return true; }  // more that is stored with it. False: nothing is
    virtual void Saved() {}                        // what follows from it; before it begins anew
    virtual HRESULT MayBeRemoved(bool /*byVoiding*/) const { return kOk; }  // kErrLinked: others depend on it
    virtual bool IsContent(const char* getter) const;  // entering it makes a new transaction worth keeping
    virtual std::unique_ptr<CCurrencyHelper> NewCurrencyHelper();
    void RecomputeHomeAmounts() override;                       // for another exchange rate or sum
    virtual void CompleteAmounts() { RecomputeHomeAmounts(); }  // before a save: they balance at home too

    // --- What somebody has chosen in the header stays, all else follows its name and its date ---
    virtual void TakeUpName() {}        // by ordinary setters: what it has from its name
    virtual void TakeUpDate();          // and from its date
    virtual bool HasRateOfDay() const;  // it follows its date
    void TakeUpDueDate();               // that its terms name; without terms at once
    Choices& GetChoices() const;

    // A void never changes again, saved or not. What is said about it stays open.
    HRESULT MayChange() const override;
    HRESULT MayPut(std::string_view getter) const override;
    void Stored(const char* getter) override;
    void Confirmed(std::string_view getter) override;
    void SetModified() override { m_isModified = true; }

  private:
    friend class CTarget;
    friend class CCurrencyHelper;
    friend class CARCreditCardPmtData;

    const TEditTag* EditRecord() const override { return m_edit; }
    uint32_t UnsavedTransaction() const override { return HasChanged() ? GetRecNum() : 0; }

    // What it remembers besides, and the steps of its operations (transactionwork.h). Add yours there: a line
    // changed here builds half of the program.
    struct Work;
    const std::unique_ptr<Work> m_work;

    TXNConfirm* m_confirm = nullptr;
    std::unique_ptr<CCurrencyHelper> m_currencyHelper;
    LockReturnInfoType m_lastLock;
    SerialLockMap* m_serialLocks = nullptr;
    BalType m_sourceAccountBalance;
    bool m_isMultiEntity = false;
    bool m_isModified = false, m_isRecording = false, m_isVoidedPaycheck = false;
    bool m_isPreloaded = false, m_keepsPreloaded = false;
    uint8_t m_isLaunchApproved = 0;
};
