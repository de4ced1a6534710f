// The Transfer Funds window where a script does not reach: preferences, rights, and what becomes of accounts
// while it is open. What its user does day by day stands in plays/.
#include "src/banking/transfer.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "src/banking/transferobjects.h"
#include "tests/framework/transferwindow.h"

using namespace TransferObjects;

namespace {

// The user's steps are called straight from the test, while changes made behind the user's back,
// to preferences, accounts or the transaction, go through ScriptThread::Step.
struct TransferFunds : FormTest {
    void Open(const char* command = "kxw:transfer") { Run(command); }
    void TypeTransfer(const char* amount) {
        user.Type("TRANSFER FUNDS FROM", "Checking");
        user.Type("TRANSFER FUNDS TO", "Savings");
        user.Type("TRANSFER AMOUNT", amount);
    }
    static bool IsShown(int16_t object) { return FormWinObjIsVisible(FrontFormWindow(), object); }
    // Finds the transaction by way of the form kept in the front window's reference value. The
    // casts check nothing, so this may only be called while a transfer window is in front.
    static CTransfer& Transfer() {
        auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(FrontFormWindow()));
        return static_cast<CTransfer&>(*form->GetTransaction());
    }
    template <class Change>
    static void ChangePreferences(Change change) {
        ScriptThread::Step([&] { change(*PrefGetPrefHandle()); });
    }
};

TEST_F(TransferFunds, ShowsOnlyWhatTheCompanyUses) {
    Open();
    for (int16_t object : {kClass, kClassLabel, kCurrency, kCurrencyLabel, kRate, kRateLabel, kOnline})
        EXPECT_FALSE(IsShown(object)) << object;
    EXPECT_TRUE(IsShown(kCurrencySign));
    // Classes are switched on while the window is open and must appear in it at once. Multiple
    // currencies are switched on between two windows, so only the opening is tested for them.
    ChangePreferences([](PrefsTag& prefs) { prefs.SetUseClasses(true); });
    EXPECT_TRUE(IsShown(kClass) && IsShown(kClassLabel));
    user.Close();

    ChangePreferences([](PrefsTag& prefs) { prefs.SetUseMultiCurrency(true); });
    Open();
    EXPECT_TRUE(IsShown(kCurrency) && IsShown(kRate));
    // The sign beside the amount gives way to the currency field; the two don't show together.
    EXPECT_FALSE(IsShown(kCurrencySign));
}

TEST_F(TransferFunds, BalancesAreForThoseWhoMaySeeThem) {
    auto tellRights = [] {
        ScriptThread::Step([] {
            const CNotifyDataPasswordLevelChange news;
            CNotify<CNotifyDataPasswordLevelChange>::NotifyAll(&news);
        });
    };
    Open();
    {
        // The right is withheld until the end of this block. The window learns of a change by the
        // notification, so it is sent once inside the block and once after it.
        const WithheldRight balances(WithheldRight::kBalances);
        tellRights();
        EXPECT_FALSE(IsShown(kFromBalance) || IsShown(kFromBalanceLabel));
    }
    tellRights();
    EXPECT_TRUE(IsShown(kFromBalance) && IsShown(kFromBalanceLabel));
}

TEST_F(TransferFunds, BeginsWithTheAccountOfTheCommand) {
    // The command names the account by its record number. It becomes the one the money leaves,
    // hence -5.00 for Savings at the end.
    Open(("kxw:transfer?Account=" + std::to_string(savings.GetRecNum())).c_str());
    user.Expect("TRANSFER FUNDS FROM", "Savings");
    user.Type("TRANSFER FUNDS TO", "Checking");
    user.Type("TRANSFER AMOUNT", "5");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking 5.00, Savings -5.00");
}

TEST_F(TransferFunds, AnAccountThatNoLongerFitsLeavesTheTransferButNotADeletedOne) {
    CAccnt loan = MakeAccnt("Loan", KxEnumerations::kAccntLongTermLiability),
           vault = MakeAccnt("Vault", KxEnumerations::kAccntBank);
    Open();
    user.Type("TRANSFER FUNDS FROM", "Loan");
    user.Type("TRANSFER FUNDS TO", "Vault");
    auto change = [](CAccnt& account, auto act) {
        ScriptThread::Step([&] {
            // A failed ASSERT leaves only the inner lambda: the account then stays as it is, and
            // the lock that wasn't obtained isn't released.
            ASSERT_TRUE(account.AcquireWriteLock(nullptr));
            act(account);
            account.ReleaseWriteLock();
        });
    };
    // The window holds on to the account and not to the typed name, so the field shows the new
    // name.
    change(vault, [](CAccnt& account) { account.SetName("Safe"), account.Save(); });
    user.Expect("TRANSFER FUNDS TO", "Safe");
    // An expense account can't take part in a transfer, so its field is emptied while the other
    // one stays.
    change(vault, [](CAccnt& account) { account.SetType(KxEnumerations::kAccntExpense), account.Save(); });
    user.Expect("TRANSFER FUNDS TO", "");
    user.Expect("TRANSFER FUNDS FROM", "Loan");
    // Deletion, unlike the change of type, leaves the name in the field. The refusal comes when
    // the transfer is saved, with a message that names the account.
    change(loan, [](CAccnt& account) { account.Delete(); });
    user.Expect("TRANSFER FUNDS FROM", "Loan");
    user.Type("TRANSFER FUNDS TO", "Savings");
    user.Type("TRANSFER AMOUNT", "5");
    user.Click("Save & Close");
    user.ExpectMessage("Loan was deleted");
    user.Answer("OK");
}

