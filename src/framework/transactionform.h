#pragma once
// The base of every transaction window: invoices, checks, transfers. It joins the form window, the
// transaction that is shown in it, and what happens there, as virtual operations with a default each. A form
// family derives from it, binds its fields, and overrides the operations that it cares about; as a rule it
// calls the base's own as well.
//
//   form = new CTransferForm(transfer);
//   FormWinCreateWithTxnView(GetTabrixInstance(), 22600, &CTransactionForm::FormProc, nullptr, recNum,
//                            TVIEW_TRANSFER, nullptr, form, fields);
//
// The form belongs to its window from then on, which deletes it on closing; when no window results, it is
// still its creator's. Which event calls which operation stands in eventtables.cpp. A window with tabs
// answers GetTransaction and GetHFormWin for the tab that is shown, so everything asks them.

#include <map>
#include <memory>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/ground/base/answers.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/screen/screenengine/records.h"

class CAccnt;
class CItem;
class CItemTarget;
class CKXNavBar;
class CSite;
class CTarget;
class CTransaction;
class CTransactionFormEdListChanged;
class CTransactionFormItemAccountChanged;
class CTransactionFormNewDay;
class CTransactionFormPrefsChanged;
class CTransactionFormTransChanged;
class ComboBox;
class EnteredCustomField;
class GDrawDeviceType;
class KXCommandMap;
class MenuInfo;
class NameHistorySubform;
class SpellCheckTransChangedHandler;
class TargType;
struct CNotifyDataAccntBalChanged;
struct CNotifyDataAccntColorChanged;
struct CNotifyDataItemAccntChanged;
struct CNotifyDataItemHistTargChanged;
struct CNotifyDataPasswordLevelChange;
struct CNotifyDataPrefsChanged;
struct CNotifyDataTransChanged;
struct CNotifyNewDay;
struct SetMenuStateTag;
struct TEditTag;
struct TableDrawInfoTag;

class CTransactionForm {
  public:
    explicit CTransactionForm(CTransaction* transaction);  // takes it over; null for a window without one
    CTransactionForm(const CTransactionForm&) = delete;
    CTransactionForm& operator=(const CTransactionForm&) = delete;
    virtual ~CTransactionForm();

    // --- Procedures for the form engine (eventtables.cpp). The window's reference value is the form. ---
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    static int64_t TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    // --- Window and transaction ---
    virtual CTransaction* GetTransaction() const { return m_transaction; }
    virtual FormWinTag* GetHFormWin() const { return m_window; }
    static TEditTag* GetTEditHandle(FormWinTag* window);  // of the form that the window shows
    HWND GetWindow() const;
    FormMgrTag* GetFormMgr() const;
    FormObjTag* GetFormObjHandle(int16_t objId) const;
    TevraTableTag* GetTableHandle(int16_t objId) const;
    TViewType GetView() const;  // without a transaction that of the record to show next
    bool IsNew() const;         // the window shows no stored record
    bool IsNotNew() const { return !IsNew(); }

    // --- Creating, loading and closing (transactionform.cpp) ---
    virtual bool OnCreate(FormWinTag* window, int64_t data);  // false gives the window up
    virtual void OnDestroy();                                 // deletes the form
    virtual FormCloseActionType OnClose();
    virtual bool OnGetData();  // loads the window's record
    virtual void OnSetInitValues(SetInitValueStateType) {}
    virtual int32_t OnUndo();  // 1 done, -1 refused
    void UpdateDisplay();      // last at creation: buttons, currency fields, attachments

    // --- Leaving a changed transaction (closing.cpp) ---
    virtual FormQueryCloseActionType OnQueryClose(int16_t button, bool force);
    virtual FormQueryCloseActionType ConfirmOkToEdit(bool movingOn, bool force);
    // `asked` is set when the user has chosen; else the general question follows.
    virtual YNC_Tag ShowOkToRecordMessage(bool* asked);

    // --- Locks and checks around a save (saving.cpp) ---
    virtual bool OnIsLocked();
    virtual bool OnIsEditable(uint8_t* unused = nullptr);  // takes the edit lock; a refusal was told
    virtual bool OnPreLockValidate();
    virtual bool OnLock();
    virtual bool OnPostLockValidate();
    virtual void OnUnlock();
    virtual bool HandleValidateReturn(HRESULT code);  // true: told the user
    virtual bool HandlePromptForClasses() { return true; }
    virtual void HandleCustomFieldFill(HRESULT) {}  // puts the cursor where a required field is empty

