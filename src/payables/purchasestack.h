#pragma once
// What the windows of bills, of checks and of card charges have in common. Each shows one transaction at a
// time on the tab of its kind, makes a tab when it is first needed, steps through the transactions of its
// kinds, and takes the locks around printing.
//
// Which tabs a window has stands in its layout; what each of them shows is one row in the file of its form:
//
//   const PurchaseTab kTab(471, TVIEW_BILLCHECK, &CBillPmtCheckForm::Create, PurchaseTab::kNextOfFirstTab);
//
// A form's layout has no title, strip or container: it fills the window, 950 by 540 at the least, with the
// buttons 51, 63 and 64. Commands of its own it adds in OnSetCommandContext, before it calls its base's.

#include <functional>
#include <memory>

#include "host/ground/base/editrecord.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/stack.h"
#include "src/payables/payableobjects.h"

struct PurchaseTab {
    // The record is never null and is loaded later. Null: nothing was made, and it stays the stack's.
    using Maker =
        std::function<CTransactionSubForm*(CTransactionForm* stack, TEditTag* edit, uint32_t recNum)>;
    // After one that is begun elsewhere, like a bill payment, New is of the first tab's kind.
    enum Next { kNextOfItsKind, kNextOfFirstTab };

    PurchaseTab(int16_t tabId, TViewType shownView, Maker maker, Next tabNext = kNextOfItsKind);

    const int16_t id;
    const TViewType view;
    const Maker make;
    const Next next;
};

// The maker of a form that is constructed from its stack and a transaction of its kind.
template <class Form, class Kind, class Confirm = TXNConfirmUI>
CTransactionSubForm* MakeTabForm(CTransactionForm* stack, TEditTag* edit, uint32_t /*recNum*/) {
    auto confirm = std::make_unique<Confirm>();
    Kind* transaction = nullptr;
    if (FAILED(Kind::Create(edit, confirm.get(), &transaction))) return nullptr;
    confirm.release();  // the transaction's from now on
    return new Form(stack, transaction);
}

// Of an edit record's first word of flags: a new transaction shows its items first.
constexpr uint32_t kBeginsOnItems = 0x800000;

// The window is used again: what opens it says where it begins, not its last use.
inline void SetFirstTab(TEditTag& edit, int32_t menuItem) {
    const bool isForItems = menuItem == PayableObjects::kMenuItemsWithBill;
    edit.bits.word1 = (edit.bits.word1 & ~kBeginsOnItems) | (isForItems ? kBeginsOnItems : 0);
}

// Adds the program's command that opens the window on a transaction of the kind.
bool AddOpeningCommand(const char* name, int32_t (*open)(const CArguments&, const KXCommandMap*));
template <TViewType view, int32_t menuItem>
bool AddOpeningCommand(const char* name) {
    return AddOpeningCommand(name, [](const CArguments& arguments, const KXCommandMap* map) {
        int32_t result = kOk;
        EditTransWithArgs(view, menuItem, arguments, map, result);
        return result;
    });
}

class CPurchaseStack : public CStack {
  public:
    ~CPurchaseStack() override;

    // --- Tabs ---
    int16_t GetTabIDForView(TViewType view) override;  // -1: the window doesn't show that kind
    int16_t GetCreateTabID();                          // on which New begins
    TEditTag* GetTEditHandleForView(FormWinTag* window, TViewType view) override;
    int32_t OnGetStartTab(SubTabTag* tabs) override;
    bool OnInitSubForm(SubTabTag* tabs, int16_t tab, SubFormTag* subForm) override;
    void ActivateTab(TViewType view) override;
    void SetTEditHandle(TEditTag* edit) override;
    void SetView(TViewType view) override;

    // --- A bill becomes a credit or a receipt, a charge a credit: the same record on another tab ---
    bool SwitchKind(TViewType view);  // false: it stays as it is, and the user knows why
    bool UndoSwitch();                // false: it is of the kind that it was loaded as
    // Of the switch that has just restarted the window.
    struct Switch {
        int16_t clicked = 0;  // the object that asked for it; 0: there was none
        int16_t lines = 0;    // the tab of lines that was shown
    };
    const Switch& GetSwitch() const { return m_switch; }

    // --- Its window ---
    bool OnCreate(FormWinTag* window, int64_t data) override;
    bool OnGetData() override;
    void OnRestarted() override;
    int32_t OnUndo() override;
    void SetWindowTitle() override;
    FormClickReturnType OnNext(int16_t* button) override;
    FormClickReturnType OnPrev(int16_t* button) override;

    // --- Menus, commands and the strip ---
    void OnSetMenuState(SetMenuStateTag* state) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    int16_t GetRibbonWPFContainerID() override { return m_look.strip; }

    void OnAddNotification() override;
    void OnRemoveNotification() override;

  protected:
    struct Look {
        int16_t layout, strip;
        int32_t bar, contextMenu;
    };
    CPurchaseStack(const Look& look, TEditTag* edit, uint32_t recNum, TViewType view);  // takes the record
    // The window that is open already, else a new one, which takes the stack over. Null: there is none.
    static HWND Open(std::unique_ptr<CPurchaseStack> stack);

    // --- What a window adds ---
    virtual TViewBitset GetSteppedViews() const = 0;  // by Previous and Next
    virtual bool TitleNamesAccount() const { return true; }
    virtual void ShowStrip();

    int16_t GetActiveTab() const;
    Util::TString DescribeLineButtons() const;  // for the strip: what the company has beside the lines

    // Next, Previous, Save and the like, under names that begin like this: "check_".
    static void AddStackCommands(KXCommandMap* commands, const char* prefix);

    // --- Printing the transaction that is shown ---
    struct PrintSteps {
        int32_t nothingToPrint;          // warning for an untouched new one
        std::function<bool()> confirm;   // null: nothing is asked
        std::function<HRESULT()> print;  // under the locks of transaction and account
        const char* failure;             // for the log
        bool isCopy = false;             // of what is stored: nothing changes, so no lock is needed
    };
    int32_t Print(const PrintSteps& steps);

  private:
    struct Subscribers;
    const PurchaseTab* FindTab(TViewType view) const;
    CTransactionSubForm* FormOfTab(int16_t tab) const;
    TEditTag* TakeRecordFor(TViewType view);
    CTransaction* TransactionFor(TViewType view);
    bool IsFilledBeforehand(TViewType view);
    TViewType ViewToShow(TxnRecordIDType asked);
    bool HasSourceAccount();
    HRESULT PrintLocked(const PrintSteps& steps);

    const Look m_look;
    TEditTag* m_waiting;  // for the tab of its kind, which is not made yet
    Switch m_switch;
    std::unique_ptr<Subscribers> m_subscribers;
};
