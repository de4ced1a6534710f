#pragma once
// Make General Journal Entries: a date, a number and lines that each post a debit or a credit to an account.
// Below them a list offers the other entries of a period. Whether an entry balances is the journal's
// business; the window shows both totals and offers each new line what is missing.

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "src/framework/transactionform.h"

class CArguments;
class FieldEntry;
struct FOTxlTag;

class CGeneralJournalForm : public CTransactionForm {
  public:
    // The window of the edit record's entry, or of a new one. It takes the record over, whether a window
    // results or not. Whoever asks for it has seen that none is open.
    static HWND Create(TEditTag* edit, uint32_t recNum);
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);
    static HRESULT InitializeModule();
    static int32_t OnPrintMoneyBar(CTransaction* entry);  // prints a recorded entry without a window

    explicit CGeneralJournalForm(CGeneralJournal* journal);
    ~CGeneralJournalForm() override;

    CGeneralJournal* GetTransaction() const override {
        return static_cast<CGeneralJournal*>(CTransactionForm::GetTransaction());
    }

    // --- Its life, saving and reversing (journal.cpp) ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    int16_t OnGetFirstObj() override;
    int16_t GetRibbonWPFContainerID() override;
    void Getpreferenceforforms(char* text) override;
    bool OnGetData() override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    bool OnIsEditable(uint8_t* unused = nullptr) override;
    bool OnPreLockValidate() override;
    bool HandlePromptForClasses() override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t OnReverse();
    void OnDataChanged(int16_t objId) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override;
    void OnNotifyTransChanged(const CNotifyDataTransChanged* data) override;
    void OnNotifyPrefsChanged(const CNotifyDataPrefsChanged* data) override;

    // --- The lines (journaltable.cpp) ---
    void* OnTableAllocStringBuffer(TevraTableTag* table) override;
    void OnTableFreeStringBuffer(TevraTableTag* table, void* buffer) override;
    bool OnTableGetOffsets(TevraTableTag* table, int16_t columns) override;
    bool OnTableFooterGetOffsets(TevraTableTag* table, int16_t footer) override;
    int32_t OnTableGetStrings(TevraTableTag* table, void* buffer, int64_t row) override;
    int64_t OnTableGetItemCount(TevraTableTag* table) override;
    void OnTableGetHideMask(TevraTableTag* table, uint64_t* mask) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableInsertRow(TevraTableTag* table, int64_t row, int32_t count) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableValidateFieldFailed(TevraTableTag* table, int16_t column, HRESULT code) override;
    bool ShouldShowTax() override;
    BalType GetDebitColumnTotal() const { return GetTransaction()->GetTotals().debit; }
    BalType GetCreditColumnTotal() const { return GetTransaction()->GetTotals().credit; }

    // --- Currencies (journalcurrency.cpp) ---
    CCurrency GetCurrency() const;  // in which the amounts are shown and typed
    void SetupMultiCurrencyFields() override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override;
    bool OnDatePickDateClicked(int16_t objId, DateType32* date) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t objId) override;
    bool OnGetFieldCustomStaticText(int16_t objId, Util::TString& text) override;

    // --- The list of entries (journallist.cpp) ---
    void HandleListChange();

    // --- Commands, menus and printing (journalcommands.cpp) ---
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;
    int32_t OnPrint() override;

  private:
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);
    std::vector<FieldEntry> SetUpBinders();
    void PresetNewEntry();
    void ShowOrigin();
    void ShowTakenBack();
    void HandleFixedAssetMessages();
    void OnGotoTransfer();

    void ShowOptionalColumns();
    void SetDebitCreditColumnTotal();
    void AutoFillMemo(int32_t row);
    void SwitchNameAndTaxItem(TevraTableTag* table, int32_t row);

    CCurrency GetTableCurrency() const;  // the entry's own, which follows its accounts
    HRESULT SetCurrency(const CCurrency& currency, CBFunctor0 except);
    void KeepForeignAmounts();
    HRESULT BringBackForeignAmounts();
    HRESULT ValidateFormCurrencyToAccountCurrency(const CCurrency& currency) const;
    bool GetHomeCurrencyAdjustment() const { return GetTransaction()->GetHomeCurrencyAdjustment(); }
    HRESULT SetHomeCurrencyAdjustment(bool isAdjustment, CBFunctor0 except);
    void RefreshCurrencyElements();
    void ResetExchangeRateElement();
    void ResetTableHeaders();
    void ValidateAccountCurrency(int32_t row);

    void CreateList();
    int64_t ServeList(FormEventType event, FormObjTag* object, int64_t d1, int64_t d2);
    void ShowJournalList();
    void ToggleJournalList();
    void UpdateListSelection();
    void OnListRowChosen();
    int16_t GetListDateMacro() const { return m_listDates; }
    HRESULT SetListDateMacro(int16_t macro, CBFunctor0 except);

    // What the rows were in the foreign currency that was chosen before the home currency.
    struct ForeignAmounts {
        struct Row {
            const CTarget* line;
            BalType home, foreign;
        };
        CCurrency currency;
        float rate = 1.0f;
        bool isRateTyped = false;
        std::vector<Row> rows;
    };

    static inline std::optional<bool> s_wasAdjusting;  // the entry that was saved last

    ForeignAmounts m_foreignBefore;
    int32_t m_drawnRow = -1;  // that the table has bound last
    FOTxlTag* m_list = nullptr;
    int32_t m_listSelection = -1;
    int16_t m_listDates;
    bool m_isListShown, m_isListFilled = false, m_isListChangePending = false;
};