    // --- Saving (saving.cpp) ---
    virtual FormSaveReturnType OnSave(int16_t button);
    // Saves, and the window stays on the transaction; negative: nothing was saved, or it may not be edited.
    virtual int32_t SaveChangesAndContinueEdit(bool force, FormQueryCloseActionType* answer,
                                               bool checkSpelling, bool recheckEditable, bool evenUnchanged);
    int32_t SaveBeforePrint();  // negative: don't print
    virtual bool ForceSaveOnPrint();
    void AutoSpellCheck();
    bool GetNeedsSpellCheck() const;
    void SpellCheckOnNotifyTransChanged(const CNotifyDataTransChanged* data);

    // --- Moving between transactions, clicks and window state (navigation.cpp, accountantstate.cpp) ---
    virtual FormClickReturnType OnNew(int16_t* button);
    virtual FormClickReturnType OnNext(int16_t* button);
    virtual FormClickReturnType OnPrev(int16_t* button);
    void SetMasterRecId(int32_t recNum, int16_t* button);  // goes to that invoice
    virtual FormClickReturnType OnOK() { return kClickRecordAndClose; }
    virtual void OnCancel();
    virtual FormClickReturnType OnObjClick(int16_t objId, int64_t, int64_t, int16_t* button);
    virtual void OnRestart(int16_t button);
    virtual void OnRestarted() {}
    virtual void OnSetSaveButtons();
    void Activated(bool active);
    virtual void OnWinActivate(bool active);
    virtual void OnSaveDesktop(HWND window);
    virtual void GetNewSourceAccount(CAccnt* account);