TEST_F(TransferFunds, AMergedAccountGivesWayToTheOneThatTookItsPlace) {
    Open();
    TypeTransfer("5");
    // Nothing is really merged: the notification is made by hand, with savings as the account that
    // goes and card as the one that replaces it. That the field now stands for Card, and doesn't
    // just show it, is seen from the balances after saving.
    CNotifyDataEdListElementForUI merged;
    merged.kind = kEdListMerged;
    merged.element = &savings;
    merged.replacement = &card;
    ScriptThread::Step([&] { CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&merged); });
    user.Expect("TRANSFER FUNDS TO", "Card");
    user.Click("Save & Close");
    EXPECT_EQ(Balances(), "Checking -5.00, Card 5.00");
}

TEST_F(TransferFunds, TheClosedPeriodNeedsItsPassword) {
    // CreateDate takes day, month and year, while the window takes the month first. December 30 is
    // one day before the closing date, so the transfer falls into the closed period.
    ScriptThread::Step([] { SetClosingDate(CreateDate(31, 12, 2025), "Ledger 25"); });
    Open();
    TypeTransfer("5");
    user.Type("DATE", "12/30/2025");
    user.Click("Save & Close");
    // Cancelling keeps the window open with its amount and records nothing; the empty text means
    // that no account has a balance. The same transfer then goes through with the password.
    user.Answer("Cancel");
    user.Expect("TRANSFER AMOUNT", "5.00");
    EXPECT_EQ(Balances(), "");
    user.Click("Save & Close");
    user.Answer("Ledger 25");
    EXPECT_EQ(Balances(), "Checking -5.00, Savings 5.00");
}

TEST_F(TransferFunds, AMissingClassIsAskedForWhereTheCompanyWantsOne) {
    // Both settings are needed: one shows the class field, the other asks when it is left empty.
    // "Go Back" records nothing, and "Record Anyway" saves without a class.
    ChangePreferences([](PrefsTag& prefs) { prefs.SetUseClasses(true), prefs.SetPromptClasses(true); });
    Open();
    TypeTransfer("5");
    user.Click("Save & Close");
    user.Answer("Go Back");
    EXPECT_EQ(Balances(), "");
    user.Click("Save & Close");
    user.Answer("Record Anyway");
    EXPECT_EQ(Balances(), "Checking -5.00, Savings 5.00");
}

// No bank is connected, but the window knows both states.
TEST_F(TransferFunds, OnlineTransfersHaveFieldsOfTheirOwn) {
    Open();
    auto setState = [](OnlineStateType state) {
        // The state is set on the transaction itself, and the open window has to rearrange its
        // fields in response.
        ScriptThread::Step([state] { Transfer().SetOnlineState(state); });
    };
    // Waiting to be sent: the online account fields take the place of the ordinary ones, and the
    // date gives way to the choice of the next business day.
    setState(OLSTATE_SEND);
    EXPECT_TRUE(IsShown(kOnlineFrom) && IsShown(kOnlineTo) && IsShown(kNextBusinessDay));
    EXPECT_FALSE(IsShown(kFromAccount) || IsShown(kToAccount) || IsShown(kDate));
    // Once sent, the ordinary account fields are back, joined by the sent date and the number, and
    // the amount can no longer be edited.
    setState(OLSTATE_SENT);
    EXPECT_TRUE(IsShown(kFromAccount) && IsShown(kToAccount) && IsShown(kSentDate) && IsShown(kNumber));
    EXPECT_FALSE(FormWinObjIsEnabled(FrontFormWindow(), kAmount));
    // Going back must undo both changes, the exchanged fields and the locked amount.
    setState(OLSTATE_NOTONLINE);
    EXPECT_TRUE(IsShown(kFromAccount) && IsShown(kDate) && FormWinObjIsEnabled(FrontFormWindow(), kAmount));
    EXPECT_FALSE(IsShown(kOnlineFrom) || IsShown(kNumber));
}

}  // namespace
