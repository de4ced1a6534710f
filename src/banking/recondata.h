#pragma once
// What the windows of a reconciliation share.

#include "host/documents/postingmodel/reconciliation.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "src/framework/helplink.h"

enum ReconTextId : int32_t {
    kTextPayments = 1,
    kTextDeposits = 2,
    kTextCheckNumber = 5,
    kTextEnterEntries = 6,
    kTextForCard = 10,  // added to those above
    kTextPeriod = 19,
    kTextLastReconciled = 20,
    kTextLastReconciledLine = 21,
    kTextBeginningBalance = 22,
    kTextDiscrepancy = 23,
    kTextTitle = 24,
    kTextCardTitle = 25,
    kTextCardBalance = 26,
    kTextChangeTitle = 27,
    kTextNever = 28,
    kTextChooseStatement = 29,
    kTextOneUnit = 34,
    kTextUndoTitle = 39,
    kTextUndone = 40,
    kTextNotUndone = 41,
    kTextNothingToUndo = 42,
    kTextNotRecorded = 43,
};
Util::TString ReconText(int32_t id, const char* argument = "");

constexpr int32_t kWarnNotReconcilable = 99, kWarnRate = 141;
constexpr int16_t kTableOfTransactions = 7;

// --- Accounts ---

bool IsCardStyle(const CAccnt& account);  // what is owed on it is typed and shown positive
BalType AsShown(const CAccnt& account, const BalType& amount);  // and back again
Util::TString CurrencyCodeOf(const CAccnt& account);            // empty in a company with one currency
Util::TString WithCurrency(const CAccnt& account, const BalType& amount);

CAccnt FirstAccountToReconcile();
CAccnt AccountToReconcile(const CAccnt& wanted);  // else the last one, else the first
void OfferReconcilableAccounts(FormWinTag* window, int16_t field);
bool LockForReconciling(ReconciliationController& controller, const CAccnt& account);  // tells a refusal
void TellLockFailures(const TransLockErrorFlags& flags);

// --- The statement in progress ---

struct ReconDataTag {
    ReconciliationController controller;
    ReconDraft draft;

    const CAccnt& Account() const { return controller.GetAccount(); }
    void LoadReconAccountData();  // what was left unfinished, or what follows the last statement
    float ReconLookupExchangeRate(DateType32 date) const;
};

// False: cancelled. The account may be another one afterwards.
bool AskForStatement(ReconDataTag& data, HWND parent, bool isFirstTime);

// --- Small questions ---

enum class AdjustmentAnswer { kEnter, kReturn, kLeave };
AdjustmentAnswer AskForAdjustment(ReconDataTag& data, HWND parent);  // of the draft; may change its rate
bool AskForPaperStatementDate(DateType32& date, HWND parent);

// Which of the columns that can be hidden the two lists show.
class CustomizeColumnsDLG {
  public:
    CustomizeColumnsDLG();         // as the preferences have them
    int16_t DoModal(HWND parent);  // answers the button
    void ReconSaveColumnPrefs() const;

  private:
    static constexpr size_t kColumns = 5;
    uint8_t m_isShown[2 * kColumns];  // of the payments, then of the deposits
};

// --- When it is finished ---

void PayCardBalanceAfterRecon(const CAccnt& card, const BalType& endingBalance);

// --- Windows about an account ---

// The account is one that can be reconciled.
class ReconAccountDialog : public CFormIF {
  public:
  protected:
    explicit ReconAccountDialog(const CAccnt& account) : m_account(account) {}
    FieldEntry AccountField();

    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t id) override;
    virtual void RefreshInfo() = 0;

    static constexpr int16_t kAccountField = 4242;
    CAccnt m_account;
};

// Opens its window again with the company.
class ReconBatchCommand : public BatchCommand {
  public:
    static constexpr int16_t kReconcile = 7, kLocateDiscrepancies = 74;
    explicit ReconBatchCommand(int16_t type, int32_t account = 0) : BatchCommand(type), m_account(account) {}

    void Execute() override;
    void GetReadWriteInfo(void*& data, int32_t& size) override;
    BatchCommand* NewAndCopy() const override { return new ReconBatchCommand(*this); }

  private:
    int32_t m_account;
};