    // --- Fields ---
    virtual int16_t OnGetFirstObj() { return 0; }  // 0: the layout's own
    virtual bool OnValidateField(int16_t, FormObjTag*, const void* /*value*/, bool /*mayTell*/,
                                 bool /*byUser*/) {
        return true;
    }
    virtual void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code);
    virtual void OnDataChanged(int16_t) {}
    virtual bool OnElementQuickAdded(int32_t recNum) { return m_quickAdded = recNum, false; }
    virtual bool OnDatePickDateClicked(int16_t, DateType32*) { return false; }
    virtual FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t) { return kNoStaticText; }
    virtual bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text);  // its currency's code
    virtual bool OnGetFieldCurrencyInfo(int16_t, int32_t& /*recNum*/) { return false; }
    virtual bool OnGetHapID(Util::TString* /*topic*/) { return false; }
    virtual bool OnIsFormDirty();

    // --- Menus, commands, keys and the strip of buttons ---
    virtual void OnSetMenuState(SetMenuStateTag* state);
    virtual bool OnDoMenuCommand(int16_t command);
    virtual MenuInfo* OnGetContextMenu(int16_t) { return nullptr; }
    virtual void OnFreeContextMenu(MenuInfo* menu);
    virtual void OnSetCommandContext(KXCommandMap* commands);  // formcommands.cpp
    virtual bool OnFillNavBar(CKXNavBar*) { return false; }
    virtual bool OnReloadNavBar() { return false; }
    virtual void OnNavBarDropDown(const Util::TString&, CKXNavBar*) {}
    virtual bool OnBeforeKey(KeyEvenInfoTag* key);
    virtual bool OnBeforeKey(KeyEvenInfoTag* key, int16_t /*object*/) { return OnBeforeKey(key); }
    virtual ResetObjType OnIsObjectResetAction(int16_t objId, ResetActionStateType state);
    virtual ResetObjType OnIsNavBarObjectResetAction(const char* command, ResetActionStateType state);
    virtual int32_t OnPrint() { return 0; }
    virtual int32_t OnMemorize();

    // --- What the program tells (formsubscribers.h) ---
    virtual void OnAddNotification();
    virtual void OnRemoveNotification();
    virtual CTransactionFormPrefsChanged* AddPrefsChangedHandler();
    virtual CTransactionFormEdListChanged* AddEdListChangedHandler();
    virtual CTransactionFormItemAccountChanged* AddItemAccountChangedHandler();
    virtual CTransactionFormTransChanged* AddTransChangedHandler();
    virtual void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data);
    virtual void OnNotifyTransChanged(const CNotifyDataTransChanged* data);
    virtual void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) {}
    virtual void OnNotifyItemAccountChanged(const CNotifyDataItemAccntChanged* data);
    virtual void OnNotifyAccountBalanceChanged(const CNotifyDataAccntBalChanged*) {}
    virtual void OnNotifyAccountColorChanged(const CNotifyDataAccntColorChanged*) {}
    virtual void OnNotifyItemHistoryChanged(const CNotifyDataItemHistTargChanged*) {}
    virtual void OnNotifyPasswordLevelChanged(const CNotifyDataPasswordLevelChange*) {}
    virtual void OnNotifyNewDay(const CNotifyNewDay*) { TakeUpNewDate(); }
    // Where nothing has been typed yet, the date is the one that new transactions begin with by now.
    void TakeUpNewDate();
    virtual bool OnIsMultiUserRefreshable() { return false; }
    virtual void OnMultiUserRefresh() {}

    // --- Line tables ---
    virtual void* OnTableAllocStringBuffer(TevraTableTag*) { return nullptr; }
    virtual void OnTableFreeStringBuffer(TevraTableTag*, void* /*buffer*/) {}
    virtual bool OnTableClearStringBuffer(TevraTableTag*, void* /*buffer*/) { return true; }
    virtual bool OnTableGetOffsets(TevraTableTag*, int16_t /*columns*/) { return false; }
    virtual int64_t OnTableGetItemCount(TevraTableTag*) { return 0; }
    // Where others can move the rows: the record number of a row's line, and the row of such a line.
    virtual uint32_t OnTableGetLine(TevraTableTag*, int64_t /*row*/) { return 0; }
    virtual int64_t OnTableFindLine(TevraTableTag*, uint32_t /*line*/) { return -1; }
    virtual void OnTableAdviseField(TevraTableTag*, int16_t /*column*/, CellAdvisor*) {}
    virtual void OnTableUnadviseField(TevraTableTag*, int16_t /*column*/, CellAdvisor*) {}
    virtual void OnTableActivateRow(TevraTableTag*, int64_t /*row*/) {}
    virtual bool OnTableInsertRow(TevraTableTag*, int64_t /*row*/, int32_t /*count*/) { return true; }
    virtual bool OnTableAddRow(TevraTableTag* table, int64_t row, int32_t count) {
        return OnTableInsertRow(table, row, count);
    }
    virtual bool OnTableDeleteRow(TevraTableTag*, int64_t /*row*/, int32_t /*count*/) { return true; }
    virtual int32_t OnTableGetNumToDel(TevraTableTag*, int64_t /*row*/) { return 0; }
    virtual bool OnTableValidateField(TevraTableTag*, PopValidateInfo*, const void* /*value*/) {
        return true;
    }
    virtual void OnTableValidateFieldFailed(TevraTableTag*, int16_t /*column*/, HRESULT) {}
    virtual void OnTableDataChanged(TevraTableTag*, int64_t /*row*/, int16_t /*column*/) {}
    virtual bool OnTableValidateRow(TevraTableTag*, PopValidateRowInfo*, int32_t) { return true; }
    virtual bool OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column);
    virtual void OnTableGetHideMask(TevraTableTag*, uint64_t* /*mask*/) {}
    virtual int32_t OnTableGetFormattingInfo(TevraTableTag*, int64_t /*row*/, int16_t /*column*/) {
        return -1;
    }
    virtual bool OnTableBeforeKey(TevraTableTag*, int16_t /*column*/, KeyEvenInfoTag*) { return false; }
    virtual FOEditCustomStaticTextStyleTag OnTableFieldHasCustomStaticText(TevraTableTag*, int16_t) {
        return kNoStaticText;
    }
    virtual bool OnTableGetFieldCustomStaticText(TevraTableTag*, int16_t, Util::TString&) { return false; }

    // The list that drops from a cell.
    virtual int32_t OnTableGetUserFieldCount(TevraTableTag*, int64_t /*row*/, int16_t /*column*/) {
        return 0;
    }
    virtual void OnTableGetUserFieldLabel(TevraTableTag*, int64_t /*row*/, int16_t /*entry*/, char*) {}
    virtual void OnTableGetUserFieldValue(TevraTableTag*, int64_t /*row*/, int16_t /*entry*/, char*) {}
    virtual int32_t OnTableGetSelectionFieldJustification(TevraTableTag*, int64_t /*row*/, int16_t /*column*/,
                                                          int16_t /*entry*/, int16_t /*listColumn*/) {
        return 0;
    }
    virtual int16_t OnTableGetSelectionListWidth(TevraTableTag*, int64_t /*row*/, int16_t /*column*/) {
        return 0;
    }
    virtual void OnTableGetSelectionListTabStops(TevraTableTag*, int64_t /*row*/, int16_t /*column*/,
                                                 int16_t* /*stops*/) {}

    // The fields below a table.
    virtual bool OnTableFooterGetOffsets(TevraTableTag*, int16_t) { return false; }
    virtual bool OnTableFooterIsEditable(TevraTableTag*) { return false; }
    virtual void OnTableFooterDataChanged(TevraTableTag*, int16_t /*field*/) {}
    virtual void OnTableFooterValidateFieldFailed(TevraTableTag*, int16_t /*field*/, HRESULT) {}
    virtual FOEditCustomStaticTextStyleTag OnTableFooterFieldHasCustomStaticText(TevraTableTag*, int16_t) {
        return kNoStaticText;
    }
    virtual bool OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t, Util::TString&) {
        return false;
    }
    virtual void SetupTableFooterFields() {}

    // --- Tables of items and accounts (linetables.cpp) ---
    enum EClassRules : int32_t {
        kClassesOptional = 1,
        kClassesOnAllLines = 2,
        kClassesBelowFirstLine = 3,
        kClassesOnDiscounts = 4,
    };
    bool AreTransactionClassesDefined(EClassRules rule);
    static bool IsPurchaseTxn(TViewType view);
    int32_t GetItemTableObjId();                   // 0: the kind has no table of items
    FormObjTag* GetHTableObj(FormWinTag* window);  // its object, null without one
    TevraTableTag* GetHTable(FormWinTag* window);
    static void ChangeToItemTab(FormWinTag* window);  // where items and expenses share the room
    bool IsTableRefreshNeeded(TevraTableTag* table);  // a quantity is being typed in it
    void TxnTableFooterObjSetFontWithColor(int16_t tableObjId, int16_t footerObjId, HFONT font,
                                           int16_t colour);  // 0: its colour stays
    void SortTable(int32_t columnId, bool ascending);        // for good (linesorting.cpp)
    void ResetSorting();
    virtual int32_t OnTableGetStrings(TevraTableTag* table, void* buffer, int64_t row);
    virtual bool OnTableGetHighlightLineFlag(TevraTableTag* table, int32_t row, int32_t column);
    virtual int64_t OnHeaderClick(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                  int64_t d1, int64_t d2);
    virtual void SetFormObjColorToAccountColor(int16_t objId);

    // --- Ids of objects and columns, for the forms that have them ---
    virtual int16_t GetRibbonWPFContainerID() { return 0; }
    virtual int16_t GetItemTableID() { return 344; }
    virtual int16_t GetTableObjID() { return 1; }
    virtual int16_t GetQuantityColumnObjID() { return 2; }
    virtual int16_t GetItemColumnObjID() { return 0; }
    virtual int16_t GetDescriptionColumnObjID() { return 1; }
    virtual int16_t GetTaxCodeLabelID() { return 0; }
    virtual int16_t GetTaxCodeFieldID() { return 0; }
    virtual int16_t GetAmntInclTaxFieldID() { return 0; }
    virtual int16_t GetEditTaxButtonObjID() { return 0; }
    virtual int16_t GetTaxAmountID() { return 0; }
    virtual int16_t GetTax1TotalLabelID() { return 0; }
    virtual int16_t GetTax1NonEditFieldID() { return 0; }
    virtual int16_t GetTax1EditableFieldID() { return 0; }
    virtual int16_t GetTax2TotalLabelID() { return 0; }
    virtual int16_t GetTax2NonEditFieldID() { return 0; }
    virtual int16_t GetTax2EditableFieldID() { return 0; }
    virtual int16_t GetTotalFieldID() { return 0; }
    virtual int16_t GetTotalLabelID() { return 0; }
    virtual int32_t WhichCustomFieldIsThisTableColumn(int16_t /*column*/) { return -1; }

    // --- Sales tax (taxfields.cpp) ---
    virtual bool ShouldShowTax() { return false; }
    bool RibbonShowAmtIncTaxes();  // the strip offers amounts with their tax
    virtual bool ShouldShowTaxColumnTable();
    virtual void SetupTaxFields(bool unused);
    virtual void SetupTotalTaxFields();
    virtual FormMgrTag* GetTotalTaxFormMgrHandle();
    virtual void SetAmntInclTaxOnTxn();
    virtual void SetAmntInclTaxOnPrefs();
    virtual void SetupEditOrViewButton(FormMgrTag* manager, bool enable, bool isNoPost);
    virtual void SetupTaxTotalLabels(FormMgrTag* manager, int32_t maxFields, int32_t taxLines);
    virtual void SetTaxTargetLabels(Util::TString& first, Util::TString& second);
    virtual void SetupTax1TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxLines, bool isNoPost);
    virtual void SetupTax2TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxLines, bool isNoPost);

    // --- Attachments and notes (attachments.cpp) ---
    bool GetHasAttachments();  // and tells the ribbon
    virtual void UpdateAttachmentButton();
    virtual int32_t OnSaveBeforeAttaching();
    virtual int32_t OnAttach();
    virtual int32_t OnAttachWithContext(uint8_t& hasAttachments);
    virtual int32_t OnShowTxnNotes();

    // --- Asking the accountant (askaccountant.cpp) ---
    virtual int32_t OnSaveBeforeAccntChat();  // 0: it is recorded, and he may be asked

    // --- Paying a bill (billpayment.cpp) ---
    virtual int32_t OnSaveBeforePayingBill();
    virtual int32_t OnPayBill();
    virtual int32_t OnSchedulePayments();
    virtual int32_t OnPaymentStatus();

    // --- Journal entries from and to other programs (journalexchange.cpp) ---
    virtual int32_t OnSendGJE();
    virtual int32_t OnImportGJE();

    virtual int32_t OnBarcodeReceived(FormWinTag* window, const char* text);  // barcodes.cpp; 1: handled

    // --- Serial and lot numbers of a line (serialnumbers.cpp) ---
    // All checks of numbers and expiry dates answer 1 when the line passes. What becomes of a line that
    // doesn't, its form decides; the user hears of it where `tells` is 1 and the company wants it told.
    // `warning`, which may be null, receives what he was warned of.
    enum UserActionOnDuplicateLotOrSNPopup : int32_t {
        kNothingChosen = 0,
        kChangeLotNumber = 1,
        kChangeQuantity = 2,
        kNumbersRefused = 3,
    };
    static bool IsSLNValidationApplicableOnTransactionType(TViewType view);
    static bool IsSerialLotMandatoryCheckApplicable(const CItem& item, CTransaction* transaction);
    bool ShouldDoSerialLotNumberValidationForLineItem(CItemTarget* line);  // before those that follow
    // As many as there are units?
    static uint8_t GeneralSerialOrLotNumberValidation(TViewType view, const Util::TString& numbers,
                                                      const uint64_t& units, const CItem& item,
                                                      const CSite& site, uint8_t mandatory, uint8_t tells,
                                                      Util::TString* warning);
    // That, and none of them on another line?
    static uint8_t GeneralSerialOrLotNumberValidation(CItemTarget* line, uint8_t tells,
                                                      Util::TString* warning,
                                                      UserActionOnDuplicateLotOrSNPopup* action);
    static uint8_t DuplicateSerialNumberValidation(const Util::TString& numbers, const CItem& item,
                                                   uint8_t mandatory, uint8_t tells, Util::TString* warning);
    static uint8_t DuplicateSerialNumberValidationHelper(std::vector<Util::TString>& numbers,  // gets sorted
                                                         const CItem& item, uint8_t mandatory, uint8_t tells,
                                                         Util::TString* warning,
                                                         UserActionOnDuplicateLotOrSNPopup* action);
    static void ShowDuplicateLotNumError(const CItem& item, UserActionOnDuplicateLotOrSNPopup* action);
    static void ShowSLNMandatoryErrorMessage(Util::TString text, int16_t message);

    // --- Against the stock (stockchecks.cpp). `storedLine` is the line as it was stored, null for a new one:
    // what it had then is not checked again. ---
    static uint8_t IncomingSerialOrLotNumberValidation(const Util::TString& numbers,
                                                       const Util::TString& oldNumbers, const CItem& item,
                                                       const CSite& site, const CSite& bin,
                                                       bool sameItemAndSite, uint8_t mandatory, uint8_t tells,
                                                       Util::TString* warning);
    static uint8_t IncomingSerialOrLotNumberValidation(CItemTarget* line, TargType* storedLine, uint8_t tells,
                                                       Util::TString* warning);
    static uint8_t OutgoingSerialOrLotNumberValidation(const Util::TString& numbers,
                                                       const Util::TString& oldNumbers, const CItem& item,
                                                       const CSite& site, const CSite& bin,
                                                       const uint64_t& units, bool sameItemAndSite,
                                                       bool isTransfer, uint8_t mandatory, uint8_t tells,
                                                       Util::TString* warning);
    static uint8_t OutgoingSerialOrLotNumberValidation(CItemTarget* line, TargType* storedLine, uint8_t tells,
                                                       Util::TString* warning);
    static void RemoveOldSerialNumbers(std::vector<Util::TString>& numbers,
                                       std::vector<Util::TString>& oldNumbers);

    // --- Expiry dates of the numbers (expirydates.cpp) ---
    static bool IsExpDateValidationApplicableOnTransactionType(TViewType view);
    static bool IsExpDateWarnCheckApplicable(const CItem& item, TViewType view);
    static bool IsExpDateMandatoryCheckApplicable(const CItem& item, CTransaction* transaction);
    static uint8_t GeneralExpDateValidation(TViewType view, DateType32 date, const CItem& item,
                                            const CSite& site, uint8_t mandatory, uint8_t tells,
                                            Util::TString* warning);
    static uint8_t GeneralExpDateValidation(CItemTarget* line, uint8_t tells, Util::TString* warning);
    virtual void HandleExpDateUpdateError(CItemTarget* line, int64_t row);  // the user changed the date
    virtual void ShowExpDateUpdateError(CItemTarget* line, DateType32 oldDate, int64_t row);
    virtual void RefreshExpDateColumn(CItemTarget* line, int64_t row);  // of the same number on other lines

    // --- A line for each expiry date (expirysplitting.cpp) ---
    uint8_t SplitLineForSnByExp(TevraTableTag* table, int32_t row);  // 1: there are more lines now
    // Answers the numbers that the line gets, and keeps the dates of the new ones for the save.
    virtual Util::TString UpdateSNExpDateMap(CItem item, Util::TString numbers, Util::TString site,
                                             Util::TString oldNumbers, std::map<Util::TString, bool>& marks,
                                             bool* changed, bool openDialog);

    // --- Copying a line ---
    virtual void SetTransTarget(CTarget*) {}
    virtual void SetTransTargetRow(int64_t) {}
    virtual CTarget* GetTransTarget() { return nullptr; }
    virtual int64_t GetTransTargetRow() { return -1; }
    virtual bool AllowAddExistingMultipleItems() { return false; }
    virtual bool MaybeAddExistingMultipleItems() { return false; }

    // --- First-use tips (firstusetips.cpp) ---
    virtual int64_t OnIsFtuAvailable(FormWinTag* window, FormEventType event, FormObjTag* object,
                                     int16_t objId, int64_t d1, int64_t d2);
    virtual int64_t OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                 int64_t d1, int64_t d2);
    virtual int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                 int64_t d1, int64_t d2);
    // --- Cells of the fields that the company defined (customfieldcells.cpp) ---
    virtual void OnEnterTableField(TevraTableTag* table, int64_t row, int16_t column);
    virtual void OnExitTableField(TevraTableTag* table, int64_t row, int16_t column);

    // --- Layout, background and ribbon (ribbon.cpp, background.cpp) ---
    virtual void RefreshRibbon();
    virtual void FormResizeOnRibbonMinimize(bool minimized, bool moveContainer);
    virtual void OnResize(uint16_t width, uint16_t height);
    virtual void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device);
    virtual void OnTogglePrintLater();
    virtual bool GetIsRibbonMinimizedState() { return m_isRibbonMinimized; }
    virtual void SetIsRibbonMinimizedState(bool minimized) { m_isRibbonMinimized = minimized; }
    virtual int64_t OnObjsRepositioned() { return 0; }
    virtual void SetWindowTitle() {}
    virtual void SetupMultiCurrencyFields() {}
    virtual void Getpreferenceforforms(char* text) { *text = 0; }  // its part of the ribbon's first text
    // To the strip of commands of a window, as "key=value" texts.
    static int64_t SendMessageToRibbon(HWND container, UINT message, WPARAM view, LPARAM text);
    void TellRibbon(const char* state);  // nothing in a window without one
    void TellRibbon(const char* format, int32_t value);

    // --- Windows that are hidden instead of closed (hiddenforms.cpp) ---
    static bool GetPerfCloseTabrix() { return m_PerfCloseTabrix; }  // true: they close for good
    static void SetPerfCloseTabrix(bool off);
    FormCloseActionType PerfHideFormOnClose();
    static void PerfCloseAllHidenTabrixs();

    // --- What the form remembers ---
    TxnRecordIDType GetNextTrans() const { return m_nextTransaction; }  // what the next restart shows
    void SetNextTrans(TxnRecordIDType next) { m_nextTransaction = next; }
    bool GetSigificantTxnChange() const { return m_isSignificant; }
    void SetSignficantTxnChange(bool significant) { m_isSignificant = significant; }
    bool IsElementQuickAdded(int32_t recNum) const { return m_quickAdded == recNum; }
    void ResetQuickAdded() { m_quickAdded = 0; }
    // Off while a step needs the transaction recorded: the user may record it or cancel, not drop his
    // changes.
    bool GetAllowRevertDuringSave() const { return m_allowsRevertDuringSave; }
    void SetAllowRevertDuringSave(bool allow) { m_allowsRevertDuringSave = allow; }
    bool IsSendEmailWithAttachments() const { return m_emailsAttachments; }
    void SetEmailWithAttachments(bool emails) { m_emailsAttachments = emails; }
    NameHistorySubform* CreateNameHistorySubform();  // the same one at every call
    NameHistorySubform* GetNameHistorySubform() const { return m_historyPanel.get(); }

  protected:
    // What the procedures do, also for a form without a window of its own.
    int64_t ServeEvent(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId, int64_t d1,
                       int64_t d2);
    int64_t ServeTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    std::unique_ptr<ComboBox> m_serialNumbers;  // drop-down of a line table; the form that has one makes it

  private:
    int32_t StoreHasAttachments(uint8_t hasAttachments);
    int32_t RecordInPlace(bool checkSpelling, bool recheckEditable);
    int32_t ShowStoredAgain();
    bool RecordForChat();
    bool IsStuck() const;
    void CreateAccountantCondition();
    void DisableAccountantCommands();

    static inline bool m_PerfCloseTabrix = false;
    static inline bool bAMCMenuConstrictorCreated = false;
    static inline int32_t ownerIdForAMCMenu = 0;

    FormWinTag* m_window = nullptr;
    CTransaction* const m_transaction;
    TxnRecordIDType m_nextTransaction;
    int16_t m_closeButton = 0;  // while the form is asked whether it may be left
    int32_t m_quickAdded = 0;
    bool m_isSignificant = false;  // the changes are more than print and send marks
    bool m_allowsRevertDuringSave = true;
    bool m_isSpellingChecked = false;  // since the last change
    bool m_emailsAttachments = false;
    bool m_isRibbonMinimized = false;

    // Of the line table.
    bool m_isSortConfirmed = false, m_sortsAscending = true;
    int32_t m_sortColumn = -1;
    std::unique_ptr<EnteredCustomField> m_enteredField;  // null: the cursor is elsewhere

    std::unique_ptr<CTransactionFormEdListChanged> m_edListSubscriber;
    std::unique_ptr<CTransactionFormPrefsChanged> m_prefsSubscriber;
    std::unique_ptr<CTransactionFormItemAccountChanged> m_itemAccountSubscriber;
    std::unique_ptr<CTransactionFormTransChanged> m_transSubscriber;
    std::unique_ptr<CTransactionFormNewDay> m_newDaySubscriber;
    std::unique_ptr<SpellCheckTransChangedHandler> m_spellingSubscriber;
    std::unique_ptr<NameHistorySubform> m_historyPanel;
};
